/*
 * Initialises the selected part's voice: its common data, and chosen elements or, for a drum
 * voice, chosen keys. The buttons and the keyboard hold the choice, and any change to them runs
 * changed(), which decides whether Start is offered. The voice type and the mode are noted when
 * the dialog is prepared and followed from then on, so that a choice isn't applied to a voice that
 * it wasn't made for. The keyboard also plays its keys through a player that lives from
 * preparation to closing.
 */
#include "addons/sync/initpart.h"

#include "console/parameternames.h"
#include "console/waitcursor.h"
#include "console/zentraimemapi.h"
#include "host/memapi/follow.h"
#include "utilities/text.h"
#include "widgets/cbgframe.h"
#include "widgets/cexpress.h"
#include "widgets/ckeyboard.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpluralbuttons.h"

InitPart::InitPart(AddOn& addOn, Choice& choice) : AddOnDialog(addOn, SilencesNotes), m_kept(choice) {
    m_ui.setupUi(this);
    NS_Utilities::adjustFont(this);
    new EnterRing(*m_ui.frameEnter);
    // This already runs changed(), which returns at once because nothing is followed before
    // prepareDialog().
    choose(choice);
    connect(m_ui.btnClose, &COnOffButton::clicked, this, &QWidget::close);
    connect(m_ui.btnStart, &COnOffButton::clicked, this, &InitPart::accept);
    connect(m_ui.btnAll, &COnOffButton::clicked, this, [this] { choose({}); });
    connect(m_ui.btnClear, &COnOffButton::clicked, this, [this] { choose({false, false, {}, {}}); });
    connect(m_ui.btnCommon, &COnOffButton::toggled, this, &InitPart::changed);
    connect(m_ui.btnsElement, &CPluralButtons::onOffChanged, this, &InitPart::changed);
    connect(m_ui.drumkeySelectKeyboard, &CKeyboard::elementOnOffChanged, this, &InitPart::changed);
    setKeys([this] { close(); }, [this] { accept(); });
}

void InitPart::prepareDialog() {
    m_player.emplace(*memAPI());
    connect(m_ui.drumkeySelectKeyboard, &CKeyboard::keyOn, this,
            [this](int key, int velocity) { m_player->keyOn(key, velocity); });
    connect(m_ui.drumkeySelectKeyboard, &CKeyboard::keyOff, this,
            [this](int key, int velocity) { m_player->keyOff(key, velocity); });
    m_currentType = follow(*memAPI(), *this, "FEkVoiceCommon/kType", memAPI()->get(kEditorState::kSelectPart),
                           [this] { changed(); });
    // This type and the mode below are what changed() compares with, so both are noted before it
    // is called at the end.
    m_type = m_currentType->value();
    m_mode = follow(*memAPI(), *this, kEditorState::kMode, [this] { changed(); });
    m_modeBefore = m_mode->value();
    m_ui.showIn(page());
    changed();
}

// Reads elements and drum keys alike, though a voice uses one of them. The set that isn't used is
// thus kept for a later dialog on the other kind of voice.
InitPart::Choice InitPart::choice() const {
    Choice choice{m_ui.btnCommon->isChecked(), m_ui.btnWave->isChecked(), {}, {}};
    for (std::size_t i = 0; i < choice.elements.size(); ++i)
        choice.elements[i] = m_ui.btnsElement->isOn(static_cast<int>(i));
    for (std::size_t i = 0; i < choice.drumKeys.size(); ++i)
        choice.drumKeys[i] = m_ui.drumkeySelectKeyboard->getElementOnOffArray()[static_cast<int>(i)];
    return choice;
}

void InitPart::choose(const Choice& choice) {
    m_ui.btnCommon->setChecked(choice.common);
    m_ui.btnWave->setChecked(choice.wave);
    for (std::size_t i = 0; i < choice.elements.size(); ++i)
        m_ui.btnsElement->setOn(choice.elements[i], static_cast<int>(i));
    for (std::size_t i = 0; i < choice.drumKeys.size(); ++i)
        m_ui.drumkeySelectKeyboard->setElementOnOff(static_cast<int>(i), choice.drumKeys[i]);
    changed();
}

// The part may get a voice of another type meanwhile. What is chosen doesn't fit that.
void InitPart::changed() {
    if (!m_currentType || !m_mode) return;
    if (m_mode->value() != m_modeBefore) return void(close()); // it means another voice there
    const Choice chosen = choice();
    // Another type only takes Start away and leaves the dialog open; if the first type comes back,
    // Start is offered again. A changed mode closes the dialog instead.
    const bool fits = m_currentType->value() == m_type;
    const bool some = isDrum() ? chosen.drumKeys.any() : chosen.elements.any();
    // The wave option goes with elements or keys, so it is hidden while none is chosen. Common
    // data alone is still enough for Start.
    if (fits) m_ui.btnWave->setVisible(some);
    m_ui.btnStart->setVisible(fits && (some || chosen.common));
    m_ui.frameEnter->setVisible(!m_ui.btnStart->isHidden());
    m_ui.showPage(page());
}

void InitPart::accept() {
    // Enter arrives here too, so a hidden Start also blocks the key.
    if (m_ui.btnStart->isHidden()) return;
    const Choice chosen = choice();
    const int part = memAPI()->get(kEditorState::kSelectPart);
    HRESULT result = S_OK;
    {
        // The inner block ends the wait cursor before the result is dealt with. On failure the
        // dialog stays open with its choice.
        const WaitCursor wait;
        result =
            isDrum()
                ? memAPI()->initializeDrumKeys(part, false, chosen.wave, chosen.common, chosen.drumKeys)
                : memAPI()->initializePartVoice(part, false, chosen.wave, chosen.common, chosen.elements);
    }
    if (succeeds(result)) close();
}

void InitPart::dialogClosing() {
    // Needs the player that prepareDialog() created.
    m_player->release();
    m_kept = choice();
}
