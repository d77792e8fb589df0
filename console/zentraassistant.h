#pragma once

#include "console/export.h"
#include "console/modelimages.h"
#include "modelservice/modelserviceassistant.h"

#include <QByteArray>
#include <QMap>
#include <QString>

#include <bitset>
#include <memory>
#include <span>
#include <string>

class CZentraBulkAssistant;
class UsersWork;
class ZentraIMemAPI;
struct ZentraBackEnd;

namespace CMA {
class Assistant;
}
namespace ContSrv {
class StationServer;
class Work;
} // namespace ContSrv
namespace EvtSrv {
class EventPortManager;
}

// The console's way to the instrument's back end, which it builds and owns: models, contents, jobs, files and
// bulk dumps.
//
// It takes no lock: callers hold the memory-API lock. Parts count from 0; what isn't there is answered with
// false, nothing or an empty text. Images are the bytes of a model; a write takes only one of the right size.
class SONORAK_CONSOLE_EXPORT ZentraAssistant final : public ModelServiceAssistant {
public:
    using Names = QMap<int, QString>;

    // The roots are those of the console's own contents. Starts with an initial multi.
    ZentraAssistant(ZentraIMemAPI* memAPI, const std::string& presetRoot, const std::string& userRoot);
    ~ZentraAssistant() override;

    void registerParameterNames() override;
    void setCurrent(const TMemLeaf& leaf, std::uint32_t value, bool force) override;
    std::optional<std::string> getParamName(const TMemLeaf& leaf) override;
    void setString(const TMemLeaf& leaf, const std::string& text) override;

    CMA::Assistant* instrument() const;
    ContSrv::Work* work() const;
    ContSrv::StationServer* server() const;
    EvtSrv::EventPortManager* manager() const;

    bool switchMode(int mode); // 0 for one voice, 5 for a multi
    bool selectCurrentMulti(int number);
    bool selectMultiNumber(int number);

    // Images of the edited programs. With the reference, the multi's first part names the edited voice.
    int multiDataSize() const;
    QByteArray readMultiData(bool withVoiceReference);
    bool writeMultiData(const QByteArray& data, bool withVoiceReference);
    // A multi of an older instrument has an equaliser for all of its parts, which this one has no place for.
    void giveMultiEqToParts();
    int multiPartDataSize() const;
    QByteArray readMultiPartData(int part);
    bool writeMultiPartData(const QByteArray& data, int part);
    int arpeggioDataSize() const;
    QByteArray readArpeggioData();
    bool writeArpeggioData(const QByteArray& data);
    int partArpeggioDataSize() const;
    QByteArray readPartArpeggioData(int part);
    bool writePartArpeggioData(const QByteArray& data, int part);
    int partArpeggioFlagsSize() const;
    QByteArray readPartArpeggioFlags(int part);
    bool writePartArpeggioFlags(const QByteArray& data, int part);
    int voiceDataSize() const;
    QByteArray readVoiceData(int part);
    bool writeVoiceData(const QByteArray& data, int part);

    int partOfVoiceModel(const ModelSrv::ModelPart* model) const; // -1 for any other model
    // The category of the effect type at this position of the node's list.
    int effectTypeNumber(ModelSrv::ModelPart* node, int position) const;

    // As if it had been received.
    bool programChange(int channel, int program);
    bool receiveSysEx(std::span<const std::uint8_t> message);

    // Voices are numbered by bank select and program; arpeggios of the user from 8192 on.
    QString voiceName(std::uint32_t number) const;
    QString arpeggioName(int number) const;
    QString waveformName(bool user, int number) const;
    // The last name of several also saves them.
    void setUserArpeggioName(int number, const QString& name, bool last);
    void setMultiName(int number, const QString& name, bool last);
    Names voiceNameList() const;
    Names arpeggioNameList() const;
    Names waveformNameList() const;
    Names multiNameList() const;
    Names templateNameList() const;
    // All that the user has stored.
    bool removeMultis();
    bool removeVoices();
    // In the voice's first category, and in its second.
    bool voiceFavoriteState(std::uint32_t number, bool& first, bool& second) const;
    bool setVoiceFavorite(std::uint32_t number, bool favorite);
    bool clearVoiceFavorites(bool announce);

    // The user's favourites among the presets.
    QByteArray readFavoriteFile() const;
    void writeFavoriteFile(const QByteArray& favorites);

    bool initializeMicroTuning(int tuning);
    bool initializeAllMicroTunings();
    bool initializeSystemEffects();
    bool setElementTypeCorrection(int part, int element, bool on);
    void reloadAllConfiguration();

    // Jobs on whole programs.
    QByteArray readContent(std::uint32_t number) const;
    bool isVoiceStored(int part) const;
    // All that the user has stored, to compare it.
    QByteArray readStoredVoices() const;
    // The last one of several also saves the catalogue.
    bool writeContent(const QString& name, const QByteArray& data, std::uint32_t number, bool last = true);
    // Whether the bytes fill a voice of this kind.
    bool isVoice(const QByteArray& data, bool drum) const;
    // Changes nothing else of the stored voice.
    bool renameVoice(std::uint32_t number, const QString& name);
    bool storePartVoice(int part, std::uint32_t number);
    bool storeVoice(std::uint32_t number); // the one that is edited alone
    bool initializeMixing(bool all, bool gm, bool common, std::bitset<16> parts, std::bitset<2> audioInputs);
    bool initializePartVoice(int part, bool all, bool waves, bool common, std::bitset<8> elements);
    bool initializeDrumKeys(int part, bool all, bool waves, bool common, std::bitset<73> keys);
    bool reflectInitialMulti(int templateNumber);

    // What documents hold beside the edited programs. Images are of the right numbers and sizes.
    ModelImages readSettings() const;
    void writeSettings(const ModelImages& images);

    CZentraBulkAssistant& bulk() const;

protected:
    std::string getParamNodeName(ModelSrv::ModelPart* node) override;

private:
    void nameNodes();
    void pairModes();

    bool writeImage(ModelSrv::ModelPart& part, const QByteArray& image);
    void announceFavorite(std::uint32_t number, bool favorite);
    UsersWork& usersWork() const;
    bool countStored(std::uint32_t number);
    Names contentNames(std::uint32_t type, int first) const;

    std::unique_ptr<ZentraBackEnd> m_backEnd;
};
