/*
 * Edits one micro tuning at a time and can reset it. The list's value picks the tuning that the
 * key frame is assigned to, and the button's information text follows it. A reset first records
 * the old values for undo.
 */
#include "addons/maineditor/multi/multicommonmicrotuning.h"

#include "addons/maineditor/screenhost.h"
#include "console/zentraimemapi.h"
#include "widgets/cnameeditor.h"
#include "widgets/conoffbutton.h"
#include "widgets/ctextslider.h"
#include "widgets/cvpopup.h"

#include <QBuffer>

MultiCommonMicroTuning::MultiCommonMicroTuning(ScreenHost* host) : CEditor(host) {
    m_kept = false;
    m_ui.setupUi(this);
}

MultiCommonMicroTuning::~MultiCommonMicroTuning() {
    // The text is registered under the button, which still exists here because child widgets are
    // deleted after this body.
    host->information().removeText(m_ui.btnMicrotuningInit);
}

void MultiCommonMicroTuning::setMemAPI(ZentraIMemAPI* api) {
    CEditor::setMemAPI(api);
    connect(m_ui.btnMicrotuningInit, &QAbstractButton::clicked, this,
            &MultiCommonMicroTuning::initializeMicroTuning);
    connect(m_ui.listMicroTuningNumber, qOverload<int>(&CVPopup::valueChanged), this,
            &MultiCommonMicroTuning::setMicroTuningNumber);
    // The signal reports later changes only, so the tuning already selected is applied by hand.
    setMicroTuningNumber(m_ui.listMicroTuningNumber->value());
}

void MultiCommonMicroTuning::setMicroTuningNumber(int tuning) {
    // Tunings count from 0 inside and from 1 on screen: value 0 reads No.1.
    host->information().setText(m_ui.btnMicrotuningInit,
                                QStringLiteral("Initialize Micro Tuning No.%1").arg(tuning + 1));
    memAPI->assignProxyElement(m_ui.frameNumberAssign, tuning);
}

void MultiCommonMicroTuning::initializeMicroTuning() {
    auto records = std::make_unique<QBuffer>();
    records->open(QIODevice::WriteOnly);
    QDataStream stream(records.get());
    for (const CTextSlider* key : m_ui.frameNumberAssign->findChildren<CTextSlider*>())
        TParamInfoWriter(*key, key->value(), stream);
    TParamInfoWriter(*m_ui.editMicroTuningName, m_ui.editMicroTuningName->text(), stream);
    records->close();
    // Pushed before the reset, while the records hold the old keys and name; one object makes it
    // one step.
    memAPI->MAPI_pushUndoObject(std::move(records));
    memAPI->initializeMicroTuning(m_ui.listMicroTuningNumber->value());
}
