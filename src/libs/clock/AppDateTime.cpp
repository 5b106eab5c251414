#include "libs/clock/AppDateTime.h"

#include "engine/device/Device.h"
#include "libs/clock/GameServerTime.h"

namespace Dravo {
namespace {

const Engine::RegisterComponents<AppDateTime> registered;

Engine::DateTime BootTimeOfDevice() {
    return Engine::DateTime::FromUnixMilliseconds(
        Engine::Device::Current().Get<int64_t>("DeviceInfo", "getSystemBootTime"));
}

struct ServerTime {
    bool usesDeviceClock = false;
    /// Time at which the device started, according to the game server.
    std::optional<Engine::DateTime> start;
    Engine::TaskSource<> told;
};
const Engine::WorldLocal<ServerTime> gameServerTime;

/// Returns how long the device has been running, including sleep. Players can't change this.
Engine::TimeSpan SinceStartOfDevice() {
    return Engine::World::Current().Time().UtcNow() - BootTimeOfDevice();
}

/// Asks public time servers until the game's server has sent its time.
class NtpClockBeforeLogin final : public Core::Ntp::NtpClock {
public:
    using NtpClock::NtpClock;
    bool HasServer() const override { return !gameServerTime->start && NtpClock::HasServer(); }
};

/// Returns the game server's time. Before it is known, returns that of the web service. If there is none or it doesn't
/// answer, waits for the game's server.
class WebOrGameServerClock final : public Core::Ntp::HTTPClock {
public:
    explicit WebOrGameServerClock(const ClockData& settings)
        : HTTPClock(settings.timeServiceUrl), asksAnybody(HTTPClock::HasServer() || !settings.ntpServers.empty()) {}
    bool HasServer() const override { return asksAnybody; }

protected:
    Engine::Task<Engine::DateTime> Ask() override {
        if (!gameServerTime->start && HTTPClock::HasServer()) {
            try {
                co_return co_await HTTPClock::Ask();
            } catch (const std::exception& error) {
                Finished(error.what());
            }
        }
        co_await gameServerTime->told.GetTask();
        co_return *gameServerTime->start + SinceStartOfDevice();
    }

private:
    bool asksAnybody;
};

}  // namespace

void GameServerTime::UseDeviceClock() {
    gameServerTime->usesDeviceClock = true;
}

void GameServerTime::Tell(Engine::DateTime time) {
    if (!TrustedClock::IsPossible(time)) return;
    gameServerTime->start = time - SinceStartOfDevice();
    if (!gameServerTime->told.Done()) gameServerTime->told.Complete();
    if (AppDateTime* instance = AppDateTime::Instance()) instance->OnStart();  // measures again, now by this server
}

ClockData ClockData::For(Engine::World& world) {
    return world.Options().realTime && !gameServerTime->usesDeviceClock ? Data() : ClockData();
}

Engine::DateTime AppDateTime::UtcNow() {
    AppDateTime* instance = Instance();
    return instance ? instance->clock->UtcNow() : Engine::World::Current().Time().UtcNow();
}

void AppDateTime::OnCreate() {
    AutoCreateManager::OnCreate();
    ClockData settings = ClockData::For(GetWorld());
    ntpClock = std::make_unique<NtpClockBeforeLogin>(settings.ntpServers, settings.ntpPort);
    httpClock = std::make_unique<WebOrGameServerClock>(settings);
    TrustedClock::Keys keys{"AppDateTimeServerOffset", "AppDateTime_LatestValidTime", "AppDateTimeBoot"};
    clock = std::make_unique<TrustedClock>(GetWorld(), keys, BootTimeOfDevice, *ntpClock, *httpClock);
}

void ClockData::Describe(Engine::Fields& fields) {
    fields.As<WholeList<std::string>>("ntpServers", ntpServers);
    fields("ntpPort", ntpPort)("timeServiceUrl", timeServiceUrl);
}

}  // namespace Dravo
