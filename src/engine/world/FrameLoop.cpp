/*
 * Finds and inserts systems in the tree of the frame loop. Both public functions rely on Locate,
 * which returns the containing list instead of the system, because inserting beside a system
 * changes that list.
 */
#include "engine/world/FrameLoop.h"

#include <deque>

namespace Engine {
namespace {
/// Returns the list that contains the system and its index there; null and 0 if it doesn't exist.
std::pair<std::vector<LoopSystem>*, size_t> Locate(LoopSystem& root, std::type_index id) {
    // Starts with the root's children, so the root itself is never found and can't serve as a
    // reference.
    std::deque<std::vector<LoopSystem>*> lists{&root.systems};
    while (!lists.empty()) {
        auto& list = *lists.front();
        lists.pop_front();
        for (size_t i = 0; i < list.size(); ++i) {
            if (list[i].id == id) return {&list, i};
            lists.push_back(&list[i].systems);
        }
    }
    return {nullptr, 0};
}
}  // namespace

LoopSystem* FindSystem(LoopSystem& root, std::type_index id) {
    auto [list, index] = Locate(root, id);
    return list ? &(*list)[index] : nullptr;
}

bool InsertSystem(LoopSystem& root, std::type_index reference, LoopPlace place, LoopSystem system) {
    auto [list, index] = Locate(root, reference);
    if (!list) return false;
    if (place == LoopPlace::Beginning || place == LoopPlace::End) {
        auto& own = (*list)[index].systems;
        own.insert(place == LoopPlace::Beginning ? own.begin() : own.end(), std::move(system));
    } else {
        // The comparison adds 0 or 1: with the reference at index 2, Before inserts at 2 and After
        // at 3.
        list->insert(list->begin() + ptrdiff_t(index + (place == LoopPlace::After)), std::move(system));
    }
    return true;
}

}  // namespace Engine
