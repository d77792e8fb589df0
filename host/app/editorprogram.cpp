#include "host/app/editorprogram.h"

#include <QPalette>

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

// For message boxes, file dialogs and whatever else Qt draws: the colours of the editor's own screens.
QPalette darkPalette() {
    constexpr QColor panel(37, 38, 40), well(15, 16, 17), button(58, 60, 64), text(225, 225, 225),
        dimText(125, 128, 133), orange(255, 153, 0), chosen(196, 78, 0);
    QPalette palette(button, panel);
    for (const auto role :
         {QPalette::WindowText, QPalette::Text, QPalette::ButtonText, QPalette::ToolTipText}) {
        palette.setColor(role, text);
        palette.setColor(QPalette::Disabled, role, dimText);
    }
    palette.setColor(QPalette::Base, well);
    palette.setColor(QPalette::AlternateBase, panel);
    palette.setColor(QPalette::ToolTipBase, panel);
    palette.setColor(QPalette::PlaceholderText, dimText);
    palette.setColor(QPalette::Highlight, chosen);
    palette.setColor(QPalette::HighlightedText, Qt::white);
    palette.setColor(QPalette::Link, orange);
    palette.setColor(QPalette::LinkVisited, orange);
    return palette;
}

} // namespace

EditorProgram::EditorProgram(int& argc, char** argv) : m_application(withHandler(argc), argv) {
    qInstallMessageHandler(usual);
    QApplication::setStyle("Fusion");
    QApplication::setPalette(darkPalette());
}
