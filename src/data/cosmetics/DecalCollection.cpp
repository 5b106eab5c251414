/*
 * Builds the localization keys of decals from their ids and looks up decals for a list of ids.
 */
#include "data/cosmetics/DecalCollection.h"

#include "data/Services.h"

namespace Stratolance {

std::string Decal::GetNameLocalized() const {
    return Services::GetLocalizedStringWithPreprocessing("decalName_" + Id(),
                                                         Dravo::LocalizationPreprocess::AllUpperCase);
}
std::string Decal::GetDescriptionLocalized() const {
    return Services::GetLocalizedString("decalDescription_" + Id());
}

// Adds one entry for each id, in the same order and with duplicates, so that positions in the
// result match those in ids.
std::vector<const Decal*> DecalCollection::BuildListByIds(std::span<const std::string> ids) const {
    std::vector<const Decal*> list;
    for (const std::string& id : ids) list.push_back(GetById(id));
    return list;
}

void DecalCollection::Describe(Engine::Fields& fields) {
    fields("decals", decals);
}

}  // namespace Stratolance
