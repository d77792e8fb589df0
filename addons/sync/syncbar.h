#pragma once

#include "console/bulktypes.h"
#include "widgets/forms/ui_syncbar.h"

#include <QWidget>

// Tells how far a transfer has come, what it transfers, and what went wrong.
class SyncBar final : public QWidget {
    Q_OBJECT

public:
    enum Purpose { Sending, Receiving, Synchronizing };

    SyncBar(QWidget& dialog, Purpose purpose);

    void setPurpose(Purpose purpose);
    void setCaption(const QString& caption);

public slots:
    void setPercent(int percent);
    void setError(Bulk::Error error);

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    void refresh();

    Ui::SyncBar m_ui;
    Purpose m_purpose;
    QColor m_color;
    QString m_caption;
    int m_percent = 0;
    Bulk::Error m_error{};
};
