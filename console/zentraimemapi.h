#pragma once

#include "console/export.h"
#include "console/midimessages.h"
#include "console/modelimages.h"
#include "console/parameternames.h"
#include "host/memapi/iproxyassignment.h"
#include "modelservice/modelserviceimemapi.h"

#include <QMap>
#include <QPointer>

#include <array>
#include <bitset>
#include <functional>
#include <mutex>
#include <optional>

class CAutoSyncManager;
class CDataSyncManager;
class CIdentityRequest;
class CMidiPortNameManager;
class CMidiReceive;
class CSynchronousBulkSender;
class CTotalRecall;
class CZentraBulkAssistant;
class ImportFile;
class QTranslator;
class UsersWork;
class ZentraAssistant;
class ZentraQObject;
struct CompareBuffers;
struct EditedProgram;
struct InstrumentCommands;
struct StoredPlace;
struct UndoHistory;

// Hands out the factory of the instrument's parameter memories, with a reference for the caller.
extern "C" SONORAK_CONSOLE_EXPORT IUnknown* MemAPI_Factory();

// The editor's side of the instrument: its parameter memory, and all that add-ons do with whole programs,
// names, documents and the cable. They cast the memory that they were given to it.
//
// A result is 0 or a failure where nothing else is said. Parts and audio inputs count from 0. Banks are those
// of bankSelectFromBankIndex(). Programs and other large data travel as images: the bytes of the model, which
// are passed on and compared, but not looked into.
//
// Each group of operations is defined in the file that is named above it.
class SONORAK_CONSOLE_EXPORT ZentraIMemAPI : public ModelServiceIMemAPI, public IProxyAssignment {
public:
    static constexpr int partCount = 16;
    static constexpr int drumKeyCount = 73;
    static constexpr int mixingVoices = 16; // the bank of those that the edited multi has of its own
    static constexpr int firstUserArpeggio = 8192;

    static constexpr bool isPart(int part) { return part >= 0 && part < partCount; }

    using Names = QMap<int, QString>;
    using BankNames = QMap<int, Names>;
    using NoteCallback = void (*)(QObject* receiver, int channel, int key, int velocity);

    // Ready for use, and with one reference.
    ZentraIMemAPI();

    HRESULT QueryInterface(const GUID& iid, void** object) override;
    std::uint32_t AddRef() override;
    std::uint32_t Release() override; // the last one closes the console

    // What the interface of all parameter memories asks of a product.
    HRESULT MAPI_performUndoRedo(bool undo) override;
    HRESULT MAPI_save4undo(TMemProxy* proxy) override;
    HRESULT MAPI_pushUndoObject(std::unique_ptr<QBuffer> records) override;
    HRESULT MAPI_flushUndoBuffers() override;
    HRESULT MAPI_totalRecall(void* data, bool save, std::uint32_t feature, IMPClientProgressHandler* progress,
                             HRESULT* error) override;
    HRESULT MAPI_recallFeatureSet(std::uint32_t* count, char16_t** names, std::uint32_t* current, bool* flag,
                                  std::uint32_t* reserved) override;
    HRESULT MAPI_cancelRecall() override;
    HRESULT MAPI_writeMIDI(const void* message, int length) override;
    HRESULT MAPI_MPNotify(const tagMPMSG& message) override;
    HRESULT MAPI_associate(TMIDIProxyInOut* proxy, IPrefsQuery* prefs, int index,
                           IClientServices* services) override;
    TMIDIProxyInOut* MAPI_ioProxy(int index) const override;
    std::uint32_t MAPI_proxiesNeeded() const override { return 2; }
    HRESULT MAPI_getDisplayStringForValue(std::int16_t index, int tableId, QString* text, QPixmap* picture,
                                          int value, int reserved, std::int16_t block,
                                          std::int16_t param) override;
    HRESULT MAPI_saveViaStream(QDataStream& stream) override;
    HRESULT MAPI_loadViaStream(QDataStream& stream) override;
    HRESULT MAPI_readMIDIFromPort(int port, const void* message, int length, bool prependF0,
                                  bool channelMessage) override;
    HRESULT MAPI_setPortsFromPreferences() override;
    bool MAPI_guideMode() override;
    int MAPI_knobMode() override;
    int MAPI_sliderMode() override;
    int MAPI_spinButtonMode() override;
    void updateLeaf(ModelSrv::ModelPart* node, std::int32_t leafIndex) override;
    void initializeLeaves(ModelSrv::ModelPart* node) override;

