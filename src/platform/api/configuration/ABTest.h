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

/// A test that this player takes part in.
struct ABTestTest {
    std::string name, group;
    /// Negative once the player has been counted.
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

struct SegXPTracking {
    std::string trackingKey, trackingValue;
    void Describe(Engine::Fields& fields) { fields("trackingKey", trackingKey)("trackingValue", trackingValue); }
};

struct ABTestConfig {
    /// None: the service says nothing of tests, so the known ones stay as they are.
    std::optional<std::vector<ABTestTest>> tests;
    Platform::SegXPTracking SegXPTracking;
    void Describe(Engine::Fields& fields) { fields("tests", tests)("SegXPTracking", SegXPTracking); }
};

/// Where the tests of this player come from.
class IConfig {
public:
    virtual ~IConfig() = default;
    /// Null when there are none.
    virtual std::shared_ptr<const ABTestConfig> Get() = 0;
    virtual Engine::Event<>& Update() = 0;
    using Parameters = std::vector<std::pair<std::string, std::string>>;
    /// They go out with every request, as they are then.
    virtual void AddCustomParameters(std::shared_ptr<const Parameters> parameters, bool update) = 0;
};

/// Keeps the tests that the player is known to take part in.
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

/// What a game puts in place of the platform's own; absent ones stay.
struct ABTestOptions {
    std::shared_ptr<IConfig> customConfig;
    std::shared_ptr<ITestSerializer> customTestSerializer;
    std::shared_ptr<IABTestAnalyticsLogger> customLogger;
    /// Tells a service which experiments the player takes part in.
    std::function<void(const std::string& url, const std::string& path, const std::string& data)>
        customSegXpTrackingCallback;
};

}  // namespace Harrowen::Platform
