#pragma once

#include <functional>
#include <optional>

#include "engine/world/World.h"
#include "libs/clock/ServerClock.h"

namespace Dravo {

/// Notices when somebody sets the device's clock: the moment of its start, reckoned from that clock, moves with it.
class DateChangedDetector {
public:
    /// The moment is kept between runs under the key.
    DateChangedDetector(Engine::World& world, const char* key, std::function<Engine::DateTime()> getUtcBootTime);

    Engine::DateTime GetUtcBootTime() const { return getUtcBootTime(); }
    /// From now on the device's clock counts as unchanged.
    void ValidateDate();
    bool IsDateSameSinceLastValidation() const;

private:
    Engine::World& world;
    const char* key;
    std::function<Engine::DateTime()> getUtcBootTime;
    Engine::DateTime lastTrustableBootTime;
};

/// A UTC clock that players can't turn. It follows the device's clock with an offset measured against a server, as long
/// as nobody sets the device's clock. Until the next measurement it stands still at the last time known to be right.
/// Without any server the device's clock is believed.
///
/// Its owner calls Start before its first frame and Update in every frame. Measurements outlive the run.
class TrustedClock {
public:
    struct Keys {
        const char *serverOffset, *latestValidTime, *bootTime;
    };
    TrustedClock(Engine::World& world, const Keys& keys, std::function<Engine::DateTime()> getUtcBootTime,
                 Core::Ntp::ServerClock& ntpClock, Core::Ntp::ServerClock& httpClock);

    /// Hears the new state just before it holds.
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
