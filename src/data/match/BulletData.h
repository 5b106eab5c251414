#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct BulletConfig {
    void Describe(Engine::Fields&) {}
};

class BulletData : public RemoteConfigurableData<BulletConfig> {};

}  // namespace Stratolance