    // midioutput.cpp, zentraimemapi.cpp, commands.cpp, binding.cpp
    virtual HRESULT applyMidiPortsFromPreferences(bool skipClaimed);
    virtual ZentraAssistant* assistant();
    virtual CMidiPortNameManager* portNameManager();
    virtual HRESULT applyModeFromPreferences();
    virtual int effectTypeFromPosition(std::int16_t block, std::int16_t param, std::int16_t index,
                                       int position);

    // modeldata.cpp: banks
    virtual HRESULT bankIndexFromBankSelect(int msb, int lsb, int& bank);
    virtual HRESULT bankSelectFromBankIndex(int bank, int& msb, int& lsb);
    virtual HRESULT getBankName(int bank, QString& name);
    virtual HRESULT getBankShortName(int bank, QString& name);

    // displaytexts.cpp
    virtual HRESULT renderVoiceCommonValue(int part, QString& text);

    // catalogue.cpp: names, categories and favourites. Lists are empty where there are no contents.
    virtual HRESULT getVoiceName(int bank, int program, QString& name);
    virtual BankNames getVoiceNameList();
    virtual HRESULT isVoiceFavorite(int bank, int program, bool& favorite);
    virtual HRESULT setVoiceFavorite(int bank, int program, bool favorite);
    virtual HRESULT clearVoiceFavorites();
    virtual HRESULT getMainCategoryName(int main, QString& name);
    virtual HRESULT getSubCategoryName(int main, int sub, QString& name);
    virtual HRESULT getMainCategoryShortName(int main, QString& name);
    virtual HRESULT getPresetUserName(int user, QString& name);
    virtual HRESULT getArpeggioName(int number, QString& name);
    virtual Names getArpeggioNameList();
    virtual HRESULT getArpeggioCategoryName(int category, QString& name);
    virtual HRESULT getArpeggioSubCategoryName(int category, QString& name);
    virtual HRESULT getWaveformBankName(int user, QString& name);
    virtual HRESULT getWaveformName(int user, int number, QString& name);
    virtual BankNames getWaveformNameList();
    virtual HRESULT getWaveformCategoryShortName(int category, QString& name);
    virtual Names getMultiNameList();
    virtual Names getTemplateNameList();

    // modeldata.cpp: images of the edited programs. An image of another size is refused.
    virtual HRESULT getMultiCommonData(QByteArray& data);
    virtual HRESULT setMultiCommonData(const QByteArray& data);
    virtual HRESULT getPartData(QByteArray& data, int part);
    virtual HRESULT setPartData(const QByteArray& data, int part);
    virtual HRESULT getPartVoiceOffsets(QByteArray& data, int part);
    virtual HRESULT setPartVoiceOffsets(const QByteArray& data, int part);
    virtual HRESULT getArpeggioData(QByteArray& data);
    virtual HRESULT setArpeggioData(const QByteArray& data);
    virtual HRESULT getPartArpeggioData(QByteArray& data, int part);
    virtual HRESULT setPartArpeggioData(const QByteArray& data, int part);
    virtual HRESULT getPartArpeggioFlags(QByteArray& data, int part);
    virtual HRESULT setPartArpeggioFlags(const QByteArray& data, int part);
    virtual HRESULT getPartVoiceData(QByteArray& data, int part);
    virtual HRESULT setPartVoiceData(const QByteArray& data, int part);
    // A stored voice. One that is empty has no bytes, and storing none empties it.
    virtual HRESULT getContentData(QByteArray& data, int bank, int program);
    virtual HRESULT setContentData(const QString& name, const QByteArray& data, int bank, int program);
    virtual HRESULT renameVoice(int bank, int program,
                                const QString& name);        // a stored one, which stays as it is
    virtual bool isVoice(const QByteArray& data, bool drum); // whether the bytes are those of a stored voice
    virtual bool isDrumBank(int bank);
    virtual bool isUserBank(int bank); // one that the user can write

    // compare.cpp
    virtual HRESULT captureCompareBaseline();
    virtual HRESULT capturePartCompareBaseline(int part);
    virtual HRESULT setMultiCompare(bool on);
    virtual HRESULT setVoiceCompare(int part, bool on);
    virtual HRESULT cancelVoiceCompare(int part); // 1 when there was no comparison
    virtual HRESULT getPartCompareData(QByteArray& data, int part);
    virtual HRESULT setPartCompareData(const QByteArray& data, int part);
    virtual HRESULT getVoiceModeCompareMultiData(QByteArray& data);
    virtual HRESULT setVoiceModeCompareMultiData(const QByteArray& data);
    virtual HRESULT getVoiceModeCompareArpeggioData(QByteArray& data);
    virtual HRESULT setVoiceModeCompareArpeggioData(const QByteArray& data);

