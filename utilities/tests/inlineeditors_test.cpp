/*
 * Types into the line edit that CNumEdit and CStrEdit open over a field and checks what they
 * propose when the edit ends. An edit starts with doEdit(), takes real key events and ends by a
 * key, by a change of focus or by abortInput(); signal spies then count the proposals and aborts.
 * The window has to be active first, because the edits depend on the keyboard focus.
 */
#include "utilities/inlineeditors.h"

#include "utilities/ccustomlineedit.h"

#include <QApplication>
#include <QClipboard>
#include <QMenu>
#include <QSignalSpy>
#include <QTimer>
#include <QtTest>

#include <gtest/gtest.h>

namespace {

using NS_Utilities::CNumEdit;
using NS_Utilities::CStrEdit;

// A window with a field that is edited and another to go to.
class InlineEditing : public testing::Test {
protected:
    void SetUp() override {
        // ClickFocus keeps both widgets out of the Tab order, so Tab alone would not move the
        // focus to either of them.
        field.setFocusPolicy(Qt::ClickFocus);
        other.setFocusPolicy(Qt::ClickFocus);
        field.setGeometry(10, 10, 80, 16);
        window.show();
        window.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    }
    // Looks the line edit up by its object name at each call and gives null when the field has
    // none.
    QLineEdit* box() const { return field.findChild<QLineEdit*>("private.veltrix/fw/dynamic_edit_control"); }

