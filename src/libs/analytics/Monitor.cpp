#include "libs/analytics/Monitor.h"

#include "engine/device/Device.h"
#include "engine/world/World.h"
#include "libs/installation/AndroidUtils.h"

namespace Dravo {
namespace {

struct MonitoringAndroidBinding {
    explicit MonitoringAndroidBinding(Engine::World& world) : device(Engine::Device::Of(world)) {
        device.Call("MonitoringWrapper", "Init");
    }
    Engine::Device& device;
};
const Engine::WorldLocal<MonitoringAndroidBinding> binding;

}  // namespace

void Monitor::LogEvent(const std::string& eventId, const AnalyticsParameters& parameters) const {
    AnalyticsParameters merged = defaultParameters;
    for (auto& [key, value] : parameters) merged[key] = value;
    binding->device.Call("MonitoringWrapper", "send",
                         {id + "." + eventId, AndroidUtils::HashMapFromDictionary(merged)});
}

}  // namespace Dravo
