#include "art/pictures.h"

#include <QDir>
#include <QFontDatabase>
#include <QGuiApplication>

#include <cstdio>

namespace {

bool saveList(const QString& path, const QStringList& files) {
    QFile list(path);
    if (!list.open(QIODevice::WriteOnly)) return false;
    QByteArray text = "<RCC><qresource prefix=\"/\">\n";
    for (const QString& file : files) text += "<file>" + file.toUtf8() + "</file>\n";
    text += "</qresource></RCC>\n";
    return list.write(text) == text.size() && list.flush();
}

} // namespace

// Draws every picture of the editor into a folder that holds the fonts, and lists both in art.qrc.
int main(int argc, char* argv[]) {
    if (argc != 2) {
        std::fputs("usage: sonorak-art FOLDER\n", stderr);
        return 2;
    }
    QGuiApplication application(argc, argv);
    const QDir target(argv[1]);
    QStringList files;
    for (const QString& font : QDir(target.filePath("fonts")).entryList({"*.ttf"})) {
        files << "fonts/" + font;
        QFontDatabase::addApplicationFont(target.filePath(files.last()));
    }

    for (const Art::Strip& strip : Art::allPictures()) {
        for (const int resolution : {1, 2}) {
            QString file = strip.path.mid(2); // a resource's path begins with ":/"
            if (resolution == 2) file.replace(".png", "@2x.png");
            target.mkpath(QFileInfo(file).path());
            // The resource compiler compresses better: it sees that a frame looks much like the one before.
            constexpr int uncompressed = 100;
            if (!Art::rendered(strip, resolution).save(target.filePath(file), "PNG", uncompressed)) {
                std::fprintf(stderr, "%s can't be written\n", qPrintable(target.filePath(file)));
                return 1;
            }
            files << file;
        }
    }
    if (!saveList(target.filePath("art.qrc"), files)) {
        std::fputs("art.qrc can't be written\n", stderr);
        return 1;
    }
}
