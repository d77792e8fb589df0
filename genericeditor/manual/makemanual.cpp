#include <QFile>
#include <QFontDatabase>
#include <QGuiApplication>
#include <QPageSize>
#include <QPdfWriter>
#include <QTextDocument>

#include <cstdio>

// Sets a manual written in Markdown as a PDF document.
int main(int argc, char* argv[]) {
    if (argc != 4) {
        std::fputs("usage: sonorak-manual MARKDOWN FONT PDF\n", stderr);
        return 2;
    }
    QGuiApplication application(argc, argv);
    QFile text(argv[1]);
    const int fontId = QFontDatabase::addApplicationFont(argv[2]);
    if (!text.open(QIODevice::ReadOnly) || fontId < 0) {
        std::fputs("The text or the font of the manual can't be read.\n", stderr);
        return 1;
    }
    QTextDocument document;
    document.setDefaultFont(QFont(QFontDatabase::applicationFontFamilies(fontId).value(0), 11));
    document.setMarkdown(QString::fromUtf8(text.readAll()));

    QPdfWriter writer(argv[3]);
    writer.setPageSize(QPageSize(QPageSize::A4));
    writer.setPageMargins(QMarginsF(25, 25, 25, 25), QPageLayout::Millimeter);
    writer.setTitle("Sonorak Editor");
    document.print(&writer);
    return 0;
}
