/*
 * Packs the voices of a server and images of its models into the bytes of one project file, and
 * takes them apart again. For writing, make builds the catalogue in the constructor and then has
 * the file written, with writeModelDataChunk giving the bytes of each image by its number. For
 * reading, the constructor copies and checks the bytes, and isSound has to be asked before images
 * or load. The voices go through the content functions of ProjectFile and the images through the
 * table of names, so a type missing there is neither written nor read.
 */
#include "console/editorprojectfile.h"

#include "contsrv/results.h"
#include "contsrv/server.h"

#include <algorithm>
#include <limits>
#include <string>

using namespace ContSrv;

namespace {

struct ImageName {
    _ContType type;
    const char* name;
};
constexpr ImageName imageNames[] = {
    {ContType_MultiModel, "MultiModel"},
    {ContType_ArpeggioModel, "ArpeggioModel"},
    {ContType_VoiceModel, "VoiceModel"},
    {ContType_SystemModel, "SystemModel"},
    {ContType_EditorData, "EditorData"},
    {ContType_MicroTuningModel, "MicroTuningModel"},
    {ContType_VoiceModeMultiModel, "VoiceModeMultiModel"},
    {ContType_VoiceModeArpeggioModel, "VoiceModeArpeggioModel"},
    {ContType_VoiceModeVoiceModel, "VoiceModeVoiceModel"},
    {ContType_MasterEqModel, "MasterEqModel"},
    {ContType_MasterEffectModel, "MasterEffectModel"},
    {ContType_AdInsertionModel, "AdInsertionModel"},
    {ContType_AudioInputModel, "AudioInputModel"},
    {ContType_BypassModel, "BypassModel"},
    {ContType_FavoriteData, "FavoriteData"},
    {ContType_AdditionalCommonModel, "AdditionalCommonModel"},
    {ContType_AdditionalPartsModel, "AdditionalPartsModel"},
};

constexpr std::uint32_t projectId = 1;

QByteArray copyOf(const std::uint8_t* bytes, std::uint32_t size) {
    return {reinterpret_cast<const char*>(bytes), static_cast<qsizetype>(size)};
}

} // namespace

Data bufferOf(QByteArrayView bytes) {
    // Copies into a buffer of its own, so the bytes given needn't live longer than the call.
    Data buffer(OpenMode_ReadWrite, static_cast<std::uint32_t>(bytes.size()));
    std::ranges::copy(bytes, buffer.getData());
    return buffer;
}

QByteArray bytesOf(const Data& data) {
    return copyOf(data.getData(), data.getSize());
}

// Its readers know places of 31 bits.
QByteArray readProject(QIODevice& file) {
    // The header that Data adds has to fit below the limit as well. A larger file isn't read at
    // all and gives the same empty array as an empty one.
    constexpr qint64 largest = std::numeric_limits<std::int32_t>::max() - Data::HeaderSize;
    return file.bytesAvailable() <= largest ? file.readAll() : QByteArray();
}

// The buffer is a base in front of ProjectFile, so bytes and opened exist before their addresses
// are used. The data is checked only if the opening succeeded.
EditorProjectFile::EditorProjectFile(Server& server, const QByteArray& file)
    : ProjectFileBuffer{bufferOf(file), ContRes_Void},
      ProjectFile(&bytes, OpenMode_Read, &server, projectId, opened) {
    m_isSound = opened == ContRes_Success && checkData() == ContRes_Success;
}

// Keeps only a pointer to the images, which have to live until the file is written.
EditorProjectFile::EditorProjectFile(Server& server, const ModelImages& images)
    : ProjectFileBuffer{Data(), ContRes_Void},
      ProjectFile(&bytes, OpenMode_Write, &server, projectId, opened), m_written(&images) {
    std::vector<_ContentInfo> voices;
    server.getContentInfoList(ContType_Voice, voices);
    saveContentData(ContType_Voice, voices);
    for (const auto& [type, name] : imageNames) {
        const auto found = images.find(type);
        // An absent type gets no entry at all, which is how a reader knows that it is missing.
        if (found == images.end()) continue;
        EntryElement entry;
        entry.contentName = name;
        entry.fileName = std::string("::") + name;
        entry.firstMark = entry.secondMark = 0;
        entry.contentNumber = 0;
        for (const QByteArray& image : found->second) {
            entry.dataSize = static_cast<std::uint32_t>(image.size());
            // The entry is copied, so the same one serves for the next image with the number
            // raised: 16 voices are numbered 0 to 15.
            m_catalogue[type].entries.push_back(entry);
            ++entry.contentNumber;
        }
    }
}

QByteArray EditorProjectFile::make(Server& server, const ModelImages& images) {
    EditorProjectFile file(server, images);
    return file.writeVSFCubeFile() == ContRes_Success ? bytesOf(file.bytes) : QByteArray();
}

std::uint32_t EditorProjectFile::writeModelDataChunk(_ContType type, const EntryElement& element) {
    // The number given in the constructor is the place in the list of images.
    const QByteArray& image = m_written->at(type)[element.contentNumber];
    const auto written = tmpwrite(image.data(), 1, element.dataSize);
    return written == element.dataSize ? ContRes_Success : ContRes_WriteError;
}

std::vector<ProjectFile::EntryElement> EditorProjectFile::entries(_ContType type) {
    std::vector<EntryElement> entries;
    getEntryList(entries, type, ContentNumber_All);
    return entries;
}

// An entry that can't be reached gives an empty array rather than an error, so whoever uses the
// images has to check their sizes.
QByteArray EditorProjectFile::dataOf(const EntryElement& entry) {
    return seekToData(entry) == ContRes_Success
               ? copyOf(m_buffer->getCurrentPointer(entry.dataSize), entry.dataSize)
               : QByteArray();
}

std::optional<ModelImages> EditorProjectFile::images() {
    ModelImages images;
    for (const auto& imageName : imageNames) {
        for (const auto& entry : entries(imageName.type)) {
            auto& ofType = images[imageName.type];
            // The entries have to come in order from 0. A gap or a number that comes twice makes
            // the whole set fail, as later images would stand in the wrong places.
            if (entry.contentNumber != ofType.size()) return std::nullopt;
            ofType.push_back(dataOf(entry));
        }
    }
    return images;
}

bool EditorProjectFile::load(_ContType type, std::vector<EntryElement> contents) {
    const auto loaded = loadContentData(type, contents);
    // Contents left out still count as loaded, but are remembered, and a later complete load
    // doesn't clear that.
    m_hasLeftOut = m_hasLeftOut || loaded == ContRes_DoNothing;
    // Done after a failure too, since part of the contents may have arrived.
    m_server->overwriteConfiguration(type, true);
    return loaded == ContRes_Success || loaded == ContRes_DoNothing;
}
