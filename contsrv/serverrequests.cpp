/*
 * Dispatches the general requests of a client and answers those that ask about waveforms, memory
 * use or the current numbers. Arguments are taken from the holder and results go into the reply,
 * though some requests are answered by an event to the sender. What is not known here is passed on
 * to receiveStorageRequest. The sequencer's closing requests for MIDI files also arrive here and
 * become the final progress messages.
 */
#include "contsrv/requestitems.h"
#include "contsrv/server.h"
#include "contsrv/waveformdata.h"

#include <algorithm>

namespace ContSrv {

using EvtSrv::MemoryHolder;

// Cases that take arguments, and the default, dereference holder, so it must not be null for them.
// Requests such as Request_LastSampleVoice do not touch it.
std::uint32_t Server::receiveMain(const char* sender, std::uint32_t request, MemoryHolder* holder,
                                  MemoryHolder* reply) {
    const auto run = [&](auto operation) { return execute(*this, operation, *holder); };
    switch (request) {
    case Request_CancelLoad:
    case Request_CancelSave:
        answer(reply, run(&Server::cancelProject));
        break;
    case Request_CopyContent:
        answer(reply, run(&Server::copyContent));
        break;
    case Request_RenameContent:
        answer(reply, run(&Server::renameContent));
        break;
    case Request_RemoveContent:
        answer(reply, run(&Server::requestRemoveContent));
        break;
    case Request_MoveContentToUndo:
        answer(reply, run(&Server::moveContentToUndo));
        break;
    case Request_ExecuteUndoContent:
        answer(reply, run(&Server::executeUndoContent));
        break;
    case Request_DestroyUndoContent:
        run(&Server::destroyUndoContent);
        break;
    case Request_OverwriteConfig:
        run(&Server::requestOverwriteConfig);
        break;
    case Request_OverwriteFavoriteFile:
        overwriteFavoriteFile();
        break;
    case Request_KeybankList:
        reportKeybanks(holder->read<std::uint32_t>(), reply);
        break;
    case Request_ContentsSize:
        reportContentsSize(readItem<_ContType>(*holder), reply);
        break;
    case Request_ReflectNetworkSetup:
        // The result travels in the event's payload, and the reply is left untouched.
        sendToClient(sender, EvtTyp_FinishNetworkSetup, payload(run(&Server::reflectNetworkSetup)));
        break;
    case Request_FinishSmfSave:
        run(&Server::finishSmfSave);
        break;
    case Request_FinishSmfLoad:
        run(&Server::finishSmfLoad);
        break;
    case Request_SetLastSampleVoice:
        m_lastSampleVoice = holder->read<std::uint32_t>();
        break;
    case Request_LastSampleVoice:
        answer(reply, m_lastSampleVoice);
        break;
    case Request_LoadSaveFlag:
        // The explicit type fixes the answer at one byte.
        answer(reply, std::uint8_t{isProjectRunning()});
        break;
    case Request_SetCurrentMultiNumber:
        answer(reply, run(&Server::setCurrentNumber));
        break;
    case Request_GetSequencerVoiceSum: {
        std::uint32_t mixing = 0, sample = 0;
        const auto result = getSequencerVoiceSum(mixing, sample, ContentNumber_Void);
        // The reply has sample before mixing, the reverse of the call above. Both are the same
        // type, so swapping them would go unnoticed by the compiler.
        answer(reply, result, sample, mixing);
        break;
    }
    case Request_RemoveContents:
        answer(reply, requestRemoveContents(*holder));
        break;
    case Request_CheckCopyVoiceInMultiStore:
        sendToClient(sender, EvtTyp_PostCopyVoiceInMultiStore, payload());
        break;
    default:
        return receiveStorageRequest(sender, request, *holder, reply);
    }
    return EvtSrv::EvtRes_Success;
}

// Reply: result, u16 count, u16 pitch offset table, then for each keybank u8 lowest and highest key, lowest
// and highest velocity, centre key and sample blocks, sample rate, sample length, and its two flags as u8.
void Server::reportKeybanks(std::uint32_t waveform, MemoryHolder* reply) {
    std::string path;
    auto result = getWaveformFileName(waveform, path);
    std::unique_ptr<WaveformData> data;
    if (result == ContRes_Success) {
        WaveformFile file(path, OpenMode_Read);
        data = file.openWaveformData();
        result = file.getResult();
    }
    // Covers an unknown waveform as well as a file that cannot be opened. The two zeros keep the
    // head of the reply in the same form as on success, so the reader can take all three fields
    // before looking at the result.
    if (!data) {
        answer(reply, result, std::uint16_t{0}, std::uint16_t{0});
        return;
    }
    answer(reply, ContRes_Success, data->getKeybankSum(), data->getPitchOffsetTableNumber());
    WaveformData::Keybank bank;
    // Ends when getKeybank refuses the index after the last bank. Without a reply the loop does
    // not start.
    for (std::uint16_t i = 0; reply && data->getKeybank(bank, i) == ContRes_Success; ++i) {
        // The order of this list is the order in the reply, so it must match the layout described
        // above.
        for (const auto item : {bank.noteLow, bank.noteHigh, bank.velocityLow, bank.velocityHigh,
                                bank.centerNote, bank.sampleBlockCount})
            reply->write(item);
        reply->write(bank.sampleRate);
        reply->write(bank.sampleLength);
        // Splits the two lowest bits into a byte each: flags of 2 give 0 and then 1.
        reply->write<std::uint8_t>(bank.flags & 1);
        reply->write<std::uint8_t>(bank.flags >> 1 & 1);
    }
}

// Songs and patterns share their budget.
void Server::reportContentsSize(_ContType type, MemoryHolder* reply) {
    // With a budget of 100, songs of 70 and patterns of 40 the sum is 110, and the reply says 100
    // of 100. The amount used is capped so that a reader who subtracts it from the budget does not
    // fall below zero.
    const auto budget = getContentsCapacity(type);
    auto used = budget > 0 ? getStoredSize(type) : 0;
    if (type == ContType_Song) used += getStoredSize(ContType_Pattern);
    if (type == ContType_Pattern) used += getStoredSize(ContType_Song);
    // ContRes_DoNothing means that nothing is stored; both sizes are in the reply even then.
    answer(reply, used > 0 ? ContRes_Success : ContRes_DoNothing, std::min(used, budget), budget);
}

void Server::finishSmfSave(std::uint32_t clientPortIndex, std::uint32_t projectId, std::uint32_t result) {
    // Ends a save that askSequencer began, whose event carried the client and project id. Any
    // result but success becomes ProgressValue_ErrorEnd, with the code itself sent beside it.
    const auto progress = result == ContRes_Success ? ProgressValue_End : ProgressValue_ErrorEnd;
    sendSaveProgress(clientPortIndex, projectId, progress, result, false);
}

void Server::finishSmfLoad(std::uint32_t clientPortIndex, std::uint32_t projectId, std::uint32_t result) {
    const auto progress = result == ContRes_Success ? ProgressValue_End : ProgressValue_ErrorEnd;
    // No single content is named at the end of a load, hence ContentNumber_Void.
    sendLoadProgress(clientPortIndex, projectId, progress, result, ContentNumber_Void, false);
}

std::uint32_t Server::setCurrentNumber(_ContType type, std::uint32_t number) {
    switch (type) {
    // Multis and songs share one current number, so setting either replaces the other. Types
    // without a current number fall through to ContRes_DoNothing and change nothing.
    case ContType_Multi:
    case ContType_Song:
        return setCurrentMultiNumber(number);
    case ContType_Pattern:
        return setCurrentPatternNumber(number);
    case ContType_PresetSong:
        return setCurrentPresetSongNumber(number);
    case ContType_PresetTemplate:
        return setCurrentPresetMultiNumber(number);
    case ContType_InitTemplate:
        return setCurrentInitialMultiNumber(number);
    default:
        return ContRes_DoNothing;
    }
}

} // namespace ContSrv
