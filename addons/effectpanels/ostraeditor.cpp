/*
 * Keeps the controls of a panel and the parameters of a YEffect in step. A moved control goes
 * through report into the effect, and the effect's onChange leads to showParameter, which updates
 * the controls of that parameter, the graph and the information line. m_showing stops these
 * updates from being reported back. The constructor sets the panel up with an effect of its own,
 * and setMemAPI later assigns it to a console and, if the effect has meters, connects a notifier
 * for their levels.
 */
#include "addons/effectpanels/ostraeditor.h"

#include "cma/tables/effecttables.h"
#include "console/cmeternotifier.h"
#include "console/zentraimemapi.h"
#include "utilities/pictures.h"
#include "utilities/text.h"
#include "widgets/cdial.h"
#include "widgets/cfader.h"
#include "widgets/cfloatingvalue.h"
#include "widgets/clabeldisplay.h"
#include "widgets/cpixmapslider.h"
#include "widgets/ctextslider.h"
#include "widgets/forms/families.h"
#include "widgets/forms/layout.h"

#include <cmath>

namespace {

// In the order of EffectPanel::Block.
struct Group {
    const char* parameters;
    const char* meter;
};
constexpr Group groups[] = {
    {"FCkVoiceInsertionBlockParam16", "FCkVoiceInsertionBlockMeter/kLevelMeter"},
    {"00kMultiChorusParam16", nullptr},
    {"00kMultiReverbParam16", nullptr},
    {"FDkMultiInsertionBlockParam16", "FDkMultiInsertionBlockMeter/kLevelMeter"},
    {"00kMultiMasterEffectParam16", "00kMultiMasterEffectMeter/kLevelMeter"},
};

// showLevels takes the name by channel number, so an effect on this panel must not have more than
// two meter channels.
constexpr const char* lamps[] = {"level", "level2"}; // one for each meter
constexpr int tellsFor = 1500;                       // milliseconds
constexpr QColor dimmed(95, 97, 101);

// The slot is the number after the last "Parameter" in the address, less one: "Parameter3" at the
// end gives 2. The 9 is the length of that word.
int slotOf(const Forms::Control& row) {
    const QString address = row.address.list;
    return address.mid(address.lastIndexOf("Parameter") + 9).toInt() - 1;
}

} // namespace

OstraEditor::OstraEditor(const EffectPanel& panel, EffectPanel::Block block,
                         IGenericEditorPluginInterface* owner)
    : Ui(panel.form), m_panel(panel), m_block(block), m_owner(owner),
      m_effect(OstraEffects::make(panel.effect)) {
    begin(*this, groups[block].parameters);
    // A row gets a knob only if its control is a RangeControl and the effect has a parameter for
    // its slot. The connections below and m_told refer to elements of m_knobs, so the vector must
    // not change after this loop.
    for (const Forms::Control& row : panel.form.controls) {
        void* made;
        // What lands in made isn't used, as the control is looked up by its object name.
        take(made);
        const int slot = slotOf(row), parameter = panel.effect.parameterWithSlot(slot);
        auto* control = findChild<RangeControl*>(row.objectName);
        if (control && parameter >= 0) m_knobs.push_back({row, *control, slot, parameter});
    }
    end(*this);
    setObjectName("OstraEditor");
    setWindowTitle(tr("ostra_editor"));
    NS_Utilities::adjustFont(this);

    const QPixmap barePage =
        NS_Utilities::loadPixmap(Forms::barePage(panel.form.backgrounds[panel.background].path));
    for (const Knob& knob : m_knobs) {
        const YParameterStorage::Parameter& parameter = m_effect->parameters().parameter(knob.parameter);
        knob.control.setTexts([this, index = knob.parameter](int value) {
            return QString::fromStdString(m_effect->parameters().text(index, static_cast<float>(value)));
        });
        knob.control.setRange(static_cast<int>(parameter.minimum), static_cast<int>(parameter.maximum));
        knob.control.setValue(static_cast<int>(m_effect->plainValue(knob.parameter)));
        // Connected only after range and value are set, so that this knob's first values aren't
        // reported as changes.
        connect(&knob.control, &QAbstractSlider::rangeChanged, this, [&] { report(knob); });
        connect(&knob.control, &QAbstractSlider::valueChanged, this, [&] { report(knob); });
        knob.control.installEventFilter(this);
        // The inner loop goes through all knobs, since the fader of the same slot may come before
        // or after the value that follows it.
        if (auto* value = qobject_cast<CFloatingValue*>(&knob.control))
            for (const Knob& other : m_knobs)
                if (auto* slider = qobject_cast<CFader*>(&other.control); slider && other.slot == knob.slot) {
                    value->follow(*slider);
                    value->setCaption(captionPlace(other.row));
                    value->setBarePage(barePage);
                }
    }
    for (const char* name : lamps)
        if (auto* lamp = findChild<CPixmapSlider*>(name)) {
            // Lamps only show something, so the mouse passes through them.
            lamp->setAttribute(Qt::WA_TransparentForMouseEvents);
            // A lamp with 8 images takes the values 0 to 7.
            lamp->setRange(0, lamp->nSubImages() - 1);
        }

    for (const Knob& knob : m_knobs)
        if (block == EffectPanel::chorus && knob.slot == panel.notInChorus) knob.control.hide();
    showPage(panel.background);
    // isHidden tells what was hidden explicitly; isVisible would be false for all controls, as the
    // panel itself isn't shown yet.
    for (const Knob& knob : m_knobs)
        if (knob.control.isHidden() && *knob.row.caption.text) greyCaption(knob.row);

    m_graph = findChild<CReverbGraph*>();
    m_shownName = findChild<CLabelDisplay*>("shownName");
    m_shownValue = findChild<CLabelDisplay*>("shownValue");
    if (m_graph) m_graph->setRoom(panel.room);
    m_telling.setSingleShot(true);
    m_telling.setInterval(tellsFor);
    connect(&m_telling, &QTimer::timeout, this, &OstraEditor::tellNothing);
    tellNothing();
    m_effect->onChange = [this](int parameter) { showParameter(parameter); };
    // Showing each parameter once gives the graph its first values and settles at the start which
    // value counts.
    for (int i = 0; i < m_effect->parameters().parameterCount(); ++i) showParameter(i);
}

