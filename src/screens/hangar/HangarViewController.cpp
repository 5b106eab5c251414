/*
 * Runs the hangar screen. Present connects the buttons and caches, asks for data that is absent or
 * outdated, and starts a routine that looks once a second for changes that only time brings. Cache
 * observers call the Show methods, which write to the view and to the scene behind it; button
 * handlers open other screens through the factory. Objects of the scene are looked up when needed
 * and may be absent, so each use tests for null first.
 */
#include "screens/hangar/HangarViewController.h"

#include "core/IAppDelegate.h"
#include "core/audio/AudioManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/ShareSheetUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/events/EventsData.h"
#include "data/events/SeasonalEventsData.h"
#include "data/game/ConstantsData.h"
#include "data/game/UpdateData.h"
#include "data/items/LootboxData.h"
#include "data/progress/BattlePassData.h"
#include "data/progress/MilitaryContractsData.h"
#include "data/progress/QuestData.h"
#include "engine/base/EnumNames.h"
#include "engine/device/Device.h"
#include "libs/assets/BundlesController.h"
#include "libs/localization/CapitalText.h"
#include "libs/logging/Logger.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "metagame/arena/MetagameArenaRequestor.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "metagame/battlepass/MetagameBattlePassRequestor.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "metagame/clanwars/MetagameClanWarsRequestor.h"
#include "metagame/conquest/MetagameStratoConquestCache.h"
#include "metagame/conquest/MetagameStratoConquestRequestor.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"
#include "metagame/contracts/MetagameMilitaryContractsRequestor.h"
#include "metagame/cup/MetagameStratoCupCache.h"
#include "metagame/cup/MetagameStratoCupRequestor.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/inbox/MetagameInboxRequestor.h"
#include "metagame/leaderboards/MetagameLeaderboardRequestor.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/player/MetagamePlayerRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "metagame/store/MetagameStoreRequestor.h"
#include "platform/services/metagameconnection/IMetagameClient.h"
#include "platform/services/support/CustomerSupport.h"
#include "screens/arena/ArenaViewController.h"
#include "screens/battlepass/BattlePassViewController.h"
#include "screens/clans/ClanViewController.h"
#include "screens/clans/ClanWarsViewController.h"
#include "screens/conquest/StratoConquestTowerSelectionViewController.h"
#include "screens/customization/CustomizationUtils.h"
#include "screens/customization/WornPaint.h"
#include "screens/events/RushPopups.h"
#include "screens/events/StratoCupViewController.h"
#include "screens/hangar/ScreenshotViewController.h"
#include "screens/hangar/scene/HangarController.h"
#include "screens/hangar/scene/SeasonalEvents.h"
#include "screens/inventory/InventoryViewController.h"
#include "screens/leaderboard/LeaderboardViewController.h"
#include "screens/lobby/LobbyViewController.h"
#include "screens/lobby/PartySetupViewController.h"
#include "screens/lootbox/LootboxInventoryViewController.h"
#include "screens/offers/OfferPopupViewController.h"
#include "screens/offers/PremiumCalendarPurchase.h"
#include "screens/quests/QuestsViewController.h"
#include "screens/store/BuyForMoney.h"
#include "screens/store/StoreViewController.h"
#include "screens/workshop/WorkshopViewController.h"
#include "store/catalogue/StoreContent.h"

