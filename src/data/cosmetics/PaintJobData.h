#pragma once

#include "data/RemoteConfigurableData.h"
#include "data/cosmetics/CosmeticConfig.h"

namespace Stratolance {

class NewEconomyConfiguration;

/// Server configuration of a paint job.
struct PaintJobConfig : CosmeticConfig {
    std::string LocalizationKey() const { return "paintJobName_" + id; }
    std::string GetNameLocalized() const;

    /// Order of paint jobs in the store, for stable sorts: first those that are for sale at certain times only, then by
    /// tier, highest first.
    struct Compare {
        bool operator()(const PaintJobConfig* a, const PaintJobConfig* b) const;
    };
};

struct PatternConfig : PaintJobConfig {};

struct SkinConfig : PaintJobConfig {
    /// Id of the only aircraft that can wear the skin.
    std::string aircraft;
    void Describe(Engine::Fields& fields);
};

struct PaintJobs {
    Engine::OrderedMap<std::string, PatternConfig> patterns;
    Engine::OrderedMap<std::string, SkinConfig> skins;

    void Describe(Engine::Fields& fields);
};

/// The configuration of all paint jobs: patterns for any aircraft, and skins for one aircraft each.
class PaintJobData : public RemoteConfigurableData<PaintJobs> {
public:
    const Stratolance::PaintJobs& PaintJobs() const { return RemoteConfig(); }
    std::vector<std::string> PatternIds() const;
    std::vector<std::string> SkinIds() const;

    // The following functions return null if the id is unknown.

    /// Finds a pattern or a skin. Returns the pattern if both have this id.
    const PaintJobConfig* GetById(std::string_view id) const;
    const PatternConfig* GetPatternById(std::string_view id) const { return RemoteConfig().patterns.Find(id); }
    const SkinConfig* GetSkinById(std::string_view id) const { return RemoteConfig().skins.Find(id); }

    std::vector<const SkinConfig*> GetSkinsByAircraftId(std::string_view aircraftId) const;
    /// Returns patterns first, then skins.
    std::vector<const PaintJobConfig*> GetForBotsByAircraftAndTier(std::string_view aircraftId, int tier) const;

    void SetupNewEconomyParameters(const NewEconomyConfiguration& economy);

protected:
    void Repair(Stratolance::PaintJobs& paintJobs) const override;
};

}  // namespace Stratolance
