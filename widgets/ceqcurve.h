#pragma once

#include "widgets/eqresponse.h"
#include "widgets/pluralcontrol.h"

// The curve of an equaliser, with a handle for each band. A drag sets the band's frequency and gain, with
// Shift only one of them, and with Alt its Q.
class SONORAK_WIDGETS_EXPORT CEqCurve : public PluralControl {
    Q_OBJECT

public:
    LOOK(QPixmap, pixmap, setPixmap, {}) // the background
    LOOK(QRect, graphArea, setGraphArea, {})
    LOOK(int, bandCount, setBandCount, 0)
    LOOK(double, ratioValue, setRatioValue, 1.0) // axis positions for each step of a frequency parameter
    // What the graph shows and what the mouse may reach, in steps of a gain parameter from its default on.
    LOOK(int, gainMin, setGainMin, 0)
    LOOK(int, gainMax, setGainMax, 0)
    LOOK(int, realgainMin, setRealgainMin, 0)
    LOOK(int, realgainMax, setRealgainMax, 0)
    // Two pictures for each band: as it is, and lit.
    LOOK(QPixmap, handleImage, setHandleImage, {})
    LOOK(int, nHandleImages, setnHandleImages, 1)
    LOOK(QPixmap, crossLrCursorPixmap, setCrossLrCursorPixmap, {})
    LOOK(int, crossLrCursorPixmapCount, setCrossLrCursorPixmapCount, 0)
    LOOK(QPixmap, crossUpDownCursorPixmap, setCrossUpDownCursorPixmap, {})
    LOOK(int, crossUpDownCursorPixmapCount, setCrossUpDownCursorPixmapCount, 0)
    LOOK(QPixmap, upDownCursorPixmap, setUpDownCursorPixmap, {})
    LOOK(int, upDownCursorPixmapCount, setUpDownCursorPixmapCount, 0)
    LOOK(QPixmap, crossCursorPixmap, setCrossCursorPixmap, {})
    LOOK(int, crossCursorPixmapCount, setCrossCursorPixmapCount, 0)

    explicit CEqCurve(QWidget* parent, const char* name = nullptr);

    // The band whose handle the mouse is on, -1 for none.
    int getCurrentBand() const { return m_current; }
    // The band of the control that the user works with elsewhere, -1 for none.
    void setSpotlight(int band);
    QColor bandColor(int band) const { return colorOf(band).dragged; }

    // Those of the current band.
    QList<IMemAPI::TSingleBaseAddress> getAddressList() override;

    QSize sizeHint() const override { return pixmap().deviceIndependentSize().toSize(); }
    void repaintScreenPrimitive(QPainter& painter) override;

signals:
    void mouseOnHandle(int band); // with every change of the picture, unless there is a spotlight

protected:
    struct Band {
        CSimpleNotifier* frequency = nullptr;
        CSimpleNotifier* gain = nullptr;
        CSimpleNotifier* q = nullptr;
        CSimpleNotifier* shape = nullptr;
    };
    struct BandColor {
        QColor dragged;
        QColor otherwise;
    };
    static constexpr BandColor red{{255, 0, 0}, {120, 8, 10}};
    static constexpr BandColor yellow{{255, 255, 0}, {107, 110, 10}};
    static constexpr BandColor green{{0, 255, 0}, {5, 110, 11}};
    static constexpr BandColor cyan{{0, 255, 255}, {5, 110, 113}};
    static constexpr BandColor violet{{204, 0, 255}, {107, 7, 137}};

    // The bands of a list that starts with the Q of one of them and goes on with frequency and gain of each.
    static QList<Band> bandsFromPairs(const QList<CSimpleNotifier*>& parameters, int bandWithQ);

    // Puts the parameters, in the order of their addresses, where they belong.
    virtual QList<Band> bandsFrom(const QList<CSimpleNotifier*>& parameters) const = 0;
    virtual BandColor colorOf(int band) const = 0;
    // Sets a band's type and width.
    virtual void describe(int band, SEqBand& response) const = 0;

    // Whether the mouse can set the band's Q.
    virtual bool hasQ(int band) const { return band > 0 && band < bandCount() - 1; }
    virtual bool isDrawHandle(int band) const { return true; }
    virtual bool isDrawEqLine() const { return true; }
    virtual void drawBoostLine(QPainter& painter) {} // where there is no curve
    virtual int getFreqMinParameter(int band) const;
    virtual int getFreqMaxParameter(int band) const;

    // The parameters of a band, null where it has none, and their values.
    CSimpleNotifier* getFreqIndex(int band) const { return m_bands.value(band).frequency; }
    CSimpleNotifier* getGainIndex(int band) const { return m_bands.value(band).gain; }
    CSimpleNotifier* getQIndex(int band) const { return m_bands.value(band).q; }
    CSimpleNotifier* getShaIndex(int band) const { return m_bands.value(band).shape; }
    int getFreqParameter(int band) const { return valueOf(getFreqIndex(band)); }
    int getGainParameter(int band) const { return valueOf(getGainIndex(band)); }
    int getQParameter(int band) const { return valueOf(getQIndex(band)); }
    int getShaParameter(int band) const { return valueOf(getShaIndex(band)); }
    int getGainDefaultParameter(int band) const;

    double GainMemToYPos(double stepsFromDefault) const;

    void takeParameters() override { m_bands = bandsFrom(parameters()); }
    void showValues() override { updateFace(); }
    void resetToDefault(bool alternative) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void leaveEvent(QEvent* event) override;

private:
    enum class Drag { none, undecided, frequency, gain, q, frequencyAndGain };

    static int valueOf(const CSimpleNotifier* parameter) { return parameter ? parameter->readValue() : 0; }

    double columnsPerPosition() const;
    QPointF handlePosition(int band) const;
    int bandAt(QPointF position) const;
    SEqBand responseOf(int band) const;
    void drawEQLine(QPainter& painter, const SEqBandSet& bands, const QColor& color) const;
    void readyDrawEQLine(QPainter& painter, int band, const QColor& color) const;
    void drawCurves(QPainter& painter);
    void drawHandles(QPainter& painter);

    void hover(QPointF position);
    void setCurrent(int band);
    Drag decide(QPointF way, Qt::KeyboardModifiers modifiers) const;
    void dragTo(QPointF position);
    QCursor mouseCursorKind() const;

    QList<Band> m_bands;
    int m_current = -1;
    int m_spotlight = -1;
    Drag m_drag = Drag::none;
    QPointF m_press;
    int m_pressedFrequency = 0, m_pressedGain = 0, m_pressedQ = 0;
};
