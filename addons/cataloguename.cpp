#include "addons/cataloguename.h"

CatalogueName::CatalogueName(const QString& stored) : text(stored.mid(stored.lastIndexOf(':') + 1)) {
    if (text.isEmpty()) text = "---";
    if (const auto colon = stored.indexOf(':'); colon >= 0)
        category = static_cast<int>(QStringView(stored).first(colon).toUInt() & 0xFFFF);
}

QString programPlace(int program) {
    return QString::asprintf("%d  (%c-%02d)", program + 1, 'A' + program / 16, program % 16 + 1);
}
