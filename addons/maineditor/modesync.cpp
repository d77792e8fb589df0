/*
 * Shows the online state as a picture and lets a click change it. A click either leaves the
 * synchronised state or starts a synchronisation. State reports and the end of a bulk transfer
 * arrive as signals, and both lead to showState, which picks the picture. Clicks are ignored until
 * setMemAPI has supplied the notifier.
 */
#include "addons/maineditor/modesync.h"

#include "addons/maineditor/mainwindow.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "host/memapi/csimplenotifier.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/preferences.h"
#include "utilities/pictures.h"
#include "widgets/conoffbutton.h"

#include <QLabel>

namespace {

// The strip has four rows. Row 3 stands for a running synchronisation, the other states use their
// own value as row number.
constexpr int states = 4, synchronising = 3;

} // namespace

ModeSync::ModeSync(MainEditorIEditorExtensions& mainWindow)
    : CBgFrame(&mainWindow), m_window(mainWindow), m_veil(new QLabel(this)) {
    m_ui.setupUi(this);
    m_veil->hide();
    connect(m_ui.btnOnline, &QAbstractButton::clicked, this, &ModeSync::onlineClicked);
    showState();
}

void ModeSync::setMemAPI(ZentraIMemAPI* memAPI) {
    m_memAPI = memAPI;
    memAPI->assignProxyChannel(this, -1, -1, -1);
    m_online = follow(*memAPI, *this, kEditorState::kOnline, [this](int state) { onlineChanged(state); });
    // However a synchronisation ends, the panel stops saying that there is one.
    connect(static_cast<ZentraQObject*>(memAPI->MAPI_qself()), &ZentraQObject::bulkEnd, this,
            &ModeSync::syncCompleted);
    connect(&m_window.comparison(), &Comparison::changed, this,
            [this](Compare, bool on) { compareMode(on); });
    showState();
}

void ModeSync::onlineClicked() {
    if (!m_online) return;
    if (m_online->value() == OnlineState::Synchronised) return m_online->setValue(OnlineState::Found);
    const auto atOnce = m_memAPI->preference(Preferences::startsAtOnce);
    if (!atOnce) return;
    m_memAPI->setOnlineSyncSuppressed(false);
    m_memAPI->startOnlineSync(*atOnce != 0, false);
    // Asked after the start, so if the memory is ready by then the synchronising picture does not
    // appear.
    m_syncing = !m_memAPI->isReady();
    showState();
}

void ModeSync::onlineChanged(int value) {
    // A report of Offline leaves the flag set, so the synchronising picture stays until another
    // state or bulkEnd arrives.
    if (value != OnlineState::Offline) m_syncing = false;
    showState();
}

void ModeSync::syncCompleted() {
    m_syncing = false;
    showState();
}

void ModeSync::showState() {
    const QPixmap all = NS_Utilities::loadPixmap(":/img/sync/brvd_nsw_on_offline.png");
    const int state = m_syncing ? synchronising : m_online ? m_online->value() : OnlineState::Offline;
    m_ui.bgOnline->setBackgroundPixmap(NS_Utilities::partialPixmap({0, state}, all, {1, states}));
}

void ModeSync::compareMode(bool on) {
    m_veil->setVisible(on);
    // Laid out anew each time, because the panel's size and the kind of comparison may have
    // changed.
    if (on) showVeil(*m_veil, rect(), compareColour(m_window.comparison().kind()));
}
