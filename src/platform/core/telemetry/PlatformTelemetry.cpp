/*
 * Turns the points collected by the instruments into OpenTelemetry JSON and posts them to the
 * telemetry host. The timer loop, the move to the background and the destructor all send through
 * Flush(), which takes the points out of the instruments, so a request holds only values recorded
 * since the previous one. Whether anything is sent depends on a random number drawn once per
 * object and compared with the current sampling rate.
 */
#include "platform/core/telemetry/PlatformTelemetry.h"

#include "engine/base/Crypto.h"
#include "engine/base/Format.h"
#include "engine/world/World.h"

namespace Harrowen::Platform {
namespace {

/// Returns a random number from 0 to below 1. The world's random numbers are unsuitable, because they are the same in
/// every run.
double DrawSampleSubject() {
    // Each step divides the earlier bytes by another 256, so the last byte weighs most: five zeros
    // and then 128 give 0.5. Six bytes are 48 bits, which a double holds exactly, so the result
    // can't round up to 1. The cast is needed because char may be signed.
    double subject = 0;
    for (char byte : Engine::RandomBytes(6)) subject = (subject + uint8_t(byte)) / 256;
    return subject;
}

// The collector expects the JSON format of OpenTelemetry.
constexpr int DeltaTemporality = 1;

Engine::Json AttributeList(const MetricTags& tags) {
    Engine::Json list = Engine::Json::array();
    for (const auto& [key, value] : tags) {
        Engine::Json attribute;
        attribute["key"] = key;
        attribute["value"]["stringValue"] = value;
        list.push_back(std::move(attribute));
    }
    return list;
}

Engine::Json PointForCollector(const Metric& metric, const MetricPoint& point) {
    Engine::Json json;
    if (metric.Kind != MetricKind::Histogram) json["asDouble"] = point.Value;
    json["attributes"] = AttributeList(point.Attributes);
    json["startTimeUnixNano"] = point.StartTimeUnixNano;
    json["timeUnixNano"] = point.TimeUnixNano;
    if (metric.Kind == MetricKind::Histogram) {
        json["flags"] = 0;  // 1 would mean that there are no values
        json["sum"] = point.Sum;
        json["count"] = point.Count;
        json["min"] = point.Min;
        json["max"] = point.Max;
        json["explicitBounds"] = metric.ExplicitBounds;
        json["bucketCounts"] = point.BucketCounts;
    }
    return json;
}

Engine::Json TextOrNull(const std::optional<std::string>& text) {
    return text ? Engine::Json(*text) : Engine::Json();
}

Engine::Json MetricForCollector(const Metric& metric) {
    // Indexed by the value of MetricKind, so the order must match the enum: Histogram is 2 and
    // selects the third key.
    static constexpr const char* Kinds[] = {"sum", "gauge", "histogram"};
    Engine::Json json;
    json["description"] = TextOrNull(metric.Description);
    json["name"] = metric.Name;
    json["unit"] = TextOrNull(metric.Unit);
    Engine::Json& data = json[Kinds[int(metric.Kind)]];
    // Delta matches Take(), which removes the points it returns, so no export repeats earlier
    // amounts.
    data["aggregationTemporality"] = DeltaTemporality;
    data["dataPoints"] = Engine::Json::array();
    for (const MetricPoint& point : metric.DataPoints) data["dataPoints"].push_back(PointForCollector(metric, point));
    if (metric.Kind == MetricKind::Counter) data["isMonotonic"] = true;
    return json;
}

}  // namespace

PlatformTelemetry::PlatformTelemetry(TelemetryOptions options, PlatformMetrics& metrics,
                                     const PlatformNetworking& networking, PlatformApplicationEvents& application,
                                     const PlatformLogger& logger, std::string tenantId)
    : options(std::move(options)),
      metrics(metrics),
      networking(networking),
      logger(logger.Extend("[Telemetry]")),
      tenantId(std::move(tenantId)),
      sampleSubject(DrawSampleSubject()),
      native(metrics, this->logger) {
    std::string tags;
    // The constructor's parameter was moved into the member of the same name, so the body must
    // read the member.
    for (const auto& [key, value] : this->options.AdditionalGlobalTags) {
        tags += (tags.empty() ? "" : ", ") + key + ": " + value;
    }
    this->logger.LogDebug(Engine::Format("sampling rate: {0}, flush interval: {1}, additional global tags: [{2}]",
                                         this->options.SamplingRate, this->options.FlushIntervalInMilliseconds, tags));
    // Replaces a rate outside the valid range, which the member still holds as it was passed in.
    UpdateSamplingRate(this->options.SamplingRate);
    GameMetrics::Prepare(metrics, logger, this->options.GameMetrics);
    subscriptions += application.ApplicationEnteredBackground.Subscribe([this] { Pause(); });
    subscriptions += application.ApplicationEnteredForeground.Subscribe([this] { Resume(); });
    FlushRegularly(loop.Token());
}

PlatformTelemetry::~PlatformTelemetry() {
    metrics.SessionEnds(true);
    // The next platform starts with new metrics, so send the last ones. If the game quits, it is too late for that, but
    // Pause() has sent them.
    if (!Engine::World::Current().Quitting()) Flush();
    GameMetrics::Release(metrics);
}

bool PlatformTelemetry::IsEnabled() const {
    // With a subject of 0.3, a rate of 0.25 leaves the player out and 0.5 includes them. Rate 0
    // matches nobody, because the subject is never negative, and rate 1 matches everybody, because
    // it is below 1.
    return sampleSubject < options.SamplingRate && !networking.Hosts().TelemetryHost.empty();
}

void PlatformTelemetry::UpdateSamplingRate(double rate) {
    // A rate of 1.5 becomes 0, not 1. NaN fails both comparisons and becomes 0 too.
    options.SamplingRate = rate >= 0 && rate <= 1 ? rate : 0;
    if (IsEnabled()) logger.LogInfo("User was sampled, telemetry enabled.");
}

void PlatformTelemetry::Flush() {
    // Must come before Take(), which would remove points that are then not sent.
    if (!IsEnabled()) return;
    Engine::Json list = Engine::Json::array();
    for (const auto& instrument : metrics.GetInstrumentList()) {
        if (std::optional<Metric> metric = instrument->Take()) list.push_back(MetricForCollector(*metric));
    }
    if (list.empty()) return;
    logger.LogInfo("Flushing metrics");
    Engine::Json resource;
    resource["resource"]["attributes"] = AttributeList({{"service.name", tenantId}});
    resource["resource"]["droppedAttributesCount"] = 0;
    resource["scopeMetrics"][0]["metrics"] = std::move(list);
    Engine::Json body;
    body["resourceMetrics"][0] = std::move(resource);
    const PlatformRequest request{ServiceUrl(networking.Hosts().TelemetryHost, {"v1", "metrics"}),
                                  "POST",
                                  {},
                                  Engine::JsonText(body),
                                  {{"Content-Type", "application/json"}}};
    // The collector mustn't know the player, even if the game sends platform headers to other hosts.
    if (Engine::World::Current().Quitting()) {
        networking.SendLast(request, Engine::TimeSpan::FromSeconds(1));
    } else {
        networking.Send(request, PlatformNetworkingOptions());
    }
}

Engine::Task<> PlatformTelemetry::FlushRegularly(Engine::CancelToken paused) {
    while (true) {
        // Read again on each turn, with a floor of one second: 200 becomes 1000. The loop has no
        // exit of its own and relies on the token to end the wait.
        const int interval = std::max(options.FlushIntervalInMilliseconds, 1000);
        co_await Engine::Delay(Engine::TimeSpan::FromMilliseconds(interval), paused);
        Flush();
    }
}

void PlatformTelemetry::Pause() {
    loop.Cancel();
    // These two calls come before Flush(), so that values recorded during them are still part of
    // this request.
    GameMetrics::EndTrackingSessionTime();
    metrics.SessionEnds(false);
    Flush();
}

void PlatformTelemetry::Resume() {
    // Also ends a loop that is still running if no Pause() came before, else two loops would flush
    // side by side.
    loop.Cancel();
    // The old source stays cancelled, so the new loop needs a token from a fresh one.
    loop = Engine::CancelSource();
    GameMetrics::StartTrackingSessionTime();
    FlushRegularly(loop.Token());
}

}  // namespace Harrowen::Platform
