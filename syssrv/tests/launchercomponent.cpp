// A component for the launcher's test. Its first argument is the text that it leaves its name in.

#include <string>

extern "C" {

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
