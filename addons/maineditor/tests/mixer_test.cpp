#include "addons/maineditor/mainwindow.h"
#include "console/parameternames.h"
#include "genericeditor/tests/pluginhost.h"
#include "widgets/ckeyboard.h"
#include "widgets/clabeldisplay.h"
#include "widgets/cvpopup.h"

#include <QMimeData>

namespace {

constexpr int multiMode = 5;

class Mixers : public PluginHost {
protected:
    void SetUp() override {
        PluginHost::SetUp();
        console->set(kEditorState::kMode, multiMode);
        main = static_cast<MainEditorIEditorExtensions*>(window());
        for (QWidget* each : main->findChildren<QWidget*>("MixerL"))
            if (each->isVisible()) mixer = each;
        ASSERT_NE(mixer, nullptr);
    }
    QRect rowOf(int part) { return {2, 70 + 27 * part, 801, 27}; }
    QColor lightOf(int part) {
        return mixer->grab().toImage().pixelColor(rowOf(part).left() + 5, rowOf(part).top() + 16);
    }
    void playNote(int status, int note) {
        const std::uint8_t message[] = {static_cast<std::uint8_t>(status), static_cast<std::uint8_t>(note), 100};
        cable.instrument().operate(message);
        cable.instrument().finish();
    }

    MainEditorIEditorExtensions* main = nullptr;
    QWidget* mixer = nullptr;
};

TEST_F(Mixers, ChooseAPartWhereverItsRowIsClicked) {
    for (const QPoint inRow : {QPoint(15, 16), QPoint(70, 25), QPoint(795, 24)}) {
        for (const int part : {4, 11}) {
            QTest::mouseClick(mixer->childAt(rowOf(part).topLeft() + inRow), Qt::LeftButton, {},
                              mixer->childAt(rowOf(part).topLeft() + inRow)
                                  ->mapFrom(mixer, rowOf(part).topLeft() + inRow));
            EXPECT_EQ(main->currentPart(), part) << inRow.x();
        }
    }
}

TEST_F(Mixers, ShowThePartWhoseNotesSoundAndNothingAfterThem) {
    const QColor dark = lightOf(1);
    const int channel = console->get(kMultiPartParam8::kReceiveChannel.at(1));
    for (const int note : {60, 64, 67}) playNote(0x90 | channel, note);
    EXPECT_TRUE(QTest::qWaitFor([&] { return lightOf(1) != dark; }));
    playNote(0x80 | channel, 60);
    main->allNoteOff();
    EXPECT_TRUE(QTest::qWaitFor([&] { return lightOf(1) == dark; }));
}

TEST_F(Mixers, PlayThePartThatIsShown) {
    auto* keys = main->findChild<CKeyboard*>("keyboardInstrument");
    QTest::mousePress(keys, Qt::LeftButton, {}, {300, 50});
    EXPECT_TRUE(keys->grab().toImage().pixelColor(300, 50) != QColor(214, 216, 219));
    QTest::mouseRelease(keys, Qt::LeftButton, {}, {300, 50});
}

TEST_F(Mixers, BringAnEffectBackWithItsTemplateAndAllParameters) {
    const auto effect = [&] {
        std::vector<int> values{console->get(kMultiReverbParam16::kTemplateNumber)};
        for (int i = 0; i < 16; ++i) {
            ParameterAddress at = kMultiReverbParam16::kParameter1;
            at.param += i;
            values.push_back(console->get(at));
        }
        return values;
    };
    console->set(kMultiReverbParam16::kTemplateNumber, 2);
    console->set(kMultiReverbParam16::kParameter1, 7);
    const std::vector<int> before = effect();
    auto* types = mixer->findChild<CVPopup*>("reverbType");
    QWidget* arrows = types->childAt(types->width() - 8, 5);
    ASSERT_NE(arrows, nullptr);
    for (const int y : {5, 12}) // it may be at one end
        if (effect() == before) QTest::mouseClick(arrows, Qt::LeftButton, {}, {8, y});
    ASSERT_NE(effect(), before);
    QTest::qWait(10);
    main->doUndo();
    EXPECT_EQ(effect(), before);
}

TEST_F(Mixers, TakeOneVoiceOfTheirOwnWindowAndNothingElse) {
    const auto offer = [&](std::uint32_t window, std::uint8_t isFolder, std::int32_t count, std::int32_t bank,
                           std::int32_t program, int size) {
        QByteArray bytes(std::max(size, 32), '\0');
        std::memcpy(bytes.data(), &window, 4);
        bytes[4] = static_cast<char>(isFolder);
        std::memcpy(bytes.data() + 12, &count, 4);
        std::memcpy(bytes.data() + 16, &bank, 4);
        std::memcpy(bytes.data() + 20, &program, 4);
        QMimeData data;
        data.setData("application/x-veltrix-sonorak-voice", bytes.first(size));
        QWidget* row = mixer->findChild<QWidget*>("MixerPartLBar");
        QDragEnterEvent enter({10, 10}, Qt::CopyAction, &data, Qt::LeftButton, {});
        enter.ignore();
        QApplication::sendEvent(row, &enter);
        return enter.isAccepted();
    };
    const std::uint32_t own = main->dragId();
    EXPECT_TRUE(offer(own, 0, 1, 3, 127, 40));
    EXPECT_FALSE(offer(own + 1, 0, 1, 3, 127, 40));
    EXPECT_FALSE(offer(own, 1, 1, 3, 127, 40));
    EXPECT_FALSE(offer(own, 0, 2, 3, 127, 40));
    EXPECT_FALSE(offer(own, 0, 1, 17, 0, 40));
    EXPECT_FALSE(offer(own, 0, 1, 3, 128, 40));
    EXPECT_FALSE(offer(own, 0, 1, 3, 0, 23));
}

} // namespace
