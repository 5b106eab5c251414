/*
 * Shows rewards and shop offers as cards. The Setup methods of GenericOfferItem go through Show,
 * which sets frame, picture and amount and hides the badges, and then switch on the badges they
 * need; LabelledOfferItem adds a name. Cards are created on two routes: SimpleRewardsListView
 * handles lists of rewards through ShowSimpleReward, and AddOfferItems handles the content of a
 * shop offer. Both look up ids before they add a row, so that an unknown reward leaves no empty
 * card.
 */
#include "screens/offers/GenericOfferItem.h"

#include <functional>

#include "core/utilities/FormatUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/SimpleReward.h"
#include "data/economy/StoreItemMetadata.h"
#include "data/events/ArmsRaceData.h"
#include "engine/ui/Layout.h"
#include "screens/common/TopBarViewController.h"
#include "screens/rewards/ShardCurrencyViewModel.h"
#include "store/catalogue/StoreContent.h"

namespace Stratolance {

// A const object at namespace scope is local to its file, so other files can use the same name for
// theirs.
const Engine::RegisterComponents<GenericOfferItem, LabelledOfferItem, TierOfferItem, SimpleRewardsListView> registered;

// GenericOfferItem

void GenericOfferItem::Describe(Engine::Fields& fields) {
    fields("background", background)("itemImage", itemImage)("raritySprite", raritySprite)("tierBadge", tierBadge);
    fields("itemAmount", itemAmount)("tierText", tierText);
    fields("backgroundSoftCurrency", backgroundSoftCurrency)("backgroundHardCurrency", backgroundHardCurrency);
    fields("backgroundGeneric", backgroundGeneric)("imageSoftCurrency", imageSoftCurrency);
    fields("imageHardCurrency", imageHardCurrency)("imageMilestoneScore", imageMilestoneScore);
}

// Hides both badges, because the card may have shown another item before. A caller that wants a
// badge must switch it on after this call.
void GenericOfferItem::Show(const Engine::Sprite& frame, const Engine::Sprite& picture, int64_t amount) {
    background->SetPicture(frame);
    itemImage->SetPicture(picture);
    itemAmount->SetText(FormatUtils::FormatInteger(amount));
    raritySprite->Owner().SetActive(false);
    tierBadge->Owner().SetActive(false);
}

// An item without a rarity picture gets no badge.
void GenericOfferItem::ShowRarityBadge(const ConsumableDisplayInfo& item) {
    raritySprite->SetPicture(item.RaritySprite());
    raritySprite->SetColor(item.RarityColor());
    raritySprite->Owner().SetActive(!item.RaritySprite().empty());
}

// The consumable's display info must not be null. Tier 0 hides the tier badge, and tier 3 shows it
// with III.
void GenericOfferItem::Setup(const Consumable& consumable, int amount, bool showRarityBadge) {
    const ConsumableDisplayInfo& info = *consumable.consumableDisplayInfo;
    Show(info.Background(), info.Icon(), amount);
    if (showRarityBadge) ShowRarityBadge(info);
    tierBadge->Owner().SetActive(consumable.tier > 0);
    tierText->SetText(FormatUtils::DecimalToRoman(consumable.tier));
}
void GenericOfferItem::Setup(const Lootbox& lootbox, int amount) {
    Show(backgroundGeneric, lootbox.Icon(), amount);
}
void GenericOfferItem::Setup(const Engine::Sprite& aircraft) {
    Show(backgroundGeneric, aircraft, 1);
}
// A paint job without a background of its own gets the generic frame. Without showRarity, the
// rarity badge stays hidden, as Show has left it.
void GenericOfferItem::Setup(const PaintJob& paintJob, int amount, bool showRarity) {
    const std::string frame = showRarity ? paintJob.Background() : "";
    Show(frame.empty() ? backgroundGeneric : Engine::Sprite(frame), paintJob.ThumbnailReference(), amount);
    if (showRarity) ShowRarityBadge(paintJob);
}
void GenericOfferItem::SetupSoftCurrency(int64_t amount) {
    Show(backgroundSoftCurrency, imageSoftCurrency, amount);
}
void GenericOfferItem::SetupHardCurrency(int64_t amount) {
    Show(backgroundHardCurrency, imageHardCurrency, amount);
}
void GenericOfferItem::SetupShard(const ShardCurrencyViewModel& viewModel) {
    Show(backgroundSoftCurrency, viewModel.icon, viewModel.amount);
}
void GenericOfferItem::SetupMilestoneScore(int64_t amount) {
    Show(backgroundHardCurrency, imageMilestoneScore, amount);
}
void GenericOfferItem::SetupCurrency(const CurrenciesData& currenciesConfig, const std::string& currencyId,
                                     int64_t amount) {
    // If there is no icon for this currency, the card's current picture is passed back to Show and
    // so stays as it is.
    const std::string icon = currenciesConfig.TryGetShardIcon(currencyId);
    Show(backgroundSoftCurrency, icon.empty() ? itemImage->GetPicture() : Engine::Sprite(icon), amount);
}

// LabelledOfferItem

void LabelledOfferItem::Describe(Engine::Fields& fields) {
    // The base has to describe its fields too, or a labelled card would lack its background,
    // picture and amount.
    GenericOfferItem::Describe(fields);
    fields("label", label)("rewardLabelsPreprocess", rewardLabelsPreprocess);
}

// The base version is called by its qualified name, because a plain call would pick this method
// again and never end.
void LabelledOfferItem::Setup(const Consumable& consumable, int amount, bool showRarityBadge) {
    GenericOfferItem::Setup(consumable, amount, showRarityBadge);
    SetLabel(consumable.consumableDisplayInfo->GetNameLocalized(rewardLabelsPreprocess));
}
void LabelledOfferItem::Setup(const Lootbox& lootbox, int amount) {
    GenericOfferItem::Setup(lootbox, amount);
    SetLabel(lootbox.GetBoxLocalizedNameWithPreprocessing(rewardLabelsPreprocess));
}
void LabelledOfferItem::SetupSoftCurrency(int64_t amount) {
    GenericOfferItem::SetupSoftCurrency(amount);
    SetLabel(Dravo::LocalizationManager::GetLocalizedStringWithPreprocessing("coins", rewardLabelsPreprocess));
}
void LabelledOfferItem::SetupHardCurrency(int64_t amount) {
    GenericOfferItem::SetupHardCurrency(amount);
    SetLabel(Dravo::LocalizationManager::GetLocalizedStringWithPreprocessing("diamonds", rewardLabelsPreprocess));
}
void LabelledOfferItem::SetupShard(const ShardCurrencyViewModel& viewModel) {
    GenericOfferItem::SetupShard(viewModel);
    SetLabel(viewModel.DisplayFullName());
}

// TierOfferItem

void TierOfferItem::Describe(Engine::Fields& fields) {
    fields("icon", icon)("title", title)("description", description);
}

void TierOfferItem::Setup(const std::string& titleText, const std::string& descriptionText,
                          const Engine::Sprite& picture) {
    icon->SetPicture(picture);
    title->SetText(titleText);
    description->SetText(descriptionText);
}

// Lists of rewards

namespace {

/// Calls addCard only if this version of the game knows the reward.
void ShowSimpleReward(const ScreenServices& services, const SimpleReward& reward, bool showPaintRarity,
                      const std::function<GenericOfferItem&()>& addCard) {
    const GameCollections& collections = services.collections;
    // Checked before the type, so that no kind of reward gets a card for zero or less.
    if (reward.amount <= 0) return;
    switch (reward.type) {
        case RewardType::CURRENCY:
            // A category that is neither hard nor soft currency is looked up as a shard. If there
            // is no such shard, no card is added.
            if (reward.IsHardCurrency()) {
                addCard().SetupHardCurrency(reward.amount);
            } else if (reward.IsSoftCurrency()) {
                addCard().SetupSoftCurrency(reward.amount);
            } else if (const Shard* shard = services.configs.Currencies().TryGetShard(reward.category)) {
                addCard().SetupShard({*shard, reward.amount, services.configs});
            }
            return;
        case RewardType::CONSUMABLE:
            if (auto* consumable =
                    collections.consumables.GetByIdAndTryWithTier(reward.category, services.caches.player->Tier())) {
                // The last argument asks for the rarity badge. The milestone score arrives as a
                // consumable too, but is shown without one.
                addCard().Setup(*consumable, reward.amount, reward.category != ArmsRaceReward::milestoneScoreType);
            }
            return;
        case RewardType::PAINTJOB:
            // When the rarity is shown, the amount on the card is 1, whatever the reward says.
            if (auto* pattern = collections.paintJobs.GetPatternById(reward.category))
                addCard().Setup(*pattern, showPaintRarity ? 1 : reward.amount, showPaintRarity);
            return;
        case RewardType::LOOTBOX:
            if (auto* box = collections.lootboxes.GetById(reward.category, true)) addCard().Setup(*box, reward.amount);
            return;
        case RewardType::INVALID:
            return;
    }
}

}  // namespace

void SimpleRewardsListView::Describe(Engine::Fields& fields) {
    fields("itemPrefab", itemPrefab)("itemsContainer", itemsContainer);
}

void SimpleRewardsListView::SetupRewards(const ScreenServices& services, const std::vector<SimpleReward>& newRewards,
                                         bool destroyChild, bool showPaintRarity) {
    // With destroyChild, the old rows are removed first. They must be gone at once, since the loop
    // runs until the child count is 0. Without destroyChild, the new rows join the existing ones.
    Engine::Entity& container = itemsContainer->Owner();
    while (destroyChild && container.ChildCount() > 0) container.Child(0).DestroyNow();
    rewards = newRewards;
    for (const SimpleReward& reward : rewards) {
        ShowSimpleReward(services, reward, showPaintRarity,
                         [&]() -> GenericOfferItem& { return AddRow(*itemPrefab, container); });
    }
}

// Goes through the items first and then the currencies. The limit is checked before each entry and
// ends the whole function, so that items that use it up leave no room for currencies.
void AddOfferItems(const ScreenServices& services, const Harrowen::Store::Models::Content& content,
                   const GenericOfferItem& prefab, Engine::Entity& parent, size_t most, bool showRarity) {
    const GameCollections& collections = services.collections;
    size_t added = 0;
    const auto add = [&]() -> GenericOfferItem& {
        ++added;
        return AddRow(prefab, parent);
    };
    for (auto& item : content.items) {
        if (added >= most) return;
        const auto facts = StoreItemMetadata::Read(item.metadata);
        // Without readable metadata the amount isn't known, so the item is left out.
        if (!facts) continue;
        // An amount of 0 or less is shown as 1.
        const int amount = std::max(facts->amount, 1);
        const auto* consumable = collections.consumables.GetByIdAndTryWithTier(item.id, services.caches.player->Tier());
        // Takes what follows the first dot, so that box.gold gives gold. Without a dot, find
        // returns npos, and adding 1 wraps around to 0, so that the whole id is used.
        const std::string_view quality = std::string_view(item.id).substr(item.id.find('.') + 1);
        // The first collection that knows the id decides, in the order paint jobs, consumables,
        // lootboxes. An id that none of them knows adds no card.
        if (const PaintJob* paintJob = collections.paintJobs.GetPaintJobById(item.id)) {
            AddRow(prefab, parent).Setup(*paintJob, amount);
        } else if (consumable) {
            add().Setup(*consumable, amount, showRarity);
        } else if (const Lootbox* box = collections.lootboxes.GetById(quality, true)) {
            add().Setup(*box, amount);
        }
    }
    for (auto& currency : content.currencies) {
        if (added >= most) return;
        // An entry with an amount of 0 fails all three conditions, and so does a type that is
        // neither hard, soft nor a known shard.
        if (currency.type == "hard" && currency.amount > 0) {
            add().SetupHardCurrency(currency.amount);
        } else if (currency.type == "soft" && currency.amount > 0) {
            add().SetupSoftCurrency(currency.amount);
        } else if (const Shard* shard = services.configs.Currencies().TryGetShard(currency.type);
                   shard && currency.amount > 0) {
            add().SetupShard({*shard, currency.amount, services.configs});
        }
    }
}

}  // namespace Stratolance
