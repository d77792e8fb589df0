// What clients ask of a server, and how it answers.

#include "base/ydebug.h"
#include "platform/sharedmemory.h"
#include "syssrv/modelsrv/modelroot.h"

#include <algorithm>
#include <iterator>

namespace ModelSrv {

using EvtSrv::EvtBehave_CanDelay;
using EvtSrv::EvtBehave_Void;

// Carries requests about parts of a model tree between a client and its server, and handles them
// where they arrive. An asking method builds a Request for the part, appends its arguments and
// passes it to sendEventToServer. On the other side receiveMain finds the part with getChildPart,
// then a handler reads the arguments in the order they were written. Questions take their answer
// from a reply holder, while updates and pushed values come back as events through the same
// receiveMain. The arguments carry no tags, so the writing and the reading side of an event must
// change together.
void ModelRoot::setChildPart(ModelPart* part, MemoryHolder& holder) {
    // A part knows only its parent, but the reader walks down from the root, so this climbs first
    // and writes ids on the way back. For a part 7 below a part 3 below the root, the holder gets
    // 3, 7 and then ModelPartId_Void. The lambda takes itself as an argument because it cannot
    // name itself in its own body.
    const auto writeWay = [&](const auto& self, ModelPart* step) -> void {
        // The root writes no id of its own. Its path is the terminator alone, which getChildPart
        // resolves to the root again.
        if (step == this) return;
        if (auto* parent = step->getParentNode())
            self(self, parent);
        else
            BSTD::YDebug::dumpError("ModelRoot::setChildPart:: can't get parent part!\n");
        holder.write(step->getId());
    };
    writeWay(writeWay, part);
    // The arguments follow in the same holder, so the path needs an end mark. A child can
    // therefore never use ModelPartId_Void as its id.
    holder.write(ModelPartId_Void);
}

// Counterpart of setChildPart: takes one id per level and leaves the holder at the first argument.
// The result is null if a level has no child with the id read, or if the holder ends before the
// terminator.
ModelPart* ModelRoot::getChildPart(MemoryHolder& holder) {
    ModelPart* part = this;
    while (part && !holder.isEnd()) {
        const auto id = holder.read<std::uint16_t>();
        if (id == ModelPartId_Void) return part;
        part = part->getChildPart(id);
    }
    return nullptr;
}

// Decodes a value from the holder and compares it with what the part holds now. The encoded value
// is used up by this, so the holder can't be read for it a second time.
bool ModelRoot::isEqualMemory(ModelPart* part, std::uint16_t index, MemoryHolder& holder, const void*) {
    const auto size = part->getMemorySize(index);
    // Without a size there is nothing to decode or compare. Callers take the false as "differs"
    // and send an update.
    if (size == 0) return false;
    ValueBuffer value(size);
    part->decode(holder, value.get(), index);
    return part->isEqualMemory(value.get(), part->getMemory(index), index);
}

std::uint32_t ModelRoot::setToServer(ModelPart* part, const void* value, std::uint16_t index, bool force) {
    // No request is sent in this role. The value goes straight into the part if the root has its
    // own memory, and otherwise the call changes nothing.
    if (m_roleFlags & Role_Local) {
        if (!(m_roleFlags & Role_OwnMemory)) return ModelRes_DoNothing;
        return part->deserialize(value, index, this, force) > 0 ? ModelRes_Success : ModelRes_StructureFailed;
    }
    Request request(*this, part);
    // The index goes before the value because the receiver needs it to decode what follows.
    request.write(index);
    // Written as a bool but read as a std::uint8_t in receiveMain, so both must take the same
    // space in the holder.
    request.write(force);
    part->encode(request, value, index);
    return sendEventToServer(EvtTyp_Model_Set, &request, nullptr, EvtBehave_CanDelay);
}

std::uint32_t ModelRoot::getFromServer(ModelPart* part, void* out, std::uint16_t index) {
    // Answered from the part itself, with no request. A serialize result of 0 is reported as
    // ModelRes_DoNothing.
    if (m_roleFlags & Role_Local)
        return part->serialize(out, index) > 0 ? ModelRes_Success : ModelRes_DoNothing;
    Request request(*this, part);
    request.write(index);
    MemoryHolder reply;
    // The reply is decoded right below, so this request is not sent with EvtBehave_CanDelay as
    // setToServer's is.
    const auto result = sendEventToServer(EvtTyp_Model_Get, &request, &reply, EvtBehave_Void);
    if (result != ModelRes_Success) return result;
    part->decode(reply, out, index);
    // Done after decoding, so the part's memory changes only if the server has answered with
    // success.
    keepCopy(part, out, index);
    return result;
}

// An element for which there was no room has no memory.
void ModelRoot::keepCopy(ModelPart* part, const void* value, std::uint16_t index) {
    // Without this role the root has no copy of its own to refresh.
    if (!(m_roleFlags & Role_OwnMemory)) return;
    if (void* memory = part->getMemory(index)) part->copyMemory(memory, value, index);
}

std::uint32_t ModelRoot::subscribeToServer(ModelPart* part, std::uint8_t behave, const void* value,
                                           std::uint16_t index) {
    Request request(*this, part);
    // A comparison needs a value. The flag has to go before behave is written, or answerSubscribe
    // would try to read an index and a value that were not sent.
    if (!value) behave &= ~SubscribeBehave_CheckUpdate;
    request.write(behave);
    if (behave & SubscribeBehave_CheckUpdate) {
        request.write(index);
        part->encode(request, value, index);
    }
    return sendEventToServer(EvtTyp_Model_Subscribe, &request, nullptr, EvtBehave_CanDelay);
}

std::uint32_t ModelRoot::unsubscribeToServer(ModelPart* part) {
    m_activeTerm = 0;
    Request request(*this, part);
    return sendEventToServer(EvtTyp_Model_Unsubscribe, &request, nullptr, EvtBehave_CanDelay);
}

std::uint32_t ModelRoot::requestUpdateToServer(ModelPart* part, std::uint16_t index, bool toAll,
                                               const void* value) {
    Request request(*this, part);
    request.write(index);
    request.write(toAll);
    // Tells answerRequestUpdate whether an encoded value follows. Without one it can't compare and
    // sends the update in any case.
    request.write(value != nullptr);
    if (value) part->encode(request, value, index);
    return sendEventToServer(EvtTyp_Model_RequestUpdate, &request, nullptr, EvtBehave_CanDelay);
}

std::uint32_t ModelRoot::serializeFromServer(ModelPart* part, void*& buffer, std::uint32_t& size,
                                             std::uint16_t index) {
    Request request(*this, part);
    request.write(index);
    MemoryHolder reply;
    const auto result = sendEventToServer(EvtTyp_Model_SerializeToMemory, &request, &reply, EvtBehave_Void);
    if (result != ModelRes_Success) return result;
    size = reply.read<std::uint32_t>();
    // The announced size is limited to the bytes that arrived, so the copy can't read past the
    // reply. With 100 announced and 40 left, the caller gets a size of 40.
    size = std::min(size, reply.getRestSize());
    // The block may move when it is reallocated, which is why the caller's pointer is taken by
    // reference. On a failed request both pointer and size stay as they were.
    buffer = sharedReallocate(buffer, size);
    std::memcpy(buffer, reply.rest().data(), size);
    return result;
}

std::uint32_t ModelRoot::serializeFromServer(ModelPart* part, MemoryHolder& holder, std::uint16_t index) {
    Request request(*this, part);
    request.write(index);
    MemoryHolder reply;
    const auto result = sendEventToServer(EvtTyp_Model_SerializeToHolder, &request, &reply, EvtBehave_Void);
    // The answer is added behind what the holder already contains, and a failed request adds
    // nothing.
    if (result == ModelRes_Success) holder += reply;
    return result;
}

std::uint32_t ModelRoot::serializeFromServer(ModelPart* part, std::ostringstream& stream,
                                             std::uint16_t index) {
    Request request(*this, part);
    request.write(index);
    MemoryHolder reply;
    const auto result = sendEventToServer(EvtTyp_Model_SerializeToString, &request, &reply, EvtBehave_Void);
    if (result == ModelRes_Success) stream << reply.readString();
    return result;
}

std::uint32_t ModelRoot::deserializeToServer(ModelPart* part, const void* image, std::uint32_t length,
                                             std::uint16_t index, bool force) {
    Request request(*this, part);
    // This form alone starts with the length, ahead of the index. deserializeFrom picks its
    // reading order by the event type, so the position matters.
    request.write(length);
    request.write(index);
    request.write(force);
    // The image is copied as raw bytes without part->encode, so both sides must agree on the
    // memory layout of the element.
    std::memcpy(request.getCurrentPointer(length), image, length);
    return sendEventToServer(EvtTyp_Model_DeserializeFromMemory, &request, nullptr, EvtBehave_Void);
}

std::uint32_t ModelRoot::deserializeToServer(ModelPart* part, MemoryHolder& holder, std::uint16_t index,
                                             bool force) {
    Request request(*this, part);
    request.write(index);
    request.write(force);
    request += holder;
    return sendEventToServer(EvtTyp_Model_DeserializeFromHolder, &request, nullptr, EvtBehave_Void);
}

std::uint32_t ModelRoot::deserializeToServer(ModelPart* part, std::istringstream& stream, std::uint16_t index,
                                             bool force) {
    Request request(*this, part);
    request.write(index);
    request.write(force);
    // Takes everything from the stream's current position to its end, so the stream is used up
    // even if the request fails.
    const std::string text(std::istreambuf_iterator<char>(stream), {});
    request.writeString(text);
    return sendEventToServer(EvtTyp_Model_DeserializeFromString, &request, nullptr, EvtBehave_Void);
}

// The values don't come back as a reply. The server's pushValues sends them as an
// EvtTyp_Model_DeserializeFromHolder event, which reaches the part through receiveMain.
std::uint32_t ModelRoot::requestDeserializeFromServer(ModelPart* part, std::uint16_t index, bool force) {
    Request request(*this, part);
    request.write(index);
    request.write(force);
    return sendEventToServer(EvtTyp_Model_RequestDeserializeFromHolder, &request, nullptr, EvtBehave_Void);
}

std::uint32_t ModelRoot::increaseToServer(ModelPart* part, std::uint16_t& index, std::uint32_t& value) {
    Request request(*this, part);
    MemoryHolder reply;
    const auto result = sendEventToServer(EvtTyp_Model_IncreaseToServer, &request, &reply, EvtBehave_Void);
    if (result != ModelRes_Success) return result;
    // The new id comes first and the object id second, as answerQuestion writes them. Both outputs
    // keep their old values on failure.
    index = reply.read<std::uint16_t>();
    value = reply.read<std::uint32_t>();
    return result;
}

std::uint32_t ModelRoot::decreaseToServer(ModelPart* part, std::uint16_t index) {
    Request request(*this, part);
    request.write(index);
    return sendEventToServer(EvtTyp_Model_DecreaseToServer, &request, nullptr, EvtBehave_Void);
}

std::uint32_t ModelRoot::getChildIdsFromServer(ModelPart* part, std::vector<std::uint16_t>& ids) {
    Request request(*this, part);
    MemoryHolder reply;
    const auto result = sendEventToServer(EvtTyp_Model_ChildIds, &request, &reply, EvtBehave_Void);
    // Ends at the terminator or at the end of the reply, whichever comes first. The ids are added
    // to those already in the vector, which is not cleared here.
    while (result == ModelRes_Success && !reply.isEnd()) {
        const auto id = reply.read<std::uint16_t>();
        if (id == ModelPartId_Void) break;
        ids.push_back(id);
    }
    return result;
}

// Child names and element names are answered in the same form, a count followed by that many
// strings, so only the event type differs.
std::uint32_t ModelRoot::getNamesFromServer(ModelPart* part, std::uint32_t eventType,
                                            std::vector<std::string>& names) {
    Request request(*this, part);
    MemoryHolder reply;
    const auto result = sendEventToServer(eventType, &request, &reply, EvtBehave_Void);
    if (result != ModelRes_Success) return result;
    // Cleared only after success, so a failed request leaves the caller's list as it was.
    names.clear();
    // Bounded by both the count and the data: a count of 5 with two strings in the reply gives two
    // names.
    for (auto count = reply.read<std::uint32_t>(); count > 0 && !reply.isEnd(); --count)
        names.emplace_back(reply.readString());
    return result;
}

std::uint32_t ModelRoot::getChildNamesFromServer(ModelPart* part, std::vector<std::string>& names) {
    return getNamesFromServer(part, EvtTyp_Model_ChildNames, names);
}

std::uint32_t ModelRoot::getElementNamesFromServer(ModelPart* part, std::vector<std::string>& names) {
    return getNamesFromServer(part, EvtTyp_Model_ElementNames, names);
}

std::uint32_t ModelRoot::getMemorySizeFromServer(ModelPart* part, std::uint16_t index) {
    Request request(*this, part);
    request.write(index);
    MemoryHolder reply;
    const auto result = sendEventToServer(EvtTyp_Model_MemorySize, &request, &reply, EvtBehave_Void);
    // A failed request also gives 0, so the result alone doesn't tell a failure from an element
    // without size.
    return result == ModelRes_Success ? reply.read<std::uint32_t>() : 0;
}

std::uint16_t ModelRoot::getElementSumFromServer(ModelPart* part) {
    Request request(*this, part);
    MemoryHolder reply;
    const auto result = sendEventToServer(EvtTyp_Model_ElementSum, &request, &reply, EvtBehave_Void);
    return result == ModelRes_Success ? reply.read<std::uint16_t>() : std::uint16_t{0};
}

// Handles events for both ends: requests that clients send, and updates and notices that a server
// sends. The path is resolved first because that leaves the holder at the arguments the cases
// read.
std::uint32_t ModelRoot::receiveMain(const char* sender, std::uint32_t eventType, MemoryHolder* holder,
                                     MemoryHolder* reply) {
    auto* part = getChildPart(*holder);
    if (!part) {
        BSTD::YDebug::dumpError("ModelRoot::receiveMain:: can't get child part! / event[%d]:[%s]->[%s]\n",
                                static_cast<int>(eventType), sender, getPortName());
        return ModelRes_StructureFailed;
    }
    switch (eventType) {
    case EvtTyp_Model_Set: {
        const auto index = holder->read<std::uint16_t>();
        const auto force = holder->read<std::uint8_t>() != 0;
        return part->readFrom(*holder, index, this, force);
    }
    case EvtTyp_Model_Subscribe:
        return answerSubscribe(part, findSubscriber(sender), *holder);
    case EvtTyp_Model_CompleteSubscribe:
        // Sent by answerSubscribe to a client that asked for SubscribeBehave_NotifyComplete. It
        // takes one off the confirmations the part still waits for.
        part->decWaitToCompleteSubscribeCount();
        return ModelRes_Success;
    case EvtTyp_Model_Unsubscribe:
        // A sender that is no known subscriber has nothing to remove, and that counts as success.
        if (const auto id = findSubscriber(sender); id != SubscriberId_Void) part->removeSubscriber(id);
        return ModelRes_Success;
    case EvtTyp_Model_RequestUpdate:
        return answerRequestUpdate(part, findSubscriber(sender), *holder);
    case EvtTyp_Model_Update:
        return applyUpdate(part, *holder);
    case EvtTyp_Model_Initialize:
        part->handleEvent(EvtTyp_Model_Initialize);
        return ModelRes_Success;
    case EvtTyp_Model_IncreaseToClient: {
        // Read in a statement of its own because C++ doesn't fix the order in which arguments are
        // evaluated. With both reads in the call, index and value could be swapped.
        const auto index = holder->read<std::uint16_t>();
        part->notifyIncreaseFromServer(index, holder->read<std::uint32_t>());
        return ModelRes_Success;
    }
    case EvtTyp_Model_DecreaseToServer:
        part->notifyDecreaseFromClient(holder->read<std::uint16_t>());
        return ModelRes_Success;
    case EvtTyp_Model_DecreaseToClient:
        part->notifyDecreaseFromServer(holder->read<std::uint16_t>());
        return ModelRes_Success;
    case EvtTyp_Model_DeserializeFromMemory:
    case EvtTyp_Model_DeserializeFromHolder:
    case EvtTyp_Model_DeserializeFromString:
        return deserializeFrom(part, eventType, *holder);
    case EvtTyp_Model_RequestDeserializeFromHolder:
        return pushValues(part, findSubscriber(sender), *holder);
    default:
        // The remaining events are questions, which make no sense without a holder for the answer.
        return reply ? answerQuestion(part, eventType, findSubscriber(sender), *holder, *reply)
                     : EvtSrv::EvtRes_UnknownError;
    }
}

std::uint32_t ModelRoot::answerSubscribe(ModelPart* part, std::uint16_t subscriber, MemoryHolder& holder) {
    if (subscriber == SubscriberId_Void) return ModelRes_Success;
    // Comes before the confirmation, so that CompleteSubscribe is sent only once the subscriber
    // has been added.
    part->addSubscriber(subscriber);
    const auto behave = holder.read<std::uint8_t>();
    if (behave & SubscribeBehave_NotifyComplete) {
        Request event(*this, part);
        sendToSubscriber(subscriber, EvtTyp_Model_CompleteSubscribe, event, EvtBehave_CanDelay);
    }
    // Index and value are in the message only if this flag is set, so they must not be read
    // otherwise.
    if (behave & SubscribeBehave_CheckUpdate) {
        const auto index = holder.read<std::uint16_t>();
        // The update goes to this subscriber alone, and only if its value is out of date. If it
        // sent 5 and the part holds 5, nothing is sent; if the part holds 7, it gets an update.
        if (!isEqualMemory(part, index, holder, nullptr))
            part->sendUpdate(part->getMemory(index), index, this, subscriber);
    }
    return ModelRes_Success;
}

std::uint32_t ModelRoot::answerRequestUpdate(ModelPart* part, std::uint16_t subscriber,
                                             MemoryHolder& holder) {
    const auto index = holder.read<std::uint16_t>();
    const bool toAll = holder.read<std::uint8_t>() != 0;
    const bool hasValue = holder.read<std::uint8_t>() != 0;
    // Equal values end the request even with toAll set, so the other subscribers get no update
    // then either.
    if (hasValue && isEqualMemory(part, index, holder, nullptr)) return ModelRes_Success;
    // SubscriberId_Void in place of one subscriber addresses the update to all of them.
    part->sendUpdate(part->getMemory(index), index, this, toAll ? SubscriberId_Void : subscriber);
    return ModelRes_Success;
}

std::uint32_t ModelRoot::pushValues(ModelPart* part, std::uint16_t subscriber, MemoryHolder& holder) {
    if (subscriber == SubscriberId_Void) return ModelRes_Success;
    const auto index = holder.read<std::uint16_t>();
    const auto force = holder.read<std::uint8_t>();
    Request event(*this, part);
    // Index, force, then values: the same layout that deserializeToServer writes for a holder, so
    // the receiving side reads both through one branch of deserializeFrom.
    event.write(index);
    event.write(force);
    part->writeTo(event, index);
    return sendToSubscriber(subscriber, EvtTyp_Model_DeserializeFromHolder, event, EvtBehave_Void);
}

// A client that shares the server's memory sees the value there already.
std::uint32_t ModelRoot::applyUpdate(ModelPart* part, MemoryHolder& holder) {
    const auto index = holder.read<std::uint16_t>();
    const auto size = part->getMemorySize(index);
    // An element without size has no value to decode, so nothing is stored and the part's update
    // is not called.
    if (size == 0) return ModelRes_Success;
    ValueBuffer value(size);
    part->decode(holder, value.get(), index);
    // Stored before part->update, so that code reading the part's memory during the update finds
    // the new value.
    keepCopy(part, value.get(), index);
    part->update(value.get(), index);
    return ModelRes_Success;
}

std::uint32_t ModelRoot::deserializeFrom(ModelPart* part, std::uint32_t eventType, MemoryHolder& holder) {
    // Only the memory form has a length in front. Reading one for the other two would take their
    // index and flag for it.
    const auto length = eventType == EvtTyp_Model_DeserializeFromMemory ? holder.read<std::uint32_t>() : 0;
    const auto index = holder.read<std::uint16_t>();
    const bool force = holder.read<std::uint8_t>() != 0;
    if (eventType == EvtTyp_Model_DeserializeFromHolder) return part->readFrom(holder, index, this, force);
    if (eventType == EvtTyp_Model_DeserializeFromString) {
        std::istringstream stream{std::string(holder.readString())};
        return part->readFrom(stream, index, this, force);
    }
    // deserialize gets a bare pointer and no length, so the bytes must be checked here. For an
    // element of 8 bytes, a length of 8 with only 6 bytes left is refused, as is a length of 6.
    if (std::min(length, holder.getRestSize()) < part->getMemorySize(index)) return ModelRes_StructureFailed;
    part->deserialize(holder.rest().data(), index, this, force);
    return ModelRes_Success;
}

// The question is read before the reply is emptied, as both may be the same buffer.
std::uint32_t ModelRoot::answerQuestion(ModelPart* part, std::uint32_t eventType, std::uint16_t subscriber,
                                        MemoryHolder& holder, MemoryHolder& reply) {
    const auto index = holder.read<std::uint16_t>();
    reply.clear();
    // Writes the form that getNamesFromServer reads. It returns the success code so that the cases
    // can return its result directly.
    const auto writeNames = [&](const std::vector<std::string>& names) {
        reply.write(static_cast<std::uint32_t>(names.size()));
        for (const auto& name : names) reply.writeString(name);
        return ModelRes_Success;
    };
    switch (eventType) {
    case EvtTyp_Model_Get:
        part->writeTo(reply, index);
        return ModelRes_Success;
    case EvtTyp_Model_IncreaseToServer: {
        // Both start with their void values and are written whatever the result is, so the reply
        // has the same two fields on failure too.
        std::uint16_t id = ModelPartId_Void;
        std::uint32_t objectId = EvtSrv::MemoryPool::NoId;
        const auto result = part->notifyIncreaseFromClient(subscriber, id, objectId);
        reply.write(id);
        reply.write(objectId);
        return result;
    }
    case EvtTyp_Model_SerializeToMemory: {
        const auto size = part->getMemorySize(index);
        // The size goes in front of the image because serializeFromServer reads it first to know
        // how much to copy.
        reply.write(size);
        part->serialize(reply.getCurrentPointer(size), index);
        return ModelRes_Success;
    }
    case EvtTyp_Model_SerializeToHolder:
        return part->writeTo(reply, index);
    case EvtTyp_Model_SerializeToString: {
        std::ostringstream stream;
        const auto result = part->writeTo(stream, index);
        // On failure the reply stays empty, and the asking side checks the result before it reads
        // a string.
        if (result == ModelRes_Success) reply.writeString(stream.str());
        return result;
    }
    case EvtTyp_Model_ChildIds: {
        std::vector<std::uint16_t> ids;
        part->getChildIds(ids);
        for (const auto id : ids) reply.write(id);
        // Marks the end of the list, as no count is sent. A part without children is answered with
        // the terminator alone.
        reply.write(ModelPartId_Void);
        return ModelRes_Success;
    }
    case EvtTyp_Model_ChildNames: {
        std::vector<std::string> names;
        part->getChildNames(names);
        return writeNames(names);
    }
    case EvtTyp_Model_MemorySize:
        reply.write(part->getMemorySize(index));
        return ModelRes_Success;
    case EvtTyp_Model_ElementSum:
        reply.write(part->getElementSum());
        return ModelRes_Success;
    case EvtTyp_Model_ElementNames: {
        std::vector<std::string> names;
        part->getElementNames(names);
        return writeNames(names);
    }
    default:
        return EvtSrv::EvtRes_UnknownError;
    }
}

} // namespace ModelSrv
