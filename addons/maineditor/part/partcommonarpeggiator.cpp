/*
 * Shows one of a part's five arpeggios and lets it be copied and pasted. A change of the index
 * parameter reaches choose, which moves the dials and the type notifier to the addresses of that
 * arpeggio. A change of the type reaches showType, which fills the labels and the information
 * text. Copy and paste work through the same dials and notifier, so they mean whichever arpeggio
 * choose has bound last. The external tempo label depends on three more parameters, whose changes
 * lead to widgetShowHide.
 */
#include "addons/maineditor/part/partcommonarpeggiator.h"

#include "addons/cataloguename.h"
#include "addons/maineditor/screenhost.h"
#include "addons/maineditor/services.h"
#include "console/zentraimemapi.h"
#include "host/memapi/editorstate.h"
#include "utilities/pictures.h"
#include "widgets/cbgframe.h"
#include "widgets/cexpress.h"
#include "widgets/clabeldisplay.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpopupdial.h"
#include "widgets/cradiobutton.h"
#include "widgets/ctextslider.h"
#include "widgets/cvpopup.h"

#include <QApplication>
#include <QClipboard>
#include <QMimeData>

#include <array>

namespace {

// The type, then the offsets of velocity and gate time: 32 bits each, the lowest byte first.
constexpr const char* clipboardFormat = "application/x-veltrix-sonorak-part-common-arpeggiator-sf";
constexpr int copiedValues = 3;

// Also the number of rows in the picture of the tabs, and the highest number at the end of the
// parameter names.
constexpr int arpeggios = 5;

} // namespace

PartCommonArpeggiator::PartCommonArpeggiator(ScreenHost* host)
    : CPartEditor(host), m_tabs(NS_Utilities::loadPixmap(":/img/editor/brvd_bak_arp_tab.png")),
      m_flash(new CopyFlash(this)) {
    m_kept = false;
    m_ui.setupUi(this);
    m_ui.labelTempoExternal->setText("Ext.");
    m_ui.selectArpBackground->setBackgroundPixmap(
        NS_Utilities::partialPixmap({0, 0}, m_tabs, {1, arpeggios}));

    // m_arpeggio is read at the click, so the library opens for the arpeggio chosen by then.
    connect(m_ui.labelArpLibrary, &CLabelDisplay::clicked, this,
            [this] { this->host->arpeggioLibrary(m_arpeggio); });
    // This handler only takes the copy focus. m_arpeggio changes in choose alone, once the index
    // parameter reports it.
    for (CRadioButton* tab : m_ui.selectArpBackground->findChildren<CRadioButton*>())
        connect(tab, &QAbstractButton::clicked, this, [this] { takeCopyFocus(); });

    // Starts on the first arpeggio to match m_arpeggio, which is 0. choose(0) would return early
    // then and bind nothing, so the address and the tab picture must be right from here.
    m_type = follow(*this, "FEkArpeggioPartParam16/kAssignTypeSf1", [this](int type) { showType(type); });
    follow(*this, "00kArpeggioCommonParam8/kIndex", [this](int arpeggio) { choose(arpeggio); });
    const auto showHide = [this] { widgetShowHide(); };
    m_online = follow(*this, "00kEditorState/kOnline", showHide);
    m_tempoSource = follow(*this, "00kEditorState/kTempoInternalExternal", showHide);
    m_midiSync = follow(*this, "00kSystemSeqParam8/kMidiSync", showHide);
}

PartCommonArpeggiator::~PartCommonArpeggiator() {
    // showType leaves a text with the host under this label, so it is withdrawn while the label
    // still exists.
    host->information().removeText(m_ui.labelArpLibrary);
}

// The tabs get their own menu last, so that it comes before that of the whole screen.
void PartCommonArpeggiator::setMemAPI(ZentraIMemAPI* api) {
    // Qt asks the event filter that was installed last first. The base call therefore has to stay
    // before the loop below.
    CPartEditor::setMemAPI(api);
    auto* copyMenu = host->makeCopyMenu(this);
    for (CRadioButton* tab : m_ui.selectArpBackground->findChildren<CRadioButton*>())
        tab->installEventFilter(copyMenu);
}

