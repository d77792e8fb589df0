/*
 * Checks that the text a slider shows for a value, typed into that slider, leads back to the same
 * text. fieldsOf makes the controls of a form and keeps the suitable ones; expectAllCanBeTyped
 * walks through their values. One test covers the forms whose parameters are fixed, the other the
 * effect form, for the effects of four blocks. Both count the ranges tried, so that they can't
 * pass without having tested anything.
 */
#include "console/parameternames.h"
#include "console/tests/console.h"
#include "widgets/ctextslider.h"
#include "widgets/forms/allforms.h"
#include "widgets/forms/layout.h"
#include "widgets/forms/ui.h"

#include <QLineEdit>
#include <QRegularExpression>
#include <QTest>

#include <gtest/gtest.h>

#include <set>

namespace {

constexpr int multi = 5;

// The fields of the screens in which one can type a value as it is shown: those of effects, equalisers and
// pans.
class TypedValues : public testing::Test {
protected:
    TypedValues() {
        console->set(kEditorState::kMode, multi);
        window.show();
    }

    // The caller has to delete the fields it gets; the unsuitable ones are deleted here.
    std::vector<CTextSlider*> fieldsOf(const Forms::Form& form, const char* group = "") {
        std::vector<CTextSlider*> fields;
        for (const Forms::Control& row : form.controls) {
            if (row.family->kind != Forms::Kind::text) continue;
            const Forms::Made made = Forms::makeControl(row, window);
            Forms::translateControl(form, row, *made.object, group);
            auto* field = static_cast<CTextSlider*>(made.control);
            static const QRegularExpression equaliserOrPan("/kEq|Pan$");
            if (field->editable() && (field->editType() == CTextSlider::editShown ||
                                      field->namedAddress().contains(equaliserOrPan)))
                fields.push_back(field);
            else
                delete field;
        }
        console->assignProxyChannel(&window, 0, 0, -1);
        for (CTextSlider* field : fields) field->show();
        return fields;
    }

    static QString textOf(const CTextSlider& field, int value) {
        QString text;
        field.stringForValue(value, text);
        return text;
    }
    // The double click has to bring up a QLineEdit inside the field, which holds for editable
    // ones, and Return ends the typing.
    static void type(CTextSlider& field, const QString& text) {
        QTest::mouseDClick(&field, Qt::LeftButton);
        auto* box = field.findChild<QLineEdit*>();
        box->clear();
        box->insert(text); // as far as the box takes it
        QTest::keyClick(box, Qt::Key_Return);
    }
    void expectAllCanBeTyped(CTextSlider& field) {
        // A range counts as known when the texts at both ends and its width were all met before.
        const int first = field.minimum(), last = field.maximum();
        // Many parameters have the same texts.
        if (!tried.insert({textOf(field, first), textOf(field, last), QString::number(last - first)}).second)
            return;
        // A range of 4000 goes in steps of 400, which makes 11 values; one of 400 is still tried
        // value by value.
        const int step = last - first > 400 ? (last - first) / 10 : 1; // a delay has thousands of times
        for (int value = first; value <= last; value += step) {
            field.setValue(value);
            if (field.value() != value) continue; // the range may depend on another parameter
            const QString text = textOf(field, value);
            // Moves to another value first, or typing that has no effect would go unnoticed.
            field.setValue(value == first ? last : first);
            type(field, text);
            // Texts are compared and not values, as several values may be shown alike.
            EXPECT_EQ(textOf(field, field.value()).toStdString(), text.toStdString())
                << qPrintable(field.namedAddress());
        }
    }

    const Console console;
    QWidget window;
    std::set<QStringList> tried;
};

TEST_F(TypedValues, CanBeTypedAsTheyAreShown) {
    // The effect form is left to the next test, since its fields need a group and an effect.
    for (const Forms::Form* form : Forms::all)
        if (form != &Forms::EffectParamSuperClass)
            for (CTextSlider* field : fieldsOf(*form)) {
                expectAllCanBeTyped(*field);
                delete field;
            }
    EXPECT_GT(tried.size(), 5u);
}

TEST_F(TypedValues, OfEffectsCanBeTypedAsTheyAreShown) {
    const std::pair<const char*, ParameterAddress> blocks[] = {
        {"FCkVoiceInsertionBlockParam16", kVoiceInsertionBlockParam16::kTypeIndex},
        {"00kMultiChorusParam16", kMultiChorusParam16::kTypeIndex},
        {"00kMultiReverbParam16", kMultiReverbParam16::kTypeIndex},
        {"00kMultiMasterEffectParam16", kMultiMasterEffectParam16::kTypeIndex}};
    for (const auto& [group, type] : blocks) {
        const std::vector<CTextSlider*> fields = fieldsOf(Forms::EffectParamSuperClass, group);
        const int last = console->MAPI_getIndParamMax(type.block, type.param, type.index);
        for (int effect = 0; effect <= last; ++effect) {
            console->set(type, effect);
            for (CTextSlider* field : fields) {
                // The same fields stand for other parameters once the effect changes, so they are
                // told of it before their ranges and texts are read.
                field->process(nullptr, MemOperation::changed, 0);
                const auto& at = static_cast<const IMemAPI::TSingleBaseAddress&>(field->binding.address);
                QString name;
                bool isUsed = false;
                console->MAPI_getParamName(at.block, at.param, at.index, name, &isUsed);
                // An effect may leave some of its parameters unused, and those are passed over.
                if (isUsed) expectAllCanBeTyped(*field);
            }
        }
        for (CTextSlider* field : fields) delete field;
    }
    EXPECT_GT(tried.size(), 30u);
}

} // namespace
