/*
 * Appends changes to a list and remembers the place of each waiting leaf, so that a repeated one
 * moves without a search.
 */
#include "modelservice/updatequeue.h"

#include <utility>

void UpdateQueue::add(const Change& change) {
    const auto* leaf = std::get_if<TMemLeaf>(&change);
    if (leaf) {
        // Splicing keeps the iterator valid, so m_places needs no update.
        if (const auto place = m_places.constFind(*leaf); place != m_places.cend())
            return m_changes.splice(m_changes.end(), m_changes, *place);
    }
    m_changes.push_back(change);
    if (leaf) m_places.insert(*leaf, std::prev(m_changes.end()));
}

std::list<UpdateQueue::Change> UpdateQueue::take() {
    m_places.clear();
    return std::exchange(m_changes, {});
}
