#include "core/ticks/TickSystem.h"

#include <algorithm>

#include "engine/world/ComponentType.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<TickSystem> registered;
}

void TickSystem::AddRunner(ITickRunner& runner) {
    if (std::find(runnersList.begin(), runnersList.end(), &runner) == runnersList.end()) runnersList.push_back(&runner);
}

void TickSystem::RemoveRunner(ITickRunner& runner) {
    // A runner may be removed during OnFixedStep. Only its entry is cleared, so that the runners after it are still
    // called; the next step deletes the entry.
    std::replace(runnersList.begin(), runnersList.end(), Engine::Ref(&runner), Engine::Ref<ITickRunner>());
}

void TickSystem::ClearRunners() {
    std::fill(runnersList.begin(), runnersList.end(), Engine::Ref<ITickRunner>());
}

void TickSystem::OnFixedStep() {
    if (!initialized) return;
    std::erase_if(runnersList, [](auto& runner) { return !runner; });
    // If a runner throws, the remaining ones are skipped until the next step.
    for (size_t i = 0; i < runnersList.size(); ++i) {
        if (runnersList[i]) runnersList[i]->ExecuteOnTick();
    }
}

}  // namespace Stratolance
