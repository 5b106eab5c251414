#pragma once

#include "libs/clock/TrustedClock.h"
#include "libs/settings/ModuleData.h"
#include "libs/singletons/SingleInstance.h"

namespace Dravo {

/// Whom the clocks ask for the time. An installation that names nobody trusts the device's clock.
struct ClockData : ModuleData<ClockData> {
    std::vector<std::string> ntpServers;
    int ntpPort = 123;
    /// Answers with the seconds since 1970.
    std::string timeServiceUrl;
    /// Nobody for a world that is stepped by hand.
    static ClockData For(Engine::World& world);

    void Describe(Engine::Fields& fields);
};

/// The clock that all game logic reads: AppDateTime::UtcNow(). Players can't turn it. A world that is stepped by hand,
/// such as a test's, follows its own clock.
class AppDateTime : public AutoCreateManager<AppDateTime> {
public:
    static Engine::DateTime UtcNow();
    /// Whether the clock runs; otherwise it stands still until a server has told the time.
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

/// Dates as numbers, as servers and stored values have them.
struct DateTimeExtensions {
    /// Milliseconds and seconds since 1970, without fractions.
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
