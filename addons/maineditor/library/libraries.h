/*
 * Makes the libraries through plain functions, so that callers need only know the base class
 * Library.
 */
#pragma once

class Library;
class MainEditorIEditorExtensions;

Library* makeLibraryVoice(MainEditorIEditorExtensions& mainWindow);
Library* makeLibraryArpeggio(MainEditorIEditorExtensions& mainWindow);
Library* makeLibraryWave(MainEditorIEditorExtensions& mainWindow);
Library* makeLibraryMulti(MainEditorIEditorExtensions& mainWindow);
