/*
 * Lets the user pick groups of data and a direction, and hands both to the sync manager when the
 * transfer starts. The buttons hold the state: choice() reads them whenever it is needed, and the
 * caller's Choice is written only on closing. Two followed values, the online state and the
 * instrument's mode, decide through updateState() what is shown and through canStart() whether a
 * transfer is possible. The mix and master groups also need editor and instrument to be in the
 * same mode.
 */
#include "addons/sync/bulkdialog.h"

#include "console/parameternames.h"
#include "console/zentraimemapi.h"
#include "host/memapi/follow.h"
#include "host/memapi/iprefsquery.h"
#include "utilities/pictures.h"
#include "utilities/text.h"
#include "widgets/cexpress.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpluralbuttons.h"
#include "widgets/cradiobutton.h"

BulkDialog::BulkDialog(AddOn& addOn, Choice& choice)
    : TransferDialog(addOn, SyncBar::Sending, {220, 366}), m_kept(choice) {
    m_ui.setupUi(this);
    NS_Utilities::adjustFont(this);
    (choice.isReceiving ? m_ui.btnReceive : m_ui.btnTransmit)->click();
    m_ui.btnCurrentMix->setChecked(choice.current);
    m_ui.btnMaster->setChecked(choice.global);
    for (int i = 0; i < 4; ++i) m_ui.btnsNormalUserBank->setOn(choice.userBanks[i], i);
    m_ui.btnDrumUserBank->setChecked(choice.userDrum);
    m_ui.btnPresetFavorites->setChecked(choice.favorites);
    // Needed here because the buttons were set before the connections below exist.
    showDirection();

    connect(m_ui.btnTransmit, &CRadioButton::toggled, this, &BulkDialog::showDirection);
    connect(m_ui.btnAll, &COnOffButton::clicked, this, [this] { setAll(true); });
    connect(m_ui.btnClear, &COnOffButton::clicked, this, [this] { setAll(false); });
}

void BulkDialog::prepareDialog() {
    setControls({m_ui.btnStart, m_ui.btnStop, m_ui.btnClose, m_ui.frameEnter, {204, 152, 626, 195}});
    setManager(*memAPI()->dataSyncManager());
    m_online = follow(*memAPI(), *this, kEditorState::kOnline, [this] { updateState(); });
    m_instrumentMode = follow(*memAPI(), *this, kEditorState::kModeOnHardwareSide, [this] { updateState(); });
    updateState();
    for (COnOffButton* button :
         {m_ui.btnCurrentMix, m_ui.btnMaster, m_ui.btnDrumUserBank, m_ui.btnPresetFavorites})
        connect(button, &COnOffButton::toggled, this, &BulkDialog::updateControls);
    connect(m_ui.btnsNormalUserBank, &CPluralButtons::onOffChanged, this, &BulkDialog::updateControls);
}

BulkDialog::Choice BulkDialog::choice() const {
    // Filled by position, so it has to keep the order of the fields in Choice; the empty braces
    // are userBanks, set in the loop.
    Choice choice{m_ui.btnReceive->isChecked(),      m_ui.btnCurrentMix->isChecked(),
                  m_ui.btnMaster->isChecked(),       {},
                  m_ui.btnDrumUserBank->isChecked(), m_ui.btnPresetFavorites->isChecked()};
    for (int i = 0; i < 4; ++i) choice.userBanks[i] = m_ui.btnsNormalUserBank->isOn(i);
    return choice;
}

void BulkDialog::setAll(bool on) {
    for (COnOffButton* button :
         {m_ui.btnCurrentMix, m_ui.btnMaster, m_ui.btnDrumUserBank, m_ui.btnPresetFavorites})
        button->setChecked(on);
    m_ui.btnsNormalUserBank->setAllButtonOn(on);
    updateControls();
}

void BulkDialog::showDirection() {
    const bool receives = m_ui.btnReceive->isChecked();
    const auto show = [](CExpress& label, const char* strip, bool isOn) {
        label.setBackgroundPixmap(
            NS_Utilities::partialPixmap({0, isOn}, NS_Utilities::loadPixmap(strip), {1, 2}));
    };
    show(*m_ui.labelTransmit, ":/img/brvd_arw_r_set.png", !receives);
    show(*m_ui.labelReceive, ":/img/brvd_arw_l_set.png", receives);
    bar().setPurpose(receives ? SyncBar::Receiving : SyncBar::Sending);
}

bool BulkDialog::modesAgree() const {
    return memAPI()->get(kEditorState::kMode) == m_instrumentMode->value();
}

void BulkDialog::updateState() {
    // The second value is still null while the first is being set up, and modesAgree() reads it.
    if (!m_online || !m_instrumentMode) return;
    const bool online = m_online->value() != 0;
    m_ui.lblMessage->setBackgroundPixmap(NS_Utilities::loadPixmap(online ? ":/img/brvd_txt_alert_2_bulk.png"
                                                                         : ":/img/brvd_txt_alert_bulk.png"));
    // Offline, the message shows and both buttons stay. Online with different modes, the message
    // shows and both buttons go. Online with equal modes, there is no message and both buttons are
    // there.
    m_ui.lblMessage->setVisible(!online || !modesAgree());
    m_ui.btnCurrentMix->setVisible(!online || modesAgree());
    m_ui.btnMaster->setVisible(!online || modesAgree());
    m_ui.showPage();
    updateControls();
}

// Hiding a button doesn't uncheck it, so the modes are tested here too. Online with different
// modes, a checked current mix alone gives false; with one user bank added it gives true.
bool BulkDialog::canStart() const {
    if (!m_online || !m_instrumentMode || m_online->value() == 0) return false;
    const Choice chosen = choice();
    return ((chosen.current || chosen.global) && modesAgree()) || chosen.userDrum || chosen.favorites ||
           std::ranges::count(chosen.userBanks, true) > 0;
}

bool BulkDialog::prepareTransfer(CSyncManager& manager) {
    memAPI()->MAPI_flushUndoBuffers();
    const Choice chosen = choice();
    using enum CSyncManager::Group;
    // One direction for all groups, true for receiving. Clearing every enabled flag next keeps
    // groups that this dialog doesn't offer, or that an earlier transfer had set, out of this one.
    manager.groupDirection.fill(chosen.isReceiving);
    manager.groupEnabled.fill(false);
    // Tested again because the button may be checked but hidden.
    manager.groupEnabled[Global] = chosen.global && modesAgree();
    manager.groupEnabled[Current] = chosen.current && modesAgree();
    // Writes four flags in a row, so the groups of the four user banks must stay consecutive,
    // starting at UserBank1.
    std::ranges::copy(chosen.userBanks, &manager.groupEnabled[UserBank1]);
    manager.groupEnabled[UserDrum] = chosen.userDrum;
    manager.groupEnabled[Favorites] = chosen.favorites;
    return true;
}

void BulkDialog::dialogClosing() {
    TransferDialog::dialogClosing();
    // Takes in hidden buttons as well, so a choice made before the modes differed is there again
    // next time.
    m_kept = choice();
}
