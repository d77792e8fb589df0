#pragma once

#include "widgets/cdial.h"

#include <QVariantAnimation>

class CPopupDialChildPopup;

// A dial that opens an enlarged one with the value's text over itself when it is pressed, if the user wants
// that. The large one stays until the mouse leaves it.
class SONORAK_WIDGETS_EXPORT CPopupDial : public CDial {
    Q_OBJECT

public:
    LOOK(bool, popup, setPopup, true)
    LOOK(bool, circlePopup, setCirclePopup, true) // the corners of the large dial are none of it
    LOOK(QPixmap, popupImage, setPopupImage, {})  // as many frames as the dial has
    LOOK(QRect, popupLabelRect, setPopupLabelRect, {})
    LOOK(QColor, popupLabelColor, setPopupLabelColor, {})
    LOOK(QString, trimLabel, setTrimLabel, "...")
    LOOK(QString, replaceBefore, setReplaceBefore, {}) // what matches it in a text becomes replaceAfter
    LOOK(QString, replaceAfter, setReplaceAfter, {})

    explicit CPopupDial(QWidget* parent);
    ~CPopupDial() override;

    void popupAction(bool open);
    // The text with its replacements, cut to its place.
    QString popupLabelText() const;

    void connectMemAPI() override;

public slots:
    void setPopupLabelText(const QString& text);

signals:
    void popupOpened(CPopupDial* dial);
    void popupClosed(CPopupDial* dial);

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    friend class CPopupDialChildPopup;

    void open();
    void close();

    QPointer<CPopupDialChildPopup> m_large;
    QVariantAnimation m_zoom;
    QString m_text;
    bool m_open = false;
    bool m_waitsForMove = false; // the press turned nothing yet
};