OstraEditor::~OstraEditor() = default;

HRESULT OstraEditor::setMemAPI(IMemAPI* memAPI) {
    auto* console = dynamic_cast<ZentraIMemAPI*>(memAPI);
    if (!console) return E_FAIL;
    // Binding to the same console again changes nothing, so the notifier and its connections
    // aren't made twice.
    if (console == m_console) return S_OK;
    m_console = console;
    console->assignProxyChannel(this, -1, -1, -1);
    // Now the memory sees the mouse first, and takes it.
    for (const Knob& knob : m_knobs) knob.control.installEventFilter(this);
    // The notifier of an earlier console goes before a new one is made. At the first binding the
    // pointer is null, and delete does nothing.
    delete m_meter;
    if (!m_panel.effect.meters) return S_OK;
    m_meter = new CMeterNotifier(*console, this, groups[m_block].meter, 0, SLOT(meterChanged(int)));
    connect(this, &OstraEditor::startMeter, m_meter, &CMeterNotifier::start);
    connect(this, &OstraEditor::stopMeter, m_meter, &CMeterNotifier::stop);
    // Other levels come from now on, also when the choice was only repeated.
    if (auto* choice = findChild<CPixmapSlider*>("meter"))
        connect(choice, qOverload<const QString&>(&CPixmapSlider::valueChanged), m_meter,
                &CMeterNotifier::start);
    return S_OK;
}

HRESULT OstraEditor::ownerAddOn(IGenericEditorPluginInterface** out) {
    if (!out || !m_owner) return E_FAIL;
    *out = m_owner;
    return S_OK;
}

// A control has another range or value. With a new range, the effect first shows its old value once more.
//
// What a control makes of the value that it is shown doesn't count: while another effect is being chosen, the
// controls of a parameter don't yet agree on its range, and would correct each other without end.
void OstraEditor::report(const Knob& knob) {
    if (m_showing) return;
    const RangeControl& control = knob.control;
    const auto value = static_cast<float>(control.value());
    // The value was read before this call, because setRange can put the effect's old value back
    // into the control.
    m_effect->setRange(knob.parameter, static_cast<float>(control.minimum()),
                       static_cast<float>(control.maximum()));
    m_effect->setPlainValue(knob.parameter, value);
    // A silent control is being set by code, so its value reaches the effect but not the
    // information line.
    if (!control.silent) tell(knob);
}

// The effect has another value.
void OstraEditor::showParameter(int parameter) {
    const int value = static_cast<int>(m_effect->plainValue(parameter));
    m_showing = true;
    // Several controls can belong to one parameter, such as a fader and its floating value, so the
    // loop goes on after a match.
    for (const Knob& knob : m_knobs) {
        if (knob.parameter != parameter) continue;
        const TMemSilentHelper onlyShown(knob.control.silent, MemOperation::changed);
        knob.control.setValue(value);
    }
    m_showing = false;
    if (m_graph) m_graph->setParameter(m_panel.effect.parameters[parameter].slot, value);
    // The information line follows the value here without starting its time anew.
    if (m_told && m_told->parameter == parameter) showTold();
    showWhatCounts();
}

