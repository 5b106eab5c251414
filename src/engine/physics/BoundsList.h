#pragma once

#include "engine/physics/Lanes.h"
#include "engine/physics/Shape.h"

namespace Engine::Detail {

/// Bounding boxes of many colliders, tested four at a time. With a few hundred colliders that move all the time, a
/// linear search is faster than any tree.
class BoundsList {
public:
    bool Empty() const { return owners.empty(); }
    int Count() const { return int(owners.size()); }

    /// Returns the slot of the new box, which Set and Remove take. The owner is any number that identifies the
    /// collider; queries return it.
    int Add(const Box& box, int owner) {
        int slot = int(owners.size());
        owners.push_back(owner);
        if (slot % Width == 0) blocks.emplace_back();
        Set(slot, box);
        return slot;
    }
    void Set(int slot, const Box& box) {
        Block& block = blocks[size_t(slot / Width)];
        for (int axis = 0; axis < 3; ++axis) {
            block.low[axis][slot % Width] = box.low[axis];
            block.high[axis][slot % Width] = box.high[axis];
        }
    }
    /// Removes a box and moves the last one into its slot. Returns the owner of the moved box, whose slot the caller
    /// must update.
    int Remove(int slot) {
        int last = int(owners.size()) - 1;
        const Block& from = blocks[size_t(last / Width)];
        int lane = last % Width;
        Set(slot, {{from.low[0][lane], from.low[1][lane], from.low[2][lane]},
                   {from.high[0][lane], from.high[1][lane], from.high[2][lane]}});
        Set(last, Nowhere);
        int moved = owners[size_t(slot)] = owners.back();
        owners.pop_back();
        if (lane == 0) blocks.pop_back();
        return moved;
    }

    /// Calls visit(owner) for every stored box that overlaps the given one.
    template <class Visit>
    void Within(const Box& box, Visit visit) const {
        const Vector3 low = box.low, high = box.high;
        for (size_t i = 0; i < blocks.size(); ++i) {
            const Block& block = blocks[i];
            VisitLanes(i,
                       (block.low[0] <= high.x) & (block.low[1] <= high.y) & (block.low[2] <= high.z) &
                           (block.high[0] >= low.x) & (block.high[1] >= low.y) & (block.high[2] >= low.z),
                       visit);
        }
    }

    /// Calls visit(owner) for every stored box that the path may hit. The visitor may shorten path.length to skip boxes
    /// farther away.
    template <class Visit>
    void Along(const Path& path, Visit visit) const {
        constexpr float AlmostNothing = 1e-20f;
        float inverse[3], nearBy[3], farBy[3];
        bool forward[3];
        for (int axis = 0; axis < 3; ++axis) {
            float step = path.direction[axis], from = path.start[axis];
            forward[axis] = step >= 0;
            inverse[axis] = 1 / (std::abs(step) < AlmostNothing ? AlmostNothing : step);
            nearBy[axis] = from + (forward[axis] ? path.radius : -path.radius);
            farBy[axis] = from - (forward[axis] ? path.radius : -path.radius);
        }
        for (size_t i = 0; i < blocks.size(); ++i) {
            const Block& block = blocks[i];
            Lanes enter{}, leave = Lanes{} + path.length;
            for (int axis = 0; axis < 3; ++axis) {
                const Lanes &nearSide = forward[axis] ? block.low[axis] : block.high[axis],
                            &farSide = forward[axis] ? block.high[axis] : block.low[axis];
                Lanes first = (nearSide - nearBy[axis]) * inverse[axis], last = (farSide - farBy[axis]) * inverse[axis];
                enter = Greatest(enter, first);
                leave = Least(leave, last);
            }
            VisitLanes(i, enter <= leave, visit);
        }
    }

private:
    static constexpr int Width = 4;
    static constexpr float Far = 1e30f;
    static constexpr Box Nowhere{{Far, Far, Far}, {-Far, -Far, -Far}};

    struct Block {
        Lanes low[3] = {Lanes{} + Far, Lanes{} + Far, Lanes{} + Far};
        Lanes high[3] = {Lanes{} - Far, Lanes{} - Far, Lanes{} - Far};
    };

    template <class Visit>
    void VisitLanes(size_t block, LaneMask found, Visit& visit) const {
        if (!Any(found)) return;
        for (int lane = 0; lane < Width; ++lane) {
            if (found[lane]) visit(owners[block * Width + size_t(lane)]);
        }
    }

    std::vector<Block> blocks;
    std::vector<int> owners;
};

}  // namespace Engine::Detail
