#pragma once

#include <string>

#include "engine/base/OrderedMap.h"

namespace Harrowen::Platform {

using AnalyticsParameters = Engine::OrderedMap<std::string, std::string>;

/// Takes the analytics events of the platform's services.
class IAnalytics {
public:
    virtual ~IAnalytics() = default;
    /// oneTime: only the first of its name counts.
    virtual void SendEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) = 0;
};

}  // namespace Harrowen::Platform
