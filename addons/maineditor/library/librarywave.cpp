/*
 * Lists the waveforms for one element of a part's voice and sets the clicked one directly in the
 * console's parameters. open() saves the voice data, the waveform and the edited mark; after that
 * accept() leaves an undo step for the change, while discard() writes the saved voice back. Both
 * do so only if the element still has the waveform clicked last. fill() keeps m_waves in step with
 * the list's items, and programChange() looks the clicked item up there.
 */
#include "addons/cataloguename.h"
#include "addons/maineditor/library/libraries.h"
#include "addons/maineditor/library/librarysuperclass.h"
#include "addons/maineditor/mainwindow.h"
#include "addons/maineditor/services.h"
#include "console/zentraimemapi.h"
#include "host/memapi/tmemproxy.h"

#include <QBuffer>

#include <optional>

namespace {

// The waveforms of an element, each heard when it is chosen.
class LibraryWave final : public LibrarySuperClass {
public:
    explicit LibraryWave(MainEditorIEditorExtensions& mainWindow)
        : LibrarySuperClass(mainWindow, ":/img/library/brvd_txt_wave_lib.png",
                            {{{{"Category/Name", 135, Qt::AlignLeft},
                               {"Bank", 73, Qt::AlignHCenter},
                               {"No.", 24, Qt::AlignRight}},
                              {.sortColumn = 1}},
                             {{{"Bank/Name", 135, Qt::AlignLeft},
                               {"No.", 24, Qt::AlignRight},
                               {"Category", 83, Qt::AlignHCenter}},
                              {}}}) {
        ui.frameFavorite->hide();
        ui.frameRefresh->hide();
        ui.showPage();
    }

    void open(int part, int element) override {
        m_part = part;
        m_element = element;
        m_tried.reset();
        // chosen() reads through m_part and m_element, so both must be set by now. The saving ends
        // before begin(), after which clicks can change the voice.
        m_before = chosen();
        m_edited = memAPI->get(kEditFlag::kVoice.at(part));
        memAPI->getPartVoiceData(m_voice, part);
        begin();
    }

protected:
    void fill(CLibraryList& list, bool byBank) override {
        m_waves.clear();
        const Wave now = chosen();
        // Stays -1 when the element's waveform isn't among those listed.
        int current = -1;
        const ZentraIMemAPI::BankNames banks = memAPI->getWaveformNameList();
        for (auto bank = banks.begin(); bank != banks.end(); ++bank) {
            QString bankName;
            if (memAPI->getWaveformBankName(bank.key(), bankName) != S_OK) continue;
            for (auto each = bank->begin(); each != bank->end(); ++each) {
                const Wave wave{bank.key(), each.key()};
                // The item is added further down, so the present count is its index: with 12 items
                // there, it becomes item 12. Banks skipped above add neither an item nor a wave,
                // which keeps the two lists parallel.
                if (wave == now) current = list.itemCount();
                m_waves.append(wave);
                const CatalogueName name(*each);
                // By category, this is also the folder of the waveforms that have none.
                QString category = "--";
                if (name.hasCategory()) memAPI->getWaveformCategoryShortName(name.main(), category);
                const QString number = QString::number(wave.number);
                // The texts follow the order of the columns in the constructor.
                if (byBank)
                    list.addItem(bankName, {name.text, {number, category}});
                else
                    list.addItem(category, {name.text, {bankName, number}});
            }
        }
        list.finishItems();
        list.selectItem(current);
    }

    void programChange(int item) override {
        if (item < 0 || item >= m_waves.size()) return;
        m_tried = m_waves[item];
        memAPI->set(bankAddress(), m_tried->bank);
        memAPI->set(numberAddress(), m_tried->number);
    }

    // One step back brings the waveform that was there first.
    void accept() override {
        if (!isTrying()) return;
        auto step = std::make_unique<QBuffer>();
        step->open(QIODevice::WriteOnly);
        QDataStream stream(step.get());
        // Bank and number go into one undo object, so they come back together. Both value fields
        // hold the old value.
        TParamInfoWriter({bankAddress(), m_before.bank, m_before.bank}, stream);
        TParamInfoWriter({numberAddress(), m_before.number, m_before.number}, stream);
        step->close();
        memAPI->MAPI_pushUndoObject(std::move(step));
    }
    // The waveform stays as clicked, with the same undo step as after OK.
    void abandon() override { accept(); }
    void discard() override {
        if (!isTrying()) return;
        const CBulkEditGuard sendsAll(mainWindow, false);
        memAPI->setPartVoiceData(m_voice, m_part);
        // Set after the voice data, so that the mark ends as it was at open(), whatever writing
        // the data does to it.
        memAPI->set(kEditFlag::kVoice.at(m_part), m_edited);
    }
    void updateOnlineState(bool) override {}

private:
    struct Wave {
        int bank, number;
        bool operator==(const Wave&) const = default;
    };
    ParameterAddress bankAddress() const { return kVoiceElementParam8::kWaveSelect.at(m_part).of(m_element); }
    ParameterAddress numberAddress() const {
        return kVoiceElementParam16::kWaveNumber.at(m_part).of(m_element);
    }
    // Otherwise another voice has come meanwhile.
    bool isTrying() const { return isInItsMode() && m_tried == chosen(); }
    Wave chosen() const { return {memAPI->get(bankAddress()), memAPI->get(numberAddress())}; }

    int m_part = 0;
    int m_element = 0;
    std::optional<Wave> m_tried;
    int m_edited = 0;
    Wave m_before{};
    QByteArray m_voice;
    QList<Wave> m_waves; // of the items
};

} // namespace

Library* makeLibraryWave(MainEditorIEditorExtensions& mainWindow) {
    return new LibraryWave(mainWindow);
}
