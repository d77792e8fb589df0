#pragma once

#include "syssrv/evtsrv/linecarrier.h"

#include <filesystem>

namespace EvtSrv {

// The transport between the processes of one user on one computer. Each manager has a slot, a socket in the
// user's meeting folder, and each public name has a link there: a file with the path of the slot.
class SONORAK_TARNSYSSRV_EXPORT MailSlotCarrierManager final : public LineCarrierManager {
public:
    explicit MailSlotCarrierManager(EventPortManager* manager);
    ~MailSlotCarrierManager() override;

    _CarrierKind getCarrierKind() const override { return CarrierKind_MailSlot; }
    bool canConnectCarrier(const char* serverName, std::uint32_t conBehave) override;

protected:
    const char* className() const override { return "MailSlotCarrierManager"; }
    std::uint32_t portError() const override { return EvtRes_IpcPortError; }
    std::uint32_t openLine(const char* serverName, std::uint32_t conBehave) override;
    std::uint32_t publish(PeerCarrier& carrier) override;
    std::uint32_t withdraw(PeerCarrier& carrier) override;

private:
    std::filesystem::path linkOf(const std::string& name) const;

    const std::filesystem::path m_folder;
    std::string m_slot; // empty when there is none
};

} // namespace EvtSrv
