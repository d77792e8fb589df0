#pragma once

#include "widgets/cbgframe.h"

#include <QScopedValueRollback>

#include <array>

class CExpress;
class CSimpleNotifier;
class ScreenHost;
class QLabel;
class ZentraIMemAPI;

enum class EditFlag { voice, multi, global, favorite };

// A screen in the editor area. The trees make it, bind it and hand it to the window.
class CEditor : public CBgFrame {
    Q_OBJECT

public:
    explicit CEditor(ScreenHost* host);

    // Binds all controls. Comes once, before the screen is shown.
    virtual void setMemAPI(ZentraIMemAPI* memAPI);

    // Reads again what the controls don't follow by themselves.
    virtual void refresh() {}

    // While programs are compared, a veil in the colour of the comparison lies over the screen, and nothing
    // on it can be changed.
    virtual void compareMode(bool on);

    // The clipboard of the screen itself, while its own controls are what Copy and Paste mean.
    virtual bool canCopy() { return false; }
    virtual bool canPaste() { return false; }
    virtual void copy() {}
    virtual void paste() {}

    // For effect screens: the page that lies open.
    virtual void effectSelect(int page) {}
    virtual int effectPage() const { return 0; }

    // For screens from which a library is opened: marks where its choice goes. The element is -1 where there
    // is only one place.
    virtual void setLibraryMark(bool open, int element) {}

    // The letter that shows what is edited; hidden until somebody shows it.
    CExpress& editFlagLed(EditFlag flag);

    // A screen that isn't kept is deleted when another one takes its place.
    bool isKept() const { return m_kept; }

public slots:
    virtual void suspendUpdate() { setUpdatesEnabled(false); }
    virtual void restartUpdate() { setUpdatesEnabled(true); }
    // Shows the controls that count now. Follows each binding and change of the mode or the voice's kind.
    virtual void widgetShowHide() {}
    virtual void updateMode();

protected:
    void showEvent(QShowEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

    // Copy and Paste mean this screen from now on; only the screen that is shown can say so.
    void takeCopyFocus();

    virtual void renewCompareVeil();

    ScreenHost* const host;
    ZentraIMemAPI* memAPI = nullptr;
    CSimpleNotifier* modeNotifier = nullptr;
    bool voiceMode = false;
    bool m_kept = true;

private:
    friend class CEditorUpdateGuard;

    QLabel* m_veil;
    std::array<CExpress*, 4> m_leds{};
    int m_suspensions = 0;
};

// Holds back the repaints of a screen while many of its controls change.
class CEditorUpdateGuard {
public:
    explicit CEditorUpdateGuard(CEditor& editor);
    ~CEditorUpdateGuard();
    CEditorUpdateGuard(const CEditorUpdateGuard&) = delete;
    CEditorUpdateGuard& operator=(const CEditorUpdateGuard&) = delete;

private:
    CEditor& m_editor;
};

// A screen of one part.
class CPartEditor : public CEditor {
    Q_OBJECT

public:
    using CEditor::CEditor;

    // The controls are bound by setPart().
    void setMemAPI(ZentraIMemAPI* memAPI) override;

    virtual void setPart(int part);
    // For screens that bind their controls one by one.
    virtual void setPartNumber(int part);

    // What a copy of the screen leaves out, and what a paste in the other mode does.
    virtual QStringList copyExcludeList() { return {}; }
    virtual QStringList pasteExcludeList() { return {}; }

    void setDrumVoice(bool drum);

public slots:
    virtual void updateVoiceType() { widgetShowHide(); }

protected:
    // Binds the screen in one go: meanwhile its controls tell of changes that nobody has to follow one by
    // one.
    template <class Bind>
    void bindAll(Bind bind) {
        const CEditorUpdateGuard atOnce(*this);
        {
            const QScopedValueRollback binding(m_binding, true);
            bind();
        }
        renewCompareVeil();
        widgetShowHide();
    }
    bool isBinding() const { return m_binding; }

    int part = 0;
    bool drumVoice = false;

private:
    bool m_binding = false;
};

// A screen of one element of a part's voice, or of one key of a drum voice.
class CElementEditor : public CPartEditor {
    Q_OBJECT

public:
    using CPartEditor::CPartEditor;

    void setPart(int part) override { setPartElement(part, element); }
    virtual void setPartElement(int part, int element);

protected:
    int element = 0;
};
