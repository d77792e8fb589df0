// Shows every control of the editor on a small parameter memory, and every form on a console with an
// instrument in software.
//
//     widgets-gallery            opens the pages as windows; a line on the standard input is done at the instrument
//     widgets-gallery FOLDER     leaves a picture of each page there

#include "addons/effectpanels/ostraeditor.h"
#include "addons/maineditor/effect/effectconnection.h"
#include "art/fonts.h"
#include "console/tests/console.h"
#include "console/tests/testhost.h"
#include "host/app/editorprogram.h"
#include "host/memapi/editorstate.h"
#include "instrument/instrumentcable.h"
#include "instrument/panelinput.h"
#include "utilities/text.h"
#include "widgets/c2bandeqcurve.h"
#include "widgets/c3bandeqcurve.h"
#include "widgets/cbgframe.h"
#include "widgets/ccommonlfo.h"
#include "widgets/cdepth.h"
#include "widgets/cenvelopeedit.h"
#include "widgets/cexpress.h"
#include "widgets/cfader.h"
#include "widgets/cfilteredit.h"
#include "widgets/cfollow.h"
#include "widgets/ckeyboard.h"
#include "widgets/clabeldisplay.h"
#include "widgets/clibrarylist.h"
#include "widgets/cmastereqcurve.h"
#include "widgets/cnameeditor.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpixmapslider.h"
#include "widgets/cpluralbuttons.h"
#include "widgets/cpluralsliders.h"
#include "widgets/cpopupdial.h"
#include "widgets/cradiobutton.h"
#include "widgets/cscalegraph.h"
#include "widgets/cscrollbar.h"
#include "widgets/cspinbutton.h"
#include "widgets/ctextslider.h"
#include "widgets/ctwinslider.h"
#include "widgets/cvelocitysense.h"
#include "widgets/cvpopup.h"
#include "widgets/forms/allforms.h"
#include "widgets/forms/families.h"
#include "widgets/forms/ui.h"
#include "widgets/tests/showroom.h"

#include <QApplication>
#include <QDir>
#include <QTimer>

#include <cmath>
#include <deque>

namespace {

using namespace Showroom;

constexpr QColor ground(25, 26, 28), well(15, 16, 17), grey(190, 190, 190);

// Controls in rows, each below its caption, each on a parameter of its own.
class Page : public CBgFrame {
public:
    // Only the pointer to the name is kept, so it has to outlive the page. The name is the window
    // title, the start of the parameter names and, when pictures are saved, the file name.
    Page(PlainMemory& memory, const char* name) : m_memory(memory), m_name(name) {
        resize(515, 540);
        setWindowTitle(name);
        // The font has to be set before the first control is added, because placeFor measures the
        // captions with it.
        QFont font("Brevandi font 8");
        font.setPixelSize(8);
        setFont(font);
        QPixmap picture(size());
        picture.fill(ground);
        setBackgroundPixmap(picture);
    }

    // A control that looks like those of a form.
    template <class Control>
    Control& add(const char* caption, QSize size, const Parameter& parameter, const Forms::Family& family) {
        // Builds the control in the way a form does: a row of a table is put together for it, and
        // the functions of Forms make and dress the control from that row.
        const QRect place = placeFor(caption, size);
        // The wells are made before the control. Qt puts later children on top of earlier ones, so
        // the control comes to lie above its well.
        if (family.kind == Forms::Kind::text || family.kind == Forms::Kind::label) addWell(place);
        // A list of 124 by 17 gets a well of 104 by 11, which leaves the 20 pixels at its right
        // end open.
        if (family.kind == Forms::Kind::list) addWell(place.adjusted(0, 3, -20, -3));
        if (family.kind == Forms::Kind::fader) addWell(place.adjusted(7, 3, -7, -3));
        if (family.kind == Forms::Kind::rangeSlider) addWell(place.adjusted(3, 5, -3, -5));
        const Forms::Control row(caption, nullptr, family, place, nameOf(parameter));
        // A form with just this one row, for translateControl, which wants the form that a row
        // belongs to. It points to the local row, so neither may be kept beyond this call.
        const Forms::Form form{m_name, this->size(), {}, {}, {}, {}, {&row, 1}};
        const Forms::Made made = Forms::makeControl(row, *this);
        Forms::translateControl(form, row, *made.object);
        // The cast is not checked. The class asked for must be the one that Forms makes for this
        // kind of family.
        return *static_cast<Control*>(made.control);
    }
    template <class Control>
    Control& add(const char* caption, QSize size, const std::vector<Parameter>& parameters) {
        // For controls that no family describes. The caller sets the pictures and sizes, and the
        // page owns the control as its parent.
        auto* control = new Control(this);
        control->setGeometry(placeFor(caption, size));
        // The control gets its parameters as one string with semicolons between the names, so
        // their order in the list decides which part of the control each one drives.
        control->setNamedAddress(namesOf(parameters));
        return *control;
    }

    // Moves down by the height of the tallest control so far and sets that height back to 0. From
    // y = 12 with a height of 61 the next row starts at 73. A second call in a row therefore moves
    // nothing.
    void startRow() { m_next = {12, m_next.y() + std::exchange(m_rowHeight, 0)}; }

