/*
 * Builds the rows of a mixer, each in a compact and in an extended form. The rows are templates
 * over their form, and controls that only one form has are reached behind checks at compile time.
 * A row's constructor follows its parameters; the mixer then sets button, calls bind to tie the
 * row to a part, and drives it through showIn, select and the other virtual calls. In a part row,
 * changes of the voice's category, bank, program and name lead to updateVoiceInfo. A voice dropped
 * on such a row is handed to the window, not written into the labels.
 */
#include "addons/maineditor/mixer/mixerrow.h"

#include "addons/maineditor/mainwindow.h"
#include "addons/maineditor/mixer/cmixerpartselect.h"
#include "console/zentraimemapi.h"
#include "host/memapi/csimplenotifier.h"
#include "host/memapi/editorstate.h"
#include "utilities/pictures.h"
#include "widgets/cexpress.h"
#include "widgets/clabeldisplay.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpopupdial.h"
#include "widgets/cvpopup.h"
#include "widgets/forms/ui_mixeradtessnetlbar.h"
#include "widgets/forms/ui_mixeradtessnetsbar.h"
#include "widgets/forms/ui_mixercommonl.h"
#include "widgets/forms/ui_mixercommons.h"
#include "widgets/forms/ui_mixermultiname.h"
#include "widgets/forms/ui_mixerpartlbar.h"
#include "widgets/forms/ui_mixerpartsbar.h"

#include <QDragEnterEvent>
#include <QMimeData>
#include <QPainter>

#include <bit>
#include <optional>

namespace {

// A name has no number, so each write may have changed it.
template <class Changed>
CSimpleNotifier* followText(QObject& row, const char* address, Changed changed) {
    CSimpleNotifier* notifier = follow(row, address, changed);
    notifier->setAlwaysUpdate(true);
    return notifier;
}

// A voice that is dragged from the voice library of the same window.
struct DraggedVoice {
    int bank, program;

    static std::optional<DraggedVoice> from(const QMimeData* data, std::uint32_t window) {
        struct Header {
            std::uint32_t window;
            std::uint8_t isFolder, unused[7];
            std::uint32_t count;
            std::int32_t bank, program, rest[1];
        } header;
        constexpr int smallest = 32, lastBank = 16, lastProgram = 127;
        const QByteArray bytes = data->data("application/x-veltrix-sonorak-voice");
        // Data of another kind gives an empty array and ends here.
        if (bytes.size() < smallest) return std::nullopt;
        // Copied out, since the bytes needn't be aligned for Header. Its fields take 4 + 1 + 7 + 4
        // + 4 + 4 + 4 = 28 bytes, fewer than the 32 required above, so the copy stays inside the
        // array.
        std::memcpy(&header, bytes.data(), sizeof header);
        const bool isOneVoice = header.window == window && !header.isFolder && header.count == 1;
        // Both limits are included: program 127 passes, 128 doesn't.
        const bool isKnown = header.bank >= 0 && header.bank <= lastBank && header.program >= 0 &&
                             header.program <= lastProgram;
        if (!isOneVoice || !isKnown) return std::nullopt;
        return DraggedVoice{header.bank, header.program};
    }
};

template <class Form>
class CommonRow final : public MixerRow {
public:
    CommonRow(bool withName, QWidget* mixer, MainEditorIEditorExtensions& mainWindow)
        : MixerRow(mixer, {2, 18}), m_window(mainWindow) {
        m_ui.setupUi(this);
        // button is still null here. The mixer sets it before it binds the row, and the handler
        // reads it only when a value arrives.
        follow(*this, "00kEditFlag/kAll", [this](int value) { button->setEditFlag(value != 0); });
        // Without a name m_name stays empty, which libraryOpen tests for; showName is only reached
        // through the notifier made below.
        if (!withName) return;
        m_name.emplace();
        // A second form on the same widget, so its labels share the row with the controls of m_ui.
        m_name->setupUi(this);
        m_nameNotifier = followText(*this, "00kMultiCommonName/kName", [this] { showName(); });
        follow(*this, "00kEditorState/kOnline", [this](int state) {
            m_name->labelMultiLibrary->setEnabled(state == OnlineState::Synchronised);
            m_name->labelMultiName->setForegroundColor(
                state == OnlineState::Synchronised ? Qt::white : QColor(166, 168, 172));
        });
        connect(m_name->labelMultiLibrary, &CLabelDisplay::clicked, this, [this] {
            // First the row is chosen, then the library is opened.
            button->click();
            m_window.multiLibrary();
        });
    }

