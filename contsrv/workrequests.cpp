/*
 * Asks the server to copy, rename, remove and measure contents, and reads its answers. Methods
 * that take content numbers mostly look them up in the catalogue first; this also replaces alias
 * numbers, so the payload has to be built afterwards. What goes out by ask brings back the
 * server's result, what goes out by send only that of sending. Replies have to be read in the
 * order in which they were written. Copying or removing all voices of an owner becomes one request
 * per voice.
 */
#include "contsrv/requestitems.h"
#include "contsrv/results.h"
#include "contsrv/utility.h"
#include "contsrv/work.h"

#include <algorithm>

namespace ContSrv {

using EvtSrv::EvtBehave_Void;
using EvtSrv::MemoryHolder;
using ModelSrv::ModelPartId_Void;

namespace {

bool hasUndo(_ContType type) {
    return type == ContType_Song || type == ContType_Pattern;
}

} // namespace

// The numbers go out as given. copyContent and copyVoices resolve alias numbers before they come
// here; a direct caller has to do it itself.
std::uint32_t Work::sendCopyContentSync(_ContType type, std::uint32_t from, std::uint32_t to) {
    return ask(Request_CopyContent, payload(type, from, to));
}

std::uint32_t Work::sendCopyContentAsync(_ContType type, std::uint32_t from, std::uint32_t to) {
    return send(Request_CopyContent, payload(type, from, to));
}

std::uint32_t Work::sendRemoveContentSync(_ContType type, std::uint32_t number, bool undo) {
    // The payload is the same either way; only the request tells whether the content is kept for
    // undo.
    return ask(undo ? Request_MoveContentToUndo : Request_RemoveContent, payload(type, number));
}

std::uint32_t Work::sendRemoveContentAsync(_ContType type, std::uint32_t number, bool undo) {
    return send(undo ? Request_MoveContentToUndo : Request_RemoveContent, payload(type, number));
}

std::uint32_t Work::sendRemoveContentsSync(_ContType type, const std::vector<std::uint32_t>& numbers,
                                           bool clearFavorite) {
    auto data = payload(type, clearFavorite);
    for (const auto number : numbers) data.write(number);
    // The payload carries no count, so ContentNumber_Void marks the end of the list and can't be
    // one of the numbers.
    data.write(ContentNumber_Void);
    return ask(Request_RemoveContents, std::move(data));
}

std::uint32_t Work::requestOverWriteConfig(_ContType type, bool announce) {
    // Flushes the changes made in the model before the server is told to write the configuration.
    // Without a model, the request still goes out.
    if (auto* model = getModelRoot()) model->flush(0);
    return send(Request_OverwriteConfig, payload(type, announce));
}

// A device is named by the directory below the storage directory on which it is mounted.
std::uint32_t Work::getStorageDeviceFreeSize(const char* path, std::uint32_t& free) {
    free = 0;
    if (!path) return ContRes_InvalidParameter;
    std::string device(path);
    std::string storage;
    if (!Utility::isRelativePath(device) && getStorageDirectory(storage) == ContRes_Success) {
        // The storage directory itself names no device, nor does a full path outside it. With
        // "/store/" as storage, "/store/usb/kits" is cut to "usb/kits", and "usb" is sent.
        if (device.size() <= storage.size() || !device.starts_with(storage)) return ContRes_InvalidParameter;
        device.erase(0, storage.size());
    }
    MemoryHolder data;
    data.writeString(device.substr(0, device.find('/')));
    MemoryHolder reply;
    const auto result = ask(Request_GetStorageDeviceCapacity, std::move(data), reply);
    const auto total = reply.read<std::uint32_t>();
    const auto used = reply.read<std::uint32_t>();
    // A total of 100 with 120 used gives 0 instead of a wrapped unsigned number.
    free = total - std::min(total, used);
    return result;
}

std::uint32_t Work::getKeybankList(std::uint32_t waveform, std::vector<_KeybankListElement>& list) {
    MemoryHolder reply;
    const auto result = ask(Request_KeybankList, payload(waveform), reply);
    const auto count = reply.read<std::uint16_t>();
    reply.read<std::uint16_t>(); // the pitch offset table
    // Earlier entries are dropped even when the request fails. The loop ends at the announced
    // count or at the end of the reply, whichever comes first.
    list.clear();
    while (list.size() < count && !reply.isEnd()) {
        auto& keybank = list.emplace_back();
        // The order of these pointers is the byte order of the reply, so it can't be changed on
        // this side alone.
        for (auto* value : {&keybank.lowestKey, &keybank.highestKey, &keybank.lowestVelocity,
                            &keybank.highestVelocity, &keybank.centerKey, &keybank.sampleBlockCount})
            *value = reply.read<std::uint8_t>();
        keybank.sampleRate = reply.read<std::uint32_t>();
        keybank.sampleLength = reply.read<std::uint32_t>();
        keybank.firstFlag = reply.read<std::uint8_t>() != 0;
        keybank.secondFlag = reply.read<std::uint8_t>() != 0;
    }
    return result;
}

std::uint32_t Work::getContentsSize(_ContType type, std::uint32_t& used, std::uint32_t& budget) {
    MemoryHolder reply;
    const auto result = ask(Request_ContentsSize, payload(type), reply);
    used = reply.read<std::uint32_t>();
    budget = reply.read<std::uint32_t>();
    return result;
}

std::uint32_t Work::reflectNetworkSetup() {
    return send(Request_ReflectNetworkSetup, payload(true));
}

void Work::finishSmfSave(std::uint32_t portIndex, std::uint32_t projectId, std::uint32_t result) {
    send(Request_FinishSmfSave, payload(portIndex, projectId, result));
}

void Work::finishSmfLoad(std::uint32_t portIndex, std::uint32_t projectId, std::uint32_t result) {
    send(Request_FinishSmfLoad, payload(portIndex, projectId, result));
}

std::uint32_t Work::setLastSampleVoice(std::uint32_t number) {
    return send(Request_SetLastSampleVoice, payload(number));
}

std::uint32_t Work::getLastSampleVoice(std::uint32_t& number) {
    MemoryHolder reply;
    const auto sent = sendServerPort(Request_LastSampleVoice, nullptr, &reply, EvtBehave_Void);
    // The caller's number is left as it was when the request can't be sent.
    if (sent == ContRes_Success) number = reply.read<std::uint32_t>();
    return sent;
}

std::uint8_t Work::getLoadSaveFlag() {
    MemoryHolder reply;
    const auto sent = sendServerPort(Request_LoadSaveFlag, nullptr, &reply, EvtBehave_Void);
    return sent == ContRes_Success ? reply.read<std::uint8_t>() : std::uint8_t{0};
}

std::uint32_t Work::setCurrentMultiNumber(_ContType type, std::uint32_t number) {
    PresetContentsTable* table = nullptr;
    // Giving a table lets presets be found as well; what it is set to isn't used here.
    if (getContentId(type, number, &table) == ModelPartId_Void) return ContRes_DoNothing;
    return ask(Request_SetCurrentMultiNumber, payload(type, number));
}

std::uint32_t Work::getMixingVoiceSumSync(std::uint32_t& used, std::uint32_t& capacity) {
    // Known on this side, so it is set even when the request fails; only the used voices come from
    // the server.
    capacity = getCapacities().mixingVoices;
    MemoryHolder reply;
    const auto result = ask(Request_GetSequencerVoiceSum, payload(), reply);
    reply.read<std::uint32_t>(); // the sample voices
    used = reply.read<std::uint32_t>();
    return result;
}

std::uint32_t Work::checkCopyVoiceInMultiStore() {
    return sendServerPort(Request_CheckCopyVoiceInMultiStore, nullptr, nullptr, EvtBehave_Void);
}

std::uint32_t Work::copyContent(_ContType type, std::uint32_t from, std::uint32_t to) {
    // Both lookups replace alias numbers. The one for `to` therefore has to run for voices too,
    // although its result doesn't matter for them, and stands before the test of the type.
    if (getUserSlot(type, from) == ModelPartId_Void) return ContRes_DoNothing;
    // A voice may be copied to a number that isn't used yet.
    if (getUserSlot(type, to) == ModelPartId_Void && type != ContType_Voice) return ContRes_DoNothing;
    return sendCopyContentSync(type, from, to);
}

std::uint32_t Work::renameContent(_ContType type, std::uint32_t number, const char* name, bool rewrite) {
    auto* dummy = getDummyWaveform(type, number);
    if (!dummy && getUserSlot(type, number) == ModelPartId_Void) return ContRes_DoNothing;
    auto data = payload(type, number);
    data.writeString(name);
    data.write(rewrite);
    if (!dummy) return ask(Request_RenameContent, std::move(data));
    // The dummy waveform's name is set in the model here and flushed before the server hears of
    // it, without waiting for an answer. For other contents the server is asked to do the
    // renaming.
    dummy->contentName.setString(name, false);
    getModelRoot()->flush(0);
    return send(Request_RenameContent, std::move(data));
}

std::uint32_t Work::removeContent(_ContType type, std::uint32_t number) {
    // Stands for no single slot, so it is sent without a lookup, and only for voices, songs and
    // patterns.
    if (number == ContentNumber_All)
        return type == ContType_Voice || hasUndo(type) ? sendRemoveContentSync(type, number, false)
                                                       : ContRes_DoNothing;
    if (number != ContentNumber_Temporary && !getDummyWaveform(type, number))
        return getUserSlot(type, number) == ModelPartId_Void ? ContRes_DoNothing
                                                             : sendRemoveContentSync(type, number, false);
    // Only a temporary content or the dummy waveform gets here. Its file is removed directly,
    // without a request, and the result tells whether a path could be made, not whether a file was
    // there.
    std::string path;
    const auto result = getDataFilePath(type, number, path);
    if (result == ContRes_Success) File::remove(path);
    return result;
}

std::uint32_t Work::removeContents(_ContType type, std::vector<std::uint32_t>& numbers, bool clearFavorite) {
    if (type != ContType_Multi && type != ContType_Performance && type != ContType_Voice)
        return ContRes_DoNothing;
    // Drops the numbers without a slot from the caller's vector. When none is left, nothing is
    // sent and the answer is success.
    std::erase_if(numbers, [&](auto& number) { return getUserSlot(type, number) == ModelPartId_Void; });
    return numbers.empty() ? ContRes_Success : sendRemoveContentsSync(type, numbers, clearFavorite);
}

std::uint32_t Work::moveContentToUndo(_ContType type, std::uint32_t number) {
    if (!hasUndo(type)) return ContRes_DoNothing;
    if (number != ContentNumber_All && getUserSlot(type, number) == ModelPartId_Void)
        return ContRes_DoNothing;
    return sendRemoveContentSync(type, number, true);
}

std::uint32_t Work::executeUndoContent(_ContType type, std::uint32_t number) {
    // The number isn't looked up, unlike in moveContentToUndo; the server decides whether there is
    // something to bring back.
    return hasUndo(type) ? ask(Request_ExecuteUndoContent, payload(type, number)) : ContRes_DoNothing;
}

std::uint32_t Work::destroyUndoContent(_ContType type) {
    return hasUndo(type) ? send(Request_DestroyUndoContent, payload(type)) : ContRes_DoNothing;
}

std::uint32_t Work::copyMixingVoice(_ContType fromOwner, std::uint32_t fromN, std::uint32_t fromPart,
                                    _ContType toOwner, std::uint32_t toN, std::uint32_t toPart) {
    return copyVoices(VoiceKind::Mixing, {fromOwner, fromN, fromPart}, {toOwner, toN, toPart});
}

std::uint32_t Work::copySampleVoice(_ContType fromOwner, std::uint32_t fromN, std::uint32_t fromIndex,
                                    _ContType toOwner, std::uint32_t toN, std::uint32_t toIndex) {
    return copyVoices(VoiceKind::Sample, {fromOwner, fromN, fromIndex}, {toOwner, toN, toIndex});
}

std::uint32_t Work::removeMixingVoice(_ContType owner, std::uint32_t n, std::uint32_t part) {
    return removeVoices(VoiceKind::Mixing, {owner, n, part});
}

std::uint32_t Work::removeSampleVoice(_ContType owner, std::uint32_t n, std::uint32_t index) {
    return removeVoices(VoiceKind::Sample, {owner, n, index});
}

std::uint32_t Work::getVoiceNumber(VoiceKind kind, const OwnedVoice& voice) const {
    return kind == VoiceKind::Mixing ? getMixingVoiceNumber(voice.owner, voice.n, voice.index)
                                     : getSampleVoiceNumber(voice.owner, voice.n, voice.index);
}

std::uint32_t Work::getVoiceCapacity(VoiceKind kind, _ContType owner) const {
    return kind == VoiceKind::Mixing ? getMixingVoiceCapacity(owner) : getSampleVoiceCapacity(owner);
}

std::uint32_t Work::copyVoices(VoiceKind kind, OwnedVoice from, OwnedVoice to) {
    // The lookups also turn alias numbers of the owners into real ones, on which the voice numbers
    // below depend.
    if (getUserSlot(from.owner, from.n) == ModelPartId_Void ||
        getUserSlot(to.owner, to.n) == ModelPartId_Void)
        return ContRes_DoNothing;
    const bool all = from.index == ContentNumber_All || to.index == ContentNumber_All;
    // One ContentNumber_All is enough to copy all, even if the other index names a single voice.
    // Index 0 then gives the first voice number of each owner, from which the loops count up.
    if (all) from.index = to.index = 0;
    const auto source = getVoiceNumber(kind, from);
    const auto target = getVoiceNumber(kind, to);
    if (source == ContentNumber_Void || target == ContentNumber_Void) return ContRes_DoNothing;
    if (!all) return sendCopyContentSync(ContType_Voice, source, target);
    if (source == target) return ContRes_Success; // a song and a multi of one number own the same voices
    if (!hasRoomForCopy(kind, from, to))
        return kind == VoiceKind::Mixing ? ContRes_MixingVoiceFull : ContRes_SampleVoiceFull;

    std::uint32_t result = ContRes_Success;
    const auto keepFailure = [&](std::uint32_t answer) {
        if (result == ContRes_Success) result = answer;
    };
    const auto exists = [&](std::uint32_t voice) { return getUserVoiceId(voice) != ModelPartId_Void; };
    // Both passes run over the positions of the source's owner. With voices 0 and 2 in the source
    // and 1 and 2 in the target, the first pass removes 1 from the target and the second copies 0
    // and 2. In a single pass, 0 would be copied while 1 still took up room.
    const auto count = getVoiceCapacity(kind, from.owner);
    // What the target loses makes room for the copies.
    for (std::uint32_t i = 0; i < count; ++i)
        if (!exists(source + i) && exists(target + i))
            keepFailure(sendRemoveContentSync(ContType_Voice, target + i, false));
    for (std::uint32_t i = 0; i < count; ++i)
        if (exists(source + i)) keepFailure(sendCopyContentSync(ContType_Voice, source + i, target + i));
    return result;
}

// Whether all voices fit once those of the target have made room for copies of the source's.
bool Work::hasRoomForCopy(VoiceKind kind, const OwnedVoice& from, const OwnedVoice& to) {
    const auto count = [&](_ContType owner, std::uint32_t n) {
        return kind == VoiceKind::Mixing ? getMixingVoices(getVoiceType(owner), n).size()
                                         : getSampleVoices(getVoiceType(owner), n).size();
    };
    const auto all = count(ContType_Void, ContentNumber_All);
    // With 100 voices in use, 8 in the target and 16 in the source, 108 are needed, and a capacity
    // of 108 is enough. The target's voices are among all, so the difference can't wrap.
    return all - count(to.owner, to.n) + count(from.owner, from.n) <= getVoiceCapacity(kind, ContType_Void);
}

std::uint32_t Work::removeVoices(VoiceKind kind, OwnedVoice voices) {
    if (getUserSlot(voices.owner, voices.n) == ModelPartId_Void) return ContRes_DoNothing;
    const bool all = voices.index == ContentNumber_All;
    // A single index becomes a range of one: 5 runs from 5 up to, but not including, 6.
    const auto first = all ? 0 : voices.index;
    const auto end = all ? getVoiceCapacity(kind, voices.owner) : first + 1;
    // Remains the answer when none of the voices is found.
    std::uint32_t result = ContRes_DoNothing;
    for (voices.index = first; voices.index < end; ++voices.index) {
        auto number = getVoiceNumber(kind, voices);
        if (getUserSlot(ContType_Voice, number) == ModelPartId_Void) continue;
        result = sendRemoveContentSync(ContType_Voice, number, false);
        // Unlike copyVoices, this stops at the first failure; the voices before it are removed by
        // then.
        if (result != ContRes_Success) return result;
    }
    return result;
}

std::uint32_t Work::removeSampleVoice(std::uint32_t waveform) {
    // The class name picks the lookup with two arguments, which Work's own getContentId hides.
    if (Interface::getContentId(ContType_Waveform, waveform) == ModelPartId_Void) return ContRes_DoNothing;
    std::vector<_ContentInfo> voices;
    // The list is complete before the first removal, so the loop doesn't walk over a catalogue
    // that changes under it.
    getSampleVoiceInfoList(getModelRoot()->userVoices, voices);
    for (const auto& voice : voices) {
        // Voices keep their waveforms as file names, so each name is turned back into a number. A
        // voice that names the waveform twice still gets one request.
        const bool usesWaveform =
            std::any_of(voice.relatedFiles.begin(), voice.relatedFiles.end(), [&](const auto& name) {
                return getContentNumberFromFilename(ContType_Waveform, name.c_str()) == waveform;
            });
        if (usesWaveform) sendRemoveContentSync(ContType_Voice, voice.contentNumber, false);
    }
    // A waveform that no voice uses is a success too.
    return ContRes_Success;
}

} // namespace ContSrv
