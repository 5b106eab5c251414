/*
 * Runs the lobby: it mirrors the metagame caches in the view and starts, cancels and follows
 * matches. Present connects buttons, server pushes and caches to the handlers. An online start
 * passes the checks for fuel and reminders, then StartMatchOnline sends the request, and a push
 * from the server leads to ShowSearch, which opens the matchmaking screen. The flag starting marks
 * a request under way and blocks a second start, the way back and a change of mode. In a party it
 * follows the player's ready state.
 */
#include "screens/lobby/LobbyViewController.h"

#include "analytics/AnalyticsManager.h"
#include "core/audio/AudioManager.h"
#include "core/environment/EnvironmentChooser.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "core/utilities/ShareSheetUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/events/EventsData.h"
#include "data/match/EnvironmentData.h"
#include "data/match/GamemodesData.h"
#include "data/match/MatchmakingData.h"
#include "libs/assets/BundlesController.h"
#include "libs/localization/CapitalText.h"
#include "match/control/debug/CheatData.h"
#include "match/hud/controls/ControlNames.h"
#include "metagame/chat/ChatClient.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/cup/MetagameStratoCupCache.h"
#include "metagame/matchmaking/MatchmakingRegion.h"
#include "metagame/matchmaking/MetagameMatchParamsCache.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/party/MetagamePartyCache.h"
#include "metagame/party/MetagamePartyRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "protocol/account_match/match_found.pb.h"
#include "screens/lobby/FuelConfirmationViewController.h"
#include "screens/lobby/FuelDetailsViewController.h"
#include "screens/lobby/GameModeSelectionViewController.h"
#include "screens/lobby/PartySetupViewController.h"
#include "screens/match/GameplayInitializer.h"
#include "screens/profile/PlayerProfileViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<LobbyView, StratoCupLobbyTag> registered;

static constexpr uint32_t StartSound = AudioEvents::StartMatch;

void LobbyView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("loadoutsPanel", loadoutsPanel)("partyPreview", partyPreview)("missileLoadout", missileLoadout)(
        "enhancementLoadout", enhancementLoadout);
    fields("countermeasureLoadout", countermeasureLoadout)("gameModeButton", gameModeButton);
    fields("gameModeText", gameModeText)("gameModeImage", gameModeImage)("swapIcon", swapIcon)(
        "gameModeHintText", gameModeHintText)("startButton", startButton);
    fields("cancelButton", cancelButton)("partyToast", partyToast)("partyIdText", partyIdText);
    fields("shareButton", shareButton)("leaveButton", leaveButton)("chatButton", chatButton);
    fields("energyButton", energyButton)("fuelTankView", fuelTankView)("missilesBubble", missilesBubble);
    fields("requiredEnergyGroup", requiredEnergyGroup)("rewardedEnergyGroup", rewardedEnergyGroup);
    fields("energyRewardText", energyRewardText);
    fields("enhancementsBubble", enhancementsBubble)("countermeasuresBubble", countermeasuresBubble);
    fields("stratoCupTag", stratoCupTag)("combatTrialView", combatTrialView);
}

LobbyViewController::LobbyViewController(const ScreenServices& services, GameplayInitializer& gameplayInitializer)
    : TopBarViewControllerImplementation(services, "battle"),
      gameplayInitializer(gameplayInitializer),
      partyPreview(AddElementController(std::make_unique<LobbyPartyPreviewController>(*view->partyPreview, services))) {
}

