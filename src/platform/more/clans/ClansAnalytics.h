#pragma once

#include <exception>
#include <memory>

#include "platform/api/IAnalytics.h"
#include "platform/api/Result.h"

namespace Harrowen::Platform::Clans {

/// Counts how the player's doings with clans ended.
class ClansAnalytics {
public:
    /// Null counts nothing.
    explicit ClansAnalytics(std::shared_ptr<IAnalytics> analytics) : analytics(std::move(analytics)) {}

    /// The event is "Clans:", the action, and "Succeeded" or "Failed"; a failure carries a ClanError.
    void Report(const char* action, AnalyticsParameters parameters, const Result<>& outcome) const;

private:
    const std::shared_ptr<IAnalytics> analytics;
};

}  // namespace Harrowen::Platform::Clans
