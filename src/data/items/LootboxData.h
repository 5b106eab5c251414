#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

class CurrenciesData;
class NewEconomyConfiguration;
struct LootboxConfig {
    void Describe(Engine::Fields&) {}
};

class LootboxData : public RemoteConfigurableData<LootboxConfig> {
public:
    void SetupNewEconomyParameters(const NewEconomyConfiguration&, const CurrenciesData&) {}
};

}  // namespace Stratolance
