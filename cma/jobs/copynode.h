#pragma once

#include "cma/jobtools/jobtools.h"
#include "contsrv/data.h"

#include <type_traits>

namespace CMA {

// Gives a node of the live models all that another node has. `read` is the operation that reads it from a
// content.
template <typename... Place>
void copyNode(JobTools& tools, ModelSrv::ModelNode& from, void (JobTools::*read)(ContSrv::Data*, Place...),
              std::type_identity_t<Place>... place) {
    ContSrv::Data record;
    tools.serializeDataFromOptionalNode(&record, &from);
    record.rewind();
    (tools.*read)(&record, place...);
}

} // namespace CMA
