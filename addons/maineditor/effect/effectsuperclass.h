#pragma once

#include "addons/maineditor/ceditor.h"
#include "addons/maineditor/effect/effectparam.h"
#include "widgets/forms/ui_effectsuperclass.h"

struct EffectRoute;
class EffectConnection;

// What the effect screens of a part, of the audio inputs and of the multi have in common: chorus and reverb,
// the diagram, and below it the page of one effect. A click on an effect's title, or on any control below it,
// opens its page; the titles do that during a comparison, too.
class EffectSuperClass : public CPartEditor {
    Q_OBJECT

public:
    enum Page { insertionA, insertionB, chorus, reverb, vocoder };

    void setMemAPI(ZentraIMemAPI* memAPI) override;
    void compareMode(bool on) override;

    // While there is no such effect, another one that has its place is open.
    void effectSelect(int page) override;
    int effectPage() const override { return m_page; } // the open one

protected:
    explicit EffectSuperClass(ScreenHost* host);

    virtual bool hasPage(int page) const { return page == chorus || page == reverb; }
    virtual QWidget& pageOf(int page) { return page == chorus ? m_chorusPage : m_reverbPage; }

    // Titles have the place of their block, but lie above the veil of a comparison.
    void addBlock(Page page, CFocusFrame& block, COnOffButton& title);
    void addEffect(Page page, CFocusFrame& block, COnOffButton& title, CLabelDisplay& category,
                   CVPopup& types);
    // Over the switches of all parts.
    template <class Panel>
    void addInsertions(CBgFrame& panel, Panel& ui) {
        ui.setupUi(&panel);
        panel.move(82, 43);
        addEffect(insertionA, *ui.insertionEffectA, *ui.selectInsertionEffectA, *ui.insertionEffectACategory,
                  *ui.insertionEffectAType);
        addEffect(insertionB, *ui.insertionEffectB, *ui.selectInsertionEffectB, *ui.insertionEffectBCategory,
                  *ui.insertionEffectBType);
    }
    // Shows the titles of the effects that there are, and another page while the chosen one has gone.
    void showTitles();

    void showLevel(CPopupDial& dial, int EffectRoute::*level);

    void renewCompareVeil() override;

    Ui::EffectSuperClass m_ui;
    EffectConnection& m_diagram;
    EffectParam &m_chorusPage, &m_reverbPage;

private:
    struct Title {
        Page page;
        COnOffButton* button;
    };

    void showChosenPage();

    QList<Title> m_titles;
    QList<CVPopup*> m_types;
    int m_chosenPage = -1;
    int m_page = -1;
    bool m_comparing = false;
};
