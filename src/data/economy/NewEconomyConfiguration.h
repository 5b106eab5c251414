#pragma once

#include "data/RemoteConfigurableData.h"

namespace protos {
class Currencies;
class NewEconomyConfig;
class StarTierConfig;
}  // namespace protos

namespace Stratolance {

class NewEconomyConfiguration {
public:
    explicit NewEconomyConfiguration(const protos::NewEconomyConfig&) {}
    bool enabled = false;
};

class CurrenciesData {
public:
    void SetCurrenciesConfig(const protos::Currencies&) {}
};

struct StarTierConfig {
    void Describe(Engine::Fields&) {}
};

class StarTierData : public RemoteConfigurableData<StarTierConfig> {
public:
    void LoadFromProto(const protos::StarTierConfig*) {}
};

}  // namespace Stratolance
