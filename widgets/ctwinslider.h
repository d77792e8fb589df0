#pragma once

#include "widgets/cfader.h"

// One end of a range: a fader that its range slider draws, and hands the mouse and the keys to.
class SONORAK_WIDGETS_EXPORT CSliderChild : public CFader {
    Q_OBJECT

public:
    explicit CSliderChild(QWidget* parent);

    using CFader::focusOutEvent;
    using CFader::keyPressEvent;
    using CFader::keyReleaseEvent;
    using CFader::mouseMoveEvent;
    using CFader::mousePressEvent;
    using CFader::mouseReleaseEvent;
    using CFader::resetToDefault;
    using CFader::sliderRect;
    using CFader::wheelEvent;
};

// A range between two parameters, on one track. A lower end above the upper one is a range that goes around
// the ends of the track.
class SONORAK_WIDGETS_EXPORT CTwinSlider : public Bound<QWidget> {
    Q_OBJECT
    BOUND_CONTROL

public:
    LOOK(QPixmap, sliderBackImage, setSliderBackImage, {})
    LOOK(QRect, entireSliderSize, setEntireSliderSize, {}) // where presses count
    LOOK(QRect, fillRect, setFillRect, {}) // how high the range is filled, from the top of that place on
    LOOK(QColor, fillColor, setFillColor, Qt::transparent)
    LOOK(int, fillColorAlpha, setFillColorAlpha, 0)
    Q_PROPERTY(QPixmap sliderImage READ sliderImage WRITE setSliderImage)
    Q_PROPERTY(QRect moveDomain READ moveDomain WRITE setMoveDomain)
    Q_PROPERTY(QString lowAddress READ lowAddress WRITE setLowAddress)
    Q_PROPERTY(QString highAddress READ highAddress WRITE setHighAddress)

    explicit CTwinSlider(QWidget* parent, const char* name = nullptr);

    const QPixmap& sliderImage() const { return m_low.thumbImage(); }
    void setSliderImage(const QPixmap& picture);
    // Where the handles go.
    const QRect& moveDomain() const { return m_low.geometry(); }
    void setMoveDomain(const QRect& place);

    QString lowAddress() const { return m_low.namedAddress(); }
    void setLowAddress(const QString& address) { m_low.setNamedAddress(address); }
    QString highAddress() const { return m_high.namedAddress(); }
    void setHighAddress(const QString& address) { m_high.setNamedAddress(address); }

    // Those of both ends.
    QList<IMemAPI::TSingleBaseAddress> getAddressList() override;
    void repaintScreenPrimitive(QPainter& painter) override;
    QRect keyedPlace() const override;

protected:
    void showValue(int) override {} // the handles follow their parameters themselves
    void copyTo(QDataStream& stream) override;
    void resetToDefault(bool alternative) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override { m_active->keyPressEvent(event); }
    void keyReleaseEvent(QKeyEvent* event) override { m_active->keyReleaseEvent(event); }
    void focusOutEvent(QFocusEvent* event) override;

private:
    QPoint corner(const CSliderChild& handle) const;
    void chooseHandle(QPoint at);

    CSliderChild m_low{this};
    CSliderChild m_high{this};
    CSliderChild* m_active = &m_low; // the one that moved last
    bool m_wheeling = false;         // the wheel keeps its handle until the mouse moves
};
