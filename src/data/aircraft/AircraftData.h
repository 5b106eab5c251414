#pragma once

#include <string>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

class CurrenciesData;
class NewEconomyConfiguration;

struct Aircraft {
    std::string id;
    void Describe(Engine::Fields& fields) { fields("Id", id); }
};

class AircraftData : public RemoteConfigurableData<Engine::OrderedMap<std::string, Aircraft>> {
public:
    void SetupNewEconomyParameters(const NewEconomyConfiguration&, const CurrenciesData&) {}
};

}  // namespace Stratolance
