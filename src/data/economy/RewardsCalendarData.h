#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct RewardsCalendarConfig {
    void Describe(Engine::Fields&) {}
};

class RewardsCalendarData : public RemoteConfigurableData<RewardsCalendarConfig> {};

}  // namespace Stratolance
