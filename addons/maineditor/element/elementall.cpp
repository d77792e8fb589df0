/*
 * Shows the elements of a part's voice as rows, one below the other. Each row follows the two
 * parameters that make up its wave and puts the wave's name on its label and a longer text into
 * the host's information. The screen creates and places the rows, passes them the memory and the
 * part in setPart, and switches them and its own background between a look with pan and one
 * without.
 */
#include "addons/maineditor/element/elementall.h"

#include "addons/maineditor/element/wave.h"
#include "addons/maineditor/screenhost.h"
#include "addons/maineditor/services.h"
#include "utilities/pictures.h"
#include "widgets/cexpress.h"
#include "widgets/clabeldisplay.h"
#include "widgets/cpluralbuttons.h"
#include "widgets/cpopupdial.h"
#include "widgets/ctextslider.h"
#include "widgets/ctwinslider.h"
#include "widgets/cvpopup.h"

// The row of one element.
class ElementAllParam final : public QFrame {
public:
    ElementAllParam(ElementAll* screen, ScreenHost& host, int element)
        : QFrame(screen), m_host(host), m_element(element) {
        const QString place = QStringLiteral("FE0%1").arg(element);
        // The prefix ties one form to different elements: the row of element 3 gets
        // FE03kVoiceElementParam8.
        m_ui.setupUi(this, place + "kVoiceElementParam8");
        connect(m_ui.labelWaveLibrary, &CLabelDisplay::clicked, this,
                [this] { m_host.waveLibrary(m_element); });
        const auto wave = [this] { showWave(); };
        // Bank and number together determine the wave but lie in different parameter groups, so a
        // change of either reads both again.
        m_bank = follow(*this, place + "kVoiceElementParam8/kWaveSelect", wave);
        m_number = follow(*this, place + "kVoiceElementParam16/kWaveNumber", wave);
    }
    // The text is registered under the label, so it has to go while the label still exists; as a
    // child of the frame, the label outlives this body. The host must outlive the row.
    ~ElementAllParam() override { m_host.information().removeText(m_ui.labelWaveLibrary); }

    void setPart(ZentraIMemAPI* memAPI, int part) {
        m_memAPI = memAPI;
        m_part = part;
        showWave();
    }
    void showPan(bool on) { m_ui.showIn(on ? 0 : 1); }
    void markWave(bool on) { m_ui.openWaveLibraryElement->setVisible(on); }

    void showWave() {
        // Until setPart has brought the memory there is nothing to read.
        if (!m_memAPI) return;
        const Wave wave(*m_memAPI, m_bank->getValue(), m_number->getValue());
        m_ui.labelWaveName->setText(wave.name);
        // People count from 1: part 0 and element 2 give "Part1 - Element3".
        const QString owner = QStringLiteral("Part%1 - Element%2").arg(m_part + 1).arg(m_element + 1);
        m_host.information().setText(m_ui.labelWaveLibrary, wave.information(owner));
    }

private:
    ScreenHost& m_host;
    ZentraIMemAPI* m_memAPI = nullptr;
    const int m_element;
    int m_part = 0;
    Ui::ElementAllParam m_ui;
    CSimpleNotifier *m_bank = nullptr, *m_number = nullptr;
};

ElementAll::ElementAll(ScreenHost* host) : CPartEditor(host) {
    m_kept = false;
    m_ui.setupUi(this);
    const Forms::Strips& places = m_ui.form().strips.front();
    // The form must provide exactly eight places: more would overrun m_rows, and with fewer the
    // loops of the other methods would meet pointers that were never set.
    for (int element = 0; element < places.number; ++element) {
        m_rows[element] = new ElementAllParam(this, *host, element);
        m_rows[element]->move(places.first + QPoint(0, element * places.distance));
    }
    m_partPan = follow(*this, "FEkMultiPartParam8/kVoicePanOnOff", [this] { widgetShowHide(); });
}

void ElementAll::setPart(int newPart) {
    // The base comes first, because the rows are given the members memAPI and part.
    CPartEditor::setPart(newPart);
    for (ElementAllParam* row : m_rows) row->setPart(memAPI, part);
}

void ElementAll::refresh() {
    // Reads the waves again even though no parameter has changed.
    for (ElementAllParam* row : m_rows) row->showWave();
}

void ElementAll::widgetShowHide() {
    if (isBinding()) return;
    const CEditorUpdateGuard atOnce(*this);
    const bool pans = voiceMode || m_partPan->value() != 0;
    for (ElementAllParam* row : m_rows) row->showPan(pans);
    // Index 0 is the look with pan and 1 the one without, the same order as in showPan; rows and
    // background have to agree.
    setBackgroundPixmap(NS_Utilities::loadPixmap(m_ui.form().backgrounds[pans ? 0 : 1].path));
}

void ElementAll::setLibraryMark(bool open, int element) {
    // At most one row is marked; with open false the marks of all rows go, whatever element is.
    for (int row = 0; row < int(m_rows.size()); ++row) m_rows[row]->markWave(open && row == element);
}

// The screen follows whether the part lets its elements pan.
QStringList ElementAll::copyExcludeList() {
    return {"FEkMultiPartParam8/kVoicePanOnOff"};
}
