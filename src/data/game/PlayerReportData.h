#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct PlayerReportConfig {
    void Describe(Engine::Fields&) {}
};

class PlayerReportData : public RemoteConfigurableData<PlayerReportConfig> {};

}  // namespace Stratolance
