#pragma once

#include "widgets/pianokeys.h"
#include "widgets/pluralcontrol.h"

#include <QTimer>

#include <array>
#include <atomic>

// A piano keyboard. It is played with the mouse and shows what the instrument plays; the keys themselves are
// part of the background.
//
// For a drum voice each key is a drum that can be on or off. A click selects it, and a drag with Shift
// switches all drums on its way.
class SONORAK_WIDGETS_EXPORT CKeyboard : public PluralControl {
    Q_OBJECT

public:
    LOOK(int, noteNumMin, setNoteNumMin, 0)
    LOOK(int, noteNumMax, setNoteNumMax, 127)
    LOOK(int, octaveWidth, setOctaveWidth, 0)
    LOOK(QSize, whiteKeySize, setWhiteKeySize, {})
    LOOK(QSize, blackKeySize, setBlackKeySize, {})
    LOOK(int, velocityMin, setVelocityMin, 0)
    LOOK(int, velocityMax, setVelocityMax, 127)
    LOOK(int, drumKeyMin, setDrumKeyMin, 24)
    LOOK(int, drumKeyMax, setDrumKeyMax, 96)
    LOOK(QColor, pushKeyColor, setPushKeyColor, Qt::black)
    LOOK(QColor, elementOnKeyColor, setElementOnKeyColor, Qt::black)
    LOOK(int, elementOnKeyColorAlpha, setElementOnKeyColorAlpha, 255)
    LOOK(QColor, elementSelectKeyColor, setElementSelectKeyColor, Qt::black)
    LOOK(QColor, elementSelectPlusOnColor, setElementSelectPlusOnColor, Qt::black) // when it is also on
    LOOK(QColor, disableKeyColor, setDisableKeyColor, Qt::black)                   // that are no drums
    LOOK(int, disableKeyColorAlpha, setDisableKeyColorAlpha, 255)
    Q_PROPERTY(QString elementNamedAddress READ elementNamedAddress WRITE setElementNamedAddress)

    explicit CKeyboard(QWidget* parent, const char* name = nullptr);

    bool isDrumMode() const { return m_drumMode; }
    void setDrumMode(bool drums);
    // While voices are compared, drums can't be switched.
    bool isCompareMode() const { return m_compareMode; }
    void setCompareMode(bool compares) { m_compareMode = compares; }

    // Whether a drum is on. Without a parameter the keyboard keeps that itself.
    void setNamedAddress(const QString& address) override;
    // Lets each key follow its own drum of a part.
    void setPart(int part);
    // Which drum is selected.
    QString elementNamedAddress() const {
        return m_selection.isEmpty() ? QString() : m_selection.first()->namedAddress();
    }
    void setElementNamedAddress(const QString& address);

    // Drums are numbered from 0 on; most calls take notes.
    bool checkElementRange(int note) const { return note >= drumKeyMin() && note <= drumKeyMax(); }
    int convertNoteToElement(int note) const { return keys().has(note) ? note - drumKeyMin() : -1; }
    int getElementOnOffStateValue(int note) const; // -1 for no drum
    void setElementOnOffStateValue(int note, int value);
    const QList<bool>& getElementOnOffArray() const { return m_drumsOn; } // what it keeps itself
    void setElementOnOff(int drum, bool on) { setElementOnOffStateValue(drumKeyMin() + drum, on); }

    int getSelectElementValue() const; // as a note, -1 for none
    void setMouseElement(int note);

    int getKeyFromPosCalcWidthArea(QPoint position) const { return keys().noteOver(position); }

    void repaintScreenPrimitive(QPainter& painter) override;

public slots:
    // From the thread that gets them. Many notes at once are shown together.
    void receiveNoteOn(int channel, int note, int velocity);
    void receiveNoteOff(int channel, int note, int velocity);
    void allNoteOff();

    void allOnOff(bool on);

signals:
    void keyOn(int note, int velocity);
    void keyOff(int note, int velocity);
    void elementOnOffChanged();
    void emitRecieveNoteOn();
    void emitRecieveNoteOff();

protected:
    PianoKeys keys() const {
        const int highest = std::min<int>(noteNumMax(), m_held.size() - 1);
        return {std::max(noteNumMin(), 0), highest, octaveWidth(), whiteKeySize(), blackKeySize()};
    }

    // Lets the mouse play a note in place of the one that it plays, -1 for none.
    void setMouseNote(int note, QPoint at);
    // A drag gives all drums on its way the state that the first one didn't have.
    void beginSwitching(QPoint at);
    void switchTo(QPoint at);

    void drawKey(QPainter& painter, int note, const QColor& color) const;
    void drawDrumsThatAreOn(QPainter& painter) const;
    void drawHeldNotes(QPainter& painter) const;

    void showValues() override;
    void copyTo(QDataStream& stream) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void enterEvent(QEnterEvent* event) override;
    void hideEvent(QHideEvent*) override { setMouseNote(-1, {}); }
    bool event(QEvent* event) override;

private:
    // When a repaint was asked for that has not come yet; 0 for none.
    using Asked = std::atomic<std::int64_t>;

    static bool ask(Asked& asked);
    void showReceived(Asked& asked);
    bool switchesDrums(const QMouseEvent& event) const;

    bool m_drumMode = false;
    bool m_compareMode = false;
    QList<bool> m_drumsOn = QList<bool>(73); // of a keyboard without parameters
    QList<CSimpleNotifier*> m_selection;     // none or one

    int m_mouseNote = -1;
    bool m_switching = false;
    bool m_switchesOn = false;
    QPoint m_switchedTo;

    std::array<std::atomic<bool>, 128> m_held{};
    std::atomic<int> m_lastReceived = -1;
    Asked m_askedForOn = 0, m_askedForOff = 0;
    QTimer m_selectReceived;
};

// A keyboard to choose drums with: the mouse plays and switches them at once.
class SONORAK_WIDGETS_EXPORT CDrumKeyboard : public CKeyboard {
    Q_OBJECT

public:
    using CKeyboard::CKeyboard;

    void repaintScreenPrimitive(QPainter& painter) override;

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
};