void LobbyViewController::Present() {
    TopBarViewControllerImplementation::Present();
    view->topBar->ShowOnlyTitle();
    // Practice is chosen for a single match, except by the onboarding: afterwards the mode is played online again.
    const GameMode& last = caches.matchParams->GameMode();
    const auto completed = [this](const char* step) { return caches.player->HasCompletedOnboardingStep(step); };
    // Two stretches of the onboarding keep practice: before the first battle, and between the
    // upgrade step and the second battle. A player who has flown the first battle but not
    // completed the upgrade step is outside both, so their practice mode becomes an online one.
    const bool learns =
        !completed("FirstBattleStep") || (completed("HighlightClaimUpgradeStep") && !completed("SecondBattleStep"));
    if (last.matchType == GameMode::Type::Offline && !learns) {
        // Only the type of match changes: practice in skirmish becomes online skirmish, with the
        // same map key.
        caches.matchParams->Update(GameMode::Online(last.key), caches.matchParams->EnvironmentKey());
    }
    subscriptions += view->gameModeButton->OnClick.Subscribe([this] { HandleGameModeButtonClicked(); });
    subscriptions += view->startButton->button->OnClick.Subscribe([this] { HandleStartClicked(); });
    subscriptions += view->cancelButton->OnClick.Subscribe([this] { HandleCancelClicked(); });
    // Shared by the share button and by the invitation in a party slot, which raises OnInvite only
    // if there is a party.
    const auto share = [this] { ShareSheetUtils::ShareParty(caches.party->PartyId()); };
    subscriptions += view->shareButton->OnClick.Subscribe(share);
    subscriptions += partyPreview.OnInvite.Subscribe(share);
    subscriptions += partyPreview.OnProfileButtonClicked.Subscribe([this](const std::string& playerId) {
        PresentViewController(factory.CreatePlayerProfileViewController(playerId));
    });
    subscriptions += partyPreview.OnMultiplayerRequested.Subscribe(
        [this] { PresentViewController(factory.CreatePartySetupViewController(caches.matchParams->GameMode().key)); });
    subscriptions += view->leaveButton->OnClick.Subscribe([this] {
        AnalyticsManager::PartyLeave();
        // Without this, a reconnect could make the player ready again after they have left.
        wasReadyFor.reset();
        requestors->party->LeaveParty();
    });
    // chat may be null, which hides the button just as a chat that can't connect does.
    view->chatButton->Owner().SetActive(chat && chat->CanConnect());
    subscriptions += view->chatButton->OnClick.Subscribe([this] { HandleTopBar("chat"); });
    subscriptions += view->energyButton->OnClick.Subscribe([this] { HandleTopBar("fuel"); });
    // Kept until StartMatchOnline sends it. UpdateCombatTrialVisibility overwrites it when it sets
    // up the view again.
    subscriptions +=
        view->combatTrialView->OnSelectCombatTrialChanged.Subscribe([this](int index) { combatTrialIndex = index; });
    subscriptions += reminders.OnEquipWanted.Subscribe([this] { ShowLoadouts(); });
    MetagameMatchmakingRequestor& matchmaking = *requestors->matchmaking;
    subscriptions += matchmaking.OnMatchAwait.Subscribe([this](const auto& push) { ShowSearch(push); });
    subscriptions += matchmaking.OnMatchLocal.Subscribe([this](const auto& push) { ShowSearch(push); });
    subscriptions += matchmaking.OnMatchFound.Subscribe([this](const auto& push) {
        // No search is shown if the connection broke during it. The match still waits for the player.
        if (!search) ShowSearch(push);
    });
    subscriptions += matchmaking.OnMatchError.Subscribe([this](const auto&) {
        // The flag is cleared in any case, but the toast appears only if a start was pending and
        // no matchmaking screen is open.
        if (std::exchange(starting, false) && !search) ShowMessage("matchNotFound");
    });
    // Describes what the player agreed to when they became ready: the mode and the size of the
    // party. The two handlers below compare it across a lost connection.
    const auto plan = [this] { return std::pair(caches.matchParams->GameMode().key, caches.party->PartySize()); };
    subscriptions += requestors->OnDisconnect.Subscribe([this, plan] {
        // A player who searches alone gets the search cancelled and a message. Party members are
        // handled below instead, because their readiness can be restored.
        if (starting && !caches.party->HasParty() && caches.matchParams->GameMode().IsOnlineMode()) {
            GiveUpSearch();
            ShowMessage("matchNotFound");
        }
        // The cancel button is visible only while the party cache says that the player is ready,
        // so a request that wasn't confirmed yet isn't remembered.
        if (starting && !search && view->cancelButton->Owner().ActiveSelf()) wasReadyFor = plan();
        starting = false;
    });
    // exchange empties the memory, so it serves one reconnect. An empty one equals no plan, and
    // the player stays unready. If they were ready for payload in a party of 3 and return to a
    // party of 2, the pairs differ and nothing starts.
    subscriptions += requestors->OnReconnect.Subscribe([this, plan] {
        // The server has made the player unready. Make them ready again, unless the mode or the number of members has
        // changed: they may not want to fly without a friend who has left.
        if (std::exchange(wasReadyFor, std::nullopt) == plan() && !search) StartMatchOnline();
    });
    if (auto* bundles = Engine::World::Current().FindFirst<BundlesController>()) {
        subscriptions += bundles->AddObserver([this](const std::string&) { UpdateBattleButtonAsync(); });
    }
    // The loadout rows receive a function instead of a value, so they can ask at any time whether
    // a start is under way.
    SetupLoadouts(Loadouts(), *this, *this, [this] { return starting; }, subscriptions);
    // Equipping an item also passes through here, which lets the reminder bubble move on to the
    // next kind that can be filled.
    subscriptions += caches.consumables->AddCacheObserverCallback([this](const auto&) { ShowLoadouts(); });
    subscriptions += caches.player->AddCacheObserverCallback([this](const auto&) { HandlePlayerCacheUpdated(); });
    subscriptions += caches.party->AddCacheObserverCallback(
        [this](const MetagamePartyCache& party) { HandlePartyCacheUpdated(party); });
    subscriptions +=
        caches.matchParams->AddCacheObserverCallback([this](const auto&) { HandleMatchParamsCacheUpdated(); });
    subscriptions += caches.energy->AddCacheObserverCallback([this](const auto&) { HandleEnergyCacheUpdated(); });
    // An invitation link can open the lobby before the cup's state has arrived.
    subscriptions += caches.stratoCup->AddCacheObserverCallback([this](const auto&) { ShowStratoCupTag(); }, true);
}

