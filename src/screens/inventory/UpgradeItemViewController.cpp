/*
 * Lets the player choose how many of an item to upgrade and carries out the purchase. The view
 * owns the chosen amount and recalculates the price whenever it changes; the controller reads that
 * amount on a click, checks the funds, asks for confirmation and sends the request. Updates of the
 * consumables cache fill the view through Setup, or close the popup when nothing is left to
 * upgrade. The buying flag covers the time between request and answer, and holds back cache
 * updates, further purchases and Back.
 */
#include "screens/inventory/UpgradeItemViewController.h"

#include "core/audio/FeedbackManager.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "libs/localization/CapitalText.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/purchases/Discounts.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/common/ItemUtils.h"
#include "screens/common/PurchaseUtils.h"
#include "screens/rewards/RewardsSummaryViewController.h"
#include "ui/framework/ScreenHold.h"

namespace Stratolance {

const Engine::RegisterComponents<UpgradeItemPopupView> registered;

void UpgradeItemPopupView::Describe(Engine::Fields& fields) {
    RegularView::Describe(fields);
    fields("backdrop", backdrop)("closeButton", closeButton)("currentItem", currentItem)("upgradedItem", upgradedItem);
    fields("itemNameText", itemNameText)("tierText", tierText)("tierUpgradedText", tierUpgradedText);
    fields("statText", statText)("statUpgradedText", statUpgradedText)("amountAvailableText", amountAvailableText);
    fields("slider", slider)("minusButton", minusButton)("plusButton", plusButton);
    fields("upgradeButton", upgradeButton);
}

// Subscriptions last from enable to disable. Without the Clear in OnDisable, a view enabled twice
// would handle each click twice, and the plus button would add 2.
void UpgradeItemPopupView::OnEnable() {
    RegularView::OnEnable();
    clicks += slider->OnValueChanged.Subscribe([this](float value) { ChooseAmount(Engine::Saturate<int>(value)); });
    // No check is needed at the lower end: with 1 chosen this passes 0, which ChooseAmount raises
    // to 1 again.
    clicks += minusButton->OnClick.Subscribe([this] { ChooseAmount(amountToUpgrade - 1); });
    clicks += plusButton->OnClick.Subscribe([this] { ChooseAmount(Engine::AddSaturated(amountToUpgrade, 1)); });
}

void UpgradeItemPopupView::OnDisable() {
    clicks.Clear();
    RegularView::OnDisable();
}

void UpgradeItemPopupView::Setup(int newMaxAmount, const Consumable& item, const Consumable& successor,
                                 const Cost& unitPrice) {
    unitUpgradePrice = unitPrice;
    // Price and maximum are stored before the slider is touched, because SetRange can raise the
    // slider's event, and ChooseAmount then uses both.
    maxAmount = newMaxAmount;
    // An amount of 0 means that nothing has been chosen yet. With 7 owned, the first call picks 7;
    // if the player then lowers it to 5 and only 3 remain, it becomes 3, while a choice of 2 stays
    // 2.
    const int chosen = amountToUpgrade == 0 ? maxAmount : std::min(amountToUpgrade, maxAmount);
    slider->SetWholeNumbers(true);
    // With 5 items the range is 1 to 5. With a single item it is 0 to 1 instead of the empty range
    // 1 to 1, and ChooseAmount turns a drag to 0 back into 1.
    slider->SetRange(std::min(1.0f, float(maxAmount - 1)), float(maxAmount));
    amountToUpgrade = chosen;  // SetRange may have changed it through the slider's event
    const auto tier = [](const Consumable& one) { return CapitalText("tierX", one.tier); };
    itemNameText->SetText(item.consumableDisplayInfo->GetNameLocalized(Dravo::LocalizationPreprocess::AllUpperCase));
    tierText->SetText(tier(item));
    tierUpgradedText->SetText(tier(successor));
    CurrencyPurchaseButton::SetupOptions options;
    options.buttonTitle = CapitalText("upgradeItemAction");
    upgradeButton->Setup(FinalPrice(), [this](const std::string& currency) { OnUpgradeClicked(currency); }, options);
    for (auto& picture : {currentItem, upgradedItem}) picture->MakePicture();
    currentItem->SetConsumable(item, amountToUpgrade);
    upgradedItem->SetConsumable(successor, amountToUpgrade);
    UpdateUi();
}

void UpgradeItemPopupView::SetStats(const std::string& current, const std::string& next) {
    const auto before = Engine::Split(current, "\n");
    std::string marked;
    for (const std::string& line : Engine::Split(next, "\n")) {
        // Lines are compared by their whole text, not by position. From "Damage 10" and "Range 5"
        // to "Damage 12" and "Range 5", only "Damage 12" is coloured; a line that merely moved is
        // not.
        const bool changed = std::ranges::count(before, line) == 0;
        marked += (marked.empty() ? "" : "\n") + (changed ? "<color=#6BE38C>" + line + "</color>" : line);
    }
    statText->SetText(current);
    statUpgradedText->SetText(marked);
}

void UpgradeItemPopupView::ChooseAmount(int amount) {
    // The upper bound is at least 1 because std::clamp is undefined if the maximum is below the
    // minimum. A maxAmount of 0 thus gives 1.
    amountToUpgrade = std::clamp(amount, 1, std::max(maxAmount, 1));
    UpdateUi();
}

void UpgradeItemPopupView::UpdateUi() {
    // Set without notice, since the slider's event would lead straight back to ChooseAmount.
    slider->SetValueWithoutNotice(float(amountToUpgrade));
    amountAvailableText->SetText(Engine::Format("<color=#FFF6A7>{0}</color>/{1}", amountToUpgrade, maxAmount));
    currentItem->SetAmount(amountToUpgrade);
    upgradedItem->SetAmount(amountToUpgrade);
    upgradeButton->SetPrice(FinalPrice());
}

// Price of the whole chosen quantity in both currencies. HandleUpgradeClicked uses the same
// GetQuantityPrice, so the two must stay in step for the button to show what is charged.
CurrencyPurchaseButton::Price UpgradeItemPopupView::FinalPrice() const {
    return {GetQuantityPrice(amountToUpgrade, unitUpgradePrice.hard),
            GetQuantityPrice(amountToUpgrade, unitUpgradePrice.soft)};
}

void UpgradeItemPopupView::SetBlocked(bool blocked) {
    upgradeButton->SetBlocked(blocked);
    for (auto& button : {minusButton, plusButton}) button->SetInteractable(!blocked);
    slider->SetInteractable(!blocked);
}

// Keeps a reference to the item, not a copy, so the item must outlive this popup.
UpgradeItemViewController::UpgradeItemViewController(const ScreenServices& services, const Consumable& item)
    : ScreenServices(services), consumable(item) {}

void UpgradeItemViewController::Present() {
    CloseOnClick({view->closeButton, view->backdrop});
    subscriptions +=
        view->OnUpgradeClicked.Subscribe([this](const std::string& currency) { HandleUpgradeClicked(currency); });
    view->SetStats(ItemUtils::GetConsumableStatText(consumable, configs),
                   ItemUtils::GetConsumableSuccessorStatText(consumable, configs));
    subscriptions +=
        caches.consumables->AddCacheObserverCallback([this](const auto&) { HandleConsumablesCacheUpdated(); });
}

void UpgradeItemViewController::HandleConsumablesCacheUpdated() {
    const int owned = caches.consumables->GetAmount(consumable.id);
    const UpgradeInfo* upgrade = FindItemUpgrade(configs, consumable.id);
    const Consumable* successor = upgrade ? collections.consumables.GetById(upgrade->successorId) : nullptr;
    if (buying) return;  // the answer to the purchase decides what is shown next
    // successor is also null if the item has no upgrade at all, so past this line upgrade can be
    // used without its own check.
    if (owned < 1 || !successor) return Close();
    view->Setup(owned, consumable, *successor, upgrade->cost);
}

void UpgradeItemViewController::HandleUpgradeClicked(const std::string& currency) {
    const UpgradeInfo* upgrade = FindItemUpgrade(configs, consumable.id);
    if (!upgrade || buying) return;
    // Charge what the player sees now, even if it changes while they are asked to confirm.
    const int amount = view->AmountToUpgrade();
    // Only the chosen currency is filled in, so the other balance has no part in the check below.
    const bool hard = currency == CurrencyType::Hard;
    PurchaseInfo price;
    (hard ? price.hard : price.soft) = GetQuantityPrice(amount, hard ? upgrade->cost.hard : upgrade->cost.soft);
    if (!caches.player->CanPurchase(price)) {
        HandleNotEnoughCurrencyBelow(*this, *this, price);
        return Close();
    }
    const std::string name = Dravo::LocalizationManager::GetLocalizedString("itemUpgrade");
    HandleConfirmPurchase(*this, *this, name, price, [this, amount, currency] {
        // The amount owned may have dropped while the confirmation was open. If 5 were confirmed
        // and 4 are left, nothing is bought.
        if (caches.consumables->GetAmount(consumable.id) < amount) return;
        // Set before the request, so that a cache update caused by the purchase can't redraw or
        // close the popup ahead of the answer.
        buying = true;
        view->SetBlocked(true);
        requestors->purchase->PurchaseItemUpgrade(
            consumable.id, amount, currency,
            WhileAlive([this, amount, hold = ScreenHold(*this)] { DismissAndShowRewardsSummary(amount); }),
            WhileAlive([this](const MetagameError& error) {
                // Lets the player try again. After a success the flag stays set, as the popup
                // closes then.
                buying = false;
                view->SetBlocked(false);
                const char* reason =
                    error.code == MetagameClientErrors::NotEnoughCurrency ? "notEnoughCurrency" : "purchaseFailed";
                PresentWhenFree(
                    factory.CreatePurchaseResultPopup(Dravo::LocalizationManager::GetLocalizedString(reason)));
            }));
    });
}

void UpgradeItemViewController::DismissAndShowRewardsSummary(int amount) {
    const UpgradeInfo* upgrade = FindItemUpgrade(configs, consumable.id);
    const Stratolance::ConsumableType type = consumable.consumableDisplayInfo->Type();
    // If none of the old items is left, the upgraded one replaces them in the loadout.
    if (upgrade && caches.consumables->GetAmount(consumable.id) < 1 &&
        caches.consumables->IsItemAlreadySelected(consumable.id)) {
        // Upgrading 3 of 5 leaves 2, and the old item keeps its slot; upgrading all 5 leaves 0,
        // and the successor takes over. This relies on the cache already holding the amounts from
        // after the purchase.
        caches.consumables->SwapLoadoutElements(type, consumable.id, upgrade->successorId);
    }
    ViewController* parent = ParentViewController();
    if (parent && upgrade) {
        Reward reward;
        reward.consumables.push_back({upgrade->successorId, amount});
        auto summary = factory.CreateRewardsSummaryViewController(true);
        summary->SetRewards(reward);
        // The parent presents the summary because this popup is about to close. Without a parent
        // there is no summary.
        parent->PresentWhenFree(std::move(summary));
    }
    // Calls Close directly: Back would refuse, since buying is still true.
    Close();
}

}  // namespace Stratolance
