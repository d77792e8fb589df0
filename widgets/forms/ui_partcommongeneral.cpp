/*
 * Passes one table, partCommonGeneral, to the shared code that sets up a form, and later to a
 * translator that visits the members.
 */
#include "widgets/forms/ui_partcommongeneral.h"

#include "widgets/c3bandeqcurve.h"
#include "widgets/clabeldisplay.h"
#include "widgets/cnameeditor.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpopupdial.h"
#include "widgets/ctextslider.h"
#include "widgets/ctwinslider.h"
#include "widgets/cvelocitysense.h"
#include "widgets/cvpopup.h"
#include "widgets/forms/builder.h"

#include <QFrame>

void Ui_PartCommonGeneral::setupUi(QWidget* form) {
    Forms::setupUi(*this, Forms::partCommonGeneral, *form);
}

void Ui_PartCommonGeneral::retranslateUi(QWidget*) {
    // The members are null until setupUi has run, so that call comes first.
    forEach(Forms::Translator(Forms::partCommonGeneral));
}
