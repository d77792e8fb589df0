/*
 * Runs the effect screen of one part: the outputs of its elements or of one drum key, two
 * insertion effects or the vocoder, and the sends. The constructor adds the panels and connects
 * their controls; setPart and selectDrumKey then bind them to a part and a key. Changes that
 * affect what is visible lead to widgetShowHide, which works out the visibility afresh from the
 * current values, updates the diagram's route and has the base check titles and page. The base
 * learns through hasPage and pageOf which pages exist and which widget shows them.
 */
#include "addons/maineditor/effect/partcommoneffect.h"

#include "addons/maineditor/effect/effectconnection.h"
#include "addons/maineditor/services.h"
#include "console/zentraimemapi.h"
#include "host/memapi/csimplenotifier.h"
#include "utilities/pictures.h"
#include "widgets/cexpress.h"
#include "widgets/cfocusframe.h"
#include "widgets/clabeldisplay.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpluralbuttons.h"
#include "widgets/cpluralsliders.h"
#include "widgets/cpopupdial.h"
#include "widgets/cradiobutton.h"
#include "widgets/ctextslider.h"
#include "widgets/cvpopup.h"

#include <QStackedWidget>

namespace {

// Calls changed with the value of the button that has been switched on. In an exclusive group a
// change toggles two buttons, and the one going off is ignored, so the new output is reported
// once. Buttons are looked up at the call, so the group must be filled by then; each connection
// keeps its own copy of changed.
template <class Changed>
void followOutput(const QWidget& group, const Changed& changed) {
    for (CRadioButton* button : group.findChildren<CRadioButton*>())
        QObject::connect(button, &QAbstractButton::toggled, &group, [=](bool isOn) {
            if (isOn) changed(button->onValue());
        });
}

} // namespace

PartCommonEffect::PartCommonEffect(ScreenHost* host)
    : EffectSuperClass(host), m_elements(*new CBgFrame(this)), m_drumKey(*new CBgFrame(this)),
      m_insertion(*new CBgFrame(this)), m_vocoderPage(*new CBgFrame(this)),
      m_insertionPage(*new EffectParam(EffectParam::partInsertion, this)) {
    m_elementsUi.setupUi(&m_elements);
    m_drumKeyUi.setupUi(&m_drumKey);
    for (QWidget* sources : {&m_elements, &m_drumKey}) m_ui.stackElementOut->addWidget(sources);
    addInsertions(m_insertion, m_insertionUi);
    m_vocoderUi.setupUi(&m_vocoderPage);
    for (QWidget* page : std::initializer_list<QWidget*>{&m_insertionPage, &m_vocoderPage})
        m_ui.stackEffectParam->addWidget(page);
    // This must follow addInsertions, which creates the vocoder's widgets and moves their panel to
    // the place from which the title's position is measured.
    addBlock(vocoder, *m_insertionUi.vocoder, *m_insertionUi.selectVocoder);
    connect(m_vocoderUi.templateAll0, &QAbstractButton::clicked, m_vocoderUi.bpfGain,
            &CPluralSliders::sliderDefault);

    // Both notifiers are kept, since widgetShowHide reads their values as well as being called by
    // them.
    m_partOutput = follow(m_insertion, "FEkMultiPartParam8/kOutputSelect", [this](int) { widgetShowHide(); });
    m_keyOutput = follow(m_drumKey, "FCkVoiceElementParam8/kOutputSelect", [this](int) { widgetShowHide(); });
    for (CVPopup* list : {m_insertionUi.insertionEffectConnectType, m_insertionUi.vocoderType})
        connect(list, qOverload<int>(&CVPopup::valueChanged), this, &PartCommonEffect::widgetShowHide);
    connect(m_ui.insertionEffectSwCurrent, &QAbstractButton::toggled, this,
            &PartCommonEffect::widgetShowHide);
    connectOutputs();
}

