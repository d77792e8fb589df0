#pragma once

#include "widgets/cbgframe.h"

#include <array>

// Which way the sound takes. Levels and pans are those of the parameters, 0 to 127.
struct EffectRoute {
    enum Kind { normalVoice, drumVoice, audioInput, networkInput, multi };
    enum Connection { parallel, aIntoB, bIntoA, vocoder };

    struct Source { // an element, or the drum key that is edited
        int isOn = 0;
        int output = 0; // past the insertion effects, to A, to B
    };

    Kind kind = multi;
    std::array<Source, 8> elements;
    Source drumKey;
    QString drumKeyName;

    bool insertionIsOn = true;
    int connection = parallel;
    bool hasVocoder = true; // the instrument has one only, for its first part

    int keyToChorus = 0, keyToReverb = 0;
    int insertionToChorus = 0, insertionToReverb = 0;
    int partToChorus = 0, partToReverb = 0;
    int chorusToReverb = 0;
    int chorusReturn = 0, chorusPan = 64;
    int reverbReturn = 0, reverbPan = 64;
};

// The diagram of an effect screen.
class EffectConnection final : public CBgFrame {
public:
    explicit EffectConnection(QWidget* parent = nullptr);

    // Shows what `change` makes of the route.
    template <class Change>
    void changeRoute(Change change) {
        change(m_route);
        updateFace();
    }

    void repaintScreenPrimitive(QPainter& painter) override;

private:
    EffectRoute m_route;
};
