#pragma once

#include "syssrv/export.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace EvtSrv {

// Provides the block of memory that a pool hands out. A block starts with 4 bytes that belong to the adapter.
class SONORAK_TARNSYSSRV_EXPORT MemoryAdapter {
public:
    static constexpr std::uint32_t HeaderSize = 4;

    MemoryAdapter() = default;
    MemoryAdapter(const MemoryAdapter&) = delete;
    MemoryAdapter& operator=(const MemoryAdapter&) = delete;
    virtual ~MemoryAdapter() = default;

    // 1 heap, 2 shared, 3 mapped.
    virtual std::uint32_t getMemoryKind() const { return 0; }
    // An adapter of the same kind, not mapped yet, for an extension of the pool.
    virtual std::unique_ptr<MemoryAdapter> createSameKind() = 0;
    // Provides a zero-filled block of at least this size and the header, or opens an existing one; null when
    // that fails.
    virtual std::uint8_t* mapMemory(std::uint32_t size, bool create) = 0;

    // This side made the memory, keeps the records of what is allocated, and may free.
    bool isCreator() const { return m_creator; }
    std::uint32_t getSize() const { return m_size; }

protected:
    void setSize(std::uint32_t size) { m_size = (size + HeaderSize + 4095) & ~4095u; }

    bool m_creator = true;
    std::uint32_t m_size = 0;
};

class SONORAK_TARNSYSSRV_EXPORT HeapMemoryAdapter final : public MemoryAdapter {
public:
    std::uint32_t getMemoryKind() const override { return 1; }
    std::unique_ptr<MemoryAdapter> createSameKind() override;
    std::uint8_t* mapMemory(std::uint32_t size, bool create) override;

private:
    std::unique_ptr<std::uint8_t, void (*)(void*)> m_memory{nullptr, nullptr};
};

// Memory that several users of this process open by a number, or by a name. It lives as long as one of them
// has it mapped.
class SONORAK_TARNSYSSRV_EXPORT SharedMemoryAdapter final : public MemoryAdapter {
public:
    explicit SharedMemoryAdapter(std::int32_t key) : m_key(key) {}
    static std::int32_t newKey();

    std::uint32_t getMemoryKind() const override { return 2; }
    std::unique_ptr<MemoryAdapter> createSameKind() override;
    std::uint8_t* mapMemory(std::uint32_t size, bool create) override;
    std::int32_t getKey() const { return m_key; }

private:
    std::int32_t m_key;
    std::shared_ptr<std::vector<std::uint8_t>> m_memory;
};

class SONORAK_TARNSYSSRV_EXPORT MappedMemoryAdapter final : public MemoryAdapter {
public:
    explicit MappedMemoryAdapter(std::string name) : m_name(std::move(name)) {}

    std::uint32_t getMemoryKind() const override { return 3; }
    std::unique_ptr<MemoryAdapter> createSameKind() override;
    std::uint8_t* mapMemory(std::uint32_t size, bool create) override;
    const std::string& getName() const { return m_name; }

private:
    std::string m_name;
    std::shared_ptr<std::vector<std::uint8_t>> m_memory;
};

} // namespace EvtSrv
