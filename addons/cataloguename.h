#pragma once

#include "addons/export.h"

#include <QString>

#include <array>

class ZentraIMemAPI;

// The name that a program has in the catalogue: "83:Full Grand" is a name in a category.
struct SONORAK_ADDONS_EXPORT CatalogueName {
    explicit CatalogueName(const QString& stored);

    bool hasCategory() const { return category >= 0; }
    int main() const { return category >> 4; }
    int sub() const { return category & 15; }

    // The texts of category and subcategory, "---" where there is none.
    std::array<QString, 2> categories(ZentraIMemAPI& memAPI) const;

    QString text; // "---" where there is none
    int category = -1;
};

// How the instrument numbers a program in its bank: "18  (B-02)" for 17.
SONORAK_ADDONS_EXPORT QString programPlace(int program);
