#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct JetWeaponConfig {
    void Describe(Engine::Fields&) {}
};

class JetWeaponData : public RemoteConfigurableData<JetWeaponConfig> {};

}  // namespace Stratolance
