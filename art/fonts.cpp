#include "art/fonts.h"

#include "platform/embed.h"

#include <QDir>
#include <QFontDatabase>
#include <QResource>

EMBED(artresources, RESOURCES);

namespace Art {

namespace {

// The pictures and fonts are there as long as the library is, which a host may unload.
const struct Resources {
    const uchar* const bytes = reinterpret_cast<const uchar*>(artresources);
    Resources() { QResource::registerResource(bytes); }
    ~Resources() { QResource::unregisterResource(bytes); }
} resources;

} // namespace

void registerFonts() {
    const QDir fonts(":/fonts");
    for (const QString& file : fonts.entryList()) QFontDatabase::addApplicationFont(fonts.filePath(file));
}

} // namespace Art
