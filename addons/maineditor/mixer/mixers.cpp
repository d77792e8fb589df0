/*
 * Puts a mixer together from its rows and keeps it in step with the window's choice, comparisons,
 * notes and solo state. Row 0 is the common row, and part n, counted from 0, is row n + 1. A click
 * on a row's button only tells the window; the row is marked as selected when the window reports a
 * changed choice and followChoice calls choose. setMemAPI makes these connections and binds the
 * rows that the constructor has built.
 */
#include "addons/maineditor/mixer/mixers.h"

#include "addons/maineditor/filters.h"
#include "addons/maineditor/mixer/cmixerpartselect.h"
#include "addons/maineditor/mixer/mixerrow.h"
#include "addons/maineditor/panels.h"
#include "console/parameternames.h"
#include "console/zentraimemapi.h"
#include "host/memapi/csimplenotifier.h"
#include "utilities/pictures.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpluralbuttons.h"
#include "widgets/forms/ui_mixerl.h"
#include "widgets/forms/ui_mixers.h"

#include <QLabel>
#include <QMouseEvent>

#include <algorithm>
#include <vector>

namespace {

template <class Ui>
class MixerPanel final : public Mixer {
public:
    MixerPanel(MixerKind kind, bool extended, MainEditorIEditorExtensions& mainWindow)
        : Mixer(mainWindow), m_kind(kind), m_window(mainWindow), m_wide(extended), m_veil(new QLabel(this)) {
        m_ui.setupUi(this);
        m_veil->hide();
        m_veil->setAttribute(Qt::WA_NoMousePropagation); // or a click on it would choose the row below
        addRow(makeCommonRow(extended, kind == MixerKind::parts, this, mainWindow), "G",
               [this] { m_window.selectMultiCommon(); });
        switch (kind) {
        case MixerKind::parts:
            // The last part lies at y = 70 + 27 * 15 = 475, above the tabs at 507.
            for (int part = 0; part < 16; ++part)
                addRow(makePartRow(QString("Part%1").arg(part + 1), extended,
                                   firstRow + QPoint(0, distance * part), this, mainWindow),
                       QString::number(part + 1), [this, part] { m_window.selectMultiPart(part); });
            break;
        case MixerKind::voice:
            addRow(makePartRow("Voice", extended, firstRow, this, mainWindow), "V",
                   [this] { m_window.selectVoicePart(); });
            break;
        case MixerKind::audioInputs:
            addRow(makeAudioInputRow(extended, firstRow, this), "AD",
                   [this] { m_window.selectADTessnet(0); });
            break;
        }
        // The rows were made after the form and lie above its buttons, so these two are brought to
        // the front again.
        m_ui.buttonsMute->raise();
        m_ui.buttonMuteAll->raise();
        connect(m_ui.buttonMuteAll, &COnOffButton::clicked, &mainWindow,
                &MainEditorIEditorExtensions::muteAll);
        connect(m_ui.selectPart, &COnOffButton::clicked, &mainWindow, [this] { m_window.selectPartTab(); });
        connect(m_ui.selectADTessnet, &COnOffButton::clicked, &mainWindow,
                [this] { m_window.selectADTessnetTab(); });
        showView();
        choose(0);
    }

    void setMemAPI(ZentraIMemAPI* memAPI) override {
        m_memAPI = memAPI;
        connect(&m_window.choice(), &Choice::changed, this, [this] { followChoice(); });
        connect(&m_window.comparison(), &Comparison::changed, this, [this](Compare kind, bool on) {
            kind == Compare::mixing ? compareMulti(on) : compareVoice(on);
        });
        connect(&m_window.noteLamps(), &NoteLamps::partChanged, this, [this](int part, bool on) {
            // Only the mixer of the present mode takes the notes, so the one for audio inputs
            // never does. In voice mode the rows are 0 and 1, so part must be 0; at throws for a
            // row that isn't there.
            if (m_kind == (m_window.voiceMode() ? MixerKind::voice : MixerKind::parts))
                m_rows.at(part + 1)->button->setNoteOn(on);
        });
        connect(&m_window.noteLamps(), &NoteLamps::allOff, this, [this] {
            for (MixerRow* each : m_rows) each->button->clearNotes();
        });
        memAPI->assignProxyChannel(this, 0, -1, -1);
        // Rows 0 and 1 both get part 0, row 2 gets part 1 and row 16 gets part 15; the common row
        // ignores the number.
        for (std::size_t i = 0; i < m_rows.size(); ++i) m_rows[i]->bind(*memAPI, std::max<int>(i, 1) - 1);
        if (m_kind != MixerKind::parts) return;
        for (const char* address :
             {"00kPartSoloParam8/kCurrentSelectPart", "00kPartSoloParam8/kSoloSwitch"}) {
            auto* notifier = new CSimpleNotifier(this, nullptr);
            notifier->setNamedAddress(address);
            connect(notifier, &CSimpleNotifier::valueChanged, this, [this] { showSolo(); });
            memAPI->assignProxyChannel(notifier, -1, -1, -1);
        }
        // Shows the start state without waiting for a report.
        showSolo();
    }

    void setFocusSelect() override { m_rows[m_chosen]->button->setFocus(Qt::OtherFocusReason); }

    void stretch(bool wide) override {
        if (std::exchange(m_wide, wide) != wide) showView();
    }

    void voiceLibraryOpen(int part, bool open) override {
        // A part without a row here is passed over: the voice mixer has one for part 0 only.
        if (part >= 0 && part + 1 < static_cast<int>(m_rows.size())) m_rows[part + 1]->libraryOpen(open);
    }
    void multiLibraryOpen(bool open) override { m_rows[0]->libraryOpen(open); }

