#pragma once

#include "data/RemoteConfigurableData.h"
#include "data/cosmetics/CosmeticConfig.h"

namespace Stratolance {

class NewEconomyConfiguration;

/// What servers say of a paint job.
struct PaintJobConfig : CosmeticConfig {
    std::string LocalizationKey() const { return "paintJobName_" + id; }
    std::string GetNameLocalized() const;

    /// The order of shops, for stable sorts: what is on offer only at times comes first, then the higher tiers.
    struct Compare {
        bool operator()(const PaintJobConfig* a, const PaintJobConfig* b) const;
    };
};

struct PatternConfig : PaintJobConfig {};

struct SkinConfig : PaintJobConfig {
    /// The id of the one that can wear it.
    std::string aircraft;
    void Describe(Engine::Fields& fields);
};

struct PaintJobs {
    Engine::OrderedMap<std::string, PatternConfig> patterns;
    Engine::OrderedMap<std::string, SkinConfig> skins;

    void Describe(Engine::Fields& fields);
};

/// The paint jobs that there are: patterns for all aircraft and skins for one each.
class PaintJobData : public RemoteConfigurableData<PaintJobs> {
public:
    const Stratolance::PaintJobs& PaintJobs() const { return RemoteConfig(); }
    std::vector<std::string> PatternIds() const;
    std::vector<std::string> SkinIds() const;

    // Null for an unknown id

    /// A pattern goes before a skin of the same id.
    const PaintJobConfig* GetById(std::string_view id) const;
    const PatternConfig* GetPatternById(std::string_view id) const { return RemoteConfig().patterns.Find(id); }
    const SkinConfig* GetSkinById(std::string_view id) const { return RemoteConfig().skins.Find(id); }

    // Point into the section

    std::vector<const SkinConfig*> GetSkinsByAircraftId(std::string_view aircraftId) const;
    /// Patterns first.
    std::vector<const PaintJobConfig*> GetForBotsByAircraftAndTier(std::string_view aircraftId, int tier) const;

    void SetupNewEconomyParameters(const NewEconomyConfiguration& economy);

protected:
    void Repair(Stratolance::PaintJobs& paintJobs) const override;
};

}  // namespace Stratolance
