/*
 * Exports the factory that gives the host the effect panels' add-on.
 */
#include "addons/effectpanels/panels.h"

extern "C" Q_DECL_EXPORT IGenericEditorPluginInterface* zentra_factory() {
    return Panels::makeAddOn(Panels::SONORAK_PANEL);
}
