#pragma once

#include <string>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct AnalyticsEventsConfig {
    /// Whether an event is sent, by event name. Events that aren't listed are sent.
    Engine::OrderedMap<std::string, bool> eventStatus;
    void Describe(Engine::Fields& fields) { fields("EventStatus", eventStatus); }
};

/// Configuration to disable individual analytics events.
class AnalyticsEventsData : public RemoteConfigurableData<AnalyticsEventsConfig> {
public:
    bool IsEventEnabled(std::string_view name) const {
        const bool* status = RemoteConfig().eventStatus.Find(name);
        return !status || *status;
    }
};

}  // namespace Stratolance
