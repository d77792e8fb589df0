/*
 * Makes the application object before the host, and passes on the host's exit code.
 */
#include "host/app/editorhost.h"
#include "host/app/editorprogram.h"

int main(int argc, char* argv[]) {
    const EditorProgram program(argc, argv);
    return EditorHost(systemMidiDriver()).run();
}
