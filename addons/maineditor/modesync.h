/*
 * A frame that shows the online state, starts or leaves synchronisation on a click, and is veiled
 * during a comparison.
 */
#pragma once

#include "console/bulktypes.h"
#include "widgets/cbgframe.h"
#include "widgets/forms/ui_modesync.h"

class CSimpleNotifier;
class MainEditorIEditorExtensions;
class QLabel;
class ZentraIMemAPI;

// Switches between voice and multi, and goes online and offline.
class ModeSync final : public CBgFrame {
    Q_OBJECT

public:
    explicit ModeSync(MainEditorIEditorExtensions& mainWindow);

    void setMemAPI(ZentraIMemAPI* memAPI);

private slots:
    void onlineClicked();
    void onlineChanged(int value);
    void syncCompleted();

private:
    void showState();
    void compareMode(bool on);

    MainEditorIEditorExtensions& m_window;
    ZentraIMemAPI* m_memAPI = nullptr;
    Ui::ModeSync m_ui;
    // Null until setMemAPI; showState takes that as Offline.
    CSimpleNotifier* m_online = nullptr;
    QLabel* m_veil;
    // While true, it outranks the value of m_online in the picture.
    bool m_syncing = false;
};