namespace Stratolance {
namespace {

namespace HangarSounds {
// Offer shares the sound of the store, and Event that of the workshop. Changing either of those
// audio events therefore changes two sounds here.
constexpr uint32_t Battle = AudioEvents::BattleButton, Store = AudioEvents::StoreButton,
                   Offer = AudioEvents::StoreButton, Workshop = AudioEvents::WorkshopButton,
                   Event = AudioEvents::WorkshopButton;
}

}  // namespace

void PresentHangar(const ScreenServices& services) {
    services.wireframe.PresentViewController(services.factory.CreateHangarViewController());
}

// The order matters: first the check for a restart, which leaves before anything is subscribed,
// then the observers, then the requests, and finally the popups. A step that needs the connection
// belongs after the check.
void HangarViewController::Present() {
    TopBarViewControllerImplementation::Present();
    // Restart if there is no connection, for example because it was lost during a match: nothing that the player does
    // here would be saved. Also restart if the clock was set back, because the stored times are wrong.
    if (!client || !client->IsConnected() || *NeedsRestart) return appDelegate.RestartGame();
    AudioManager::SetStateForEvent(AudioManager::StateGroupMainMusic, AudioManager::SwitchMainMusicHangar);
    SubscribeToButtons();
    SubscribeToCaches();
    // The widget keeps pointers to these three objects, so they have to live longer than the view.
    view->clanWarsWidget->Setup(caches, configs, collections.clanBadges);
    subscriptions += view->clanWarsWidget->OnClick.Subscribe([this](const std::string& warId) {
        wireframe.PresentViewController(factory.CreateClanWarsViewController(warId));
    });
    view->communityShortcutsWidget->Setup(configs.Constants());
    view->updateWidget->HasUpdateAvailable(configs.AppUpdate().HasUpdateAvailable());
    ShowEvents();
    FollowSeasons();
    // The rest of the screen works without the scene; only the camera and the lootbox shelf are
    // skipped.
    if (HangarController* hangar = HangarController::Find()) {
        hangar->CameraFocusManager->ChangeFocusToHangar();
        LootboxInventory& shelf = *hangar->LootboxInventory;
        shelf.Inject(caches, configs, collections);
        shelf.SetupOverview();
        // A click on the shelf in the scene leads to the same screen as the lootbox button of the
        // view.
        subscriptions += shelf.Clicked.Subscribe(
            [this] { wireframe.PresentViewController(factory.CreateLootboxInventoryViewController()); });
    }
    // The observers are already in place here, so even an answer that comes at once reaches the
    // view.
    FetchNews();
    if (auto* bundles = Engine::World::Current().FindFirst<BundlesController>()) bundles->StartDownload();
    // FollowClock loops without an end, so it has to run as a routine beside this method.
    view->StartRoutine(FollowClock());
    // Shows items that were delivered in an earlier run, or while another screen was open.
    ShowLateDeliveries(*this, *this, delivery);
    // The call above handles what has already arrived; this covers purchases that succeed while
    // the hangar is open.
    subscriptions += requestors->store->PendingPurchaseSucceeded.Subscribe(
        [this](const auto&) { ShowLateDeliveries(*this, *this, delivery); });
    subscriptions += TellPopupPurchaseResults(*this, factory);
    if (caches.player->HasCurrencyBelowZero()) ShowDebtPopup();
    // last, because it may open the piggy bank, and players with debts have to see the notice about them
    view->shopShortcuts->Setup(*this, *this);
}

// There are two ways to open a screen here. The wireframe replaces the hangar with it, while the
// controller's own PresentViewController puts it on top, as for popups. Choose the first for
// screens that the player goes to, and the second for those that should leave the hangar beneath.
void HangarViewController::SubscribeToButtons() {
    // Collects the subscription along with the others, so that no handler for a plain button needs
    // a member of its own.
    const auto onClick = [this](Engine::Button& button, std::function<void()> action) {
        subscriptions += button.OnClick.Subscribe(std::move(action));
    };

    onClick(*view->battleButton->button, [this] {
        AudioManager::SendAudioEvent(HangarSounds::Battle);
        wireframe.PresentViewController(factory.CreateLobbyViewController());
    });
    onClick(*view->storeButton, [this] {
        AudioManager::SendAudioEvent(HangarSounds::Store);
        HandleStoreCellClick(*this, *this, StoreCellType::Welcome);
    });
    onClick(*view->workshopButton, [this] {
        AudioManager::SendAudioEvent(HangarSounds::Workshop);
        wireframe.PresentViewController(factory.CreateWorkshopViewController());
    });
    onClick(*view->inventoryButton,
            [this] { wireframe.PresentViewController(factory.CreateInventoryViewController()); });
    onClick(*view->squadronButton, [this] { OpenClan(*this, *this); });
    subscriptions += view->battlePassWidget->OnClick.Subscribe(
        [this] { wireframe.PresentViewController(factory.CreateBattlePassViewController()); });
    // This button and the next go through HandleTopBar, so they do the same as the top bar's
    // entries with these names.
    onClick(*view->nextRankButton, [this] { HandleTopBar("ranks"); });
    onClick(*view->leagueButton, [this] { HandleTopBar("league"); });
    onClick(*view->screenshotButton,
            [this] { wireframe.PresentViewController(factory.CreateScreenshotViewController()); });
    onClick(*view->leaderboardButton,
            [this] { PresentViewController(factory.CreateLeaderboardViewController(LeaderboardType::Global)); });

    subscriptions += view->lootboxButton->OnClickAction.Subscribe(
        [this] { wireframe.PresentViewController(factory.CreateLootboxInventoryViewController()); });
    subscriptions += view->questsWidgetView->OnWidgetClicked.Subscribe(
        [this] { wireframe.PresentViewController(factory.CreateQuestsViewController()); });
    subscriptions += view->updateWidget->OnUpdateAvailableAction.Subscribe(
        [this] { Engine::Device::Current().OpenUrl(configs.AppUpdate().PlayStoreLink()); });
    subscriptions +=
        view->eventsWidget->OnClick.Subscribe([this](const std::string& type) { HandleEventsWidgetClick(type); });
    subscriptions += view->stratoConquestWidget->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateStratoConquestTowerSelectionViewController()); });
    // Setup has to come before presenting, because the factory returns the popup without an offer.
    subscriptions += view->offersWidget->OnClick.Subscribe([this](const OffersWidget::Product& offer) {
        AudioManager::SendAudioEvent(HangarSounds::Offer);
        auto popup = factory.CreateOfferPopupViewController();
        popup->Setup(offer, true);
        PresentViewController(std::move(popup));
    });
    // Reads the party's id at the tap, so a party that was joined after the hangar opened is
    // shared correctly.
    subscriptions += view->partyWidget->OnShareButtonClicked.Subscribe(
        [this] { ShareSheetUtils::ShareParty(caches.party->PartyId()); });
}

