/*
 * Finds the file behind an address and loads libraries through the dynamic loader.
 */
#include "platform/module.h"

#include <dlfcn.h>
#include <link.h>

std::filesystem::path modulePath(const void* address) {
    Dl_info info;
    link_map* module = nullptr;
    if (!dladdr1(address, &info, reinterpret_cast<void**>(&module), RTLD_DL_LINKMAP)) return {};
    std::error_code error;
    const bool isProgram = *module->l_name == '\0'; // the loader has no name for it
    // With error passed, a path that can't be resolved comes out empty instead of throwing.
    return std::filesystem::canonical(isProgram ? "/proc/self/exe" : module->l_name, error);
}

std::filesystem::path moduleDirectory(const void* address) {
    return modulePath(address).parent_path();
}

void* loadLibrary(const std::filesystem::path& path) {
    // Unresolved functions make the load fail here, not at a later call.
    return ::dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL);
}

void unloadLibrary(void* library) {
    ::dlclose(library);
}

void* libraryFunction(void* library, const char* name) {
    return ::dlsym(library, name);
}