void PartCommonEffect::connectOutputs() {
    // The index is the number of the element, both in the route and for its switch.
    const std::array<QWidget*, 8> outputs = {
        m_elementsUi.elementOutBtnGroup1, m_elementsUi.elementOutBtnGroup2, m_elementsUi.elementOutBtnGroup3,
        m_elementsUi.elementOutBtnGroup4, m_elementsUi.elementOutBtnGroup5, m_elementsUi.elementOutBtnGroup6,
        m_elementsUi.elementOutBtnGroup7, m_elementsUi.elementOutBtnGroup8};
    for (int element = 0; element < 8; ++element) {
        // The groups start unlit. This has to agree with the isOn that the route starts with,
        // because the handler of the switches relights a group just when the two differ.
        lightOutputs(*outputs[element], false);
        followOutput(*outputs[element], [=, this](int output) {
            m_diagram.changeRoute([=](EffectRoute& route) { route.elements[element].output = output; });
        });
    }
    const auto* switches = m_elementsUi.btnsElementSw;
    // The signal doesn't say which switch has changed, so all eight are compared with the route.
    // If element 2 goes on, std::exchange stores true and returns false, and just its group is
    // lit. The inner function holds references into the outer one, so changeRoute must run it
    // before returning.
    connect(switches, &CPluralButtons::onOffChanged, this, [=, this] {
        m_diagram.changeRoute([&](EffectRoute& route) {
            for (int element = 0; element < 8; ++element) {
                const bool isOn = switches->isOn(element);
                if (std::exchange(route.elements[element].isOn, isOn) != isOn)
                    lightOutputs(*outputs[element], isOn);
            }
        });
    });

    lightOutputs(*m_drumKeyUi.elementOutBtnGroup, false);
    followOutput(*m_drumKeyUi.elementOutBtnGroup, [this](int output) {
        m_diagram.changeRoute([=](EffectRoute& route) { route.drumKey.output = output; });
        // Unlike the output of an element, that of the drum key decides which sends are visible.
        widgetShowHide();
    });
    connect(m_drumKeyUi.btnElementSw, &QAbstractButton::toggled, this, [this](bool isOn) {
        lightOutputs(*m_drumKeyUi.elementOutBtnGroup, isOn);
        m_diagram.changeRoute([=](EffectRoute& route) { route.drumKey.isOn = isOn; });
    });
    showLevel(*m_drumKeyUi.dialChorusSend, &EffectRoute::keyToChorus);
    showLevel(*m_drumKeyUi.dialReverbSend, &EffectRoute::keyToReverb);
    connect(m_drumKeyUi.textDrumKey, &QAbstractSlider::valueChanged, this, &PartCommonEffect::selectDrumKey);
}

// Binds the panels to another part but keeps the drum key and the insertion effect that were open
// last. widgetShowHide returns early while bindAll is at work, so it never judges by a mix of old
// and new values. memAPI must have been set before.
void PartCommonEffect::setPart(int newPart) {
    part = newPart;
    bindAll([this] {
        for (QWidget* area :
             std::initializer_list<QWidget*>{&m_elements, m_ui.insertionEffectSwCurrent, &m_insertion,
                                             m_ui.upperRightBackground, &m_vocoderPage})
            memAPI->assignProxyPart(area, part);
        memAPI->assignProxyPartDrumKey(&m_drumKey, part, m_key);
        m_insertionPage.setBlock(part, m_block);
    });
}

void PartCommonEffect::selectDrumKey(int key) {
    // The key is stored in either case. Without memAPI nothing more happens, and setPart later
    // binds the panel to the stored key.
    if (std::exchange(m_key, key) == key || !memAPI) return;
    const CEditorUpdateGuard atOnce(*this);
    memAPI->assignProxyPartDrumKey(&m_drumKey, part, m_key);
    // The new key may have another output, and its name belongs in the diagram.
    widgetShowHide();
}

// Swaps the panel of sources when the kind of voice differs from the one shown; the sends and the
// diagram depend on that kind, too. The stack itself serves as the memory of what is shown, so a
// repeated call does nothing.
void PartCommonEffect::updateVoiceType() {
    QWidget* sources = drumVoice ? &m_drumKey : &m_elements;
    if (m_ui.stackElementOut->currentWidget() == sources) return;
    const CEditorUpdateGuard atOnce(*this);
    m_ui.stackElementOut->setCurrentWidget(sources);
    widgetShowHide();
}

// A single voice has no switch for it.
bool PartCommonEffect::hasInsertion() const {
    return voiceMode || m_ui.insertionEffectSwCurrent->isChecked();
}

bool PartCommonEffect::hasVocoder() const {
    return m_insertionUi.insertionEffectConnectType->value() == EffectRoute::vocoder;
}

// The insertion effects and the vocoder exclude each other, and with the insertion off neither
// exists. The base then goes to the counterpart or to chorus.
bool PartCommonEffect::hasPage(int page) const {
    switch (page) {
    case insertionA:
    case insertionB:
        return hasInsertion() && !hasVocoder();
    case vocoder:
        return hasInsertion() && hasVocoder();
    }
    return EffectSuperClass::hasPage(page);
}

// This also has an effect: one widget serves both insertion effects, and asking for its page binds
// it to the one wanted.
QWidget& PartCommonEffect::pageOf(int page) {
    switch (page) {
    case insertionA:
    case insertionB:
        // The page doubles as the number of the block, which works because insertionA and
        // insertionB are 0 and 1 in Page. The value is kept for setPart.
        m_block = page;
        m_insertionPage.setBlock(part, m_block);
        return m_insertionPage;
    case vocoder:
        return m_vocoderPage;
    }
    return EffectSuperClass::pageOf(page);
}