// Each known type selects its popup. Any other type leaves the pointer null, and the click then
// has no effect, not even a sound. A new kind of event needs a line here.
void HangarViewController::HandleEventsWidgetClick(const std::string& eventType) {
    std::unique_ptr<ViewController> popup;
    if (eventType == EventsData::JetRushKey) popup = factory.CreateJetRushViewController();
    if (eventType == EventsData::BattleRushKey) popup = factory.CreateBattleRushPopupViewController();
    if (eventType == EventsData::SupplyRushKey) popup = factory.CreateSupplyRushPopupViewController();
    if (!popup) return;
    AudioManager::SendAudioEvent(HangarSounds::Event);
    PresentViewController(std::move(popup));
}

// Each observer redraws the part of the view that depends on its cache. Some parts depend on two
// caches and are registered with both, such as the lootboxes and the leaderboard. Every
// registration that passes true follows another one here that already draws the same part.
void HangarViewController::SubscribeToCaches() {
    subscriptions += caches.battlePass->AddCacheObserverCallback(
        [this](const MetagameBattlePassCache& passes) { view->battlePassWidget->ShowBattlePass(passes); });
    const auto lootboxes = [this](const auto&) { ShowLootboxes(); };
    subscriptions += caches.aircrafts->AddCacheObserverCallback([this](const MetagameAircraftsCache& aircrafts) {
        ShowAircraft(aircrafts);
        // Reload the offers, because an aircraft that the player has just received may have ended some.
        requestors->store->GetStoreContent();
    });
    // Decals expire without the player's doing, so update the displayed aircraft.
    subscriptions += caches.decals->AddCacheObserverCallback(
        [this](const auto&) {
            const std::string& id = caches.aircrafts->SelectedAircraftId();
            const std::string model = CustomizationUtils::GetAircraftModel(configs, id);
            HangarController* hangar = HangarController::Find();
            // The paint belongs to the selected aircraft, so it must not go on another model that
            // is still on display. Nothing is lost by returning, because ShowAircraft applies the
            // paint together with the jet.
            if (!hangar || hangar->HangarJet->CurrentJetId() != model) return;
            hangar->HangarJet->ChangeCustomization(WornPaint(caches, collections, id));
        },
        true);
    // Experience, league and reward multiplier all come from this cache, so one change updates
    // both parts.
    subscriptions += caches.player->AddCacheObserverCallback([this](const MetagamePlayerCache& player) {
        ShowProgress(player);
        ShowMultipliers(player);
    });
    subscriptions += caches.lootboxes->AddCacheObserverCallback(lootboxes);
    subscriptions += caches.pendingDeliveries->AddCacheObserverCallback(lootboxes, true);
    const auto showLeaders = [this](const auto&) {
        // Only hides the button and never shows it. The onboarding steps switch the same button,
        // and showing it here would undo what they have hidden.
        if (!HasLeaderboard()) view->leaderboardButton->Owner().SetActive(false);
        view->leaderboardOstrel->Setup(*caches.leaderboards, collections.clanBadges,
                                       caches.stratoCup->IsStratoCupAvailable());
    };
    subscriptions += caches.leaderboards->AddCacheObserverCallback(showLeaders);
    subscriptions += caches.stratoCup->AddCacheObserverCallback(showLeaders, true);
    subscriptions +=
        caches.purchasableItems->AddCacheObserverCallback([this](const auto&) { view->offersWidget->Setup(*this); });
    subscriptions += caches.quests->AddCacheObserverCallback([this](const MetagameQuestsCache& quests) {
        view->questsWidgetView->Setup(quests.CanOpenQuestChest(), quests.CanOpenQuestChest(), quests.RefreshesAt());
        view->questsWidgetView->SetQuests(quests.Quests(), configs.Quests());
    });
    SubscribeToEvents();
    subscriptions += caches.party->AddCacheObserverCallback([this](const MetagamePartyCache& party) {
        view->partyWidget->Setup(party);
        // An onboarding step may have hidden the button before the player joined.
        if (party.HasParty()) view->battleButton->Owner().SetActive(true);
    });
}

