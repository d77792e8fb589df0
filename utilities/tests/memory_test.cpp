/*
 * Exercises a ring buffer, strings copied into shared memory and the making of class objects. The
 * buffer is checked first byte by byte on one thread, then with a writer and a reader running at
 * once. The last test passes a static factory through registration, creation and release, and
 * counts references to see that each one taken is given back.
 */
#include "platform/classobject.h"
#include "platform/sharedmemory.h"
#include "utilities/circularbuffer.h"
#include "utilities/com.h"
#include "utilities/y_guid.h"

#include <gtest/gtest.h>

#include <thread>
#include <vector>

namespace {

TEST(CircularBuffer, WrapsAndUsesAllOfItsBytes) {
    CircularBuffer buffer(8);
    const unsigned char data[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
    unsigned char read[8] = {};
    // Bytes 0 to 5 go in and four are dropped, which leaves 4 and 5. The next five then run over
    // the end of the storage.
    EXPECT_EQ(buffer.write(data, 6), 6);
    EXPECT_EQ(buffer.read(nullptr, 4), 4);
    EXPECT_EQ(buffer.write(data, 5), 5);
    EXPECT_EQ(buffer.avail(), 7);
    ASSERT_TRUE(buffer.contiguous(4));
    // The four bytes from offset 4 to the end lie in one piece; a fifth would lie at the start
    // again.
    EXPECT_EQ(*buffer.contiguous(4), 4);
    EXPECT_FALSE(buffer.contiguous(5));
    EXPECT_EQ(buffer.write(data, 10), 1);
    EXPECT_EQ(buffer.space(), 0);
    EXPECT_EQ(buffer.write(data, 1), 0);
    EXPECT_EQ(buffer.read(read, 10), 8);
    EXPECT_EQ(std::vector<int>(read, read + 8), std::vector<int>({4, 5, 0, 1, 2, 3, 4, 0}));
}

TEST(CircularBuffer, AWriterAndAReaderNeedNoLock) {
    // Neither piece size divides 61, so pieces meet the buffer's end at changing places. Each byte
    // is its own position modulo 256, so a lost or doubled byte spoils those after it.
    constexpr int total = 100000;
    CircularBuffer buffer(61);
    std::thread writer([&] {
        unsigned char piece[17];
        for (int sent = 0; sent < total;) {
            const int length = std::min<int>(sizeof piece, total - sent);
            for (int i = 0; i < length; ++i) piece[i] = static_cast<unsigned char>(sent + i);
            sent += buffer.write(piece, length);
        }
    });
    int wrong = 0;
    unsigned char piece[13];
    for (int received = 0; received < total;) {
        const int length = buffer.read(piece, sizeof piece);
        for (int i = 0; i < length; ++i) wrong += piece[i] != static_cast<unsigned char>(received + i);
        received += length;
    }
    writer.join();
    EXPECT_EQ(wrong, 0);
}

TEST(ComString, IsACopyInSharedMemory) {
    for (const QString& text : {QString(), QString("Sonorak \u00E9")}) {
        char16_t* copy = CreateOLEString(text);
        EXPECT_EQ(QString::fromUtf16(copy), text);
        sharedFree(copy);
    }
}

constexpr Y_GUID classId(0x6E5CB24E, 0xA0BB, 0x400D, 0x9B, 0x75, 0x04, 0x23, 0x34, 0xA0, 0xC7, 0x6A);

// A class whose only object is its own factory.
class Factory final : public IClassFactory {
public:
    HRESULT QueryInterface(const GUID&, void** object) override {
        *object = this;
        AddRef();
        return S_OK;
    }
    std::uint32_t AddRef() override { return ++references; }
    // The object is static, so a count of zero frees nothing.
    std::uint32_t Release() override { return --references; }
    HRESULT CreateInstance(IUnknown*, const GUID& iid, void** object) override {
        return iid == IID_IUnknown ? QueryInterface(iid, object) : E_NOINTERFACE;
    }
    HRESULT LockServer(bool) override { return S_OK; }

    std::uint32_t references = 0;
} factory;

TEST(ClassObject, IsMadeByTheLibraryThatServesItsClass) {
    EXPECT_EQ(toString(classId), "{6E5CB24E-A0BB-400D-9B75-042334A0C76A}");
    EXPECT_EQ(CreateIUnknown(IID_IUnknown, classId), nullptr);
    registerClass(classId, [](const GUID&, const GUID& iid, void** object) {
        return factory.QueryInterface(iid, object);
    });
    IUnknown* object = CreateIUnknown(IID_IUnknown, classId);
    EXPECT_EQ(object, &factory);
    EXPECT_EQ(factory.references, 1u);
    object->Release();
    // CreateInstance refuses every interface but IID_IUnknown, although QueryInterface accepts
    // any.
    EXPECT_EQ(CreateIUnknown(IID_IClassFactory, classId), nullptr);
    registerClass(classId, nullptr);
    EXPECT_EQ(CreateIUnknown(IID_IUnknown, classId), nullptr);
}

} // namespace