void PartCommonEffect::widgetShowHide() {
    if (isBinding()) return; // once, when all is bound
    const CEditorUpdateGuard atOnce(*this);
    constexpr int byKey = 4; // the part leaves the output to its drum keys
    const int partOutput = m_partOutput->value();
    // A single voice ignores the part's output: a normal voice counts as sending by the part, a
    // drum voice by its key. In the multi, output 0 makes partSends true and 4 makes keySends
    // true; with 2, say, both are false and the part's sends disappear.
    const bool partSends = voiceMode ? !drumVoice : partOutput == 0;
    const bool keySends = voiceMode ? drumVoice : partOutput == byKey;
    const bool isThru = m_drumKeyUi.btnElementOutThru->isChecked();

    m_ui.insertionEffectSwFrame->setVisible(!voiceMode);
    // The key has sends of its own where it bypasses the insertion, or where there is none. For a
    // single drum voice hasInsertion is true and partSends false, so the key must be on Thru and
    // its output must be 0. In the multi with part output 0, Thru is enough, whatever the key's
    // output is.
    setAllVisible({m_drumKeyUi.dialChorusSend, m_drumKeyUi.textChorusSend, m_drumKeyUi.dialReverbSend,
                   m_drumKeyUi.textReverbSend},
                  (isThru || !hasInsertion()) && (partSends || (keySends && m_keyOutput->value() == 0)));
    // The counterpart for a key that goes through the insertion: what leaves the insertion is sent
    // on from here.
    setAllVisible(
        {m_ui.dialInsChorusSend, m_ui.textInsChorusSend, m_ui.dialInsReverbSend, m_ui.textInsReverbSend},
        drumVoice && !isThru);
    setAllVisible({m_ui.dialChorusSend, m_ui.textChorusSend, m_ui.dialReverbSend, m_ui.textReverbSend},
                  partSends || keySends);
    m_insertion.setVisible(hasInsertion());
    m_insertionUi.stackInsertionVocoder->setCurrentWidget(hasVocoder() ? m_insertionUi.vocoderBackground
                                                                       : m_insertionUi.insertionBackground);
    m_ui.insertionEffectSwCurrent->setCombinedImage(NS_Utilities::loadPixmap(
        hasVocoder() ? ":/img/common/brvd_nsw_1_l_vco.png" : ":/img/common/brvd_nsw_1_l.png"));
    m_vocoderUi.vocoderParam->setVisible(m_insertionUi.vocoderType->value() != 0);
    // nameParameters hides dials that the effect doesn't use, so it has to run again when the type
    // of the vocoder changes.
    if (memAPI && hasVocoder()) nameParameters(m_vocoderPage, *memAPI);
    m_vocoderUi.showPage();
    m_drumKeyUi.showPage();
    m_ui.showPage();

    m_diagram.changeRoute([this](EffectRoute& route) {
        route.kind = drumVoice ? EffectRoute::drumVoice : EffectRoute::normalVoice;
        route.insertionIsOn = hasInsertion();
        route.connection = m_insertionUi.insertionEffectConnectType->value();
        // Part 0 alone gets a vocoder in the diagram.
        route.hasVocoder = part == 0;
        // Spaces are taken out of the key's text, so that "C 1" would become "C1".
        route.drumKeyName = m_drumKeyUi.textDrumKey->valueText(m_key).remove(' ');
    });
    // This may open another page, since hasPage reads the same switch and connection as the lines
    // above.
    showTitles();
}

// A copied page has all parameters that its controls are on, also those that nobody sees. What belongs to the
// part's output, or to the elements or keys that the voice doesn't have, stays where it is. The page of an
// insertion effect edits one of the two that the panel has anyway.
QStringList PartCommonEffect::copyExcludeList() {
    // The kind of voice is read from memory, where any value but 0 counts as a drum voice.
    const bool isDrum = memAPI->get(kVoiceCommon::kType.at(part)) != 0;
    QStringList excluded;
    for (const QObject* object : findChildren<QObject*>()) {
        // The cast goes across to the control's other base. For objects without it the name stays
        // empty, matches none of the tests and isn't listed.
        const auto* control = dynamic_cast<const TMemProxy*>(object);
        const QString name = control ? control->namedAddress() : QString();
        const QString group = name.section('/', 0, 0);
        // An address such as FE03kVoiceElementParam8/kOutputSelect belongs to an element and is
        // left out for drum voices. For normal voices it is the group FCkVoiceElementParam8, that
        // of the drum key, that is left out.
        const bool isOfElement = group.startsWith("FE0") && group.endsWith("kVoiceElementParam8");
        if (name == "FEkMultiPartParam8/kOutputSelect" || name == "FCkVoiceElementParam8/kOutputSelect" ||
            group == "FCkVoiceInsertionBlockParam16" ||
            (isDrum ? isOfElement : group == "FCkVoiceElementParam8"))
            excluded << name;
    }
    return excluded;
}

QStringList PartCommonEffect::pasteExcludeList() {
    return {"FEkMultiPartParam8/kInsertionSwitch"}; // a single voice doesn't show it
}
