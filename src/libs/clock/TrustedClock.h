#pragma once

#include <functional>
#include <optional>

#include "engine/world/World.h"
#include "libs/clock/ServerClock.h"

namespace Dravo {

/// Detects whether somebody has set the device's clock. It compares the device's start time, calculated from the clock,
/// with an earlier value.
class DateChangedDetector {
public:
    /// `key` is the preferences key under which the start time is stored between runs.
    DateChangedDetector(Engine::World& world, const char* key, std::function<Engine::DateTime()> getUtcBootTime);

    Engine::DateTime GetUtcBootTime() const { return getUtcBootTime(); }
    /// Accepts the current setting of the device's clock as correct.
    void ValidateDate();
    bool IsDateSameSinceLastValidation() const;

private:
    Engine::World& world;
    const char* key;
    std::function<Engine::DateTime()> getUtcBootTime;
    Engine::DateTime lastTrustableBootTime;
};

/// A UTC clock that players can't change. It adds an offset, measured with a time server, to the device's clock. If
/// somebody sets the device's clock, this clock stands still until the next measurement. Without any time server it
/// trusts the device's clock. The owner must call Start before the first frame and Update in every frame. Measurements
/// are stored between runs.
class TrustedClock {
public:
    struct Keys {
        const char *serverOffset, *latestValidTime, *bootTime;
    };
    TrustedClock(Engine::World& world, const Keys& keys, std::function<Engine::DateTime()> getUtcBootTime,
                 Core::Ntp::ServerClock& ntpClock, Core::Ntp::ServerClock& httpClock);

    /// False for times that no honest server sends, such as the year 9999. Calculating with them would exceed the range
    /// of DateTime.
    static bool IsPossible(Engine::DateTime time);

    /// Raised with the new state. Validated still returns the old state while the handlers run.
    Engine::Event<bool> OnValidationChanged;

    Engine::DateTime UtcNow() const;
    bool Validated() const { return validated; }
    Engine::DateTime LastValidTime() const;
    void SetLastValidTime(Engine::DateTime value);

    void Start();
    void Update();
    void SaveLastValidTime();

private:
    void CheckTime();
    void SyncClock();
    Engine::DateTime DeviceNow() const { return world.Time().UtcNow(); }
    bool HasServer() const { return ntpClock.HasServer() || httpClock.HasServer(); }
    void SetValidated(bool value);
    void Measure(Engine::DateTime serverTime);
    void Pause(bool pausing);

    Engine::World& world;
    Keys keys;
    Core::Ntp::ServerClock& ntpClock;
    Core::Ntp::ServerClock& httpClock;
    DateChangedDetector dateChangedDetector;
    Engine::Subscription pause;
    Engine::TimeSpan serverOffset;
    bool waitingClock = false;
    bool validated = false;
    double askedAt = 0;
    mutable std::optional<Engine::DateTime> latestValidTime;
};

}  // namespace Dravo