void HangarViewController::SubscribeToEvents() {
    subscriptions += caches.stratoCup->AddCacheObserverCallback([this](const MetagameStratoCupCache& cup) {
        // Without an active cup the widget gets an empty info, but it still learns whether a cup
        // is available or about to start.
        const std::optional<Cup> active = cup.GetActiveCup();
        view->stratoCupWidget->Setup(active ? active->liveOpsInfo : std::nullopt,
                                     cup.IsStratoCupAvailable() || cup.IsStratoCupStarting(), cup.State(),
                                     cup.HasClaimableRewards(), cup.ClaimedRewards());
    });
    subscriptions += view->stratoCupWidget->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateStratoCupViewController()); });
    subscriptions += caches.stratoConquest->AddCacheObserverCallback([this](const MetagameStratoConquestCache& towers) {
        view->stratoConquestWidget->Setup(towers.HasTowersAvailable(), towers.HasFreeRunAvailable());
    });
    subscriptions += caches.arena->AddCacheObserverCallback([this](const MetagameArenaCache& arena) {
        // ArenaInfo() is tested before it is dereferenced, so the widget stays disabled until the
        // information has arrived.
        view->arenaWidgetView->EnableWidget(arena.ArenaInfo() && arena.ArenaInfo()->enabled);
    });
    subscriptions += view->arenaWidgetView->OnArenaWidgetButtonClick.Subscribe([this] {
        // The squad may have changed since the hangar opened, for example because the player has bought an aircraft.
        requestors->arena->GetArena();
        // Doesn't wait for the request above, so the screen opens without delay and may first show
        // the squad known so far.
        wireframe.PresentViewController(factory.CreateArenaViewController());
    });
    subscriptions += caches.armsRace->AddCacheObserverCallback([this](const auto&) { ShowArmsRace(); });
    // ShowArmsRace needs the player's entry on the leaderboard as well as the race, and the two
    // can arrive in either order.
    subscriptions += caches.leaderboards->AddCacheObserverCallback([this](const auto&) { ShowArmsRace(); }, true);
    subscriptions += view->armsRaceWidgetView->OnArmsRaceWidgetButtonClick.Subscribe(
        [this] { PresentViewController(factory.CreateArmsRaceViewController()); });
    wireframe.PresentArmsRaceToast();
}

// Events differ between servers, so both calls pass the player's. The jet rush needs no check
// here, because SetEventTags tests whether it is running.
void HangarViewController::ShowEvents() {
    view->eventsWidget->Setup(configs.Events().GetAllEvents(caches.player->Server()));
    view->SetEventTags(configs.Events().JetRushConfig(caches.player->Server()));
}

