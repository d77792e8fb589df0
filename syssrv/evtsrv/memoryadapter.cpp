#include "syssrv/evtsrv/memoryadapter.h"

#include "base/ydebug.h"
#include "platform/environment.h"

#include <atomic>
#include <cstdlib>
#include <cstring>
#include <map>
#include <mutex>

namespace EvtSrv {

namespace {

using NamedBlock = std::shared_ptr<std::vector<std::uint8_t>>;

// Creating a name that exists opens what is there; without a name, every block is new. Whoever opens a block
// gets it as large as it is.
NamedBlock openNamedBlock(const std::string& name, std::uint32_t& size, bool create) {
    static std::mutex mutex;
    static std::map<std::string, std::weak_ptr<std::vector<std::uint8_t>>> blocks;

    if (name.empty() && create) return std::make_shared<std::vector<std::uint8_t>>(size);
    const std::lock_guard lock(mutex);
    std::erase_if(blocks, [](const auto& entry) { return entry.second.expired(); });
    const auto found = blocks.find(name);
    auto block = found == blocks.end() ? nullptr : found->second.lock();
    if (!block && create) {
        block = std::make_shared<std::vector<std::uint8_t>>(size);
        blocks[name] = block;
    }
    if (!block || (create && block->size() < size)) {
        BSTD::YDebug::dumpError("SharedMemoryAdapter:: failed : map memory [ size = %d key = %s ].\n",
                                static_cast<int>(size), name.c_str());
        return nullptr;
    }
    size = static_cast<std::uint32_t>(block->size());
    return block;
}

// The key with the digits 0 to 9 and a to w.
std::string nameOfKey(std::int32_t key) {
    std::string name;
    auto rest = static_cast<std::uint32_t>(key);
    do {
        name.insert(name.begin(), "0123456789abcdefghijklmnopqrstuvw"[rest % 33]);
        rest /= 33;
    } while (rest > 0);
    return name;
}

} // namespace

std::unique_ptr<MemoryAdapter> HeapMemoryAdapter::createSameKind() {
    return std::make_unique<HeapMemoryAdapter>();
}

std::uint8_t* HeapMemoryAdapter::mapMemory(std::uint32_t size, bool) {
    setSize(size);
    m_creator = true;
    m_memory = {static_cast<std::uint8_t*>(std::calloc(1, m_size)), std::free};
    return m_memory.get();
}

std::int32_t SharedMemoryAdapter::newKey() {
    static std::atomic<std::uint32_t> given = 0;
    return static_cast<std::int32_t>(processId() * 100 + given++);
}

std::unique_ptr<MemoryAdapter> SharedMemoryAdapter::createSameKind() {
    // The header of each block names the block that extends it, so that users who open a pool find its
    // extensions in the same order.
    std::int32_t key = 0;
    if (!m_memory) return std::make_unique<SharedMemoryAdapter>(newKey());
    if (m_creator) {
        key = newKey();
        std::memcpy(m_memory->data(), &key, sizeof key);
    } else {
        std::memcpy(&key, m_memory->data(), sizeof key);
    }
    return std::make_unique<SharedMemoryAdapter>(key);
}

std::uint8_t* SharedMemoryAdapter::mapMemory(std::uint32_t size, bool create) {
    setSize(size);
    m_creator = create;
    m_memory = openNamedBlock(nameOfKey(m_key), m_size, create);
    if (!m_memory) return nullptr;
    if (create) std::memcpy(m_memory->data(), &m_key, sizeof m_key);
    return m_memory->data();
}

std::unique_ptr<MemoryAdapter> MappedMemoryAdapter::createSameKind() {
    return std::make_unique<MappedMemoryAdapter>(std::string());
}

std::uint8_t* MappedMemoryAdapter::mapMemory(std::uint32_t size, bool create) {
    setSize(size);
    m_creator = create;
    m_memory = openNamedBlock(m_name, m_size, create);
    return m_memory ? m_memory->data() : nullptr;
}

} // namespace EvtSrv
