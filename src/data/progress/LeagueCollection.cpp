/*
 * Finds the display data of leagues, which are their names, pictures and division pictures. Names
 * are translated at each call, so they aren't stored here.
 */
#include "data/progress/LeagueCollection.h"

#include "data/Services.h"

namespace Stratolance {

std::string LeagueData::NameLocalized() const {
    return Services::GetLocalizedString(localizationKey);
}

// Searches in list order, so the first of several equal ids wins. The pointer refers to an element
// of the collection.
const LeagueData* LeagueCollection::GetById(std::string_view tierId) const {
    for (const LeagueData& league : leagues) {
        if (league.Id() == tierId) return &league;
    }
    return nullptr;
}

std::string LeagueCollection::GetDivisionSprite(int division) const {
    // Division 1 has the picture at index 0. The lower bound matters for division 0, which would
    // pass the size check and then wrap around to a huge index.
    return division >= 1 && size_t(division) <= divisionImages.size() ? divisionImages[size_t(division) - 1] : "";
}

void LeagueData::Describe(Engine::Fields& fields) {
    fields("id", id)("sprite", sprite)("localizationKey", localizationKey);
}
void LeagueCollection::Describe(Engine::Fields& fields) {
    fields("leagues", leagues)("divisionImages", divisionImages);
}

}  // namespace Stratolance
