#pragma once

#include "engine/base/Event.h"
#include "engine/world/Component.h"

namespace Harrowen::Platform {

/// Implemented by a game's own analytics back end if it must know when the game starts and pauses.
class ILifecycleObserver {
public:
    virtual ~ILifecycleObserver() = default;
    virtual void OnStart() = 0;
    virtual void OnPause(bool isPaused) = 0;
};

/// Notifies one observer when the game starts or pauses, whatever scene is loaded. The observer must outlive the world,
/// unless it is replaced.
class AnalyticsLifecycleListener final : public Engine::Component {
public:
    /// Call this only once. Later calls do nothing but log a warning.
    static void CreateWithObserver(ILifecycleObserver& observer);
    void SetObserver(ILifecycleObserver& value) { observer = &value; }

    void OnStart() override;

private:
    ILifecycleObserver* observer = nullptr;
    Engine::Subscription paused;
};

}  // namespace Harrowen::Platform