    void updateVoiceInfo() override {
        for (MixerRow* each : m_rows) each->updateVoiceInfo();
    }

protected:
    // What the controls of a row leave, its ground too, chooses the row.
    void mousePressEvent(QMouseEvent* event) override {
        // The top line of pixels of a row is left out, so a press there doesn't choose it.
        constexpr int barTop = 1;
        const QPoint at = event->position().toPoint();
        for (MixerRow* each : m_rows)
            if (each->geometry().adjusted(0, barTop, 0, 0).contains(at)) {
                each->button->click();
                each->button->setFocus();
            }
    }

private:
    static constexpr QPoint firstRow{2, 70};
    static constexpr int distance = 27, tabs = 507;

    template <class Chosen>
    void addRow(MixerRow* row, const QString& name, Chosen chosen) {
        row->button = new CMixerPartSelect(this, name, row->pos() + QPoint(1, 6));
        // Clicked, not pressed: then the old button is still the chosen one.
        connect(row->button, &CMixerPartSelect::clicked, this, [this, chosen] {
            m_window.setCopyFocus(CopyFocus::mixer); // also by the row that is chosen already
            m_window.updateMenuEnable();
            chosen();
        });
        auto* menu = new CBarEventFilter(&m_window, this, [row] { row->button->click(); });
        installEventFilterRecursive(row, menu);
        // The button is a child of the mixer, not of the row, so the recursive call above doesn't
        // reach it.
        row->button->installEventFilter(menu);
        m_rows.push_back(row);
    }

    // A choice is for one of the mixers. Both audio inputs have the same row.
    void followChoice() {
        const Choice& choice = m_window.choice();
        // The common row can be chosen under either tab, so the tab in view decides.
        const bool ofParts = choice.selection() == Selection::part ||
                             (choice.selection() == Selection::multiCommon && choice.showsPartTab());
        if (m_kind == MixerKind::audioInputs) {
            if (std::exchange(m_voiceMode, choice.voiceMode()) != choice.voiceMode()) showView();
            // True and false become rows 1 and 0, the input row or the common one.
            if (!ofParts) choose(choice.selection() == Selection::audioInput);
        } else if (ofParts && choice.voiceMode() == (m_kind == MixerKind::voice)) {
            // The parts mixer follows outside voice mode and the voice mixer within it; the other
            // one keeps its last row. When editedPart is 4, row 5 is chosen.
            choose(choice.selection() == Selection::part ? choice.editedPart() + 1 : 0);
        }
    }

    void choose(int chosen) {
        m_chosen = chosen;
        // setChecked doesn't emit clicked, so this can't send a new choice to the window.
        m_rows[chosen]->button->setChecked(true);
        for (int i = 0; i < static_cast<int>(m_rows.size()); ++i) m_rows[i]->select(i == chosen);
    }

    void showView() {
        const int kind = m_kind == MixerKind::audioInputs ? 2 + m_voiceMode : static_cast<int>(m_kind);
        // Two views for each kind, first narrow, then wide. For audio inputs the kind is 2, or 3
        // in voice mode, so the wide view in voice mode is 2 * 3 + 1 = 7.
        const int view = 2 * kind + m_wide;
        setBackgroundPixmap(NS_Utilities::loadPixmap(Ui::form().backgrounds[view].path));
        m_ui.showIn(view);
        for (MixerRow* each : m_rows) {
            each->showIn(view);
            each->resize(m_wide ? 801 : 489, each->height()); // a chosen one ends with its panel
        }
    }

    void showSolo() {
        const bool on = m_memAPI->get(kPartSoloParam8::kSoloSwitch) != 0;
        const int part = m_memAPI->get(kPartSoloParam8::kCurrentSelectPart);
        // All rows but the common one are visited, so a solo that moves to another part also goes
        // out on the old one.
        for (int i = 1; i < static_cast<int>(m_rows.size()); ++i) m_rows[i]->showSolo(on && part == i - 1);
    }

    // While the multi is compared, one can still go from part to part.
    void compareMulti(bool on) {
        const bool rowsStayUsable = m_kind != MixerKind::audioInputs;
        // Ends where the tabs begin, except in the voice mixer, which is covered whole.
        cover(on, Compare::mixing, m_kind == MixerKind::voice ? height() : tabs);
        for (MixerRow* each : m_rows) {
            each->button->compareMode(on);
            // Must come after cover, whose veil would otherwise lie above the buttons. The line
            // below then frees them from the key stop that cover puts over the same area.
            if (on && rowsStayUsable) each->button->raise();
            if (rowsStayUsable) each->button->removeEventFilter(m_window.comparison().keyStop());
        }
    }
    void compareVoice(bool on) {
        if (m_kind != MixerKind::audioInputs) cover(on, Compare::voice, height());
    }

    void cover(bool on, Compare kind, int height) {
        const QRect place(0, 0, width(), height);
        // Hidden in both cases; showVeil brings it back in the colour of this kind.
        m_veil->hide();
        if (on) showVeil(*m_veil, place, compareColour(kind));
        setEventFilterInArea(m_window.comparison().keyStop(), this, on, place);
    }

    const MixerKind m_kind;
    MainEditorIEditorExtensions& m_window;
    Ui m_ui;
    ZentraIMemAPI* m_memAPI = nullptr;
    std::vector<MixerRow*> m_rows; // first the common one
    int m_chosen = 0;
    bool m_wide;
    bool m_voiceMode = false;
    QLabel* m_veil;
};

} // namespace

// The form is fixed here, while the width can still change through stretch.
Mixer* makeMixer(MixerKind kind, bool extended, MainEditorIEditorExtensions& mainWindow) {
    if (extended) return new MixerPanel<Ui::MixerL>(kind, extended, mainWindow);
    return new MixerPanel<Ui::MixerS>(kind, extended, mainWindow);
}
