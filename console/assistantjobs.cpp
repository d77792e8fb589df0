#include "console/zentraassistant.h"
#include "console/zentrabackend.h"

bool ZentraAssistant::readContent(QByteArray&, int, int) {
    return false;
}

bool ZentraAssistant::writeContent(const QString&, const QByteArray&, int, int) {
    return false;
}

bool ZentraAssistant::storePartVoice(int, int, int) {
    return false;
}

bool ZentraAssistant::storeVoice(int, int) {
    return false;
}

bool ZentraAssistant::initializeMixing(bool, bool, bool, std::bitset<16>, std::bitset<2>) {
    return false;
}

bool ZentraAssistant::initializePartVoice(int, bool, bool, bool, std::bitset<8>) {
    return false;
}

bool ZentraAssistant::initializeDrumKeys(int, bool, bool, bool, std::bitset<73>) {
    return false;
}

bool ZentraAssistant::reflectInitialMulti(int) {
    return false;
}

bool ZentraAssistant::storeMixing(int, int) {
    return false;
}
