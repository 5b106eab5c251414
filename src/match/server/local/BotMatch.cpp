/*
 * Runs a match between bots inside one process, without a metagame server. The constructor loads
 * the content, builds a room, fills the world's ServerData from DescribeMatch and loads the scenes
 * of the map and the match. Each Step then advances the world by one tick, until the match reports
 * its result to a local handler, which stores it and thereby ends Play.
 */
#include "match/server/local/BotMatch.h"

#include "data/ContentConfiguration.h"
#include "data/aircraft/AircraftData.h"
#include "data/match/EnvironmentData.h"
#include "data/match/GamemodesData.h"
#include "data/match/GamemodesUtils.h"
#include "engine/base/Uuid.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"
#include "match/net/Clock.h"
#include "match/server/cluster/QuenzaServer.h"
#include "match/server/room/MatchServer.h"
#include "protocol/account_match/end_match.pb.h"

namespace Stratolance::Match {

namespace {
// Lists the known keys in the exception, one per line, so that a mistyped name can be corrected
// from the message alone.
template <class Map>
void RequireKey(const Map& map, const std::string& key, const char* what) {
    if (map.contains(key)) return;
    std::string known;
    for (auto& [name, value] : map) known += "\n  " + name;
    throw std::invalid_argument("There is no " + std::string(what) + " \"" + key + "\". There are:" + known);
}

void LoadContent(RemoteConfigCollection& configs) {
    const ContentConfiguration content;
    content.SetDefaults(configs);
    configs.SetupAuthenticationConfigs(content.ClientConfig());
}
}  // namespace

// Accepts an empty game mode or map, because LocalMetagame chooses one later. Loads a
// configuration of its own just for the lookup.
void CheckMatch(const protos::MatchInfo& match) {
    RemoteConfigCollection configs;
    LoadContent(configs);
    const std::string &mode = match.gamemode_key(), &map = match.environment_key();
    if (!mode.empty()) RequireKey(configs.GamemodesData().RemoteConfig().modes, mode, "game mode");
    if (!map.empty()) RequireKey(configs.EnvironmentData().RemoteConfig().maps, map, "map");
}

protos::MatchInfo DescribeMatch(const RemoteConfigCollection& configs, std::string gamemodeKey,
                                std::string environmentKey, const std::vector<std::string>& playerIds) {
    protos::MatchInfo match;
    match.set_gamemode_key(std::move(gamemodeKey));
    match.set_environment_key(std::move(environmentKey));
    const auto aircrafts = configs.Aircrafts().GetAllAircrafts();
    const auto [teams, teammates] = GamemodesUtils::GetGameModeNumberOfTeamsAndTeammates(match.gamemode_key());
    for (int i = 0; i < teams * teammates; ++i) {
        protos::MatchPlayer& player = *match.add_players();
        const bool isHuman = size_t(i) < playerIds.size();
        // The nil id marks a bot: MatchServer doesn't wait for such players or let a peer join as
        // one. Surplus player ids are ignored.
        player.set_id(isHuman ? playerIds[size_t(i)] : std::string(Engine::NilUuid));
        player.set_name((isHuman ? "Player " : "Bot ") + std::to_string(i + 1));
        // Teams alternate by jet index. Six jets get the teams 1, 2, 1, 2, 1, 2, so the first two
        // players are opponents.
        player.set_team_id(i % 2 + 1);
        // The index must stay below the number of aircraft, or at() throws.
        const int choice = Engine::World::Current().Randoms().Range(0, int(aircrafts.size()));
        player.set_aircraft_id(aircrafts.at(size_t(choice))->id);
        auto& flares = *player.add_countermeasures();
        flares.set_item_id("flare_1");
        flares.set_amount(10);
    }
    return match;
}

BotMatch::BotMatch(const std::string& gamemodeKey, const std::string& environmentKey,
                   const std::function<void(protos::MatchInfo& match)>& equip)
    : world(Engine::World::Current()) {
    LoadContent(configs);
    RequireKey(configs.GamemodesData().RemoteConfig().modes, gamemodeKey, "game mode");
    RequireKey(configs.EnvironmentData().RemoteConfig().maps, environmentKey, "map");

    // Ties the wall clock to the world's own time. After 600 simulated seconds it shows 600
    // seconds past the start, however fast the frames ran. The callback uses this object, so the
    // object must outlive the use of the clock.
    world.Time().SetWallClock(
        [this, start = Engine::DateTime::SystemNow()] { return start.AddSeconds(world.Time().UnscaledNow()); });
    const Engine::Json room{{"name", "Room"},
                            {"components", {"Server", {{"type", "Router"}, {"transport", ""}}, "QuenzaServer"}}};
    Engine::Entity& entity = Engine::MakeEntity(room, world.GetScenes().Active(), nullptr, "BotMatch");
    // Takes whatever is sent as the match's result and throws if it can't be decoded. The reply is
    // complete at once and carries no rewards.
    entity.Get<QuenzaServer>()->UseLocalMetagame([this](std::string, std::string bytes) {
        result.emplace(Protocol::Decode<protos::EndMatchArgs>(bytes).value());
        Engine::TaskSource<std::string> reply;
        reply.Complete(std::string());
        return reply.GetTask();
    });

    ServerData& match = ServerData::Current();
    match.router = entity.Get<Router>();
    match.quenzaServer = entity.Get<QuenzaServer>();
    match.configs = &configs;
    match.collections = &collections;
    match.matchInfo = DescribeMatch(configs, gamemodeKey, environmentKey);
    // Runs before the peers are sized, so equip may also change the number of players.
    if (equip) equip(match.matchInfo);
    // One place per jet. All stay empty, because nobody is connected.
    match.peers.resize(size_t(match.matchInfo.players_size()));
    match.matchStartTimestamp = NetTime::UnixTime() + MatchServer::StartDelay;

    const std::string map = configs.EnvironmentData().GetSceneNameServerByKey(environmentKey);
    for (const std::string& scene : {map, std::string(MatchServer::MatchSceneName)}) {
        // Frames of zero length let the loading proceed while the world's time stands still.
        auto loading = world.GetScenes().Load(scene, Engine::LoadMode::Additive);
        while (!loading.Done()) world.RunFrame(0);
        loading.Result();
    }
}

void BotMatch::Step() {
    world.RunFrame(double(Clock::DeltaTime));
}

// Returns at once if the match is already over. The reference points into this object and is valid
// only as long as it.
const MatchResult& BotMatch::Play() {
    while (!result) Step();
    return *result;
}

}  // namespace Stratolance::Match
