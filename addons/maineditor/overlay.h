#pragma once

#include "addons/heldactions.h"
#include "addons/maineditor/services.h"

#include <QColor>
#include <QObject>
#include <QPointer>

class QLabel;
class QWidget;

// What several overlays take from the user together: keys and shortcuts come back with the last one.
class OverlayGroup {
public:
    void begin(QWidget& workspace);
    void end(QWidget* workspace);

private:
    KeyStop m_keyStop;
    int m_count = 0;
    QPointer<QWidget> m_focus;
    HeldActions m_actions;
};

// A coloured veil over all windows of the editor, with a word in its middle, while the user can do nothing.
class Overlay {
public:
    Overlay(OverlayGroup& group, const char* picture, const QColor& colour)
        : m_group(group), m_picture(picture), m_colour(colour) {}
    ~Overlay();

    bool isShown() const { return m_shown; }
    void show(QWidget& workspace);
    void hide();

private:
    OverlayGroup& m_group;
    const char* const m_picture;
    const QColor m_colour;
    bool m_shown = false;
    QPointer<QWidget> m_workspace;
    QPointer<QLabel> m_veil;
};
