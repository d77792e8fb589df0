/*
 * Shows a dialog for system settings and works out the tuning's frequency for its label. Its
 * constructor wires the controls, and once the dialog is prepared, any online state but
 * synchronised closes it.
 */
#include "addons/sync/utility.h"

#include "console/parameternames.h"
#include "console/zentraimemapi.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/follow.h"
#include "utilities/text.h"
#include "widgets/clabeldisplay.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpopupdial.h"

#include <cmath>

Utility::Utility(AddOn& addOn) : AddOnDialog(addOn, SilencesNotes) {
    m_ui.setupUi(this);
    NS_Utilities::adjustFont(this);
    connect(m_ui.btnClose, &COnOffButton::clicked, this, &QWidget::close);
    connect(m_ui.btnStore, &COnOffButton::clicked, this, &Utility::accept);
    connect(m_ui.tune, &CPopupDial::valueChanged, this, &Utility::updateTune);
    setKeys([this] { close(); });
    updateTune();
}

void Utility::prepareDialog() {
    follow(*memAPI(), *this, kEditorState::kOnline, [this](int state) { onlineChanged(state); });
}

// Posted: the first call comes before the dialog is shown.
void Utility::onlineChanged(int state) {
    if (state != OnlineState::Synchronised)
        QMetaObject::invokeMethod(this, &QWidget::close, Qt::QueuedConnection);
}

// The parameter counts tenths of a cent.
void Utility::updateTune() {
    constexpr double concertPitch = 440, middle = 1024, octave = 12000;
    // 12000 steps double the frequency and 1024 stands for 440Hz, so a value of 1124 is 10 cents
    // higher: 440 * 2^(100/12000) = 442.5Hz.
    const double frequency = concertPitch * std::exp2((m_ui.tune->value() - middle) / octave);
    m_ui.labelTuneFreq->setText(QString::asprintf("%.1fHz", frequency));
}

void Utility::accept() {
    // When the command doesn't succeed, the dialog stays open.
    if (succeeds(memAPI()->sendStoreSystemCommand())) close();
}
