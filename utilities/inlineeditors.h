#pragma once

#include "utilities/export.h"

#include <QColor>
#include <QLineEdit>
#include <QRegularExpression>

namespace NS_Utilities {

// Edits what a widget shows in place: a line edit covers the widget, Return or leaving it proposes what was
// typed, Escape gives up, and so does leaving the text as it was. The editor belongs to the widget; two
// editors of one widget share the line edit that the first of them made.
class SONORAK_UTILITIES_EXPORT InlineEditor : public QObject {
    Q_OBJECT

public:
    InlineEditor(QWidget* widget, const char* name);

    // For a line edit that isn't made yet. Without a text colour it has the widget's own.
    void setBackgroundColor(const QColor& color) { m_background = color; }
    void setForegroundColor(const QColor& color) { m_foreground = color; }

    bool eventFilter(QObject* watched, QEvent* event) override;

public slots:
    void abortInput();
    void acceptInput();

signals:
    void aborted();

protected:
    QLineEdit* editBox();
    void open(const QString& text);

private:
    virtual void setUp(QLineEdit* box) = 0;
    virtual void propose(const QString& text) = 0;
    bool close(QLineEdit* box);

    QColor m_background = Qt::transparent;
    QColor m_foreground = Qt::transparent;
};

class SONORAK_UTILITIES_EXPORT CNumEdit : public InlineEditor {
    Q_OBJECT

public:
    using InlineEditor::InlineEditor;

    // Starts with the number at the beginning of a text, printed as the format says: "-12.5dB", "%.1f".
    void doEdit(const QString& text, const char* format);

signals:
    void numberProposed(double number);

private:
    void setUp(QLineEdit* box) override;
    void propose(const QString& text) override;
};

class SONORAK_UTILITIES_EXPORT CStrEdit : public InlineEditor {
    Q_OBJECT

public:
    using InlineEditor::InlineEditor;

    // For a line edit that isn't made yet.
    void setMaxLength(int characters) { m_maxLength = characters; }

    // The pattern that the whole text must match counts when the line edit is made. An empty one takes all.
    void doEdit(const QString& text, const QRegularExpression& pattern);

signals:
    void stringProposed(QString text);

private:
    void setUp(QLineEdit* box) override;
    void propose(const QString& text) override;

    QRegularExpression m_pattern;
    int m_maxLength = 5;
};

} // namespace NS_Utilities
