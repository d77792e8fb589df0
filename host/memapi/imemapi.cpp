/*
 * Nulls the shared cell on destruction; copies of MemAPIPointer keep it alive.
 */
#include "host/memapi/imemapi.h"

IMemAPI::IMemAPI() : m_self(std::make_shared<IMemAPI*>(this)) {}

IMemAPI::~IMemAPI() {
    *m_self = nullptr;
}