    QWidget window;
    QWidget field{&window};
    QWidget other{&window};
};

TEST_F(InlineEditing, ANumberOpensWithoutItsUnitAndInTheGivenFormat) {
    CNumEdit editor(&field, "editor");
    // The unit is dropped and the number formatted, so 1.26 kHz becomes 1.3. After a leading
    // currency sign the number stays as written, 5 and not 5.0. A text without a number opens as
    // 0.
    const struct {
        const char16_t* text;
        const char* format;
        const char* shown;
    } cases[] = {
        {u"-12.5dB", "%.1f", "-12.5"},      {u"64", "%.0f", "64"}, {u"1.26 kHz", "%.1f", "1.3"},
        {u"\u20AC 5x", "%.1f", "\u20AC 5"}, {u"off", "%.0f", "0"},
    };
    for (const auto& [text, format, shown] : cases) {
        editor.doEdit(QString::fromUtf16(text), format);
        EXPECT_EQ(box()->text(), shown);
        EXPECT_EQ(box()->selectedText(), shown);
        EXPECT_TRUE(box()->hasFocus());
        EXPECT_EQ(box()->geometry(), field.rect());
    }
}

TEST_F(InlineEditing, AnEditEndsWithOneProposalOrNone) {
    CNumEdit editor(&field, "editor");
    QSignalSpy proposed(&editor, &CNumEdit::numberProposed);
    QSignalSpy aborted(&editor, &CNumEdit::aborted);
    // Input is filtered while it is typed: the seventh digit is not taken, letters are dropped and
    // a comma counts as the decimal point, so "1a,2" gives 1.2. A lone "-", no input or the old
    // value is no proposal.
    const struct {
        const char* typed;
        Qt::Key end; // none: the user goes to the other field
        QList<QVariant> proposal;
    } cases[] = {
        {"12.5", Qt::Key_Return, {12.5}},
        {"-7", {}, {-7.0}},
        {"1234567", Qt::Key_Return, {123456.0}},
        {"1a,2", Qt::Key_Return, {1.2}},
        {"+7semi", Qt::Key_Return, {7.0}},
        {"8", Qt::Key_Tab, {8.0}},
        {"55", Qt::Key_Escape, {}},
        {"-", {}, {}},
        {"", Qt::Key_Return, {}},
        {"", {}, {}},
        {"64", Qt::Key_Return, {}}, // what was there
    };
    for (const auto& [typed, end, proposal] : cases) {
        editor.doEdit("64", "%.0f");
        QTest::keyClicks(box(), typed);
        if (end)
            QTest::keyClick(box(), end);
        else
            other.setFocus(Qt::MouseFocusReason);
        EXPECT_EQ(proposed.size(), proposal.size()) << typed;
        // Exactly one of the two signals comes: one abort where nothing is proposed, none
        // otherwise.
        EXPECT_EQ(aborted.size(), 1 - proposal.size()) << typed;
        if (!proposed.isEmpty()) {
            EXPECT_EQ(proposed.first(), proposal);
        }
        EXPECT_TRUE(box()->isHidden());
        // A key gives the focus back to the field, but a user who went elsewhere must not be
        // pulled back.
        EXPECT_TRUE(end ? field.hasFocus() : other.hasFocus()) << typed;
        proposed.clear();
        aborted.clear();
    }
}

TEST_F(InlineEditing, TwoEditorsOfAFieldShareTheLineEditOfTheFirst) {
    CStrEdit text(&field, "text");
    CNumEdit number(&field, "number");
    QSignalSpy proposed(&text, &CStrEdit::stringProposed);
    text.setForegroundColor(Qt::red);
    text.doEdit("C 3", QRegularExpression("[A-G] ?[0-9]"));
    // The typed text replaces the old one, and the x is refused because the pattern ends with the
    // digit.
    QTest::keyClicks(box(), "G9x");
    QTest::keyClick(box(), Qt::Key_Return);
    ASSERT_EQ(proposed.size(), 1);
    EXPECT_EQ(proposed.first().first(), "G9");

    // The line edit already exists with the first color, so green does not show.
    text.setForegroundColor(Qt::green);
    text.doEdit("C 3", QRegularExpression());
    EXPECT_EQ(box()->palette().color(QPalette::Text), QColor(Qt::red));
    number.abortInput();
    number.doEdit("5", "%.0f");
    EXPECT_EQ(field.findChildren<QLineEdit*>().size(), 1);
    number.abortInput();
    EXPECT_TRUE(box()->isHidden());
    // The edit of "C 3" that was broken off has added no proposal to the first one.
    EXPECT_EQ(proposed.size(), 1);
}

TEST_F(InlineEditing, AFieldMayGoWhileItIsEdited) {
    auto* gone = new QWidget(&window);
    // A child added to a visible window stays hidden until it is shown.
    gone->show();
    auto* editor = new CNumEdit(gone, nullptr);
    QSignalSpy proposed(editor, &CNumEdit::numberProposed);
    editor->doEdit("1", "%.0f");
    // The line edit goes down with the field in the middle of an edit, and this must not send a
    // proposal.
    delete gone;
    EXPECT_TRUE(proposed.isEmpty());
}

// The context menu's entries that can be chosen.
QStringList enabledEntries(QWidget* edit) {
    QStringList enabled;
    // The menu runs its own event loop inside sendEvent(), so the timer has to be set before and
    // fires while the menu is open. Closing the menu lets sendEvent() return.
    QTimer::singleShot(0, edit, [&] {
        auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
        ASSERT_TRUE(menu);
        for (const QAction* action : menu->actions())
            if (action->isEnabled() && !action->isSeparator()) enabled << action->text();
        menu->close();
    });
    QContextMenuEvent event(QContextMenuEvent::Mouse, QPoint(1, 1), edit->mapToGlobal(QPoint(1, 1)));
    QApplication::sendEvent(edit, &event);
    return enabled;
}

TEST_F(InlineEditing, OnlyWhatTheFieldTakesCanBePasted) {
    CNumEdit editor(&field, "editor");
    editor.doEdit("64", "%.0f");
    QApplication::clipboard()->setText("loud");
    EXPECT_EQ(enabledEntries(box()), QStringList({"Cu&t", "&Copy"}));
    QApplication::clipboard()->setText("12.5");
    // Typing replaces the selection, so there is nothing to cut or copy, but something to undo.
    QTest::keyClicks(box(), "7");
    EXPECT_EQ(enabledEntries(box()), QStringList({"&Undo", "&Paste"}));
    EXPECT_TRUE(QTest::qWaitFor([&] { return box()->hasFocus(); })); // the menu does not end the edit
    // A release without its press must not end the edit, whereas the full key click below restores
    // 64.
    QTest::keyRelease(box(), Qt::Key_Escape);                        // which was pressed in the menu
    EXPECT_EQ(box()->text(), "7");

    QTest::keyClick(box(), Qt::Key_Escape);
    EXPECT_EQ(box()->text(), "64");
    editor.doEdit("64", "%.0f");
    // doEdit() has selected everything, so the pasted number replaces 64.
    box()->paste();
    QTest::keyRelease(box(), Qt::Key_Escape); // in a menu again
    EXPECT_EQ(box()->text(), "12.5");
}

} // namespace
