/*
 * Lets processes meet through files in a common folder. The constructor listens on a local socket
 * there, publish writes the socket's path to a file named after the carrier, and openLine in
 * another process reads that file and connects to the path in it. While m_slot is empty nothing is
 * published, but lines to others can still be opened if there is a folder.
 */
#include "syssrv/evtsrv/mailslotcarrier.h"

#include "base/ydebug.h"
#include "platform/environment.h"
#include "platform/ownfile.h"
#include "platform/temporaryfile.h"
#include "syssrv/evtsrv/behave.h"

#include <atomic>
#include <fstream>
#include <system_error>

namespace EvtSrv {

MailSlotCarrierManager::MailSlotCarrierManager(EventPortManager* manager)
    : LineCarrierManager(manager), m_folder(meetingFolder()) {
    if (m_folder.empty()) return;
    static std::atomic<std::uint32_t> count{0};
    // The count keeps several managers of one process apart: in process 412 the first two get
    // sonorak-412-0 and sonorak-412-1.
    const auto slot = m_folder / ("sonorak-" + std::to_string(processId()) + "-" + std::to_string(count++));
    std::error_code ignored;
    std::filesystem::remove(slot, ignored); // of an earlier process with this number
    const auto address = SocketAddress::local(slot);
    auto socket = address ? Socket::listen(*address) : Socket();
    if (socket) {
        // Set only once the socket listens, since publish and the destructor take a filled m_slot
        // to mean that the path is in use.
        m_slot = slot;
        listen(std::move(socket), false);
    } else {
        BSTD::YDebug::dumpError(
            "MailSlotCarrierManager::initMailSlot %s) CreateMailslot failed. [error:%d]\n", slot.c_str(),
            Socket::lastError());
    }
}

MailSlotCarrierManager::~MailSlotCarrierManager() {
    std::error_code ignored;
    if (!m_slot.empty()) std::filesystem::remove(m_slot, ignored);
}

std::filesystem::path MailSlotCarrierManager::linkOf(const std::string& name) const {
    // A separator in the name could lead out of the folder. The longest name, 239 characters,
    // gives a file name of 248. Callers must check for the empty path.
    const bool isUsable = !m_folder.empty() && name.size() < 240 && name.find_first_of("\\/:") == name.npos;
    return isUsable ? m_folder / ("mailslot-" + name) : std::filesystem::path();
}

std::uint32_t MailSlotCarrierManager::openLine(const char* serverName, std::uint32_t) {
    const auto link = linkOf(serverName);
    const auto slot = link.empty() ? std::nullopt : readOwnFile(link);
    const auto address = slot ? SocketAddress::local(*slot) : std::nullopt;
    return address ? openConnection(*address) : NoLine;
}

bool MailSlotCarrierManager::canConnectCarrier(const char* serverName, std::uint32_t conBehave) {
    // Finds out by opening the line, so a yes leaves a connection behind.
    return !(conBehave & ConBehave_DisableOtherProcess) && openLine(serverName, conBehave) != NoLine;
}

// The link changes in one step, so nobody reads half of it.
std::uint32_t MailSlotCarrierManager::publish(PeerCarrier& carrier) {
    const auto link = linkOf(carrier.getCarrierName());
    if (link.empty() || m_slot.empty()) return EvtRes_Success;
    // Written in the same folder because a rename replaces its target in one step only within one
    // file system.
    const auto written = makeTemporaryFile(m_folder);
    std::ofstream(written) << m_slot;
    std::error_code error;
    std::filesystem::rename(written, link, error);
    if (error)
        BSTD::YDebug::dumpError("MailSlotCarrierManager::makeLink %s) write failed. [error:%d]\n",
                                link.c_str(), error.value());
    return EvtRes_Success;
}

// The name may belong to somebody else by now.
std::uint32_t MailSlotCarrierManager::withdraw(PeerCarrier& carrier) {
    const std::string name = carrier.getCarrierName();
    const auto link = linkOf(name);
    std::error_code ignored;
    if (!link.empty() && !isServedByOther(carrier) && readOwnFile(link) == m_slot)
        std::filesystem::remove(link, ignored);
    return EvtRes_Success;
}

} // namespace EvtSrv
