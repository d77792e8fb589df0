#pragma once

class MainEditorIEditorExtensions;
class Mixer;

enum class MixerKind { parts, voice, audioInputs };

// The compact or the extended mixer.
Mixer* makeMixer(MixerKind kind, bool extended, MainEditorIEditorExtensions& mainWindow);
