#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct PlayerReportConfig {
    bool shouldUsePlatformReportModule = false;
    void Describe(Engine::Fields& fields) { fields("ShouldUsePlatformReportModule", shouldUsePlatformReportModule); }
};

/// Configuration that decides whether reports about players are sent to the studio's platform or to the metagame
/// server.
class PlayerReportData : public RemoteConfigurableData<PlayerReportConfig> {
public:
    bool ShouldUsePlatformReportModule() const { return RemoteConfig().shouldUsePlatformReportModule; }
};

}  // namespace Stratolance
