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
    // Also from within a pass, whose later runners must still be called: the place stays until the pass is over.
    std::replace(runnersList.begin(), runnersList.end(), Engine::Ref(&runner), Engine::Ref<ITickRunner>());
}

void TickSystem::ClearRunners() {
    std::fill(runnersList.begin(), runnersList.end(), Engine::Ref<ITickRunner>());
}

void TickSystem::OnFixedStep() {
    if (!initialized) return;
    std::erase_if(runnersList, [](auto& runner) { return !runner; });
    // One that throws ends the pass; the next step begins a new one.
    for (size_t i = 0; i < runnersList.size(); ++i) {
        if (runnersList[i]) runnersList[i]->ExecuteOnTick();
    }
}

}  // namespace Stratolance
