#pragma once

#include "syssrv/evtsrv/memoryholder.h"

#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>

namespace ContSrv {

// Texts and numbers, as requests, replies and events hold them one after another.

template <typename T>
T readItem(EvtSrv::MemoryHolder& holder) {
    if constexpr (std::is_same_v<T, std::string>)
        return std::string(holder.readString());
    else if constexpr (std::is_same_v<T, bool>)
        return holder.read<std::uint8_t>() != 0;
    else
        return static_cast<T>(holder.read<std::uint32_t>());
}

template <typename Item>
void writeItem(EvtSrv::MemoryHolder& holder, const Item& item) {
    if constexpr (std::is_convertible_v<Item, std::string_view>)
        holder.writeString(item);
    else
        holder.write(item);
}

template <typename... Items>
EvtSrv::MemoryHolder payload(const Items&... items) {
    EvtSrv::MemoryHolder holder;
    (writeItem(holder, items), ...);
    return holder;
}

// Runs an operation with the arguments that the request holds, in their order.
template <typename Server, typename Result, typename... Arguments>
Result execute(Server& server, Result (Server::*operation)(Arguments...), EvtSrv::MemoryHolder& request) {
    std::tuple<std::decay_t<Arguments>...> arguments{readItem<std::decay_t<Arguments>>(request)...};
    return std::apply([&](const auto&... each) { return (server.*operation)(each...); }, arguments);
}

// The request's own buffer may be the one for the reply, so its items have been taken before.
template <typename... Items>
void answer(EvtSrv::MemoryHolder* reply, const Items&... items) {
    if (!reply) return;
    reply->clear();
    (writeItem(*reply, items), ...);
}

} // namespace ContSrv
