/*
 * Runs the screen of a match, from attaching the HUD to showing the rewards. InternalSetup builds
 * the views and then starts the match controller, whose events drive everything after that: start,
 * death, respawn, end and disconnection. The flag isMatchInProgress guards input that only makes
 * sense during the fight, and the routine afterDeath tells whether the respawn time is still
 * running. At the end the match type decides who reports the rewards: a remote match server sends
 * them as events, a match run on this device asks the account's server for them, and an offline
 * match credits nothing.
 */
#include "screens/match/MatchViewController.h"

#include "analytics/AnalyticsManager.h"
#include "analytics/MMPAttributionManager.h"
#include "core/input/ControllerInputManager.h"
#include "core/preferences/Settings.h"
#include "core/utilities/EnvSceneUtils.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/InstantRespawnData.h"
#include "data/economy/PurchasableData.h"
#include "data/match/GamemodesData.h"
#include "data/match/GamemodesUtils.h"
#include "data/match/JetHealthData.h"
#include "engine/world/World.h"
#include "libs/localization/CapitalText.h"
#include "match/hud/death/DeathCamView.h"
#include "match/hud/death/DeathLogView.h"
#include "match/hud/death/RespawnView.h"
#include "match/hud/display/PingView.h"
#include "match/hud/inset/PictureInPictureView.h"
#include "match/hud/intro/TimerView.h"
#include "match/hud/progress/ShipProgressionView.h"
#include "match/hud/radar/FullMapView.h"
#include "match/hud/results/MatchEndView.h"
#include "match/hud/results/ScoreTableView.h"
#include "match/jets/weapons/ConsumableSystem.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "metagame/battlepass/MetagameBattlePassRequestor.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "metagame/consumables/MetagameConsumableRequestor.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/cup/MetagameStratoCupCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/lootboxes/MetagameLootboxRequestor.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "protocol/account_match/end_local_match.pb.h"
#include "screens/ViewControllerFactory.h"
#include "screens/match/MatchPoints.h"
#include "screens/ranks/RankUpViewController.h"
#include "ui/framework/SceneWireframe.h"
#include "ui/framework/popups/GenericPopupViewController.h"