void PartCommonArpeggiator::refresh() {
    showType(m_type->getValue());
}

// From the start, Copy and Paste mean the arpeggio that one sees.
void PartCommonArpeggiator::showEvent(QShowEvent* event) {
    CPartEditor::showEvent(event);
    takeCopyFocus();
}

void PartCommonArpeggiator::updateMode() {
    CPartEditor::updateMode();
    // The information text names the part only outside voice mode, so it is written anew when the
    // mode changes.
    if (memAPI) refresh();
}

void PartCommonArpeggiator::widgetShowHide() {
    if (isBinding()) return;
    const CEditorUpdateGuard atOnce(*this);
    constexpr int midiSync = 1, automatic = 2;
    // With sync at 1 the tempo is external whatever the source says; at 2 the source decides, and
    // must be 1. At other values, or when the state is not synchronised, the dial and its text
    // stay visible.
    const bool isExternal = m_online->value() == OnlineState::Synchronised &&
                            (m_midiSync->value() == midiSync ||
                             (m_midiSync->value() == automatic && m_tempoSource->value() == 1));
    m_ui.showIn(voiceMode);
    setAllVisible({m_ui.dialTempo, m_ui.textTempo}, !isExternal);
    m_ui.labelTempoExternal->setVisible(isExternal);
    m_ui.showPage(voiceMode);
}

void PartCommonArpeggiator::choose(int arpeggio) {
    // The range is tested first, so a bad number never gets into m_arpeggio. With 2 chosen, 7 is
    // refused and 2 stays, a second 2 changes nothing, and 4 is stored and bound below.
    if (arpeggio < 0 || arpeggio >= arpeggios || std::exchange(m_arpeggio, arpeggio) == arpeggio) return;
    m_ui.selectArpBackground->setBackgroundPixmap(
        NS_Utilities::partialPixmap({0, arpeggio}, m_tabs, {1, arpeggios}));
    // The index counts from 0 and the names from 1: arpeggio 2 gives a name that ends in Sf3.
    const auto bind = [&](TMemProxy& control, const char* parameter) {
        control.setNamedAddress(QString(parameter) + QString::number(arpeggio + 1));
    };
    for (TMemProxy* control : std::initializer_list<TMemProxy*>{m_ui.dialVeloRate, m_ui.textVeloRate})
        bind(*control, "FEkArpeggioPartParam8/kAssignVelocityRateOffsetSf");
    for (TMemProxy* control : std::initializer_list<TMemProxy*>{m_ui.dialGateTime, m_ui.textGateTime})
        bind(*control, "FEkArpeggioPartParam8/kAssignGateTimeRateOffsetSf");
    bind(*m_type, "FEkArpeggioPartParam16/kAssignTypeSf");
    // The names hold no part, so the part is assigned once the new names are set. m_type is no
    // widget of the form and has to be listed by itself.
    for (QObject* bound : std::initializer_list<QObject*>{m_ui.sfBackground, m_type})
        memAPI->assignProxyPart(bound, part);
}

