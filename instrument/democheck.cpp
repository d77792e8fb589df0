/*
 * Lets the editor and an instrument in software follow each other and then closes the editor. A
 * timer calls proceed every 50 milliseconds, which either completes the current step or returns
 * and tries again at the next tick. The instrument's answers come through the input's callback,
 * which leaves the value in m_answer for proceed. A second timer ends the program after a minute,
 * with m_waitingFor naming the step that was not done.
 */
#include "instrument/democheck.h"

#include "host/app/editorhost.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/imemapi.h"
#include "utilities/dialogs.h"

#include <QApplication>
#include <QTest>

#include <algorithm>

namespace {

constexpr int patienceMilliseconds = 60000, pollMilliseconds = 50;
constexpr const char* cable = "VELTRIX Sonorak Port4";

// The volume of the third part, as editor and instrument address it.
struct Volume {
    static constexpr std::int16_t block = 50, param = 12, part = 2;
    static constexpr std::uint8_t high = 0x37, mid = 2, low = 0x0E;
};
// The values differ, so that neither side's change can be mistaken for the other's.
constexpr int setAtPanel = 33, setInEditor = 99;

} // namespace

DemoCheck::DemoCheck(EditorHost& host, SoftwareInstrument& instrument, MidiDriver& driver)
    : m_host(host), m_instrument(instrument), m_output(driver.openOutput(cable)),
      m_input(driver.openInput(cable, [this](std::span<const std::uint8_t> message) {
          constexpr std::uint8_t change[] = {0xF0, 0x7D,         0x10,        0x7F,
                                             0x0D, Volume::high, Volume::mid, Volume::low};
          // The value follows the eight bytes of header and address, so a message has to be longer
          // than these.
          if (message.size() > 8 && std::ranges::equal(message.first(8), change)) m_answer = message[8];
      })) {
    // Answers each question with No, so that no dialog stops the check when the window closes.
    NS_Utilities::dialogs().message = [](auto&&...) { return QMessageBox::No; };
    connect(&m_poll, &QTimer::timeout, this, &DemoCheck::proceed);
    m_poll.start(pollMilliseconds);
    m_patience.setSingleShot(true);
    connect(&m_patience, &QTimer::timeout, this, [] { QCoreApplication::exit(1); });
    m_patience.start(patienceMilliseconds);
}

DemoCheck::~DemoCheck() = default;

void DemoCheck::askInstrument() {
    constexpr std::uint8_t request[] = {0xF0,         0x7D,        0x30,        0x7F, 0x0D,
                                        Volume::high, Volume::mid, Volume::low, 0xF7};
    m_output->send(request);
}

void DemoCheck::proceed() {
    IMemAPI* memAPI = m_host.memAPI();
    if (!memAPI) return;
    const auto volume = [&] { return memAPI->MAPI_getIndParam(Volume::block, Volume::param, Volume::part); };
    switch (m_step) {
    case 0:
        m_waitingFor = "the editor to go online";
        // It asks first. The instrument has been found when the dialog comes.
        for (QWidget* widget : QApplication::allWidgets())
            if (widget->isVisible() && widget->inherits("SyncDialog"))
                QTest::keyClick(widget, Qt::Key_Return);
        if (memAPI->MAPI_getIndParam(OnlineState::block, OnlineState::param, 0) != OnlineState::Synchronised)
            return;
        m_instrument.operate(
            std::to_array<std::uint8_t>({Volume::high, Volume::mid, Volume::low, setAtPanel}));
        break;
    case 1:
        m_waitingFor = "the editor to follow the panel";
        if (volume() != setAtPanel) return;
        memAPI->MAPI_setIndParam(Volume::block, Volume::param, Volume::part, setInEditor);
        break;
    case 2:
        m_waitingFor = "the instrument to follow the editor";
        // Asks again at every tick, since the answer comes later and the first one may still carry
        // 33.
        askInstrument();
        if (m_answer != setInEditor) return;
        break;
    default:
        m_waitingFor = nullptr;
        m_poll.stop();
        m_host.window().close();
    }
    // Reached only by a completed step; the returns above repeat theirs.
    ++m_step;
}