namespace Stratolance {

using namespace Match;

// The match controller must exist before this screen, because analytics dereferences it here.
// Members are initialized in the order of their declaration, so matchController has to be declared
// before analytics.
MatchViewController::MatchViewController(const GameplayServices& services)
    : GameplayViewController(services),
      match(ClientData::Current().matchData),
      matchController(ComponentsContainer<MatchControllerClient>::First()),
      account(services.caches, services.requestors),
      credits(services.caches, services.configs, services.collections),
      analytics(*matchController, services.caches, services.requestors, services.configs) {
    const Gamemode& mode = matchController->Gamemode();
    radarMap = {
        .textureId = EnvSceneUtils::GetMapTextureKey(match.matchInfo.gamemode_key(), match.matchInfo.environment_key()),
        .battleZoneEnabled = mode.battleZoneEnabled,
        .battleZoneRadius = float(mode.battleZoneRadius)};
}

// It adds nothing to its base. The handlers below talk to its view directly through matchEnd.
class MatchEndViewController final : public ViewControllerImplementation<MatchEndView> {};

// The screen

template <class Controller, class... Args>
Controller& MatchViewController::Attach(Args&&... args) {
    auto controller = std::make_unique<Controller>(std::forward<Args>(args)...);
    // The reference is taken first, because the next line moves the pointer away. The object
    // itself stays where it is, so the reference remains valid for as long as the screen keeps the
    // controller attached.
    Controller& attached = *controller;
    AttachViewController(std::move(controller));
    return attached;
}

void MatchViewController::InternalSetup() {
    SwitchControls(ActionMap::GameplayUI);
    view->SetLivesCountBarVisible(GamemodesUtils::ShowLivesCountBar(match.matchInfo.gamemode_key()));
    view->SetConnectionQualityVisible(match.matchType == MatchType::OnlineRemote);
    // The order of these three calls matters: SetupRespawn uses the respawn view that AttachViews
    // creates, and StartMatch hands the collected views to the match controller.
    AttachViews();
    SetupRespawn();
    StartMatch();
}

void MatchViewController::AttachViews() {
    auto& team = *PlayerJet().Get<TeamComponent>();
    auto& mainCamera = *ComponentsContainer<MainCameraComponent>::First();
    views.hud = view.Get();
    views.timer = &Attach<TimerViewController>(match);
    shipProgression = &Attach<ShipProgressionViewController>(match.matchInfo.gamemode_key());
    // Without such a camera there is no inset, so later code has to check pictureInPicture for
    // null.
    if (!ComponentsContainer<PictureInPictureCameraComponent>::ListIterator().empty()) {
        pictureInPicture = &Attach<PictureInPictureViewController>(
            *ComponentsContainer<PictureInPictureCameraComponent>::First(), *PlayerJet().Get<TargetComponent>(),
            *PlayerJet().Get<JetMissileSystem>(), *PlayerJet().Get<HealthComponent>(), configs, true);
    }
    scoreTable = &Attach<ScoreTableViewController>();  // attached later, to be drawn above the picture in picture
    deathLog = &Attach<DeathLogViewController>(team);  // must be readable above the table's backdrop
    for (ViewController* part : std::initializer_list<ViewController*>{shipProgression, deathLog}) {
        view->AddToHudSubviews(part->View()->Owner());
    }
    subscriptions += shipProgression->View()->OnProgressionPressed.Subscribe([this] { scoreTable->View()->Show(); });
    subscriptions += view->OnScoresWanted.Subscribe([this](bool wanted) {
        // The table needs the data that HandleMatchStarted gives it, and it must stay closed once
        // the results are on screen.
        if (!isMatchInProgress) return;
        wanted ? scoreTable->View()->Show() : scoreTable->View()->Close();
    });
    // Attached long before it's needed, because the reward listeners and the cutscene events write
    // to this view. It stays hidden until HandleMatchEnded.
    matchEnd = Attach<MatchEndViewController>().View();
    matchEnd->Owner().SetActive(false);
    subscriptions += matchEnd->OnContinueClick.Subscribe([this] { ReturnToMenu(); });
    deathCam = &Attach<DeathCamViewController>(collections.consumables, mainCamera);
    respawn = &Attach<RespawnViewController>();  // drawn above the other two, because it has a button
    fullMap = &Attach<FullMapViewController>();
    fullMap->Setup(team, *mainCamera.Camera(), RadarType::FullMap, radarMap.textureId);
    subscriptions += view->OnRadarClicked.Subscribe([this] { fullMap->ToggleView(); });
    // While the map covers the HUD, warnings are drawn on the map's canvas. Null puts them back in
    // their usual place.
    subscriptions += fullMap->View()->OnCoversHud.Subscribe(
        [this](bool covers) { view->RaiseWarnings(covers ? fullMap->Canvas() : nullptr); });
    if (Settings::DisplayMatchPing) view->StartRoutine(ShowConnection(Attach<PingViewController>()));
    views.deathLog = deathLog;
    views.scoreTable = scoreTable;
    views.shipProgression = shipProgression;
}

void MatchViewController::SetupRespawn() {
    const int tier = caches.player->Tier();
    // Offline matches look up no product. Together with the check below, this means that
    // instantRespawn is set only if a respawn can cost something.
    if (match.matchType != MatchType::Offline) {
        instantRespawn =
            configs.Purchasables().GetProductById(configs.InstantRespawn().GetDirectPurchaseIdByTier(tier));
    }
    if (instantRespawn) {
        respawn->View()->Setup(*instantRespawn, tier);
    } else {
        respawn->View()->SetupPractice();
    }
    // The button respawns at once, while the key asks first, because a key is easily pressed by
    // accident.
    subscriptions += respawn->View()->OnInstantRespawnClick.Subscribe([this] { HandleInstantRespawn(); });
    subscriptions += respawn->View()->OnPaidRespawnKey.Subscribe([this] { AskForInstantRespawn(); });
}

void MatchViewController::StartMatch() {
    MatchControllerClient& controller = *matchController;
    // All subscriptions come before Initialize, so that an event raised while the controller
    // initializes isn't lost.
    subscriptions += controller.OnMatchStarted.Subscribe(
        [this](const std::string& gamemodeKey) { HandleMatchStarted(gamemodeKey); });
    subscriptions += controller.OnMatchStartCutsceneEnded.Subscribe([this] { ReturnControls(); });
    subscriptions += controller.OnMatchEnded.Subscribe(
        [this](const std::string&, const MatchResult& result, int dogTags) { HandleMatchEnded(result, dogTags); });
    subscriptions += controller.OnDisconnected.Subscribe([this] { HandleDisconnected(); });
    subscriptions += controller.OnMatchEndCutsceneShowsMvp.Subscribe([this] { matchEnd->ShowMvpView(); });
    subscriptions += controller.OnMatchEndCutsceneShowsOstrel.Subscribe([this] { matchEnd->ShowOstrelView(); });
    // This writes to the results panel, so matchEnd must already be attached.
    ListenForRewards();
    controller.Initialize({views, aircraftVisuals, account, analytics});
}

Engine::Routine MatchViewController::ShowConnection(PingViewController& ping) {
    constexpr float Interval = 0.5f;
    for (;;) {
        const auto& time = view->GetWorld().Time();
        const auto frames = time.FrameCount();
        // Unscaled time keeps slow motion or a pause in the game's clock from distorting the frame
        // rate.
        const double since = time.UnscaledNow();
        co_await Engine::Seconds{Interval};
        // The wait can last longer than the interval, so the time is measured. 30 frames in 0.5
        // seconds give 60 per second. The check for zero avoids a division by zero.
        const auto passed = float(time.UnscaledNow() - since);
        if (passed > 0)
            ping.UpdatePingAndFps(float(NetTime::Now().rtt) / 1000, float(time.FrameCount() - frames) / passed);
    }
}

// The match

void MatchViewController::Back() {
    if (isMatchInProgress) QuitGameplay({}, {});
}

void MatchViewController::HandleMatchStarted(const std::string& gamemodeKey) {
    // From here on, the score table can be opened and the player can quit. HandleMatchEnded clears
    // the flag again.
    isMatchInProgress = true;
    // The number of battles doesn't include this match yet, because it's added only when the
    // result is credited.
    if (match.matchType != MatchType::Offline) MMPAttributionManager::OnMatchStarted(caches.player->TotalBattles());
    view->SetGameMode(gamemodeKey);
    scoreTable->View()->Setup(gamemodeKey, PlayerJet().Get<IdComponent>()->jetIndex, *PlayerJet().Get<TeamComponent>(),
                              ComponentsContainer<ScoreComponent>::ListIterator(), *matchController->MatchReferee());
    view->SetToastShips(matchController->Ships().ActiveShips(), gamemodeKey);
    fullMap->View()->SetShips(matchController->Ships().ActiveShips());
}

void MatchViewController::HandlePlayerStartRespawn(const DamageSource& source) {
    view->SetHudAndSubviewsActive(false);
    view->SetTargettingView(false);
    fullMap->HideView();
    SwitchControlsBehind(ActionMap::GameplayUI);

    // There may be no jet for this index, and players can also destroy themselves. In both cases
    // there's nobody to show, so the death log appears instead of the death camera.
    JetSystemsController* killer = matchController->GetJet(source.jetIndex);
    const bool byOther = killer && killer != &matchController->PlayerJet();
    if (byOther) {
        // This only prepares the view. ShowDeath reveals it after a short pause.
        deathCam->Setup(*killer->Get<DeathCameraComponent>(), *killer->Get<NameComponent>(),
                        *killer->Get<JetDataComponent>(), *killer->Get<EnhancementComponent>(), source);
        scoreTable->View()->SetupForDeathCam(deathCam->View()->ScoreTableRect());
    } else {
        deathLog->View()->Owner().SetActive(true);
    }
    // The routine is kept for two reasons: other handlers must be able to stop it, and
    // HandlePlayerRespawned asks whether it's still running.
    afterDeath = view->StartRoutine(ShowDeath(source, byOther));
}

/// Shows who destroyed the jet and when it respawns, or that it was the player's last one. Stopped when the jet
/// respawns, the match ends or the connection breaks.
Engine::Routine MatchViewController::ShowDeath(DamageSource source, bool byOther) {
    constexpr float Pause = 1;
    const float timeToRespawn = configs.PlayerHealth().TimeToRespawn();
    const bool comesBack = PlayerJet().Get<HealthComponent>()->lives > 0;
    // The source is a parameter by value, so the routine owns a copy that is still there after
    // this wait.
    co_await Engine::Seconds{Pause};
    if (byOther) deathCam->Show();
    scoreTable->View()->ShowRespawn(&source);
    // The pause counts towards the respawn time. If that is 5 seconds, the timer starts at 4 and
    // the wait below also takes 4.
    respawn->View()->SetTimer(timeToRespawn - Pause);
    comesBack ? respawn->View()->Show(CanPayInstantRespawn()) : respawn->View()->ShowLastJetLost();
    co_await Engine::Seconds{timeToRespawn - Pause};
    // The views stay open for a jet that comes back, until HandlePlayerRespawned hides them. For
    // the last jet no such event follows, so the lines below clean up.
    if (comesBack) co_return;
    HideDeath();
    shipProgression->View()->Show();
    view->ShowWaitingMatchEnd();
}

void MatchViewController::HideDeath() {
    deathCam->Hide();
    respawn->View()->Hide();
    scoreTable->View()->HideRespawn();
}

void MatchViewController::HandlePlayerRespawned() {
    // If the full respawn time has passed, the match server didn't charge for the instant respawn. Give the money back.
    const bool waited = match.matchType == MatchType::OnlineRemote && !afterDeath.Running();
    // The exchange clears the payment even without a refund, so that the next death can be paid
    // for again. The minus sign turns the charge into a credit.
    if (auto paid = std::exchange(paidForRespawn, {}); paid && waited) PayInstantRespawn(-*paid);
    afterDeath.Stop();
    HideDeath();
    // The comparison makes sure that only the respawn question is closed, and not another popup
    // that is open now.
    if (respawnQuestion && PresentedViewController() == respawnQuestion.Get()) DismissPresentedViewController();
    view->SetHudAndSubviewsActive(true);
    view->SetTargettingView(true);
    ReturnControls();
}

bool MatchViewController::CanPayInstantRespawn() const {
    // Offline respawns are free, so the balance doesn't matter.
    if (match.matchType == MatchType::Offline) return true;
    return instantRespawn && caches.player->CanPurchase(*instantRespawn);
}

void MatchViewController::PayInstantRespawn(int64_t amount) {
    // A positive amount is taken from the player and a negative one is given back: 50 books -50,
    // and -50 books +50. The product must be set, because its price names the currency.
    if (instantRespawn->price.Currency().type == CurrencyType::Hard) {
        caches.player->AddHardCurrency(-amount, "instantRespawn");
    } else {
        caches.player->AddSoftCurrency(-amount, "instantRespawn");
    }
}

void MatchViewController::AskForInstantRespawn() {
    // Pressing the key again must not open a second question on top of the first.
    if (IsPresentingViewController()) return;
    const std::string price = TextUtils::GetCurrencyIcon(instantRespawn->price.Currency().type) + " " +
                              FormatUtils::FormatInteger(instantRespawn->price.Value(caches.player->Tier()));
    auto question = factory.CreateGenericPopupViewController();
    question->SetupTwoButtons(
        {CapitalText("instantRespawn"), price}, {GenericPopupButtonColor::White, CapitalText("no"), {}},
        {GenericPopupButtonColor::Yellow, CapitalText("yes"),
         [this] {
             // The jet may have respawned while the question was open. Then there's nothing left
             // to pay for.
             if (!PlayerJet().Get<HealthComponent>()->IsAlive()) HandleInstantRespawn();
         }},
        [] {}, true);
    // The plain pointer is taken before the next line gives the popup away. HandlePlayerRespawned
    // uses it to close the question.
    respawnQuestion = question.get();
    Ask(std::move(question));
}

/// Requests an instant respawn and books its price. The view changes only when the match reports that the jet has
/// respawned.
void MatchViewController::HandleInstantRespawn() {
    // A stored payment means that a request is already under way. This keeps a double click from
    // charging twice, until HandlePlayerRespawned clears it.
    if (paidForRespawn) return;
    matchController->InstantRespawn();
    // The respawn has been requested by now. Only the booking is skipped when there's nothing to
    // charge.
    if (match.matchType == MatchType::Offline || !instantRespawn) return;
    const PurchaseInfo price(instantRespawn->price, caches.player->Tier());
    // Read before the payment, so that the event contains the balance from which the player paid.
    const int64_t balance = caches.player->GetCurrentBalanceForPurchaseInfo(price);
    paidForRespawn = instantRespawn->price.Value(caches.player->Tier());
    PayInstantRespawn(*paidForRespawn);
    analytics.InstantRespawn({*paidForRespawn, instantRespawn->price.Currency().type, balance});
}

// The end

/// Fetches the lootboxes and consumables that the account got for a match. The list of rewards doesn't contain their
/// ids.
static void FetchItems(MetagameRequestorCollection& requestors) {
    requestors.lootbox->GetLootboxes();
    requestors.consumable->GetConsumables();
}

void MatchViewController::HandleMatchEnded(const MatchResult& result, int dogTags) {
    // Cleared first, so that the handlers for the score table and for quitting ignore input from
    // now on.
    isMatchInProgress = false;
    AnalyticsManager::ReportPerformance();
    ForgetPlayerJet();
    // Without this, the routine could go on after its wait and show the respawn views on top of
    // the results.
    afterDeath.Stop();
    HideDeath();
    fullMap->HideView();
    // The exchange sets the member to null before the inset is detached, so nothing can use it
    // afterwards.
    if (pictureInPicture) DettachViewController(*std::exchange(pictureInPicture, nullptr));
    view->SetHudAndSubviewsActive(false);
    view->ResetInputs();
    scoreTable->View()->Owner().SetActive(false);
    // A popup such as the respawn question could still be open, and it would cover the results.
    DismissPresentedViewController();
    SwitchControls(ActionMap::GameplayUI);
    matchEnd->Owner().SetActive(true);
    matchEnd->SetupResultsViews({collections, configs}, match.matchType != MatchType::Offline,
                                caches.player->PlayerId(), result.GetWinnerTeams(), result);
    // A remote match is credited right away. A match on this device has to wait for the server's
    // answer, and without requestors there's nobody to ask.
    if (match.matchType == MatchType::OnlineRemote) ShowProgress(result, dogTags);
    if (match.matchType == MatchType::OnlineLocal && requestors) ReportLocalMatch(result, dogTags);
}

/// The server decides what the player gets; without its answer they get nothing. The answer is credited even if the
/// player has left the screen by then.
void MatchViewController::ReportLocalMatch(const MatchResult& result, int dogTags) {
    // The callback may outlive the screen, so it holds a weak reference to it and its own copies
    // of the credits, the result and the pay. The copy of the credits is changed through non-const
    // calls, which is why the lambda is mutable.
    auto credit = [self = Engine::Ref<MatchViewController>(this), credits = credits, &caches = caches,
                   requestors = requestors, result, pay = credits.PayOf(result),
                   dogTags](const protos::EndLocalMatchResponse& reply) mutable {
        // The currencies come from the server's list, while CreditResult computes experience,
        // statistics and dog tags from the result itself.
        credits.CreditRewards(reply.rewards().reward_list());
        const auto progress = credits.CreditResult(result, pay, dogTags);
        const bool isShown = self && self->matchEnd;  // false once the hangar has begun to load
        if (isShown) self->ShowRewards(progress, pay.SoftCurrency(self->configs), reply.rewards());
        FetchItems(*requestors);
        // Called only in the reply, when the server knows about the match. A request sent earlier
        // could return the old scores, and the difference would be zero.
        MatchPoints::Fetch(
            caches, *requestors,
            [self](int64_t points) {
                // These replies arrive even later than the first one, so the screen is checked
                // again.
                if (self && self->matchEnd) self->matchEnd->Rewards().SetupBattlePassPoints(points);
            },
            [self](int64_t points) {
                if (self && self->matchEnd) self->matchEnd->Rewards().SetupStratoCupScore(points);
            });
    };
    requestors->localMatch->EndLocalMatch(result.ToProto(), std::move(credit));
    matchEnd->Rewards().IsConnected = [&client = requestors->services.client] { return client.IsConnected(); };
}

void MatchViewController::ShowProgress(const MatchResult& result, int dogTags) {
    // Here the pay is computed and credited in one go, because no reply has to be awaited. The
    // money follows separately in OnMatchSoftCurrencyReceived.
    matchEnd->Rewards().SetupRewardsView(credits.CreditResult(result, credits.PayOf(result), dogTags));
}

/// Shows the rewards of a match that this device has run. For those, the server only sends the totals.
void MatchViewController::ShowRewards(const MatchRewardsPanel::Progress& progress, MatchSoftCurrencyEarnings money,
                                      const protos::SimpleRewards& rewards) {
    MatchRewardsPanel& panel = matchEnd->Rewards();
    panel.SetupRewardsView(progress);
    std::vector<SimpleReward> list = SimpleReward::FromProto(rewards.reward_list());
    // The first soft currency in the list is the pay for the match.
    const auto pay = std::ranges::find_if(list, &SimpleReward::IsSoftCurrency);
    // The locally computed total is replaced with the amount that the server has listed. If this
    // device computed 120 and the list says 150, the panel gets 150, and without an entry 0. The
    // other parts of the earnings stay as computed.
    money.totalSoftCurrencyAfterMultipliers = pay == list.end() ? 0 : pay->amount;
    panel.SetupSoftCurrencyRewards(money);
    ShowExtraRewards(list);
}

void MatchViewController::ShowExtraRewards(const std::vector<SimpleReward>& rewards) {
    MatchRewardsPanel& panel = matchEnd->Rewards();
    panel.SetupRewardList(rewards);
    for (const SimpleReward& reward : rewards) {
        const Lootbox* box =
            reward.type == RewardType::LOOTBOX ? collections.lootboxes.GetById(reward.category) : nullptr;
        if (box) panel.SetupReceivedLootbox(*box);
    }
}

void MatchViewController::ListenForRewards() {
    MatchControllerClient& controller = *matchController;
    MatchRewardsPanel& panel = matchEnd->Rewards();
    // The empty list clears the panel in the same way as real rewards would fill it.
    ShowExtraRewards({});
    // Shown until the match server sends the rewards
    panel.SetupSoftCurrencyRewards({});
    panel.SetupStratoCupScore(0);
    panel.SetupBattlePassPoints(0);
    panel.SetupNoLootbox();
    // The panel raises this event once it has been given the progress, so the celebration appears
    // on top of the results.
    subscriptions += panel.OnRankUp.Subscribe([this](const Rank& before, const Rank& after) {
        MMPAttributionManager::OnRankUp(after.id);
        auto celebration = factory.CreateRankUpViewController();
        celebration->Show(before, after);
        PresentViewController(std::move(celebration));
    });
    subscriptions +=
        controller.OnLootboxReceived.Subscribe([this](const GiveLootboxArgs& lootbox) { HandleLootbox(lootbox); });
    subscriptions +=
        controller.OnMatchSoftCurrencyReceived.Subscribe([this, &panel](const MatchSoftCurrencyEarnings& earnings) {
            panel.SetupSoftCurrencyRewards(earnings);
            // The match server has only sent the number, so the cached balance has to be raised
            // here. In a match on this device, CreditRewards does this.
            caches.player->AddSoftCurrency(earnings.finalEarnedSoftCurrency, "matchReward");
            analytics.SoftCurrencyEarned(earnings);
        });
    subscriptions += controller.OnStratoCupPointsReceived.Subscribe([this, &panel](int points) {
        panel.SetupStratoCupScore(points);
        MatchPoints::ReportCup(*caches.stratoCup, points);
    });
    subscriptions += controller.OnBattlePassPointsReceived.Subscribe([this, &panel](const BattlePassStatus& status) {
        panel.SetupBattlePassPoints(status.GetTotalEarnedExperience());
        for (auto& [pass, missions] : status.battlePassMissions) {
            // A pass can have progress in its missions without any points. It's then synchronized
            // and reported with 0.
            const int32_t* earned = status.battlePassPoints.Find(pass);
            const int32_t points = earned ? *earned : 0;
            // Missions don't notify observers, but experience does. So update the missions first.
            caches.battlePass->SyncMissions(pass, missions);
            caches.battlePass->SyncExperience(pass, points);
            // Looked up after the synchronization, because the event reports the new total next to
            // the points.
            const MetagameBattlePass* now = caches.battlePass->GetBattlePassById(pass);
            if (now) MatchPoints::ReportBattlePass(*now, points);
        }
        // If the match has raised the player's tier, the passes were already fetched with these points.
        if (requestors) requestors->battlePass->RefreshBattlePasses(true);
    });
    subscriptions += controller.OnExtraRewardsReceived.Subscribe(
        [this](const std::vector<SimpleRewardArgs>& rewards) { HandleExtraRewards(rewards); });
}

void MatchViewController::HandleLootbox(const GiveLootboxArgs& args) {
    const LootboxQuality quality = LootboxQuality::FromString(args.quality);
    // The picture is optional. A lootbox without one is still added to the cache and reported
    // below.
    if (auto look = collections.lootboxes.GetById(quality.Id())) matchEnd->Rewards().SetupReceivedLootbox(*look);
    caches.lootboxes->TryAddLootbox({args.id, quality}, *caches.player);
    AnalyticsManager::ReceivedLootbox(args.quality);
}

void MatchViewController::HandleExtraRewards(const std::vector<SimpleRewardArgs>& rewards) {
    std::vector<SimpleReward> shown;
    for (const SimpleRewardArgs& reward : rewards) {
        // The number is narrowed for display only. The credit below uses the full amount.
        shown.push_back({SimpleReward::FromProto(reward.type), reward.category, int(reward.amount)});
        credits.CreditReward(reward.type, reward.category, reward.amount, "matchExtraReward");
    }
    ShowExtraRewards(shown);
    // CreditReward handles currencies only, so lootboxes and consumables are fetched to bring
    // their caches up to date.
    if (requestors) FetchItems(*requestors);
}

void MatchViewController::HandleDisconnected() {
    afterDeath.Stop();
    HideDeath();
    DismissPresentedViewController();
    SwitchControls(ActionMap::GameplayUI);
    // This is passed to the popup, so used items are removed when the player leaves through it.
    // CreditResult normally does that, but it needs a match result.
    const auto leave = [this] {
        ConsumeUsedConsumables();
        ReturnToMenu();
    };
    PresentViewController(factory.CreateDisconnectedFromMatchPopup(leave));
}

void MatchViewController::ConsumeUsedConsumables() {
    // Practice doesn't use up items. For the other types the jet is asked, because a player who
    // leaves early has no result with a list of used items.
    if (match.matchType == MatchType::Offline) return;
    caches.consumables->Consume(PlayerJet().Get<ConsumableSystem>()->UsedConsumables());
}

void MatchViewController::QuitGameplay(Action onCloseConfirmed, Action onDismissed) {
    if (!isMatchInProgress) return;
    // With the map open, the first press only closes the map. The player has to press again to get
    // the question about quitting.
    if (fullMap->IsPresented()) return fullMap->HideView();
    GameplayViewController::QuitGameplay(
        [this, onCloseConfirmed] {
            // This happens only after the player has confirmed, and before the caller's own
            // action, which might leave the screen. Back passes empty actions, hence the check.
            ConsumeUsedConsumables();
            analytics.MatchQuit();
            if (onCloseConfirmed) onCloseConfirmed();
        },
        std::move(onDismissed));
}

void MatchViewController::ReturnToMenu() {
    matchController->SetDone();
    // The match may have changed the clan war and the offers, so the menu must not rely on what
    // was cached before it.
    caches.clanWars->Invalidate();
    caches.purchasableItems->Invalidate();
    // The class name is needed, because a plain call would call this method again without end.
    GameplayViewController::ReturnToMenu();
}

}  // namespace Stratolance
