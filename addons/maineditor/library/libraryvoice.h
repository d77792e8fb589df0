#pragma once

#include "addons/maineditor/library/draggedvoices.h"
#include "addons/maineditor/library/librarysuperclass.h"
#include "addons/maineditor/library/partstate.h"

#include <QTimer>

#include <deque>
#include <functional>
#include <optional>

class CNameEditor;
class QDrag;

// All voices of the instrument. A click plays one on the part; OK keeps the last, and Cancel brings back what
// the part had. The user's banks are put in order here, too: voices are renamed, copied, pasted and dragged.
//
// The console may wait some seconds for the instrument, while timers and signals go on. So whatever may wait
// is a task, and tasks run one after the other.
class LibraryVoice final : public LibrarySuperClass {
    Q_OBJECT

public:
    explicit LibraryVoice(MainEditorIEditorExtensions& mainWindow);

    void setMemAPI(ZentraIMemAPI* memAPI) override;
    void open(int part, int) override;
    void followPart(int part, bool silent) override;
    void voiceChange(int bank, int program) override;
    void externalClose() override;
    void cancel() override;

    bool canCopy() override;
    bool canPaste() override;
    bool hasMenuRow(int) const override { return true; }
    bool canDoMenuRow(int row, const QPoint& global) override;

public slots:
    void decideClose() override;
    void cancelClose() override;
    void doCopy() override;
    void doPaste() override;
    void doRename() { renameItem(m_renamed); }
    void doClearAllFavorites();

protected:
    void fill(CLibraryList& list, bool byBank) override;
    void programChange(int item) override;
    void accept() override;
    void abandon() override;

    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    struct Voice {
        int bank = -1;
        int program = -1;

        bool operator==(const Voice&) const = default;
    };
    using Task = std::function<void()>;
    void run(Task task);

    void startPart(int part);
    void playClicked();
    void play(const Voice& voice);
    void flashOk();

    bool isTrying() const { return isInItsMode() && m_tried.contains(voiceOfPart()); }
    Voice voiceOfPart() const;
    Voice voiceAt(int item) const { return m_voices.value(item); }
    CLibraryList::Item itemOf(const Voice& voice, const QString& name, bool byBank) const;
    void updateItems();

    bool canRename(int item) const;
    void renameItem(int item);
    void rename(const Voice& voice, const QString& name);
    void endRenaming();

    // voicetransfer.cpp
    std::optional<DraggedVoices> selectedVoices(QStringList* names = nullptr);
    void readClipboard();
    bool fits(const DraggedVoices& dragged, int item, bool onFolder) const;
    Qt::DropAction dropAction(const DraggedVoices& dragged, int item, bool onFolder) const;
    int pasteTarget(const DraggedVoices& dragged) const;
    void startDrag();
    Qt::DropAction drop(int item, bool onFolder);
    void flashTarget(const DraggedVoices& dragged, int item);
    void store(DraggedVoices dragged, const Voice& target, bool moves);
    bool write(const DraggedVoices& dragged, const Voice& target, bool moves, QList<Voice>& places);
    bool makeRoom(const DraggedVoices& dragged, const QList<Voice>& bank, int& first);
    void moveStars(const DraggedVoices& dragged, const QList<Voice>& bank, int first);

    int m_part = 0;
    QList<Voice> m_tried; // another one has come with another program
    PartState m_before;
    std::optional<Voice> m_clicked;
    QTimer m_clickTimer;
    std::deque<Task> m_tasks;
    bool m_running = false;

    QList<Voice> m_voices; // of the items that are shown

    int m_renamed = -1; // an item
    QWidget* m_shield;  // a click beside the name ends its input
    CNameEditor* m_nameEditor;

    QPointer<QDrag> m_drag;
    std::optional<DraggedVoices> m_dragged; // over the list
    std::optional<DraggedVoices> m_clipboard;
    std::function<void()> m_dropped; // waits for the end of the drag
};
