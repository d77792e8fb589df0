/*
 * Joins a line edit with a memory proxy. What the memory reports enters through process(), and
 * what the user does enters through the key and focus handlers. The colour properties keep no
 * fields of their own but read and change the widget's palette, while the mode and the editing
 * state are plain members.
 */
#pragma once

#include "host/memapi/tmemproxy.h"
#include "utilities/ccustomlineedit.h"
#include "widgets/bound.h"

// A declaration is enough here, since the header only names a pointer to it.
class ModelServiceIMemAPI;

// Edits a name in the parameter memory. Return, or going elsewhere, stores it; Escape brings back the stored
// one, and so does a change of that one.
class SONORAK_WIDGETS_EXPORT CNameEditor : public NS_Utilities::CCustomLineEdit, public TMemProxy {
    Q_OBJECT
    BOUND_CONTROL
    Q_PROPERTY(TrancateMode trancateMode READ trancateMode WRITE setTrancateMode)
    Q_PROPERTY(QColor baseColor READ baseColor WRITE setBaseColor)
    Q_PROPERTY(QColor textColor READ textColor WRITE setTextColor)
    Q_PROPERTY(QColor highlightColor READ highlightColor WRITE setHighlightColor)
    Q_PROPERTY(QColor highlightedTextColor READ highlightedTextColor WRITE setHighlightedTextColor)

public:
    // Which spaces of the stored name are not shown.
    enum TrancateMode { TrancateNone, TrancateLeftSpaces, TrancateRightSpaces, TrancateBothSpaces };
    // Makes the enumerators known to the meta-object system, so that a form or a style sheet can
    // give the property by name.
    Q_ENUM(TrancateMode)

    explicit CNameEditor(QWidget* parent, const char* name = nullptr);

    // The setter only stores the mode; it does not redo the text on display.
    TrancateMode trancateMode() const { return m_trancateMode; }
    void setTrancateMode(TrancateMode mode) { m_trancateMode = mode; }

    // Reads the colour for the palette's current group, so a palette changed elsewhere shows up
    // here too.
    QColor baseColor() const { return palette().color(QPalette::Base); }
    void setBaseColor(const QColor& color) { setColor(QPalette::Base, color); }
    QColor textColor() const { return palette().color(QPalette::Text); }
    void setTextColor(const QColor& color) { setColor(QPalette::Text, color); }
    QColor highlightColor() const { return palette().color(QPalette::Highlight); }
    void setHighlightColor(const QColor& color) { setColor(QPalette::Highlight, color); }
    QColor highlightedTextColor() const { return palette().color(QPalette::HighlightedText); }
    void setHighlightedTextColor(const QColor& color) { setColor(QPalette::HighlightedText, color); }

    bool isEditing() const { return m_editing; }

    void process(const std::uint8_t* data, int operation, std::uint32_t extra) override;
    void copyParameters(QDataStream& stream, int reserved = 0) override;

public slots:
    // Stores a name and shows it.
    void setText(const QString& name);
    void finishEditing();
    void forceAbort();

signals:
    void acceptEdit();

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void keyReleaseEvent(QKeyEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;
    void enterEvent(QEnterEvent* event) override;
    void leaveEvent(QEvent* event) override;

private:
    // The four colour setters end here, each with its own palette role.
    void setColor(QPalette::ColorRole role, const QColor& color);
    ModelServiceIMemAPI* memory() const; // null without a name to edit there
    QString storedName() const;
    void showName(const QString& name);
    void leave();

    // Until a mode is set, spaces are shown as stored.
    TrancateMode m_trancateMode = TrancateNone;
    bool m_editing = false;
};
