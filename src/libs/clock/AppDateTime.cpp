#include "libs/clock/AppDateTime.h"

#include "engine/device/Device.h"

namespace Dravo {
namespace {

const Engine::RegisterComponents<AppDateTime> registered;

Engine::DateTime BootTimeOfDevice() {
    return Engine::DateTime::FromUnixMilliseconds(
        Engine::Device::Current().Get<int64_t>("DeviceInfo", "getSystemBootTime"));
}

}  // namespace

ClockData ClockData::For(Engine::World& world) {
    return world.Options().realTime ? Data() : ClockData();
}

Engine::DateTime AppDateTime::UtcNow() {
    AppDateTime* instance = Instance();
    return instance ? instance->clock->UtcNow() : Engine::World::Current().Time().UtcNow();
}

void AppDateTime::OnCreate() {
    AutoCreateManager::OnCreate();
    ClockData settings = ClockData::For(GetWorld());
    ntpClock = std::make_unique<Core::Ntp::NtpClock>(settings.ntpServers, settings.ntpPort);
    httpClock = std::make_unique<Core::Ntp::HTTPClock>(settings.timeServiceUrl);
    TrustedClock::Keys keys{"AppDateTimeServerOffset", "AppDateTime_LatestValidTime", "AppDateTimeBoot"};
    clock = std::make_unique<TrustedClock>(GetWorld(), keys, BootTimeOfDevice, *ntpClock, *httpClock);
}

}  // namespace Dravo