// The search is given up before the base class takes the screen down.
void LobbyViewController::Dismiss() {
    GiveUpSearch();
    TopBarViewControllerImplementation::Dismiss();
}

/// Cancels the search. Otherwise the party would start without the player, or a match would take their fuel.
void LobbyViewController::GiveUpSearch() {
    if (!starting) return;
    // Party members search by being ready, so they become unready; a player alone cancels the
    // request itself. Practice has no request to cancel. The flag starting stays set, and callers
    // that keep the lobby open clear it themselves.
    if (caches.party->HasParty()) {
        requestors->party->SetReady(false);
    } else if (caches.matchParams->GameMode().IsOnlineMode()) {
        requestors->matchmaking->CancelMatch();
    }
}

void LobbyViewController::HandleBackClick() {
    // The player has to end the start before they can leave this way.
    if (!starting) TopBarViewControllerImplementation::HandleBackClick();
}

// Start

void LobbyViewController::HandleStartClicked() {
    if (starting) return;
    // Without a chosen mode, the start button leads to the mode selection instead.
    if (!caches.matchParams->GameMode().IsValid()) return HandleGameModeButtonClicked();
    if (caches.matchParams->GameMode().IsOnlineMode()) {
        TriggerMatchOnline();
    } else {
        TriggerMatchOffline();
    }
}

void LobbyViewController::TriggerMatchOffline() {
    // The confirmation is skipped only if both hold: no battles yet, and the second battle of the
    // onboarding still ahead. With either one missing, the popup asks first and its callback
    // starts the match.
    const bool firstBattles =
        caches.player->TotalBattles() == 0 && !caches.player->HasCompletedOnboardingStep("SecondBattleStep");
    if (firstBattles) return StartMatchOffline();
    PresentViewController(factory.CreatePracticeConfirmationPopup([this] { StartMatchOffline(); }));
}

// Checks fuel first, then the reminders. A shortage ends here either way: it opens the fuel
// details, or a question whose confirmation calls StartMatchOnline directly.
void LobbyViewController::TriggerMatchOnline() {
    if (!caches.energy->HasEnoughEnergyForPvP()) {
        if (!configs.Matchmaking().PermitStartMatchWithoutEnergy()) {
            return PresentViewController(factory.CreateFuelDetailsViewController());
        }
        auto question = factory.CreateFuelConfirmationViewController();
        question->SetupView([this] { StartMatchOnline(); });
        return PresentViewController(std::move(question));
    }
    // True means that a popup is on its way. It starts the match itself if the player wants to fly
    // anyway.
    if (reminders.Show()) return;
    StartMatchOnline();
}

