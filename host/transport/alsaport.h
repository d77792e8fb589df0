#pragma once

#include "host/transport/mididriver.h"

#include <alsa/asoundlib.h>

// A port of the system's sequencer, by its numbers.
struct AlsaAddress {
    int client;
    int port;
};

struct AlsaCloser {
    void operator()(snd_seq_t* client) const { snd_seq_close(client); }
};
using AlsaSequencer = std::unique_ptr<snd_seq_t, AlsaCloser>;

// A client of the sequencer. Null on a system without MIDI.
AlsaSequencer openAlsaSequencer();

// Each has a client of its own. Null when the port can't be had.
std::unique_ptr<MidiInput> openAlsaInput(AlsaAddress source, MidiDriver::Receiver receiver);
std::unique_ptr<MidiOutput> openAlsaOutput(AlsaAddress destination);
