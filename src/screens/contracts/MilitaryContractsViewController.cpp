/*
 * Lists the military contracts, or tells the player which rank is needed to get them. Changes in
 * the player or contract cache lead to ShowContracts, which picks one of the two states and
 * rebuilds the rows. A click on a row passes through the view's events to the controller, which
 * opens the purchase popup or claims the contents. The view reads the caches only while it is
 * being set up and keeps no contract data apart from the copies in its rows.
 */
#include "screens/contracts/MilitaryContractsViewController.h"

#include "core/audio/AudioManager.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/progress/MilitaryContractsData.h"
#include "data/progress/RankData.h"
#include "metagame/contracts/MetagameMilitaryContractsRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/contracts/MilitaryContractsMoreInfoViewController.h"
#include "screens/contracts/MilitaryContractsPurchaseViewController.h"
#include "screens/rewards/RewardsSummaryViewController.h"
#include "ui/framework/ScreenHold.h"

namespace Stratolance {

using Dravo::LocalizationManager;
using Dravo::LocalizationPreprocess;

const Engine::RegisterComponents<MilitaryContractsView, MilitaryContractsMoreInfoView> registered;

namespace MilitaryContractSounds {
constexpr uint32_t Open = AudioEvents::ContractsOpen, Ambience = AudioEvents::LightsOff,
                   CloseWhileFull = AudioEvents::LightsOn, Collect = AudioEvents::ContractSigned,
                   Rewards = AudioEvents::CeremonyStart, Purchase = AudioEvents::ContractBuy;
}

void MilitaryContractsView::Describe(Engine::Fields& fields) {
    fields("closeButton", closeButton)("backdrop", backdrop)("infoButton", infoButton);
    fields("notEnoughRanksContainer", notEnoughRanksContainer)("summaryContainer", summaryContainer);
    fields("notEnoughRanksWelcomeText", notEnoughRanksWelcomeText);
    fields("notEnoughRanksMessageText", notEnoughRanksMessageText)("contractsList", contractsList);
    fields("itemPrefab", itemPrefab);
}

// Refreshes the rows about once a second instead of on each frame. The remainder is dropped: with
// frames of 0.4 s the rows update at 1.2 s and counting starts again from 0.
void MilitaryContractsView::OnFrame() {
    timeSinceLastTick += GetWorld().Time().Delta();
    if (timeSinceLastTick <= 1) return;
    timeSinceLastTick = 0;
    for (auto& item : contractItems) item->Tick();
}

// The summary and the rank message exclude each other, so they are switched together. The info
// button belongs to the summary.
void MilitaryContractsView::ShowSummary(bool visible) {
    infoButton->Owner().SetActive(visible);
    summaryContainer->SetActive(visible);
    notEnoughRanksContainer->SetActive(!visible);
}

// Builds the list from scratch on each call. Old subscriptions and rows go first, otherwise the
// list would show duplicates and contractItems would refer to destroyed rows.
void MilitaryContractsView::SetupSummary(const MetagameMilitaryContractsCache& cache,
                                         const ConsumableCollection& consumables) {
    ShowSummary(true);
    itemClicks.Clear();
    for (auto& item : contractItems) item->Owner().DestroyNow();
    contractItems.clear();
    // Sorts pointers into the cache to avoid copying contracts. They are used only within this
    // call, while the cache stays unchanged.
    std::vector<std::pair<const std::string*, const MilitaryContract*>> ordered;
    for (auto& [id, contract] : cache.Contracts()) ordered.emplace_back(&id, &contract);
    // The minus sign puts higher levels first, and equal levels are ordered by the smaller
    // xpToUnlockNextLevel. Contracts with level and XP of 0/500, 3/900 and 0/200 come out as
    // 3/900, 0/200, 0/500. Full ties keep the order of the cache.
    std::ranges::stable_sort(ordered, {}, [](auto& entry) {
        return std::pair(-entry.second->currentLevelNumber, entry.second->xpToUnlockNextLevel);
    });
    for (auto& [id, contract] : ordered) {
        MilitaryContractItem& item = AddRow(*itemPrefab, contractsList->Content()->Owner());
        item.Setup(*id, *contract, cache, GetContractItemSprite(contract->item, consumables));
        // Rows are replaced on each rebuild, so their clicks are passed on through the view's own
        // events. The controller subscribes to those once and isn't affected by a rebuild.
        itemClicks += item.PurchaseAction.Subscribe([this](const std::string& one) { PurchaseAction(one); });
        itemClicks += item.UpgradeAction.Subscribe([this](const std::string& one) { UpgradeAction(one); });
        itemClicks += item.CollectAction.Subscribe([this](const std::string& one) { CollectAction(one); });
        contractItems.emplace_back(&item);
    }
}

void MilitaryContractsView::SetupNotEnoughRanks(const std::string& playerName, const Rank& minimumRank) {
    ShowSummary(false);
    // Tags are stripped from the name so that it can't change the formatting of the welcome text.
    notEnoughRanksWelcomeText->SetText(
        LocalizationManager::GetLocalizedString("welcome_with_player_name", Engine::WithoutTags(playerName)));
    notEnoughRanksMessageText->SetText(LocalizationManager::GetLocalizedString(
        "militaryContracts_character_presentation_message", minimumRank.FullName(), minimumRank.AbbreviationDisplay()));
}

// Names a single thing even if the reward holds several: hard currency before soft, then the first
// consumable. A reward with 5 hard and 100 soft is named after the hard currency. Without a match
// the name is empty.
std::string GetContractItemName(const Reward& item, const ConsumableCollection& consumables) {
    if (item.currency.hard > 0) return LocalizationManager::GetLocalizedString("hardCurrencyName");
    if (item.currency.soft > 0) return LocalizationManager::GetLocalizedString("softCurrencyName");
    const Consumable* consumable =
        item.consumables.empty() ? nullptr : consumables.GetByIdAndTryWithTier(item.consumables.front().itemId, 1);
    return consumable ? consumable->consumableDisplayInfo->GetNameLocalized(Dravo::LocalizationPreprocess::CamelCase)
                      : "";
}

// Follows the same order of preference as GetContractItemName. Keep the two in step, or a contract
// could show the name of one item with the picture of another.
std::string GetContractItemSprite(const Reward& item, const ConsumableCollection& consumables) {
    if (item.currency.hard > 0) return "icon-hard";
    if (item.currency.soft > 0) return "icon-soft";
    const Consumable* consumable =
        item.consumables.empty() ? nullptr : consumables.GetByIdAndTryWithTier(item.consumables.front().itemId, 1);
    return consumable ? consumable->consumableDisplayInfo->Icon() : "";
}

MilitaryContractsViewController::MilitaryContractsViewController(const ScreenServices& services)
    : ScreenServices(services) {}

void MilitaryContractsViewController::Present() {
    CloseOnClick({view->closeButton, view->backdrop});
    subscriptions += view->infoButton->OnClick.Subscribe([this] { PresentInfoPopup(); });
    subscriptions += view->PurchaseAction.Subscribe([this](const std::string& id) {
        PresentPurchase(id);
        AudioManager::SendAudioEvent(MilitaryContractSounds::Purchase);
    });
    subscriptions += view->UpgradeAction.Subscribe([this](const std::string& id) { PresentPurchase(id); });
    subscriptions += view->CollectAction.Subscribe([this](const std::string& id) { OnCollect(id); });
    // The list depends on both caches, so a change in either redraws it. Present has no call of
    // its own to ShowContracts; the first list also comes through these callbacks.
    subscriptions += caches.player->AddCacheObserverCallback([this](const auto&) { ShowContracts(); });
    subscriptions += caches.militaryContracts->AddCacheObserverCallback([this](const auto&) { ShowContracts(); }, true);
    AudioManager::SendAudioEvent(MilitaryContractSounds::Open);
    AudioManager::SendAudioEvent(MilitaryContractSounds::Ambience);
}

void MilitaryContractsViewController::Dismiss() {
    // The closing sound plays only if at least one contract is full at that moment.
    if (caches.militaryContracts->HasFullContract()) {
        AudioManager::SendAudioEvent(MilitaryContractSounds::CloseWhileFull);
    }
}

void MilitaryContractsViewController::ShowContracts() {
    const Rank* minimum = configs.Ranks().GetByXp(configs.MilitaryContractsData().RemoteConfig().minimumPlayerXp);
    // If no rank matches the configured XP, the contracts are shown anyway. The other branch
    // dereferences the rank and needs it to exist.
    if (caches.militaryContracts->HasEnoughRank() || !minimum) {
        view->SetupSummary(*caches.militaryContracts, collections.consumables);
    } else {
        view->SetupNotEnoughRanks(caches.player->Name(), *minimum);
    }
}

void MilitaryContractsViewController::PresentInfoPopup() {
    PresentViewController(factory.CreateMilitaryContractsMoreInfoViewController());
}

// Serves both buying and upgrading, because the popup itself finds out which applies. An id that
// is no longer in the cache is ignored, so the popup doesn't open without a contract.
void MilitaryContractsViewController::PresentPurchase(const std::string& contractId) {
    if (!caches.militaryContracts->Contracts().Find(contractId)) return;
    PresentViewController(factory.CreateMilitaryContractsPurchaseViewController(contractId));
}

// Claims the contents and shows them in a summary once the server has answered. An empty reward
// opens nothing.
void MilitaryContractsViewController::OnCollect(const std::string& contractId) {
    const auto show = [this](const Reward& reward) {
        auto summary = factory.CreateRewardsSummaryViewController(true);
        summary->SetRewards(reward);
        PresentViewController(std::move(summary));
        AudioManager::SendAudioEvent(MilitaryContractSounds::Collect);
        AudioManager::SendAudioEvent(MilitaryContractSounds::Rewards);
    };
    requestors->militaryContracts->ClaimContract(
        contractId, WhileAlive([this, show, hold = ScreenHold(*this)](const Reward& reward) {
            // The player may have opened another view before the server answered.
            if (!reward.IsEmpty())
                view->StartRoutine(WaitUntilNoViewIsPresented([show, reward, hold] { show(reward); }));
        }));
}

}  // namespace Stratolance
