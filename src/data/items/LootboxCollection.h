#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"
#include "libs/localization/LocalizationPreprocess.h"

namespace Stratolance {

/// Pictures and texts of the lootboxes of one quality.
class Lootbox {
public:
    void Describe(Engine::Fields& fields);

    const std::string& QualityId() const { return qualityId; }
    /// Name of the picture.
    const std::string& Icon() const { return icon; }
    const std::string& ModelAssetKey() const { return modelAssetKey; }

    std::string GetBoxLocalizedName() const;
    std::string GetBoxLocalizedNameWithPreprocessing(Dravo::LocalizationPreprocess preprocess) const;
    std::string GetBoxLocalizedDropRateHeader() const;

private:
    std::string qualityId, localizationKey, icon, modelAssetKey;
};

/// Display data of all lootboxes.
class LootboxCollection {
public:
    void Describe(Engine::Fields& fields);
    /// Null if the quality is unknown.
    const Lootbox* GetById(std::string_view id, bool ignoreCase = false) const;

private:
    std::vector<Lootbox> lootboxes;
};

}  // namespace Stratolance
