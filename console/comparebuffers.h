#pragma once

#include <QByteArray>

#include <array>
#include <optional>
#include <vector>

class ZentraIMemAPI;

// The images of an edited program, or of the voice of one part of a multi, which has no other images. In
// voice mode there is one voice, and the multi and the arpeggio are what it plays with.
struct EditedProgram {
    QByteArray multi;
    QByteArray arpeggio;
    int firstPart = 0;
    std::vector<QByteArray> voices;
    std::vector<int> voiceFlags; // which voices are marked as edited

    static constexpr int allParts = -1;

    // From the models and into them. A write that fails may have written some images.
    static std::optional<EditedProgram> read(ZentraIMemAPI& memAPI, int part = allParts);
    bool write(ZentraIMemAPI& memAPI) const;
};

// What edited programs are compared with, as it was loaded, selected or received, and the program of the mode
// that the editor isn't in.
struct CompareBuffers {
    struct Comparison {
        int part; // allParts for that of a multi
        EditedProgram edited;
    };

    EditedProgram multiBaseline;
    EditedProgram voiceBaseline;
    std::array<QByteArray, 16> partBaselines; // of the voices in a multi
    std::optional<Comparison> comparison;

    std::optional<EditedProgram> otherMode;
};
