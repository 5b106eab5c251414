#include "screens/hangar/HangarViewController.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/progress/MilitaryContractsData.h"
#include "metagame/aircraft/MetagameAircraftRequestor.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/battlepass/MetagameBattlePassRequestor.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"
#include "metagame/contracts/MetagameMilitaryContractsRequestor.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/leaderboards/MetagameLeaderboardRequestor.h"
#include "metagame/lootboxes/MetagameLootboxRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/hangar/scene/HangarController.h"
#include "screens/inventory/InventoryViewController.h"
#include "screens/leaderboard/LeaderboardViewController.h"
#include "screens/lobby/LobbyViewController.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "screens/lootbox/LootboxInventoryViewController.h"
#include "screens/profile/ChangeNameViewController.h"
#include "screens/store/DailyLoginRewardViewController.h"
#include "screens/workshop/AircraftStoreViewController.h"
#include "screens/workshop/UpgradeStoreViewController.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<HangarView> registered;

std::string UpperText(std::string_view key) {
    return Dravo::LocalizationManager::GetLocalizedStringWithPreprocessing(key,
                                                                           Dravo::LocalizationPreprocess::AllUpperCase);
}

}  // namespace

void PresentHangar(const ScreenServices& services) {
    services.wireframe.PresentViewController(services.factory.CreateHangarViewController());
}

void HangarView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("aircraftNameText", aircraftNameText)("aircraftInfoText", aircraftInfoText);
    fields("previousAircraftButton", previousAircraftButton)("nextAircraftButton", nextAircraftButton);
    fields("workshopButton", workshopButton)("aircraftStoreButton", aircraftStoreButton)("battleButton", battleButton);
    fields("lootboxButton", lootboxButton);
    fields("storeButton", storeButton)("leaderboardButton", leaderboardButton)("dailyRewardsButton", dailyRewardsButton);
    fields("rankView", rankView)("leagueView", leagueView);
    fields("nextRankPanel", nextRankPanel)("nextRankImage", nextRankImage)("nextRankText", nextRankText);
    fields("lootboxTimer", lootboxTimer)("inventoryButton", inventoryButton);
}

void HangarViewController::Present() {
    TopBarViewControllerImplementation::Present();
    view->topBar->SetBackVisible(false);
    subscriptions += caches.aircrafts->AddCacheObserverCallback(
        [this](const MetagameAircraftsCache& aircrafts) { ShowAircraft(aircrafts); });
    subscriptions += view->previousAircraftButton->OnClick.Subscribe([this] { ChooseAircraft(-1); });
    subscriptions += view->nextAircraftButton->OnClick.Subscribe([this] { ChooseAircraft(1); });
    subscriptions += view->aircraftStoreButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateAircraftStoreViewController()); });
    subscriptions += view->storeButton->OnClick.Subscribe(
        [this] { HandleStoreCellClick(*this, *this, StoreCellType::Welcome); });
    subscriptions += view->dailyRewardsButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateDailyLoginRewardViewController()); });
    subscriptions += view->workshopButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateUpgradeStoreViewController()); });
    subscriptions += caches.player->AddCacheObserverCallback(
        [this](const MetagamePlayerCache& player) { ShowProgress(player); });
    subscriptions += caches.lootboxes->AddCacheObserverCallback([this](const auto&) { ShowLootboxes(); });
    subscriptions += caches.pendingDeliveries->AddCacheObserverCallback([this](const auto&) { ShowLootboxes(); }, true);
    subscriptions += view->lootboxButton->OnClick.Subscribe([this] {
        wireframe.PresentViewController(factory.CreateLootboxInventoryViewController());
    });
    subscriptions += view->battleButton->OnClick.Subscribe(
        [this] { wireframe.PresentViewController(factory.CreateLobbyViewController()); });
    subscriptions += view->leaderboardButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateLeaderboardViewController(LeaderboardType::Global)); });
    subscriptions += view->inventoryButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateInventoryViewController()); });
    if (requestors) FetchNews();
    // Bought in an earlier run, or while another screen was open
    if (caches.player->HasPendingDeliveredItems()) {
        view->StartRoutine(delivery.ShowItemsDelivered(caches.player->DeliveredItems()));
    }
}

