#pragma once

#include <exception>
#include <memory>

#include "platform/api/IAnalytics.h"
#include "platform/api/Result.h"

namespace Harrowen::Platform::Clans {

/// Sends analytics events about the player's clan actions and whether they succeeded.
class ClansAnalytics {
public:
    /// If `analytics` is null, no events are sent.
    explicit ClansAnalytics(std::shared_ptr<IAnalytics> analytics) : analytics(std::move(analytics)) {}

    /// The event's name is "Clans:", the action, and "Succeeded" or "Failed". The exception of a failed outcome must be
    /// a ClanError.
    void Report(const char* action, AnalyticsParameters parameters, const Result<>& outcome) const;

private:
    const std::shared_ptr<IAnalytics> analytics;
};

}  // namespace Harrowen::Platform::Clans
