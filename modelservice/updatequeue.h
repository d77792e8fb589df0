#pragma once

#include "host/memapi/imemapi.h"
#include "modelservice/tmemleaf.h"

#include <QHash>

#include <list>
#include <variant>

// Changes that wait to be announced, in the order in which they will be.
class UpdateQueue {
public:
    // A leaf of a model, or the address of a value that the editor keeps itself.
    using Change = std::variant<TMemLeaf, IMemAPI::TSingleBaseAddress>;

    // A leaf that waits already moves to the end.
    void add(const Change& change);
    std::list<Change> take();
    bool empty() const { return m_changes.empty(); }

private:
    std::list<Change> m_changes;
    QHash<TMemLeaf, std::list<Change>::iterator> m_places;
};