void LobbyViewController::StartMatchOffline() {
    const GameMode& mode = caches.matchParams->GameMode();
    // The initializer expects a number for the team, so a mode without a chosen team uses 1.
    const int team = mode.team == Team::None ? 1 : int(mode.team);
    // The setup comes before starting is set. If it fails, the lobby shows a message and remains
    // usable.
    if (!gameplayInitializer.SetupForPractice(mode.key, caches.matchParams->EnvironmentKey(), team)) {
        return ShowMessage("matchNotFound");
    }
    OnStartMatchOffline();
    starting = true;
    AudioManager::SendAudioEvent(StartSound);
    AnalyticsManager::RequestedPracticeMatch(mode.key);
    gameplayInitializer.LoadMatchScene();
}

void LobbyViewController::StartMatchOnline() {
    // Several paths lead here, such as the fuel question, the reminders and a reconnect, so the
    // flag is tested again and not just at the click.
    if (starting) return;
    // Set before the request goes out, so that a failure, however early, clears it afterwards and
    // not before.
    starting = true;
    const OnFailure failed = WhileAlive([this](const MetagameError& error) {
        starting = false;
        AnalyticsManager::RequestedMatchError(error.code);
        ShowMessage("matchNotFound");
    });
    if (caches.party->HasParty()) {
        // In a party there is no request for a match from here. The player reports that they are
        // ready, and a failure of that report is handled like a failed search.
        requestors->party->SetReady(true, {}, failed);
        AnalyticsManager::PartyMemberReady();
    } else {
        const std::string& mode = caches.matchParams->GameMode().key;
        // The player may have practised in another mode since they chose this one.
        EnvPlayerPrefs::SetLastPlayedGameMode(mode, Team::None);
        const Gamemode* rules = configs.GamemodesData().TryGetGamemode(mode);
        // HasCombatTrials must come first: it returns true only if the rules for this mode exist,
        // which makes reading them through the pointer valid.
        const bool trial = HasCombatTrials() && rules->isCombatTrialEnabled;
        const int forced = Match::CheatData::Instance().trialIndex;
        // The closest region may not have been known when the lobby opened.
        region = requestors->matchmakingRegion->GetCurrentRegionName();
        // A forced index of 0 or more replaces the player's choice. With -1 forced and trial 2
        // chosen, 2 is sent; with 0 forced, 0 is sent. Without a trial the value is absent.
        requestors->matchmaking->FindMatch(
            region, mode, trial ? std::optional(forced >= 0 ? forced : combatTrialIndex) : std::nullopt, {}, failed);
    }
    // Not awaited: the time limit runs beside the search while this method continues.
    GiveUpSilentSearch();
    AudioManager::SendAudioEvent(StartSound);
    OnStartMatchOnline();
}

Engine::Task<> LobbyViewController::GiveUpSilentSearch() {
    constexpr double Patience = 30;  // seconds
    // Numbers the searches, so that an old timer can't end a newer search. If search 1 fails after
    // 10 seconds and search 2 starts at 15, the first timer wakes at 30, finds that 1 is no longer
    // current and stops. The second wakes at 45.
    const int own = ++searches;
    co_await Engine::Delay(Engine::TimeSpan::FromSeconds(Patience));
    // Players who wait for their party can cancel the search themselves.
    const bool isStuck = starting && own == searches && !caches.party->HasParty();
    if (!isStuck || !caches.matchParams->GameMode().IsOnlineMode()) co_return;
    GiveUpSearch();
    // GiveUpSearch needs the flag set and leaves it so; clearing it here lets the player start
    // again.
    starting = false;
    ShowMessage("matchNotFound");
}

// Only a ready party member sees this button, so becoming unready is the whole cancellation. The
// flag is cleared at once, without waiting for the server, while the buttons change with the next
// update of the party cache.
void LobbyViewController::HandleCancelClicked() {
    requestors->party->SetReady(false);
    AnalyticsManager::PartyMemberUnready();
    starting = false;
    // The player has decided against flying, so a reconnect must not make them ready again.
    wasReadyFor.reset();
    AudioManager::SendAudioEvent(AudioEvents::ScreenClose);
}

