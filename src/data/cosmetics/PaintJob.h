#pragma once

#include <string>

#include "data/ItemList.h"
#include "data/items/ConsumableDisplayInfo.h"

namespace Stratolance {

/// Changes to an aircraft's material, in addition to the colours of the paint job's texture.
struct PaintJobMaterialOverrides {
    bool smoothnessEnabled = false, emissionEnabled = false;
    float smoothness = 0;
    Engine::Color emissionColor = Engine::Color::Clear;

    void Describe(Engine::Fields& fields);
    /// Applies the changes to the MaterialProperties of an aircraft.
    template <class MaterialProperties>
    void Apply(MaterialProperties& input) const {
        if (smoothnessEnabled) input.smoothness = smoothness;
        if (emissionEnabled) input.emissionColor = emissionColor;
    }
};

/// Display data of a paint job. The price and the rules are in the PaintJobConfig with the same id.
class PaintJob : public ConsumableDisplayInfo {
public:
    void Describe(Engine::Fields& fields);

    // Names of the pictures.
    const std::string& ThumbnailReference() const { return thumbnailReference; }
    const std::string& TextureReference() const { return textureReference; }
    /// Empty if there is no emission texture.
    const std::string& EmissionReference() const { return emissionReference; }

    /// Scale of the texture on the aircraft.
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

/// A paint job that any aircraft can wear.
class Pattern final : public PaintJob {};
/// A paint job for one particular aircraft.
class Skin final : public PaintJob {};

/// Display data of all paint jobs.
class PaintJobCollection {
public:
    void Describe(Engine::Fields& fields);
    /// Builds the indices that the lookups use. Call it again after adding paint jobs. Throws std::invalid_argument if
    /// two patterns or two skins have the same id.
    void Initialize();

    // The following functions return null if the id is unknown.

    const Skin* GetSkinById(std::string_view id) const { return skinsById.Find(id); }
    const Pattern* GetPatternById(std::string_view id) const { return patternsById.Find(id); }
    /// Finds a skin or a pattern. Returns the skin if both have this id.
    const PaintJob* GetPaintJobById(std::string_view id) const;

    void AddPattern(std::shared_ptr<Pattern> pattern) { PutItem(patterns, std::move(pattern)); }
    void AddSkin(std::shared_ptr<Skin> skin) { PutItem(skins, std::move(skin)); }
    /// Returns patterns first, then skins.
    ItemList<PaintJob> AllPaintJobs() const;

private:
    ItemList<Pattern> patterns;
    ItemList<Skin> skins;
    ItemIndex<Pattern> patternsById;
    ItemIndex<Skin> skinsById;
};

}  // namespace Stratolance
