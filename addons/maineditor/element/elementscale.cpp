/*
 * Builds the two scaling screens of an element, one for the filter and one for the amplitude. Both
 * come from the same class template filled with a different form, and each factory adds the
 * spotlight that ties the controls of four break points to the screen's graph. The caller gets a
 * plain CEditor and needs to know neither form nor template.
 */
#include "addons/maineditor/element/elementscale.h"

#include "addons/maineditor/spotlight.h"
#include "widgets/cpopupdial.h"
#include "widgets/cscalegraph.h"
#include "widgets/ctextslider.h"
#include "widgets/forms/ui_elementamplitudescale.h"
#include "widgets/forms/ui_elementfilterscale.h"

namespace {

// The class has no Q_OBJECT, because Qt's moc can't handle class templates; it therefore can't
// declare signals of its own.
template <class Form>
class ScaleScreen final : public CElementEditor {
public:
    explicit ScaleScreen(ScreenHost& host) : CElementEditor(&host) {
        m_kept = false;
        m_ui.setupUi(this);
    }

    // Public so that the factories can reach the widgets of their form.
    Form m_ui;
};

} // namespace

CEditor* makeElementFilterScale(ScreenHost& host) {
    auto* screen = new ScaleScreen<Ui::ElementFilterScale>(host);
    // A reference, not a copy; const covers the form's pointers, not the widgets they point to.
    const Ui::ElementFilterScale& ui = screen->m_ui;
    // clang-format off
    new Spotlight(ui.scaleGraph, {{ui.breakPoint1, 0},      {ui.textBreakPoint1, 0},
                                  {ui.breakPointLevel1, 0}, {ui.textbreakPointLevel1, 0},
                                  {ui.breakPoint2, 1},      {ui.textBreakPoint2, 1},
                                  {ui.breakPointLevel2, 1}, {ui.textbreakPointLevel2, 1},
                                  {ui.breakPoint3, 2},      {ui.textBreakPoint3, 2},
                                  {ui.breakPointLevel3, 2}, {ui.textbreakPointLevel3, 2},
                                  {ui.breakPoint4, 3},      {ui.textBreakPoint4, 3},
                                  {ui.breakPointLevel4, 3}, {ui.textbreakPointLevel4, 3}});
    // clang-format on
    return screen;
}

CEditor* makeElementAmplitudeScale(ScreenHost& host) {
    auto* screen = new ScaleScreen<Ui::ElementAmplitudeScale>(host);
    // The numbers run from 0, so break point 4 and its level carry 3.
    const Ui::ElementAmplitudeScale& ui = screen->m_ui;
    // clang-format off
    new Spotlight(ui.ampScaleGraph, {{ui.ampBreakPoint1, 0},      {ui.textAmpBreakPoint1, 0},
                                     {ui.ampBreakPointLevel1, 0}, {ui.textAmpbreakPointLevel1, 0},
                                     {ui.ampBreakPoint2, 1},      {ui.textAmpBreakPoint2, 1},
                                     {ui.ampBreakPointLevel2, 1}, {ui.textAmpbreakPointLevel2, 1},
                                     {ui.ampBreakPoint3, 2},      {ui.textAmpBreakPoint3, 2},
                                     {ui.ampBreakPointLevel3, 2}, {ui.textAmpbreakPointLevel3, 2},
                                     {ui.ampBreakPoint4, 3},      {ui.textAmpBreakPoint4, 3},
                                     {ui.ampBreakPointLevel4, 3}, {ui.textAmpbreakPointLevel4, 3}});
    // clang-format on
    return screen;
}
