#include "addons/addon.h"
#include "addons/dialog.h"
#include "utilities/pictures.h"
#include "utilities/text.h"
#include "widgets/cexpress.h"
#include "widgets/conoffbutton.h"
#include "widgets/forms/ui_about.h"

namespace {

class About final : public AddOnDialog {
public:
    explicit About(AddOn& addOn) : AddOnDialog(addOn, OnlyCovers) {
        m_ui.setupUi(this);
        NS_Utilities::adjustFont(this);
        m_ui.labelVersion->setText("Sonorak Editor Ver." SONORAK_VERSION);
        m_ui.labelCopyright->setText(
            tr("Contains Qt and the ALSA library. The fonts are made from Roboto Condensed."));
        m_ui.labelPlugInInfo->setText(tr("Sonorak is a trademark of its owner."));
        connect(m_ui.btnClose, &COnOffButton::clicked, this, &QWidget::close);
        // Without a second function only Escape is bound here, and Return and Enter do nothing
        // special.
        setKeys([this] { close(); });
    }

private:
    Ui::About m_ui;
};

QWidget* open(AddOn& addOn, HRESULT&) {
    return new About(addOn);
}

constexpr Feature features[] = {{open, "&Help", "&About", nullptr, 500, 200}};

constexpr AddOnTable table{"aboutAddOn",
                           "Help",
                           {0x918AE6B7, 0x0813, 0x40F8, {0xA1, 0x82, 0x1B, 0x9D, 0xA8, 0xF1, 0x4B, 0xD8}},
                           features};

} // namespace

SONORAK_ADDON(AddOn(table))
