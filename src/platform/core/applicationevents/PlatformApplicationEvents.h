#pragma once

#include "engine/world/World.h"
#include "platform/api/IAnalytics.h"
#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform {

/// Notifies the platform's services of changes to the application's state. Main thread only.
class PlatformApplicationEvents {
public:
    explicit PlatformApplicationEvents(const PlatformLogger& logger);
    ~PlatformApplicationEvents();
    PlatformApplicationEvents(const PlatformApplicationEvents&) = delete;
    PlatformApplicationEvents& operator=(const PlatformApplicationEvents&) = delete;

    Engine::Event<> ApplicationEnteredForeground;
    /// Also raised when the application quits.
    Engine::Event<> ApplicationEnteredBackground;
    /// The argument is a warning level of the phone's operating system, such as LowMemoryWhileRunning.
    Engine::Event<int> LowMemoryWarningReceived;
    /// Raised once per frame.
    Engine::Event<> OnApplicationUpdate;

    static constexpr int LowMemoryWhileRunning = 15, InterfaceHidden = 20, InBackground = 40;

    /// Sends analytics events about low memory from now on. The analytics must outlive this object.
    void EnableAnalytics(IAnalytics& value) { analytics = &value; }
    /// Called when the device's system, or the application itself, detects that memory is low.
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
