/*
 * Turns rewards into a row of counters that grow as more rewards come in. The display info first
 * resolves item ids to consumables; UpdateRewards then adds each amount to the widget with the
 * matching id, and GetRewardItem clones the template when an id is new. The widgets in
 * earnedRewardItems are the shared state: they hold the totals, and the title depends on whether
 * there are any. A flying reward can ask GetRewardItemPosition for its target first, which creates
 * the widget hidden, and UpdateRewards reveals it later.
 */
#include "screens/conquest/StratoConquestAccumulatedRewardsView.h"

#include <algorithm>

#include "core/utilities/FormatUtils.h"
#include "data/items/ConsumableCollection.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Tween.h"

namespace Stratolance {

const Engine::RegisterComponents<StratoConquestLootItem, StratoConquestAccumulatedRewardsView> registered;

// StratoConquestRewardDisplayInfo

StratoConquestRewardDisplayInfo::StratoConquestRewardDisplayInfo(const Reward& reward,
                                                                 const ConsumableCollection& items, int playerTier)
    : currencyRewards(reward.currency) {
    for (const RewardConsumable& one : reward.consumables) {
        const Consumable* item = items.GetByIdAndTryWithTier(one.itemId, playerTier);
        // Two ids may resolve to the same item.
        if (item) consumableRewards[item] += one.amount;
    }
}

// Consumables come before hard currency and hard before soft, the same order as in
// GetRewardItemPosition, so that a flying picture and its target belong to the same reward. The
// constructor doesn't set the two currency pictures; they have to be assigned before this is
// called.
Engine::Sprite StratoConquestRewardDisplayInfo::GetFirstRewardSprite() const {
    if (!consumableRewards.empty()) return consumableRewards.begin()->first->consumableDisplayInfo->Icon();
    if (currencyRewards.hard > 0) return imageHardCurrency;
    return currencyRewards.soft > 0 ? imageSoftCurrency : Engine::Sprite();
}

// StratoConquestLootItem

const std::string& StratoConquestLootItem::ItemIdOf(const Consumable& consumable) {
    // The result refers to a string inside the consumable, so it must not be kept longer than the
    // consumable.
    return consumable.archetype.empty() ? consumable.id : consumable.archetype;
}

void StratoConquestLootItem::Describe(Engine::Fields& fields) {
    fields("backgroundImage", backgroundImage)("itemImage", itemImage)("filledItemImage", filledItemImage);
    fields("itemAmountContainer", itemAmountContainer)("itemAmount", itemAmount);
}

void StratoConquestLootItem::Setup(const Consumable& consumable) {
    Setup(ItemIdOf(consumable), consumable.consumableDisplayInfo->Icon());
}

void StratoConquestLootItem::Setup(const std::string& id, const Engine::Sprite& sprite) {
    itemImage->SetPicture(sprite);
    filledItemImage->SetPicture(sprite);
    itemId = id;
    // This also sets the amount to 0, so a caller that wants to go on counting must read Amount()
    // before Setup.
    HideAmount();
}

void StratoConquestLootItem::HideAmount() {
    itemImage->Owner().SetActive(false);
    filledItemImage->Owner().SetActive(true);
    itemAmountContainer->SetActive(false);
    amount = 0;
}

void StratoConquestLootItem::ShowAmount(int64_t value) {
    amount = value;
    itemAmount->SetText(FormatUtils::FormatInteger(value));
    itemImage->Owner().SetActive(true);
    filledItemImage->Owner().SetActive(false);
    itemAmountContainer->SetActive(true);
}

void StratoConquestLootItem::PlayPunchAnimation() {
    Engine::PunchPosition(backgroundImage->Owner(), {0, -20, 0}, 0.3f);
}

// StratoConquestAccumulatedRewardsView

void StratoConquestAccumulatedRewardsView::Describe(Engine::Fields& fields) {
    fields("collectedText", collectedText)("nothingText", nothingText);
    fields("lootContainer", lootContainer)("lootItemTemplate", lootItemTemplate);
    fields("imageSoftCurrency", imageSoftCurrency)("imageHardCurrency", imageHardCurrency);
}

StratoConquestLootItem& StratoConquestAccumulatedRewardsView::GetRewardItem(const std::string& itemId) {
    for (auto& item : earnedRewardItems) {
        if (item->ItemId() == itemId) return *item;
    }
    StratoConquestLootItem& item = *lootItemTemplate->Owner().Clone(lootContainer.Get()).Get<StratoConquestLootItem>();
    // The id is set at once, so that the next call with the same id finds this widget instead of
    // cloning another.
    item.SetItemId(itemId);
    item.Owner().SetActive(false);  // until the reward has arrived
    earnedRewardItems.emplace_back(&item);
    ShowTitle();
    return item;
}

void StratoConquestAccumulatedRewardsView::UpdateRewards(const StratoConquestRewardDisplayInfo& rewards, bool punch) {
    const auto add = [&](const std::string& id, const Engine::Sprite& sprite, int64_t more) {
        StratoConquestLootItem& item = GetRewardItem(id);
        // Must be read before Setup, which resets it. If the widget shows 40 and 15 more arrive,
        // before is 40, Setup sets the amount to 0 and ShowAmount gets 55. A new widget starts
        // from 0.
        const int64_t before = item.Amount();
        item.Setup(id, sprite);
        item.ShowAmount(before + more);
        item.Owner().SetActive(true);
        if (punch) item.PlayPunchAnimation();
    };
    for (auto& [consumable, amount] : rewards.consumableRewards) {
        add(StratoConquestLootItem::ItemIdOf(*consumable), consumable->consumableDisplayInfo->Icon(), amount);
    }
    // Currencies have no consumable, so fixed ids stand in for one. GetRewardItemPosition must use
    // the same two strings, or it would create a second widget.
    if (rewards.currencyRewards.hard > 0) add("hard", imageHardCurrency, rewards.currencyRewards.hard);
    if (rewards.currencyRewards.soft > 0) add("soft", imageSoftCurrency, rewards.currencyRewards.soft);
    ShowTitle();
}

void StratoConquestAccumulatedRewardsView::ShowTitle() {
    collectedText->Owner().SetActive(!earnedRewardItems.empty());
    nothingText->Owner().SetActive(earnedRewardItems.empty());
    lootContainer->SetActive(!earnedRewardItems.empty());
}

Engine::Vector3 StratoConquestAccumulatedRewardsView::GetRewardItemPosition(
    const StratoConquestRewardDisplayInfo& rewards) {
    std::string id;
    if (!rewards.consumableRewards.empty()) {
        id = StratoConquestLootItem::ItemIdOf(*rewards.consumableRewards.begin()->first);
    } else if (rewards.currencyRewards.hard > 0) {
        id = "hard";
    } else if (rewards.currencyRewards.soft > 0) {
        id = "soft";
    }
    if (id.empty()) return {};
    // May add a hidden widget, and then the title changes as well, before any amount is visible.
    StratoConquestLootItem& item = GetRewardItem(id);
    if (item.Owner().ActiveSelf()) return item.Owner().Position();
    // The new widget isn't laid out yet. It will appear after the visible ones.
    const auto& row = Engine::RectTransform::Of(*lootContainer);
    const float width = Engine::RectTransform::Of(item.Owner()).Width();
    const auto shown = std::ranges::count_if(earnedRewardItems, [](auto& one) { return one->Owner().ActiveSelf(); });
    const float spacing = lootContainer->Get<Engine::LayoutGroup>()->spacing;
    // Skips the visible widgets from the left edge of the row, then goes to the middle of the next
    // one. With the edge at -300, two visible widgets, a width of 100 and a spacing of 10, x is
    // -300 + 2 * 110 + 50 = -30. The new widget is hidden and so isn't counted.
    return lootContainer->TransformPoint(
        {row.LocalRect().x + float(shown) * (width + spacing) + width / 2, row.LocalRect().Center().y, 0});
}

}  // namespace Stratolance
