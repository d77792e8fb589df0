#include "syssrv/utilsrv/command.h"

#include <gtest/gtest.h>

#include <string>

namespace {

using namespace UtilSrv;

// Writes its name when it is done, in small letters when it is taken back. A "!" fails.
class Letter : public Command {
public:
    Letter(std::string& text, char name, bool fails = false) : m_text(text), m_name(name), m_fails(fails) {}
    ~Letter() override { m_text += '~'; }
    bool execute() override { return write(m_name); }
    bool unexecute() override { return write(static_cast<char>(std::tolower(m_name))); }

private:
    bool write(char letter) {
        m_text += letter;
        return !m_fails;
    }
    std::string& m_text;
    char m_name;
    bool m_fails;
};

class Commands : public testing::Test {
protected:
    bool add(CommandContainer& to, char name, bool fails = false) {
        return to.executeToAdd(std::make_unique<Letter>(text, name, fails));
    }
    std::string take() { return std::exchange(text, {}); }

    std::string text;
};

TEST_F(Commands, AreTakenBackAndDoneAgainInOrder) {
    CommandManager history;
    EXPECT_EQ(history.undo(), UtilRes_NoCommand);
    for (const char name : {'A', 'B', 'C'}) EXPECT_TRUE(add(history, name));
    EXPECT_EQ(history.redo(), UtilRes_NoCommand);
    EXPECT_EQ(history.undo(), UtilRes_Success);
    EXPECT_EQ(history.undo(), UtilRes_Success);
    EXPECT_EQ(history.redo(), UtilRes_Success);
    EXPECT_EQ(take(), "ABCcbB");
    EXPECT_TRUE(add(history, 'D'));
    EXPECT_FALSE(history.canRedo());
    EXPECT_EQ(take(), "D~") << "C is gone";
    while (history.canUndo()) history.undo();
    EXPECT_EQ(take(), "dba");
}

TEST_F(Commands, GoWhenThereAreTooMany) {
    const struct {
        std::uint32_t most;
        int undone;
        const char* left; // as they are taken back
    } cases[] = {{2, 0, "cb"}, {2, 1, "c"}, {2, 2, "c"}, {1, 0, "c"}, {0, 0, ""}};
    for (const auto& c : cases) {
        CommandManager history(c.most);
        add(history, 'A');
        add(history, 'B');
        for (int i = 0; i < c.undone; ++i) history.undo();
        add(history, 'C');
        take();
        while (history.canUndo()) history.undo();
        EXPECT_EQ(take(), c.left);
    }
}

TEST_F(Commands, ThatFailStopNobody) {
    CommandManager history;
    EXPECT_FALSE(add(history, 'A', true));
    EXPECT_EQ(history.undo(), UtilRes_UnexecuteError);
    EXPECT_EQ(history.redo(), UtilRes_ExecuteError);
    EXPECT_TRUE(history.canUndo());

    CommandContainer all;
    all.add(std::make_unique<Letter>(text, 'X'));
    all.add(std::make_unique<Letter>(text, 'Y', true));
    all.add(std::make_unique<Letter>(text, 'Z'));
    take();
    EXPECT_FALSE(all.execute());
    EXPECT_FALSE(all.unexecute());
    EXPECT_EQ(take(), "XYZzyx");
}

} // namespace