    QRect placeFor(const char* caption, QSize size) {
        // A long caption widens the place of a small control, so that neighbouring captions do not
        // run into each other. 14 pixels are left between them.
        const int width = std::max(size.width(), fontMetrics().horizontalAdvance(caption)) + 14;
        // A control that would cross the right edge starts a new row. This has to happen before
        // the height is noted, which belongs to the row that the control ends up in.
        if (m_next.x() + width > this->width()) startRow();
        // Of the 30 pixels, 13 are for the caption above the control and 17 keep the next row
        // away.
        m_rowHeight = std::max(m_rowHeight, size.height() + 30);
        auto* label = new CExpress(this);
        label->setGeometry(m_next.x(), m_next.y(), width, 10);
        label->setAlignment(Qt::AlignLeft | Qt::AlignVCenter);
        label->setForegroundColor(grey);
        label->setText(caption);
        const QRect place(m_next + QPoint(0, 13), size);
        m_next.rx() += width;
        return place;
    }
    QString namesOf(const std::vector<Parameter>& parameters) {
        QStringList names;
        for (const Parameter& parameter : parameters) names << nameOf(parameter);
        return names.join(';');
    }
    const char* nameOf(const Parameter& parameter) {
        // The name counts the parameters of the page from 0, as in "Controls/0". The size is read
        // again after the name has been added, so the index inside the block counts from 1.
        m_names.push_back(QString("%1/%2").arg(m_name).arg(m_names.size()).toUtf8());
        m_memory.add(m_names.back(), m_block, static_cast<std::int16_t>(m_names.size()), parameter);
        // Points into the bytes that m_names holds, so it is good for as long as the page lives.
        return m_names.back();
    }

private:
    void addWell(QRect place) {
        auto* ground = new CExpress(this);
        ground->setGeometry(place);
        ground->setBackgroundColor(well);
    }

    // Each page takes the next block when it is made, so that equal indices on two pages do not
    // meet. Block 99 is used in main for the parameter "wave".
    static inline std::int16_t s_blocks = 100;