// The widget needs four things: the feature is on, its outer event is still valid, the leaderboard
// is loaded, and the player's entry on it has an id. The test of board must stay before its use.
// The pip is set in any case, so it is right as soon as the widget appears.
void HangarViewController::ShowArmsRace() {
    const MetagameArmsRaceCache& race = *caches.armsRace;
    const PlayerLeaderboard* board = caches.leaderboards->GetLeaderboard(LeaderboardType::ArmsRace);
    view->armsRaceWidgetView->EnableWidget(race.IsFeatureEnable() && !race.IsOuterEventInvalidated() && board &&
                                           !board->player.id.empty());
    view->armsRaceWidgetView->EnablePip(race.IsAnyMilestoneToClaim());
}

// Present calls this once and FollowClock every second, so a season that begins or ends while the
// hangar is open takes effect without reopening it.
void HangarViewController::FollowSeasons() {
    const SeasonalEventsData& events = configs.SeasonalEventsData();
    *AudioManager::isUfoEventEnabled = events.IsUfoAvailable();
    if (auto* seasons = view->GetWorld().FindFirst<SeasonalEvents>()) seasons->Follow(events);
}

// Does the work for which no cache reports a change, because only time has passed. Its local
// variables keep their values from one second to the next. The part above the continue runs every
// second, the part below only when the set of running events has changed.
Engine::Routine HangarViewController::FollowClock() {
    const auto runningEvents = [this] {
        std::vector<std::string> names;
        for (auto& [name, event] : configs.Events().GetAllEvents(caches.player->Server())) {
            if (event.IsAvailable()) names.push_back(name);
        }
        return names;
    };
    // Starts with the events of this moment, so that the first pass doesn't mistake them for new
    // ones.
    std::vector<std::string> events = runningEvents();
    constexpr int CupInterval = 120;
    int secondsOutdated = 0;
    for (int second = 1;; ++second) {
        co_await Engine::Seconds(1);
        // Retries at seconds 120, 240 and so on, but only while the cup is unknown. FetchNews has
        // made the first attempt.
        if (second % CupInterval == 0 && caches.stratoCup->IsCupUnknown()) FetchCup();
        // An offer may have ended, and the next one begun. Ask only once, because the server may refuse. Don't ask at
        // once: if the server's clock is a little behind, it still sends the old offer, and the game would keep that.
        secondsOutdated = caches.purchasableItems->IsInvalidated() ? secondsOutdated + 1 : 0;
        if (secondsOutdated == 5) requestors->store->GetStoreContent();
        ShowArmsRace();
        FollowSeasons();
        view->clanWarsWidget->Redraw();
        // exchange stores the new names and returns the old ones, so this compares old with new.
        // If a battle rush joins a running jet rush, one name has become two and the redraws below
        // follow. Anything that has to happen every second belongs above this line.
        if (std::exchange(events, runningEvents()) == events) continue;
        ShowEvents();
        ShowMultipliers(*caches.player);
        ShowLootboxes();
    }
}

// One enabled leaderboard out of these five is enough. Power and ArmsRace don't count, so neither
// of them alone keeps the button.
bool HangarViewController::HasLeaderboard() const {
    using enum LeaderboardType;
    return std::ranges::any_of(std::array{Global, Regional, League, Clans, StratoCup},
                               [this](auto type) { return requestors->leaderboard->IsEnabled(type); });
}

