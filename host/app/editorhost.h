#pragma once

#include "host/qtplugserver/hostplugin.h"
#include "host/transport/midihost.h"

#include <QTimer>
#include <QWidget>

#include <memory>

class EditorWindow;
class IMemAPI;

// A host for nothing but the editor: it loads the plug-in, shows its page in a window of its own and joins it
// with the MIDI ports of a driver. One application object has to be there before, and outlives it.
class EditorHost {
public:
    explicit EditorHost(std::shared_ptr<MidiDriver> driver);
    ~EditorHost();

    // From the opening of the window until the user has closed it, or exit() of the application. Answers the
    // exit code of the program.
    int run();

    // While it runs.
    IMemAPI* memAPI() const;
    QWidget& window() const;

private:
    class Services;

    QString open();
    void offerSynchronisation();
    void close();

    const ComPtr<MidiHost> m_midi;
    const ComPtr<Services> m_services;
    std::unique_ptr<EditorWindow> m_window;
    ComPtr<IMPInitialise> m_plugin;
    ComPtr<IPropertyPage> m_page;
    QTimer m_portCheck;
};