void HangarViewController::FetchNews() {
    using enum LeaderboardType;
    for (auto type : {Global, Power, Regional, League, Clans}) requestors->leaderboard->GetLeaderboard(type);
    // The server keeps the box that a match brought; the match itself doesn't know of it.
    requestors->lootbox->GetLootboxes();
    requestors->battlePass->RefreshBattlePasses(false);
    if (configs.MilitaryContractsData().Enabled() && caches.militaryContracts->IsInvalidated()) {
        requestors->militaryContracts->GetSummary();
    }
}

void HangarViewController::HandleTopBar(const std::string& button) {
    if (button == "changeName" && requestors) {
        return PresentViewController(factory.CreateChangeNameViewController());
    }
    TopBarViewControllerImplementation::HandleTopBar(button);
}

void HangarViewController::Back() {
    using Dravo::LocalizationManager;
    auto popup = factory.CreateGenericPopupViewController();
    popup->SetupTwoButtons({UpperText("quitGameTitle"), LocalizationManager::GetLocalizedString("quitGameMessage")},
                           {GenericPopupButtonColor::White, UpperText("cancel"), {}},
                           {GenericPopupButtonColor::Red, UpperText("quitGame"), [] { Engine::World::Current().Quit(); }},
                           [] {});
    PresentViewController(std::move(popup));
}

void HangarViewController::ShowProgress(const MetagamePlayerCache& player) {
    const League league = player.League();
    const LeagueData* looks = collections.leagues.GetById(league.tierId);
    view->leagueView->Owner().SetActive(looks != nullptr);
    if (looks) {
        view->leagueView->Setup(looks->NameLocalized(), Engine::Sprite(looks->Sprite()),
                                Engine::Sprite(collections.leagues.GetDivisionSprite(league.division)),
                                configs.Leagues().GetLeagueEndDateTime());
    }
    const Rank* rank = player.Rank();
    if (!rank) return;
    const Rank* next = configs.Ranks().GetNext(*rank);
    const int64_t needed = next ? next->xpNeeded - rank->xpNeeded : 0;
    view->rankView->Setup(*rank, needed > 0 ? float(double(player.XP() - rank->xpNeeded) / double(needed)) : 1);
    view->nextRankPanel->SetActive(next != nullptr);
    if (!next) return;
    view->nextRankImage->SetPicture(Engine::Sprite(next->Sprite()));
    view->nextRankText->SetText(FormatUtils::FormatInteger(next->xpNeeded - player.XP()) + " " +
                                TextUtils::GetIconMesh("icon-xp"));
}

void HangarViewController::ShowLootboxes() {
    const size_t count = caches.lootboxes->Lootboxes().size();
    view->lootboxButton->Owner().SetActive(count > 0);
    view->lootboxButton->SetCaption(TextUtils::GetIconMesh(TextUtils::IconLootbox) + " " + UpperText("lootboxes") +
                                    "  " + std::to_string(count));
    const MetagamePendingDelivery* unlocking = caches.pendingDeliveries->GetLootboxPendingDelivery();
    if (unlocking && !unlocking->isClaimable) {
        view->lootboxTimer->SetupWithTimer(unlocking->readyAt, {});
    } else {
        view->lootboxTimer->Disable();
    }
}

void HangarViewController::ShowAircraft(const MetagameAircraftsCache& aircrafts) {
    const bool choice = aircrafts.OwnedAircrafts().size() > 1;
    view->previousAircraftButton->SetInteractable(choice);
    view->nextAircraftButton->SetInteractable(choice);
    const std::string& id = aircrafts.SelectedAircraftId();
    const Aircraft* aircraft = configs.Aircrafts().GetAircraftById(id);
    if (!aircraft) return;
    view->aircraftNameText->SetText(Engine::ToUpper(aircraft->GetNameLocalized()));
    view->aircraftInfoText->SetText(Dravo::LocalizationManager::GetLocalizedString("tierNumber", FormatUtils::DecimalToRoman(aircraft->tier)));
    if (HangarController* hangar = HangarController::Find()) hangar->HangarJet->ChangeJet(id);
}

void HangarViewController::ChooseAircraft(int step) {
    const auto& owned = caches.aircrafts->OwnedAircrafts();
    if (owned.size() < 2 || !requestors) return;
    const auto at = std::find_if(owned.begin(), owned.end(), [&](const MetagameAircraft& one) {
        return caches.aircrafts->IsSelected(one.aircraftId);
    });
    const int index = (int(at - owned.begin()) + step + int(owned.size())) % int(owned.size());
    requestors->aircraft->SelectAircraft(owned[size_t(index)].aircraftId);
}

}  // namespace Stratolance
