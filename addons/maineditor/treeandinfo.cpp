#include "addons/maineditor/treeandinfo.h"

#include "widgets/clabeldisplay.h"
#include "widgets/conoffbutton.h"

TreeAndInfo::TreeAndInfo(QWidget& parent, MainEditorIEditorExtensions&) : CBgFrame(&parent) {
    resize(203, 540);
    slideButton()->setGeometry(9, 4, 25, 25);
    information()->setGeometry(21, 453, 173, 77);
}
void TreeAndInfo::setMemAPI(ZentraIMemAPI*) {}
void TreeAndInfo::refresh() {}
void TreeAndInfo::saveState(QDataStream& stream) const {
    for (int i = 0; i < 13; ++i) stream << qint32(0);
}
void TreeAndInfo::restoreState(QDataStream& stream) {
    qint32 value;
    for (int i = 0; i < 13; ++i) stream >> value;
}
bool TreeAndInfo::canCopy() const {
    return false;
}
bool TreeAndInfo::canPaste() const {
    return false;
}
void TreeAndInfo::copy() {}
void TreeAndInfo::paste() {}
COnOffButton* TreeAndInfo::slideButton() const {
    static QPointer<COnOffButton> b;
    if (!b) {
        b = new COnOffButton(const_cast<TreeAndInfo*>(this));
        b->setCheckable(true);
    }
    return b;
}
CLabelDisplay* TreeAndInfo::information() const {
    static QPointer<CLabelDisplay> b;
    if (!b) {
        b = new CLabelDisplay(const_cast<TreeAndInfo*>(this));
        b->setForegroundColor(QColor(255, 102, 102));
    }
    return b;
}
void TreeAndInfo::setMultiCommon() {}
void TreeAndInfo::setPart(int) {}
void TreeAndInfo::setADTessnet(int) {}
void TreeAndInfo::compareMode(bool) {}
void TreeAndInfo::voiceMode(bool) {}
void TreeAndInfo::arpeggioLibraryOpen(bool) {}
void TreeAndInfo::waveLibraryOpen(bool, int) {}