    void bind(ZentraIMemAPI& memAPI, int) override {
        memAPI.assignProxyChannel(this, 0, -1, -1);
        // Checked while compiling, so a form without the effect lists still builds.
        if constexpr (requires { m_ui.chorusType; })
            for (CVPopup* list : {m_ui.chorusType, m_ui.masterEffectTypeL, m_ui.masterEffectTypeM})
                fillEffectTypePopup(list, &memAPI, 0);
    }
    void showIn(int view) override { m_ui.showIn(view); }
    void select(bool on) override { m_ui.select->setVisible(on); }
    void libraryOpen(bool open) override {
        if (m_name) m_name->openMultiLibrary->setVisible(open);
    }

private:
    void showName() {
        m_name->labelMultiName->setText(m_nameNotifier->valueText(0));
        m_window.information().setText(m_name->labelMultiLibrary,
                                       "Multi Name\n  " + m_name->labelMultiName->text());
    }

    MainEditorIEditorExtensions& m_window;
    Form m_ui;
    std::optional<Ui::MixerMultiName> m_name;
    CSimpleNotifier* m_nameNotifier = nullptr;
};

template <class Form>
class PartRow final : public MixerRow {
public:
    PartRow(const QString& title, QPoint place, QWidget* mixer, MainEditorIEditorExtensions& mainWindow)
        : MixerRow(mixer, place), m_title(title), m_window(mainWindow) {
        m_ui.setupUi(this);
        setAcceptDrops(true);
        follow(*this, "FEkEditFlag/kVoice", [this](int value) { button->setEditFlag(value != 0); });
        // Each of these five reports rebuilds the whole text from all five values, so the order in
        // which a voice change brings them doesn't matter.
        m_category = follow(*this, "FEkVoiceCommonParam8/kVoiceCategory1Main", [this] { updateVoiceInfo(); });
        m_msb = follow(*this, "FEkMultiPartVoice/kBankSelectMsb", [this] { updateVoiceInfo(); });
        m_lsb = follow(*this, "FEkMultiPartVoice/kBankSelectLsb", [this] { updateVoiceInfo(); });
        m_program = follow(*this, "FEkMultiPartVoice/kProgramNumber", [this] { updateVoiceInfo(); });
        m_name = followText(*this, "FEkVoiceCommon/kName", [this] { updateVoiceInfo(); });
        connect(m_ui.buttonSolo, &COnOffButton::clicked, this,
                [this](bool on) { m_window.soloChange(m_part, on); });
        // Afterwards: the press chooses the row, too, and gives it the keys.
        connect(
            m_ui.labelVoiceLibrary, &CLabelDisplay::clicked, this, [this] { m_window.voiceLibrary(); },
            Qt::QueuedConnection);
        if constexpr (isExtended) {
            follow(*this, "FEkVoiceCommon/kType",
                   [this] { m_ui.popupOutputSelect->process(nullptr, MemOperation::changed, 0); });
            follow(*this, "FEkVoiceInsertionParam8/kConnectType", [this](int type) {
                constexpr int vocoder = 3;
                m_ui.buttonInsertion->setCombinedImage(NS_Utilities::loadPixmap(
                    type == vocoder ? ":/img/common/brvd_nsw_1_l_vco.png" : ":/img/common/brvd_nsw_1_l.png"));
            });
            // The sends depend on the output, so a new one is weighed at once.
            connect(m_ui.popupOutputSelect, qOverload<int>(&CVPopup::valueChanged), this,
                    [this] { showSends(); });
        }
    }

