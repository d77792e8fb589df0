/*
 * Connects the keys on the screen, the controller labels and lights, the quick setup buttons and
 * the knob pages with the instrument's parameters. The constructor builds what works without the
 * parameter access. setMemAPI then follows the parameters, and from there on a change arrives
 * through a notifier and ends in one of the show methods, which redraws from the present values.
 * Another part chosen in the window goes through setPart, which binds the panel anew before it
 * calls the same show methods. m_part and m_drumVoice are the state that these paths share.
 */
#include "addons/maineditor/mixer/keyboard.h"

#include "addons/maineditor/filters.h"
#include "addons/maineditor/services.h"
#include "console/parameternames.h"
#include "console/zentraimemapi.h"
#include "host/memapi/csimplenotifier.h"
#include "host/memapi/editorstate.h"
#include "utilities/pictures.h"
#include "utilities/text.h"
#include "widgets/cexpress.h"
#include "widgets/ckeyboard.h"
#include "widgets/clabeldisplay.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpopupdial.h"
#include "widgets/ctextslider.h"

#include <QLabel>
#include <QPainter>

namespace {

// One place for each veil in m_veils, by the same index. They adjoin: the first ends at 260 + 52 =
// 312, where the second begins.
constexpr QRect comparedPlaces[] = {{260, 0, 52, 109}, {312, 0, 702, 47}}; // not the keys

// By the number that the voice has for a source.
constexpr const char* sourceNames[] = {"PB", "MW",  "AT",  "FC",  "FS",  "RB",
                                       "BC", "AS1", "AS2", "FC2", "AF1", "AF2"};

} // namespace

Keyboard::Keyboard(MainEditorIEditorExtensions& mainWindow)
    : KeyboardPanel(mainWindow), m_window(mainWindow),
      m_drumMenu(new CKeyboardEventFilter(&mainWindow, this)) {
    m_ui.setupUi(this);
    for (QLabel*& veil : m_veils) (veil = new QLabel(this))->hide();
    m_ui.midiMonitorSw->setChecked(true);
    installEventFilterRecursive(this, new CMixerOtherEventFilter(&mainWindow, this));
    showFunction(0);
    for (int i = 0; i < 3; ++i)
        connect(quickSetups()[i], &COnOffButton::clicked, this, [this, i] {
            if (m_memAPI) m_memAPI->sendKeyboardSetting(i);
        });
    // Connected after setChecked(true) above, so the start value doesn't reach monitorNotes here;
    // setMemAPI passes it on at its end.
    connect(m_ui.midiMonitorSw, &COnOffButton::toggled, this, &Keyboard::monitorNotes);
}

std::array<COnOffButton*, 3> Keyboard::quickSetups() const {
    return {m_ui.btnQuickSetup1, m_ui.btnQuickSetup2, m_ui.btnQuickSetup3};
}

// To be called once: a second call would connect the keys again, and each press would then reach
// the player twice.
void Keyboard::setMemAPI(ZentraIMemAPI* memAPI) {
    m_memAPI = memAPI;
    // The handlers below use m_player without a test, so it must exist before they are connected.
    m_player.emplace(*memAPI);
    connect(m_ui.keyboardInstrument, &CKeyboard::keyOn, this,
            [this](int key, int velocity) { m_player->keyOn(key, velocity); });
    connect(m_ui.keyboardInstrument, &CKeyboard::keyOff, this,
            [this](int key, int velocity) { m_player->keyOff(key, velocity); });

    follow(*this, "00kMultiCommonParam8/kKnobFunctionSelect",
           [this](int function) { showFunction(function); });
    CExpress* const lights[] = {m_ui.ledCtrlSet1, m_ui.ledCtrlSet2, m_ui.ledCtrlSet3,
                                m_ui.ledCtrlSet4, m_ui.ledCtrlSet5, m_ui.ledCtrlSet6};
    const QPixmap light = NS_Utilities::loadPixmap(":/img/lower/brvd_led_key.png");
    for (int set = 0; set < 6; ++set) {
        const QString address = QString("FEkVoiceCommonParam8/kControllerSet%1").arg(set + 1);
        m_sources[set] = follow(*this, address + "Source", [this, set] { showSource(set); });
        // Captures by value, since it is still called when this loop's variables are gone.
        // Destination 0 picks index 0 of the picture's two parts, and another value picks index 1.
        const auto showLight = [=](int destination) {
            lights[set]->setBackgroundPixmap(
                NS_Utilities::partialPixmap({0, destination != 0}, light, {1, 2}));
        };
        follow(*this, address + "Destination", showLight);
        showLight(0);
    }
    follow(*this, "FEkVoiceCommon/kType", [this] { showVoiceType(); });
    follow(*this, "FEkEditorState/kVoiceChange", [this](int changing) { setUpdatesEnabled(changing == 0); });

    // Whichever of them changes, all three are drawn anew.
    const auto followSetups = [this](const QString& address, bool isText) {
        auto* notifier = follow(*this, address, [this] { showQuickSetups(); });
        // A text has no number to compare, so a name must report each write.
        notifier->setAlwaysUpdate(isText);
    };
    followSetups("00kEditorState/kSelectQuickSetup", false);
    followSetups("00kEditorState/kOnline", false);
    for (const char* setup : {"0000", "0001", "0002"}) {
        followSetups(QString(setup) + "kSystemQuickSetup/kName", true);
        for (const char* setting : {"kLocalSwitch", "kMidiSync", "kMidiClockOut", "kArpMidiOutSwitch"})
            followSetups(QString(setup) + "kSystemQuickSetupParam8/" + setting, false);
    }
    memAPI->assignProxyChannel(this, 0, -1, -1);
    // Called directly, because the handler below skips a part equal to m_part, and 0 is its start
    // value.
    setPart(m_part);
    connect(&m_window.choice(), &Choice::changed, this, [this] {
        if (m_window.editedPart() != m_part) setPart(m_window.editedPart());
    });
    connect(&m_window.comparison(), &Comparison::changed, this,
            [this](Compare, bool on) { compareMode(on); });
    const NoteLamps& lamps = m_window.noteLamps();
    connect(&lamps, &NoteLamps::keyOn, m_ui.keyboardInstrument, &CKeyboard::receiveNoteOn);
    connect(&lamps, &NoteLamps::keyOff, m_ui.keyboardInstrument, &CKeyboard::receiveNoteOff);
    connect(&lamps, &NoteLamps::allOff, m_ui.keyboardInstrument, &CKeyboard::allNoteOff);
    showQuickSetups();
    monitorNotes(m_ui.midiMonitorSw->isChecked());
}