// A template, because the server's pushes have different types and each is handed on unchanged to
// the matchmaking screen. The first push opens the screen; later ones reuse it while it exists.
template <class Push>
void LobbyViewController::ShowSearch(const Push& push) {
    // The server may have sent this before it received the cancellation.
    if (!starting && !search && !caches.party->HasParty()) return;
    // The server has answered, so the matchmaking screen takes over. Clearing the flag also makes
    // the timer of GiveUpSilentSearch end without effect.
    starting = false;
    // The screen may close itself at once. It still takes the push, for example to join a match that was found.
    MatchmakingViewController* shown = search.Get();
    if (!shown) {
        // Close whatever the player has open, because the match of their party starts now.
        DismissPresentedViewController();
        auto screen = factory.CreateMatchmakingViewController(caches.matchParams->GameMode().key, region);
        // Stored before the screen is presented, so that a push handled meanwhile finds it and
        // doesn't open a second one.
        search = shown = screen.get();
        PresentViewController(std::move(screen));
    }
    shown->Setup(push);
}

// Updating the view

void LobbyViewController::HandleGameModeButtonClicked() {
    if (!starting) PresentViewController(factory.CreateGameModeSelectionViewController());
}

// Replaces an online mode that the player can't fly at present. Practice modes are left alone.
void LobbyViewController::LeaveClosedMode() {
    const GameMode& chosen = caches.matchParams->GameMode();
    if (!chosen.IsOnlineMode() || CanFly(chosen, *this)) return;
    // Stays invalid if none of the four modes is open. The lobby then shows the hint to select a
    // mode, and the start button opens the selection. Otherwise the first open one wins: with
    // payload closed and skirmish open, it is skirmish.
    GameMode other;
    for (const char* key : {"payload", "skirmish", "deathmatch", "freeForAll"}) {
        if (!other.IsValid() && CanFly(GameMode::Online(key), *this)) other = GameMode::Online(key);
    }
    caches.matchParams->Update(other, caches.matchParams->EnvironmentKey());
}

void LobbyViewController::HandlePartyCacheUpdated(const MetagamePartyCache& cache) {
    // In a party the mode is left as it is, even if it is closed for this player.
    if (!cache.HasParty()) LeaveClosedMode();
    // These values apply without a party: such a player isn't ready and may change the mode, like
    // a leader.
    bool ready = false, leads = true;
    if (const auto& party = cache.Party()) {
        leads = party->leaderId == caches.player->PlayerId();
        region = party->region;
        for (const Party::Member& member : party->members) {
            if (member.playerId == caches.player->PlayerId()) ready = member.Ready();
        }
    } else {
        region = requestors->matchmakingRegion->GetCurrentRegionName();
    }
    // For a party member the server's view replaces the local one. This also restores the flag if
    // the lobby opens while they are already ready.
    starting = ready;
    view->gameModeButton->SetInteractable(leads);
    view->swapIcon->SetActive(leads);
    // From here on the view has two states. While the player is ready, the way back, the start
    // button and the dropdowns are off and the cancel button is on. The disconnect handler reads
    // the cancel button as proof of readiness.
    view->topBar->SetBackVisible(!ready);
    view->startButton->Owner().SetActive(!ready);
    view->cancelButton->Owner().SetActive(ready);
    partyPreview.EnableDropdowns(!ready);
    view->partyToast->SetActive(cache.HasParty());
    view->partyIdText->SetText(cache.PartyId());
    UpdateCombatTrialVisibility();
}

void LobbyViewController::HandleMatchParamsCacheUpdated() {
    const GameMode& mode = caches.matchParams->GameMode();
    view->gameModeText->SetText(GetModeName(mode));
    view->gameModeImage->SetPicture(GetModePicture(mode, *this));
    view->gameModeHintText->Owner().SetActive(!mode.IsValid());
    view->gameModeHintText->SetText(
        Dravo::LocalizationManager::GetLocalizedString(mode.IsValid() ? GetObjectiveKey(mode) : "selectGameMode"));
    // The fuel, the cup tag, the combat trials and the start button depend on the mode as well, so
    // they are refreshed with it.
    HandleEnergyCacheUpdated();
    ShowStratoCupTag();
    UpdateCombatTrialVisibility();
    UpdateBattleButtonAsync();
}

