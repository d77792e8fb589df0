#pragma once

#include <QString>

class ZentraIMemAPI;

// What the catalogue tells of an element's waveform.
struct Wave {
    Wave(ZentraIMemAPI& memAPI, int bank, int number);

    // For the window's information panel, below whose wave it is.
    QString information(const QString& owner) const;

    QString bank, category = "--", number, name;
};