void Keyboard::setPart(int part) {
    m_part = part;
    setUpdatesEnabled(false);
    // m_part and the binding are both set before the show methods run, because showVoiceType reads
    // by m_part and showSource by the address that its notifier is bound to.
    if (m_memAPI) m_memAPI->assignProxyPart(this, part);
    m_ui.keyboardInstrument->setPart(part);
    m_ui.labelPart->setText(QString::number(part + 1));
    for (int set = 0; set < 6; ++set) showSource(set);
    showVoiceType();
    setUpdatesEnabled(true);
}

void Keyboard::showFunction(int function) {
    QFrame* const pages[] = {m_ui.toneBackground, m_ui.egBackground, m_ui.eqBackground, m_ui.effectBackground,
                             m_ui.audioInputBackground};
    // A function outside 0 to 4 leaves the present page in view.
    if (function < 0 || function >= static_cast<int>(std::size(pages))) return;
    for (QFrame* page : pages) page->setVisible(page == pages[function]);
}

// The parameter is a position in the list that the voice has; the names go by number.
void Keyboard::showSource(int set) {
    CExpress* const labels[] = {m_ui.labelCtrlSet1, m_ui.labelCtrlSet2, m_ui.labelCtrlSet3,
                                m_ui.labelCtrlSet4, m_ui.labelCtrlSet5, m_ui.labelCtrlSet6};
    CSimpleNotifier* source = m_sources[set];
    // A report that came while follow is still running would find m_sources[set] null, and a
    // notifier that isn't bound has no address to look up.
    if (!source || !source->isBound()) return;
    const auto& at = source->binding.address;
    // Stays -1 if the look-up writes nothing, and then the parameter's own text is shown. Number 3
    // gives "FC"; 12 is past the list and falls back to the text as well.
    int number = -1;
    m_memAPI->MAPI_getIndParamDirectMemAPI(number, at.block, at.param, at.index);
    const bool isKnown = number >= 0 && number < static_cast<int>(std::size(sourceNames));
    labels[set]->setText(isKnown ? sourceNames[number] : source->valueText(source->getValue()));
}

void Keyboard::showVoiceType() {
    if (!m_memAPI) return;
    m_drumVoice = m_memAPI->get(kVoiceCommon::kType.at(m_part)) != 0;
    CKeyboard& keys = *m_ui.keyboardInstrument;
    keys.setDrumMode(m_drumVoice);
    // Taken off in both cases and put back only for a drum voice, so that the filter doesn't stay
    // on the keys when another kind of voice follows.
    keys.removeEventFilter(m_drumMenu);
    if (m_drumVoice) {
        m_window.information().setText(&keys, "Drum Key Select -> Click \nDrum Key On/Off -> Shift+Click");
        keys.installEventFilter(m_drumMenu);
    } else {
        m_window.information().removeText(&keys);
    }
    for (QWidget* control : std::initializer_list<QWidget*>{m_ui.dialSustain, m_ui.textSustain,
                                                            m_ui.dialRelease, m_ui.textRelease})
        control->setVisible(!m_drumVoice);
    m_ui.notForDrums->setVisible(m_drumVoice);
}