    void bind(ZentraIMemAPI& memAPI, int part) override {
        // m_memAPI must be set before updateVoiceInfo, which returns at once without it, and
        // m_part before a solo click or a drop makes use of it.
        m_memAPI = &memAPI;
        m_part = part;
        memAPI.assignProxyPart(this, part);
        updateVoiceInfo();
    }
    void showIn(int view) override {
        m_view = view;
        m_ui.showIn(view);
        // After the form has arranged itself, so that showSends decides last on the two dials.
        if constexpr (isExtended) showSends();
    }
    void select(bool on) override { m_ui.select->setVisible(on); }
    void libraryOpen(bool open) override { m_ui.openVoiceLibrary->setVisible(open); }
    void showSolo(bool on) override {
        // setChecked doesn't emit clicked, so showing the state doesn't ask the window for another
        // solo change.
        m_ui.buttonSolo->setChecked(on);
        m_window.information().setText(
            m_ui.buttonSolo, QString::asprintf("Part%d\nSolo Switch\n  %s", m_part + 1, on ? "on" : "off"));
    }

    void updateVoiceInfo() override {
        // Null until bind, which runs after the constructor has set all five notifiers. A report
        // during construction would stop here, before it could read a pointer that is not yet set.
        if (!m_memAPI) return;
        QString shortCategory, category, shortBank, bankName;
        m_memAPI->getMainCategoryShortName(m_category->getValue(), shortCategory);
        m_memAPI->getMainCategoryName(m_category->getValue(), category);
        // The two bank select numbers together give one bank index. If that fails, both names stay
        // empty, and the extended row shows "---" for the bank.
        if (int bank = 0;
            succeeded(m_memAPI->bankIndexFromBankSelect(m_msb->getValue(), m_lsb->getValue(), bank))) {
            m_memAPI->getBankShortName(bank, shortBank);
            m_memAPI->getBankName(bank, bankName);
        }
        const QString program = m_program->valueText(m_program->getValue()), name = m_name->valueText(0);
        m_ui.labelCategory->setText(shortCategory.isEmpty() ? "--" : shortCategory);
        m_ui.labelVoiceName->setText(name);
        if constexpr (isExtended) {
            m_ui.labelBank->setText(shortBank.isEmpty() ? "---" : shortBank);
            m_ui.labelProgramNumber->setText(program);
        }
        m_window.information().setText(m_ui.labelVoiceLibrary, m_title + "\n  " + category + "\n  " +
                                                                   bankName + " : " + program + "\n  " +
                                                                   name + "\n" + kCtrlKeyName + "+L");
    }

protected:
    void dragEnterEvent(QDragEnterEvent* event) override {
        // Decided once on entry and kept for the moves and the drop. The frame in paintEvent
        // depends on it too, hence the update.
        m_takesDrop = m_memAPI && DraggedVoice::from(event->mimeData(), m_window.dragId());
        if (m_takesDrop) takeCopy(*event);
        update();
    }
    void dragMoveEvent(QDragMoveEvent* event) override {
        if (m_takesDrop) takeCopy(*event);
    }
    void dragLeaveEvent(QDragLeaveEvent*) override {
        m_takesDrop = false;
        update();
    }
    // The library's drag is still running here, and choosing a voice may wait for the instrument.
    void dropEvent(QDropEvent* event) override {
        // Unpacked again, because only the yes or no was kept on entry.
        const auto voice = DraggedVoice::from(event->mimeData(), m_window.dragId());
        if (voice && m_takesDrop) {
            takeCopy(*event);
            // voice is copied into the call, which runs after this event has returned. With the
            // row as its context, Qt drops the call if the row is gone by then.
            QMetaObject::invokeMethod(
                this, [=, this] { m_window.selectVoice(m_part, voice->bank, voice->program); },
                Qt::QueuedConnection);
        }
        m_takesDrop = false;
        update();
    }
    void paintEvent(QPaintEvent* event) override {
        MixerRow::paintEvent(event);
        if (!m_takesDrop) return;
        QPainter painter(this);
        painter.setPen(Qt::white);
        // An outline of one pixel is wider and higher by 1 than its rectangle, so 1 is taken off:
        // at a width of 100 the line stays in columns 0 to 99.
        painter.drawRect(m_ui.openVoiceLibrary->geometry().adjusted(0, 0, -1, -1));
    }

private:
    // True for the form that has an output list. showSends is only called behind this test, so for
    // the other form its body is never compiled.
    static constexpr bool isExtended = requires(Form ui) { ui.popupOutputSelect; };

