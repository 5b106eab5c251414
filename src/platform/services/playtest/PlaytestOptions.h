#pragma once

namespace Harrowen::Platform::Playtest {

struct PlaytestOptions {
    /// Recordings hold the analytics events too.
    bool RecordAnalytics = true;
};

}  // namespace Harrowen::Platform::Playtest
