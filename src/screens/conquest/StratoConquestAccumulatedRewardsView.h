#pragma once

#include "data/economy/Reward.h"
#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

struct Consumable;
class ConsumableCollection;

/// A reward, prepared for display in the Strato Conquest.
struct StratoConquestRewardDisplayInfo {
    Engine::OrderedMap<const Consumable*, int> consumableRewards;
    RewardCurrency currencyRewards;
    Engine::Sprite imageHardCurrency, imageSoftCurrency;

    /// Leaves out items that this version of the game doesn't know.
    StratoConquestRewardDisplayInfo(const Reward& reward, const ConsumableCollection& items, int playerTier);

    /// Returns the picture of the first reward. Empty if there are no rewards.
    Engine::Sprite GetFirstRewardSprite() const;
};

/// Shows one kind of reward, either as something that the player can find in a run or with the amount that they have
/// collected.
class StratoConquestLootItem final : public Engine::Component {
public:
    /// Returns the id under which amounts are added up. Items of the same archetype have the same id.
    static const std::string& ItemIdOf(const Consumable& consumable);

    void Setup(const Consumable& consumable);
    void Setup(const std::string& id, const Engine::Sprite& sprite);
    void ShowAmount(int64_t value);
    void HideAmount();
    void PlayPunchAnimation();

    const std::string& ItemId() const { return itemId; }
    void SetItemId(const std::string& value) { itemId = value; }
    int64_t Amount() const { return amount; }

    void Describe(Engine::Fields& fields) override;

private:
    /// filledItemImage replaces itemImage while no amount is shown.
    Engine::Ref<Engine::Image> backgroundImage, itemImage, filledItemImage;
    Engine::Ref<Engine::Text> itemAmount;
    Engine::Ref<Engine::Entity> itemAmountContainer;
    std::string itemId;
    int64_t amount = 0;
};

/// Shows all rewards that a run has collected so far.
class StratoConquestAccumulatedRewardsView final : public Engine::Component {
public:
    const Engine::Sprite& ImageSoftCurrency() const { return imageSoftCurrency; }
    const Engine::Sprite& ImageHardCurrency() const { return imageHardCurrency; }

    /// Adds the rewards to those that are shown. If punch is true, their widgets pulse briefly to attract attention.
    void UpdateRewards(const StratoConquestRewardDisplayInfo& rewards, bool punch);
    /// Returns the widget for this kind of reward. If there is none, creates one, which stays hidden until
    /// UpdateRewards.
    StratoConquestLootItem& GetRewardItem(const std::string& itemId);
    /// Returns the world position of the first reward's widget, or where it will appear. New rewards fly there.
    Engine::Vector3 GetRewardItemPosition(const StratoConquestRewardDisplayInfo& rewards);

    void Describe(Engine::Fields& fields) override;

private:
    void ShowTitle();

    Engine::Ref<Engine::Text> collectedText, nothingText;
    Engine::Ref<Engine::Entity> lootContainer;
    Engine::Ref<StratoConquestLootItem> lootItemTemplate;
    Engine::Sprite imageSoftCurrency{"icon-soft"}, imageHardCurrency{"icon-hard"};
    std::vector<Engine::Ref<StratoConquestLootItem>> earnedRewardItems;
};

}  // namespace Stratolance
