#pragma once

#include "widgets/cradiobutton.h"

#include <QTimer>

// Chooses a row of a mixer. It shows the row's name, a mark while what the row stands for is edited, and a
// light while notes of it sound.
class CMixerPartSelect final : public CRadioButton {
    Q_OBJECT

public:
    CMixerPartSelect(QWidget* mixer, const QString& name, QPoint place);

    void setEditFlag(bool edited);
    // The light goes out a moment after the last note.
    void setNoteOn(bool on);
    void clearNotes();
    // During a comparison it looks like a button: it is what one can still press.
    void compareMode(bool on);

    void repaintScreenPrimitive(QPainter& painter) override;

private:
    const QString m_name;
    bool m_edited = false;
    bool m_compares = false;
    bool m_lit = false;
    int m_notes = 0;
    QTimer m_afterglow;
};