    PlainMemory& m_memory;
    const char* m_name;
    std::int16_t m_block = s_blocks++;
    std::deque<QByteArray> m_names;
    QPoint m_next{12, 12};
    int m_rowHeight = 0;
};

QPixmap picture(const char* name) {
    return NS_Utilities::loadPixmap(QString(":/img/%1.png").arg(name));
}

void showDials(Page& page) {
    const QSize large(31, 31), small(23, 23);
    page.add<CPopupDial>("FROM THE LEFT", large, number(90), Forms::largeDialFromLeft);
    page.add<CPopupDial>("FROM THE MIDDLE", large, signedNumber(-20), Forms::largeDialFromCentre);
    page.add<CPopupDial>("WITHOUT AN ARC", large, number(40), Forms::largeDialWithoutArc);
    page.add<CPopupDial>("SMALL", small, number(64), Forms::smallDialFromLeft);
    page.add<CPopupDial>("DISABLED", large, number(90), Forms::largeDialFromLeft).setEnabled(false);
    page.add<CPopupDial>("WITH A TIP", large, frequency(156), Forms::largeDialFromLeft)
        .setNumberToolTip(true);
}

void showTexts(Page& page) {
    const QSize line(52, 10);
    page.add<CTextSlider>("NUMBER", line, signedNumber(5), Forms::number);
    page.add<CTextSlider>("NOTE", line, note(60), Forms::noteName);
    // The text is much wider than the 52 pixels of the control, to show how it is cut and what is
    // put at the cut.
    auto& cut = page.add<CTextSlider>("CUT", line, choice("a text that is much too long"), Forms::number);
    cut.setTrim(true);
    cut.setTrimLabel("\uFB02");
    auto& label = page.add<CLabelDisplay>("LABEL", {90, 26}, choice("two lines{of a label"), Forms::label);
    label.setAlignment(Qt::AlignLeft | Qt::AlignTop);
    label.setLineSpace(1);
}

void showLists(Page& page) {
    // The second argument is an index that counts from 0: entry 11 is "Chromatic Percussion", the
    // longest of these texts.
    const Parameter values =
        choice("Piano;Keyboard;Organ;Guitar;Bass;Strings;Brass;Woodwind;Synth Lead;Synth Pad;"
               "Synth Comping;Chromatic Percussion;Drum;Sound Effect;Musical Effect;Ethnic",
               11);
    auto& wide = page.add<CVPopup>("LIST", {124, 17}, values, Forms::list124);
    wide.setTrim(true);
    wide.setTrimLabel("\uFB02");
    page.add<CVPopup>("NARROW", {54, 17}, choice("mono;poly"), Forms::list54Short);

    // Each entry has its category before the colon, which setCategorySplit names below. Entries of
    // one category stand next to each other.
    const Parameter effects = choice("Reverb:SPX Hall;Reverb:SPX Room;Reverb:SPX Stage;Delay:Cross Delay;"
                                     "Delay:Tempo Cross;Delay:Tempo Delay;Chorus:G Chorus;Chorus:2 Modulator",
                                     4);
    auto& categories = page.add<CVPopup>("CATEGORIES", {124, 17}, effects, Forms::list124);
    categories.setCategorySplit(":");
    categories.setPopupItems(17);
    categories.setPopupGeometry({-59, -118, 186, 249});
    categories.setPopupBackgroundPixmap(picture("common/brvd_pdm_ll"));
    categories.setCategoryWidth(38);
    categories.setCategoryHSpacer(5);
    categories.setCategoryTextOffset({0, 1});
    categories.setPartitionColor({120, 120, 120});
    categories.setCategorizeWidth(3);
    categories.setCategorizeColor({255, 102, 0});

    auto& spin = page.add<CSpinButton>("SPIN", {17, 17}, {number(5)});
    spin.setCombinedImage(picture("common/brvd_nsw_incdec"));
    spin.setnImageCategories(2);
}

void showButtons(Page& page) {
    page.add<COnOffButton>("OFF", {28, 11}, number(0, 0, 1), Forms::onOffSwitch);
    page.add<COnOffButton>("ON", {28, 11}, number(1, 0, 1), Forms::onOffSwitch);
    // Four buttons on the one parameter "wave", each with its own value from 0 to 3, so at most
    // one of them is on. The parameter itself is added in main.
    for (int wave = 0; wave < 4; ++wave) {
        auto& button = page.add<CRadioButton>(wave ? "" : "WAVE", {19, 19}, {});
        button.setCombinedImage(picture(qPrintable(QString("editor/brvd_nsw_lfo_wav_%1").arg(wave + 1))));
        button.setnSubImages(2);
        // The control was added without parameters, since add would have made a new one for each
        // button. The shared name is set here instead.
        button.setNamedAddress("wave");
        button.setOnValue(wave);
    }
    const Parameter off = number(0, 0, 1), on = number(1, 0, 1);
    // Eight parameters for eight buttons: the list and the count below have to agree. At 24 pixels
    // from one to the next, the buttons start within the first 168 of the 200 pixels.
    auto& row = page.add<CPluralButtons>("IN ONE STROKE", {200, 11}, {off, on, on, on, off, off, on, off});
    row.setButtonImage(picture("common/brvd_nsw_1_s"));
    row.setSubImages(2);
    row.setButtonCount(8);
    row.setVertical(false);
    row.setButtonInterval(24);
}

template <class Curve>
void showEqualiser(Page& page, const char* caption, int bands, const std::vector<Parameter>& parameters) {
    auto& curve = page.add<Curve>(caption, {230, 99}, parameters);
    QPixmap background(curve.size());
    background.fill({14, 20, 18});
    curve.setPixmap(background);
    // Leaves 5 pixels free on each side of the 230 by 99 control.
    curve.setGraphArea({5, 5, 220, 89});
    curve.setBandCount(bands);
    curve.setRatioValue(1);
    curve.setGainMin(-16);
    curve.setGainMax(16);
    curve.setRealgainMin(-12);
    curve.setRealgainMax(12);
    // There is a picture of the handles for each number of bands, so the number is part of the
    // file name: three bands load "editor/brvd_mkr_eq_3".
    curve.setHandleImage(picture(qPrintable(QString("editor/brvd_mkr_eq_%1").arg(bands))));
    curve.setnHandleImages(bands);
    curve.setCrossCursorPixmap(picture("editor/brvd_cur_crs_scale"));
    curve.setCrossCursorPixmapCount(16);
}

void showEqualisers(Page& page) {
    const Parameter q = number(12, 0, 31), shelf = number(0, 0, 1);
    // The order is that of the curve: one q for the curve, then frequency and gain for each band.
    // Two bands make 5 parameters, three make 7.
    showEqualiser<C2BandEqCurve>(page, "TWO BANDS", 2, {q, frequency(60), gain(8), frequency(190), gain(-6)});
    showEqualiser<C3BandEqCurve>(
        page, "THREE BANDS", 3,
        {q, frequency(50), gain(8), frequency(120), gain(-9), frequency(200), gain(5)});
    // Here each band has four parameters of its own: gain, frequency, q and shelf, which makes 20
    // for five bands.
    showEqualiser<CMasterEqCurve>(page, "MASTER", 5,
                                  {gain(9),  frequency(30),  q, shelf, gain(-5), frequency(80),  q, shelf,
                                   gain(4),  frequency(120), q, shelf, gain(-8), frequency(170), q, shelf,
                                   gain(10), frequency(220), q, shelf});
}

// A form as its table has it.
class FormScreen : public CBgFrame, private Forms::Ui {
    // A list to the left of what scrolls it.
    void addList(CScrollBar& bar) {
        // The buttons are found by their object names and used without a test, so a form with a
        // bar called "scrollBar" must also have these two.
        const auto button = [&](const char* name) { return std::ref(*findChild<COnOffButton*>(name)); };
        auto* list = new CLibraryList(this,
                                      {{"Bank/Name", 135, Qt::AlignLeft},
                                       {"No.", 56, Qt::AlignRight},
                                       {"Category", 103, Qt::AlignHCenter},
                                       {"Sub", 90, Qt::AlignHCenter}},
                                      {.multiSelect = true});
        constexpr int side = 12; // of the page
        const int left = width() > 500 ? side : 0;
        // The list fills the space up to 2 pixels before the bar, and reaches 14 pixels above and
        // below it. A bar at x = 400, y = 40 and 200 high on a page of 515 gives a list at 12, 26
        // of 386 by 228.
        list->setGeometry(left, bar.y() - 14, bar.x() - 2 - left, bar.height() + 28);
        for (int bank = 1; bank <= 12; ++bank)
            for (int number = 0; number < 128; ++number) {
                // Programs are shown counted from 1, and again as a letter for each 16 with a
                // number behind it: 17 becomes "18  (B-02)", and 127 becomes "128  (H-16)".
                const QString place =
                    QString::asprintf("%d  (%c-%02d)", number + 1, 'A' + number / 16, number % 16 + 1);
                // Every third name is too long for its column, so that cut and uncut names stand
                // side by side.
                const char* name = number % 3 ? "Round Finger Bass" : "A Name That Is Too Long";
                list->addItem(QString("Normal User %1").arg(bank),
                              {name, {place, "Organ", "Electric Distortion"}, 0, number % 4 == 3, true});
            }
        // The items are complete only after this call, so the selection comes behind it.
        list->finishItems();
        list->selectItems({132, 133, 134});
        (new ScrolledLists(bar, button("buttonFolderUp"), button("buttonFolderDown")))->show(list);
    }

public:
    // In one of its views, with its strips.
    explicit FormScreen(const Forms::Form& form, int background = 0, QWidget* parent = nullptr)
        : CBgFrame(parent), Ui(form) {
        begin(*this, &form == &Forms::ElementAllParam ? "FE00kVoiceElementParam8" : "00kMultiChorusParam16");
        // Takes the controls in the order of the table, one call for each, as a form does between
        // begin and end. A form would keep the pointers. Here the controls are found again by name
        // or class where they are needed.
        for (std::size_t i = 0; i < form.controls.size(); ++i) {
            void* control;
            take(control);
        }
        end(*this);
        showIn(background);
        // The first view has the bare name and the second has a 2 behind it. The title is also the
        // file name of the picture, so two views of one form must not share it.
        setWindowTitle(background ? QString("%1 %2").arg(form.name).arg(background + 1) : form.name);
        if (!form.backgrounds.empty())
            setBackgroundPixmap(NS_Utilities::loadPixmap(form.backgrounds[background].path));
        // Looks only at direct children, so a bar inside another control does not count. The
        // strips are not there yet at this point.
        if (auto* bar = findChild<CScrollBar*>("scrollBar", Qt::FindDirectChildrenOnly)) addList(*bar);
        // The backgrounds are a mask with one bit for each view: with binary 101 the strips appear
        // in views 0 and 2. Each strip is a FormScreen itself, with this one as its parent, and
        // they stand one distance apart: from y = 50 with a distance of 40 at 50, 90 and 130.
        for (const Forms::Strips& strips : form.strips)
            for (int i = 0; i < strips.number && strips.shown.backgrounds >> background & 1; ++i)
                (new FormScreen(*strips.form, background, this))
                    ->move(strips.first + QPoint(0, i * strips.distance));

        // This search goes through the strips as well, so it has to follow them. Forms that lack
        // one of the three parts are done here.
        auto* graph = findChild<CVelocitySense*>();
        const auto* offset = findChild<CFader*>("senseOffsetSlider");
        const auto* depth = findChild<CFader*>("senseDepthSlider");
        if (!graph || !offset || !depth) return;
        // The offset moves the graph in two ways, by the position of its knob and by its value,
        // and the depth by its value alone. Without these connections the graph would not follow
        // the faders.
        connect(offset, &CFader::changePos, graph, &CVelocitySense::offsetDrawLinePos);
        connect(offset, &CFader::valueChanged, graph, &CVelocitySense::offsetValue);
        connect(depth, &CFader::valueChanged, graph, &CVelocitySense::depthValue);
    }
};

template <class Graph>
Graph& addGraph(Page& page, const char* caption, const QColor& color,
                const std::vector<Parameter>& parameters) {
    // With the 14 pixels that placeFor adds, a graph takes 250. Two of them end at 512, just
    // inside the page of 515, and a third goes to the next row.
    auto& graph = page.add<Graph>(caption, {236, 80}, parameters);
    QPixmap ground(graph.size());
    ground.fill({14, 20, 18});
    graph.setBackgroundPixmap(ground);
    graph.setIsAntialiasing(true);
    graph.setIsShowHideHandle(false);
    graph.setHandleColor(color);
    graph.setLineColor(color);
    graph.setTextColor(color);
    graph.setLrCursorPixmap(picture("editor/brvd_cur_l_r"));
    graph.setLrCursorPixmapCount(3);
    graph.setUpDownCursorPixmap(picture("editor/brvd_cur_up_dow"));
    graph.setUpDownCursorPixmapCount(3);
    graph.setCrossCursorPixmap(picture("editor/brvd_cur_crs_scale"));
    graph.setCrossCursorPixmapCount(16);
    return graph;
}

void showLfos(Page& page) {
    const QColor orange(254, 157, 0);
    const std::vector<Parameter> times = {number(30), number(60), number(90), number(100)};
    auto& triangle = addGraph<CCommonLFO>(page, "TRIANGLE", orange, times);
    // The wave and the interval are not among the four parameters of the graph. They are handed
    // over by calls, and so each graph needs both.
    triangle.changeWave(0);
    triangle.changeInterval(20);
    auto& square = addGraph<CCommonLFO>(page, "SQUARE FOR EVER", orange,
                                        {number(10), number(90), number(127), number(3)});
    square.changeWave(6);
    square.changeInterval(12);
    auto& random = addGraph<CCommonLFO>(page, "SAMPLE AND HOLD", orange, times);
    random.changeWave(10);
    random.changeInterval(50);
    auto& user =
        addGraph<CCommonLFO>(page, "OF THE USER", orange, {number(0), number(0), number(127), number(3)});
    user.changeWave(12);
    user.changeInterval(6);
    user.userStep(4);
    user.userSlope(1);
    user.userValues({0, 127, 30, 90, 64, 10, 80, 120});
}

void showSteps(Page& page) {
    std::vector<Parameter> steps;
    // Scatters the sliders without chance, so pictures stay the same from run to run. The values
    // are -45, -8, 29, -24 and so on, and lie between -45 and 44.
    for (int step = 0; step < 16; ++step) steps.push_back(signedNumber(step * 37 % 90 - 45));
    auto& bank = page.add<CPluralSliders>("STEPS OF A WAVE", {464, 134}, steps);
    bank.setSliderBackImage(picture("editor/brvd_bak_lfo_graph"));
    bank.setSliderImage(picture("common/brvd_fkb_s"));
    bank.setStartSliderPoint({9, 0});
    bank.setSliderRect({0, 0, 11, 133});
    bank.setSliderInterval(18);
    bank.setSliderRange({0, 4, 11, 127});
    bank.setKnobSlider({0, 0, 11, 7});
    bank.setFlipValues(true);
    bank.setSliderSlope(CPluralSliders::kUp);
    // Sixteen parameters are given but only twelve sliders are asked for, which shows a bank that
    // is not filled to its end.
    bank.setSliderCount(12);
}

void showSliders(Page& page) {
    page.add<CFader>("FADER", {17, 86}, number(80), Forms::fader86);
    // This fader lies on its side and has no family, so its picture and its sizes are set by hand.
    auto& level = page.add<CFader>("LEVEL", {54, 15}, {number(100)});
    level.setOrientation(Qt::Horizontal);
    level.setStripPixmap(picture("common/brvd_sld_level_all"));
    level.setEntireSliderSize({1, 3, 52, 9});
    level.setKnobSlider({0, 0, 9, 9});

    const Parameter low = note(40), high = note(90);
    auto& range = page.add<CTwinSlider>("RANGE", {123, 17}, high, Forms::rangeSlider);
    auto& around = page.add<CTwinSlider>("AROUND THE ENDS", {123, 17}, high, Forms::rangeSlider);
    // A range has two parameters, but add takes only one, so both ends get their addresses here.
    // The second slider has them exchanged, 90 as its low end and 40 as its high one, and so shows
    // a range that goes around the ends. Each call of nameOf makes a new parameter, hence the two
    // sliders move independently.
    for (CTwinSlider* slider : {&range, &around}) {
        slider->setLowAddress(page.nameOf(slider == &range ? low : high));
        slider->setHighAddress(page.nameOf(slider == &range ? high : low));
    }

    // The picture holds one image for each value from 0 to 4. The parameter has to keep to that
    // range.
    auto& curve = page.add<CPixmapSlider>("PICTURES", {28, 17}, {number(3, 0, 4)});
    curve.setCombinedImage(picture("editor/brvd_txt_curve"));
    curve.setnSubImages(5);

    // A scroll bar stands for no parameter, so it does not go through add. It only asks the page
    // for a captioned place.
    auto* bar = new CScrollBar(&page);
    bar->setGeometry(page.placeFor("SCROLL BAR", {13, 86}));
    bar->setScrollUpImage(picture("common/brvd_nsw_scr_up_1"));
    bar->setScrollDownImage(picture("common/brvd_nsw_scr_dow_1"));
    bar->setHandleUpperImage(picture("common/brvd_skb_up"));
    bar->setHandleLowerImage(picture("common/brvd_skb_dow"));
    bar->setHandleCenterImage(picture("common/brvd_skb_mid"));
    bar->setHandleGapImage(picture("common/brvd_skb_gap"));
    bar->setRange(0, 200);
    bar->setPageStep(100);
    bar->setValue(60);
}

template <class Graph>
Graph& addLineGraph(Page& page, const char* caption) {
    const QRect place = page.placeFor(caption, {90, 68});
    // Made before the graph, so that it lies beneath. The graph itself has only its line coloured
    // here.
    auto* ground = new CExpress(&page);
    ground->setGeometry(place);
    ground->setBackgroundColor({14, 20, 18});
    auto* graph = new Graph(&page);
    graph->setGeometry(place);
    graph->setLineColor({0, 255, 0});
    return *graph;
}

void showLineGraphs(Page& page) {
    auto& velocity = addLineGraph<CVelocitySense>(page, "VELOCITY");
    // These graphs have no parameters either. The calls stand in for the faders that would drive
    // them on a form, as the connections at the end of FormScreen do.
    velocity.depthValue(90);
    velocity.offsetValue(50);
    velocity.offsetDrawLinePos(42);
    auto& follow = addLineGraph<CFollow>(page, "KEY FOLLOW");
    follow.centerNotePos(30);
    follow.sensitivityParam(20);
    auto& depth = addLineGraph<CDepth>(page, "DEPTH");
    depth.setDepthParam(110);
}

// The keys themselves are a part of the background.
QPixmap pianoKeys(const PianoKeys& keys, QSize size) {
    QPixmap picture(size);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    const auto draw = [&](QRect key, const QColor& edge, const QColor& face) {
        // The whole key is filled with the colour of its edge, then all but one pixel on each side
        // with that of its face. This leaves an edge one pixel wide.
        painter.fillRect(key, edge);
        painter.fillRect(key.adjusted(1, 1, -1, -1), face);
    };
    constexpr QColor whiteEdge(60, 60, 62);
    // White keys first and black ones in a second pass, since the black keys lie over the white
    // ones and would otherwise be painted over by the next white key.
    for (int note = keys.lowest; note <= keys.highest; ++note) {
        const QRect lower = keys.key(note).lower;
        // A black key has no lower part, which is how it is told apart here.
        if (lower.isEmpty()) continue;
        // The lower part is stretched up to the top edge, behind the black keys, and two pixels
        // further down than it is.
        const QRect key(lower.left(), 0, lower.width(), lower.bottom() + 3);
        draw(key, whiteEdge, {214, 216, 219});
        for (const int x : {key.left() + 1, key.right() - 1}) // its end is round
            painter.fillRect(x, key.bottom() - 1, 1, 1, whiteEdge);
    }
    for (int note = keys.lowest; note <= keys.highest; ++note)
        if (PianoKeys::isBlack(note)) draw(keys.key(note).upper, {20, 20, 22}, {38, 39, 42});
    return picture;
}

template <class Keyboard>
Keyboard& addKeyboard(Page& page, const char* caption) {
    // Notes 36 to 96 are five octaves and one more white key: 5 * 91 + 13 = 468 pixels, which fit
    // into 470.
    const QRect place = page.placeFor(caption, {470, 59});
    auto* ground = new CExpress(&page);
    ground->setGeometry(place);
    // The same measures as those given to the keyboard below. They must be changed together, or
    // the keys that light up would not lie on the painted ones.
    ground->setBackgroundPixmap(pianoKeys({36, 96, 91, {13, 55}, {10, 32}}, place.size()));
    auto* keyboard = new Keyboard(&page);
    keyboard->setGeometry(place);
    keyboard->setNoteNumMin(36);
    keyboard->setNoteNumMax(96);
    keyboard->setOctaveWidth(91);
    keyboard->setWhiteKeySize({13, 55});
    keyboard->setBlackKeySize({10, 32});
    keyboard->setPushKeyColor({255, 153, 0});
    keyboard->setElementOnKeyColor({90, 170, 255});
    keyboard->setElementOnKeyColorAlpha(150);
    keyboard->setDisableKeyColor(Qt::black);
    keyboard->setDisableKeyColorAlpha(150);
    // No note off follows, so these four keys stay down for the picture.
    for (const int note : {48, 52, 55, 58}) keyboard->receiveNoteOn(0, note, 100);
    return *keyboard;
}

void showKeyboards(Page& page) {
    addKeyboard<CKeyboard>(page, "KEYBOARD");
    auto& drums = addKeyboard<CKeyboard>(page, "DRUMS");
    drums.setDrumMode(true);
    // The range is smaller than the keyboard, so that keys on both sides, 36 to 39 and 91 to 96,
    // have no drum.
    drums.setDrumKeyMin(40);
    drums.setDrumKeyMax(90);
    for (int drum = 20; drum < 33; ++drum) drums.setElementOnOff(drum, true);
}

void showEnvelopes(Page& page) {
    // Five pairs of a time and a level. The levels have a sign, because a pitch can go below its
    // normal height.
    auto& pitch = addGraph<CEnvelopeEdit>(page, "PITCH", {0, 255, 0},
                                          {number(30), signedNumber(0), number(40), signedNumber(40),
                                           number(70), signedNumber(-20), number(50), signedNumber(5),
                                           number(90), signedNumber(-40)});
    pitch.setEnvelopeType(CEnvelopeEdit::pitch);
    auto& drum =
        addGraph<CEnvelopeEdit>(page, "DRUM", {255, 80, 80},
                                {number(0), number(30), number(127), number(60), number(80), number(100)});
    drum.setEnvelopeType(CEnvelopeEdit::drumAmplitude);
    // Added without parameters, so type and transparency are set before the ten addresses arrive.
    // The last of them is a switch with the values 0 and 1.
    auto& damped = addGraph<CEnvelopeEdit>(page, "HALF DAMPER", {255, 80, 80}, {});
    damped.setEnvelopeType(CEnvelopeEdit::amplitude);
    damped.setAlpha(100);
    damped.setNamedAddress(page.namesOf({number(20), number(30), number(127), number(40), number(90),
                                         number(30), number(70), number(50), number(110), number(1, 0, 1)}));
}

void showFilters(Page& page) {
    addGraph<CFilterEdit>(page, "LOW PASS", {0, 255, 0},
                          {number(60), number(150, 0, 255), number(128, 0, 255)});
    addGraph<CFilterEdit>(page, "TWO LOW PASSES", {0, 255, 0},
                          {number(60), number(110, 0, 255), number(170, 0, 255)})
        .setType(13);
    // Four pairs of a note and an offset. The notes rise from 20 to 100, as the points of the
    // graph do from left to right.
    addGraph<CScaleGraph>(page, "SCALING", {0, 255, 0},
                          {note(20), signedNumber(-30), note(50), signedNumber(0), note(72), signedNumber(10),
                           note(100), signedNumber(50)});
}

// The diagram of the effect screens, in each of its states.
void showRoutes(QWidget& page) {
    EffectRoute normal;
    normal.kind = EffectRoute::normalVoice;
    // Elements 3 and 7 are off, and the second value goes 0, 1, 2 in turn: element 5 gets true and
    // 2. The diagram thus has each case among its eight elements.
    for (int element = 0; element < 8; ++element) normal.elements[element] = {element % 4 != 3, element % 3};
    normal.partToChorus = normal.chorusReturn = 90;
    normal.partToReverb = normal.reverbReturn = 40;
    normal.chorusPan = 20;
    std::vector<EffectRoute> routes;
    // Copies the route and changes only the copy, so the same one can be used for several
    // diagrams.
    const auto add = [&](const EffectRoute& like, int connection, bool insertionIsOn = true) {
        routes.push_back(like);
        routes.back().connection = connection;
        routes.back().insertionIsOn = insertionIsOn;
    };
    for (int connection = 0; connection < 4; ++connection) add(normal, connection);
    add(normal, EffectRoute::vocoder);
    // Changes the route that was added last, the vocoder connection in a voice without a vocoder.
    routes.back().hasVocoder = false;
    add(normal, EffectRoute::parallel, false);
    // Starts from the normal voice and is turned into one kind after another. What is set for the
    // drum voice stays in the later ones.
    EffectRoute other = normal;
    other.kind = EffectRoute::drumVoice;
    other.drumKey = {1, 1};
    other.drumKeyName = "C#3";
    other.keyToChorus = other.insertionToReverb = 100;
    add(other, EffectRoute::aIntoB);
    other.kind = EffectRoute::audioInput;
    add(other, EffectRoute::aIntoB);
    add(other, EffectRoute::bIntoA);
    add(other, EffectRoute::aIntoB, false);
    other.kind = EffectRoute::networkInput;
    add(other, EffectRoute::parallel);
    other.kind = EffectRoute::multi;
    add(other, EffectRoute::parallel);

    page.setWindowTitle("Effect routes");
    // Twelve routes in two columns of 506 make six rows of 98, so the page is 1012 by 588. The
    // added 1 rounds up when their number is odd.
    page.resize(1012, 98 * int((routes.size() + 1) / 2));
    for (std::size_t i = 0; i < routes.size(); ++i) {
        auto* diagram = new EffectConnection(&page);
        // Route 5 goes to the second column and the third row, at 506, 196.
        diagram->move(int(i % 2) * 506, int(i / 2) * 98);
        // The routes are gone when this function returns, so each diagram copies its route into
        // its own during the call.
        diagram->changeRoute([&](EffectRoute& route) { route = routes[i]; });
    }
}

// The panels of the modelled effects without an instrument, one for each preset. A slow wave on the
// controller that an effect follows moves its lamps and needles.
class EffectPanels : public QWidget {
public:
    EffectPanels() {
        constexpr int columns = 4, gap = 12;
        setWindowTitle("Effect panels");
        setPalette(ground);
        for (const EffectPanel* panel : Panels::all)
            for (int preset = 0; preset < static_cast<int>(panel->effect.presets.size()); ++preset) {
                auto* editor = new OstraEditor(*panel, panel->blocks.front());
                // From here on the window owns the editor and deletes it. m_panels only borrows
                // it.
                editor->setParent(this);
                editor->effect().setPreset(preset);
                const int place = static_cast<int>(m_panels.size());
                // Four in a row: place 5 is the second of the second row. The place is reckoned
                // from the editor's own size, so the grid is even only while the editors are
                // equally large.
                editor->move(gap + place % columns * (editor->width() + gap),
                             gap + place / columns * (editor->height() + gap));
                m_panels.push_back(editor);
            }
        // The children start one gap from the corner, so two gaps more than their rectangle leave
        // the same margin on the right and at the bottom.
        resize(childrenRect().size() + QSize(2 * gap, 2 * gap));
        m_wave.callOnTimeout(this, &EffectPanels::play);
        m_wave.start(30);
        // One step at once: when pictures are saved, there is no event loop and the timer never
        // fires.
        play();
    }

private:
    void play() {
        constexpr int samples = 64;
        const std::array<float, samples> silence{};
        std::array<float, samples> left, right;
        // A full wave takes about 209 steps, a little over 6 seconds at 30 milliseconds each.
        m_phase += 0.03;
        for (std::size_t i = 0; i < m_panels.size(); ++i) {
            YEffect& effect = m_panels[i]->effect();
            // Swings between 1 and 127, the values of a controller. Each panel is one radian ahead
            // of the one before it, so they do not move in step.
            const double level = 64 + 63 * std::sin(m_phase + static_cast<double>(i));
            for (int parameter = 0; parameter < effect.parameters().parameterCount(); ++parameter)
                if (effect.parameters().parameter(parameter).name.starts_with("Midi"))
                    effect.midi().midiToBuffer(0xB0, static_cast<std::uint8_t>(effect.plainValue(parameter)),
                                               static_cast<std::uint8_t>(level), 0);
            // The input is silence and the output is dropped. The effect has to run all the same,
            // between the message and showLevels, for the panel to show what the message did.
            effect.process(std::array{silence.data(), silence.data()}, std::array{left.data(), right.data()},
                           samples);
            m_panels[i]->showLevels();
        }
    }