    // Serves the enter, move and drop events alike, as the first two derive from QDropEvent.
    // accept keeps the copy action set before it, whereas acceptProposedAction would put the
    // proposed one back.
    static void takeCopy(QDropEvent& event) {
        event.setDropAction(Qt::CopyAction);
        event.accept();
    }

    // They count while the part goes to the effects.
    void showSends() {
        const int output = m_ui.popupOutputSelect->value();
        // Shown with any output in voiceWide, with output 0 or 4 in partsWide, and otherwise
        // hidden: output 1 in partsWide hides both dials.
        const bool shown =
            m_view == Forms::voiceWide || (m_view == Forms::partsWide && (output == 0 || output == 4));
        m_ui.dialChorusSend->setVisible(shown);
        m_ui.dialReverbSend->setVisible(shown);
    }

    const QString m_title; // in the information about the voice
    MainEditorIEditorExtensions& m_window;
    Form m_ui;
    ZentraIMemAPI* m_memAPI = nullptr;
    CSimpleNotifier *m_category, *m_msb, *m_lsb, *m_program, *m_name;
    int m_part = 0;
    int m_view = 0;
    bool m_takesDrop = false;
};

template <class Form>
class AudioInputRow final : public MixerRow {
public:
    AudioInputRow(QPoint place, QWidget* mixer) : MixerRow(mixer, place) {
        m_ui.setupUi(this);
        if constexpr (isExtended)
            connect(m_ui.popupOutputSelect, qOverload<int>(&CVPopup::valueChanged), this,
                    [this] { showSends(); });
    }

    void bind(ZentraIMemAPI& memAPI, int part) override { memAPI.assignProxyPart(this, part); }
    void showIn(int view) override {
        m_view = view;
        m_ui.showIn(view);
        if constexpr (isExtended) showSends();
    }
    void select(bool on) override { m_ui.select->setVisible(on); }

private:
    static constexpr bool isExtended = requires(Form ui) { ui.popupOutputSelect; };

    void showSends() {
        // The shift comes first, then the mask with 1: for view 5 this reads the bit worth 32. The
        // sends show only if that bit is set and the output is 0.
        const bool shown = Forms::wideView.backgrounds >> m_view & 1 && m_ui.popupOutputSelect->value() == 0;
        m_ui.dialChorusSend->setVisible(shown);
        m_ui.dialReverbSend->setVisible(shown);
    }

    Form m_ui;
    int m_view = 0;
};

} // namespace

// Only places the row; its size comes from its form and later from the mixer.
MixerRow::MixerRow(QWidget* mixer, QPoint place) : QFrame(mixer) {
    move(place);
}

// The row belongs to mixer, its Qt parent, which deletes it. button is left null for the caller to
// set.
MixerRow* makeCommonRow(bool extended, bool withName, QWidget* mixer,
                        MainEditorIEditorExtensions& mainWindow) {
    if (extended) return new CommonRow<Ui::MixerCommonL>(withName, mixer, mainWindow);
    return new CommonRow<Ui::MixerCommonS>(withName, mixer, mainWindow);
}

MixerRow* makePartRow(const QString& title, bool extended, QPoint place, QWidget* mixer,
                      MainEditorIEditorExtensions& mainWindow) {
    if (extended) return new PartRow<Ui::MixerPartLBar>(title, place, mixer, mainWindow);
    return new PartRow<Ui::MixerPartSBar>(title, place, mixer, mainWindow);
}

MixerRow* makeAudioInputRow(bool extended, QPoint place, QWidget* mixer) {
    if (extended) return new AudioInputRow<Ui::MixerADTessnetLBar>(place, mixer);
    return new AudioInputRow<Ui::MixerADTessnetSBar>(place, mixer);
}
