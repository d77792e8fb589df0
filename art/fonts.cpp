#include "art/fonts.h"

#include <QDir>
#include <QFontDatabase>

namespace Art {

void registerFonts() {
    const QDir fonts(":/fonts");
    for (const QString& file : fonts.entryList()) QFontDatabase::addApplicationFont(fonts.filePath(file));
}

} // namespace Art