// Most requests are sent only if the cache is empty or outdated, which spares the server when the
// player returns to the hangar often. The arena, the store and the battle pass are requested on
// every call.
void HangarViewController::FetchNews() {
    using enum LeaderboardType;
    const MetagameLeaderboardsCache& boards = *caches.leaderboards;
    for (auto type : {Global, Regional, League, Clans, Power, StratoCup}) {
        // The clans' leaderboard has a getter of its own; GetLeaderboard serves the other types.
        // Either way, only whether there is one matters here.
        const bool isCached = type == Clans ? bool(boards.GetClanLeaderboard()) : bool(boards.GetLeaderboard(type));
        if (!isCached) requestors->leaderboard->GetLeaderboard(type);
    }
    if (configs.MilitaryContractsData().Enabled() && caches.militaryContracts->IsInvalidated()) {
        requestors->militaryContracts->GetSummary();
    }
    if (caches.inbox->Dirty()) requestors->inbox->GetAll();
    // Without a clan there is no war to ask about, however old the cache is.
    if (caches.player->HasClan() && caches.clanWars->IsInvalidated()) requestors->clanWars->GetInfo();
    if (caches.stratoCup->IsInvalidated()) FetchCup();
    if (caches.stratoConquest->IsInvalidated()) requestors->stratoConquest->GetSummary();
    // A failure is only logged. The arena's widget then stays as the cache observer left it.
    requestors->arena->GetArena(
        {}, [](const MetagameError& error) { Logger::LogError("GetArena failure: {0}", error.code); });
    requestors->store->GetStoreContent();
    // If this fails, the widget is hidden. The answer may come after the player has left, so the
    // handler, which uses the view, is wrapped in WhileAlive.
    requestors->battlePass->RefreshBattlePasses(
        false, {}, WhileAlive([this](const MetagameError&) { view->battlePassWidget->Owner().SetActive(false); }));
    // Prices change while a new player goes through their first steps, so reload them.
    if (caches.player->HasCompletedOnboardingStep("FirstBattleStep") &&
        !caches.player->HasCompletedOnboardingStep("ClickTutorialLootboxStep")) {
        // Reached only between two steps: after FirstBattleStep is completed, and before
        // ClickTutorialLootboxStep is.
        requestors->player->RefreshNewEconomyConfig();
    }
}

// Two requests in a row: the cup's leaderboard is fetched only after the player's performance has
// arrived. The first handler copies requestors instead of using this, so it doesn't depend on the
// controller. The second changes the view and therefore needs WhileAlive.
void HangarViewController::FetchCup() {
    requestors->stratoCup->GetPlayerPerformance(
        [all = requestors] { all->leaderboard->GetLeaderboard(LeaderboardType::StratoCup); },
        WhileAlive([this](const MetagameError&) { view->stratoCupWidget->Disable(); }));
}

// Asks before quitting, so that a stray tap on back doesn't end the game. Only the red button
// quits; the yellow one has no action.
void HangarViewController::HandleBackClick() {
    auto popup = factory.CreateGenericPopupViewController();
    popup->SetupTwoButtons(
        {CapitalText("exitGameTitle"), Dravo::LocalizationManager::GetLocalizedString("exitGameMessage")},
        {GenericPopupButtonColor::Yellow, CapitalText("cancel"), {}},
        {GenericPopupButtonColor::Red, CapitalText("ok"), [] { Engine::World::Current().Quit(); }}, [] {});
    PresentViewController(std::move(popup));
}

void HangarViewController::ShowDebtPopup() {
    auto popup = factory.CreateGenericPopupViewController();
    popup->SetupTwoButtons(
        {CapitalText("debtNotice"), Dravo::LocalizationManager::GetLocalizedString("debtNoticeExplanation")},
        // The popup stays open, so the store replaces the hangar instead of opening on top of it.
        {GenericPopupButtonColor::Yellow, CapitalText("store"),
         [this] {
             AudioManager::SendAudioEvent(HangarSounds::Store);
             wireframe.PresentViewController(factory.CreateStoreViewController());
         }},
        {GenericPopupButtonColor::White, CapitalText("support"),
         [this] {
             // Support may be absent or not yet initialised, and the player is told so. The null
             // test has to come first.
             if (!customerSupport || !customerSupport->Initialized()) return TellUnavailable();
             customerSupport->CreateAndShowTicket({"player_debt"});
         }},
        {});
    PresentViewController(std::move(popup));
}

