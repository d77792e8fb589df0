/*
 * Sets fixed pixel sizes for known font families, picks the menu font by language and shortens
 * texts to a given width. The known families stand in a table that adjustFont searches by exact
 * name.
 */
#include "utilities/text.h"

#include "utilities/application.h"

#include <QFontMetrics>

#include <algorithm>

namespace NS_Utilities {

namespace {

struct ProductFont {
    const char* family;
    int pixelSize;
};
constexpr ProductFont productFonts[] = {
    {"Brevandi font 7 Bold", 7}, {"Brevandi font 7 Reg", 7},   {"Brevandi font 8", 8},
    {"Brevandi font 10", 10},    {"Brevandi font Rogan 8", 8},
};

} // namespace

void adjustFont(QWidget* root) {
    if (!root) return;
    // Children come first and without condition, because one with its own font may lie below a
    // widget that has none.
    for (QWidget* child : root->findChildren<QWidget*>(Qt::FindDirectChildrenOnly)) adjustFont(child);
    // A font that is merely inherited stays untouched.
    if (!root->testAttribute(Qt::WA_SetFont)) return;

    QFont font = root->font();
    const auto known = std::ranges::find_if(
        productFonts, [&](const ProductFont& product) { return font.family() == product.family; });
    if (known == std::end(productFonts)) return;
    font.setPixelSize(known->pixelSize);
    root->setFont(font);
}

QFont menuFont() {
    QFont font(isLanguageJp() ? QStringLiteral("ＭＳ Ｐゴシック") : QStringLiteral("Brevandi font 8"));
    font.setPixelSize(isLanguageJp() ? 10 : 8);
    font.setStyleStrategy(QFont::PreferQuality);
    return font;
}

QString trimText(const QPaintDevice* device, const QFont& font, const QString& text, int width,
                 const QString& marker, Qt::Alignment alignment) {
    const QFontMetrics metrics(font, device);
    const auto fits = [&](const QString& candidate) { return metrics.horizontalAdvance(candidate) <= width; };
    if (fits(text)) return text;

    const auto side = alignment & Qt::AlignHorizontal_Mask;
    QString rest = text;
    QString result = marker;
    // Each round takes one more character, so the loop ends. For "000000" cut in the middle, index
    // 3 goes first and then index 2, giving "00~00". If nothing fits, the marker remains, even
    // when it is too wide.
    while (!rest.isEmpty()) {
        const auto cut = side == Qt::AlignLeft      ? 0
                         : side == Qt::AlignHCenter ? rest.size() / 2
                                                    : rest.size() - 1;
        rest.remove(cut, 1);
        result = rest.left(cut) + marker + rest.mid(cut);
        if (fits(result)) break;
    }
    return result;
}

} // namespace NS_Utilities
