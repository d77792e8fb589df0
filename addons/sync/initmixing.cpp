/*
 * Offers a source, normal, GM or a template, and the areas to initialise, then passes them to the
 * console. Whatever sets or changes a control ends in changed(), which decides what is visible and
 * whether Start is offered. When a single part is selected in the editor, the dialog opens with
 * just that part, and a flag remembers that this wasn't the user's choice until a control changes.
 * On closing, the flag decides what is kept for the next dialog.
 */
#include "addons/sync/initmixing.h"

#include "console/parameternames.h"
#include "console/waitcursor.h"
#include "console/zentraimemapi.h"
#include "utilities/text.h"
#include "widgets/cexpress.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpluralbuttons.h"
#include "widgets/cvpopup.h"

namespace {

// Positions in the list, so its own labels must be exactly two, ahead of the templates. List value
// 4 then means template index 4 - 2 = 2.
enum From { normal, gm, firstTemplate };

} // namespace

InitMixing::InitMixing(AddOn& addOn, std::optional<Choice>& kept)
    : AddOnDialog(addOn, SilencesNotes), m_kept(kept) {
    m_ui.setupUi(this);
    NS_Utilities::adjustFont(this);
    new EnterRing(*m_ui.frameEnter);
    choose(Choice());
    connect(m_ui.btnClose, &COnOffButton::clicked, this, &QWidget::close);
    connect(m_ui.btnStart, &COnOffButton::clicked, this, &InitMixing::accept);
    // Keeps the source from the list and takes the defaults for the rest, which are all on.
    connect(m_ui.btnAll, &COnOffButton::clicked, this, [this] { choose({m_ui.lstTemplate->value()}); });
    connect(m_ui.btnClear, &COnOffButton::clicked, this, [this] {
        choose({m_ui.lstTemplate->value(), false, false, {}});
    });
    connect(m_ui.btnMaster, &COnOffButton::toggled, this, &InitMixing::changed);
    connect(m_ui.btnAD, &COnOffButton::toggled, this, &InitMixing::changed);
    connect(m_ui.btnsPart, &CPluralButtons::onOffChanged, this, &InitMixing::changed);
    connect(m_ui.lstTemplate, qOverload<int>(&CVPopup::valueChanged), this, &InitMixing::changed);
    setKeys([this] { close(); }, [this] { accept(); });
}

void InitMixing::prepareDialog() {
    const QMap<int, QString> templates = memAPI()->getTemplateNameList();
    // The map is sorted by key and read in that order both here and for the labels, so a position
    // in the list leads to the right number.
    m_templates = templates.keys();
    QStringList labels = m_ui.lstTemplate->labels().split(';');
    // The semicolon separates labels; one inside a name would split it into two entries and shift
    // those after it.
    for (QString name : templates) labels << name.replace(';', ',');
    m_ui.lstTemplate->setLabels(labels.join(';'));

    // With one part of the mixer selected, the dialog offers that one.
    const bool showsAudioInputs = memAPI()->get(kEditorState::kSelectTab) != 0;
    m_followsSelection = !showsAudioInputs && memAPI()->get(kEditorState::kSelectPartBar) == 1;
    Choice first = m_kept.value_or(Choice());
    if (m_followsSelection) {
        first.master = first.audioInput = false;
        // A set with one bit: selected part 3 gives 1 << 3 = 8, so only part 3 is on.
        first.parts = 1u << memAPI()->get(kEditorState::kSelectPart);
    }
    // choose() ends in changed(), which clears the flag, so it is put aside and set again.
    const bool follows = m_followsSelection;
    choose(first);
    m_followsSelection = follows;
}

InitMixing::Choice InitMixing::choice() const {
    Choice choice{m_ui.lstTemplate->value(), m_ui.btnMaster->isChecked(), m_ui.btnAD->isChecked(), {}};
    for (std::size_t part = 0; part < choice.parts.size(); ++part)
        choice.parts[part] = m_ui.btnsPart->isOn(static_cast<int>(part));
    return choice;
}

void InitMixing::choose(const Choice& choice) {
    m_ui.lstTemplate->setValue(choice.from);
    m_ui.btnMaster->setChecked(choice.master);
    m_ui.btnAD->setChecked(choice.audioInput);
    for (std::size_t part = 0; part < choice.parts.size(); ++part)
        m_ui.btnsPart->setOn(choice.parts[part], static_cast<int>(part));
    changed();
}

// A template is always taken as a whole.
void InitMixing::changed() {
    m_followsSelection = false;
    const Choice chosen = choice();
    const bool isWhole = chosen.from >= firstTemplate;
    for (QWidget* area : std::initializer_list<QWidget*>{m_ui.btnAll, m_ui.btnClear, m_ui.btnMaster,
                                                         m_ui.btnsPart, m_ui.btnAD})
        area->setVisible(!isWhole);
    const bool canStart = isWhole || chosen.master || chosen.audioInput || chosen.parts.any();
    m_ui.btnStart->setVisible(canStart);
    m_ui.frameEnter->setVisible(canStart);
    m_ui.showPage();
}

void InitMixing::accept() {
    // The Enter key comes here as well, even when Start isn't offered.
    if (m_ui.btnStart->isHidden()) return;
    const Choice chosen = choice();
    const bool isWhole = chosen.from >= firstTemplate;
    HRESULT result = S_OK;
    {
        const WaitCursor wait;
        memAPI()->MAPI_setUpdatesEnabled(false);
        // A template replaces the chosen parts with all sixteen and switches the audio input on,
        // whatever the hidden buttons say. Its number is looked up in m_templates; normal and GM
        // pass 0.
        result = memAPI()->initializeMixing(false, chosen.from == gm, chosen.master,
                                            isWhole ? ~std::bitset<16>() : chosen.parts,
                                            isWhole || chosen.audioInput ? 1 : 0, isWhole,
                                            isWhole ? m_templates.value(chosen.from - firstTemplate) : 0);
        memAPI()->MAPI_setUpdatesEnabled(true);
    }
    if (succeeds(result)) close();
}

// What follows from the selection doesn't replace what the user has chosen before.
void InitMixing::dialogClosing() {
    Choice chosen = choice();
    // If parts 0 to 3 were kept and the dialog came up with part 7 and was left unchanged, parts 0
    // to 3 stay kept. With nothing kept yet, the present choice is stored, wherever it came from.
    if (m_followsSelection && m_kept) {
        const int from = chosen.from;
        chosen = *m_kept;
        chosen.from = from;
    }
    m_kept = chosen;
}
