#pragma once

#include "addons/maineditor/ceditor.h"
#include "addons/maineditor/choice.h"
#include "addons/maineditor/copiedpart.h"
#include "addons/maineditor/notelamps.h"
#include "addons/maineditor/overlay.h"
#include "addons/maineditor/screenhost.h"
#include "addons/maineditor/services.h"
#include "host/memapi/ieditorextensions.h"

#include <QBasicTimer>
#include <QElapsedTimer>
#include <QFrame>
#include <QPointer>
#include <QTimer>

#include <array>
#include <memory>
#include <optional>

class AddOn;
class CEventFilter;
class CSimpleNotifier;
class IClientServices;
class KeyboardPanel;
class Library;
class Mixer;
class ModeSync;
class QAction;
class QMenu;
class QMimeData;
class TreeAndInfo;
class ZentraIMemAPI;

// What Copy and Paste mean.
enum class CopyFocus { library, mixer, tree, screen, none };

enum class Area { library, mixer, tree, editor, keyboard, elsewhere };

enum class LibraryKind { voice, arpeggio, wave, multi };

// The editor's window. At its left lies a mixer, at its right the tree with what the user edits, at its foot
// the keyboard. Expanded, the editor area leaves the mixer a narrow strip; an open library takes the right
// half. Panels, trees and screens call its slots; it passes on what concerns the others.
//
// The host makes, binds, hides and destroys it under the memory-API lock.
class MainEditorIEditorExtensions final : public QFrame, public IEditorExtensions, public ScreenHost {
    Q_OBJECT

public:
    explicit MainEditorIEditorExtensions(AddOn& owner);
    ~MainEditorIEditorExtensions() override;

    HRESULT saveState(QVariant* out) override;
    HRESULT restoreState(QVariant* state) override;
    HRESULT setMemAPI(IMemAPI* memAPI) override;
    HRESULT reserved3() override { return E_NOTIMPL; }
    HRESULT ownerAddOn(IGenericEditorPluginInterface** out) override;

    ZentraIMemAPI* memAPI() const { return m_memAPI; }
    IClientServices* services() const;

    // By which drags know this window; never 0.
    std::uint32_t dragId() const { return m_dragId; }

    const Choice& choice() const { return m_choice; }
    bool voiceMode() const { return m_choice.voiceMode(); }
    bool drumVoice() const { return m_drumVoice; }
    int currentPart() const { return m_choice.part(); }
    int editedPart() const { return m_choice.editedPart(); }
    int currentAudioInput() const { return m_choice.audioInput(); }
    Selection selection() const { return m_choice.selection(); }
    bool showsPartTab() const { return m_choice.showsPartTab(); }
    bool isExpanded() const { return m_expanded; }
    bool isOnline() const;
    bool isLibraryOpen() const { return m_libraryOpen; }

    const Comparison& comparison() const override { return m_comparison; }
    bool isComparing() const { return m_comparison.isOn(); }
    NoteLamps& noteLamps() { return m_noteLamps; }

    CEditor* shownEditor() const { return m_editor; }
    void setCopyFocus(CopyFocus focus) { m_copyFocus = focus; }
    void takeCopyFocus(const CEditor& screen) override;
    const QMimeData* clipboard() const override { return m_clipboard.get(); }
    QObject* makeCopyMenu(QObject* parent) override;
    Information& information() override { return m_information; }

    // Whether the desktop has room for another window; says so where it hasn't.
    bool hasEnoughGuiHandles();

    bool canSwitchToEditMode() const { return !m_expanded; }
    bool canSwitchToMixerMode() const;
    bool canUndo() const { return canUndoRedo(true); }
    bool canRedo() const { return canUndoRedo(false); }
    bool canInitializeMixing() const { return !m_libraryOpen && !voiceMode(); }
    bool canInitializePartVoice() const { return !m_libraryOpen && hasPartContext(); }
    bool canStoreGlobal() const { return !m_libraryOpen && !isComparing() && isOnline(); }
    bool canStoreMixing() const { return canStoreGlobal() && !voiceMode(); }
    bool canStoreVoice() const { return !m_libraryOpen && !isComparing() && hasPartContext(); }
    bool canMixingCompare() const;
    bool canVoiceCompare() const;
    bool canCopy() const { return canCopyOrPaste(m_copyFocus, false); }
    bool canPaste() const { return canCopyOrPaste(m_copyFocus, true); }
    // These also make what lies at the point the focus of Copy and Paste.
    bool canCopyAt(const QPoint& global) { return focusAt(global) && canCopy(); }
    bool canPasteAt(const QPoint& global) { return focusAt(global) && canPaste(); }
    bool canDrumInitialize(const QPoint& global);

    Area areaAt(const QPoint& global) const;

public slots:
    void refresh();
    void edit(CEditor* screen);
    void closeOtherLibrary();

    void voiceLibrary() { openLibrary(LibraryKind::voice, 0); }
    void arpeggioLibrary(int subFunction) override { openLibrary(LibraryKind::arpeggio, subFunction); }
    void waveLibrary(int element) override { openLibrary(LibraryKind::wave, element); }
    void multiLibrary() { openLibrary(LibraryKind::multi, 0); }
    void cancelLibrary();

