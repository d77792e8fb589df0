#pragma once

class CEditor;
class KeyboardPanel;
class Library;
class MainEditorIEditorExtensions;
class Mixer;
class ScreenHost;
enum class LibraryKind;

// Makes the screen, mixer or library of a class. What has no class of its own yet is an empty page.
CEditor* makeScreen(const char* name, ScreenHost& host);
Mixer* makeMixer(const char* name, MainEditorIEditorExtensions& mainWindow);
KeyboardPanel* makeKeyboard(MainEditorIEditorExtensions& mainWindow);
Library* makeLibrary(LibraryKind kind, MainEditorIEditorExtensions& mainWindow); // null while there is none
