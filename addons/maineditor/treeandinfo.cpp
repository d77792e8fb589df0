/*
 * Keeps three navigation trees at the same place in the column and selects one of them by what the
 * window has chosen: a part, an audio input, or otherwise what the parts have in common. setMemAPI
 * hands the memory API to the trees first and connects the window's signals after that, so
 * followChoice and the comparison handler find the trees ready. The info button's state is kept in
 * the preferences, and the trees' choices go in and out of a stream as view state. Copy and paste
 * belong to the part tree alone.
 */
#include "addons/maineditor/treeandinfo.h"

#include "addons/maineditor/filters.h"
#include "addons/maineditor/mainwindow.h"
#include "addons/maineditor/treemulticommon.h"
#include "addons/maineditor/treepart.h"
#include "console/zentraimemapi.h"
#include "host/memapi/iprefsquery.h"
#include "host/memapi/preferences.h"
#include "widgets/clabeldisplay.h"
#include "widgets/conoffbutton.h"

#include <algorithm>

namespace {

constexpr QPoint treePlace(0, 31);

} // namespace

// m_trees is filled from the three pointers before it. Members are initialised in the order of
// their declaration, so the pointers must stay declared ahead of the array.
TreeAndInfo::TreeAndInfo(QWidget& parent, MainEditorIEditorExtensions& mainWindow)
    : CBgFrame(&parent), m_window(mainWindow), m_multiCommon(new TreeMultiCommon(this, mainWindow)),
      m_part(new TreePart(this, mainWindow)),
      m_audioInput(new TreeADTessnet(this, mainWindow)), m_trees{m_multiCommon, m_part, m_audioInput} {
    m_ui.setupUi(this);
    m_ui.slideScreenButton->setCheckable(true);
    for (NavigationTree* tree : m_trees) tree->move(treePlace);
    connect(m_ui.infoButton, &QAbstractButton::toggled, this, &TreeAndInfo::infoVisible);
    installEventFilter(new CEditEventFilter(&mainWindow, this));
}

void TreeAndInfo::setMemAPI(ZentraIMemAPI* memAPI) {
    m_memAPI = memAPI;
    for (NavigationTree* tree : m_trees) tree->setMemAPI(memAPI);
    connect(&m_window.choice(), &Choice::changed, this, &TreeAndInfo::followChoice);
    connect(&m_window.comparison(), &Comparison::changed, this, [this](Compare, bool on) {
        for (NavigationTree* tree : m_trees) tree->compareMode(on);
    });
    memAPI->assignProxyChannel(m_ui.slideScreenButton, -1, -1, -1);
    // The button emits toggled only if this changes its state, and infoVisible then finds the
    // stored value already equal and writes nothing. With no stored value the button stays as it
    // is.
    if (const auto shown = memAPI->preference(Preferences::informationShown))
        m_ui.infoButton->setChecked(*shown != 0);
}

void TreeAndInfo::infoVisible(bool visible) {
    m_ui.info->setVisible(visible);
    IPrefsQuery* preferences = m_memAPI ? m_memAPI->MAPI_prefs() : nullptr;
    // Before setMemAPI there are no preferences, so the pane is only shown or hidden. A stored 1
    // with visible true compares equal and ends here too, which spares a write of the settings.
    if (!preferences || (preferences->number(Preferences::informationShown) != 0) == visible) return;
    preferences->setValue(Preferences::informationShown, int(visible));
    QSettings settings(QSettings::UserScope, "VELTRIX", "SonorakEditor");
    preferences->writeSettings(&settings);
}

void TreeAndInfo::refresh() {
    for (NavigationTree* tree : m_trees) tree->refresh();
}

void TreeAndInfo::show(NavigationTree* tree) {
    if (tree == m_shown) return;
    m_shown = tree;
    // The other trees are deselected before the new one is selected, so two are not selected at
    // once. m_shown starts as null, so the first call gets past the check above.
    for (NavigationTree* other : m_trees)
        if (other != tree) other->selected(false);
    tree->selected(true);
}

void TreeAndInfo::followChoice() {
    const Choice& choice = m_window.choice();
    // std::exchange stores the new mode and returns the old one, so the trees hear only of a real
    // change. They get the mode before the part and the selection, because the mode decides which
    // of their buttons can be chosen.
    if (std::exchange(m_voiceMode, choice.voiceMode()) != choice.voiceMode())
        for (NavigationTree* tree : m_trees) tree->voiceMode(m_voiceMode);
    if (choice.selection() == Selection::part) {
        m_part->setPart(choice.editedPart());
        show(m_part);
    } else if (choice.selection() == Selection::audioInput) {
        m_audioInput->setPart(choice.audioInput());
        show(m_audioInput);
    } else {
        show(m_multiCommon);
    }
}

void TreeAndInfo::arpeggioLibraryOpen(bool open) {
    m_part->arpeggioLibraryOpen(open);
}
void TreeAndInfo::waveLibraryOpen(bool open, int element) {
    m_part->waveLibraryOpen(open, element);
}

void TreeAndInfo::saveState(QDataStream& stream) const {
    // The position in m_trees, 0 to 2. With no tree shown yet, find returns the end and 3 is
    // written, which restoreState rejects. With four numbers from the common tree, seven from the
    // part tree and the effect page, that makes 13, to be read in this same order.
    stream << qint32(std::ranges::find(m_trees, m_shown) - std::begin(m_trees));
    m_multiCommon->saveState(stream);
    m_part->saveState(stream);
    stream << qint32(m_audioInput->effectPage());
}

void TreeAndInfo::restoreState(QDataStream& stream) {
    qint32 shown = 0, effectPage = 0;
    stream >> shown;
    m_multiCommon->restoreState(stream);
    m_part->restoreState(stream);
    stream >> effectPage;
    m_audioInput->setEffectPage(effectPage);
    // Comes last, so that a newly selected tree already has its restored choices.
    if (shown >= 0 && shown < std::ssize(m_trees)) show(m_trees[shown]);
}

bool TreeAndInfo::canCopy() const {
    return m_shown == m_part && m_part->canCopy();
}
bool TreeAndInfo::canPaste() const {
    return m_shown == m_part && m_part->canPaste();
}
void TreeAndInfo::copy() {
    if (canCopy()) m_part->copy();
}
void TreeAndInfo::paste() {
    if (canPaste()) m_part->paste();
}
