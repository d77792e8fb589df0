#include "host/app/editorhost.h"

#include <QApplication>

#include <cstdio>
#include <cstdlib>

namespace {

// Qt ends the program when it finds no display, and advises to install it anew.
void tellMissingDisplay(QtMsgType type, const QMessageLogContext&, const QString&) {
    if (type != QtFatalMsg) return;
    std::fputs("The Sonorak Editor needs a display: start it on a desktop.\n", stderr);
    std::_Exit(1);
}

} // namespace

int main(int argc, char* argv[]) {
    const auto usual = qInstallMessageHandler(tellMissingDisplay);
    QApplication application(argc, argv);
    qInstallMessageHandler(usual);
    return EditorHost(systemMidiDriver()).run();
}
