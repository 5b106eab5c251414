#pragma once

#include "engine/base/Describe.h"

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
    std::vector<ABTestTest> tests;
    Platform::SegXPTracking SegXPTracking;
    void Describe(Engine::Fields& fields) { fields("tests", tests)("SegXPTracking", SegXPTracking); }
};

}  // namespace Harrowen::Platform
