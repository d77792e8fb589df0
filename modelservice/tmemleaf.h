#pragma once

#include "syssrv/modelsrv/modelpart.h"

#include <QHashFunctions>

// A value in a parameter model: an element of a node, or 0 where the node is a single value. Without a node
// there is none.
struct TMemLeaf {
    ModelSrv::ModelPart* node = nullptr;
    std::int32_t index = 0;

    explicit operator bool() const { return node != nullptr; }
    friend bool operator==(const TMemLeaf&, const TMemLeaf&) = default;
    friend std::size_t qHash(const TMemLeaf& leaf, std::size_t seed = 0) {
        return qHashMulti(seed, leaf.node, leaf.index);
    }
};
