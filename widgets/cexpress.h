#pragma once

#include "widgets/buffered.h"

#include <optional>

// A label without a widget: a text or a picture that it paints on top of its parent, below the parent's
// widgets. Labels lie in the order of the parent's children.
class SONORAK_WIDGETS_EXPORT CExpress : public QObject {
    Q_OBJECT

public:
    LOOK(QColor, backgroundColor, setBackgroundColor, {})
    LOOK(QColor, foregroundColor, setForegroundColor, {}) // without it there is no text
    LOOK(QPixmap, backgroundPixmap, setBackgroundPixmap, {})
    LOOK(QString, text, setText, {})
    LOOK(Qt::Alignment, alignment, setAlignment, Qt::AlignCenter)
    LOOK(bool, trim, setTrim, false)
    LOOK(QString, trimLabel, setTrimLabel, {})
    Q_PROPERTY(QFont font READ font WRITE setFont)
    Q_PROPERTY(bool hidden READ isHidden WRITE setHidden)

    explicit CExpress(QWidget* parent);
    ~CExpress() override;

    QWidget* parentWidget() const { return static_cast<QWidget*>(parent()); }
    void setParent(QWidget* parent);
    void updateFace() { update(); }

    const QRect& geometry() const { return m_geometry; }
    QRect rect() const { return {{}, size()}; }
    QSize size() const { return m_geometry.size(); }
    QPoint pos() const { return m_geometry.topLeft(); }
    int x() const { return m_geometry.x(); }
    int y() const { return m_geometry.y(); }
    int width() const { return m_geometry.width(); }
    int height() const { return m_geometry.height(); }
    void setGeometry(const QRect& place);
    void setGeometry(int x, int y, int width, int height) { setGeometry({x, y, width, height}); }
    void move(const QPoint& corner) { setGeometry({corner, size()}); }
    void move(int x, int y) { move({x, y}); }
    void resize(const QSize& size) { setGeometry({pos(), size}); }
    void resize(int width, int height) { resize({width, height}); }

    // The parent's font, unless the label has been given its own.
    QFont font() const;
    void setFont(const QFont& font);

    bool isHidden() const { return !m_visible; }
    bool isVisible() const { return m_visible && parent() && parentWidget()->isVisible(); }
    virtual void setVisible(bool visible);
    void setHidden(bool hidden) { setVisible(!hidden); }

    virtual QSize sizeHint() const { return {200, 50}; }
    virtual QSize minimumSizeHint() const { return {0, 0}; }

    bool eventFilter(QObject* watched, QEvent* event) override;

public slots:
    void show() { setVisible(true); }
    void hide() { setVisible(false); }
    void update();
    void repaint() { update(); }
    void raise();
    void lower();

protected:
    // Draws the label with its corner at the painter's origin.
    virtual void draw(QPainter* painter);

private:
    QList<CExpress*> siblings() const;

    QRect m_geometry;
    std::optional<QFont> m_font;
    bool m_visible = true;
    bool m_painting = false;
};
