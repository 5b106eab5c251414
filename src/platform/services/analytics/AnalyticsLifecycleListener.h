#pragma once

#include "engine/base/Event.h"
#include "engine/world/Component.h"

namespace Harrowen::Platform {

/// An analytics back-end of the game's own that has to know when the game runs.
class ILifecycleObserver {
public:
    virtual ~ILifecycleObserver() = default;
    virtual void OnStart() = 0;
    virtual void OnPause(bool isPaused) = 0;
};

/// Tells one observer, whatever scene is shown. The observer outlives the world, or another takes its place before.
class AnalyticsLifecycleListener final : public Engine::Component {
public:
    /// Once; later calls only log a warning.
    static void CreateWithObserver(ILifecycleObserver& observer);
    void SetObserver(ILifecycleObserver& value) { observer = &value; }

    void OnStart() override;

private:
    ILifecycleObserver* observer = nullptr;
    Engine::Subscription paused;
};

}  // namespace Harrowen::Platform
