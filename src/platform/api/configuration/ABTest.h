#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"

namespace Harrowen::Platform {

/// An A/B test that this player takes part in.
struct ABTestTest {
    std::string name, group;
    /// Version of the test. Negative if the player was excluded from it; see Burn().
    int version = 0;
    std::string state;
    bool isSegxpExperiment = false;

    bool IsFinished() const { return state == "finished"; }
    bool IsTrackable() const { return version > 0 && state != "noanalytics" && !IsFinished(); }
    std::string FormattedGroup() const { return group.empty() ? "(undef)" : group; }
    void Burn() {
        if (version >= 1) version = -version;
    }
    std::string ToString() const { return name + ":" + std::to_string(version) + "=" + FormattedGroup(); }

    void Describe(Engine::Fields& fields) {
        fields("name", name)("group", group)("version", version)("state", state);
        fields("isSegxpExperiment", isSegxpExperiment);
    }
};

/// The player's id at the experiments service (trackingValue), and the analytics parameter that contains it.
struct SegXPTracking {
    std::string trackingKey, trackingValue;
    void Describe(Engine::Fields& fields) { fields("trackingKey", trackingKey)("trackingValue", trackingValue); }
};

struct ABTestConfig {
    /// Unset if the service sent no tests. The stored tests are kept in that case.
    std::optional<std::vector<ABTestTest>> tests;
    Platform::SegXPTracking SegXPTracking;
    void Describe(Engine::Fields& fields) { fields("tests", tests)("SegXPTracking", SegXPTracking); }
};

/// Provides the A/B tests that the player takes part in.
class IConfig {
public:
    virtual ~IConfig() = default;
    /// Null if no tests have been received.
    virtual std::shared_ptr<const ABTestConfig> Get() = 0;
    virtual Engine::Event<>& Update() = 0;
    using Parameters = std::vector<std::pair<std::string, std::string>>;
    /// Adds parameters to all later requests. Each request reads their current values, so the caller may still change
    /// them. If `update` is true, a request is sent immediately.
    virtual void AddCustomParameters(std::shared_ptr<const Parameters> parameters, bool update) = 0;
};

/// Stores the tests that the player takes part in.
class ITestSerializer {
public:
    virtual ~ITestSerializer() = default;
    virtual void Save(const std::vector<ABTestTest>& tests) = 0;
    virtual std::vector<ABTestTest> Load() = 0;
    virtual void Clear() = 0;
};

class IABTestAnalyticsLogger {
public:
    virtual ~IABTestAnalyticsLogger() = default;
    virtual void LogEvent(const std::string& name, const Engine::OrderedMap<std::string, std::string>& parameters) = 0;
};

/// Implementations that replace the platform's own. Members that are null keep the platform's.
struct ABTestOptions {
    std::shared_ptr<IConfig> customConfig;
    std::shared_ptr<ITestSerializer> customTestSerializer;
    std::shared_ptr<IABTestAnalyticsLogger> customLogger;
    /// Reports to a service which experiments the player takes part in.
    std::function<void(const std::string& url, const std::string& path, const std::string& data)>
        customSegXpTrackingCallback;
};

}  // namespace Harrowen::Platform
