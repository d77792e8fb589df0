/*
 * Lists a folder's files, finds where a module lies on disk and opens help documents in the user's
 * own viewer. ShowHelpDocumentation builds on the rest: it looks for the document beside the
 * module, hands it to LaunchHelpSystem and warns on failure. That can show at once, as a false
 * answer, or later through the callback, so one function serves both.
 */
#include "utilities/files.h"

#include "platform/module.h"
#include "utilities/dialogs.h"

#include <QCoreApplication>
#include <QDesktopServices>
#include <QPointer>
#include <QProcess>
#include <QStandardPaths>
#include <QUrl>

namespace NS_Utilities {

void enumDirectory(QDir& folder, QStringList& files, bool recursive) {
    // The filter stays set on the caller's QDir. Links are left out, so the recursion can't run in
    // circles.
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

bool LaunchHelpSystem(const QString& path, std::function<void()> notFound) {
    if (!QFileInfo(path).isFile()) return false;
    const QString desktop = QStandardPaths::findExecutable("xdg-open");
    if (desktop.isEmpty()) return QDesktopServices::openUrl(QUrl::fromLocalFile(path));
    // Without a parent: the program that shows the document may run in it, and stay longer than the editor.
    auto* opener = new QProcess;
    opener->setProcessChannelMode(QProcess::ForwardedChannels);
    // A true answer means no more than that the opener has started; its exit code arrives here
    // later. deleteLater(), because this runs inside a signal of the process itself.
    QObject::connect(opener, &QProcess::finished, qApp, [opener, notFound = std::move(notFound)](int code) {
        opener->deleteLater();
        if (code != 0 && notFound) notFound();
    });
    opener->start(desktop, {path});
    if (opener->waitForStarted()) return true;
    delete opener;
    return false;
}

void ShowHelpDocumentation(const QString& title, QWidget* parent, const QString& fileName,
                           const void* module) {
    const QString path = QFileInfo(moduleLocation(module)).dir().filePath(fileName);
    // The parent may be gone when the exit code arrives; the QPointer is null then, and the box
    // has no parent.
    const auto warn = [=, parent = QPointer(parent)] {
        const QString text =
            QFileInfo(path).isFile()
                ? "No program was found that shows PDF documents. Install one to read \"%1\"."
                : "Failed to load \"%1\" help document.\r\nPlease try re-installing the package.";
        showMessage(parent, QMessageBox::Warning, title, text.arg(path));
    };
    if (!LaunchHelpSystem(path, warn)) warn();
}

} // namespace NS_Utilities
