/*
 * Takes a match from the loaded scene to the moment the player can fly. OnCreate makes a ClientJet
 * per player, Initialize stores the services and runs Begin, and Begin guards Start, which
 * prepares the jets, connects to a match server if there is one, counts down, starts the clock and
 * the ships and launches the intro. The shared status tells whether to go on: it is Preparing
 * until Start sets it to Ongoing, and Done after a failure. Since the match can end during a wait,
 * Start tests it after each one.
 */
#include "match/control/client/MatchControllerClient.h"

#include "core/audio/FeedbackManager.h"
#include "core/performance/BenchmarkInvoker.h"
#include "core/performance/Tessal.h"
#include "core/quality/PerformanceEvents.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/PaintedThumbnail.h"
#include "data/events/SeasonalEventsData.h"
#include "data/game/ConstantsData.h"
#include "data/match/EnvironmentData.h"
#include "data/match/GamemodesUtils.h"
#include "data/match/MissileData.h"
#include "data/progress/RankData.h"
#include "data/progress/ScoreData.h"
#include "engine/net/DatagramKey.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"
#include "libs/logging/Logger.h"
#include "match/control/records/GamemodeOverride.h"
#include "match/jets/sync/JetRollbackSystem.h"
#include "match/jets/weapons/ConsumableSystem.h"
#include "match/jets/weapons/JetEnhancementSystem.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/net/Invitation.h"

