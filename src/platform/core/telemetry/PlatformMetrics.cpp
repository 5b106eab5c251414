/*
 * Collects counters, gauges and histograms until they are taken for sending. PlatformMetrics keeps
 * one instrument for each name and hands it out again on later requests; each instrument keeps one
 * point for each set of call tags. Counter, Gauge and Histogram differ only in the function they
 * give to MetricInstrument::Record, which finds or creates the point and runs that function under
 * the instrument's lock. Take moves the points out, so each batch covers just what was recorded
 * since the previous one.
 */
#include "platform/core/telemetry/PlatformMetrics.h"

#include <algorithm>

#include "engine/base/Text.h"

namespace Harrowen::Platform {
namespace {

constexpr int LongestTag = 200;

/// Converts the text to lower case and replaces forbidden characters by "_". Characters outside ASCII become one "_"
/// for each UTF-16 unit.
std::string SanitizeMetric(const std::string& text, std::string_view allowed) {
    const auto isAscii = [](char letter) { return uint8_t(letter) < 0x80; };
    std::string clean;
    for (auto next = text.begin(); next != text.end();) {
        // Handles a whole run outside ASCII at once, then one ASCII letter. "Größe" becomes
        // "gr__e", and an emoji that needs two UTF-16 units becomes "__".
        const auto ascii = std::find_if(next, text.end(), isAscii);
        clean.append(Engine::Utf16Length({next, ascii}), '_');
        if (ascii == text.end()) break;
        const char letter = *ascii >= 'A' && *ascii <= 'Z' ? char(*ascii - 'A' + 'a') : *ascii;
        const bool isPlain = (letter >= 'a' && letter <= 'z') || (letter >= '0' && letter <= '9');
        clean += isPlain || allowed.find(letter) != allowed.npos ? letter : '_';
        next = ascii + 1;
    }
    return clean;
}
std::string SanitizeTag(const std::string& text) {
    return SanitizeMetric(text, "_./-");
}

bool IsUnnamed(const std::string& text) {
    return text.find_first_not_of(" \t\r\n") == text.npos;
}
std::string ExportedName(const std::string& name, const std::string& unit) {
    // Name "load" with unit "ms" gives "load_ms". If one of them is blank the other stands alone,
    // and if both are, the name is empty.
    std::string full = IsUnnamed(name) ? (IsUnnamed(unit) ? "" : unit) : (IsUnnamed(unit) ? name : name + "_" + unit);
    return SanitizeMetric(full, "_.");
}

int64_t UtcNowInNanoSeconds() {
    Engine::World* world = Engine::World::CurrentOrNull();  // null on threads that the game has started itself
    const Engine::DateTime now = world ? world->Time().UtcNow() : Engine::DateTime::SystemNow();
    // The clock gives milliseconds, so the last six digits are zero.
    return now.ToUnixMilliseconds() * 1'000'000;
}

MetricTags Attributes(const MetricTags& tags) {
    MetricTags attributes;
    for (const auto& [key, value] : tags) {
        std::string cleanKey = SanitizeTag(key), cleanValue = SanitizeTag(value);
        // The limit is for key and value together, after cleaning: 200 characters pass, 201 drop
        // the tag. The point is still recorded without it.
        if (cleanKey.size() + cleanValue.size() > LongestTag) {
            Engine::Log(Engine::LogLevel::Warning, "Ignoring invalid tag " + key + " with value " + value +
                                                       ", errors found: should have at most 200 characters.");
        } else {
            // Keys that are equal after cleaning, such as "Mode" and "mode", share one entry, and
            // the later value wins.
            attributes[cleanKey] = cleanValue;
        }
    }
    return attributes;
}

template <class Instrument>
std::shared_ptr<MetricInstrument> MakeInstrument(MetricKind kind, Metric form, MetricTags tags) {
    return std::make_shared<Instrument>(kind, std::move(form), std::move(tags));
}

}  // namespace

MetricInstrument::MetricInstrument(MetricKind kind, Metric newForm, MetricTags tags)
    : form([&] {
          // The kind is set here because the forms from CreateCounter and CreateGauge don't carry
          // one.
          newForm.Kind = kind;
          return std::move(newForm);
      }()),
      tags(std::move(tags)),
      startTime(UtcNowInNanoSeconds()) {}

void MetricInstrument::Record(const MetricTags& callTags,
                              const std::function<void(MetricPoint& point, bool isNew)>& record) {
    // The key is made of the call's tags alone, since the instrument's own tags are the same for
    // all its points. Tags are merged and cleaned only when a point is new.
    std::string key;
    for (const auto& [name, value] : callTags) key += name + ":" + value + ",";
    std::lock_guard guard(lock);
    MetricPoint* point = points.Find(key);
    bool isNew = !point;
    if (isNew) {
        MetricTags merged = tags;
        for (const auto& [name, value] : callTags) {
            const std::string* own = tags.Find(name);
            // Repeating an instrument's tag with the same value is allowed. A different value
            // throws before the point is added, so a refused call leaves no empty point behind.
            if (own && *own != value) throw std::invalid_argument("Tag " + name + " has another value already");
            merged[name] = value;
        }
        point = &points[key];
        point->Attributes = Attributes(merged);
        point->StartTimeUnixNano = startTime;
    }
    // Runs while the lock is held, so the function must not call back into this instrument.
    record(*point, isNew);
    point->TimeUnixNano = UtcNowInNanoSeconds();
}

std::optional<Metric> MetricInstrument::Take() {
    Engine::OrderedMap<std::string, MetricPoint> taken;
    {
        std::lock_guard guard(lock);
        // The first call returns the metric even without points; later calls return nothing if
        // there is nothing new. The exchange must come first in the condition, so that it happens
        // on each call.
        if (std::exchange(isKnown, true) && points.empty()) return std::nullopt;
        // The swap keeps the lock short and restarts the values: after Add(2) and Add(3) the taken
        // point holds 5, and a following Add(1) begins a new point.
        std::swap(taken, points);
    }
    Metric metric = form;
    for (auto& [key, point] : taken) metric.DataPoints.push_back(std::move(point));
    return metric;
}

void Counter::Add(int amount, const MetricTags& tags) {
    Record(tags, [amount](MetricPoint& point, bool) {
        // The sum is made in 64 bits and then limited, so a full counter stays at INT32_MAX
        // instead of overflowing.
        point.Value = int(std::clamp<int64_t>(int64_t(point.Value) + amount, INT32_MIN, INT32_MAX));
    });
}

void Gauge::Set(int value, const MetricTags& tags) {
    Record(tags, [value](MetricPoint& point, bool) { point.Value = value; });
}

void Histogram::Observe(double value, const MetricTags& tags) {
    Record(tags, [this, value](MetricPoint& point, bool isNew) {
        if (isNew) {
            // Starts from the first value; starting from 0 would give a wrong minimum for positive
            // values and a wrong maximum for negative ones.
            point.Min = point.Max = value;
            // One bucket more than there are bounds, for values above the last bound. Without
            // bounds, a single bucket counts everything.
            point.BucketCounts.resize(Bounds().size() + 1);
        }
        point.Min = std::min(point.Min, value);
        point.Max = std::max(point.Max, value);
        point.Sum += value;
        ++point.Count;
        // A value equal to a bound belongs to the bucket below it. With bounds 10 and 20, the
        // value 10 goes to bucket 0, 15 to bucket 1 and 25 to bucket 2.
        ++point.BucketCounts[size_t(std::lower_bound(Bounds().begin(), Bounds().end(), value) - Bounds().begin())];
    });
}

PlatformMetrics::PlatformMetrics(MetricTags globalTags, PlatformLogger logger)
    : globalTags(std::move(globalTags)), logger(std::move(logger)) {}

std::shared_ptr<MetricInstrument> PlatformMetrics::GetOrAdd(
    MetricKind kind, const std::string& name, Metric form, const MetricTags& tags,
    std::shared_ptr<MetricInstrument> (*make)(MetricKind kind, Metric form, MetricTags tags)) {
    MetricTags all = globalTags;
    for (const auto& [key, value] : tags) {
        // Checked before the lookup, so a global tag is refused even if its value is the same or
        // the instrument already exists.
        if (globalTags.contains(key)) {
            throw std::invalid_argument("Cannot add tag `" + key + "` since it is a default global tag");
        }
        all[key] = value;
    }
    form.Name = ExportedName(name, form.Unit.value_or(""));
    std::lock_guard guard(lock);
    // The key is the name as given, not the exported one. An existing instrument keeps its
    // description, unit, tags and bounds, and those of this call are ignored.
    if (auto found = instruments.Find(name)) {
        if ((*found)->Kind() == kind) {
            logger.LogDebug("Found instrument with the same name, returning the existing one",
                            {{"instrument_name", name}});
            return *found;
        }
        // Indexed by the number of the MetricKind, so the order must match that enum. The message
        // names the requested kind, not the existing one.
        static constexpr const char* Names[] = {"DeltaAggregationCounter", "DeltaAggregationGauge",
                                                "DeltaAggregationHistogram"};
        throw std::invalid_argument(std::string("Cannot create a different metric of type `") + Names[int(kind)] +
                                    "` with the same name as an existing metric");
    }
    logger.LogDebug("Adding instrument to dictionary", {{"instrument_name", name}});
    return instruments[name] = make(kind, std::move(form), std::move(all));
}

std::shared_ptr<Counter> PlatformMetrics::CreateCounter(const std::string& name,
                                                        const std::optional<std::string>& description,
                                                        const std::optional<std::string>& unit,
                                                        const MetricTags& tags) {
    // The unchecked cast is valid because GetOrAdd returns an existing instrument only if its kind
    // is the same. The kind and the type given to MakeInstrument must therefore always match.
    return std::static_pointer_cast<Counter>(
        GetOrAdd(MetricKind::Counter, name, {{}, description, unit}, tags, MakeInstrument<Counter>));
}

std::shared_ptr<Gauge> PlatformMetrics::CreateGauge(const std::string& name,
                                                    const std::optional<std::string>& description,
                                                    const std::optional<std::string>& unit, const MetricTags& tags) {
    return std::static_pointer_cast<Gauge>(
        GetOrAdd(MetricKind::Gauge, name, {{}, description, unit}, tags, MakeInstrument<Gauge>));
}

std::shared_ptr<Histogram> PlatformMetrics::CreateHistogram(const std::string& name,
                                                            const std::optional<std::string>& description,
                                                            const std::optional<std::string>& unit,
                                                            const MetricTags& tags,
                                                            std::vector<double> explicitBounds) {
    // Histogram::Observe finds the bucket by binary search, which needs ascending bounds.
    std::sort(explicitBounds.begin(), explicitBounds.end());
    Metric form{{}, description, unit, MetricKind::Histogram, std::move(explicitBounds), {}};
    return std::static_pointer_cast<Histogram>(
        GetOrAdd(MetricKind::Histogram, name, std::move(form), tags, MakeInstrument<Histogram>));
}

std::vector<std::shared_ptr<MetricInstrument>> PlatformMetrics::GetInstrumentList() {
    // The list is a copy that shares ownership, so callers can go through it without the lock
    // while other threads add instruments.
    std::lock_guard guard(lock);
    std::vector<std::shared_ptr<MetricInstrument>> list;
    for (const auto& [name, instrument] : instruments) list.push_back(instrument);
    return list;
}

std::shared_ptr<MetricInstrument> PlatformMetrics::GetInstrument(const std::string& exportedName) {
    // Searches one by one, because the map is keyed by the original names. If two of them have the
    // same exported name, the first in the map's order is returned.
    for (auto& instrument : GetInstrumentList()) {
        if (instrument->Name() == exportedName) return instrument;
    }
    return nullptr;
}

}  // namespace Harrowen::Platform
