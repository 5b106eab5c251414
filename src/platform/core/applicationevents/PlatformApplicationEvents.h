#pragma once

#include "engine/world/World.h"
#include "platform/api/IAnalytics.h"
#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform {

/// Tells the platform's services what happens to the application, until it ends. Main thread only.
class PlatformApplicationEvents {
public:
    explicit PlatformApplicationEvents(const PlatformLogger& logger);
    ~PlatformApplicationEvents();
    PlatformApplicationEvents(const PlatformApplicationEvents&) = delete;
    PlatformApplicationEvents& operator=(const PlatformApplicationEvents&) = delete;

    Engine::Event<> ApplicationEnteredForeground;
    /// Also when the application quits.
    Engine::Event<> ApplicationEnteredBackground;
    /// With the level of the phone's system, such as LowMemoryWhileRunning.
    Engine::Event<int> LowMemoryWarningReceived;
    /// Once a frame.
    Engine::Event<> OnApplicationUpdate;

    static constexpr int LowMemoryWhileRunning = 15, InterfaceHidden = 20, InBackground = 40;

    /// From now on low memory is reported. The analytics outlive this service.
    void EnableAnalytics(IAnalytics& value) { analytics = &value; }
    /// What the device's system or the application itself found out.
    void ReceiveLowMemory(int level);

private:
    class GameObserver;
    void WatchMemory();

    const PlatformLogger logger;
    IAnalytics* analytics = nullptr;
    Engine::Ref<Engine::Entity> frames;
    double nextMemoryCheck = 0;
    bool isMemoryLow = false;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Platform
