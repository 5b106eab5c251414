#pragma once

#include "libs/clock/TrustedClock.h"
#include "libs/singletons/SingleInstance.h"

/// A second clock like AppDateTime, with its own stored values. No program uses it yet; the game uses AppDateTime.
namespace Harrowen::Services {

/// Result of an attempt to get the time from a server.
struct SafeDateTimeClockSyncData {
    bool success = false;
    std::string message;
};

class ISafeDateTimeClock {
public:
    virtual ~ISafeDateTimeClock() = default;
    virtual Engine::DateTime GetServerTime() const = 0;
    virtual bool IsReady() const = 0;
    virtual void Sync() = 0;
};

/// Adds an event to `Source`, a clock class from ServerClock.h. The event reports the result of each Sync; failures
/// aren't logged.
template <class Source>
class SafeDateTimeClock : public Source, public ISafeDateTimeClock {
public:
    template <class... Args>
    explicit SafeDateTimeClock(std::string name, Args&&... args)
        : Source(std::forward<Args>(args)...), name(std::move(name)) {}

    Engine::Event<const SafeDateTimeClockSyncData&> OnFinishSync;

    Engine::DateTime GetServerTime() const override { return Source::ServerTime(); }
    bool IsReady() const override { return Source::Ready(); }
    void Sync() override { Source::Sync(); }

protected:
    void Finished(const std::string& error) override {
        OnFinishSync.Raise(
            {error.empty(),
             error.empty() ? "" : "[SafeDateTime] " + name + " - error while getting remote clock: " + error});
    }

private:
    std::string name;
};
using NtpClock = SafeDateTimeClock<Dravo::Core::Ntp::NtpClock>;
using HttpClock = SafeDateTimeClock<Dravo::Core::Ntp::HTTPClock>;

/// Updates the clock in each frame of the world.
class SafeDateTimeEngineListener : public Dravo::AutoCreateManager<SafeDateTimeEngineListener> {
public:
    void OnCreate() override;
    void OnStart() override { clock->Start(); }
    void OnFrame() override { clock->Update(); }

private:
    friend class SafeDateTime;
    std::unique_ptr<Services::NtpClock> ntpClock;
    std::unique_ptr<Services::HttpClock> httpClock;
    std::unique_ptr<Dravo::TrustedClock> clock;
};

/// Gives access to the world's clock, which starts when it is first used.
class SafeDateTime {
public:
    static Engine::DateTime UtcNow() { return Clock().UtcNow(); }
    static Engine::DateTime LastValidTime() { return Clock().LastValidTime(); }
    static bool Validated() { return Clock().Validated(); }
    static Engine::Event<bool>& OnValidationChanged() { return Clock().OnValidationChanged; }
    static Services::NtpClock& NtpClock() { return *Listener().ntpClock; }
    static Services::HttpClock& HttpClock() { return *Listener().httpClock; }

private:
    static SafeDateTimeEngineListener& Listener();
    static Dravo::TrustedClock& Clock() { return *Listener().clock; }
};

}  // namespace Harrowen::Services
