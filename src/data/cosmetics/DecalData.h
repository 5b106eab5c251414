#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

class NewEconomyConfiguration;
struct Decals {
    void Describe(Engine::Fields&) {}
};

class DecalData : public RemoteConfigurableData<Decals> {
public:
    void SetupNewEconomyParameters(const NewEconomyConfiguration&) {}
};

}  // namespace Stratolance
