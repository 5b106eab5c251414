#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// Oldest versions of the operating systems that support a gamepad.
struct MinOsVersion {
    int android = 0, ios = 0;
    void Describe(Engine::Fields& fields) { fields("android", android)("ios", ios); }
};

struct ControllerInputConfig {
    bool enabled = false;
    MinOsVersion dualSense;
    void Describe(Engine::Fields& fields) { fields("enabled", enabled)("dualSense", dualSense); }
};

/// Configuration of the support for gamepads.
class ControllerInputData : public RemoteConfigurableData<ControllerInputConfig> {
public:
    bool Enabled() const { return RemoteConfig().enabled; }
    const MinOsVersion& MinDualSenseOsVersion() const { return RemoteConfig().dualSense; }
};

}  // namespace Stratolance
