/*
 * Types into a name editor that is bound to an instrument in memory, and compares what is stored
 * there with what the editor shows. The two differ while one types, and they may differ in spaces
 * afterwards. An edit ends in one of two ways, each with its own signal: Return, Tab or the loss
 * of focus store the text, while Escape or a change of the stored name drops it.
 */
#include "modelservice/tests/instrument.h"
#include "widgets/cnameeditor.h"

#include <QSignalSpy>
#include <QTest>

#include <gtest/gtest.h>

namespace {

class NameTest : public testing::Test {
protected:
    void SetUp() override {
        setStored("Bass");
        editor.setNamedAddress("00kMaster/kName");
        memory.MAPI_assignServer(&window, 0);
        // A plain widget takes no focus by itself. The window must be able to, as the tests leave
        // the editor by giving the focus to it.
        window.setFocusPolicy(Qt::ClickFocus);
        window.show();
        window.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    }
    void setStored(const char* name) { memory.MAPI_setStringParam(1, 2, 0, name); }
    // Read from the model and not from the editor, so that text which is merely shown does not
    // pass for stored.
    std::string stored() { return memory.model->name.getString(); }
    std::string shown() { return editor.text().toStdString(); }
    // Replaces the shown name.
    void type(const char* text) {
        editor.setFocus();
        editor.selectAll();
        QTest::keyClicks(&editor, text);
    }

    InstrumentMemory memory;
    QWidget window;
    CNameEditor editor{&window};
    QSignalSpy accepted{&editor, &CNameEditor::acceptEdit};
    QSignalSpy aborted{&editor, &CNameEditor::abortEdit};
};

TEST_F(NameTest, ReturnOrGoingElsewhereStoresAName) {
    EXPECT_EQ(shown(), "Bass");
    type("Le:ad");
    EXPECT_TRUE(editor.isEditing());
    // Typing alone stores nothing.
    EXPECT_EQ(stored(), "Bass");
    QTest::keyClick(&editor, Qt::Key_Return);
    EXPECT_EQ(stored(), "Lead") << "without the colon, which no instrument shows";
    EXPECT_EQ(QApplication::focusWidget(), &window);

    type("Pad");
    window.setFocus();
    EXPECT_EQ(stored(), "Pad");
    // The same name again is accepted, but makes no step in the history: three signals in all, two
    // steps.
    type("Pad");
    window.setFocus();
    EXPECT_EQ(memory.undoSteps, 2) << "one for each change";
    EXPECT_EQ(accepted.size(), 3);
    EXPECT_EQ(aborted.size(), 0);

    type("Live Stage");
    QTest::keyClick(&editor, Qt::Key_Tab);
    // Seven characters fit, and the editor shows the shortened name at once.
    EXPECT_EQ(stored(), "Live St");
    EXPECT_EQ(shown(), "Live St") << "the rest has no place there";
}

TEST_F(NameTest, EscapeAndChangesFromElsewhereBringBackTheStoredName) {
    type("Lead");
    // A release without its press belongs to something else, so it must not end the edit.
    QTest::keyRelease(&editor, Qt::Key_Escape); // which has closed a menu
    EXPECT_EQ(shown(), "Lead");
    QTest::keyClick(&editor, Qt::Key_Escape);
    EXPECT_EQ(shown(), "Bass");
    type("Lead");
    // The new name takes the place of the typed one and the editor gives up the focus. That loss
    // of focus must not store "Lead" over "Organ".
    setStored("Organ");
    EXPECT_EQ(shown(), "Organ");
    EXPECT_EQ(QApplication::focusWidget(), &window);
    EXPECT_EQ(stored(), "Organ");
    EXPECT_EQ(aborted.size(), 2);
    EXPECT_EQ(accepted.size(), 0);
}

TEST_F(NameTest, SpacesAreShownAsTheFormWantsThem) {
    struct Case {
        CNameEditor::TrancateMode mode;
        const char *name, *spaces;
    };
    // A name of nothing but spaces stays whole when one side is trimmed, and becomes empty only
    // when both are.
    const Case cases[] = {{CNameEditor::TrancateNone, "  a b  ", "   "},
                          {CNameEditor::TrancateLeftSpaces, "a b  ", "   "},
                          {CNameEditor::TrancateRightSpaces, "  a b", "   "},
                          {CNameEditor::TrancateBothSpaces, "a b", ""}};
    for (const auto& [mode, name, spaces] : cases) {
        editor.setTrancateMode(mode);
        setStored("  a b  ");
        EXPECT_EQ(shown(), name);
        // Going in and out must not write the trimmed text over the stored one.
        editor.setFocus();
        window.setFocus();
        EXPECT_EQ(stored(), "  a b  ") << "nothing was typed";
        setStored("   ");
        EXPECT_EQ(shown(), spaces);
    }
}

TEST_F(NameTest, CopiesTheNameAsItIsStored) {
    // The outer spaces must arrive in the copy, whatever the editor shows of them.
    setStored(" Bass ");
    QByteArray bytes;
    QDataStream out(&bytes, QIODevice::WriteOnly);
    editor.copyParameters(out);
    QDataStream in(bytes);
    EXPECT_EQ(TParamInfoReader(in).info.variant.toString(), " Bass ");
}

TEST_F(NameTest, IsGreyWhenItIsDisabled) {
    editor.resize(100, 20);
    // Without a frame and on black, the letters are the one thing that can have a colour. A grey
    // pixel has a saturation of 0.
    editor.setFrame(false);
    editor.setBaseColor(Qt::black);
    editor.setTextColor({255, 153, 0});
    const auto hasColor = [&] {
        const QImage face = editor.grab().toImage();
        for (int y = 0; y < face.height(); ++y)
            for (int x = 0; x < face.width(); ++x)
                if (face.pixelColor(x, y).saturation()) return true;
        return false;
    };
    EXPECT_TRUE(hasColor());
    editor.setEnabled(false);
    EXPECT_FALSE(hasColor());
}

} // namespace
