/*
 * Turns clicks into parameter values and parameter values into a picture. A toggle reaches
 * handleStateChanged(), which writes the value; a value that arrives goes through
 * setNonBoolValue(), which checks the button while silent is held, so that nothing is written
 * back. shownRow() then picks the picture from the state.
 */
#include "widgets/conoffbutton.h"

#include <algorithm>

COnOffButton::COnOffButton(QWidget* parent, const char* name) : PictureButton(parent, name) {
    setFocusPolicy(Qt::NoFocus);
    connect(this, &QPushButton::toggled, this, &COnOffButton::handleStateChanged);
}

void COnOffButton::setDisabledUI(bool disabled) {
    PictureButton::setDisabledUI(disabled);
    updateFace();
}

void COnOffButton::setCurrentImage(int category) {
    // With the default of one category only 0 is accepted, so the number of categories has to be
    // set first.
    if (category < 0 || category >= nImageCategories()) return;
    m_currentImage = category;
    updateFace();
}

int COnOffButton::shownRow() const {
    const int off = imagesSwapped(), on = !off;
    if (blinkingMode() && !looksPressed()) {
        bool lit = false;
        // Without a memory lit stays false, and the off picture is drawn.
        if (binding.memAPI) binding.memAPI->MAPI_blinkingTimer(&lit);
        return lit ? on : off;
    }
    if (!isEnabled() && hasDisabledRow()) return nSubImages() - 1;
    if (looksPressed() && isCheckable() && useTrackingImage()) return nSubImages() > 2 ? 2 : on;
    return (isCheckable() ? isChecked() : looksPressed()) ? on : off;
}

void COnOffButton::repaintScreenPrimitive(QPainter& painter) {
    if (nSubImages() > 0)
        NS_Utilities::drawPartialPixmap(painter, {m_currentImage, shownRow()}, combinedImage(),
                                        {std::max(nImageCategories(), 1), nSubImages()},
                                        &widgetPicDrawPoint());
}

// One of several buttons for the values of a parameter is switched off by another one, not by itself.
bool COnOffButton::hitButton(const QPoint& at) const {
    // With a boolClipValue of 3 the value for on is 2, and clicks are refused while the parameter
    // is 2.
    const bool stays = boolClipValue() && !hasOffState() && selectedValue() == onValue();
    return !disabledUI() && !stays && rect().contains(at);
}

void COnOffButton::handleStateChanged(bool checked) {
    updateFace();
    if (silent || (!checked && boolClipValue() && !hasOffState() && !invertedLogic())) return;
    writeValue(checked != invertedLogic() ? onValue() : 0);
    // Reads the parameter back, so the button shows what is really stored.
    if (isBound()) setNonBoolValue(selectedValue());
}

void COnOffButton::setSelectionObject(CSimpleNotifier* notifier) {
    if (m_selection) m_selection->disconnect(this);
    m_selection = notifier;
    if (!notifier) return;
    connect(notifier, &CSimpleNotifier::valueChanged, this, &COnOffButton::setNonBoolValue);
    setNonBoolValue(notifier->getValue());
}

void COnOffButton::setNonBoolValue(int value) {
    const TMemSilentHelper onlyShown(silent, MemOperation::changed);
    setChecked((value == onValue()) != invertedLogic());
    // Needed even so, as toggled is not emitted when the checked state stays the same.
    updateFace();
}

void COnOffButton::showValue(int) {
    setWidgetShowState(this);
    setNonBoolValue(selectedValue());
}
