/*
 * Leads one transfer between editor and instrument through a dialog whose buttons, bar and guard
 * follow a single state. start() has the transfer prepared, asks before other voices are replaced
 * and hands over to the CSyncManager, whose signals then move the bar and end in Stopped or, after
 * a short show of success, in completed(). m_listens is set only from a start to its first end,
 * error or stop, which keeps out the ends of transfers that others began. setControls() and
 * setManager() have to come before the first start.
 */
#include "addons/sync/transferdialog.h"

#include "console/zentraimemapi.h"
#include "widgets/cexpress.h"
#include "widgets/conoffbutton.h"

#include <QCloseEvent>
#include <QTimer>

namespace {

constexpr int successShownMilliseconds = 500;
// An alpha of 128 out of 255 lets the guarded controls show through by half.
constexpr QColor guard(86, 47, 58, 128);

} // namespace

TransferDialog::TransferDialog(AddOn& addOn, SyncBar::Purpose purpose, QPoint barPlace)
    : AddOnDialog(addOn, SilencesNotes), m_bar(*this, purpose), m_guard(this) {
    m_bar.move(barPlace);
    setKeys([this] { close(); }, [this] { start(); });
}

void TransferDialog::setControls(const Controls& controls) {
    m_controls = controls;
    connect(controls.close, &COnOffButton::clicked, this, &QWidget::close);
    connect(controls.start, &COnOffButton::clicked, this, &TransferDialog::start);
    connect(controls.stop, &COnOffButton::clicked, this, &TransferDialog::stop);
    new EnterRing(*controls.ring);
    QPalette colors;
    colors.setColor(QPalette::Window, guard);
    m_guard.setPalette(colors);
    m_guard.setAutoFillBackground(true);
    m_guard.setGeometry(controls.guarded);
    m_bar.raise();
}

void TransferDialog::setManager(CSyncManager& manager) {
    m_manager = &manager;
    memAPI()->setOnlineSyncSuppressed(false); // by a dialog that has just closed
    connect(&manager, &CSyncManager::syncNext, this, &TransferDialog::showStep);
    connect(&manager, &CSyncManager::syncProgress, this, &TransferDialog::showProgress);
    connect(&manager, &CSyncManager::syncError, this, &TransferDialog::showError);
    connect(&manager, &CSyncManager::syncAbort, this, &TransferDialog::finished);
}

void TransferDialog::setState(State state) {
    m_state = state;
    updateControls();
}

void TransferDialog::updateControls() {
    // Ready, Stopped and Restarting all count as idle. While Completed is shown, none of the three
    // buttons is visible.
    const bool idle = m_state != Running && m_state != Completed;
    const bool offersStart = idle && canStart();
    m_controls.start->setVisible(offersStart);
    m_controls.ring->setVisible(offersStart);
    m_controls.stop->setVisible(m_state == Running);
    m_guard.setVisible(m_state == Running);
    m_guard.raise();
    m_controls.close->setVisible(idle);
}

void TransferDialog::start() {
    // Return arrives here even when the button is hidden, so the conditions are tested again.
    if (m_state == Running || m_state == Completed || !canStart()) return;
    setState(Ready);
    m_bar.setError(Bulk::Error::None);
    if (!prepareTransfer(*m_manager) || !mayReplaceVoices()) return;
    // Set before startSoon(), so that an error reported within the call is heard. It leaves the
    // state at Stopped, which the test for Ready then keeps from becoming Running.
    m_listens = true;
    if (!m_manager->startSoon())
        m_listens = false;
    else if (m_state == Ready)
        setState(Running);
}

// What is chosen may change while the user is asked, and the dialog may be gone.
bool TransferDialog::mayReplaceVoices() {
    if (!m_manager->replacesOtherVoices()) return true;
    const QPointer self(this);
    const QString what = "The Sonorak may have other voices there than the editor shows. Replace them?";
    // self comes before any member, as the dialog may have been deleted during the question. The
    // second prepareTransfer() takes up what is chosen now.
    return allowsReplacing(this, what) && self && isVisible() && m_state == Ready && canStart() &&
           prepareTransfer(*m_manager);
}

void TransferDialog::stop() {
    if (m_state != Running) return;
    // Cleared before cancel(), so that an end reported by it doesn't reach finished().
    m_listens = false;
    m_manager->cancel();
    m_bar.setPercent(0);
    setState(Stopped);
}

void TransferDialog::showStep(CSyncManager::SyncFeature feature) {
    if (!m_listens) return;
    using enum CSyncManager::SyncFeature;
    switch (feature) {
    case SyncFeature_VoiceModeData:
    case SyncFeature_GlobalData:
    case SyncFeature_GlobalParameters:
        return m_bar.setCaption("Global");
    case SyncFeature_CurrentData:
    case SyncFeature_CurrentVoice:
        return m_bar.setCaption(memAPI()->isVoiceMode() ? "Current Voice" : "Current Mix");
    case SyncFeature_AllVoices:
        return m_bar.setCaption("Voice");
    case SyncFeature_UserBank1:
    case SyncFeature_UserBank2:
    case SyncFeature_UserBank3:
    case SyncFeature_UserBank4:
        // Relies on the four values following one another: SyncFeature_UserBank3 is 2 above the
        // first and gives "Normal User 3".
        return m_bar.setCaption(QString("Normal User %1").arg(feature - SyncFeature_UserBank1 + 1));
    case SyncFeature_UserDrum:
        return m_bar.setCaption("Drum User");
    case SyncFeature_Favorites:
        return m_bar.setCaption("Preset(Favorites)");
    default:
        return m_bar.setCaption("");
    }
}

void TransferDialog::showProgress(int percent) {
    if (m_state == Running) m_bar.setPercent(percent);
}

void TransferDialog::showError(Bulk::Error error) {
    // Only the first end counts. A syncAbort after an error finds the flag cleared and leaves the
    // error on show.
    if (!std::exchange(m_listens, false)) return;
    m_bar.setError(error);
    setState(Stopped);
}

void TransferDialog::finished(int percent) {
    if (!std::exchange(m_listens, false)) return;
    // A transfer that ends at 60 empties the bar; only 100 stays.
    m_bar.setPercent(percent < 100 ? 0 : percent);
    if (m_state == Restarting) return;
    if (percent < 100) return setState(Stopped);
    setState(Completed);
    // It may be told to start once more meanwhile.
    QTimer::singleShot(successShownMilliseconds, this, [this] {
        if (m_state == Completed) completed();
    });
}

void TransferDialog::dialogClosing() {
    stop();
}

void TransferDialog::closeEvent(QCloseEvent* event) {
    // While a transfer runs, Escape doesn't close the dialog; it has to be stopped first.
    event->setAccepted(m_state != Running);
}
