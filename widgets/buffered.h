#pragma once

#include "utilities/pictures.h"
#include "widgets/export.h"

#include <QEvent>
#include <QPainter>
#include <QPixmap>

#include <utility>

// What a control is drawn by: it changes together with the control's face.
template <class Value>
class Look {
public:
    Look(Value initial) : m_value(std::move(initial)) {}

    const Value& get() const { return m_value; }
    template <class Control>
    void set(Control& control, const Value& value) {
        m_value = value;
        control.updateFace();
    }

private:
    Value m_value;
};

// A property with such a value, and the functions that read and write it. Stands among the public ones.
#define LOOK(type, name, setName, initial)                                                                   \
    Q_PROPERTY(type name READ name WRITE setName)                                                            \
    const type& name() const {                                                                               \
        return look_##name.get();                                                                            \
    }                                                                                                        \
    void setName(const type& value) {                                                                        \
        look_##name.set(*this, value);                                                                       \
    }                                                                                                        \
    Look<type> look_##name{initial};

// How a disabled widget looks.
SONORAK_WIDGETS_EXPORT QPixmap greyed(const QPixmap& face);

// Shows that a widget has the keys, around what the arrow keys change.
SONORAK_WIDGETS_EXPORT void outlineKeyed(QWidget& widget, const QRect& place);

// A widget that draws its face into a picture when something about it has changed. Paint events only bring
// that picture to the screen; what the widget's own paintEvent draws lies on top of it.
template <class Base>
class SONORAK_WIDGETS_EXPORT Buffered : public Base {
public:
    explicit Buffered(QWidget* parent = nullptr, const char* name = nullptr) : Base(parent) {
        this->setObjectName(name);
    }

    // Called before the widget is shown first, when its form has set it up. The style never sees the widget.
    virtual void polish() {}

    virtual QPixmap* doubleBufferPixmap() { return &m_face; }
    virtual bool doubleBufferUpdate() { return m_changed; }
    virtual void setDoubleBufferUpdate(bool changed) { m_changed = changed; }

    // Draws all of the face, on a transparent ground.
    virtual void repaintScreenPrimitive(QPainter& painter) = 0;

    // What the arrow keys change while the widget has them.
    virtual QRect keyedPlace() const { return {}; }

    // Has the face drawn anew with the next paint event.
    void updateErasePixmap() { setDoubleBufferUpdate(true); }
    void updateFace() {
        updateErasePixmap();
        this->update();
    }

    // Draws the face if it has changed, for a hidden widget only when forced to.
    void flushErasePixmap(bool force) {
        if (!force && this->isHidden()) return;
        QPixmap* shown = doubleBufferPixmap();
        const qreal ratio = this->devicePixelRatioF();
        const QSize size = (QSizeF(this->size()) * ratio).toSize();
        if (!doubleBufferUpdate() && shown->size() == size && shown->devicePixelRatio() == ratio) return;

        setDoubleBufferUpdate(false);
        QPixmap face(size);
        if (!face.isNull()) {
            face.setDevicePixelRatio(ratio);
            face.fill(Qt::transparent);
            QPainter painter(&face);
            NS_Utilities::initFrom(painter, *this);
            // Pictures are made for whole pixels a point; some screens have one and a half.
            painter.setRenderHint(QPainter::SmoothPixmapTransform);
            repaintScreenPrimitive(painter);
        }
        *shown = isGrey() ? greyed(face) : face;
    }

protected:
    // Whether the face loses its colours. Widgets with a picture for being disabled show that instead.
    virtual bool isGrey() const { return !this->isEnabled(); }

    bool event(QEvent* event) override {
        switch (event->type()) {
        case QEvent::Polish:
            updateErasePixmap();
            polish();
            return true;
        case QEvent::Show:
            flushErasePixmap(true);
            break;
        case QEvent::Paint: {
            flushErasePixmap(true);
            QPainter(this).drawPixmap(0, 0, *doubleBufferPixmap());
            const bool isDone = Base::event(event);
            if (this->hasFocus()) outlineKeyed(*this, keyedPlace());
            return isDone;
        }
        case QEvent::EnabledChange:
        case QEvent::FontChange:
        case QEvent::PaletteChange:
            updateErasePixmap();
            break;
        default:
            break;
        }
        return Base::event(event);
    }

private:
    QPixmap m_face;
    bool m_changed = false;
};
