/*
 * Loads contents of a project file into the server's store in place of what the load type
 * replaces. run() drives load(), which checks the file, selects, makes room and then loads type by
 * type, with progress sent between the steps. Selecting fills selectedEntries, a map from type to
 * entries: the checks read it, renumbering and wave addresses are written into it, and loadType()
 * takes each type out until it is empty. Selection and removal happen under one hold of the event
 * port manager's lock; the loading itself runs without it, and finishType() takes it again after
 * each type.
 */
#include "contsrv/projectload.h"

#include "contsrv/requestitems.h"
#include "contsrv/utility.h"
#include "contsrv/voicenumbers.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <algorithm>
#include <mutex>

namespace ContSrv {

using ModelSrv::ModelPartId_Void;

namespace {

// formatStorage() takes a failing stat of this path to mean that there is nothing to format.
constexpr const char* FlashDevice = "/dev/mtdblock7";

// Contents that are replaced with everything else.
constexpr _ContType userTypes[] = {ContType_Multi,   ContType_Master,   ContType_Performance,
                                   ContType_Voice,   ContType_Waveform, ContType_Arpeggio,
                                   ContType_Pattern, ContType_Song,     ContType_Remote};

bool hasSequencerVoices(const std::vector<ProjectFile::EntryElement>& entries) {
    return std::ranges::any_of(
        entries, [](const auto& entry) { return SequencerVoices.contains(entry.contentNumber); });
}

} // namespace

// The destination is kept as wantedDestination, because select() starts from it afresh on each
// call and may turn ContentNumber_Unused into a real number in destination.
Server::LoadProjectParameter::LoadProjectParameter(std::uint32_t clientPortIndex,
                                                   std::shared_ptr<ProjectFile> project, _LoadType type,
                                                   _LoadSystemType systemType, std::uint32_t source,
                                                   std::uint32_t destination)
    : Parameter(clientPortIndex), project(std::move(project)), type(type), systemType(systemType),
      source(source), wantedDestination(destination) {
    // For these types the caller's numbers don't count: source becomes ContentNumber_All whatever
    // was asked for, and the destination follows it.
    const bool takesAll = replacesAll() || type == LoadType_SongsAndPatterns || type == LoadType_SeqChain ||
                          type == LoadType_Remote;
    if (takesAll) this->source = ContentNumber_All;
    // Contents taken as a whole keep the numbers they have in the file, so a destination of one
    // number would have no meaning here.
    if (this->source == ContentNumber_All) wantedDestination = ContentNumber_All;
}

// Works out what is to be loaded and under which numbers, without changing the store. All results
// of an earlier call are reset first, so it can be called again when the store has changed in
// between; load() does so right before it makes room.
std::uint32_t Server::LoadProjectParameter::select(Server& server) {
    destination = wantedDestination;
    selectedEntries.clear();
    waveformNumberMap.clear();
    contentNumber = ContentNumber_Void;
    if (!canLoadInto(source, destination)) return ContRes_DoNothing;
    auto result = selectTypes(server);
    if (result != ContRes_Success) return result;
    // Nothing makes room for nothing.
    if (std::ranges::all_of(selectedEntries, [](const auto& entries) { return entries.second.empty(); }))
        return ContRes_DoNothing;
    // The voice sum comes before the waveforms, so setWaveImageId() gives out numbers only for a
    // selection whose voices fit.
    result = checkVoiceContentSum(server);
    return result == ContRes_Success ? setWaveImageId(server) : result;
}

std::uint32_t Server::LoadProjectParameter::selectTypes(Server& server) {
    // Takes the types in turn and stops at the first failure. Waveforms are passed over, without
    // an error, when the server can't use them.
    const auto selectAll = [&](std::initializer_list<_ContType> types) {
        auto result = ContRes_Success;
        for (auto each = types.begin(); result == ContRes_Success && each != types.end(); ++each)
            if (*each != ContType_Waveform || server.canUseUserWaveform())
                result = setLoadContentMap(server, *each);
        return result;
    };
    switch (type) {
    case LoadType_Multi:
        return setLoadContentMap(server, ContType_Multi);
    case LoadType_Arpeggio:
        return setLoadContentMap(server, ContType_Arpeggio);
    case LoadType_Performance:
        return setLoadContentMapMulti(server, ContType_Performance);
    case LoadType_Voice:
    case LoadType_NormalVoice:
        return setLoadContentMapMulti(server, ContType_Voice);
    case LoadType_Waveform:
        // Whatever the reason, a waveform that can't be selected is reported as
        // ContRes_WaveformFull.
        return server.canUseUserWaveform() && setLoadContentMap(server, ContType_Waveform) == ContRes_Success
                   ? ContRes_Success
                   : ContRes_WaveformFull;
    case LoadType_Pattern:
    case LoadType_PatternOfAnySize:
        return selectSequence(server, ContType_Pattern);
    case LoadType_Song:
    case LoadType_SongOfAnySize:
        return selectSequence(server, ContType_Song);
    case LoadType_SongsAndPatterns: {
        const auto songs = selectSequence(server, ContType_Song);
        // The second selectSequence() assigns the voice entries anew, so those of the songs are
        // taken out first and put back in front of the patterns' voices afterwards.
        auto voices = take(ContType_Voice);
        const auto patterns = selectSequence(server, ContType_Pattern);
        auto& all = selectedEntries[ContType_Voice];
        all.insert(all.begin(), voices.begin(), voices.end());
        // One of the two is enough: a file with patterns but no songs still loads, and the result
        // of the patterns counts only if the songs failed.
        return songs == ContRes_Success ? songs : patterns;
    }
    case LoadType_SampleVoice:
        return selectSampleVoice(server);
    case LoadType_SeqChain:
        return setLoadContentMap(server, ContType_SeqChain);
    case LoadType_Remote:
        return setLoadContentMap(server, ContType_Remote);
    case LoadType_All:
        // The system's contents are the only difference between the two types; with them selected,
        // the rest is the same.
        if (const auto result = setLoadContentMap(server, ContType_System); result != ContRes_Success)
            return result;
        [[fallthrough]];
    case LoadType_AllWithoutSystem:
        return selectAll({ContType_Multi, ContType_Favorite, ContType_Master, ContType_Performance,
                          ContType_Voice, ContType_Waveform, ContType_Arpeggio, ContType_Remote,
                          ContType_SeqChain});
    default:
        return ContRes_DoNothing;
    }
}

// The contents with the source's number, a single one under that of the destination. What belongs to them
// comes along.
std::uint32_t Server::LoadProjectParameter::setLoadContentMap(Server& server, _ContType contentType) {
    Entries entries;
    // For ContentNumber_All the entries stay as they are, and an empty list is no failure;
    // select() turns the load down only if every type came out empty.
    project->getEntryList(entries, contentType, source);
    if (isSingleContentNumber(source)) {
        if (entries.empty()) return ContRes_DoNothing;
        entries.resize(1);
        if (destination == ContentNumber_Unused)
            if (const auto result = server.getUnusedContentNumber(contentType, destination);
                result != ContRes_Success)
                return result;
        // From here on destination is a real number. The nested calls below for images, chains and
        // mixings therefore use the same one and don't look for an unused number again.
        if (!isSingleContentNumber(destination)) return ContRes_DoNothing;
        // Kept for the client, which gets it with the message of a successful end.
        contentNumber = entries.front().contentNumber = destination;
    }
    auto result = ContRes_Success;
    // Only a single voice needs its waveforms looked up here. Banks do it in
    // setLoadContentMapMulti(), and when everything is loaded the waveforms are selected as a type
    // of their own.
    if (contentType == ContType_Voice && isSingleContentNumber(source) && server.canUseUserWaveform())
        result = setLoadContentMapRelated(entries);
    selectedEntries[contentType] = std::move(entries);
    // The result of the images is the result of the waveforms: for a single one, a waveform
    // without its image gives ContRes_DoNothing.
    if (contentType == ContType_Waveform) return setLoadContentMap(server, ContType_WaveImage);
    // Chains and mixings are extras. Their results are dropped, so a pattern or song without them
    // still loads.
    if (contentType == ContType_Pattern) {
        setLoadContentMap(server, ContType_PatternChain);
        setLoadContentMap(server, ContType_PatternMixing);
    }
    if (contentType == ContType_Song) {
        if (source == ContentNumber_All) setLoadContentMap(server, ContType_SongChain);
        setLoadContentMap(server, ContType_SongMixing);
    }
    return result;
}

// A bank, under the numbers of another one.
std::uint32_t Server::LoadProjectParameter::setLoadContentMapMulti(Server& server, _ContType contentType) {
    if (isSingleContentNumber(source)) return setLoadContentMap(server, contentType);
    if (isSingleContentNumber(destination)) return ContRes_DoNothing;
    const auto rangeOf = [&](std::uint32_t number) {
        NumberRange range{};
        if (contentType == ContType_Voice)
            getVoiceContentNumberLimit(VoiceType_UserBank, number, range.first, range.last);
        else
            getPerformanceContentNumberLimit(number, range.first, range.last);
        return range;
    };
    // A bank is the range of numbers around the given one, so source and destination may be any
    // number that the limit functions accept for their bank.
    const auto from = rangeOf(source);
    Entries entries;
    project->getEntryList(entries, contentType, from.first, from.last);
    // Each entry keeps its place within the bank. With a source range from 256 and a destination
    // range from 0, entry 261 becomes 5; the unsigned difference wraps around, and the addition
    // wraps it back.
    for (auto& entry : entries) entry.contentNumber += rangeOf(destination).first - from.first;
    const bool needsWaveforms = contentType == ContType_Voice && server.canUseUserWaveform();
    const auto result = needsWaveforms ? setLoadContentMapRelated(entries) : ContRes_Success;
    selectedEntries[contentType] = std::move(entries);
    return result;
}

// The waveforms that voices use.
std::uint32_t Server::LoadProjectParameter::setLoadContentMapRelated(const Entries& voices) {
    std::set<std::string> names; // each is looked for once
    for (const auto& voice : voices) names.insert(voice.relatedFiles.begin(), voice.relatedFiles.end());
    std::set<std::uint32_t> numbers;
    for (const auto& name : names) {
        const auto number = project->getContentNumber(ContType_Waveform, name.c_str());
        // A voice that names a waveform the file doesn't have makes the whole load fail, before
        // anything in the store was touched.
        if (number == ContentNumber_Void) return ContRes_BadFileFormat;
        numbers.insert(number);
    }
    // Returning here leaves no waveform key in the map, so load() skips that type for voices that
    // use none.
    if (numbers.empty()) return ContRes_Success;
    for (const auto each : {ContType_Waveform, ContType_WaveImage}) {
        // getEntryList() appends, so entries left by an earlier call would otherwise be loaded
        // along with these.
        selectedEntries[each].clear();
        project->getEntryList(selectedEntries[each], each, numbers);
    }
    return ContRes_Success;
}

// Songs or patterns with their voices.
std::uint32_t Server::LoadProjectParameter::selectSequence(Server& server, _ContType contentType) {
    // The voices lie in a range that follows from the number of the song or pattern, so a type
    // that owns no voices can't be selected this way.
    if (!server.ownsVoices(contentType)) return ContRes_DoNothing;
    NumberRange range{};
    getVoiceContentNumberLimit(getVoiceType(contentType), source, range.first, range.last);
    Entries voices;
    project->getEntryList(voices, ContType_Voice, range.first, range.last);
    // The waveforms are looked up before the sequence is selected; if one is missing, nothing of
    // the sequence gets into the map.
    auto result = server.canUseUserWaveform() ? setLoadContentMapRelated(voices) : ContRes_Success;
    if (result == ContRes_Success) result = setLoadContentMap(server, contentType);
    if (result != ContRes_Success) return result;
    // This has to follow setLoadContentMap(), which settles an unused destination. Voices move by
    // 0x100 for each number between source and destination: from song 2 to song 5 they move up by
    // 0x300. A lower destination works too, as the unsigned arithmetic wraps.
    if (isSingleContentNumber(source))
        for (auto& voice : voices) voice.contentNumber += 0x100 * (destination - source);
    selectedEntries[ContType_Voice] = std::move(voices);
    // The types of any size and the load of songs together with patterns don't go through the
    // memory check.
    const bool hasLimit = type == LoadType_Song || type == LoadType_Pattern;
    return hasLimit ? checkSequenceMemory(server, contentType) : ContRes_Success;
}

// A free number for a sample voice comes from its own search. Done here, it leaves
// setLoadContentMap() a settled destination, so the general search for voices isn't used. Any
// failure of the search is reported as ContRes_SampleVoiceFull.
std::uint32_t Server::LoadProjectParameter::selectSampleVoice(Server& server) {
    if (destination == ContentNumber_Unused &&
        server.getUnusedSampleVoiceNumber(destination) != ContRes_Success)
        return ContRes_SampleVoiceFull;
    return setLoadContentMap(server, ContType_Voice);
}

// What is replaced makes room for the new ones.
std::uint32_t Server::LoadProjectParameter::checkSequenceMemory(Server& server, _ContType contentType) {
    // Sizes are counted in units of 1024 bytes, each entry rounded up by itself: 1 byte and 1024
    // bytes count 1, 1025 bytes count 2. The stored sizes and the capacity have to be in the same
    // unit.
    std::uint32_t added = 0;
    for (const auto each : {contentType, ContType_PatternChain})
        for (const auto& entry : find(each)) added += (entry.dataSize + 1023) / 1024;
    std::uint32_t replaced = 0;
    std::vector<_ContentInfo> contents;
    server.getContentInfoList(contentType, contents);
    for (const auto& info : contents)
        if (isForAll() || info.contentNumber == destination)
            replaced += server.getStoredSize(contentType, info.fileName);
    // Songs and patterns are counted together, whichever of them is being loaded.
    const auto size = server.getStoredSize(ContType_Song) + server.getStoredSize(ContType_Pattern);
    // The min keeps the unsigned subtraction from wrapping when the replaced contents add up to
    // more than the total: 100 stored and 120 replaced leave 0, not a huge number that would never
    // fit.
    return size - std::min(size, replaced) + added > getContentsCapacity(contentType)
               ? ContRes_SequencerMemoryFull
               : ContRes_Success;
}

// The voices that make room.
NumberRange Server::LoadProjectParameter::getReplacedVoices() const {
    // First above last stands for an empty range. It is returned for load types that replace no
    // range of voices, such as a single sample voice; VoiceType_Single serves below as the mark
    // for these.
    NumberRange range{1, 0}; // none
    if (replacesAll()) return {0, SequencerVoices.last};
    const auto voiceType = type == LoadType_Voice || type == LoadType_NormalVoice    ? VoiceType_UserBank
                           : type == LoadType_Song || type == LoadType_SongOfAnySize ? VoiceType_Song
                           : type == LoadType_Pattern || type == LoadType_PatternOfAnySize ? VoiceType_Pattern
                           : type == LoadType_SongsAndPatterns ? VoiceType_Sequencer
                                                               : VoiceType_Single;
    if (voiceType != VoiceType_Single)
        getVoiceContentNumberLimit(voiceType, destination, range.first, range.last);
    return range;
}

// Checks the number of mixing and sample voices as it will be after the load: the new ones plus
// the stored ones that stay. Loads that bring no sequencer voice skip the check.
std::uint32_t Server::LoadProjectParameter::checkVoiceContentSum(Server& server) {
    const auto& voices = find(ContType_Voice);
    if (!hasSequencerVoices(voices)) return ContRes_Success;
    // A set, because a stored voice under the number of a new one is overwritten and must count
    // once: stored 10 and 11 with new 11 and 12 make three voices, not four.
    std::set<std::uint32_t> numbers;
    for (const auto& entry : voices) numbers.insert(entry.contentNumber);
    std::vector<_ContentInfo> stored;
    server.getContentInfoList(ContType_Voice, stored);
    // Must name the same voices that removeContentByLoad() removes, which is why both ask
    // getReplacedVoices().
    const auto replaced = getReplacedVoices();
    for (const auto& info : stored)
        if (!replaced.contains(info.contentNumber)) numbers.insert(info.contentNumber);
    return server.checkVoiceSum(std::ranges::count_if(numbers, isMixingVoice),
                                std::ranges::count_if(numbers, isSampleVoice));
}

// Waveforms go where there is room, and the voices that use them follow.
std::uint32_t Server::LoadProjectParameter::setWaveImageId(Server& server) {
    const auto& images = find(ContType_WaveImage);
    if (images.empty()) return ContRes_Success;
    // In 64 bits, since the sum of many 32-bit sizes could overflow and then seem to fit.
    std::uint64_t size = 0;
    for (const auto& image : images) size += getWaveImageSize(image.waves);
    // When all waveforms are replaced, the limits are those of the whole memory, and the waveforms
    // keep the numbers of the file.
    if (replacesWaveforms()) {
        if (images.size() > server.getCapacities().waveforms) return ContRes_WaveformFull;
        return size > server.getDimmSize() ? ContRes_WaveMemoryFull : ContRes_Success;
    }
    const auto free = server.getUnusedWaveformList();
    if (free.size() < images.size()) return ContRes_WaveformFull;
    if (size > server.getUnusedDimmSize()) return ContRes_WaveMemoryFull;
    auto next = free.begin();
    for (auto& waveform : selectedEntries[ContType_Waveform]) {
        // There are at least as many free numbers as images, so they run out only if the file has
        // more waveforms than images.
        if (next == free.end()) return ContRes_BadFileFormat;
        // Only changed numbers go into the map; a waveform that isn't found there kept its own.
        if (waveform.contentNumber != *next) waveformNumberMap[waveform.contentNumber] = *next;
        waveform.contentNumber = *next++;
        // Replaces the number that setLoadContentMap() noted, so that the client hears where the
        // waveform really went.
        if (type == LoadType_Waveform && isSingleContentNumber(source))
            contentNumber = waveform.contentNumber;
    }
    const auto voices = selectedEntries.find(ContType_Voice);
    if (voices == selectedEntries.end()) return ContRes_Success;
    for (auto& voice : voices->second)
        for (auto& name : voice.relatedFiles) {
            // Each name is translated once, from the number it has in the file. With 3 going to 5
            // and 5 to 6, a name for 3 becomes that for 5 and isn't carried on to 6. Names that
            // aren't in the map stay.
            const auto number =
                waveformNumberMap.find(server.getContentNumberFromFilename(ContType_Waveform, name.c_str()));
            if (number != waveformNumberMap.end())
                server.createDataFilename(ContType_Waveform, number->second, name);
        }
    return ContRes_Success;
}

// Carries out the request and ends with exactly one closing message. load() returns
// ContRes_Success for a cancelled load as well, so the cancel flag has to be asked before the
// result.
void Server::LoadProjectParameter::run(Server& server) {
    const auto result = load(server);
    const auto end = server.getCancelFlag(getProjectId()) ? ProgressValue_CancelEnd
                     : result == ContRes_Success          ? ProgressValue_End
                                                          : ProgressValue_ErrorEnd;
    // Sent once after the whole load, even if both songs and patterns came in, and also when the
    // load failed or was cancelled after one of them.
    if (hasSequence) {
        const std::lock_guard lock(*server.getEventPortManager());
        server.notifyClient(mmsName, EvtTyp_PostLoadSongPattern, payload(systemType));
    }
    // Only one result can be sent: a failure goes before contents that were left out, and these
    // before the hint at a user voice.
    if (result != ContRes_Success)
        sendProgress(server, end, result);
    else if (hasLeftOut)
        sendProgress(server, end, ContRes_DoNothing);
    else
        sendProgress(server, end, project->getUseUserVoiceFlag() ? ContRes_UseUserVoice : ContRes_Success);
}

// The content number goes along only with a successful end; with any other progress value the
// client gets ContentNumber_Void.
void Server::LoadProjectParameter::sendProgress(Server& server, std::uint32_t progress,
                                                std::uint32_t result) {
    server.sendLoadProgress(clientPortIndex, getProjectId(), progress, result,
                            progress == ProgressValue_End ? contentNumber : ContentNumber_Void, true);
}

std::uint32_t Server::LoadProjectParameter::load(Server& server) {
    // Counts the types that are in the map now, before select() below fills it again. Two steps
    // pass before the loading and waveforms take two, for themselves and their images. With
    // waveforms, images, voices and patterns a step is a seventh of the end value, and loading
    // stops at six sevenths; run() sends the end.
    const auto step = ProgressValue_End / static_cast<std::uint32_t>(selectedEntries.size() + 3);
    auto progress = step;
    const auto isCancelled = [&] { return server.getCancelFlag(getProjectId()); };
    sendProgress(server, progress, ContRes_Success);
    project->clearUseUserVoiceFlag(type == LoadType_Performance);
    // The file's data is checked while the user's contents are still there, before the formatting
    // and the removal below.
    auto result = project->checkData();
    if (result == ContRes_Success && !isCancelled()) result = formatStorage(server);
    if (result != ContRes_Success) return result;
    sendProgress(server, progress += step, ContRes_Success);
    {
        // Selection, checks and removal share one hold of the lock, so nothing else done under it
        // can change the store between counting the room and using it.
        const std::lock_guard lock(*server.getEventPortManager());
        if (isCancelled()) return ContRes_Success;
        result = select(server);
        if (result == ContRes_Success)
            result = project->checkConversion(find(ContType_Waveform), find(ContType_WaveImage),
                                              find(ContType_Voice), waveformNumberMap);
        // Without a full replacement, wave memory is taken while the old contents still stand, so
        // a lack of it ends the load with nothing removed. In a full replacement the memory is
        // free only after removeContentByLoad(), hence the second call below, whose result the
        // loop checks first.
        if (result == ContRes_Success && !replacesWaveforms()) result = getWaveIdAddress(server);
        if (result != ContRes_Success) return result;
        removeContentByLoad(server);
        if (replacesWaveforms()) result = getWaveIdAddress(server);
    }
    // Voices need their waveforms, and performances their voices.
    for (const auto first : {ContType_Waveform, ContType_Voice, ContType_Performance}) {
        if (result != ContRes_Success || isCancelled()) return result;
        if (!selectedEntries.contains(first)) continue;
        // loadType() takes the images out together with the waveforms, so their step is counted
        // here.
        progress += first == ContType_Waveform ? 2 * step : step;
        result = loadType(server, first);
        if (result == ContRes_Success && !isCancelled()) sendProgress(server, progress, ContRes_Success);
    }
    // Ends because loadType() takes the type out of the map before it loads it, whether that
    // succeeds or not.
    while (result == ContRes_Success && !isCancelled() && !selectedEntries.empty()) {
        result = loadType(server, selectedEntries.begin()->first);
        if (result == ContRes_Success && !isCancelled())
            sendProgress(server, progress += step, ContRes_Success);
    }
    return result;
}

// The factory's contents come onto a clean flash. Beside the editor there is none.
std::uint32_t Server::LoadProjectParameter::formatStorage(Server& server) {
    FileStatus status;
    if (systemType != LoadSystemType_Factory || Utility::stat(FlashDevice, status) != ContRes_Success)
        return ContRes_Success;
    const auto mountPoint = server.m_storageDirectory + "internal";
    return server.executeStorageDeviceFormat(FlashDevice, mountPoint.c_str(), "",
                                             StorageDevice::FileSystem_Yaffs2);
}

// A failure gives back what was taken.
std::uint32_t Server::LoadProjectParameter::getWaveIdAddress(Server& server) {
    const auto images = selectedEntries.find(ContType_WaveImage);
    if (images == selectedEntries.end()) return ContRes_Success;
    std::vector<ProjectFile::_WaveInfo> taken;
    for (auto& image : images->second)
        for (auto& wave : image.waves) {
            // Identifier and address are written into the selected entries themselves, which
            // loadType() later hands to the project file.
            wave.waveId = server.getWaveId(wave.imageSize);
            if (wave.waveId == WaveId_Void) {
                server.releaseWaves(taken);
                return ContRes_WaveMemoryFull;
            }
            wave.waveAddress = server.getWaveAddress(wave.waveId);
            // Noted after the address is known, so that releaseWaves() gets complete records.
            taken.push_back(wave);
        }
    return ContRes_Success;
}

// Contents that are only replaced stay until then.
void Server::LoadProjectParameter::removeContentByLoad(Server& server) {
    // Collects the types so that each one's configuration is written once at the end, however many
    // removals touched it.
    std::set<_ContType> emptied;
    const auto removeRange = [&](_ContType contentType, NumberRange range) {
        // The empty range of getReplacedVoices() ends here as well, since its first number is
        // above its last.
        if (range.first >= range.last && !server.ownsVoices(contentType)) return; // one is only replaced
        server.removeContents(contentType, range.first, range.last, false);
        emptied.insert(contentType);
    };
    const auto removeAll = [&](std::span<const _ContType> types) {
        for (const auto each : types) {
            server.removeContentAll(each);
            emptied.insert(each);
        }
    };
    if (replacesWaveforms()) server.clearDimm();
    if (replacesAll()) {
        removeAll(userTypes);
    } else {
        // Voices go by range and not by type, as a bank, a song or a pattern replaces only its own
        // part of them.
        removeRange(ContType_Voice, getReplacedVoices());
        NumberRange range{};
        getPerformanceContentNumberLimit(destination, range.first, range.last);
        if (type == LoadType_Performance) removeRange(ContType_Performance, range);
        // When all waveforms are replaced, the sample voices in the store go with them. They are
        // listed first and then removed one by one.
        if (type == LoadType_Waveform && isForAll()) {
            std::vector<_ContentInfo> voices;
            server.getSampleVoiceInfoList(server.getModelRoot()->userVoices, voices);
            for (const auto& voice : voices) server.removeContent(ContType_Voice, voice.contentNumber, true);
            emptied.insert(ContType_Voice);
        }
        for (const auto each : {ContType_Multi, ContType_Waveform, ContType_Arpeggio, ContType_Pattern,
                                ContType_Song, ContType_Remote}) {
            // Types that bring nothing keep what is stored. Waveforms that are added to the stored
            // ones go to free numbers, so nothing has to make room for them.
            if (!selectedEntries.contains(each) || (each == ContType_Waveform && !replacesWaveforms()))
                continue;
            // With a single destination only a type that owns voices is removed beforehand; a
            // multi or an arpeggio stays and is overwritten when the new one is loaded.
            if (isForAll())
                removeAll(std::span(&each, 1));
            else if (server.ownsVoices(each))
                removeRange(each, {destination, destination});
        }
    }
    for (const auto each : emptied) server.overwriteConfiguration(each, false);
}

// Looks without changing the map: the index operator would add an empty type, which load() would
// then count as a step and try to load. The reference holds until that type's entries are changed
// or taken.
const Server::LoadProjectParameter::Entries& Server::LoadProjectParameter::find(_ContType contentType) const {
    static const Entries none;
    const auto entries = selectedEntries.find(contentType);
    return entries == selectedEntries.end() ? none : entries->second;
}

// Moves the entries out together with their key; a type that isn't there gives an empty list.
Server::LoadProjectParameter::Entries Server::LoadProjectParameter::take(_ContType contentType) {
    auto entries = selectedEntries.extract(contentType);
    return entries ? std::move(entries.mapped()) : Entries{};
}

std::uint32_t Server::LoadProjectParameter::loadType(Server& server, _ContType contentType) {
    auto entries = take(contentType);
    // Asked before the loading, because the project file gets the list to change.
    const bool isEmpty = entries.empty();
    std::uint32_t result;
    if (contentType == ContType_Waveform)
        result = project->loadWaveData(entries, take(ContType_WaveImage));
    else if (contentType == ContType_Voice)
        result = project->loadVoiceData(entries, waveformNumberMap);
    else if (contentType == ContType_Performance)
        result = project->loadPerformanceData(entries);
    else
        result = project->loadContentData(contentType, entries);
    // Done after a failure too, as contents loaded before it are already in the store and its
    // catalogue.
    finishType(server, contentType, isEmpty);
    // Contents that found no place don't stop the load: the remaining types still come, and run()
    // tells the client at the end.
    if (result != ContRes_DoNothing) return result;
    hasLeftOut = true;
    return ContRes_Success;
}

// Writes the type's configuration and tells the clients that use it. It takes the lock itself, so
// it must be called after load() has let go of its own hold.
void Server::LoadProjectParameter::finishType(Server& server, _ContType contentType, bool isEmpty) {
    const std::lock_guard lock(*server.getEventPortManager());
    if (server.getModelRoot()->userTable(contentType)) server.overwriteConfiguration(contentType, false);
    switch (contentType) {
    case ContType_Waveform:
        server.notifyClient(cmsName, EvtTyp_PostLoadWaveform);
        break;
    case ContType_Arpeggio:
        server.notifyClient(cmsName, EvtTyp_PostLoadArpeggio);
        break;
    case ContType_Pattern:
    case ContType_Song:
        // Only noted here; run() sends one message for songs and patterns together.
        hasSequence = true;
        break;
    case ContType_System:
        if (systemType == LoadSystemType_Factory) server.initializeTessnetDriver();
        server.notifyClient(cmsName, EvtTyp_PostLoadSystem, payload(systemType));
        break;
    case ContType_Favorite:
        server.reloadFavoriteFile();
        break;
    case ContType_SongChain:
        server.notifyClient(mmsName, EvtTyp_PostLoadSongChain);
        break;
    case ContType_SeqChain:
        // A load of everything selects this type even if the file has none of it, and then no
        // message is sent.
        if (!isEmpty) server.notifyClient(mmsName, EvtTyp_PostLoadSeqChain);
        break;
    default:
        break;
    }
}

} // namespace ContSrv
