#pragma once

#include <vector>

#include "engine/world/Component.h"

namespace Stratolance {

/// An object that updates something regularly while the player is in the hangar, such as energy that refills. It must
/// also derive from Engine::Object, so that destroyed runners are no longer called.
class ITickRunner {
public:
    virtual ~ITickRunner() = default;
    /// Called on every fixed step, so it must return quickly. Implementations must check whether an update is due.
    virtual void ExecuteOnTick() = 0;
};

/// Calls the hangar's runners on every fixed step, in the order in which they were added. The application object owns
/// it and enables it only while the hangar is shown.
class TickSystem final : public Engine::Component {
public:
    /// Does nothing if the runner was added before.
    void AddRunner(ITickRunner& runner);
    void RemoveRunner(ITickRunner& runner);
    void ClearRunners();
    /// Runners aren't called before this.
    void Initialize() { initialized = true; }

    void OnFixedStep() override;

private:
    std::vector<Engine::Ref<ITickRunner>> runnersList;
    bool initialized = false;
};

}  // namespace Stratolance
