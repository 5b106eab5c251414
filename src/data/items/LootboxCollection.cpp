/*
 * Finds a lootbox's display data by its quality and turns its localization key into texts through
 * Services.
 */
#include "data/items/LootboxCollection.h"

#include "data/Services.h"
#include "engine/base/Text.h"

namespace Stratolance {

void Lootbox::Describe(Engine::Fields& fields) {
    fields("qualityId", qualityId)("localizationKey", localizationKey)("icon", icon)("modelAssetKey", modelAssetKey);
}

std::string Lootbox::GetBoxLocalizedName() const {
    return Services::GetLocalizedString(localizationKey);
}
std::string Lootbox::GetBoxLocalizedNameWithPreprocessing(Dravo::LocalizationPreprocess preprocess) const {
    return Services::GetLocalizedStringWithPreprocessing(localizationKey, preprocess);
}
std::string Lootbox::GetBoxLocalizedDropRateHeader() const {
    // The key of the header is derived from that of the name: "box" gives
    // "box_chestContentHeader".
    return Services::GetLocalizedString(localizationKey + "_chestContentHeader");
}

// Searches in list order, so the first of several entries with the same quality wins. The pointer
// refers to an element of the list and must not be used after the list changes.
const Lootbox* LootboxCollection::GetById(std::string_view id, bool ignoreCase) const {
    for (const Lootbox& lootbox : lootboxes) {
        bool same = ignoreCase ? Engine::EqualIgnoringCase(lootbox.QualityId(), id) : lootbox.QualityId() == id;
        if (same) return &lootbox;
    }
    return nullptr;
}

void LootboxCollection::Describe(Engine::Fields& fields) {
    fields("lootboxes", lootboxes);
}

}  // namespace Stratolance
