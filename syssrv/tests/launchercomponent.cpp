// A component for the launcher's test. Its first argument is the text that it leaves its name in.

#include "syssrv/evtsrv/eventportmanager.h"

#include <string>

namespace {

struct Finder : EvtSrv::PortFinder {
    EvtSrv::_CarrierKind getCarrierKind() const override { return EvtSrv::CarrierKind_Socket; }
};

} // namespace

extern "C" {

__attribute__((visibility("default"))) EvtSrv::PortFinder* launcher_createPortFinder() {
    return new Finder;
}

__attribute__((visibility("default"))) void launcher_destroyPortFinder(EvtSrv::PortFinder* finder) {
    delete finder;
}

__attribute__((visibility("default"))) void* launchercomponent_init(int count, char** arguments,
                                                                    void* manager) {
    if (count < 1 || !manager) return nullptr;
    auto* text = reinterpret_cast<std::string*>(arguments[0]);
    *text += "start ";
    return text;
}

__attribute__((visibility("default"))) void launchercomponent_fin(void* handle) {
    *static_cast<std::string*>(handle) += "end ";
}
}
