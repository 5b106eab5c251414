/*
 * Finds flags by country code, by continent or at random. Initialize builds an index from
 * lower-case codes to positions in the list, and GetByCountryCode relies on it, so it has to run
 * again whenever the list changes. The lookups return references or pointers into the list, which
 * are valid only as long as the list isn't modified.
 */
#include "data/social/FlagCollection.h"

#include "data/Services.h"
#include "engine/base/Text.h"
#include "engine/world/World.h"

namespace Stratolance {

std::string FlagData::CountryName() const {
    std::string key = "countryCode_" + countryCode, name = Services::GetLocalizedString(key);
    // A result equal to the key means that there is no translation, so the configured name is
    // used.
    return name == key ? countryName : name;
}

void FlagCollection::Initialize() {
    flagsDict.clear();
    for (size_t i = 0; i < flags.size(); ++i) {
        std::string code = Engine::ToLower(flags[i].CountryCode());
        // The first flag with a code wins; later ones can still be drawn at random.
        if (flagsDict.contains(code)) {
            Engine::Log(Engine::LogLevel::Error, "[FlagCollection] Duplicate country code: " + code);
        } else {
            flagsDict[code] = i;
        }
    }
}

const FlagData& FlagCollection::GetByCountryCode(std::string_view countryCode) const {
    if (countryCode.empty()) return GetRandomFlag();
    const size_t* found = flagsDict.Find(Engine::ToLower(countryCode));
    if (!found) found = flagsDict.Find(DefaultFlagKey);
    return found ? flags[*found] : GetRandomFlag();
}

const FlagData& FlagCollection::GetRandomFlag() const {
    // Static, so that the returned reference stays valid when there are no flags.
    static const FlagData none;
    return flags.empty() ? none : flags[size_t(Engine::World::Current().Randoms().Range(0, int(flags.size())))];
}

std::vector<const FlagData*> FlagCollection::OfContinent(Continent continent) const {
    std::vector<const FlagData*> found;
    for (const FlagData& flag : flags) {
        if (flag.Continent() == continent) found.push_back(&flag);
    }
    return found;
}

void FlagData::Describe(Engine::Fields& fields) {
    fields("countryCode", countryCode)("countryName", countryName)("continent", continent)("sprite", sprite);
}
void FlagCollection::Describe(Engine::Fields& fields) {
    fields("flags", flags);
}

}  // namespace Stratolance