    // The editor area expands or the library opens, at once or before the user's eyes.
    void screenShift(bool on, Area area = Area::editor);
    void screenSlide(bool on, Area area = Area::editor);
    void editMode();
    void mixerMode();

    void selectPartTab() { selectTab(true); }
    void selectADTessnetTab() { selectTab(false); }
    void selectMultiCommon();
    void selectMultiPart(int part, bool silentLibrary = false);
    void selectVoicePart();
    void selectADTessnet(int audioInput);
    void selectVoice(int part, int bank, int number);
    void partUp();
    void partDown();

    void muteAll();
    void soloChange(int part, bool on);
    void switchElement(int element);

    void doUndo();
    void doRedo();
    void doCopy();
    void doPaste();
    void doMultiInitialize();
    void doVoiceInitialize();
    void doGlobalStore();
    void doMultiStore();
    void doVoiceStore();
    void doMultiCompare() { compare(Compare::mixing); }
    void doVoiceCompare() { compare(Compare::voice); }
    void cancelCompare();
    void cancel();
    void doDrumInitializekey();
    void doDrumInitializeKeyWithWav();

    // The menus of the host, and their actions, follow what can be done now; when idle, unless `now`.
    void updateMenuEnable(bool now = false);

    // Repaints once after a change of many things.
    void modeChanging(bool begins);

    void selfCompare(bool on);
    void selfAudition(bool on);
    void selfJob(bool on);
    void waitBulk(bool on = false);

protected:
    void timerEvent(QTimerEvent* event) override;
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private slots:
    void updateMode();
    void updateOnline();
    void updateSelectPart();
    void updateVoiceType();

private:
    enum MixerPlace { partMixer, voiceMixer, audioMixer };
    struct MixerPair {
        Mixer* narrow; // beside the expanded editor area
        Mixer* wide;
    };
    // What moves, as pictures of the widgets.
    struct Slide {
        Area area = Area::elsewhere; // no slide
        bool on = false;
        QElapsedTimer time;
        QBasicTimer timer;
        bool closesLibrary = false; // asked for meanwhile
    };

    void connectConsole();
    void addShortcuts();

    MixerPair& shownPair() { return m_mixers[m_shownMixer]; }
    template <class Call>
    void forMixers(MixerPlace place, Call call) {
        call(*m_mixers[place].narrow);
        call(*m_mixers[place].wide);
    }
    template <class Call>
    void forAllMixers(Call call) {
        for (const MixerPlace place : {partMixer, voiceMixer, audioMixer}) forMixers(place, call);
    }

    void followChoice();
    void selectTab(bool ofParts);
    bool finishPart();
    void focusMixer();

    Library* openedLibrary() const;
    void openLibrary(LibraryKind kind, int item);
    void markLibrary(bool open);
    void removeLibrary();

    void arrange();
    void startSlide(bool on, Area area);
    void slideTo(int x);
    void endSlide();
    int editorX() const;
    QLabel& snapshot(std::size_t index, QWidget& widget);
    void describeSlideButton();

    bool canUndoRedo(bool undo) const;
    bool hasPartContext() const;
    bool canCopyOrPaste(CopyFocus focus, bool paste) const;
    bool focusAt(const QPoint& global);
    void compare(Compare kind);
    void followComparison(Compare kind, bool on);
    void flashPart();

    QAction* menuAction(const char* menu, const char* feature, int index) const;
    void trigger(const char* feature, int index);
    void checkCompareActions();
    void setOverlay(Overlay& overlay, bool on);
    void updateLockOverlay();

    AddOn& m_owner;
    ZentraIMemAPI* m_memAPI = nullptr;
    const std::uint32_t m_dragId;

    Choice m_choice;
    Comparison m_comparison{*this};
    NoteLamps m_noteLamps{m_choice};
    MixerPlace m_shownMixer = partMixer;
    bool m_drumVoice = false;

    CSimpleNotifier* m_mode = nullptr;
    CSimpleNotifier* m_online = nullptr;
    std::array<CSimpleNotifier*, 3> m_voiceNotifiers{}; // type and bank of the current part's voice

    bool m_instrumentCompares = false;
    bool m_instrumentAuditions = false;

    bool m_expanded = false;
    bool m_libraryOpen = false;
    Slide m_slide;
    std::array<QLabel*, 3> m_snapshots{};
    int m_updateDepth = 0;

    CopyFocus m_copyFocus = CopyFocus::none;
    std::unique_ptr<QMimeData> m_clipboard;
    std::optional<CopiedPart> m_clipboardPart; // that lies on it
    CopyFlash* m_copyFlash;
    QTimer m_menuUpdate;
    QTimer m_syncHoldOff;

    ModeSync* m_modeSync;
    std::array<MixerPair, 3> m_mixers;
    QFrame* m_editorArea;
    TreeAndInfo* m_tree;
    KeyboardPanel* m_keyboard;
    QPointer<CEditor> m_editor;

    LibraryKind m_libraryKind = LibraryKind::voice;
    int m_libraryItem = 0;
    int m_libraryPart = 0;
    std::array<QPointer<Library>, 4> m_libraries; // made once, when first opened
    std::array<int, 4> m_listModes{};

    Information m_information;
    OverlayGroup m_overlays;
    Overlay m_lockOverlay, m_jobOverlay, m_waitOverlay;
};
