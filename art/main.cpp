#include "art/pictures.h"

#include <QDir>
#include <QFontDatabase>
#include <QGuiApplication>

#include <atomic>
#include <cstdio>
#include <thread>
#include <vector>

namespace {

bool saveList(const QString& path, const QStringList& files) {
    QFile list(path);
    if (!list.open(QIODevice::WriteOnly)) return false;
    QByteArray text = "<RCC><qresource prefix=\"/\">\n";
    for (const QString& file : files) text += "<file>" + file.toUtf8() + "</file>\n";
    text += "</qresource></RCC>\n";
    return list.write(text) == text.size() && list.flush();
}

QString fileOf(const Art::Strip& strip, int resolution) {
    QString file = strip.path.mid(2); // a resource's path begins with ":/"
    return resolution == 1 ? file : file.replace(".png", "@2x.png");
}

bool draw(const Art::Strip& strip, int resolution, const QDir& target) {
    const QString file = target.filePath(fileOf(strip, resolution));
    // The resource compiler compresses better: it sees that a frame looks much like the one before.
    constexpr int uncompressed = 100;
    if (Art::rendered(strip, resolution).save(file, "PNG", uncompressed)) return true;
    std::fprintf(stderr, "%s can't be written\n", qPrintable(file));
    return false;
}

// Every processor draws the next picture that nobody draws yet.
bool drawAll(const Art::Strips& pictures, const QDir& target) {
    std::atomic<std::size_t> next = 0;
    std::atomic<bool> isWhole = true;
    const auto work = [&] {
        for (std::size_t i; (i = next++) < pictures.size();)
            for (const int resolution : {1, 2})
                if (!draw(pictures[i], resolution, target)) isWhole = false;
    };
    {
        std::vector<std::jthread> others(std::thread::hardware_concurrency());
        for (std::jthread& other : others) other = std::jthread(work);
        work();
    }
    return isWhole;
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

    const Art::Strips pictures = Art::allPictures();
    for (const Art::Strip& strip : pictures) {
        for (const int resolution : {1, 2}) files << fileOf(strip, resolution);
        target.mkpath(QFileInfo(files.last()).path());
    }
    if (!drawAll(pictures, target)) return 1;
    if (!saveList(target.filePath("art.qrc"), files)) {
        std::fputs("art.qrc can't be written\n", stderr);
        return 1;
    }
}
