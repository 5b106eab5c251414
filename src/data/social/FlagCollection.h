#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"

namespace Stratolance {

/// Groups in the list from which players choose their flag.
enum class Continent {
    Europe,
    AfricaMiddleEastAndIndia,
    LatinAmericaAndTheCaribbean,
    AsiaPacific,
    UnitedStatesCanadaAndPuertoRico,
    Other,
};

/// A flag that is shown beside players' names.
class FlagData {
public:
    void Describe(Engine::Fields& fields);

    /// Country code in lower case, such as "br".
    const std::string& CountryCode() const { return countryCode; }
    Stratolance::Continent Continent() const { return continent; }
    /// Name of the picture.
    const std::string& Sprite() const { return sprite; }
    /// Returns the name in the player's language.
    std::string CountryName() const;

private:
    std::string countryCode, countryName;
    Stratolance::Continent continent = Stratolance::Continent::Other;
    std::string sprite;
};

class FlagCollection {
public:
    /// Key of the flag that is used for countries without one.
    static constexpr const char* DefaultFlagKey = "default";

    void Describe(Engine::Fields& fields);
    /// Call it after the flags have been loaded.
    void Initialize();

    /// Accepts any letter case. Returns a random flag if the code is empty, and the default flag if it is unknown.
    const FlagData& GetByCountryCode(std::string_view countryCode) const;
    /// Returns a random flag, not the one with DefaultFlagKey.
    const FlagData& GetDefaultFlag() const { return GetByCountryCode({}); }
    const FlagData& GetRandomFlag() const;
    std::vector<const FlagData*> OfContinent(Continent continent) const;

private:
    std::vector<FlagData> flags;
    Engine::OrderedMap<std::string, size_t> flagsDict;
};

}  // namespace Stratolance
