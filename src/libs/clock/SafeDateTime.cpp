/*
 * Sets up a TrustedClock with its own server clocks and preference keys, and drives it through the
 * listener's callbacks. SafeDateTime reaches all of them through Listener.
 */
#include "libs/clock/SafeDateTime.h"

#include <chrono>

#include "libs/clock/AppDateTime.h"

namespace Harrowen::Services {
namespace {

const Engine::RegisterComponents<SafeDateTimeEngineListener> registered;

/// Calculates when the device started from its steady clock, which players can't set.
Engine::DateTime BootTimeByStopwatch() {
    auto running = std::chrono::steady_clock::now().time_since_epoch();
    // A tick is 100 nanoseconds, so one second of running time is 1,000,000,000 / 100 = 10,000,000
    // ticks.
    return Engine::World::Current().Time().UtcNow() -
           Engine::TimeSpan(std::chrono::duration_cast<std::chrono::nanoseconds>(running).count() / 100);
}

}  // namespace

void SafeDateTimeEngineListener::OnCreate() {
    AutoCreateManager::OnCreate();
    Dravo::ClockData settings = Dravo::ClockData::For(GetWorld());
    ntpClock = std::make_unique<Services::NtpClock>("NtpClock", settings.ntpServers, settings.ntpPort);
    httpClock = std::make_unique<Services::HttpClock>("HttpClock", settings.timeServiceUrl);
    Dravo::TrustedClock::Keys keys{"SafeDateTime_ServerOffset", "SafeDateTime_LatestValidTime", "SafeDateTimeBoot"};
    // Takes references to both server clocks, so they must be created first.
    clock = std::make_unique<Dravo::TrustedClock>(GetWorld(), keys, BootTimeByStopwatch, *ntpClock, *httpClock);
}

SafeDateTimeEngineListener& SafeDateTime::Listener() {
    // Callers get references into the listener, so without an instance there is nothing to return
    // and the call has to throw.
    if (auto listener = SafeDateTimeEngineListener::Instance()) return *listener;
    throw std::logic_error("the clock is asked for the first time while the world ends");
}

}  // namespace Harrowen::Services
