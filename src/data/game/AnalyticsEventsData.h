#pragma once

#include <string>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct AnalyticsEventsConfig {
    /// By event name.
    Engine::OrderedMap<std::string, bool> eventStatus;
    void Describe(Engine::Fields& fields) { fields("EventStatus", eventStatus); }
};

/// Switches single analytics events off.
class AnalyticsEventsData : public RemoteConfigurableData<AnalyticsEventsConfig> {
public:
    bool IsEventEnabled(std::string_view name) const {
        const bool* status = RemoteConfig().eventStatus.Find(name);
        return !status || *status;
    }
};

}  // namespace Stratolance
