#pragma once

#include "syssrv/evtsrv/memoryadapter.h"

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <utility>

namespace EvtSrv {

class MemoryHolder;

// A block of memory whose places are known by object ids, so that every user who opens it finds a value at
// the same id. A pool that runs full can extend itself: the ids of an extension follow its parent's.
//
// Space is zero-filled and comes in multiples of 4 bytes from offset 4 on, so nothing in a pool may need an
// alignment of 8.
class SONORAK_TARNSYSSRV_EXPORT MemoryPool {
public:
    static constexpr std::uint32_t NoId = 0xFFFFFFFF;

    static MemoryAdapter* HeapMemory();
    static MemoryAdapter* SharedMemory();
    static MemoryAdapter* SharedMemory(std::int32_t key);
    static MemoryAdapter* MappedMemory(const std::string& name);

    // Tells in a buffer how to open the pool's memory, and makes the adapter that does it.
    static void SerializeMemory(const MemoryPool* pool, MemoryHolder& holder);
    static MemoryAdapter* DeserializeMemory(MemoryHolder& holder);

    // Owns the adapter and maps its memory.
    MemoryPool(MemoryAdapter* adapter, std::uint32_t size, bool create, bool enableExtend,
               std::uint32_t idBegin);
    MemoryPool(const MemoryPool&) = delete;
    MemoryPool& operator=(const MemoryPool&) = delete;
    virtual ~MemoryPool() = default;

    // Reserve space, at a given id or anywhere; null when there is none.
    virtual void* allocateAt(std::uint32_t size, std::uint32_t id) = 0;
    virtual void* allocate(std::uint32_t size) = 0;
    virtual void reset() = 0;
    virtual void release(void* block) = 0;
    virtual void* reallocate(void* block, std::uint32_t size) = 0;

    std::uint32_t getId(const void* pointer) const;
    void* getPointer(std::uint32_t id) const;

protected:
    bool isEnablePointer(const void* pointer) const;
    bool isEnableId(std::uint32_t id) const { return id >= m_idBegin && id < m_idEnd; }
    std::uint32_t getObjectId(const void* pointer) const;
    std::uint8_t* getObjectPointer(std::uint32_t id) const { return m_memory + (id - m_idBegin); }
    std::uint32_t getMemorySize() const { return m_idEnd - m_idBegin; }
    std::uint32_t getIdBegin() const { return m_idBegin; }
    std::uint32_t getIdEnd() const { return m_idEnd; }
    bool isEnableExtend() const { return m_enableExtend; }
    std::uint32_t getExtendMemorySize() const;
    MemoryAdapter* getMemoryAdapter() const { return m_adapter.get(); }

    MemoryPool* extension() const { return m_extension.get(); }
    // The pool behind this one, made for a request of this size when there is none and extending is enabled.
    MemoryPool* extendFor(std::uint32_t size);
    void deleteExtendMemory() { m_extension.reset(); }

private:
    virtual std::unique_ptr<MemoryPool> createExtension(std::uint32_t size) = 0;

    std::unique_ptr<MemoryAdapter> m_adapter;
    std::uint8_t* m_memory = nullptr;
    std::uint32_t m_idBegin;
    std::uint32_t m_idEnd;
    bool m_enableExtend;
    std::unique_ptr<MemoryPool> m_extension;
};

// Only grows: released space is not used again.
class SONORAK_TARNSYSSRV_EXPORT StaticMemoryPool final : public MemoryPool {
public:
    StaticMemoryPool(MemoryAdapter* adapter, std::uint32_t size, bool create, bool enableExtend,
                     std::uint32_t idBegin);

    void* allocateAt(std::uint32_t size, std::uint32_t id) override;
    void* allocate(std::uint32_t size) override;
    void reset() override;
    void release(void*) override {}
    void* reallocate(void* block, std::uint32_t size) override;

private:
    std::unique_ptr<MemoryPool> createExtension(std::uint32_t size) override;

    std::uint32_t m_nextFreeId;
};

// Uses released space again. The blocks tile the pool, each with the free space behind it.
class SONORAK_TARNSYSSRV_EXPORT DynamicMemoryPool final : public MemoryPool {
public:
    DynamicMemoryPool(MemoryAdapter* adapter, std::uint32_t size, bool create, bool enableExtend,
                      std::uint32_t idBegin);

    void* allocateAt(std::uint32_t size, std::uint32_t id) override;
    void* allocate(std::uint32_t size) override;
    void reset() override;
    void release(void* block) override;
    void* reallocate(void* block, std::uint32_t size) override;

private:
    struct Block {
        std::uint32_t used;
        std::uint32_t free;
    };
    using Blocks = std::map<std::uint32_t, Block>;

    std::unique_ptr<MemoryPool> createExtension(std::uint32_t size) override;
    void* take(Blocks::iterator before, std::uint32_t id, std::uint32_t size);
    void setFree(Blocks::iterator block, std::uint32_t free);

    Blocks m_blocks;                                    // by id; the first always starts at the pool's begin
    std::multimap<std::uint32_t, std::uint32_t> m_free; // free size to the id of the block in front of it
};

} // namespace EvtSrv
