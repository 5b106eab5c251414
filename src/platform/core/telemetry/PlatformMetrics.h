#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "platform/core/logging/PlatformLogger.h"

/// Metrics of the platform's services and of the game, collected until PlatformTelemetry sends them. Values can be
/// recorded on any thread.
namespace Harrowen::Platform {

using MetricTags = Engine::OrderedMap<std::string, std::string>;

enum class MetricKind { Counter, Gauge, Histogram };

/// Values that were recorded with the same tags since the last export.
struct MetricPoint {
    MetricTags Attributes;
    int64_t StartTimeUnixNano = 0;
    int64_t TimeUnixNano = 0;
    /// Value of a counter or gauge.
    int Value = 0;
    // Values of a histogram
    double Sum = 0, Min = 0, Max = 0;
    int Count = 0;
    /// Number of values in each bucket. Has one more element than ExplicitBounds: the last one counts the values above
    /// all bounds.
    std::vector<int> BucketCounts;
};

/// Exported values of one instrument.
struct Metric {
    std::string Name;
    /// Unset only if the device's native code gave none.
    std::optional<std::string> Description, Unit;
    MetricKind Kind = MetricKind::Counter;
    std::vector<double> ExplicitBounds;
    std::vector<MetricPoint> DataPoints;
};

class MetricInstrument {
public:
    MetricInstrument(MetricKind kind, Metric form, MetricTags tags);
    virtual ~MetricInstrument() = default;

    MetricKind Kind() const { return form.Kind; }
    const std::string& Name() const { return form.Name; }
    /// Returns and removes all recorded points. Empty if nothing was recorded since the last call, but the first call
    /// always returns a metric, to announce the instrument to the collector.
    std::optional<Metric> Take();

protected:
    /// Calls `record` with the point for these tags. isNew is true for the first value with these tags since the last
    /// export. Throws std::invalid_argument if a tag contradicts one of the instrument's own.
    void Record(const MetricTags& tags, const std::function<void(MetricPoint& point, bool isNew)>& record);
    const std::vector<double>& Bounds() const { return form.ExplicitBounds; }

private:
    const Metric form;
    const MetricTags tags;
    const int64_t startTime;
    std::mutex lock;
    bool isKnown = false;
    Engine::OrderedMap<std::string, MetricPoint> points;
};

class Counter : public MetricInstrument {
public:
    using MetricInstrument::MetricInstrument;
    void Add(int amount, const MetricTags& tags = {});
};
class Gauge : public MetricInstrument {
public:
    using MetricInstrument::MetricInstrument;
    void Set(int value, const MetricTags& tags = {});
};
class Histogram : public MetricInstrument {
public:
    using MetricInstrument::MetricInstrument;
    void Observe(double value, const MetricTags& tags = {});
};

/// Creates instruments and finds them by name. If an instrument with the same name exists, it is returned instead, or
/// std::invalid_argument is thrown if it is of another kind. The unit is appended to the exported name.
class PlatformMetrics {
public:
    /// The global tags are added to every instrument. Other tags must not use their names.
    PlatformMetrics(MetricTags globalTags, PlatformLogger logger);

    std::shared_ptr<Counter> CreateCounter(const std::string& name, const std::optional<std::string>& description = "",
                                           const std::optional<std::string>& unit = "", const MetricTags& tags = {});
    std::shared_ptr<Gauge> CreateGauge(const std::string& name, const std::optional<std::string>& description = "",
                                       const std::optional<std::string>& unit = "", const MetricTags& tags = {});
    std::shared_ptr<Histogram> CreateHistogram(const std::string& name,
                                               const std::optional<std::string>& description = "",
                                               const std::optional<std::string>& unit = "", const MetricTags& tags = {},
                                               std::vector<double> explicitBounds = {});
    std::vector<std::shared_ptr<MetricInstrument>> GetInstrumentList();
    /// Null if no instrument has this exported name.
    std::shared_ptr<MetricInstrument> GetInstrument(const std::string& exportedName);
    /// Raised just before the last metrics are sent: with false when the game goes to the background or quits, with
    /// true when the platform is destroyed. Main thread only.
    Engine::Event<bool> SessionEnds;

private:
    std::shared_ptr<MetricInstrument> GetOrAdd(MetricKind kind, const std::string& name, Metric form,
                                               const MetricTags& tags,
                                               std::shared_ptr<MetricInstrument> (*make)(MetricKind kind, Metric form,
                                                                                         MetricTags tags));

    const MetricTags globalTags;
    const PlatformLogger logger;
    std::mutex lock;
    Engine::OrderedMap<std::string, std::shared_ptr<MetricInstrument>> instruments;
};

}  // namespace Harrowen::Platform