    // modeldata.cpp: resets
    virtual HRESULT resetParamToDefault(std::int16_t block, std::int16_t param, std::int16_t index);
    virtual bool initializeMicroTuning(int tuning);
    virtual bool initializeAllMicroTunings();
    virtual HRESULT resetControllerAssignments();
    virtual HRESULT clearEffectBypass();

    // binding.cpp
    HRESULT rebindProxy(TMemProxy* proxy, int element, int param, int channel) override;
    HRESULT assignProxyChannel(QObject* root, int channel, int element, int param) override;
    HRESULT assignProxyElement(QObject* root, int element) override;
    HRESULT assignProxyPart(QObject* root, int part) override;
    HRESULT assignProxyPartElement(QObject* root, int part, int element) override;
    HRESULT assignProxyPartDrumKey(QObject* root, int part, int key) override;

    // undo.cpp. The slots are written as SLOT() writes them.
    virtual HRESULT canUndoRedo(bool undo);
    virtual HRESULT connectPerformedUndoRedo(QObject* receiver, const char* slot);
    virtual HRESULT connectUpdateUndoRedoStatus(QObject* receiver, const char* slot);

    // binding.cpp: the slot is called before the effect type that the widget shows changes.
    virtual HRESULT registerTypeChangeReceiver(TMemProxy* proxy, QObject* receiver, const char* slot);
    virtual HRESULT unregisterTypeChangeReceiver(TMemProxy* proxy);

    // commands.cpp
    virtual HRESULT sendStoreSystemCommand();
    virtual HRESULT sendStoreCommandAndWait(int number);
    virtual HRESULT selectPartVoice(int part, int bank, int program);
    virtual HRESULT selectVoice(int bank, int program);

    // midioutput.cpp: true when an instrument was chosen
    virtual bool refreshMidiPorts();

    // importfiles.cpp. Multis count from 0, voices are numbered by bank select and program.
    virtual HRESULT loadAllFileMulti(const QByteArray& file, int multi);
    virtual HRESULT getAllFileMultiNames(const QByteArray& file, QStringList& names);
    virtual HRESULT readImportFileEntries(const QString& path, QMap<std::uint32_t, QString>& names);
    virtual HRESULT extractImportFileEntry(const QString& path, std::uint32_t voice, QByteArray& data);
    // For all voices of a file: it is read once, and asked under the memory's lock. Null when it can't be
    // read.
    std::unique_ptr<ImportFile> openImportFile(const QString& path);

    // modeldata.cpp: initialisation of the edited programs, whole (`all`) or in what is named
    virtual HRESULT initializeMixing(bool all, bool gm, bool common, std::bitset<partCount> parts,
                                     std::bitset<2> audioInputs, bool fromTemplate, int templateNumber);
    virtual HRESULT initializePartVoice(int part, bool all, bool waves, bool common, std::bitset<8> elements);
    virtual HRESULT initializeDrumKeys(int part, bool all, bool waves, bool common,
                                       std::bitset<drumKeyCount> keys);

    // modeldata.cpp: the instrument gets the edited program as one transfer, in the place of what has
    // changed.
    void sendEditedProgram();

    // document.cpp
    virtual HRESULT resetUserArea();

    // synchronisation.cpp. Who transfers programs has taken the ready flag before, and gives it back.
    virtual bool takeReadyFlag();
    virtual void setReadyFlag();
    virtual HRESULT startOnlineSync(bool on, bool force); // 1 when it is suppressed or runs already
    virtual void setOnlineSyncSuppressed(bool suppressed);
    virtual CAutoSyncManager* autoSyncManager();
    virtual CDataSyncManager* dataSyncManager();
    virtual CIdentityRequest* identityRequest();

    // bulktransfer.cpp: the instrument gets the voices that were stored since the last time, or they stay in
    // the editor.
    virtual HRESULT startBulkSender();
    void keepStoredVoices();
    // The names of voices that the instrument has where others will be stored, and that the editor hasn't
    // shown there: in place of those that wait, or in one place. None at all if it doesn't answer.
    std::optional<QStringList> findOtherVoices();
    std::optional<QStringList> findOtherVoices(int bank, int program);
    // Whether the instrument may have another voice in this place.
    bool mayVoiceDiffer(int bank, int program);

