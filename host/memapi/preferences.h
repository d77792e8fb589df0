#pragma once

// The user's preferences by the numbers that settings and documents know them by.
namespace Preferences {

inline constexpr int deviceNumber = 0; // of the instrument, from 0

// The ports for notes, and those for System Exclusive: their ids and names.
inline constexpr int inputPort = 8;
inline constexpr int outputPort = 9;
inline constexpr int inputPortName = 11;
inline constexpr int outputPortName = 12;
inline constexpr int dataInputPort = 522;
inline constexpr int dataOutputPort = 523;
inline constexpr int dataInputPortName = 524;
inline constexpr int dataOutputPortName = 525;
inline constexpr int portChoice = 521; // 0: the ports of a USB device, 1: single ports, 2: a network
inline constexpr int deviceName = 526;

// What stands for the ports for notes where a network is chosen.
inline constexpr int networkSession = 527;
inline constexpr int networkInputPort = 532;
inline constexpr int networkOutputPort = 533;
inline constexpr int networkInputPortName = 534;
inline constexpr int networkOutputPortName = 535;

// What going online transfers, and whether the instrument's data come to the editor.
inline constexpr int synchronisesMaster = 538;
inline constexpr int masterToEditor = 539;
inline constexpr int synchronisesCurrent = 512;
inline constexpr int currentToEditor = 513;
inline constexpr int synchronisesVoices = 514;
inline constexpr int voicesToEditor = 515;
inline constexpr int startsAtOnce = 516; // without asking

inline constexpr int knobMode = 517;
inline constexpr int sliderMode = 518;
inline constexpr int spinButtonMode = 540;
inline constexpr int knobGuide = 520;
inline constexpr int informationShown = 519;
inline constexpr int velocityIsFixed = 530;
inline constexpr int fixedVelocity = 531;

inline constexpr int workingDirectory = 537;
inline constexpr int startMode = 567; // 0: a voice, else a multi

} // namespace Preferences
