#pragma once

#include "data/economy/Reward.h"
#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

struct Consumable;
class ConsumableCollection;

/// A reward as the conquest shows it.
struct StratoConquestRewardDisplayInfo {
    Engine::OrderedMap<const Consumable*, int> consumableRewards;
    RewardCurrency currencyRewards;
    Engine::Sprite imageHardCurrency, imageSoftCurrency;

    /// Items that the game doesn't know are left out.
    StratoConquestRewardDisplayInfo(const Reward& reward, const ConsumableCollection& items, int playerTier);

    /// Empty for nothing.
    Engine::Sprite GetFirstRewardSprite() const;
};

/// One thing that a run can bring, or how many of it there are already.
class StratoConquestLootItem final : public Engine::Component {
public:
    /// Items of one archetype count as one.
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
    /// filledItemImage is all there is while no amount is shown.
    Engine::Ref<Engine::Image> backgroundImage, itemImage, filledItemImage;
    Engine::Ref<Engine::Text> itemAmount;
    Engine::Ref<Engine::Entity> itemAmountContainer;
    std::string itemId;
    int64_t amount = 0;
};

/// What a run has collected so far.
class StratoConquestAccumulatedRewardsView final : public Engine::Component {
public:
    const Engine::Sprite& ImageSoftCurrency() const { return imageSoftCurrency; }
    const Engine::Sprite& ImageHardCurrency() const { return imageHardCurrency; }

    /// Adds a reward to those that are shown.
    void UpdateRewards(const StratoConquestRewardDisplayInfo& rewards, bool punch);
    /// For things with this id; a new one if there is none.
    StratoConquestLootItem& GetRewardItem(const std::string& itemId);
    /// Where the first of a bundle belongs, in the world.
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