    // modeldata.cpp
    virtual HRESULT arpeggioTypeParam(int slot, std::int16_t& block, std::int16_t& param);

    // commands.cpp
    virtual HRESULT selectMultiOnInstrument(int number);
    virtual HRESULT sendPartVoiceSelect(int part, int msb, int lsb, int program, bool wait, bool force);
    virtual HRESULT setArpeggioType(int part, int slot, int type);
    virtual HRESULT sendModeToInstrument();
    virtual HRESULT requestCompareStateFromInstrument();
    virtual HRESULT sendKeyboardSetting(int value); // 1 when the editor is offline

    // bulktransfer.cpp. Sending and receiving answer 1 when nothing is left to do.
    virtual HRESULT queueBulkBlock(int bank, int program);
    virtual HRESULT queueBulkType(int type);
    virtual HRESULT sendQueuedBulk();
    virtual HRESULT receiveQueuedBulk();
    virtual HRESULT stopBulk();

    // receivethreads.cpp, midioutput.cpp
    virtual HRESULT wakeMidiReceiveThread(); // waits until the instrument has been quiet for a moment
    virtual void setMidiOutputSuspended(bool suspended); // for what the calling thread sends

    // commands.cpp
    virtual HRESULT resendParameter(ZentraEditorMidi::Address address);
    virtual HRESULT emitCancelCompare();
    virtual HRESULT emitCancelLibrary();
    virtual HRESULT setElementTypeCorrection(int part, int element, bool on);
    virtual void resetMenuBarLock();
    virtual void lockMenuBar(bool lock); // locks nest
    virtual bool isMenuBarLocked();
    virtual bool isVoiceMode(); // one voice is edited, not a multi

    // commands.cpp: called with the notes that the instrument sends, unless a modal state is on
    virtual HRESULT setNoteMonitorCallback(NoteCallback callback, QObject* receiver); // for notes on
    virtual HRESULT setNoteInputCallback(NoteCallback callback, QObject* receiver);   // for notes off
    virtual HRESULT clearNoteMonitorCallback();
    virtual HRESULT clearNoteInputCallback();

    // undo.cpp: true when the step is a new one
    virtual bool pushUndoBuffer(std::unique_ptr<QBuffer> records, bool toUndo, bool clearRedo);

    // document.cpp
    virtual bool saveDocumentData(QByteArray& data);
    virtual bool loadDocumentData(const QByteArray& data);

    // commands.cpp, midioutput.cpp
    virtual void setModalState(bool on);
    virtual void releasePortIdentities();
    virtual bool portsConnected();

    // Made while the console starts: while one voice is edited, the voice's leaf stands for the multi's.
    // (binding.cpp)
    void addVoiceModeParamMap(const TMemLeaf& multi, const TMemLeaf& voice);

    // For the console's own classes.

    int get(const ParameterAddress& at) { return MAPI_getIndParam(at.block, at.param, at.index); }
    HRESULT set(const ParameterAddress& at, int value) {
        return MAPI_setIndParam(at.block, at.param, at.index, value);
    }
    // An assignable knob gets a value back. Nobody turns it, so what it controls stays.
    HRESULT restoreKnob(const ParameterAddress& knob, int value); // modeldata.cpp
    // A preference of the host, if it has given any.
    std::optional<int> preference(int number);
    HRESULT sendToInstrument(ZentraEditorMidi::MessageKind kind, ZentraEditorMidi::Address address,
                             std::initializer_list<std::uint8_t> data = {});
    // Has the models answer as if the instrument had asked for the parameter.
    bool sendAnswer(ZentraEditorMidi::Address request);
    bool isMidiOutputSuspended() const;

    bool isReady() const { return !m_transferring; } // nobody transfers programs
    ZentraQObject* face() const;
    CMidiReceive* midiReceive() const;
    UsersWork& usersWork() const { return *m_usersWork; }
    const std::string& contentRoot() const { return m_contentRoot; }

