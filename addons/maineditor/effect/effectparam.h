#pragma once

#include "addons/maineditor/ceditor.h"
#include "widgets/forms/ui_effectparamsuperclass.h"

#include <QPointer>
#include <QTimer>

// Shows above each dial of a panel how the effect calls its parameter, and hides those that it doesn't use.
void nameParameters(QWidget& panel, ZentraIMemAPI& memAPI);

// The page that edits one effect: its type, its template, and sixteen dials or, where an add-on has one for
// the type, a window of its own.
class EffectParam final : public CBgFrame {
    Q_OBJECT

public:
    enum Effect { partInsertion, inputInsertion, chorus, reverb, master };

    explicit EffectParam(Effect effect, QWidget* parent = nullptr);
    ~EffectParam() override;

    void setMemAPI(ZentraIMemAPI* memAPI); // when the page has been bound

    // Which insertion effect the page edits, and of which part.
    void setBlock(int part, int block);

public slots:
    void typeChangeStart(); // the instrument has another type, whose parameters come soon

protected:
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    void changeTypeIn(int milliseconds);
    void showType();
    QWidget* makeWindow() const;
    void closeWindow();

    const Effect m_effect;
    Ui::EffectParamSuperClass m_ui;
    ZentraIMemAPI* m_memAPI = nullptr;
    int m_part = -1, m_block = -1;
    int m_shownType = -1;
    QPointer<QWidget> m_window; // of an add-on
    QTimer m_change;            // runs until the page for another type can be shown
    bool m_binding = false;
};
