#pragma once

// Transfers of whole blocks of the instrument's data.
namespace Bulk {

enum class Error {
    None = 0,
    TimeOut = 1,
    CheckSum = 2,
    General = 3,
    FirmwareVersion = 4,
    NotConnected = 5, // no MIDI ports
    IncorrectHardware = 6,
    Busy = 7,
};

enum BulkType {
    BulkType_Mixing = 0, // the edited multi with its mixing voices
    BulkType_QuickSetups = 1,
    BulkType_System = 2,
    BulkType_MicroTunings = 3,
    BulkType_Voice = 4, // the edited voice
    BulkType_UserBank1 = 5,
    BulkType_UserBank2 = 6,
    BulkType_UserBank3 = 7,
    BulkType_UserBank4 = 8,
    BulkType_UserDrum = 9,
    BulkType_Favorites = 10,
    BulkType_AllFavorites = 11, // with those of the user's voices
    BulkType_MixingVoice = 12,  // never queued as a whole
    BulkType_ArpeggioNames = 13,
    BulkType_MultiNames = 14,
    BulkType_Current = 15, // Voice or Mixing, whichever is edited
    BulkType_None = 16,
};

} // namespace Bulk
