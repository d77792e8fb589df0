#include "host/app/editorprogram.h"

#include <cstdio>
#include <cstdlib>

namespace {

QtMessageHandler usual = nullptr;

// Qt ends the program when it finds no display, and advises to install it anew.
void tellMissingDisplay(QtMsgType type, const QMessageLogContext&, const QString&) {
    if (type != QtFatalMsg) return;
    std::fputs("The Sonorak Editor needs a display: start it on a desktop.\n", stderr);
    std::_Exit(1);
}

int& withHandler(int& argc) {
    usual = qInstallMessageHandler(tellMissingDisplay);
    return argc;
}

} // namespace

EditorProgram::EditorProgram(int& argc, char** argv) : m_application(withHandler(argc), argv) {
    qInstallMessageHandler(usual);
}
