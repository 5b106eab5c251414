#pragma once

#include <exception>
#include <memory>

#include "platform/api/IAnalytics.h"
#include "platform/api/Result.h"

namespace Harrowen::Platform::Clans {

/// Reports to the analytics how the player's actions in clans ended.
class ClansAnalytics {
public:
    /// Null if nothing should be reported.
    explicit ClansAnalytics(std::shared_ptr<IAnalytics> analytics) : analytics(std::move(analytics)) {}

    /// The event's name is "Clans:", the action, and "Succeeded" or "Failed". The exception of a failed outcome must be
    /// a ClanError.
    void Report(const char* action, AnalyticsParameters parameters, const Result<>& outcome) const;

private:
    const std::shared_ptr<IAnalytics> analytics;
};

}  // namespace Harrowen::Platform::Clans
