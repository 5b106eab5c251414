#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"
#include "libs/localization/LocalizationPreprocess.h"

namespace Stratolance {

/// How boxes of one quality look and what they are called.
class Lootbox {
public:
    void Describe(Engine::Fields& fields);

    const std::string& QualityId() const { return qualityId; }
    /// The name of a picture.
    const std::string& Icon() const { return icon; }
    const std::string& ModelAssetKey() const { return modelAssetKey; }

    std::string GetBoxLocalizedName() const;
    std::string GetBoxLocalizedNameWithPreprocessing(Dravo::LocalizationPreprocess preprocess) const;
    std::string GetBoxLocalizedDropRateHeader() const;

private:
    std::string qualityId, localizationKey, icon, modelAssetKey;
};

/// The looks of all lootboxes.
class LootboxCollection {
public:
    void Describe(Engine::Fields& fields);
    /// Null for an unknown quality.
    const Lootbox* GetById(std::string_view id, bool ignoreCase = false) const;

private:
    std::vector<Lootbox> lootboxes;
};

}  // namespace Stratolance