// Disables the start button while an online mode lacks its assets. It runs after a change of mode
// and when the bundles report something. Without a BundlesController the button isn't touched.
Engine::Task<> LobbyViewController::UpdateBattleButtonAsync() {
    const auto* bundles = Engine::World::Current().FindFirst<BundlesController>();
    if (!bundles) co_return;
    // Tells after the wait whether the view still exists.
    const Engine::Ref<LobbyView> lobby(view);
    // Practice counts as ready without asking for the bundles.
    bool ready = !caches.matchParams->GameMode().IsOnlineMode();
    if (!ready) {
        std::vector<std::string> labels{"environment", "aircraft"};
        auto question = bundles->AreBundlesCached(std::move(labels));
        // The mode is read again after the wait, because the player may have switched to practice
        // meanwhile.
        ready = co_await std::move(question) || !caches.matchParams->GameMode().IsOnlineMode();
    }
    // Other code disables the button too. Enable it only if it was disabled here.
    if (!lobby || std::exchange(waitsForAssets, !ready) == !ready) co_return;
    // Reached only if the state has changed. With waitsForAssets false and the assets present, the
    // check above returns and leaves the button to others; if it was true, the button is enabled
    // and gets its normal text back.
    lobby->startButton->button->SetInteractable(ready);
    lobby->startButton->SetText(CapitalText(ready ? "battle" : "downloadingAssets"));
}

// Passes on two independent facts: whether a cup is running and open to the player, and whether
// the chosen mode earns scores in it. Without an active cup both are false. A change of the cup or
// of the mode leads here.
void LobbyViewController::ShowStratoCupTag() {
    const MetagameStratoCupCache& cup = *caches.stratoCup;
    const GameMode& mode = caches.matchParams->GameMode();
    const std::optional<Cup> active = cup.GetActiveCup();
    view->stratoCupTag->Setup(active && cup.State() == StratoCupState::Ongoing && cup.IsStratoCupAvailable(),
                              active && mode.IsOnlineMode() && active->GameModeHasScores(mode.key));
}

bool LobbyViewController::IsPlayingTutorial() const {
    return !caches.player->HasCompletedOnboardingStep("FirstBattleStep") ||
           !caches.player->HasCompletedOnboardingStep("SecondBattleStep");
}

// A true result guarantees that the rules of the current mode exist. StartMatchOnline and
// UpdateCombatTrialVisibility rely on this and use the pointer without testing it.
bool LobbyViewController::HasCombatTrials() const {
    const Gamemode* rules = configs.GamemodesData().TryGetGamemode(caches.matchParams->GameMode().key);
    return !IsPlayingTutorial() && configs.IsNewEconomyOn() && rules && rules->HasCombatTrial();
}

void LobbyViewController::UpdateCombatTrialVisibility() {
    const std::string& mode = caches.matchParams->GameMode().key;
    const Gamemode* rules = configs.GamemodesData().TryGetGamemode(mode);
    // Combat trials can't be played with a party.
    const bool shown = HasCombatTrials() && !caches.party->HasParty();
    // The trials take the place of the invitation in the right slot. This must run before the
    // return below, so that hiding them frees the slot again.
    partyPreview.SetRightSlotTaken(shown);
    if (!shown) return view->combatTrialView->Owner().SetActive(false);
    // Null if nothing is saved for this mode, which counts as no trials cleared.
    const int* won = caches.player->CombatTrialSave().Find(mode);
    const int cleared = won ? *won : 0, trials = int(rules->combatTrial->trials.size());
    // The trial after the last cleared one is open, up to the end of the list. With 5 trials and
    // none cleared, 1 is unlocked and index 0 is chosen; with all 5 cleared, the limit keeps it at
    // 5 and index 4.
    const int unlocked = std::min(cleared + 1, trials);
    combatTrialIndex = unlocked - 1;
    view->combatTrialView->Setup(*this, {.combatTrialConfig = *rules->combatTrial,
                                         .currentCombatTrialIndex = combatTrialIndex,
                                         .maxUnlockedCombatTrialValue = unlocked,
                                         .hasCompletedAllTrials = cleared >= trials});
}

