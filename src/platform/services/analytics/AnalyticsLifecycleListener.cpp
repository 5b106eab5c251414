/*
 * Keeps a single component in the world that forwards its start and later pauses to an observer.
 */
#include "platform/services/analytics/AnalyticsLifecycleListener.h"

#include "engine/world/World.h"

namespace Harrowen::Platform {

void AnalyticsLifecycleListener::CreateWithObserver(ILifecycleObserver& observer) {
    Engine::World& world = Engine::World::Current();
    if (world.FindFirst<AnalyticsLifecycleListener>()) {
        return Engine::Log(Engine::LogLevel::Warning, "There is an AnalyticsLifecycleListener already");
    }
    // The kept scene lets the component survive scene changes. The observer is set at once,
    // because OnStart uses it without a null check.
    Engine::Entity::Create("AnalyticsLifecycleListener", world.GetScenes().Kept())
        .Add<AnalyticsLifecycleListener>()
        .SetObserver(observer);
}

void AnalyticsLifecycleListener::OnStart() {
    observer->OnStart();
    paused = GetWorld().OnPause.Subscribe([this](bool isPaused) { observer->OnPause(isPaused); });
}

}  // namespace Harrowen::Platform
