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

    /// items: the ids of what can be in the box.
    void Setup(const Lootbox& lootbox, const LootboxRewardsConfig& config, const std::vector<std::string>& items,
               const ConsumableCollection& consumables);

private:
    Engine::Ref<Engine::Text> headerText, guaranteedRewardsText;
    /// From common to legendary.
    std::vector<Engine::Ref<Engine::Text>> rarityTexts;
};

/// The texts of the popup, in rich text.
namespace LootboxDropRates {
std::string FormatCurrencies(const LootboxRewardsConfig& config);
/// Those that serve any aircraft.
std::string FormatShards(const LootboxRewardsConfig& config);
std::string FormatGuaranteedItems(const LootboxRewardsConfig& config, const ConsumableCollection& consumables);
std::string FormatChanceItemsForRarity(std::string_view rarity, const LootboxRewardsConfig& config,
                                       const std::vector<std::string>& items, const ConsumableCollection& consumables);
}  // namespace LootboxDropRates

/// Tells what a box can hold for the player's tier, and how likely it is.
class LootboxDropRatePopupViewController final : public ViewControllerImplementation<LootboxDropRatePopupView>,
                                                 private ScreenServices {
public:
    explicit LootboxDropRatePopupViewController(const ScreenServices& services) : ScreenServices(services) {
        FadeOutSeconds = UsualFadeOut;
    }

    /// Before it is presented.
    void Setup(LootboxQuality quality);

private:
    void Present() override;
};

/// What a box of that quality holds now for a player of this tier, with the bonuses of a supply rush. None for a
/// quality that isn't configured.
std::optional<LootboxRewardsConfig> GetLootboxRewards(const ScreenServices& services, LootboxQuality quality);

}  // namespace Stratolance
