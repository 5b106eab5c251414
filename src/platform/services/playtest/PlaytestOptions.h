#pragma once

namespace Harrowen::Platform::Playtest {

struct PlaytestOptions {
    /// Whether recordings contain the analytics events.
    bool RecordAnalytics = true;
};

}  // namespace Harrowen::Platform::Playtest
