#include "platform/module.h"

#include <dlfcn.h>

std::filesystem::path modulePath(const void* address) {
    Dl_info info;
    if (!dladdr(address, &info) || !info.dli_fname) return {};
    // The name of the program itself is as it was typed; everything else comes with its path.
    std::error_code error;
    auto path = std::filesystem::canonical(info.dli_fname, error);
    return error ? std::filesystem::read_symlink("/proc/self/exe", error) : path;
}

std::filesystem::path moduleDirectory(const void* address) {
    return modulePath(address).parent_path();
}
