/*
 * Draws a transfer's progress as a coloured bar, with a picture and a line of text on it. Each
 * setter stores its value and calls refresh(), which derives picture and text from purpose,
 * percentage and error, and repaints. An error takes precedence over the percentage and stays
 * until setError() is called with None.
 */
#include "addons/sync/syncbar.h"

#include "utilities/pictures.h"
#include "utilities/text.h"
#include "widgets/cexpress.h"
#include "widgets/clabeldisplay.h"

#include <QPainter>

namespace {

struct Words {
    const char* title;
    const char* strip; // running, and complete
};
// Indexed by SyncBar::Purpose, so the rows have to follow the order of that enum.
constexpr Words words[] = {{"Sending", ":/img/brvd_bar_sending.png"},
                           {"Receiving", ":/img/brvd_bar_receiving.png"},
                           {"Synchronizing", ":/img/brvd_bar_sync_rato.png"}};
// The strip has one row each for idle, running and complete, numbered 0, 1 and 2.
constexpr int rows = 3, complete = 2;

const char* messageOf(Bulk::Error error) {
    switch (error) {
    case Bulk::Error::TimeOut:
        return ":/img/brvd_bar_alert_bulk.png";
    case Bulk::Error::CheckSum:
    case Bulk::Error::General:
        return ":/img/brvd_bar_alert_sync.png";
    case Bulk::Error::FirmwareVersion:
        return ":/img/brvd_bar_alert_firm.png";
    case Bulk::Error::NotConnected:
        return ":/img/brvd_bar_alert_port.png";
    case Bulk::Error::IncorrectHardware:
        return ":/img/brvd_bar_alert_incorrect.png";
    default:
        return nullptr;
    }
}

} // namespace

SyncBar::SyncBar(QWidget& dialog, Purpose purpose)
    : QWidget(&dialog), m_purpose(purpose),
      m_color(purpose == Synchronizing ? QColor(128, 77, 0) : QColor(102, 77, 102)) {
    m_ui.setupUi(this);
    NS_Utilities::adjustFont(this);
    m_ui.lblText->setForegroundColor(purpose == Synchronizing ? QColor(255, 153, 0) : QColor(204, 153, 204));
    refresh();
}

// The colours stay those that the constructor chose.
void SyncBar::setPurpose(Purpose purpose) {
    m_purpose = purpose;
    refresh();
}

void SyncBar::setCaption(const QString& caption) {
    m_caption = caption;
    refresh();
}

void SyncBar::setPercent(int percent) {
    m_percent = percent;
    refresh();
}

void SyncBar::setError(Bulk::Error error) {
    m_error = error;
    m_percent = 0;
    refresh();
}

// Long steps of a transfer don't let events run, so what has changed is painted at once.
void SyncBar::refresh() {
    const Words& word = words[m_purpose];
    // True from 1 to 99 percent; at 0 and at 100 the text is empty.
    const bool running = m_error == Bulk::Error::None && m_percent > 0 && m_percent < 100;
    if (m_error == Bulk::Error::None) {
        const QPixmap strip = NS_Utilities::loadPixmap(word.strip);
        m_ui.lblFront->setBackgroundPixmap(
            NS_Utilities::partialPixmap({0, m_percent >= 100 ? complete : int(running)}, strip, {1, rows}));
    } else if (const char* message = messageOf(m_error)) {
        m_ui.lblFront->setBackgroundPixmap(NS_Utilities::loadPixmap(message));
    }
    const QString separator = m_caption.isEmpty() ? "" : " ";
    m_ui.lblText->setText(running ? word.title + separator + m_caption : QString());
    repaint();
}

void SyncBar::paintEvent(QPaintEvent*) {
    // At rest nothing is filled, and what lies behind the widget shows.
    if (m_error == Bulk::Error::None && m_percent == 0) return;
    QPainter painter(this);
    painter.fillRect(rect(), Qt::black);
    // Multiplied before it is divided: 200 pixels at 33 percent give 66, where 33 / 100 first
    // would give 0.
    if (m_error == Bulk::Error::None) painter.fillRect(0, 0, width() * m_percent / 100, height(), m_color);
}
