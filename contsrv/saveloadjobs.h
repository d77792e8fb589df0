#pragma once

#include "contsrv/genericwavefile.h"
#include "contsrv/server.h"

namespace ContSrv {

// A job of the save/load thread, for the client that asked for it.
struct Server::Parameter {
    explicit Parameter(std::uint32_t clientPortIndex) : clientPortIndex(clientPortIndex) {}
    virtual ~Parameter() = default;

    // Of a load or save.
    virtual std::uint32_t getProjectId() const { return ProjectId_Void; }
    virtual void run(Server& server) = 0;

    std::uint32_t clientPortIndex; // a number of the server's own
};

struct Server::HostListParameter : Parameter {
    using Parameter::Parameter;
    void run(Server& server) override;
};

struct Server::SharedDirectoryListParameter : Parameter {
    using Parameter::Parameter;
    void run(Server& server) override;

    std::string host;
    std::string user;
    std::string password;
};

struct Server::FormatParameter : Parameter {
    using Parameter::Parameter;
    void run(Server& server) override;

    std::string devicePath;
    std::string mountPoint;
    StorageDevice::_FileSystem fileSystem;
    std::string label;
};

// Writes a project file, which sends its progress itself, with the contents that there are by then.
struct Server::SaveProjectParameter : Parameter {
    SaveProjectParameter(std::uint32_t clientPortIndex, std::unique_ptr<ProjectFile> project,
                         _SaveType type = SaveType_Void)
        : Parameter(clientPortIndex), project(std::move(project)), type(type) {}

    std::uint32_t getProjectId() const override { return project->getProjectId(); }
    void run(Server& server) override;

    std::unique_ptr<ProjectFile> project;
    _SaveType type; // SaveType_Void for a file that has its contents
};

// Writes the image of one keybank into a sample file.
struct Server::SaveWaveParameter : Parameter {
    SaveWaveParameter(std::uint32_t clientPortIndex, std::unique_ptr<GenericWaveFile> file,
                      std::uint32_t sourceWaveform, std::uint32_t keybankIndex)
        : Parameter(clientPortIndex), file(std::move(file)), sourceWaveform(sourceWaveform),
          keybankIndex(keybankIndex) {}

    std::uint32_t getProjectId() const override { return file->getProjectId(); }
    void run(Server& server) override;

    std::unique_ptr<GenericWaveFile> file;
    std::uint32_t sourceWaveform;
    std::uint32_t keybankIndex;
};

// Reads a sample file into the wave ids that were taken for it. The two values are the request's own.
struct Server::LoadWaveParameter : Parameter {
    LoadWaveParameter(std::uint32_t clientPortIndex, std::unique_ptr<GenericWaveFile> file,
                      std::uint32_t waveIdLeft, std::uint32_t waveIdRight, std::uint32_t destinationWaveform,
                      std::uint32_t value1, std::uint32_t value2)
        : Parameter(clientPortIndex), file(std::move(file)), waveIdLeft(waveIdLeft), waveIdRight(waveIdRight),
          destinationWaveform(destinationWaveform), value1(value1), value2(value2) {}

    std::uint32_t getProjectId() const override { return file->getProjectId(); }
    void run(Server& server) override;

    std::unique_ptr<GenericWaveFile> file;
    std::uint32_t waveIdLeft;
    std::uint32_t waveIdRight;
    std::uint32_t destinationWaveform;
    std::uint32_t value1;
    std::uint32_t value2;
};

} // namespace ContSrv
