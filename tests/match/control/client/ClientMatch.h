/*
 * Provides the client side of a match for tests, without a screen. The constructor fills
 * ClientData; Practise or Load then loads the map, creates the match controller and connects it to
 * the recorded events. Start runs frames until the match is under way, and Step, RunUntil,
 * LetBotFly and Destroy drive it from there. The pointer to the match is null until Load, so the
 * functions that use it must come later.
 */
#pragma once

#include "data/ContentConfiguration.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/EnvironmentData.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"
#include "match/control/client/MatchControllerClient.h"
#include "match/control/client/PracticeMatch.h"
#include "match/jets/bots/JetAISystem.h"
#include "match/jets/model/HeadlessAircraft.h"
#include "match/map/KeptMap.h"
#include "support/Await.h"

namespace Stratolance::Match {

/// A player's side of a match, in a world of its own without a screen. A bot flies while the player is idle.
struct ClientMatch {
    // Seconds per frame, which makes 40 steps a second.
    static constexpr double Tick = 0.025;

    Engine::World world;
    RemoteConfigCollection configs;
    GameCollections collections{configs};
    HeadlessAircraftCollection aircrafts;
    /// Names of the match's events, in order.
    std::vector<std::string> events;
    IPlayerAccount account;
    // Writes to the same list as the subscriptions in Load, so tests can check the order of events
    // across both.
    struct Analytics : IMatchAnalytics {
        std::vector<std::string>& events;
        explicit Analytics(std::vector<std::string>& events) : events(events) {}
        void MatchConnectionSuccess() override { events.push_back("connected"); }
        void MatchConnectionError() override { events.push_back("not connected"); }
        void MatchResults(const MatchResult&, int) override { events.push_back("reported"); }
        void PlayerDisconnectedDuringMatch(const std::string& reason, int) override { events.push_back(reason); }
    } analytics{events};
    MatchViews views;
    MatchControllerClient* match = nullptr;

    std::optional<MatchResult> result;
    // Destroyed before the other members, which the handlers write to.
    Engine::Subscriptions subscriptions;

    explicit ClientMatch(uint64_t seed = 1, const std::string& player = "Ann")
        : world({.content = "content", .seed = seed}) {
        // Derives the calendar time from the game's own time, so it starts at a fixed date and
        // advances only as frames run.
        world.Time().SetWallClock(
            [this] { return Engine::DateTime(2026, 1, 1).AddSeconds(world.Time().UnscaledNow()); });
        const ContentConfiguration content;
        content.SetDefaults(configs);
        configs.SetupAuthenticationConfigs(content.ClientConfig());
        ClientData& data = ClientData::Current();
        data.playerId = player;
        // ClientData gets pointers to members of this object, so the object must stay where it is
        // and outlive their use.
        data.configs = &configs;
        data.collections = &collections;
    }
    // The id matches the default player of the constructor, which makes this entry the local
    // player.
    static protos::MatchPlayer Ann(int team = 1) {
        protos::MatchPlayer ann;
        ann.set_id("Ann");
        ann.set_name("Ann");
        ann.set_team_id(team);
        ann.set_aircraft_id("dart");
        auto& flares = *ann.add_countermeasures();
        flares.set_item_id("flare_1");
        flares.set_amount(3);
        return ann;
    }
    void Practise(const std::string& gamemode, const std::string& map = "desert") {
        ClientData::Current().matchData.matchInfo = DescribePractice(configs, gamemode, map, Ann());
        Load();
    }
    /// Loads the match that ClientData describes.
    void Load(IPlayerAccount* other = nullptr) {
        const std::string& map = ClientData::Current().matchData.matchInfo.environment_key();
        // The scene has to be complete before the match is created in it.
        Support::Await(world, world.GetScenes().Load(configs.EnvironmentData().GetSceneNameServerByKey(map)));
        KeepMap(map);
        Engine::MakeFromTemplate("match/Client");
        // Finds the controller that the template has just created.
        match = ComponentsContainer<MatchControllerClient>::First();
        // All handlers are connected before Initialize, so that events which it causes aren't
        // missed.
        subscriptions += match->OnMatchStarted.Subscribe([this](auto& mode) { events.push_back("started " + mode); });
        subscriptions += match->OnMatchStartCutsceneEnded.Subscribe([this] { events.push_back("controls"); });
        subscriptions += match->OnMatchEnded.Subscribe([this](auto&, const MatchResult& ended, int) {
            events.push_back("ended");
            result = ended;
        });
        subscriptions += match->OnMatchVictoryCutsceneEnded.Subscribe([this](auto&&...) { events.push_back("over"); });
        subscriptions += match->OnDisconnected.Subscribe([this] { events.push_back("disconnected"); });
        // An account passed in is used by reference and must outlive the match. Without one, the
        // plain account applies.
        match->Initialize({views, aircrafts, other ? *other : account, analytics});
    }
    void Step() { world.RunFrame(Tick); }
    template <class Condition>
    void RunUntil(Condition condition, float seconds = 600) {
        // Checks the condition before each step, so no frame runs if it already holds. It gives up
        // silently: a limit of 1 second means about 40 steps, after which the caller has to check
        // the condition itself.
        for (; seconds > 0 && !condition(); seconds -= float(Tick)) Step();
    }
    void Start() {
        RunUntil([this] { return match->Status() == MatchStatus::Ongoing; });
    }
    void LetBotFly() {
        // The bot gets the game mode before it is switched on.
        match->PlayerJet().Get<JetAISystem>()->gamemodeKey = match->GameModeKey();
        match->PlayerJet().Get<JetAISystem>()->SetEnabled(true);
    }
    void Destroy(int jetIndex, int killer) {
        // Enough damage to destroy a jet in one call. With killer equal to jetIndex, the jet
        // destroys itself.
        const DamageSource source{.jetIndex = killer, .damageType = DamageType::MachineGun};
        match->GetJet(jetIndex)->healthComponent->Damage(&source, 1e6f, true);
    }
};

}  // namespace Stratolance::Match
