#pragma once

#include "host/transport/mididriver.h"

#include <alsa/asoundlib.h>

// A port of the system's sequencer, by its numbers.
struct AlsaAddress {
    int client;
    int port;
    auto operator<=>(const AlsaAddress&) const = default;
};

// Waits until a device has taken what was sent, up to ten seconds. Nobody could open a port meanwhile if the
// client closed before its port.
struct AlsaCloser {
    void operator()(snd_seq_t* client) const {
        snd_seq_delete_simple_port(client, 0);
        snd_seq_close(client);
    }
};
using AlsaSequencer = std::unique_ptr<snd_seq_t, AlsaCloser>;

// A client of the sequencer. Null on a system without MIDI.
AlsaSequencer openAlsaSequencer();

// Each has a client of its own. Null when the port can't be had soon. Destroying them takes no time: the rest
// goes on by itself.
std::unique_ptr<MidiInput> openAlsaInput(AlsaAddress source, MidiDriver::Receiver receiver);
std::unique_ptr<MidiOutput> openAlsaOutput(AlsaAddress destination);

// See MidiDriver::isBusy.
bool isAlsaPortBusy(snd_seq_t* sequencer, AlsaAddress port);

// Gives the ports that are closing a while to finish.
void waitForClosingAlsaPorts();
