#include "console/zentraassistant.h"

void ZentraAssistant::registerParameterNames() {}
