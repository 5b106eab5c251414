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
const Engine::WorldLocal<ServerTime> serverTime;

/// Returns how long the device has been running, including sleep. Players can't change this.
Engine::TimeSpan SinceStartOfDevice() {
    return Engine::World::Current().Time().UtcNow() - BootTimeOfDevice();
}

/// Returns the web service's time. If that fails or there is no web service, waits for the game server's time.
Engine::Task<Engine::DateTime> AskServers(std::optional<Engine::Task<Engine::DateTime>> service) {
    try {
        if (service) co_return co_await *service;
    } catch (const std::exception& error) {
        Engine::Log(Engine::LogLevel::Warning, std::string("The time service doesn't answer: ") + error.what());
    }
    co_await serverTime->told.GetTask();
    co_return *serverTime->start + SinceStartOfDevice();
}

class WebOrGameServerClock final : public Core::Ntp::HTTPClock {
public:
    explicit WebOrGameServerClock(const ClockData& settings)
        : HTTPClock(settings.timeServiceUrl), asksAnybody(HTTPClock::HasServer() || !settings.ntpServers.empty()) {}
    bool HasServer() const override { return asksAnybody; }

protected:
    Engine::Task<Engine::DateTime> Ask() override {
        return AskServers(HTTPClock::HasServer() ? std::optional(HTTPClock::Ask()) : std::nullopt);
    }

private:
    bool asksAnybody;
};

}  // namespace

void GameServerTime::UseDeviceClock() {
    serverTime->usesDeviceClock = true;
}

void GameServerTime::Tell(Engine::DateTime time) {
    serverTime->start = time - SinceStartOfDevice();
    if (!serverTime->told.Done()) serverTime->told.Complete();
}

ClockData ClockData::For(Engine::World& world) {
    return world.Options().realTime && !serverTime->usesDeviceClock ? Data() : ClockData();
}

Engine::DateTime AppDateTime::UtcNow() {
    AppDateTime* instance = Instance();
    return instance ? instance->clock->UtcNow() : Engine::World::Current().Time().UtcNow();
}

void AppDateTime::OnCreate() {
    AutoCreateManager::OnCreate();
    ClockData settings = ClockData::For(GetWorld());
    ntpClock = std::make_unique<Core::Ntp::NtpClock>(settings.ntpServers, settings.ntpPort);
    httpClock = std::make_unique<WebOrGameServerClock>(settings);
    TrustedClock::Keys keys{"AppDateTimeServerOffset", "AppDateTime_LatestValidTime", "AppDateTimeBoot"};
    clock = std::make_unique<TrustedClock>(GetWorld(), keys, BootTimeOfDevice, *ntpClock, *httpClock);
}

void ClockData::Describe(Engine::Fields& fields) {
    fields.As<WholeList<std::string>>("ntpServers", ntpServers);
    fields("ntpPort", ntpPort)("timeServiceUrl", timeServiceUrl);
}

}  // namespace Dravo
