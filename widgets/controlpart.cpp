/*
 * Gives one proxy the binding and settings of another.
 */
#include "widgets/controlpart.h"

void bindLike(TMemProxy& part, const TMemProxy& whole) {
    part.disconnectMemAPI();
    // Read before the binding is overwritten, so that a filter already there is not installed
    // again.
    const bool filtersEvents = part.binding.filtersEvents;
    part.binding = whole.binding;
    part.binding.filtersEvents |= filtersEvents;
    part.setUndoEnable(whole.isUndoEnable());
    part.setNumDefaultKind(whole.numDefaultKind());
    auto* object = dynamic_cast<QObject*>(&part);
    if (object && part.binding.filtersEvents && !filtersEvents)
        object->installEventFilter(whole.binding.memAPI->MAPI_qself());
}
