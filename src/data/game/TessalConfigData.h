#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct TessalConfig {
    void Describe(Engine::Fields&) {}
};

class TessalConfigData : public RemoteConfigurableData<TessalConfig> {};

}  // namespace Stratolance
