/*
 * Merges an event with the module's default parameters and sends it to the device's monitoring
 * class, or writes it to the log if there is no such class. The binding calls "Init" in its
 * constructor, so that comes before the first "send" in each world.
 */
#include "libs/analytics/Monitor.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/world/World.h"
#include "libs/installation/AndroidUtils.h"

namespace Dravo {
namespace {

constexpr const char* MonitoringClass = "MonitoringWrapper";

struct MonitoringAndroidBinding {
    explicit MonitoringAndroidBinding(Engine::World& world) : device(Engine::Device::Of(world)) {
        device.Call(MonitoringClass, "Init");
    }
    Engine::Device& device;
};
const Engine::WorldLocal<MonitoringAndroidBinding> binding;

void LogMonitored(const std::string& id, const std::string& eventId, const AnalyticsParameters& parameters) {
    constexpr size_t LongestValue = 300;  // parameters may contain whole documents
    const std::string* success = parameters.Find("success");
    // An event such as "failedLoad" is a failure by its name, any other by the exact text "False"
    // in its parameter "success".
    const bool isFailure = eventId.starts_with("fail") || (success && *success == "False");
    std::string text = id + "." + eventId;
    for (const auto& [name, value] : parameters) {
        // A value of 300 bytes is written whole, one of 301 is cut to 300 and gets an ellipsis.
        text += " " + name + "=" + (value.size() > LongestValue ? value.substr(0, LongestValue) + "…" : value);
    }
    Engine::Log(isFailure ? Engine::LogLevel::Warning : Engine::LogLevel::Info, text);
}

}  // namespace

void Monitor::LogEvent(const std::string& eventId, const AnalyticsParameters& parameters) const {
    AnalyticsParameters merged = defaultParameters;
    // Overwrites defaults of the same name: a=1, b=2 with the event's b=3 gives a=1, b=3.
    for (auto& [key, value] : parameters) merged[key] = value;
    if (!Engine::Device::Current().HasClass(MonitoringClass)) return LogMonitored(id, eventId, merged);
    binding->device.Call(MonitoringClass, "send", {id + "." + eventId, AndroidUtils::HashMapFromDictionary(merged)});
}

}  // namespace Dravo
