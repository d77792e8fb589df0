#pragma once

#include <cstddef>
#include <utility>
#include <vector>

namespace EvtSrv {

// A list that may be changed while it is walked: every item that is there when its turn comes is visited
// once, whoever joins or leaves meanwhile. The walk ends with the list.
template <typename T>
class SteadyList {
public:
    SteadyList() = default;
    SteadyList(const SteadyList&) = delete;
    SteadyList& operator=(const SteadyList&) = delete;
    ~SteadyList() {
        for (auto* walk = m_innermost; walk; walk = walk->outer) walk->list = nullptr;
    }

    void push_back(T item) { m_items.push_back(std::move(item)); }
    void push_front(T item) {
        m_items.insert(m_items.begin(), std::move(item));
        for (auto* walk = m_innermost; walk; walk = walk->outer)
            if (walk->next > 0) ++walk->next;
    }

    template <typename Condition>
    std::size_t eraseIf(Condition condition) {
        std::size_t erased = 0;
        for (std::size_t i = 0; i < m_items.size();) {
            if (!condition(std::as_const(m_items[i]))) {
                ++i;
                continue;
            }
            m_items.erase(m_items.begin() + static_cast<std::ptrdiff_t>(i));
            for (auto* walk = m_innermost; walk; walk = walk->outer)
                if (i < walk->next) --walk->next;
            ++erased;
        }
        return erased;
    }
    std::size_t erase(const T& item) {
        return eraseIf([&](const T& candidate) { return candidate == item; });
    }

    // An item's reference is good until the operation changes the list. The answer is false when an operation
    // has destroyed the list.
    template <typename Operation>
    bool forEach(Operation operation) {
        Walk walk(this);
        while (walk.list && walk.next < m_items.size()) operation(m_items[walk.next++]);
        return walk.list;
    }

    std::size_t size() const { return m_items.size(); }
    bool empty() const { return m_items.empty(); }
    T& operator[](std::size_t place) { return m_items[place]; }
    const T& operator[](std::size_t place) const { return m_items[place]; }
    auto begin() { return m_items.begin(); }
    auto end() { return m_items.end(); }
    auto begin() const { return m_items.begin(); }
    auto end() const { return m_items.end(); }

private:
    struct Walk {
        explicit Walk(SteadyList* list) : list(list), outer(std::exchange(list->m_innermost, this)) {}
        ~Walk() {
            if (list) list->m_innermost = outer;
        }

        SteadyList* list;
        Walk* outer;
        std::size_t next = 0;
    };

    std::vector<T> m_items;
    Walk* m_innermost = nullptr;
};

} // namespace EvtSrv