// The rule reads the values of two slots and decides whether that of a third one counts. As
// m_counts starts as true, the undimmed look needs no work until the answer first changes.
void OstraEditor::showWhatCounts() {
    const Dependence* rule = m_panel.dependence;
    if (!rule) return;
    const auto valueIn = [&](int slot) {
        return static_cast<int>(m_effect->plainValue(m_panel.effect.parameterWithSlot(slot)));
    };
    const bool counts = rule->counts(valueIn(rule->first), valueIn(rule->second));
    if (counts == m_counts) return;
    m_counts = counts;
    // setGreyed greys a caption but has no step that undoes it, so the page's picture is loaded
    // afresh before the controls are updated.
    setBackgroundPixmap(NS_Utilities::loadPixmap(m_panel.form.backgrounds[m_panel.background].path));
    for (const Knob& knob : m_knobs)
        if (knob.slot == rule->slot) setGreyed(knob, !counts);
}

// It only looks so: the control still takes the mouse, or nobody could make its value count again.
void OstraEditor::setGreyed(const Knob& knob, bool greyed) {
    const QColor& color = greyed ? dimmed : Forms::orange;
    // The bool serves as the image number: 0 is the normal dial, 1 the greyed one.
    if (auto* dial = qobject_cast<CDial*>(&knob.control)) dial->setCurrentImage(greyed);
    if (auto* text = qobject_cast<CTextSlider*>(&knob.control)) text->setForegroundColor(color);
    if (auto* value = qobject_cast<CFloatingValue*>(&knob.control)) value->setForegroundColor(color);
    if (auto* slider = qobject_cast<CFader*>(&knob.control))
        slider->setStripPixmap(
            NS_Utilities::loadPixmap(greyed ? ":/img/owah_sld_dis.png" : ":/img/owah_sld.png"));
    if (greyed && *knob.row.caption.text) greyCaption(knob.row);
}

// The user has moved a control.
void OstraEditor::tell(const Knob& knob) {
    // Only shownName is checked, so a panel that has it must have shownValue as well. Panels
    // without them never set m_told, which keeps showTold from running there.
    if (!m_shownName) return;
    m_told = &knob;
    m_shownName->setText(QString(m_panel.effect.parameters[knob.parameter].name).toUpper());
    showTold();
    // Starting a running timer begins its 1500 milliseconds again, so the text stays while the
    // control is still being moved.
    m_telling.start();
}

void OstraEditor::showTold() {
    m_shownValue->setText(m_told->control.textOf(m_told->control.value()).toUpper());
}

// Puts the effect's name back in place of the parameter's, at the start and when the time is up.
void OstraEditor::tellNothing() {
    if (!m_shownName) return;
    m_told = nullptr;
    m_shownName->setText(QString(m_panel.effect.type.name).toUpper());
    m_shownValue->setText({});
}

void OstraEditor::meterChanged(int levels) {
    YVuBuffer& meters = m_effect->meters();
    // The lowest byte belongs to channel 0, and seven bits of each byte are used: 0x4020 gives
    // 0x20 for channel 0 and 0x40 for channel 1.
    for (int meter = 0; meter < meters.channelCount(); ++meter)
        meters.set(meter, m_panel.effect.meterToNormalised(levels >> 8 * meter & 0x7F));
    showLevels();
}

void OstraEditor::showLevels() {
    // The normalised level picks the image: with 8 images, 0.5 gives image 4.
    for (int meter = 0; meter < m_effect->meters().channelCount(); ++meter)
        if (auto* lamp = findChild<CPixmapSlider*>(lamps[meter]))
            lamp->setValue(static_cast<int>(m_effect->meters().get(meter) * lamp->nSubImages()));
}

// The arrow keys go on with the control that the hand has used last.
bool OstraEditor::eventFilter(QObject* watched, QEvent* event) {
    // As focus proxy, the control gets the focus whenever the panel is given it. The event is only
    // noted here and goes on to the base class.
    if (event->type() == QEvent::MouseButtonPress || event->type() == QEvent::Wheel)
        setFocusProxy(static_cast<QWidget*>(watched));
    return CBgFrame::eventFilter(watched, event);
}

void OstraEditor::mousePressEvent(QMouseEvent* event) {
    // With the proxy still set, setFocus would hand the focus to the control used last instead of
    // the panel.
    setFocusProxy(nullptr);
    setFocus(Qt::MouseFocusReason);
    CBgFrame::mousePressEvent(event);
}

void OstraEditor::showEvent(QShowEvent* event) {
    CBgFrame::showEvent(event);
    // A signal instead of a call, as there may be no notifier; then nothing is connected and
    // nothing happens.
    emit startMeter();
}

void OstraEditor::hideEvent(QHideEvent* event) {
    CBgFrame::hideEvent(event);
    emit stopMeter();
}
