/*
 * Turns a Markdown text into an A4 PDF, set in a given font. The document is first laid out for
 * the same writer that prints it, so that page breaks can be put before headings that would be
 * parted from their text. After that the page size is taken back and print() makes the pages
 * itself.
 */
#include <QAbstractTextDocumentLayout>
#include <QFile>
#include <QFontDatabase>
#include <QGuiApplication>
#include <QPageSize>
#include <QPdfWriter>
#include <QScreen>
#include <QTextBlock>
#include <QTextCursor>
#include <QTextDocument>
#include <QTextFrame>
#include <QTextLayout>

#include <algorithm>
#include <cstdio>

namespace {

// Headings go to the page that has the first two lines below them. The pages are those that print() makes,
// with a margin of 2 cm of its own.
void keepHeadingsWithTheirText(QTextDocument& document, QPdfWriter& writer) {
    // In pixels of the screen: at 96 dots per inch, 96 * 2 / 2.54 = 75.6, cut to 75.
    const int margin = static_cast<int>(QGuiApplication::primaryScreen()->logicalDotsPerInch() * 2 / 2.54);
    QTextFrameFormat frame = document.rootFrame()->frameFormat();
    frame.setMargin(margin);
    document.rootFrame()->setFrameFormat(frame);
    // The measuring must use the writer's resolution and width, or lines would break elsewhere
    // than in print.
    document.documentLayout()->setPaintDevice(&writer);
    document.setPageSize(QSizeF(writer.width(), writer.height()));
    const auto pageOf = [&](const QTextBlock& block, int line) {
        document.documentLayout()->blockBoundingRect(block); // lays it out
        const QTextLayout& text = *block.layout();
        // A paragraph of one line has no second, so its last line is taken instead.
        const qreal y = text.lineAt(std::min(line, text.lineCount() - 1)).y();
        return static_cast<int>((text.position().y() + y) / writer.height());
    };
    // Goes from front to back because each new break moves what is below it, and the later
    // headings must be measured in their new places. The last block has no text after it and is
    // left out.
    for (QTextBlock block = document.begin(); block.next().isValid(); block = block.next()) {
        QTextBlockFormat format = block.blockFormat();
        if (format.headingLevel() == 0 || pageOf(block, 0) == pageOf(block.next(), 1)) continue;
        format.setPageBreakPolicy(QTextFormat::PageBreak_AlwaysBefore);
        QTextCursor(block).setBlockFormat(format);
    }
    // An invalid size means that the document isn't paginated; otherwise print() would take over
    // the pages as they are.
    document.setPageSize(QSizeF());
}

} // namespace

// Sets a manual written in Markdown as a PDF document.
int main(int argc, char* argv[]) {
    if (argc != 4) {
        std::fputs("usage: sonorak-manual MARKDOWN FONT PDF\n", stderr);
        return 2;
    }
    // Must exist before the font database and the screen are used.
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
    writer.setPageMargins(QMarginsF(5, 5, 5, 5), QPageLayout::Millimeter);
    writer.setTitle("Sonorak Editor");
    keepHeadingsWithTheirText(document, writer);
    document.print(&writer);
    return 0;
}
