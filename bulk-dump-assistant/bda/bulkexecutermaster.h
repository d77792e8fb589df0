/*
 * Declares the two layouts of a master and makes an executer type from each.
 */
#pragma once

#include "bulk-dump-assistant/bda/bulkexecuter.h"

namespace BDA {

extern const BlockLayout masterCommon;
extern const BlockLayout masterZone;

using BulkExecuterMasterCommon = BulkExecuterOf<masterCommon>;
using BulkExecuterMasterZone = BulkExecuterOf<masterZone>;

} // namespace BDA
