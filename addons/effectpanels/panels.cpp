/*
 * Defines ten effect panels as constants and wraps any of them in an add-on that opens editors for
 * it. makeAddOn builds a PanelAddOn, whose feature list is cut to the number of the panel's
 * blocks. Opening feature N runs open<N>, which takes the panel back out of the add-on and creates
 * an OstraEditor for blocks[N]. The small truth tables decide whether one slot of an effect
 * counts, given the values of two others.
 */
#include "addons/effectpanels/panels.h"

#include "addons/effectpanels/ostraeditor.h"
#include "widgets/forms/allforms.h"

#include <algorithm>

namespace {

using enum EffectPanel::Block;
// A block's position in its list is also its feature's number, so reordering a list changes what
// each feature opens.
constexpr EffectPanel::Block inserted[] = {insertion, inputInsertion},
                             sent[] = {insertion, chorus, inputInsertion},
                             mastered[] = {insertion, inputInsertion, master}, reverberating[] = {reverb};

// Values come from the instrument, which may have another effect already.
template <std::size_t Rows, std::size_t Columns>
bool entry(const bool (&table)[Rows][Columns], int row, int column) {
    // A stage of 9 reads the last row instead of memory beyond the table.
    return table[std::clamp<int>(row, 0, Rows - 1)][std::clamp<int>(column, 0, Columns - 1)];
}

// Whether a phaser has colour, by its stages and modes.
bool isColourfulMono(int stage, int mode) {
    // Rows are stages and columns are modes: stage 3 gives true in mode 0 and false in mode 1.
    constexpr bool table[6][3] = {{0, 0, 0}, {0, 1, 0}, {0, 1, 1}, {1, 0, 1}, {0, 1, 0}, {0, 1, 0}};
    return entry(table, stage, mode);
}
bool isColourfulStereo(int stage, int mode) {
    constexpr bool table[4][2] = {{0, 0}, {0, 1}, {0, 1}, {1, 0}};
    return entry(table, stage, mode);
}

constexpr Dependence topAboveBottom{2, 2, 1, [](int top, int bottom) { return top >= bottom; }},
    colourMono{6, 4, 5, isColourfulMono}, colourStereo{6, 4, 5, isColourfulStereo};

template <int feature>
QWidget* open(AddOn& addOn, HRESULT&);

constexpr Feature feature(Feature::Run run) {
    Feature feature{run};
    feature.warnsWhenShort = false;
    return feature;
}
// As many entries as the longest block list has. A panel with a fourth block would need open<3>
// here, because first() may not ask for more than the array holds.
constexpr Feature features[] = {feature(open<0>), feature(open<1>), feature(open<2>)};

// Its features differ in the block that a new panel edits.
struct PanelTable {
    const EffectPanel& panel;
    const AddOnTable table{"OstraEditor", panel.effect.name, panel.effect.feature,
                           std::span(features).first(panel.blocks.size())};
};
// PanelTable is the first base, so table is complete before AddOn's constructor receives it.
struct PanelAddOn final : PanelTable, AddOn {
    explicit PanelAddOn(const EffectPanel& panel) : PanelTable{panel}, AddOn(table) {}
};

template <int feature>
QWidget* open(AddOn& addOn, HRESULT&) {
    // The cast holds because only a PanelAddOn lists these functions as its features.
    const EffectPanel& panel = static_cast<PanelAddOn&>(addOn).panel;
    auto* editor = new OstraEditor(panel, panel.blocks[feature], &addOn);
    editor->setAttribute(Qt::WA_DeleteOnClose);
    return editor;
}

} // namespace

namespace Panels {

const EffectPanel touchWah{OstraEffects::touchWah, Forms::PanelWahTouch, inserted, &topAboveBottom},
    autoWah{OstraEffects::autoWah, Forms::PanelWahAuto, inserted, &topAboveBottom},
    pedalWah{OstraEffects::pedalWah, Forms::PanelWahPedal, inserted, &topAboveBottom},
    compressor{OstraEffects::compressor, Forms::PanelComp376, mastered},
    phaserMono{OstraEffects::phaserMono, Forms::PanelPhaserMono, sent, &colourMono},
    phaserStereo{OstraEffects::phaserStereo, Forms::PanelPhaserStereo, sent, &colourStereo},
    flanger{OstraEffects::flanger, Forms::PanelFlanger, sent, nullptr, 6},
    reverbHall{OstraEffects::reverbHall, Forms::PanelReverb, reverberating},
    reverbRoom{OstraEffects::reverbRoom, Forms::PanelReverb, reverberating, nullptr, -1, 1,
               CReverbGraph::room},
    equaliser{OstraEffects::equaliser, Forms::PanelEq501, inserted};

IGenericEditorPluginInterface* makeAddOn(const EffectPanel& panel) {
    return new PanelAddOn(panel);
}

} // namespace Panels