    // synchronisation.cpp: the ready flag for the console's own transfers. Only who has taken it can give it
    // back.
    bool beginTransfer(const void* user);
    void endTransfer(const void* user);
    bool isSynchronising() const; // or about to; for the GUI thread
    bool isReading() const;       // what was changed at the instrument, by itself
    bool isStartAwaited() const;  // until that is done
    // The edited program is on its way to the instrument, or will be. See CSynchronousBulkSender.
    bool isProgramGoing() const;
    bool isProgramDue() const; // the same, or as soon as the instrument is free
    void repeatProgram();
    void instrumentReturns(); // it was away, maybe for a moment
    // Something was lost on the cable: an editor that is in step or transfers programs goes offline.
    void messagesLost();
    void onlineSyncBegins() { ++m_onlineSyncs; }
    // The editor was in step, and must be offered to get there again, however long offers are suppressed.
    void setOfferDue() { m_isOfferDue = true; }
    bool isOfferDue() const { return m_isOfferDue; }

    // compare.cpp
    bool switchEditorMode(int mode); // 0 edits one voice, any other a multi
    void clearStoredModeData();      // of the mode that the editor isn't in
    void clearStoredVoiceFlags();
    void endCompare(); // the edited program comes back
    bool isComparing();
    // Another program has come from the instrument, or the voice of a part.
    void editedProgramReceived(int part = -1);
    // The same one has, as it is there now. What is marked as edited is still compared with what it was.
    void editedProgramReread(int part);

    // document.cpp
    bool isDocumentData(const QByteArray& data);
    HRESULT markEdited(); // the document as a whole
    // Whether something was edited after the document's data was taken for a file, or after it was new.
    bool isEditedSinceSaved();
    void forgetEdits();
    std::optional<ModelImages> documentImages();

    // importfiles.cpp: the documents of the Drayk's multi part editor
    bool isMultiPartData(const QByteArray& data);
    bool loadMultiPartData(const QByteArray& data);

    // catalogue.cpp: voices as the catalogue numbers them
    std::uint32_t voiceNumber(int bank, int program);
    std::uint32_t voiceOfPart(int part);

    // commands.cpp
    bool isSynchronised();    // online, and in step with the instrument
    bool isInstrumentsMode(); // the editor is in the mode that the instrument has reported, or was told
    bool initializeCurrentModeData();
    void validatePartVoiceBanks();
    // The instrument loads a voice into a part, and has done so. The part isn't marked as edited meanwhile.
    void beginVoiceSelect(int part);
    void endVoiceSelect(int part);
    bool isSelectingVoice(int part) const;
    // The console has chosen a voice by itself: what the instrument reports soon after is the echo.
    void startVoiceSelectTimer(int part);
    bool voiceSelectTimerExpired(int part); // true also when it wasn't started; stops it
    void wakeStoreWaiter();
    void wakeMultiWaiter();
    // Whether the instrument may have stored a voice of the multi with other effects than the editor.
    bool mayStoredEffectsDiffer();
    // Both ends have loaded the voice that is stored there.
    void voiceChosen(std::uint32_t voice, bool atInstrument);
    // The voices that the edited multi has of its own follow when it is stored in the instrument.
    void sendVoicesOfMulti();
    // Another one was chosen in the instrument.
    void leaveVoicesOfMulti();
    // Whether a part plays its voice as that is stored here.
    bool isVoiceStored(int part);
    void endWaits(); // as what is awaited won't come
    void endProgramSelects();
    void callNoteCallback(bool on, int channel, int key, int velocity);

    // undo.cpp
    bool captureUndo(QObject* watched, QEvent* event); // true when the event was dealt with
    void forgetFocusedWidget();

protected:
    ~ZentraIMemAPI() override;

    HRESULT initialize() override;
    TMemLeaf leafFromAddress(std::int16_t block, std::int16_t param, std::int16_t index) override;

private:
    void announceUndoState();
    void keepPendingStep(TMemProxy& widget);

    void initializeOnGuiThread();
    void close();
    void abandonReplies();                                               // commands.cpp
    HRESULT initializeVoice(int part, const std::function<bool()>& job); // modeldata.cpp

    std::atomic<std::uint32_t> m_references = 1;
    std::string m_contentRoot;
    std::unique_ptr<QTranslator> m_translator;
    std::atomic<bool> m_voiceMode = false;

    // undo.cpp, compare.cpp, commands.cpp
    std::unique_ptr<UndoHistory> m_undo;
    std::unique_ptr<CompareBuffers> m_compare;
    std::unique_ptr<UsersWork> m_usersWork;
    std::shared_ptr<InstrumentCommands> m_commands;

