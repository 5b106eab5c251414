/*
 * Describes the display data of paint jobs and finds them by id. Patterns and skins are kept in
 * separate lists with separate indices, and lookups go through the indices that Initialize builds.
 */
#include "data/cosmetics/PaintJob.h"

#include "data/Services.h"

namespace Stratolance {

void PaintJob::Describe(Engine::Fields& fields) {
    ConsumableDisplayInfo::Describe(fields);
    fields("thumbnailReference", thumbnailReference)("textureReference", textureReference);
    fields("emissionReference", emissionReference)("scale", scale)("materialOverrides", materialOverrides);
}

std::string PaintJob::GetNameLocalized() const {
    return Services::GetLocalizedString("paintJobName_" + Id());
}
std::string PaintJob::GetConsumableTypeLocalized(Dravo::LocalizationPreprocess preprocess) const {
    return Services::GetLocalizedStringWithPreprocessing("paintJobs", preprocess);
}

// Duplicates are looked for within each list only, so a pattern and a skin may share an id.
void PaintJobCollection::Initialize() {
    patternsById = ItemIndex<Pattern>(patterns);
    skinsById = ItemIndex<Skin>(skins);
}

const PaintJob* PaintJobCollection::GetPaintJobById(std::string_view id) const {
    if (const Skin* skin = GetSkinById(id)) return skin;
    return GetPatternById(id);
}

// Reads the lists and not the indices, so it doesn't depend on Initialize. The result is a new
// list; adding to it doesn't change the collection.
ItemList<PaintJob> PaintJobCollection::AllPaintJobs() const {
    ItemList<PaintJob> all(patterns.begin(), patterns.end());
    all.insert(all.end(), skins.begin(), skins.end());
    return all;
}

void PaintJobMaterialOverrides::Describe(Engine::Fields& fields) {
    fields("smoothnessEnabled", smoothnessEnabled)("smoothness", smoothness);
    fields("emissionEnabled", emissionEnabled)("emissionColor", emissionColor);
}
void PaintJobCollection::Describe(Engine::Fields& fields) {
    fields("patterns", patterns)("skins", skins);
}

}  // namespace Stratolance
