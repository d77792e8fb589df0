#pragma once

#include "console/csyncmanager.h"
#include "console/export.h"
#include "console/modelimages.h"
#include "host/memapi/imemapi.h"

#include <QString>

#include <atomic>
#include <cstdint>
#include <map>
#include <optional>

class ZentraIMemAPI;

// What in the editor is the user's own: what was opened, restored by a host, or edited, in the editor or at
// the instrument. Sending or saving it changes nothing, as the instrument forgets what it hasn't stored. It
// ends with a new document, or when a synchronisation brings the instrument's in its place.
//
// Stored voices are different, as the instrument keeps them: those that were opened, or written without it,
// count until they are synchronised in either direction.
//
// What has been synchronised since the document began, in either direction, is known. Stored voices, and what
// is the user's own, are so only until the instrument was away. Both ends have the same voices in a bank that
// is known and not the user's own.
//
// Every thread may ask and tell.
class SONORAK_CONSOLE_EXPORT UsersWork {
public:
    enum Work : unsigned {
        Master = 1 << 0,
        Multi = 1 << 1,
        SingleVoice = 1 << 2,
        FirstBank = 1 << 3, // and a bit for each group of CSyncManager's from UserBank1 on
        StoredVoices = 0b111111 * FirstBank,
        VoiceModeSettings = 1 << 9, // of the master's
        VoicesOfMulti = 1 << 10,    // that the edited one has of its own
    };

    explicit UsersWork(ZentraIMemAPI& memAPI) : m_memAPI(memAPI) {}

    // Whether the instrument's data of a group would replace some of it. The group is Global, Current or
    // Voice.
    bool isWithin(CSyncManager::Group group) const;
    // Whether nothing else is in it.
    bool isAll(CSyncManager::Group group) const { return (~m_own & workOf(group)) == 0; }
    // The instrument's banks leave the user's own alone, unless all are his.
    bool hasOwnBanks() const { return isWithin(CSyncManager::Voice) && !isAll(CSyncManager::Voice); }
    // Whether all of a group is known, in the editor's mode.
    bool isKnown(CSyncManager::Group group) const;

    // The editor has more of the settings for voice mode than its initial ones.
    bool hasVoiceModeSettings() const { return (m_known | m_own) & VoiceModeSettings; }

    // Whether the instrument may have another voice in this place, numbered as in the catalogue. Presets
    // never differ.
    bool mayDiffer(std::uint32_t voice) const;
    // The same for a bank, or with Voice for any of them.
    bool mayVoicesDiffer(CSyncManager::Group banks) const;

    // Whether the editor has neither read nor made the bank of this voice.
    bool isForeign(std::uint32_t voice) const { return bankOf(voice) & StoredVoices & ~(m_known | m_own); }
    // Whether it is in a bank of the user's own, which the instrument hasn't got.
    bool isOwnVoice(std::uint32_t voice) const { return bankOf(voice) & StoredVoices & m_own; }

    void edited(unsigned work) {
        if ((m_own & m_recent & work) == work) return;
        m_own |= work;
        m_recent |= work;
    }
    void voiceStored(std::uint32_t number); // as the catalogue numbers it
    // A stored voice won't go to the instrument.
    void voiceKept(std::uint32_t number);
    void favoriteChanged(std::uint32_t voice); // which travels with its bank
    // The player has stored a voice, and the editor hasn't, or may have another one.
    void storedAtInstrument(std::uint32_t voice) { m_known &= ~bankOf(voice); }
    // Another program was chosen at the instrument.
    void chosen(Work program) { m_own &= ~program; }
    // The instrument has stored what it has of the edited work.
    void stored(Work work) { m_own &= ~(work & m_known); }
    // The instrument has told the number of the multi that is edited.
    void multiNumbered() { m_isMultiNumbered = true; }
    // Where that is stored in the instrument, or -1: a document's multi has no place there.
    int placeOfMulti() const;
    // The same for the voice of a part, which has the number of its place in any case.
    bool isVoicePlaced(int part) const { return !(m_strays & strayOf(part)); }
    void voiceLoaded(int part) { m_strays &= ~strayOf(part); }
    void voiceStrays(int part) { m_strays |= strayOf(part); }
    // The edited program has come from the instrument. What was sent there before has the number of another
    // one, and so another name than what is stored under that.
    void programRead();
    // The instrument was away, maybe for a moment: others may have stored voices in it, and it has forgotten
    // what was edited.
    void instrumentReturns() { m_known &= ~(StoredVoices | VoicesOfMulti | m_own); }
    // Whether both ends have the same voices of the edited multi's own.
    void setVoicesOfMultiShared(bool areShared);
    // Another document comes, which the instrument hasn't seen.
    void documentChanges();
    // The editor has nothing else of the user's any longer.
    void begin(unsigned work);

    // A synchronisation tells when it begins, when all of a feature is where it belongs, and when it ends.
    // Marks of what it has replaced go out, and a document that isn't what its file is any longer gets one.
    void synchronisationBegins();
    void synchronised(CSyncManager::SyncFeature feature, ZentraEditorMidi::SyncDirection direction);
    void synchronisationEnds(bool ok);

    // Editor and instrument have changed their mode together. At other times the editor may have to follow
    // the instrument into the other mode, and would lose what it has there.
    void setModeIsShared(bool isShared) { m_modeIsShared = isShared; }

    // The document is as the editor has begun it: neither saved nor loaded, edited nor synchronised.
    bool isUntouched() const;

    bool isSynchronising() const { return m_isSynchronising; }
    // Under the memory's lock. See ExchangeScope.
    bool isExchanging() const { return m_isExchanging; }

private:
    friend class ExchangeScope;

    unsigned workOf(CSyncManager::Group group) const; // in the editor's mode
    static unsigned bankOf(std::uint32_t voice);      // none for those that aren't in a bank of the user's
    unsigned strayOf(int part) const;                 // in the editor's mode
    int partSum() const;                              // in the editor's mode
    bool end(unsigned work);
    ModelImages readDocument() const;
    // Of what is stored in the place of the multi, or of a part's voice.
    QString storedNameOfMulti() const;
    QString storedName(int part) const;
    void readPlaces();
    void checkPlaces();

    ZentraIMemAPI& m_memAPI;
    std::atomic<unsigned> m_own = 0;
    std::atomic<unsigned> m_known = 0;
    std::atomic<unsigned> m_recent = 0; // edited since the last synchronisation has begun
    std::atomic<bool> m_isSynchronising = false;
    std::atomic<bool> m_wasSynchronised = false;
    std::atomic<bool> m_modeIsShared = false;
    std::atomic<bool> m_isMultiNumbered = false;
    std::atomic<unsigned> m_strays = 0; // voices under the number of another one
    bool m_isExchanging = false;
    // Before the synchronisation; of the GUI thread.
    std::optional<ModelImages> m_document;
    QString m_nameOfMulti;                            // stored in its place
    std::map<std::uint32_t, QString> m_namesOfVoices; // in their places; none once a program has come
};

// What is written while it lives is no edit: whole programs come and go, as the editor changes its mode or
// compares them, or the instrument's data come for a synchronisation. It holds the memory's lock.
class ExchangeScope {
public:
    explicit ExchangeScope(ZentraIMemAPI& memAPI, bool applies = true);
    ~ExchangeScope();
    ExchangeScope(const ExchangeScope&) = delete;
    ExchangeScope& operator=(const ExchangeScope&) = delete;

private:
    const MemAPILock m_lock;
    UsersWork& m_work;
    const bool m_before;
};
