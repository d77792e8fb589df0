/*
 * Two trees choose screens for the settings that parts share and for an audio input. In the first,
 * m_group says which of two tabs counts, and the checked radio button under that tab says which
 * screen; openChosen works out the pictures, the connecting line and the screen from these two.
 * Hidden buttons must not stay chosen, so voiceMode corrects both before it opens anything. The
 * second tree has a single screen and only binds it to another input.
 */
#include "addons/maineditor/treemulticommon.h"

#include "console/zentraimemapi.h"
#include "utilities/pictures.h"
#include "widgets/cradiobutton.h"
#include "widgets/forms/ui_treeadtessnet.h"

#include <algorithm>

TreeMultiCommon::TreeMultiCommon(QWidget* parent, MainEditorIEditorExtensions& mainWindow)
    : NavigationTree(parent, mainWindow) {
    m_ui.setupUi(this);
    m_groups[0] = {m_ui.selectGlobalSettings,
                   {{m_ui.selectGlobalMasterFXEQ, "mst_fx_eq", "MultiCommonMasterFXEQ"},
                    {m_ui.selectControllerAssign, "cont_assi", "MultiCommonControllerAssign"},
                    {m_ui.selectMicroTuning, "microtun", "MultiCommonMicroTuning"}}};
    m_groups[1] = {m_ui.selectMultiCommon,
                   {{m_ui.selectMultiEffect, "effect", "MultiCommonEffect"},
                    {m_ui.selectMultiMasterFXEQ, "mst_fx_eq", "MultiCommonMasterFXEQ"},
                    {m_ui.selectMultiName, "mulname", "MultiCommonMultiName"}}};
    showTab(m_ui.selectGlobalSettings, "g");
    showTab(m_ui.selectMultiCommon, "m");
    for (int group : {0, 1}) {
        QList<CRadioButton*> items;
        for (const Item& item : m_groups[group].items) {
            // Items set the group just as their tab does, so a click on an item of the other group
            // changes the group as well.
            connectButton(item.button, [this, group] { m_group = group; });
            items << item.button;
        }
        connectButton(m_groups[group].tab, [this, group] { m_group = group; });
        joinByKeys({m_groups[group].tab}, items);
    }
    // Sets the first visibility of the buttons for multi mode. It agrees with TreeAndInfo, whose
    // own flag also starts as false and which passes on changes only.
    voiceMode(false);
}

// Gives 0 when nothing is checked, so the result can index the group's items without a further
// test.
int TreeMultiCommon::checkedItem(const Group& group) {
    const auto found =
        std::ranges::find_if(group.items, [](const Item& item) { return item.button->isChecked(); });
    return found != group.items.end() ? static_cast<int>(found - group.items.begin()) : 0;
}

void TreeMultiCommon::voiceMode(bool voice) {
    setBackgroundPixmap(NS_Utilities::loadPixmap(voice ? ":/img/center/brvd_bak_inf_voi_global.png"
                                                       : ":/img/center/brvd_bak_inf_mul_global.png"));
    m_ui.selectMultiCommon->setVisible(!voice);
    m_ui.multiItems->setVisible(!voice);
    m_ui.selectGlobalMasterFXEQ->setVisible(voice);
    // Voice mode hides the second group, and multi mode hides the global master effect. A choice
    // that would vanish moves on here, from item 0 to item 1 in the second case, before openChosen
    // reads it.
    if (voice) m_group = 0;
    if (!voice && m_ui.selectGlobalMasterFXEQ->isChecked()) m_ui.selectControllerAssign->setChecked(true);
    if (isActive()) openChosen();
    NavigationTree::voiceMode(voice);
}

void TreeMultiCommon::openChosen() {
    for (int group : {0, 1})
        for (const Item& item : m_groups[group].items) showItem(item.button, item.picture, group == m_group);
    const Group& group = m_groups[m_group];
    group.tab->setChecked(true);
    const Item& item = group.items[checkedItem(group)];
    showLine(group.tab, item.button);
    open(item.screen);
}

void TreeMultiCommon::saveState(QDataStream& stream) const {
    stream << qint32(m_group) << qint32(checkedItem(m_groups[0])) << qint32(checkedItem(m_groups[1]))
           << qint32(effectPage());
}

void TreeMultiCommon::restoreState(QDataStream& stream) {
    qint32 group = 0, items[2] = {}, page = 0;
    stream >> group >> items[0] >> items[1] >> page;
    // A rejected number leaves the present group or item as it was. Group 1 is refused in voice
    // mode, where its buttons are hidden.
    if (group == 0 || (group == 1 && !m_window.voiceMode())) m_group = group;
    for (const int i : {0, 1})
        if (items[i] >= 0 && items[i] < m_groups[i].items.size())
            m_groups[i].items[items[i]].button->setChecked(true);
    setEffectPage(page);
    // Corrects what the stream may have chosen: item 0 of the global group, restored in multi
    // mode, is the hidden master effect and becomes item 1.
    voiceMode(m_window.voiceMode());
}

TreeADTessnet::TreeADTessnet(QWidget* parent, MainEditorIEditorExtensions& mainWindow)
    : NavigationTree(parent, mainWindow) {
    // The struct only holds pointers. The widgets themselves are children of this tree, so they
    // outlive it.
    Ui::TreeADTessnet ui;
    ui.setupUi(this);
    showTab(ui.selectADTessnet, "ad");
    showItem(ui.selectADTessnetEffect, "effect", true);
    for (CRadioButton* button : {ui.selectADTessnet, ui.selectADTessnetEffect}) connectButton(button, [] {});
    showLine(ui.selectADTessnet, ui.selectADTessnetEffect);
}

void TreeADTessnet::setPart(int audioInput) {
    // The input is stored in any case; a screen is bound again only if the number changed and a
    // screen is open.
    if (std::exchange(m_audioInput, audioInput) != audioInput && current()) bind(*current());
}

void TreeADTessnet::openChosen() {
    open("ADTessnetEffect");
}

void TreeADTessnet::bind(CEditor& screen) {
    if (auto* partScreen = qobject_cast<CPartEditor*>(&screen)) partScreen->setPart(m_audioInput);
}
