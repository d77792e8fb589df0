/*
 * Checks that memory pools hand out zeroed, separate blocks and name them by ids that hold across
 * pools. A block is found by its address or by its id, which counts bytes from the pool's first id
 * and runs on through extensions. The static pool is tested for allocating only, the dynamic one
 * also for releasing and resizing. Pools on heap, shared and mapped memory go through the same
 * checks, and a second pool can open the memory of the first from a serialized description.
 */
#include "syssrv/evtsrv/memoryholder.h"
#include "syssrv/evtsrv/memorypool.h"

#include <gtest/gtest.h>

#include <cstring>
#include <random>

namespace {

using EvtSrv::DynamicMemoryPool;
using EvtSrv::MemoryHolder;
using EvtSrv::MemoryPool;
using EvtSrv::StaticMemoryPool;

TEST(MemoryPool, GivesIdsThatFindTheirPlacesAgain) {
    // The flags say that this pool creates its memory and that it may not extend itself; the last
    // argument is the id of its first byte.
    StaticMemoryPool pool(MemoryPool::HeapMemory(), 1000, true, false, 100);
    void* first = pool.allocate(10);
    void* second = pool.allocate(1);
    EXPECT_EQ(pool.getId(first), 100u);
    // Sizes are rounded up to multiples of four, so the 10 bytes at 100 take 12 and the next block
    // starts at 112.
    EXPECT_EQ(pool.getId(second), 112u);
    EXPECT_EQ(pool.getPointer(112), second);
    EXPECT_EQ(pool.getPointer(100 + 4092), nullptr) << "1000 bytes are mapped as 4096 with a header of 4";
    EXPECT_EQ(pool.getId(&pool), MemoryPool::NoId);
    EXPECT_EQ(pool.allocateAt(8, 112), nullptr) << "taken already";
    // 201 is no multiple of four and is moved up to 204.
    EXPECT_EQ(pool.getId(pool.allocateAt(8, 201)), 204u);
    EXPECT_EQ(pool.allocate(5000), nullptr) << "it may not extend itself";
}

TEST(MemoryPool, ExtendsItselfForWhateverIsAsked) {
    StaticMemoryPool small(MemoryPool::HeapMemory(), 4000, true, true, 0);
    DynamicMemoryPool dynamic(MemoryPool::HeapMemory(), 4000, true, true, 0);
    auto* const key = MemoryPool::SharedMemory();
    DynamicMemoryPool other(MemoryPool::SharedMemory(), 4000, true, true, 0);
    DynamicMemoryPool shared(key, 4000, true, true, 0);
    DynamicMemoryPool mapped(MemoryPool::MappedMemory("values"), 4000, true, true, 0);
    std::vector<void*> blocks;
    for (MemoryPool* pool : std::initializer_list<MemoryPool*>{&small, &dynamic, &other, &shared, &mapped}) {
        // A pool of 4000 is mapped as 4096 bytes, 4 of them header, so this can't fit and the
        // first block of the extension gets id 4092.
        void* large = pool->allocate(100000); // more than an extension has by its rule
        ASSERT_NE(large, nullptr);
        EXPECT_EQ(pool->getId(large), 4092u) << "ids go on where the first pool ends";
        EXPECT_EQ(pool->getPointer(4092), large);
        std::memset(large, 1, 100000);
        blocks.push_back(large);
        blocks.push_back(pool->allocate(100000));
    }
    // Sorting brings equal addresses together, where adjacent_find can see them.
    std::sort(blocks.begin(), blocks.end());
    EXPECT_EQ(std::adjacent_find(blocks.begin(), blocks.end()), blocks.end()) << "none is given twice";
}

TEST(DynamicMemoryPool, UsesReleasedSpaceAgainAndCleansIt) {
    DynamicMemoryPool pool(MemoryPool::HeapMemory(), 4000, true, false, 0);
    void* first = pool.allocate(10);
    void* second = pool.allocate(20);
    void* third = pool.allocate(30);
    std::memset(second, 0xEE, 20);
    pool.release(second);
    EXPECT_EQ(pool.allocate(20), second);
    EXPECT_EQ(*static_cast<int*>(second), 0);
    pool.release(first);
    // The 10 bytes released had taken 12, so a request for 12 fits exactly.
    EXPECT_EQ(pool.allocate(12), first) << "the first block keeps its place";
    pool.release(static_cast<char*>(third) + 4);
    EXPECT_NE(pool.allocate(30), third) << "what isn't the start of a block is not released";
}

TEST(DynamicMemoryPool, MovesABlockThatOutgrowsItsPlace) {
    DynamicMemoryPool pool(MemoryPool::HeapMemory(), 4000, true, false, 0);
    auto* block = static_cast<char*>(pool.allocate(8));
    // The text and its zero fill all 8 bytes, and the block allocated next stands right behind, so
    // growing to 40 means moving and copying.
    std::strcpy(block, "content");
    pool.allocate(8);
    auto* moved = static_cast<char*>(pool.reallocate(block, 40));
    ASSERT_NE(moved, nullptr);
    EXPECT_NE(moved, block);
    EXPECT_STREQ(moved, "content");
    EXPECT_EQ(pool.reallocate(moved, 8), moved);
    // More than the 4096 bytes of a pool that can't extend itself. The null must not cost the
    // caller the old block.
    EXPECT_EQ(pool.reallocate(moved, 8000), nullptr);
    EXPECT_STREQ(moved, "content") << "a block that can't grow stays as it is";
}

TEST(DynamicMemoryPool, NeverGivesABytesTwice) {
    DynamicMemoryPool pool(MemoryPool::HeapMemory(), 20000, true, false, 0);
    // A fixed seed makes each run take the same steps, so a failure can be repeated.
    std::mt19937 random(1);
    std::map<std::uint8_t*, std::uint32_t> blocks;
    for (int step = 0; step < 5000; ++step) {
        if (!blocks.empty() && random() % 2) {
            const auto block = std::next(blocks.begin(), random() % blocks.size());
            pool.release(block->first);
            blocks.erase(block);
            continue;
        }
        const auto size = static_cast<std::uint32_t>(1 + random() % 300);
        auto* memory = static_cast<std::uint8_t*>(pool.allocate(size));
        // The pool may be full or too broken up for this size; that is no failure here.
        if (!memory) continue;
        ASSERT_TRUE(std::all_of(memory, memory + size, [](auto byte) { return byte == 0; }));
        std::memset(memory, 0xEE, size);
        // The map is ordered by address, so comparing with the neighbours on both sides is enough
        // to rule out an overlap with any block.
        const auto next = blocks.lower_bound(memory);
        ASSERT_TRUE(next == blocks.end() || memory + size <= next->first);
        ASSERT_TRUE(next == blocks.begin() || std::prev(next)->first + std::prev(next)->second <= memory);
        blocks.emplace(memory, size);
    }
    for (const auto& [memory, size] : blocks) pool.release(memory);
    // Fails unless released neighbours are joined, as the largest block handed out before had 300
    // bytes.
    EXPECT_NE(pool.allocate(20000), nullptr) << "all that was released is one piece again";
}

TEST(MemoryPool, IsOpenedByItsDescription) {
    DynamicMemoryPool server(MemoryPool::SharedMemory(), 4000, true, true, 0);
    auto* value = static_cast<int*>(server.allocate(4));
    auto* extended = static_cast<int*>(server.allocate(50000));
    MemoryHolder description;
    MemoryPool::SerializeMemory(&server, description);
    // Writing the description left the cursor at its end.
    description.rewind();
    DynamicMemoryPool client(MemoryPool::DeserializeMemory(description), 4000, false, true, 0);

    *value = 1;
    *extended = 2;
    // Addresses of the server mean nothing to the client, so a place is passed on as its id. The
    // client asks for 4 bytes there and gets its own pointer to the same memory.
    const auto at = [&](void* place) { return static_cast<int*>(client.allocateAt(4, server.getId(place))); };
    EXPECT_EQ(*at(value), 1);
    EXPECT_EQ(*at(extended), 2) << "the way to an extension stands in the block before it";
    client.release(at(value));
    EXPECT_EQ(*value, 1) << "only the creator releases";
}

} // namespace
