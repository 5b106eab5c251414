#pragma once

#include "libs/clock/TrustedClock.h"
#include "libs/settings/ModuleData.h"
#include "libs/singletons/SingleInstance.h"

namespace Dravo {

/// Time servers that the clocks use. Without any server, the clocks trust the device's clock.
struct ClockData : ModuleData<ClockData> {
    std::vector<std::string> ntpServers;
    int ntpPort = 123;
    /// Web service that returns the Unix time in seconds.
    std::string timeServiceUrl;
    /// Returns settings without servers if the world doesn't run in real time, as in tests.
    static ClockData For(Engine::World& world);

    void Describe(Engine::Fields& fields);
};

/// The clock for all game logic: AppDateTime::UtcNow(). Players can't change it by setting the device's clock. If the
/// world doesn't run in real time, as in tests, it follows the world's clock.
class AppDateTime : public AutoCreateManager<AppDateTime> {
public:
    static Engine::DateTime UtcNow();
    /// True while the time is known to be correct. Otherwise the clock stands still until a server has sent the time.
    static bool Validated() { return Instance() && Instance()->clock->Validated(); }
    static bool Invalid() { return !Validated(); }
    static Engine::Event<bool>& OnValidationChanged() { return Instance()->clock->OnValidationChanged; }
    static void Initialize() { Instance(); }

    void OnCreate() override;
    void OnStart() override { clock->Start(); }
    void OnFrame() override { clock->Update(); }

private:
    std::unique_ptr<Core::Ntp::NtpClock> ntpClock;
    std::unique_ptr<Core::Ntp::HTTPClock> httpClock;
    std::unique_ptr<TrustedClock> clock;
};

/// Converts dates to the numbers that servers and stored data use.
struct DateTimeExtensions {
    /// ToMillis returns milliseconds since 1970, ToEpoch whole seconds.
    static int64_t ToMillis(Engine::DateTime date) {
        return (date - Engine::DateTime::UnixEpoch()).Ticks() / Engine::TimeSpan::TicksPerMillisecond;
    }
    static int64_t ToEpoch(Engine::DateTime date) { return ToMillis(date) / 1000; }
    static Engine::DateTime FromEpoch(int64_t seconds) { return Engine::DateTime::FromUnixSeconds(seconds); }
};

}  // namespace Dravo

namespace Stratolance {
using Dravo::AppDateTime;
using Dravo::DateTimeExtensions;
}  // namespace Stratolance
