#pragma once

#include "data/items/LootboxQuality.h"
#include "engine/ui/Control.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

class ConsumableCollection;
class Lootbox;
class LootboxRewardsConfig;
struct Consumable;

class LootboxDropRatePopupView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;

    /// items: ids of the consumables that the lootbox can contain.
    void Setup(const Lootbox& lootbox, const LootboxRewardsConfig& config, const std::vector<std::string>& items,
               const ConsumableCollection& consumables);

private:
    Engine::Ref<Engine::Text> headerText, guaranteedRewardsText;
    /// One text for each rarity, from common to legendary.
    std::vector<Engine::Ref<Engine::Text>> rarityTexts;
};

/// Functions that write the texts of LootboxDropRatePopupView, as rich text.
namespace LootboxDropRates {
std::string FormatCurrencies(const LootboxRewardsConfig& config);
/// Lists only generic shards, which can be used for any aircraft.
std::string FormatShards(const LootboxRewardsConfig& config);
std::string FormatGuaranteedItems(const LootboxRewardsConfig& config, const ConsumableCollection& consumables);
std::string FormatChanceItemsForRarity(std::string_view rarity, const LootboxRewardsConfig& config,
                                       const std::vector<std::string>& items, const ConsumableCollection& consumables);
}  // namespace LootboxDropRates

/// Popup that lists what a lootbox can contain at the player's tier, with the chances.
class LootboxDropRatePopupViewController final : public ViewControllerImplementation<LootboxDropRatePopupView>,
                                                 private ScreenServices {
public:
    explicit LootboxDropRatePopupViewController(const ScreenServices& services) : ScreenServices(services) {
        FadeOutSeconds = UsualFadeOut;
    }

    /// Call it before presenting the popup.
    void Setup(LootboxQuality quality);

private:
    void Present() override;
};

/// Returns what a lootbox of this quality can contain at the player's tier, including the bonuses of a running supply
/// rush. Empty if the quality isn't configured for that tier.
std::optional<LootboxRewardsConfig> GetLootboxRewards(const ScreenServices& services, LootboxQuality quality);

}  // namespace Stratolance
