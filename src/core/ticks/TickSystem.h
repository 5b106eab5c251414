#pragma once

#include <vector>

#include "engine/world/Component.h"

namespace Stratolance {

/// Has something to refresh from time to time while the player is in the hangar, such as energy that refills. Derives
/// from Engine::Object too, so that nobody calls one that is gone.
class ITickRunner {
public:
    virtual ~ITickRunner() = default;
    /// On every fixed step: must return quickly, so it looks itself whether its time has come.
    virtual void ExecuteOnTick() = 0;
};

/// Calls the metagame's runners in the order in which they were added. Lives with the application object, which
/// switches it on while the hangar is shown.
class TickSystem final : public Engine::Component {
public:
    /// A second time changes nothing.
    void AddRunner(ITickRunner& runner);
    void RemoveRunner(ITickRunner& runner);
    void ClearRunners();
    /// Nothing is called before.
    void Initialize() { initialized = true; }

    void OnFixedStep() override;

private:
    std::vector<Engine::Ref<ITickRunner>> runnersList;
    bool initialized = false;
};

}  // namespace Stratolance
