#include "host/app/editorhost.h"
#include "host/app/editorprogram.h"
#include "instrument/democheck.h"
#include "instrument/instrumentcable.h"
#include "instrument/panelinput.h"

#include <QTemporaryDir>

#include <cstdio>
#include <optional>

// The editor with an instrument in software at the other end, for a computer without MIDI. Lines on the
// standard input are done at the instrument's panel. With --check, the program tries itself.
int main(int argc, char* argv[]) {
    const bool checks = argc > 1 && std::string_view(argv[1]) == "--check";
    // The editor's own preferences stay as they are.
    const QTemporaryDir settings;
    qputenv("XDG_CONFIG_HOME", settings.path().toLocal8Bit());

    const EditorProgram program(argc, argv);
    InstrumentCable cable;
    EditorHost host(cable.driver());
    std::optional<DemoCheck> check;
    if (checks) check.emplace(host, cable.instrument(), *cable.driver());

    std::optional<PanelInput> panel;
    if (!checks) {
        std::cout << "An instrument in software is connected. START in the editor's window takes it online.\n"
                  << panelGuide << std::endl;
        panel.emplace(cable.instrument());
    }
    const int code = host.run();
    if (!checks) return code;
    if (check->failure()) std::fprintf(stderr, "After a minute still waiting for %s.\n", check->failure());
    return check->failure() ? 1 : code;
}
