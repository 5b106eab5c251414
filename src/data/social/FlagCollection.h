#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"

namespace Stratolance {

/// The groups of the list in which players choose their flag.
enum class Continent {
    Europe,
    AfricaMiddleEastAndIndia,
    LatinAmericaAndTheCaribbean,
    AsiaPacific,
    UnitedStatesCanadaAndPuertoRico,
    Other,
};

/// A flag beside players' names.
class FlagData {
public:
    void Describe(Engine::Fields& fields);

    /// In small letters: "br"
    const std::string& CountryCode() const { return countryCode; }
    Stratolance::Continent Continent() const { return continent; }
    /// The name of a picture.
    const std::string& Sprite() const { return sprite; }
    /// In the player's language.
    std::string CountryName() const;

private:
    std::string countryCode, countryName;
    Stratolance::Continent continent = Stratolance::Continent::Other;
    std::string sprite;
};

class FlagCollection {
public:
    /// Of the flag for countries that have none here.
    static constexpr const char* DefaultFlagKey = "default";

    void Describe(Engine::Fields& fields);
    /// Once the flags are read.
    void Initialize();

    /// In any letter case. Without a code a random flag.
    const FlagData& GetByCountryCode(std::string_view countryCode) const;
    /// A random one.
    const FlagData& GetDefaultFlag() const { return GetByCountryCode({}); }
    const FlagData& GetRandomFlag() const;
    std::vector<const FlagData*> OfContinent(Continent continent) const;

private:
    std::vector<FlagData> flags;
    Engine::OrderedMap<std::string, size_t> flagsDict;
};

}  // namespace Stratolance
