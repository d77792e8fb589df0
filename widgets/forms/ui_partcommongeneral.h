#pragma once

#include "widgets/export.h"
#include "widgets/forms/classes.h"
#include "widgets/forms/partcommongeneral.h"

#include <QWidget>

// The controls of a part's general screen, as members in the order of their rows.
class SONORAK_WIDGETS_EXPORT Ui_PartCommonGeneral {
public:
    void setupUi(QWidget* form);
    void retranslateUi(QWidget* form);

    template <class Visitor>
    void forEach(Visitor visit) {
#define CONTROL(name, ...) visit(name);
#include "widgets/forms/partcommongeneral.def"
    }

#define CONTROL(name, family, ...) Forms::ControlOf<Forms::family>* name = nullptr;
#include "widgets/forms/partcommongeneral.def"
};

namespace Ui {
class PartCommonGeneral : public Ui_PartCommonGeneral {};
} // namespace Ui
