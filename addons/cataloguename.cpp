/*
 * Splits stored program names into category and text, and asks the console for the category's
 * names.
 */
#include "addons/cataloguename.h"

#include "console/zentraimemapi.h"

// "83:Full Grand" gives the text "Full Grand" and category 83, so main is 5 and sub is 3. Without
// a colon the whole string is the text.
CatalogueName::CatalogueName(const QString& stored) : text(stored.mid(stored.lastIndexOf(':') + 1)) {
    if (text.isEmpty()) text = "---";
    if (const auto colon = stored.indexOf(':'); colon >= 0)
        category = static_cast<int>(QStringView(stored).first(colon).toUInt() & 0xFFFF);
}

std::array<QString, 2> CatalogueName::categories(ZentraIMemAPI& memAPI) const {
    std::array<QString, 2> texts{"---", "---"};
    if (!hasCategory()) return texts;
    memAPI.getMainCategoryName(main(), texts[0]);
    memAPI.getSubCategoryName(main(), sub(), texts[1]);
    return texts;
}

QString programPlace(int program) {
    return QString::asprintf("%d  (%c-%02d)", program + 1, 'A' + program / 16, program % 16 + 1);
}
