/*
 * Adds switching on press and a lasting pressed look to a button class. The derived class chooses
 * the moment through switchesWhenPressed and can ask looksPressed for the picture to show. The
 * face is updated on press, on release and when the afterglow ends; paintEvent leaves out the
 * drawing of the base class.
 */
#pragma once

#include "widgets/bound.h"

#include <QBasicTimer>
#include <QMouseEvent>
#include <QTimerEvent>

// A button that is drawn from pictures. It may switch when it is pressed already; one that waits for the
// release looks pressed for a moment longer.
template <class Button>
class SONORAK_WIDGETS_EXPORT PictureButton : public Bound<Button> {
public:
    explicit PictureButton(QWidget* parent, const char* name) : Bound<Button>(parent, name) {
        this->setCheckable(true);
        this->setNumDefaultKind(0);
        for (const auto signal : {&Button::pressed, &Button::released})
            QObject::connect(this, signal, this, [this] { this->updateFace(); });
    }

protected:
    virtual bool switchesWhenPressed() const = 0;

    bool looksPressed() const { return this->isDown() || m_afterglow.isActive(); }
    void setAfterglow(int milliseconds) { m_milliseconds = milliseconds; }
    int afterglow() const { return m_milliseconds; }

    void paintEvent(QPaintEvent*) override {}

    void mousePressEvent(QMouseEvent* event) override {
        Bound<Button>::mousePressEvent(event);
        // Ends the press at once, so that the button is no longer down when the hand lets go and
        // that release starts no afterglow.
        if (this->isDown() && switchesWhenPressed()) Bound<Button>::mouseReleaseEvent(event);
    }
    void mouseReleaseEvent(QMouseEvent* event) override {
        // Comes before the base class handles the release: that clears isDown, and the face
        // updated on released has to find the timer running.
        if (this->isDown()) m_afterglow.start(m_milliseconds, this);
        Bound<Button>::mouseReleaseEvent(event);
        // QAbstractButton ignores a release while it is not down, which would pass the event on to
        // the parent.
        event->accept();
    }
    void timerEvent(QTimerEvent* event) override {
        if (event->timerId() != m_afterglow.timerId()) return Bound<Button>::timerEvent(event);
        // A QBasicTimer repeats until it is stopped, and looksPressed stays true while it runs.
        m_afterglow.stop();
        this->updateFace();
    }

private:
    QBasicTimer m_afterglow;
    int m_milliseconds = 100;
};