void PartCommonArpeggiator::showType(int type) {
    if (type < 0 || !memAPI) return;
    // User arpeggios follow the presets in one row of numbers, but are shown from 1 again:
    // firstUserArpeggio + 4 appears as 5, while preset 12 appears as 12. Type 0 is no arpeggio and
    // keeps the name Off and the dashes, except that the bank is still asked for.
    const bool isUser = type >= ZentraIMemAPI::firstUserArpeggio;
    QString bank = "---", category = "---", sub = "---", number = "-", name = "Off";
    memAPI->getPresetUserName(isUser, bank);
    if (type != 0) {
        number = QString::number(isUser ? type - ZentraIMemAPI::firstUserArpeggio + 1 : type);
        QString stored;
        memAPI->getArpeggioName(type, stored);
        const CatalogueName found(stored);
        name = found.text;
        if (found.hasCategory()) {
            memAPI->getArpeggioCategoryName(found.main(), category);
            memAPI->getArpeggioSubCategoryName(found.sub(), sub);
        }
    }
    m_ui.labelBank->setText(bank);
    m_ui.labelCategory->setText(category);
    m_ui.labelSubCategory->setText(sub);
    m_ui.labelNumber->setText(number);
    m_ui.labelName->setText(name);
    const QString place = voiceMode ? QString() : QStringLiteral("Part%1 - ").arg(part + 1);
    host->information().setText(
        m_ui.labelArpLibrary, QStringLiteral("%1ARP%2\n  %3\n  %4 : %5\n  %6\n")
                                  .arg(place, QString::number(m_arpeggio + 1), category, bank, number, name));
}

void PartCommonArpeggiator::setLibraryMark(bool open, int) {
    m_ui.openArpLibrary->setVisible(open);
}

// Clipboard

// A tab's left edge is slanted.
void PartCommonArpeggiator::flash() {
    const QSize tab = m_ui.btnArp1->size();
    const QRect strip = m_ui.selectArpBackground->geometry();
    // The tabs overlap or touch at equal distances, so the step comes from the room left beside
    // one tab. For a strip of 260 and a tab of 60 it is 200 / 4 = 50, and arpeggio 3 starts at
    // 150.
    const int distance = (strip.width() - tab.width()) / (arpeggios - 1);
    const int right = tab.width() - 1, bottom = tab.height() - 1;
    m_flash->show({strip.topLeft() + QPoint(distance * m_arpeggio, 0), tab},
                  QPolygon{{0, 0}, {right, 0}, {right, bottom}, {9, bottom}});
}

bool PartCommonArpeggiator::canPaste() {
    // Three values of four bytes each: with fewer than 12 bytes paste would run out of data.
    // Without this format on the clipboard the data is empty, and the answer is false too.
    return host->clipboard()->data(clipboardFormat).size() >= copiedValues * 4;
}

void PartCommonArpeggiator::copy() {
    flash();
    QByteArray values;
    QDataStream stream(&values, QIODevice::WriteOnly);
    // The byte order is part of the format, as QDataStream writes the highest byte first by
    // default. A type of 258 is stored as 2, 1, 0, 0.
    stream.setByteOrder(QDataStream::LittleEndian);
    stream << qint32(m_type->getValue()) << qint32(m_ui.dialVeloRate->value())
           << qint32(m_ui.dialGateTime->value());
    auto data = std::make_unique<QMimeData>();
    data->setData(clipboardFormat, values);
    // The clipboard takes ownership of the data, hence release.
    QApplication::clipboard()->setMimeData(data.release());
}

void PartCommonArpeggiator::paste() {
    if (!canPaste()) return;
    flash();
    QDataStream stream(host->clipboard()->data(clipboardFormat));
    stream.setByteOrder(QDataStream::LittleEndian);
    // The order has to be that in which copy writes, as the stream holds bare values. The
    // addresses are those of the arpeggio chosen now, so what was copied from one can go into
    // another.
    const std::array<TMemProxy*, copiedValues> targets = {m_type, m_ui.dialVeloRate, m_ui.dialGateTime};
    QList<ParameterAddress> parameters;
    for (const TMemProxy* target : targets) {
        const auto& at = target->binding.address;
        parameters << ParameterAddress(at.block, at.param, at.index);
    }
    // The old values must be saved before the first set overwrites one of them.
    saveForUndo(*memAPI, parameters);
    for (const ParameterAddress& parameter : parameters) {
        qint32 value = 0;
        stream >> value;
        memAPI->set(parameter, value);
    }
}

QStringList PartCommonArpeggiator::copyExcludeList() {
    return {"FEkVoiceCommon/kName"};
}

QStringList PartCommonArpeggiator::pasteExcludeList() {
    return {"FEkMultiPartParam8/kArpTypeToVoiceSwitch"};
}
