#pragma once

#include "widgets/picturebutton.h"

#include <QPushButton>

// A switch on a parameter, drawn from a strip of pictures: off, on, then those for a pressed and for a
// disabled button if the strip has them.
class SONORAK_WIDGETS_EXPORT COnOffButton : public PictureButton<QPushButton> {
    Q_OBJECT
    BOUND_CONTROL

public:
    enum TOnOffStateTrigger { buttonRelease, buttonPush };
    Q_ENUM(TOnOffStateTrigger)

    LOOK(QPixmap, combinedImage, setCombinedImage, {})
    LOOK(int, nSubImages, setnSubImages, 0)
    LOOK(int, nImageCategories, setnImageCategories, 1)
    // The corner of the picture.
    LOOK(QPoint, widgetPicDrawPoint, setWidgetPicDrawPoint, {})
    LOOK(bool, imagesSwapped, setimagesSwapped, false)      // on is drawn as off, and off as on
    LOOK(bool, useTrackingImage, setUseTrackingImage, true) // a pressed button shows it
    LOOK(bool, hasDisableImage, setHasDisableImage, false)  // the last picture is a disabled button's
    LOOK(TOnOffStateTrigger, onStateTrigger, setOnStateTrigger, buttonRelease)
    LOOK(TOnOffStateTrigger, offStateTrigger, setOffStateTrigger, buttonRelease)
    LOOK(bool, invertedLogic, setInvertedLogic, false) // on stands for 0
    LOOK(int, boolClipValue, setBoolClipValue, 0)      // one more than the value for on; 0: that is 1
    LOOK(bool, hasOffState, setHasOffState, false)     // with a boolClipValue: it can be switched off
    Q_PROPERTY(bool disabledUI READ disabledUI WRITE setDisabledUI)
    Q_PROPERTY(bool disableAutoHide READ disableAutoHide WRITE setDisableAutoHide)

    explicit COnOffButton(QWidget* parent, const char* name = nullptr);

    bool disableAutoHide() override { return m_staysVisible; }
    void setDisabledUI(bool disabled) override;

    void repaintScreenPrimitive(QPainter& painter) override;

public slots:
    void setDisableAutoHide(bool stays) { m_staysVisible = stays; }
    void setCurrentImage(int category);
    // Takes the parameter's value from a notifier, which may follow another address.
    void setSelectionObject(CSimpleNotifier* notifier);
    // Shows the state that a value stands for.
    void setNonBoolValue(int value);
    virtual void handleStateChanged(bool checked);

signals:
    void valueChanged(int value); // for deriving classes

protected:
    // Whether the button blinks, together with all others.
    virtual bool blinkingMode() const { return false; }

    void showValue(int value) override;
    bool switchesWhenPressed() const override {
        return (isChecked() ? offStateTrigger() : onStateTrigger()) == buttonPush;
    }
    bool hitButton(const QPoint& at) const override;
    bool isGrey() const override { return PictureButton::isGrey() && !hasDisabledRow(); }

private:
    int onValue() const { return boolClipValue() ? boolClipValue() - 1 : 1; }
    int selectedValue() const { return m_selection ? m_selection->getValue() : readValue(); }
    bool hasDisabledRow() const { return hasDisableImage() || nSubImages() == rowsWithDisabled; }
    int shownRow() const;

    static constexpr int rowsWithDisabled = 4;

    int m_currentImage = 0;
    bool m_staysVisible = false;
    QPointer<CSimpleNotifier> m_selection;
};
