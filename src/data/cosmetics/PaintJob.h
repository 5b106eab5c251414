#pragma once

#include <string>

#include "data/ItemList.h"
#include "data/items/ConsumableDisplayInfo.h"

namespace Stratolance {

/// What a paint job changes about an aircraft's material besides its colours.
struct PaintJobMaterialOverrides {
    bool smoothnessEnabled = false, emissionEnabled = false;
    float smoothness = 0;
    Engine::Color emissionColor = Engine::Color::Clear;

    void Describe(Engine::Fields& fields);
    /// To an aircraft's MaterialProperties.
    template <class MaterialProperties>
    void Apply(MaterialProperties& input) const {
        if (smoothnessEnabled) input.smoothness = smoothness;
        if (emissionEnabled) input.emissionColor = emissionColor;
    }
};

/// The looks of a finish that an aircraft can wear. Its price and rules stand in the PaintJobConfig of the same id.
class PaintJob : public ConsumableDisplayInfo {
public:
    void Describe(Engine::Fields& fields);

    // Names of pictures
    const std::string& ThumbnailReference() const { return thumbnailReference; }
    const std::string& TextureReference() const { return textureReference; }
    /// Empty without an emission texture.
    const std::string& EmissionReference() const { return emissionReference; }

    /// Of the texture on the aircraft.
    float Scale() const { return scale; }
    bool HasEmissionTexture() const { return materialOverrides.emissionEnabled; }
    PaintJobMaterialOverrides MaterialOverrides() const { return materialOverrides; }

    using ConsumableDisplayInfo::GetNameLocalized;
    std::string GetNameLocalized() const override;
    std::string GetDescriptionLocalized() const override { return {}; }
    std::string GetConsumableTypeLocalized(Dravo::LocalizationPreprocess preprocess) const override;

private:
    std::string thumbnailReference, textureReference, emissionReference;
    float scale = 2;
    PaintJobMaterialOverrides materialOverrides;
};

/// For any aircraft.
class Pattern final : public PaintJob {};
/// For one aircraft.
class Skin final : public PaintJob {};

/// The looks of all paint jobs.
class PaintJobCollection {
public:
    void Describe(Engine::Fields& fields);
    /// Throws std::invalid_argument when two patterns, or two skins, have the same id.
    void Initialize();

    // Null for an unknown id. Additions count from the next Initialize on

    const Skin* GetSkinById(std::string_view id) const { return skinsById.Find(id); }
    const Pattern* GetPatternById(std::string_view id) const { return patternsById.Find(id); }
    /// A skin goes before a pattern of the same id.
    const PaintJob* GetPaintJobById(std::string_view id) const;

    void AddPattern(std::shared_ptr<Pattern> pattern) { PutItem(patterns, std::move(pattern)); }
    void AddSkin(std::shared_ptr<Skin> skin) { PutItem(skins, std::move(skin)); }
    /// Patterns first.
    ItemList<PaintJob> AllPaintJobs() const;

private:
    ItemList<Pattern> patterns;
    ItemList<Skin> skins;
    ItemIndex<Pattern> patternsById;
    ItemIndex<Skin> skinsById;
};

}  // namespace Stratolance