// Preparing and starting a match. The rest of the class is in RunningMatch.cpp and Films.cpp.
namespace Stratolance::Match {

const Engine::RegisterComponents<MatchControllerClient> registered;

void MatchControllerClient::Describe(Engine::Fields& fields) {
    fields("clock", clock)("router", router)("matchClient", matchClient)("pingController", pingController);
    fields("shipsController", shipsController)("camera", camera);
    fields("playerJetTemplate", playerJetTemplate)("jetTemplate", jetTemplate);
    fields("team1IntroCutscene", team1IntroCutscene)("team2IntroCutscene", team2IntroCutscene);
    fields("team1VictoryCutscene", team1VictoryCutscene)("team2VictoryCutscene", team2VictoryCutscene);
    fields("matchOfflineStartDelay", matchOfflineStartDelay)("infiniteTime", infiniteTime);
}

void MatchControllerClient::OnCreate() {
    GameComponent::OnCreate();
    match = &ClientData::Current();
    const protos::MatchInfo& info = match->matchData.matchInfo;
    // The overrides are applied once here; jets, places, referee and ships all get this resolved
    // mode instead of the configured one.
    resolvedMatchGamemode = ProtoMatchInfoExtensions::ResolveGamemodeWithOverrides(
        info, match->configs->GamemodesData().GetGamemode(info.gamemode_key()));
    playerJetIndex = match->PlayerJetIndex();
    population = MatchPopulation::Of(info, playerJetIndex);
    // The index in the list of players becomes the jet index. Each ClientJet is held by pointer,
    // so references to it stay valid in tasks and subscriptions; activeJets starts out with the
    // controllers in the same order.
    for (int i = 0; i < info.players_size(); ++i) {
        const std::string& form = i == playerJetIndex ? playerJetTemplate : jetTemplate;
        jets.push_back(std::make_unique<ClientJet>(form.c_str(), *match, resolvedMatchGamemode, i, Owner()));
        activeJets.push_back(&jets.back()->Controller());
    }
    // The display needs the player's jet before the match is set up.
    PlayerJet().Owner().SetActive(true);
    if (camera) {
        camera->jet = &PlayerJet();
        camera->Owner().SetActive(true);
    }
    if (!IsRemote()) return;
    serverEvents = std::make_unique<ServerEvents>(*router, static_cast<IServerEvents&>(*this), info.players_size());
}

// Can be called once; a second call throws. Nobody waits for Begin, which therefore has to deal
// with a failing Start itself.
void MatchControllerClient::Initialize(const Services& given) {
    if (services) throw std::logic_error("the match has begun already");
    services.emplace(given);
    Begin();
}

/// If the match can't start for any reason, raises OnDisconnected, so that the player gets back to the hangar.
Engine::Task<> MatchControllerClient::Begin() {
    try {
        co_await Start();
        co_return;
    } catch (const std::exception& error) {
        Logger::LogError("Could not start the match: {reason}", error.what());
    }
    // This stands behind the handler because C++ doesn't allow co_await inside a catch block. A
    // successful start has already returned above.
    co_await Engine::Yield();  // the match's screen may not be open yet
    if (status == MatchStatus::Done) co_return;
    status = MatchStatus::Done;
    clock->SetEnabled(false);
    OnDisconnected();
}

Engine::Task<> MatchControllerClient::Start() {
    const auto measured = Performance::Events::PushScopedLoadState();
    // The player may leave at any moment, and the connection may be lost.
    auto over = [this] { return status != MatchStatus::Preparing; };
    const protos::MatchInfo& info = match->matchData.matchInfo;
    MatchViews& views = services->views;

    isTutorial = match->matchData.matchType == MatchType::Offline && services->account.TotalBattles() == 0;
    if (match->configs->SeasonalEventsData().IsUfoAvailable()) liveEvents = {SeasonalEventsData::UfoEventKey};
    // The places come first: PrepareJet needs the spawn points, and StartShips the ships' paths.
    MakePlaces();
    if (camera) camera->Initialize(views.hud);
    views.hud->ShowBlackOverlay(0);
    views.hud->SetHudAndSubviewsActive(false);
    views.timer->SetMatchInfo(info.gamemode_key(), info.environment_key(), PlayerJet().teamComponent->team,
                              match->matchData.matchType != MatchType::Offline, liveEvents);

    const GameplayJetDataFactory factory(services->aircraftVisuals, *match->configs);
    std::vector<Engine::Task<>> preparations;
    for (auto& jet : jets) {
        GameplayJetData data = factory.CreateGameplayJetData(jet->Player(), match->configs->IsNewEconomyOn());
        // Adds up the mean: durabilities of 100, 200, 300 and 400 give 25 + 50 + 75 + 100 = 250.
        // It must happen before data is moved into PrepareJet. StartShips later uses the result as
        // the maximum health of a ship's part.
        meanDurability += data.totalAttributes.durability / float(jets.size());
        preparations.push_back(PrepareJet(*jet, std::move(data)));
    }
    co_await Engine::WhenAll(std::move(preparations));
    if (over()) co_return;
    // The timer's view gets the player first, then the others in jet order: if the player has jet
    // 2 of 4, that is 2, 0, 1, 3. The bar below still gets 0, 1, 2, 3.
    ShowPlayer(PlayerClientJet());
    for (auto& jet : jets) {
        if (jet->JetIndex() != playerJetIndex) ShowPlayer(*jet);
        // The bar shows the players in the order of their jets.
        const bool isAlly = jet->Controller().teamComponent->team == PlayerJet().teamComponent->team;
        views.shipProgression->AddPlayer(jet->Name().flag, isAlly);
    }
    matchReferee = MatchRefereeFactory::CreateMatchReferee(
        info, resolvedMatchGamemode, match->configs->Scores().RemoteConfig(), activeJets, *shipsController);
    // A mode without rules fails here, before the player's energy is spent; Begin catches the
    // exception.
    if (!matchReferee) throw std::runtime_error("there are no rules for the game mode " + info.gamemode_key());

    int64_t startTime = NetTime::UnixTime() + matchOfflineStartDelay;
    if (IsRemote()) {
        startTime = co_await ConnectToServer();
        if (over()) co_return;
    } else {
        ConsumeEnergy();
    }
    views.timer->ShowMatchInfo();
    // Skew turns a time on the server's clock into one on the clock of NetTime::UnixTime: 10,000
    // with a skew of 300 gives 9,700. If the skew is measured as 250 by the end of the countdown,
    // the clock below starts at 9,750.
    const int64_t countedTo = co_await views.timer->CountDown(startTime - Skew());
    if (over()) co_return;
    // A match server doesn't wait for the player. Its clock is known better now than before the countdown.
    auto starting = StartClock(IsRemote() ? startTime - Skew() : countedTo);
    co_await starting;
    if (over()) co_return;
    views.timer->Hide();

    PlayerClientJet().LetPlayerFly();
    ShowConsumables();
    StartShips();
    views.shipProgression->Setup(PlayerJet().teamComponent->team, *shipsController, activeJets, match->matchData,
                                 *matchReferee);
    views.shipProgression->SetStartingEta(resolvedMatchGamemode.matchDuration);
    const auto [teams, teammates] = GamemodesUtils::GetGameModeNumberOfTeamsAndTeammates(info.gamemode_key());
    // Passes the size of a team, or the number of teams if everyone flies alone: two teams of four
    // give 4, eight teams of one give 8.
    views.shipProgression->SetPlayersPerTeam(teammates >= 2 ? teammates : teams);
    // Set before the callbacks and the intro: PlayIntro gives up after its film unless the match
    // is Ongoing.
    status = MatchStatus::Ongoing;
    performanceMarker = isTutorial ? "Tutorial" : info.environment_key();
    Tessal::StartMarker(performanceMarker);
    (*BenchmarkInvoker::OnMatchStarted)();
    OnMatchStarted(info.gamemode_key());
    services->analytics.MatchStarted();
    // Not awaited: Start ends here, and with it the measured load state, while the intro plays on.
    PlayIntro();
}

void MatchControllerClient::MakePlaces() {
    const protos::MatchInfo& info = match->matchData.matchInfo;
    const EnvironmentData& environments = match->configs->EnvironmentData();
    spawnPointVariant =
        match->matchData.matchType == MatchType::Offline
            ? ProtoMatchInfoExtensions::DrawSpawnPointVariant(resolvedMatchGamemode, info.environment_key())
                  .value_or("")
            : info.spawn_points_variant();
    Logger::GetLogger()->LogInfo("spawnpoint: {variant}", spawnPointVariant);
    spawnPointSystem = Engine::MakeFromTemplate(environments.GetSceneSpawnPointByKey(info.environment_key()), &Owner())
                           .Get<SpawnPointSystem>();
    spawnPointSystem->Initialize(info.gamemode_key(), spawnPointVariant, resolvedMatchGamemode.matchDuration,
                                 DelayTicks());
    shipPathsSystem = Engine::MakeFromTemplate(environments.GetSceneShipPathsByKey(info.environment_key()), &Owner())
                          .Get<ShipPathsSystem>();
}

// Jets

Engine::Task<> MatchControllerClient::PrepareJet(ClientJet& jet, GameplayJetData data) {
    // The jet gets its spawn point before loading, and Launch puts it at the same one afterwards
    // with its velocity reset.
    const int place = jet.Place(*spawnPointSystem, SpawnPointType::InitialPosition);
    co_await jet.Prepare(std::move(data));
    jet.Launch(*spawnPointSystem, place);
    const bool isOwn = jet.JetIndex() == playerJetIndex;
    if (isTutorial) {
        // The player counts as their own ally here, so their weapons get the allies' factor as
        // well.
        const bool isAlly = jet.Controller().teamComponent->team == PlayerJet().teamComponent->team;
        jet.ApplyDamageMultiplier(isAlly ? AllyDamageEnhancementFactor : EnemyDamageHandicapFactor);
    }
    // The other jets get their pilots now. The player's jet waits for LetPlayerFly, which Start
    // calls when the clock runs.
    if (isOwn) {
        ListenToPlayerJet();
    } else {
        ListenToOtherJet(jet);
        IsRemote() ? jet.LetServerFly() : jet.LetBotFly();
    }
    JetSystemsController& controller = jet.Controller();
    // A match server decides who returns and where, and counts what the players do.
    if (IsRemote()) co_return;
    // A revival can be allowed after the match has ended; it is ignored then. The jet returns at a
    // random point, not at its initial one.
    subscriptions += controller.healthComponent->OnReviveAllowed.Subscribe([this, &jet] {
        if (status != MatchStatus::Ongoing) return;
        RespawnJet(jet, jet.Place(*spawnPointSystem, SpawnPointType::Random), NetTime::Now().tick);
    });
    subscriptions +=
        controller.Get<JetMissileSystem>()->OnMissed.Subscribe([this](TargetableComponent* target, bool deflected) {
            // A missile may have had no target or one that isn't a jet; then there is nobody to
            // credit. The evasion counts for the target, not for the shooter.
            auto evader = target ? target->Get<JetSystemsController>() : nullptr;
            if (evader) JetEvaded({deflected, evader->idComponent->jetIndex});
        });
    subscriptions += controller.Get<JetEnhancementSystem>()->OnEnhancementActivated.Subscribe(
        [this, &jet](const std::string& id, auto) { JetEnhancementUsed({id, jet.JetIndex()}); });
}

// PrepareJet calls this for the player's jet alone, so hits and consumed items of other jets don't
// reach the analytics from here.
void MatchControllerClient::ListenToPlayerJet() {
    JetSystemsController& jet = PlayerJet();
    subscriptions += jet.healthComponent->OnDestroyed.Subscribe(
        [this](const DamageSource* source) { HandlePlayerJetDestroyed(source); });
    subscriptions += MatchContext::Current().OnHaptic.Subscribe(&FeedbackManager::PlayHaptic);
    IMatchAnalytics& analytics = services->analytics;
    subscriptions += jet.consumableSystem->OnEnhancementConsumed.Subscribe(
        [&analytics](const std::string& id) { analytics.EnhancementUsed(id); });
    subscriptions += jet.consumableSystem->OnFlareConsumed.Subscribe(
        [&analytics](const std::string& id) { analytics.CountermeasureUsed(id); });
    subscriptions += jet.consumableSystem->OnMissileConsumed.Subscribe(
        [this](const std::string& id, TargetableComponent* target) { HandleMissileConsumed(id, target); });
    subscriptions += jet.Get<JetMissileSystem>()->OnHit.Subscribe(
        [&analytics](TargetableComponent* target, const Missile& missile, const DamageReport& report) {
            analytics.MissileHit(missile.id, target, report);
        });
}

void MatchControllerClient::ListenToOtherJet(ClientJet& jet) {
    subscriptions += jet.Controller().healthComponent->OnDestroyed.Subscribe([this, &jet](const DamageSource* source) {
        DisableJet(jet);
        // Without a match server the loss is counted here, with the jet's own index as a fallback
        // if the damage has no source.
        if (!IsRemote()) ComputeJetDestroyed(SourceOr(source, jet.JetIndex()), jet.Controller());
    });
}

void MatchControllerClient::ShowPlayer(const ClientJet& jet) {
    const GameCollections& collections = *match->collections;
    const protos::MatchPlayer& player = jet.Player();
    const NameComponent& name = jet.Name();
    const Team team = jet.Controller().teamComponent->team;
    const PaintJob* paintJob = collections.paintJobs.GetPaintJobById(player.paint_job_id());

    // The jet's name is cut at its first space, "Swift Mark 2" to "Swift"; a name without a space
    // is kept whole, because find then returns npos. The rank may be null, which leaves its title
    // and icon empty.
    ITimerView::PlayerInfo info{.isPlayer = jet.JetIndex() == playerJetIndex,
                                .name = name.playerName,
                                .clanTag = name.clanTag,
                                .hasDivAduz = name.hasDivAduzPass,
                                .flag = name.flag,
                                .team = team,
                                .rankTitle = name.rank ? name.rank->AbbreviationDisplayNoGrade() : "",
                                .rankIcon = name.rank ? name.rank->Sprite() : "",
                                .jet = PaintedThumbnail(jet.Aircraft().Id(), paintJob),
                                .jetName = name.aircraftName.substr(0, name.aircraftName.find(' '))};
    for (auto& item : player.missiles()) {
        // An unknown missile gets no slot, so the following ones move up.
        if (auto look = collections.consumables.GetConsumableDisplayInfoById(item.item_id())) {
            info.missileSlots.push_back(look);
        }
    }
    if (paintJob) info.paintJob = paintJob->ThumbnailReference();
    std::string* decals[] = {&info.decal1, &info.decal2};
    // At most two decals fit. Unlike missiles, they keep their places: if the first is unknown,
    // decal1 stays empty and the second still goes to decal2.
    for (int i = 0; i < std::min(player.decal_ids_size(), 2); ++i) {
        if (auto decal = collections.decals.GetById(player.decal_ids(i))) *decals[i] = decal->Icon();
    }
    services->views.timer->AddPlayer(info);
}

// The clock

/// Updates the player's energy in the game. The metagame server does the same on its side.
void MatchControllerClient::ConsumeEnergy() {
    if (LocalPlayer().consume_energy()) services->account.ConsumePvPEnergy();
}

/// Returns when the match begins, in Unix milliseconds on the match server's clock.
Engine::Task<int64_t> MatchControllerClient::ConnectToServer() {
    // Returns 0 if the match ended meanwhile; the status is Done then, and callers have to test
    // that, not the time.
    const MatchData& data = match->matchData;
    subscriptions += matchClient->OnDisconnected.Subscribe([this](auto& info) { HandleDisconnected(info); });
    const Invitation invitation(data.matchId);
    // The key has to be set before the first datagram goes out. The invitation's proof follows in
    // Ready.
    Engine::DatagramKey() = invitation.key;
    // The configured number is that of a ThreadPriority.
    matchClient->Initialize(0, Engine::ThreadPriority(match->configs->Constants().NetManagerThreadPriority()));
    MeasureConnection();  // starts before connecting, so that failures count, too
    try {
        co_await matchClient->Connect(data.host, data.port);
    } catch (const std::exception& error) {
        if (status == MatchStatus::Done) co_return 0;
        Logger::LogError("Could not connect to server: {reason}", error.what());
        services->analytics.MatchConnectionError();
        ReportLostConnection();
        // Set before the event, so that handlers of OnDisconnected and the check in Start find the
        // match over.
        status = MatchStatus::Done;
        OnDisconnected();
        co_return 0;
    }
    services->analytics.MatchConnectionSuccess();

    constexpr int Samples = 4;
    pingController->SetEnabled(true);
    co_await pingController->RequireSamples(Samples);
    const int64_t startTime = co_await matchClient->Ready(match->playerId, invitation.proof);
    if (status == MatchStatus::Done) co_return 0;
    // Paid only after Ready has returned, so a failed connection costs no energy.
    ConsumeEnergy();
    PlayerJet().Get<JetRollbackSystem>()->Initialize();
    PlayerClientJet().SetCorrected(true);
    co_return startTime;
}

// Starts the clock at startTime: with 9,750 and the time at 9,500 it waits 250 ms; at 10,000 it
// starts at once but still sets 9,750 as the start. If the configuration turns this off, the clock
// starts without waiting and gets no start time.
Engine::Task<> MatchControllerClient::StartClock(int64_t startTime) {
    if (!match->configs->Constants().DisableForcedClockSynchronization()) {
        const int64_t wait = startTime - NetTime::UnixTime();
        if (wait >= 1) {
            co_await Engine::Delay(Engine::TimeSpan::FromMilliseconds(double(wait)));
        }
        clock->SetStartUnixTime(startTime);
    }
    // Only a match without a server can wait for a slow machine; a server's clock goes on
    // regardless.
    clock->SetWaitsForMachine(!IsRemote());
    clock->SetEnabled(true);
    if (camera) camera->UpdatePosition(Clock::DeltaTime);
}

// What the player sees first

void MatchControllerClient::ShowConsumables() {
    IPlayerHud& hud = *services->views.hud;
    hud.RefreshMissile();
    if (PlayerJet().Get<EnhancementComponent>()->TotalAmount() > 0) {
        hud.SetupAvailableEnhancements();
    } else {
        hud.HideEnhancementsMenuButton();
    }
    const auto& countermeasure = *PlayerJet().Get<CountermeasureComponent>();
    if (countermeasure.amount > 0) {
        hud.SetFlareAmount(countermeasure.amount);
    } else {
        hud.HideFlareButton();
    }
    auto look = match->collections->consumables.GetConsumableDisplayInfoById(countermeasure.countermeasureId);
    if (look) hud.SetFlareIcon(look->FlatIcon());
}

void MatchControllerClient::StartShips() {
    // Subscribed before Initialize, so that an objective chosen during it isn't missed.
    subscriptions += shipsController->OnObjectiveChanged.Subscribe(
        [this](ShipObjectiveComponent* objective) { HandleObjectiveChanged(objective); });
    shipsController->Initialize({.gamemodeKey = GameModeKey(),
                                 .gamemode = resolvedMatchGamemode,
                                 .paths = *shipPathsSystem,
                                 .delayTick = DelayTicks(),
                                 .partMaxHealth = meanDurability,
                                 .liveEvents = liveEvents});
    if (IsRemote()) return shipsController->EnabledClientSystems();
    // Only matches without a server count destroyed ships here. Jet indices start at 0, so the
    // fallback -1 stands for no jet.
    subscriptions += shipsController->OnPartDestroyed.Subscribe(
        [this](const DamageSource* source) { ShipPartDestroyed(SourceOr(source, -1)); });
    subscriptions += shipsController->OnDestroyed.Subscribe(
        [this](const DamageSource* source, const std::string& name, const std::string& label, Team team) {
            ShipDestroyed({name, label, team, SourceOr(source, -1)});
        });
}

}  // namespace Stratolance::Match
