/*
 * Converts a jet's equipment to JSON and back by way of a helper struct that defines the field
 * names. The upgrade map becomes two parallel lists, in which equal positions belong together, and
 * reading joins them again.
 */
#include "match/jets/MatchJetData.h"

#include "engine/base/Json.h"

namespace Stratolance::Match {

namespace {
struct Form {
    std::string aircraftDataId;
    int32_t flareCount = 0;  // unused, but older texts contain it
    std::vector<std::string> upgradesKeys;
    std::vector<int32_t> upgradesValues;
    std::vector<std::string> decals;
    std::string paintJobId;

    void Describe(Engine::Fields& fields) {
        fields("AircraftDataId", aircraftDataId)("FlareCount", flareCount)("UpgradesKeys", upgradesKeys);
        fields("UpgradesValues", upgradesValues)("Decals", decals)("PaintJobId", paintJobId);
    }
};
}  // namespace

std::string MatchJetData::Serialize() const {
    Form form{.aircraftDataId = aircraftDataId, .decals = decalIds, .paintJobId = paintJobId};
    for (auto& [part, level] : upgrades) {
        form.upgradesKeys.push_back(part);
        form.upgradesValues.push_back(level);
    }
    return Engine::ToJsonText(form);
}

void MatchJetData::Deserialize(std::string_view json) {
    const Form form = Engine::FromJson<Form>(json);
    // Checked before anything is assigned, so a mismatch leaves the object unchanged and the loop
    // below can't read past the shorter list.
    if (form.upgradesKeys.size() != form.upgradesValues.size()) {
        throw Engine::JsonError("UpgradesKeys and UpgradesValues differ in length");
    }
    *this = {.aircraftDataId = form.aircraftDataId, .decalIds = form.decals, .paintJobId = form.paintJobId};
    // The assignment above has emptied the map, so no old levels remain. If a key occurs twice,
    // its last level counts.
    for (size_t i = 0; i < form.upgradesKeys.size(); ++i) upgrades[form.upgradesKeys[i]] = form.upgradesValues[i];
}

}  // namespace Stratolance::Match