    // compare.cpp
    bool captureEditedProgram();
    void keepPartBaselines();
    void keepVoiceInMultiBaseline(int part);
    QByteArray* voiceBaseline(int part);
    bool compareWith(const EditedProgram& baseline, int part);
    bool bringEditedBack();
    bool enterMode(bool voiceMode);

    // document.cpp, synchronisation.cpp
    void prepareToLoad();
    void endTransfers();
    unsigned m_edits = 0;      // so far
    unsigned m_savedEdits = 0; // of them, those in the document's data

    // binding.cpp
    struct TypeChangeReceiver {
        TMemProxy* proxy;
        QPointer<QObject> widget; // the proxy, as long as it lives
        QPointer<QObject> receiver;
        QByteArray slot;
    };

    static bool isEffectType(const TMemLeaf& leaf);
    TMemLeaf shownLeaf(const TMemLeaf& leaf) const;
    void announceLeaf(const TMemLeaf& leaf);
    void announceTypeChange(const TSingleBaseAddress& changed);
    void announceMode();
    void follow(const TSingleBaseAddress& changed);
    ParameterAddress currentArpeggioType();
    void selectVoiceOfArpeggio(int part);
    HRESULT chooseVoice(int part, int msb, int lsb, int program, bool wait, bool force);
    void markEdited(const TSingleBaseAddress& changed, const TMemLeaf& leaf);

    QHash<TMemLeaf, TMemLeaf> m_voiceModeLeaves; // of the multi's leaves
    QHash<TMemLeaf, TMemLeaf> m_multiModeLeaves; // and back
    std::vector<TypeChangeReceiver> m_typeChangeReceivers;
    bool m_followsEffectTypes = true; // off while the image of a voice is written
    bool m_followsArpeggios = true;   // off while an arpeggio image is written

    // midioutput.cpp, receivethreads.cpp
    std::array<TMIDIProxyInOut*, 2> m_midiPorts{}; // for channel messages, for System Exclusive
    std::mutex m_preferencesLock; // held while a thread reads one, so that they don't leave meanwhile
    std::unique_ptr<CMidiPortNameManager> m_portNameManager;
    std::unique_ptr<CIdentityRequest> m_identityRequest;
    std::unique_ptr<CMidiReceive> m_receive;

    // synchronisation.cpp, bulktransfer.cpp
    void serveWaitingTransfers();
    HRESULT transferNextBulk(bool (CZentraBulkAssistant::*step)());
    std::optional<QStringList> findOtherVoices(std::vector<StoredPlace> places);

    std::atomic<const void*> m_transferring = nullptr; // who does
    std::atomic<bool> m_onlineSyncSuppressed = true;
    std::atomic<bool> m_isOfferDue = false;
    std::atomic<int> m_onlineSyncs = 0; // that have begun
    std::optional<bool> m_deferredSync; // waits for the ready flag; of the GUI thread
    std::unique_ptr<CAutoSyncManager> m_autoSyncManager;
    std::unique_ptr<CDataSyncManager> m_dataSyncManager;
    std::unique_ptr<CSynchronousBulkSender> m_bulkSender;
    std::unique_ptr<CTotalRecall> m_totalRecall;
};

// Keeps what its thread changes from being sent to the instrument.
class SuspendedMidiOutput {
public:
    explicit SuspendedMidiOutput(ZentraIMemAPI& memAPI)
        : m_memAPI(memAPI), m_wasSuspended(memAPI.isMidiOutputSuspended()) {
        m_memAPI.setMidiOutputSuspended(true);
    }
    ~SuspendedMidiOutput() { m_memAPI.setMidiOutputSuspended(m_wasSuspended); }
    SuspendedMidiOutput(const SuspendedMidiOutput&) = delete;
    SuspendedMidiOutput& operator=(const SuspendedMidiOutput&) = delete;

private:
    ZentraIMemAPI& m_memAPI;
    bool m_wasSuspended;
};

// Lets screens hear at its end of what is changed while it lives.
class SuspendedUpdates {
public:
    explicit SuspendedUpdates(ZentraIMemAPI& memAPI)
        : m_memAPI(memAPI), m_isFirst(memAPI.MAPI_setUpdatesEnabled(false) == S_OK) {}
    ~SuspendedUpdates() {
        if (m_isFirst) m_memAPI.MAPI_setUpdatesEnabled(true);
    }
    SuspendedUpdates(const SuspendedUpdates&) = delete;
    SuspendedUpdates& operator=(const SuspendedUpdates&) = delete;

private:
    ZentraIMemAPI& m_memAPI;
    const bool m_isFirst;
};
