#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"
#include "libs/localization/LocalizationPreprocess.h"

namespace Harrowen::Store::Models {
struct Content;
}

namespace Stratolance {

class ConsumableDisplayInfo;
struct Consumable;
struct ScreenServices;
struct ShardCurrencyViewModel;
struct SimpleReward;
class CurrenciesData;
class Lootbox;
class PaintJob;

/// Small card with one reward and its amount, used in offers, milestones and prize lists.
class GenericOfferItem : public Engine::Component {
public:
    virtual void Setup(const Consumable& consumable, int amount, bool showRarityBadge);
    virtual void Setup(const Lootbox& lootbox, int amount);
    /// Shows the picture of an aircraft.
    virtual void Setup(const Engine::Sprite& aircraft);
    void Setup(const PaintJob& paintJob, int amount, bool showRarity = false);
    virtual void SetupSoftCurrency(int64_t amount);
    virtual void SetupHardCurrency(int64_t amount);
    virtual void SetupShard(const ShardCurrencyViewModel& viewModel);
    virtual void SetupMilestoneScore(int64_t amount);
    /// Shows an amount of a shard currency. If the currency isn't a shard, the card keeps its current picture.
    virtual void SetupCurrency(const CurrenciesData& currenciesConfig, const std::string& currencyId, int64_t amount);

    void Describe(Engine::Fields& fields) override;

private:
    /// Sets the card's pictures and amount, and hides its badges.
    void Show(const Engine::Sprite& frame, const Engine::Sprite& picture, int64_t amount);
    /// Shows no badge if the server hasn't set a rarity.
    void ShowRarityBadge(const ConsumableDisplayInfo& item);

    Engine::Ref<Engine::Image> background, itemImage, raritySprite, tierBadge;
    Engine::Ref<Engine::Text> itemAmount, tierText;
    Engine::Sprite backgroundSoftCurrency{"frame-coins"}, backgroundHardCurrency{"frame-diamonds"},
        backgroundGeneric{"frame-common"}, imageSoftCurrency{"icon-soft"}, imageHardCurrency{"icon-hard"},
        imageMilestoneScore{"icon-score"};
};

/// Reward card that also shows the reward's name.
class LabelledOfferItem final : public GenericOfferItem {
public:
    void Setup(const Consumable& consumable, int amount, bool showRarityBadge) override;
    void Setup(const Lootbox& lootbox, int amount) override;
    using GenericOfferItem::Setup;
    void SetupSoftCurrency(int64_t amount) override;
    void SetupHardCurrency(int64_t amount) override;
    void SetupShard(const ShardCurrencyViewModel& viewModel) override;

    void SetLabel(const std::string& text) { label->SetText(text); }
    void SetLabelColor(Engine::Color color) { label->SetColor(color); }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> label;
    Dravo::LocalizationPreprocess rewardLabelsPreprocess = Dravo::LocalizationPreprocess::CamelCase;
};

/// Row on the card of an offer, with a picture, a title and a description.
class TierOfferItem final : public Engine::Component {
public:
    void Setup(const std::string& titleText, const std::string& descriptionText, const Engine::Sprite& picture);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> icon;
    Engine::Ref<Engine::Text> title, description;
};

/// Row of reward cards.
class SimpleRewardsListView final : public Engine::Component {
public:
    /// Adds a card for each reward that this version of the game knows. destroyChild removes the existing cards first.
    /// If showPaintRarity is true, the cards of paint jobs show their rarity, too.
    void SetupRewards(const ScreenServices& services, const std::vector<SimpleReward>& newRewards, bool destroyChild,
                      bool showPaintRarity = false);
    /// Rewards passed to the last SetupRewards.
    const std::vector<SimpleReward>& Rewards() const { return rewards; }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<GenericOfferItem> itemPrefab;
    Engine::Ref<Engine::RectTransform> itemsContainer;
    std::vector<SimpleReward> rewards;
};

/// Adds a copy of the template for each reward in the product's content that this version of the game knows. most is
/// the maximum number of cards, not counting paint jobs. showRarity adds badges for the rarity of consumables.
void AddOfferItems(const ScreenServices& services, const Harrowen::Store::Models::Content& content,
                   const GenericOfferItem& prefab, Engine::Entity& parent, size_t most = SIZE_MAX,
                   bool showRarity = true);

}  // namespace Stratolance
