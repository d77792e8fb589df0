#include "utilities/files.h"

#include "platform/module.h"
#include "utilities/dialogs.h"

#include <QCoreApplication>
#include <QDesktopServices>
#include <QUrl>

namespace NS_Utilities {

void enumDirectory(QDir& folder, QStringList& files, bool recursive) {
    folder.setFilter(QDir::Dirs | QDir::Files | QDir::NoSymLinks | QDir::NoDotAndDotDot);
    for (const QFileInfo& entry : folder.entryInfoList()) {
        if (entry.isFile()) {
            files.append(entry.absoluteFilePath());
        } else if (recursive) {
            QDir below(entry.absoluteFilePath());
            enumDirectory(below, files, true);
        }
    }
}

QString moduleLocation(const void* module) {
    return module ? QString::fromStdString(modulePath(module).string())
                  : QCoreApplication::applicationFilePath();
}

bool LaunchHelpSystem(const QString& path) {
    return QFileInfo(path).isFile() && QDesktopServices::openUrl(QUrl::fromLocalFile(path));
}

void ShowHelpDocumentation(const QString& title, QWidget* parent, const QString& fileName,
                           const void* module) {
    const QString path = QFileInfo(moduleLocation(module)).dir().filePath(fileName);
    if (LaunchHelpSystem(path)) return;
    const QString text =
        QFileInfo(path).isFile()
            ? "No program was found that shows PDF documents. Install one to read \"%1\"."
            : "Failed to load \"%1\" help document.\r\nPlease try re-installing the package.";
    showMessage(parent, QMessageBox::Warning, title, text.arg(path));
}

} // namespace NS_Utilities
