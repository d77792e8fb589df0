/*
 * Hands out places in a mapped block of memory and translates between pointers and ids, which
 * count bytes from the pool's first id. A pool that runs full passes requests to one extension,
 * which can be extended in turn, so lookups and requests walk down a chain. The static pool moves
 * one counter forward; the dynamic pool keeps its blocks in a map by id and the free space behind
 * them in a second map by size. This bookkeeping lives in the pool object, not in the mapped
 * memory, so two pools opened on the same memory don't see each other's allocations.
 */
#include "syssrv/evtsrv/memorypool.h"

#include "base/ydebug.h"
#include "syssrv/evtsrv/memoryholder.h"

#include <algorithm>
#include <cstring>
#include <limits>

namespace EvtSrv {

namespace {

// Caps only the size a pool chooses itself: a single request above it still gets an extension of
// its own size.
constexpr std::uint32_t MaximumExtension = 65536;

// Rounds up to a multiple of 4. A size that would wrap stays as large as it is and fits nowhere.
constexpr std::uint32_t aligned(std::uint32_t size) {
    return size > std::numeric_limits<std::uint32_t>::max() - 3 ? size : (size + 3) & ~3u;
}

} // namespace

MemoryAdapter* MemoryPool::HeapMemory() {
    return new HeapMemoryAdapter;
}

MemoryAdapter* MemoryPool::SharedMemory() {
    return new SharedMemoryAdapter(SharedMemoryAdapter::newKey());
}

MemoryAdapter* MemoryPool::SharedMemory(std::int32_t key) {
    return new SharedMemoryAdapter(key);
}

MemoryAdapter* MemoryPool::MappedMemory(const std::string& name) {
    return new MappedMemoryAdapter(name);
}

// The kind comes first, then the key or the name, and DeserializeMemory reads them in the same
// order. Heap memory writes its kind alone, and the reader makes heap memory of its own for it.
void MemoryPool::SerializeMemory(const MemoryPool* pool, MemoryHolder& holder) {
    const auto* adapter = pool->getMemoryAdapter();
    holder.write(adapter->getMemoryKind());
    if (const auto* shared = dynamic_cast<const SharedMemoryAdapter*>(adapter))
        holder.write(shared->getKey());
    if (const auto* mapped = dynamic_cast<const MappedMemoryAdapter*>(adapter))
        holder.writeString(mapped->getName());
}

MemoryAdapter* MemoryPool::DeserializeMemory(MemoryHolder& holder) {
    switch (holder.read<std::uint32_t>()) {
    case 2:
        return SharedMemory(holder.read<std::int32_t>());
    case 3:
        return MappedMemory(std::string(holder.readString()));
    default:
        return HeapMemory();
    }
}

MemoryPool::MemoryPool(MemoryAdapter* adapter, std::uint32_t size, bool create, bool enableExtend,
                       std::uint32_t idBegin)
    : m_adapter(adapter), m_idBegin(idBegin), m_idEnd(idBegin), m_enableExtend(enableExtend) {
    if (auto* block = adapter->mapMemory(size, create)) {
        m_memory = block + MemoryAdapter::HeaderSize;
        // The end follows from the size the adapter reports, not from the one asked for. When
        // mapping fails it stays at idBegin: no id is valid then, and requests can only go to an
        // extension.
        m_idEnd = idBegin + adapter->getSize() - MemoryAdapter::HeaderSize;
    } else {
        BSTD::YDebug::dumpError("MemoryPool:: failed : create memory [ size = %d ].\n",
                                static_cast<int>(adapter->getSize()));
    }
}

std::uint32_t MemoryPool::getId(const void* pointer) const {
    for (const auto* pool = this; pool; pool = pool->extension())
        if (pool->isEnablePointer(pointer)) return pool->getObjectId(pointer);
    return NoId;
}

void* MemoryPool::getPointer(std::uint32_t id) const {
    for (const auto* pool = this; pool; pool = pool->extension())
        if (pool->isEnableId(id)) return pool->getObjectPointer(id);
    return nullptr;
}

bool MemoryPool::isEnablePointer(const void* pointer) const {
    const auto* byte = static_cast<const std::uint8_t*>(pointer);
    // std::less orders pointers into unrelated blocks too, where a plain < has no specified
    // result.
    return m_memory && !std::less<>()(byte, m_memory) && std::less<>()(byte, m_memory + getMemorySize());
}

std::uint32_t MemoryPool::getObjectId(const void* pointer) const {
    return m_idBegin + static_cast<std::uint32_t>(static_cast<const std::uint8_t*>(pointer) - m_memory);
}

std::uint32_t MemoryPool::getExtendMemorySize() const {
    // A pool of 1000 bytes gets an extension of 2000, one of 40000 gets 65536 instead of 80000.
    return std::min(2 * getMemorySize(), MaximumExtension);
}

MemoryPool* MemoryPool::extendFor(std::uint32_t size) {
    if (!m_extension && m_enableExtend && size <= std::numeric_limits<std::int32_t>::max()) {
        auto extension = createExtension(std::max(getExtendMemorySize(), size));
        // An extension whose memory couldn't be mapped has size 0 and is dropped again, so the
        // next request makes a new attempt.
        if (extension->getMemorySize() >= size) m_extension = std::move(extension);
    }
    return m_extension.get();
}

StaticMemoryPool::StaticMemoryPool(MemoryAdapter* adapter, std::uint32_t size, bool create, bool enableExtend,
                                   std::uint32_t idBegin)
    : MemoryPool(adapter, size, create, enableExtend, idBegin), m_nextFreeId(idBegin) {}

std::unique_ptr<MemoryPool> StaticMemoryPool::createExtension(std::uint32_t size) {
    auto* adapter = getMemoryAdapter();
    return std::make_unique<StaticMemoryPool>(adapter->createSameKind().release(), size, adapter->isCreator(),
                                              true, getIdEnd());
}

void* StaticMemoryPool::allocate(std::uint32_t size) {
    if (size == 0) return nullptr;
    // Once there is an extension, the rest of this pool stays unused. The size is compared before
    // rounding, so a block may fill a last piece shorter than 4 bytes: with the end at 10 and the
    // counter at 8, a request for 2 fits, and the counter stops at 10 instead of 12.
    if (!extension() && size <= getIdEnd() - m_nextFreeId) {
        auto* block = getObjectPointer(m_nextFreeId);
        m_nextFreeId = std::min(m_nextFreeId + aligned(size), getIdEnd());
        return block;
    }
    auto* next = extendFor(size);
    return next ? next->allocate(size) : nullptr;
}

void* StaticMemoryPool::allocateAt(std::uint32_t size, std::uint32_t id) {
    if (size == 0) return nullptr;
    if (!isEnableId(id)) return extension() ? extension()->allocateAt(size, id) : nullptr;
    if (id < m_nextFreeId) return nullptr;
    // The space skipped between the counter and the id is lost until reset(). The id is rounded up
    // too: 10 becomes 12.
    m_nextFreeId = std::min(aligned(id), getIdEnd());
    return allocate(size);
}

void StaticMemoryPool::reset() {
    deleteExtendMemory();
    if (getMemoryAdapter()->isCreator() && m_nextFreeId > getIdBegin())
        std::memset(getObjectPointer(getIdBegin()), 0, m_nextFreeId - getIdBegin());
    m_nextFreeId = getIdBegin();
}

void* StaticMemoryPool::reallocate(void* block, std::uint32_t size) {
    if (size == 0) return nullptr;
    if (!block) return allocate(size);
    if (!isEnablePointer(block)) return extension() ? extension()->reallocate(block, size) : nullptr;
    const auto id = getObjectId(block);
    // Must be found out before allocate() moves the counter.
    const bool allocated = id < m_nextFreeId;
    auto* moved = allocate(size);
    // The old block's length isn't recorded, so the new size decides how much is copied, up to the
    // pool's end. The ranges may overlap: a block at 0 that grows from 8 to 16 bytes moves to 8,
    // and bytes 0 to 15 go to 8 to 23.
    if (moved && allocated) std::memmove(moved, block, std::min(size, getIdEnd() - id));
    return moved;
}

DynamicMemoryPool::DynamicMemoryPool(MemoryAdapter* adapter, std::uint32_t size, bool create,
                                     bool enableExtend, std::uint32_t idBegin)
    : MemoryPool(adapter, size, create, enableExtend, idBegin) {
    // An empty block at the pool's begin owns all the free space at first. It is never erased, so
    // each id in the pool has a block at or before it.
    setFree(m_blocks.emplace(getIdBegin(), Block{}).first, getMemorySize());
}

std::unique_ptr<MemoryPool> DynamicMemoryPool::createExtension(std::uint32_t size) {
    auto* adapter = getMemoryAdapter();
    return std::make_unique<DynamicMemoryPool>(adapter->createSameKind().release(), size,
                                               adapter->isCreator(), true, getIdEnd());
}

void* DynamicMemoryPool::allocate(std::uint32_t size) {
    if (size == 0) return nullptr;
    // The smallest free space that suffices is taken: of 8, 16 and 40 free bytes, a request for
    // 10, rounded to 12, gets the 16.
    const auto fitting = m_free.lower_bound(aligned(size));
    if (fitting == m_free.end()) {
        auto* next = extendFor(size);
        return next ? next->allocate(size) : nullptr;
    }
    const auto before = m_blocks.find(fitting->second);
    return take(before, before->first + before->second.used, aligned(size));
}

void* DynamicMemoryPool::allocateAt(std::uint32_t size, std::uint32_t id) {
    if (size == 0) return nullptr;
    if (!isEnableId(id)) {
        auto* next = extendFor(size);
        return next ? next->allocateAt(size, id) : nullptr;
    }
    // Only the creator keeps account of given ids; another user just gets the address of what lies
    // there.
    if (!getMemoryAdapter()->isCreator()) return getObjectPointer(id);
    const auto before = std::prev(m_blocks.upper_bound(id));
    const auto usedEnd = before->first + before->second.used;
    // With a block of 16 used bytes at 0 and 84 free behind it, 8 bytes at id 40 need 24 + 8 = 32
    // and fit. take() then leaves 24 free in front of the new block and 52 behind it. The 64-bit
    // sum can't wrap.
    if (id < usedEnd || std::uint64_t{id - usedEnd} + aligned(size) > before->second.free) return nullptr;
    return take(before, id, aligned(size));
}

// Makes a block in the free space behind another. The pool's first block may be empty: then the new one can
// start where it starts, and takes its place.
void* DynamicMemoryPool::take(Blocks::iterator before, std::uint32_t id, std::uint32_t size) {
    const auto gap = id - (before->first + before->second.used);
    const auto rest = before->second.free - gap - size;
    // Comes before the new block's entry, because both can be the same block: the empty first one
    // is then found again by try_emplace, and its free space is set a second time, to the rest.
    setFree(before, gap);
    const auto block = m_blocks.try_emplace(id).first;
    block->second.used = size;
    setFree(block, rest);
    return getObjectPointer(id);
}

void DynamicMemoryPool::setFree(Blocks::iterator block, std::uint32_t free) {
    const auto [first, last] = m_free.equal_range(block->second.free);
    // Several blocks can have the same amount of free space, so the entry is picked by its id. A
    // block without free space has no entry. Changing the amount only here keeps both maps in
    // agreement.
    const auto entry = std::find_if(first, last, [&](const auto& e) { return e.second == block->first; });
    if (entry != last) m_free.erase(entry);
    block->second.free = free;
    if (free > 0) m_free.emplace(free, block->first);
}

void DynamicMemoryPool::reset() {
    deleteExtendMemory();
    if (getMemoryAdapter()->isCreator() && getMemorySize() > 0)
        std::memset(getObjectPointer(getIdBegin()), 0, getMemorySize());
    m_blocks.clear();
    m_free.clear();
    setFree(m_blocks.emplace(getIdBegin(), Block{}).first, getMemorySize());
}

void DynamicMemoryPool::release(void* pointer) {
    if (!getMemoryAdapter()->isCreator() || !pointer) return;
    if (!isEnablePointer(pointer)) {
        if (extension()) extension()->release(pointer);
        return;
    }
    // Only the start of a block is accepted; a pointer into its middle changes nothing.
    const auto block = m_blocks.find(getObjectId(pointer));
    if (block == m_blocks.end()) return;
    const auto [used, free] = block->second;
    // Keeps the promise that space is handed out zero-filled.
    std::memset(pointer, 0, used);
    if (block == m_blocks.begin()) {
        block->second.used = 0;
        setFree(block, used + free);
        return;
    }
    // Removes the entry from m_free before the block goes, or it would name an id that no longer
    // exists. The block in front then takes over everything: with 4 bytes free, it has 32 after a
    // block of 16 used and 12 free bytes is released.
    setFree(block, 0);
    const auto before = std::prev(m_blocks.erase(block));
    setFree(before, before->second.free + used + free);
}

void* DynamicMemoryPool::reallocate(void* pointer, std::uint32_t size) {
    if (size == 0) {
        release(pointer);
        return nullptr;
    }
    if (!pointer) return allocate(size);
    if (!isEnablePointer(pointer)) return extension() ? extension()->reallocate(pointer, size) : nullptr;
    const auto block = m_blocks.find(getObjectId(pointer));
    if (block == m_blocks.end()) return allocate(size);

    const auto [used, free] = block->second;
    // The block stays in place while the free space behind it suffices: 16 used and 20 free bytes
    // can become 32 used and 4 free. Otherwise it moves, and if there is no room anywhere, the old
    // block stays valid and unchanged.
    if (std::uint64_t{used} + free < aligned(size)) {
        auto* moved = allocate(size);
        if (!moved) return nullptr;
        std::memcpy(moved, pointer, used);
        release(pointer);
        return moved;
    }
    if (aligned(size) < used)
        std::memset(static_cast<std::uint8_t*>(pointer) + aligned(size), 0, used - aligned(size));
    block->second.used = aligned(size);
    setFree(block, used + free - aligned(size));
    return pointer;
}

} // namespace EvtSrv