void Keyboard::showQuickSetups() {
    if (!m_memAPI) return;
    const bool isOnline = m_memAPI->get(kEditorState::kOnline) == OnlineState::Synchronised;
    // The parameter counts from 1, so 2 lights the button with i = 1. Offline the 0 matches no
    // button.
    const int chosen = isOnline ? m_memAPI->get(kEditorState::kSelectQuickSetup) : 0;
    for (int i = 0; i < 3; ++i) {
        QString name;
        const ParameterAddress at = kSystemQuickSetup::kName.of(i);
        if (isOnline) m_memAPI->MAPI_getStringParam(at.block, at.param, at.index, name);
        name = name.trimmed();
        showQuickSetup(i, name);
        quickSetups()[i]->setCurrentImage(chosen == i + 1);

        QString info = "Quick Setup\n  " + (name.isEmpty() ? QString::number(i + 1) : name);
        for (const ParameterAddress& setting :
             {kSystemQuickSetupParam8::kLocalSwitch.of(i), kSystemQuickSetupParam8::kMidiSync.of(i),
              kSystemQuickSetupParam8::kMidiClockOut.of(i),
              kSystemQuickSetupParam8::kArpMidiOutSwitch.of(i)}) {
            if (!isOnline) break;
            QString parameter, value;
            m_memAPI->MAPI_getParamName(setting.block, setting.param, setting.index, parameter);
            m_memAPI->MAPI_getDisplayStringForValue(setting.index, 0, &value, nullptr, m_memAPI->get(setting),
                                                    0, setting.block, setting.param);
            info += "\n  " + parameter + " : " + value;
        }
        if (isOnline) info += "\nRefer to \"Hardware Utility\" menu.";
        m_window.information().setText(quickSetups()[i], info);
    }
}

// A name is written over the picture of a button without one.
void Keyboard::showQuickSetup(int number, const QString& name) {
    const QString picture = name.isEmpty() ? QString::number(number + 1) : QString("plain");
    QPixmap face = NS_Utilities::loadPixmap(QString(":/img/lower/brvd_nsw_quickset_%1.png").arg(picture));
    if (!name.isEmpty()) {
        // The logical size, as the painter's coordinates are logical too on a display with a scale
        // factor. The picture holds two columns and two rows of faces, and 7 at the left of each
        // face stays free for the lamp. At 100 by 40 the text gets a place 43 wide and 20 high,
        // which starts at x = 7 and at x = 57.
        const QSizeF size = face.deviceIndependentSize();
        constexpr int lamp = 7;
        const double width = size.width() / 2 - lamp, height = size.height() / 2;
        QPainter painter(&face);
        painter.setFont(font());
        const QString text =
            NS_Utilities::trimText(&face, font(), name, static_cast<int>(width), "\uFB02", Qt::AlignRight);
        for (const int category : {0, 1})
            for (const int row : {0, 1}) {
                painter.setPen(row ? QColor(51, 51, 51) : QColor(Qt::white)); // pressed, it is orange
                painter.drawText(QRectF(lamp + category * size.width() / 2, row * height, width, height),
                                 Qt::AlignCenter, text);
            }
    }
    quickSetups()[number]->setCombinedImage(face);
}

void Keyboard::compareMode(bool on) {
    for (std::size_t i = 0; i < m_veils.size(); ++i) {
        // Hidden first in both cases, so the end of a comparison needs no branch of its own, and a
        // new one starts from a hidden veil.
        m_veils[i]->hide();
        if (on) showVeil(*m_veils[i], comparedPlaces[i], compareColour(m_window.comparison().kind()));
        setEventFilterInArea(m_window.comparison().keyStop(), this, on, comparedPlaces[i]);
    }
    m_ui.keyboardInstrument->setCompareMode(on);
}

bool Keyboard::isExpanded() const {
    return m_ui.midiMonitorSw->isChecked();
}

void Keyboard::setExpanded(bool expanded) {
    // If this changes the switch, its toggled signal runs monitorNotes.
    m_ui.midiMonitorSw->setChecked(expanded);
}

void Keyboard::monitorNotes(bool on) {
    m_window.information().setText(m_ui.midiMonitorSw, QString("Midi Monitor\n  ") + (on ? "on" : "off"));
    m_window.noteLamps().setOn(on);
}

bool Keyboard::selectDrumKeyAt(const QPoint& global) {
    CKeyboard& keys = *m_ui.keyboardInstrument;
    const int note = keys.getKeyFromPosCalcWidthArea(keys.mapFromGlobal(global));
    // The result tells the caller whether a drum key has been selected. Without a drum voice, or
    // at a place outside the range, it is false and the selection stays as it was.
    if (!m_drumVoice || !keys.checkElementRange(note)) return false;
    keys.setMouseElement(note);
    return true;
}

void Keyboard::initializeDrumKey(bool withWave) {
    const int key =
        m_ui.keyboardInstrument->convertNoteToElement(m_ui.keyboardInstrument->getSelectElementValue());
    // The range test must come before bitset::set, which throws for a position past its end.
    // m_drumVoice is true only after setMemAPI, so m_memAPI needs no test of its own.
    if (!m_drumVoice || key < 0 || key >= ZentraIMemAPI::drumKeyCount) return;
    std::bitset<ZentraIMemAPI::drumKeyCount> chosen;
    m_memAPI->initializeDrumKeys(m_part, false, withWave, false, chosen.set(key));
}