// League and rank are handled separately, and each hides its own button if there is nothing to
// show. The method returns early when there is no next rank, so code that concerns the league
// belongs above that point.
void HangarViewController::ShowProgress(const MetagamePlayerCache& player) {
    const League league = player.League();
    // Null if the collection has no league with this id; the button is then hidden instead of
    // showing a league without name or picture.
    const LeagueData* looks = collections.leagues.GetById(league.tierId);
    view->leagueButton->Owner().SetActive(looks != nullptr);
    if (looks) {
        view->leagueView->Setup(looks->NameLocalized(), Engine::Sprite(looks->Sprite()),
                                Engine::Sprite(collections.leagues.GetDivisionSprite(league.division)),
                                configs.Leagues().GetLeagueEndDateTime());
    }
    const Rank* rank = player.Rank();
    // A player without a rank gets a null next rank too, and both cases hide the button.
    const Rank* next = rank ? configs.Ranks().GetNext(*rank) : nullptr;
    view->nextRankButton->Owner().SetActive(next != nullptr);
    if (!next) return;
    view->nextRankImage->SetPicture(Engine::Sprite(next->Sprite()));
    // Shows the difference, not the total: with 1200 needed and 950 earned, the text says 250.
    view->nextRankText->SetText(Dravo::LocalizationManager::GetLocalizedString(
        "rankXpToNextPromotion", FormatUtils::FormatInteger(next->xpNeeded - player.XP()), next->FullName()));
}

// The bonuses of a battle rush are added to the player's factor, not multiplied with it. With a
// factor of 1.5 and a rush that gives 0.5 soft and 1 xp, the button shows 2 and 2.5. A rush begins
// and ends without a change to the player's cache, which is why FollowClock calls this as well.
void HangarViewController::ShowMultipliers(const MetagamePlayerCache& player) {
    double soft = player.RewardMultiplierFactor(), xp = soft;
    if (const auto rush = configs.Events().BattleRushConfig(); rush && rush->IsAvailable()) {
        soft += rush->metadata.soft;
        xp += rush->metadata.xp;
    }
    view->battleButton->Setup(soft, xp);
    // The panel gets the personal factor alone, 1.5 in that example, because its countdown belongs
    // to that factor and not to the rush.
    view->battleButton->SetMultiplierPanel(player.RewardMultiplierFactor(), player.RewardsMultiplier().activeUntil);
}

// The button has three states, tested in this order: idle if nothing is being unlocked, open if
// the lootbox can be claimed, and otherwise a countdown to readyAt. The highlight for a supply
// rush is independent of them, so it is set before the first return.
void HangarViewController::ShowLootboxes() {
    const auto supplyRush = configs.Events().SupplyRushConfig();
    view->lootboxButton->SetupSupplyRushHighlight(supplyRush && supplyRush->IsAvailable());
    const MetagamePendingDelivery* unlocking = caches.pendingDeliveries->GetLootboxPendingDelivery();
    if (!unlocking) return view->lootboxButton->SetupIdle();
    if (unlocking->isClaimable) return view->lootboxButton->SetupOpen();
    view->lootboxButton->SetupUnlocking(unlocking->readyAt);
}

/// Returns the text for the aircraft's tier or, in the new economy, its rarity.
static std::string ClassOf(const Aircraft& aircraft, bool isNewEconomyOn) {
    using Dravo::LocalizationManager;
    if (isNewEconomyOn) {
        // The enumerator's name in lower case is the key of the text: a value called Epic would
        // look up "epic". Renaming a value therefore needs a matching key.
        return LocalizationManager::GetLocalizedString(Engine::ToLower(Engine::EnumName(aircraft.rarity)));
    }
    return LocalizationManager::GetLocalizedString("tierX", aircraft.tier);
}

// Sets the texts even if there is no scene, and changes the jet only if there is one and an
// aircraft is selected. The paint is passed along with the model, so the jet doesn't appear in the
// colours of the one before.
void HangarViewController::ShowAircraft(const MetagameAircraftsCache& aircrafts) {
    const std::string& id = aircrafts.SelectedAircraftId();
    const Aircraft* aircraft = configs.Aircrafts().GetAircraftById(id);
    // A newer server may have aircraft that this game doesn't know.
    view->aircraftNameText->SetText(aircraft ? Engine::ToUpper(aircraft->GetNameLocalized()) : "");
    view->aircraftInfoText->SetText(aircraft ? ClassOf(*aircraft, configs.IsNewEconomyOn()) : "");
    HangarController* hangar = HangarController::Find();
    if (!hangar || id.empty()) return;
    hangar->HangarJet->ChangeJet(CustomizationUtils::GetAircraftModel(configs, id), WornPaint(caches, collections, id));
}

}  // namespace Stratolance
