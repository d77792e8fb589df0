/*
 * Lets the user edit the stored preferences: prepareDialog() fills the controls from them, and
 * accept() writes them back, so the Close and Cancel buttons leave them as they were. The ports,
 * the device number and the synchronisation choices belong to an embedded SetupUpper, which loads
 * and applies its own share. Both write into the same preferences, which are kept in one go at the
 * end.
 */
#include "addons/sync/setup.h"

#include "addons/sync/setupupper.h"
#include "console/zentraimemapi.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/iprefsquery.h"
#include "host/memapi/preferences.h"
#include "utilities/text.h"
#include "widgets/cexpress.h"
#include "widgets/conoffbutton.h"
#include "widgets/cradiobutton.h"
#include "widgets/ctextslider.h"
#include "widgets/cvpopup.h"

using namespace Preferences;

Setup::Setup(AddOn& addOn) : AddOnDialog(addOn, SilencesNotes) {
    m_ui.setupUi(this);
    NS_Utilities::adjustFont(this);
    new EnterRing(*m_ui.frameEnter);
    connect(m_ui.btnClose, &COnOffButton::clicked, this, &QWidget::close);
    connect(m_ui.btnCancel, &COnOffButton::clicked, this, &QWidget::close);
    connect(m_ui.btnOK, &COnOffButton::clicked, this, &Setup::accept);
    // While a velocity is typed, the keys end that.
    setKeys([this] { m_ui.txtVelocity->isEditing() ? m_ui.txtVelocity->abortEditing() : void(close()); },
            [this] { m_ui.txtVelocity->isEditing() ? m_ui.txtVelocity->acceptEditing() : accept(); });
}

void Setup::prepareDialog() {
    m_panel = new SetupUpper(*this, *memAPI(), SetupUpper::Purpose::Preferences);
    m_panel->move(225, 81);
    m_panel->show();
    m_panel->loadSettings();

    // Without preferences the controls stay as the form made them; the panel copes with that case
    // itself.
    IPrefsQuery* preferences = memAPI()->MAPI_prefs();
    if (!preferences) return;
    m_ui.btnKnobGuid->setChecked(preferences->number(knobGuide) != 0);
    m_ui.lstKnobMouseControl->setValue(preferences->number(knobMode));
    m_ui.lstSliderMouseControl->setValue(preferences->number(sliderMode));
    m_ui.lstIncDecAction->setValue(preferences->number(spinButtonMode));
    (preferences->number(velocityIsFixed) != 0 ? m_ui.btnVelocityFix : m_ui.btnVelocityFree)->click();
    m_ui.txtVelocity->setValue(preferences->number(fixedVelocity));
    // Any stored mode other than zero selects entry 1; accept() turns the entry back into a mode.
    m_ui.lstStartupMode->setValue(preferences->number(startMode) != 0);
}

void Setup::accept() {
    if (IPrefsQuery* preferences = memAPI()->MAPI_prefs()) {
        preferences->setValue(knobGuide, m_ui.btnKnobGuid->isChecked());
        preferences->setValue(knobMode, m_ui.lstKnobMouseControl->value());
        preferences->setValue(sliderMode, m_ui.lstSliderMouseControl->value());
        preferences->setValue(spinButtonMode, m_ui.lstIncDecAction->value());
        preferences->setValue(velocityIsFixed, m_ui.btnVelocityFix->isChecked());
        preferences->setValue(fixedVelocity, m_ui.txtVelocity->value());
        preferences->setValue(startMode,
                              m_ui.lstStartupMode->value() != 0 ? EditorMode::Multi : EditorMode::Voice);
        // The panel writes into the same preferences, so it comes before keep(), which is to cover
        // its values too. Its result isn't asked for: the dialog closes even when the ports can't
        // be used.
        m_panel->applySettings();
        preferences->keep();
    }
    close();
}