void LobbyViewController::ShowLoadouts() {
    for (auto [loadout, type] : Loadouts()) {
        loadout->ShowLoadout(type, *this);
        loadout->DeselectAll();
    }
    // KindToEquip is asked once for all three bubbles, so at most one is active. None matches no
    // bubble and hides them all.
    const auto remind = [toEquip = reminders.KindToEquip()](OnboardingBubble& bubble, ConsumableType type,
                                                            const char* message) {
        bubble.Setup(TitleKeyOf(type), Match::NameControls(message, Match::ControlsOnWhite));
        bubble.SetActive(toEquip == type);
    };
    remind(*view->missilesBubble, ConsumableType::Missile, "tutorialIntroduceLoadoutStepDialog2");
    remind(*view->enhancementsBubble, ConsumableType::Enhancement, "tutorialIntroduceLoadoutStepDialog3");
    remind(*view->countermeasuresBubble, ConsumableType::Countermeasure, "tutorialIntroduceLoadoutStepDialog4");
}

// Pairs each row with its kind of item, so that Present and ShowLoadouts work on the same list.
LoadoutRows LobbyViewController::Loadouts() const {
    return {{{view->missileLoadout.Get(), ConsumableType::Missile},
             {view->enhancementLoadout.Get(), ConsumableType::Enhancement},
             {view->countermeasureLoadout.Get(), ConsumableType::Countermeasure}}};
}

void LobbyViewController::HandlePlayerCacheUpdated() {
    // Both rewards begin with the same factor, and a running battle rush adds its own amount to
    // each. A factor of 1 with 0.5 for soft and 1 for xp gives 1.5 and 2.
    double soft = caches.player->RewardMultiplierFactor(), xp = soft;
    const auto battleRush = configs.Events().BattleRushConfig();
    if (battleRush && battleRush->IsAvailable()) {
        soft += battleRush->metadata.soft;
        xp += battleRush->metadata.xp;
    }
    view->startButton->Setup(soft, xp);
    ShowMatchFuel(*view->fuelTankView, *this);  // club members have a bigger tank
}

void LobbyViewController::HandleEnergyCacheUpdated() {
    view->energyButton->Owner().SetActive(caches.energy->Enabled() && caches.matchParams->GameMode().IsOnlineMode());
    const MatchmakingData& matchmaking = configs.Matchmaking();
    // The two groups exclude each other. Either fuel is required to start, or flying without it is
    // permitted and having it brings a bonus.
    view->requiredEnergyGroup->SetActive(!matchmaking.PermitStartMatchWithoutEnergy());
    view->rewardedEnergyGroup->SetActive(matchmaking.PermitStartMatchWithoutEnergy());
    view->energyRewardText->SetText(std::to_string(FuelBonusFactor(matchmaking)) + "x " +
                                    TextUtils::GetIconMesh(TextUtils::IconSoft) + " " +
                                    TextUtils::GetIconMesh(TextUtils::IconXp));
    ShowMatchFuel(*view->fuelTankView, *this);
}

void LobbyViewController::ShowMessage(std::string_view key) {
    wireframe.DisplayToast(CapitalText(key));
}

// Can fail after the lobby has closed. The toast must appear even then, while the explanation
// needs the lobby, so the two are kept in separate functions.
void LobbyViewController::JoinParty(const std::string& partyId, const std::string& source) {
    const std::function<void()> explain = WhileAlive([this] {
        if (!EnvironmentChooser::CurrentEnvironment().IsBuiltIn()) return;
        // The party is on a friend's server, which the player hasn't joined yet.
        auto popup = factory.CreateJoinPartyErrorPopup();
        popup->UpdateText(Dravo::LocalizationManager::GetLocalizedString("partyHintOwnServer"));
        // Presented from the topmost screen, so that the popup doesn't end up behind something the
        // player has opened over the lobby.
        TopPresentedViewController().PresentViewController(std::move(popup));
    });
    // The player may have left the lobby when the answer arrives.
    const auto failed = [partyId, source, explain, &wireframe = wireframe,
                         &party = *caches.party](const MetagameError&) {
        AnalyticsManager::PartyJoinError(partyId, source);
        // If two players accept each other's invitations, one request fails, but both are in the same party.
        if (party.PartySize() > 1) return;
        wireframe.DisplayToast(CapitalText("partyJoinError"), 6);
        explain();
    };
    // Captures copies of both strings, because the parameters are references and the answer may
    // arrive after the caller's strings are gone.
    requestors->party->JoinParty(partyId, [=] { AnalyticsManager::PartyJoin(partyId, source); }, failed);
}

}  // namespace Stratolance
