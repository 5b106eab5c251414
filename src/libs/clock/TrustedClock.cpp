/*
 * Calculates the time as the device's clock plus an offset measured from a server, and stops
 * trusting that offset when the device's clock is changed. Start and Update drive it: CheckTime
 * looks for changes, SyncClock asks both servers, and Measure uses the first answer to restore
 * trust. Until then, UtcNow returns the last valid time. Preferences keep the offset, the boot
 * time and the last valid time, so a later run can continue without waiting for a server.
 */
#include "libs/clock/TrustedClock.h"

namespace Dravo {

using Engine::DateTime;
using Engine::TimeSpan;

namespace {

const DateTime EndOfPossibleTimes(2100, 1, 1);

}  // namespace

// DateChangedDetector

DateChangedDetector::DateChangedDetector(Engine::World& world, const char* key,
                                         std::function<DateTime()> getUtcBootTime)
    : world(world), key(key), getUtcBootTime(std::move(getUtcBootTime)) {
    lastTrustableBootTime = DateTime::Parse(world.GetPreferences().GetString(key)).value_or(DateTime());
}

void DateChangedDetector::ValidateDate() {
    lastTrustableBootTime = GetUtcBootTime();
    world.GetPreferences().SetString(key, lastTrustableBootTime.ToString());
}

bool DateChangedDetector::IsDateSameSinceLastValidation() const {
    constexpr double Threshold = 10;  // seconds
    // The boot time is the device's time minus its running time, so setting the clock an hour
    // ahead moves it by 3600 seconds. Duration drops the sign, so setting it back counts too.
    // Differences below ten seconds are tolerated.
    return (GetUtcBootTime() - lastTrustableBootTime).Duration().TotalSeconds() < Threshold;
}

// TrustedClock

bool TrustedClock::IsPossible(DateTime time) {
    return time < EndOfPossibleTimes;
}

TrustedClock::TrustedClock(Engine::World& world, const Keys& keys, std::function<DateTime()> getUtcBootTime,
                           Core::Ntp::ServerClock& ntpClock, Core::Ntp::ServerClock& httpClock)
    : world(world),
      keys(keys),
      ntpClock(ntpClock),
      httpClock(httpClock),
      dateChangedDetector(world, keys.bootTime, std::move(getUtcBootTime)),
      pause(world.OnPause.Subscribe([this](bool pausing) { Pause(pausing); })) {
    auto offset = TimeSpan::Parse(world.GetPreferences().GetString(keys.serverOffset));
    if (!HasServer()) {
        validated = true;
    } else if (offset && *offset < EndOfPossibleTimes - DeviceNow() &&
               dateChangedDetector.IsDateSameSinceLastValidation()) {
        // The stored offset is used only if it leads to a time before 2100 and the boot time still
        // matches the one saved with it.
        serverOffset = *offset;
        validated = true;
        SaveLastValidTime();
    }
}

DateTime TrustedClock::UtcNow() const {
    return validated ? DeviceNow() + serverOffset : LastValidTime();
}

DateTime TrustedClock::LastValidTime() const {
    if (!latestValidTime) {
        auto stored = DateTime::Parse(world.GetPreferences().GetString(keys.latestValidTime));
        // Falls back to the device's time if nothing usable is stored. The result is cached, so it
        // stands still between calls.
        latestValidTime = stored && IsPossible(*stored) ? *stored : DeviceNow();
    }
    return *latestValidTime;
}

void TrustedClock::SetLastValidTime(DateTime value) {
    world.GetPreferences().SetString(keys.latestValidTime, value.ToString("o"));
    latestValidTime = value;
}

void TrustedClock::SaveLastValidTime() {
    if (validated) SetLastValidTime(UtcNow());
}

void TrustedClock::SetValidated(bool value) {
    if (value == validated) return;
    OnValidationChanged.Raise(value);
    validated = value;
}

void TrustedClock::Start() {
    CheckTime();
    SyncClock();
}

void TrustedClock::Pause(bool pausing) {
    if (!pausing) {
        ntpClock.LogNextFailure();
        httpClock.LogNextFailure();
        // Checks before the save below, because the clock may have been changed during the pause.
        // If so, validated is now false and SaveLastValidTime does nothing.
        CheckTime();
        if (!validated) SyncClock();
    }
    SaveLastValidTime();
}

void TrustedClock::CheckTime() {
    // Without a server, lost trust could never be regained, so the check is skipped.
    if (HasServer() && !dateChangedDetector.IsDateSameSinceLastValidation()) SetValidated(false);
}

void TrustedClock::SyncClock() {
    waitingClock = true;
    askedAt = world.Time().UnscaledNow();
    ntpClock.Sync();
    httpClock.Sync();
}

void TrustedClock::Update() {
    constexpr double RetryInterval = 10, SaveInterval = 30;  // seconds
    // Comes first, so that the rest of the frame doesn't use or save a time from a changed clock.
    if (validated) CheckTime();
    if (waitingClock && ntpClock.Ready()) {
        Measure(ntpClock.ServerTime());
    } else if (waitingClock && httpClock.Ready()) {
        // Second choice: if both answers are there in the same frame, the one from ntpClock is
        // used.
        Measure(httpClock.ServerTime());
    } else if (!validated && world.Time().UnscaledNow() - askedAt >= RetryInterval) {
        // Asks again once ten seconds have passed without a valid time. This also drops answers to
        // the earlier requests.
        SyncClock();
    }
    if (validated && (UtcNow() - LastValidTime()).TotalSeconds() > SaveInterval) SaveLastValidTime();
}

void TrustedClock::Measure(DateTime serverTime) {
    // If the server says 12:00 and the device 11:58, the offset is +2 minutes, and UtcNow returns
    // 12:05 when the device shows 12:03.
    serverOffset = serverTime - DeviceNow();
    waitingClock = false;
    SetValidated(true);
    // Stores the boot time that belongs to the new offset. Otherwise the next CheckTime would
    // compare with the old one and could withdraw the trust again.
    dateChangedDetector.ValidateDate();
    world.GetPreferences().SetString(keys.serverOffset, serverOffset.ToString());
    // Saves only while validated, so it must follow SetValidated.
    SaveLastValidTime();
    world.GetPreferences().Save();
}

}  // namespace Dravo