    std::vector<OstraEditor*> m_panels;
    QTimer m_wave;
    double m_phase = 0;
};

void save(const QPixmap& picture, const QDir& folder, const QString& name) {
    // Qt reads a picture whose name ends in "@2x" as one of double density, and so the name tells
    // the two kinds of screen apart.
    picture.save(folder.filePath(name + (picture.devicePixelRatio() > 1 ? "@2x.png" : ".png")));
}

} // namespace

int main(int argc, char** argv) {
    // Comes before anything else, because Qt allows no widget before its application exists. The
    // fonts follow, as the pages measure their captions while they are filled.
    const EditorProgram program(argc, argv);
    Art::registerFonts();
    PlainMemory memory;
    memory.guideMode = true;
    // For the four wave buttons, which find their parameter by this name. It starts at 2, so the
    // third of them is on.
    memory.add("wave", 99, 0, number(2, 0, 3));

    Page controls(memory, "Controls");
    for (const auto show : {showDials, showTexts, showLists, showButtons, showEqualisers}) {
        show(controls);
        // Begins a new row for the next group, whatever room is left beside the last one.
        controls.startRow();
    }

    Page graphs(memory, "Graphs"), filters(memory, "Filters and steps"), sliders(memory, "Sliders and keys");
    for (const auto show : {showLfos, showEnvelopes}) {
        show(graphs);
        graphs.startRow();
    }
    for (const auto show : {showFilters, showSteps}) {
        show(filters);
        filters.startRow();
    }
    for (const auto show : {showSliders, showLineGraphs, showKeyboards}) {
        show(sliders);
        sliders.startRow();
    }
    std::vector<QWidget*> pages{&controls, &graphs, &filters, &sliders};
    // Done when the pages are full, because a control added later would not be connected to the
    // memory.
    for (QWidget* page : pages) memory.MAPI_assignServer(page, 0);
    QWidget routes;
    showRoutes(routes);
    EffectPanels panels;
    // Added behind the loop above, because neither has controls on this parameter memory.
    pages.insert(pages.end(), {&routes, &panels});

    // The order matters at the end as well: objects go in the reverse order, so the forms are gone
    // before the host, the console and the cable that they were shown on.
    InstrumentCable cable;
    const Console console;
    const TestHost host(*console, *cable.driver());
    console->set(kEditorState::kOnline, OnlineState::Synchronised);
    // A deque leaves its elements where they are when it grows at the end. The list of pages
    // points to them, and a widget can be neither copied nor moved.
    std::deque<FormScreen> forms;
    for (const Forms::Form* form : Forms::all) {
        if (form->surface == Forms::ofAnEffect) continue; // these are shown above
        // One screen for each background. A form without any gets none of its own here. It can
        // still appear as a strip of another.
        for (int background = 0; background < static_cast<int>(form->backgrounds.size()); ++background) {
            pages.push_back(&forms.emplace_back(*form, background));
            console->assignProxyPart(pages.back(), 0);
        }
    }

    for (QWidget* page : pages) {
        NS_Utilities::adjustFont(page);
        page->show();
    }
    if (argc < 2) {
        // Lives until the event loop ends, so that lines on the standard input reach the
        // instrument for as long as the windows are open.
        const PanelInput panel(cable.instrument());
        return QApplication::exec();
    }
    const QDir folder(argv[1]);
    // The title of a page is its file name, so pages with the same title would overwrite each
    // other.
    for (QWidget* page : pages) save(page->grab(), folder, page->windowTitle());
    for (CVPopup* list : controls.findChildren<CVPopup*>()) {
        // The open list is a window of its own, which the picture of the page does not contain. It
        // must be closed before the next one opens, since the active popup is the one that is
        // saved.
        list->openConfirm(false, true);
        save(QApplication::activePopupWidget()->grab(), folder, "List " + list->objectName());
        list->popupClose();
    }
}
