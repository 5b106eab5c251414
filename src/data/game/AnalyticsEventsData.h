#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct AnalyticsEventsConfig {
    void Describe(Engine::Fields&) {}
};

class AnalyticsEventsData : public RemoteConfigurableData<AnalyticsEventsConfig> {};

}  // namespace Stratolance
