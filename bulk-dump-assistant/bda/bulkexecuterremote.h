/*
 * Names the remote layouts and makes an executer type from each, by reference as template
 * argument.
 */
#pragma once

#include "bulk-dump-assistant/bda/bulkexecuter.h"

namespace BDA {

extern const BlockLayout remoteCommon;
extern const BlockLayout remoteController;

using BulkExecuterRemoteCommon = BulkExecuterOf<remoteCommon>;
using BulkExecuterRemoteController = BulkExecuterOf<remoteController>;

} // namespace BDA
