/*
 * Merges new systems into a list of loop systems in one pass. Each insertion is first resolved to
 * an index in the unchanged list, then the insertions are sorted by it and woven between the
 * existing entries. The variant for a phase looks the phase up and replaces its child systems with
 * the merged list.
 */
#include "core/performance/PlayerLoopHelper.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Format.h"
#include "engine/base/Log.h"

namespace Stratolance {
namespace {
// Returns the index of the entry that the new system goes before, from 0 to size(). In the list A,
// B, C, BeforeReference B gives 1 and AfterReference B gives 2.
int PlaceIn(const std::vector<Engine::LoopSystem>& current, const PlayerLoopInsertionData& data) {
    using enum PlayerLoopInsertionPoint;
    if (data.insertionPoint == Beginning) return 0;
    if (data.insertionPoint == End) return int(current.size());
    const bool after = data.insertionPoint == AfterReference;
    auto found = std::find_if(current.begin(), current.end(),
                              [&](const Engine::LoopSystem& one) { return one.id == data.referenceSystem; });
    if (found != current.end()) return int(found - current.begin()) + after;
    Engine::Log(Engine::LogLevel::Warning,
                Engine::Format(
                    "InsertPlayerLoopSystems: system {0} not found. System {1} will be placed at the {2} of the list",
                    data.referenceSystem.name(), data.system.id.name(), after ? "end" : "beginning"));
    return after ? int(current.size()) : 0;
}
}  // namespace

void PlayerLoopHelper::InsertPlayerLoopSystemsInto(std::type_index phase, Engine::LoopSystem& root,
                                                   std::vector<PlayerLoopInsertionData> systems) {
    Engine::LoopSystem* found = FindSystem(root, phase);
    if (!found) throw std::invalid_argument("no such phase of the frame");
    found->systems = InsertPlayerLoopSystemsIntoArray(found->systems, std::move(systems));
}

std::vector<Engine::LoopSystem> PlayerLoopHelper::InsertPlayerLoopSystemsIntoArray(
    const std::vector<Engine::LoopSystem>& current, std::vector<PlayerLoopInsertionData> systems) {
    // All places are found before anything is inserted, so a system can't refer to another one
    // from the same call.
    for (auto& one : systems) one.index = PlaceIn(current, one);
    std::stable_sort(systems.begin(), systems.end(), [](auto& a, auto& b) { return a.index < b.index; });
    std::vector<Engine::LoopSystem> result;
    auto next = systems.begin();
    // Goes one step past the last entry to pick up systems placed at the end: A, B with X at 0 and
    // Y at 2 becomes X, A, B, Y.
    for (int place = 0; place <= int(current.size()); ++place) {
        for (; next != systems.end() && next->index == place; ++next) result.push_back(std::move(next->system));
        if (place < int(current.size())) result.push_back(current[size_t(place)]);
    }
    return result;
}

}  // namespace Stratolance
