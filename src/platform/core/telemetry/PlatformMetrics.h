#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "platform/core/logging/PlatformLogger.h"

/// Measurements of the platform's services and of the game, kept until the telemetry service takes them. Any thread may
/// record.
namespace Harrowen::Platform {

using MetricTags = Engine::OrderedMap<std::string, std::string>;

enum class MetricKind { Counter, Gauge, Histogram };

/// What was recorded under one set of tags since the last export.
struct MetricPoint {
    MetricTags Attributes;
    int64_t StartTimeUnixNano = 0;
    int64_t TimeUnixNano = 0;
    /// Of counters and gauges.
    int Value = 0;
    // Of histograms
    double Sum = 0, Min = 0, Max = 0;
    int Count = 0;
    /// One more than the bounds: the last counts what lies above them all.
    std::vector<int> BucketCounts;
};

/// One export of an instrument.
struct Metric {
    std::string Name, Description, Unit;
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
    /// Takes all points out; none when nothing was recorded since the last time. The first export may be without
    /// points: it makes the instrument known.
    std::optional<Metric> Take();

protected:
    /// The point of these tags, counted anew when it was exported. Throws std::invalid_argument when a tag contradicts
    /// one of the instrument's own.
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

/// Makes instruments and knows them by name. Asked again for a name, it gives the one that is there; of another kind,
/// it throws std::invalid_argument. The unit becomes the end of the exported name.
class PlatformMetrics {
public:
    /// The global tags go with every instrument; no other tag may have one of their names.
    PlatformMetrics(MetricTags globalTags, PlatformLogger logger);

    std::shared_ptr<Counter> CreateCounter(const std::string& name, const std::string& description = {},
                                           const std::string& unit = {}, const MetricTags& tags = {});
    std::shared_ptr<Gauge> CreateGauge(const std::string& name, const std::string& description = {},
                                       const std::string& unit = {}, const MetricTags& tags = {});
    std::shared_ptr<Histogram> CreateHistogram(const std::string& name, const std::string& description = {},
                                               const std::string& unit = {}, const MetricTags& tags = {},
                                               std::vector<double> explicitBounds = {});
    std::vector<std::shared_ptr<MetricInstrument>> GetInstrumentList();
    /// By exported name; null when there is none.
    std::shared_ptr<MetricInstrument> GetInstrument(const std::string& exportedName);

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
