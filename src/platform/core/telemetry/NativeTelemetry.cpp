/*
 * Receives metric calls from the device's native code and passes them on to PlatformMetrics. The
 * constructor registers one observer, whose calls all enter Gate::Receive; names that begin with
 * "create" go to Create, the others to Record. The Gate is shared by this object and the observer,
 * and its lock guards the pointer to the metrics. Errors end as warnings in the log, and the
 * native caller gets an empty answer.
 */
#include "platform/core/telemetry/NativeTelemetry.h"

#include "engine/base/Text.h"
#include "engine/device/Device.h"

namespace Harrowen::Platform {

NativeTelemetry::NativeTelemetry(PlatformMetrics& metrics, const PlatformLogger& logger)
    : gate(new Gate{{}, &metrics, logger}) {
    Engine::Device::Current().Call("riz.ovivididazorada.zeruvavo.core.telemetry.Telemetry", "setObserver", {},
                                   [gate = gate](std::string_view method, const std::vector<Engine::Json>& arguments) {
                                       return gate->Receive(method, arguments);
                                   });
}

NativeTelemetry::~NativeTelemetry() {
    // Waits for a call in progress. Once the pointer is null, the metrics can be destroyed without
    // a native thread still using them.
    std::lock_guard guard(gate->lock);
    gate->metrics = nullptr;
}

Engine::Json NativeTelemetry::Gate::Receive(std::string_view method, const std::vector<Engine::Json>& arguments) {
    std::lock_guard guard(lock);
    // Create and Record both read the first three arguments unchecked, so shorter lists must stop
    // here. Create checks for its fourth and fifth itself.
    if (!metrics || arguments.size() < 3) return {};
    try {
        if (method.starts_with("create")) return Create(method, arguments);
        Record(method, arguments);
    } catch (const std::exception& error) {
        logger.LogWarning("Can't record a metric of the device's native code: " + std::string(error.what()));
    }
    return {};
}

template <class T>
T NativeTelemetry::Gate::Read(const Engine::Json& argument) const {
    const std::string text = argument.is_string() ? argument.get<std::string>() : std::string();
    // Missing, blank and non-text arguments mean "no tags" or "no bounds" and are not logged.
    if (text.find_first_not_of(" \t\r\n") == text.npos) return {};
    try {
        return Engine::FromJson<T>(text);
    } catch (const Engine::JsonError& error) {
        logger.LogWarning("Exception when deserializing json tags: " + std::string(error.what()));
        return {};
    }
}

/// The arguments are name, description, unit, tags and, for histograms, bounds. Returns the exported name.
std::string NativeTelemetry::Gate::Create(std::string_view method, const std::vector<Engine::Json>& arguments) {
    const auto textOf = [](const Engine::Json& text) {
        // Null becomes "not given", which differs from an empty text.
        return text.is_null() ? std::nullopt : std::optional(text.get<std::string>());
    };
    const std::string name = arguments[0];
    const std::optional<std::string> description = textOf(arguments[1]), unit = textOf(arguments[2]);
    const MetricTags tags = arguments.size() > 3 ? Read<MetricTags>(arguments[3]) : MetricTags();
    if (method == "createCounter") return metrics->CreateCounter(name, description, unit, tags)->Name();
    if (method == "createGauge") return metrics->CreateGauge(name, description, unit, tags)->Name();
    if (method != "createHistogram") throw std::invalid_argument("unknown method");
    const auto bounds = arguments.size() > 4 ? Read<std::vector<double>>(arguments[4]) : std::vector<double>();
    return metrics->CreateHistogram(name, description, unit, tags, bounds)->Name();
}

/// The arguments are exported name, value and tags.
void NativeTelemetry::Gate::Record(std::string_view method, const std::vector<Engine::Json>& arguments) {
    const std::string name = arguments[0];
    if (name.empty()) return;
    // Looks for the exported name that Create returned; the name passed to Create may differ from
    // it in case, characters and unit.
    const auto instrument = metrics->GetInstrument(name);
    const MetricTags tags = Read<MetricTags>(arguments[2]);
    const LogFields fields{{"instrument_name", name}};
    // Only used in log messages. An unknown method is called "Histogram" here, but no branch below
    // accepts it, so nothing is recorded.
    const std::string kind = method == "addCounter" ? "Counter" : method == "setGauge" ? "Gauge" : "Histogram";
    if (!instrument) {
        logger.LogError("Could not find instrument to update native " + Engine::ToLower(kind), fields);
    } else if (auto* counter = dynamic_cast<Counter*>(instrument.get()); counter && method == "addCounter") {
        counter->Add(arguments[1], tags);
    } else if (auto* gauge = dynamic_cast<Gauge*>(instrument.get()); gauge && method == "setGauge") {
        gauge->Set(arguments[1], tags);
    } else if (auto* histogram = dynamic_cast<Histogram*>(instrument.get());
               histogram && method == "observeHistogram") {
        histogram->Observe(arguments[1], tags);
    } else {
        // Reached when method and instrument don't match: "setGauge" on a counter logs "Could not
        // cast instrument to IGauge".
        logger.LogWarning("Could not cast instrument to I" + kind, fields);
    }
}

}  // namespace Harrowen::Platform
