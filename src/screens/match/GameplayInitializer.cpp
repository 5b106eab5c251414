/*
 * Describes a match in the shared ClientData, then loads the map and match scenes that read it.
 * The setup functions for practice, local and online matches go through Begin, which clears the
 * previous match, and fill in the players, map and mode. LoadMatchScene and LoadTutorialScene
 * share LoadOnMap, which takes the map's key and the match's id from ClientData, so the data must
 * be complete before loading starts. Inject must come before the setup of a match and before
 * loading, because they use the caches and the wireframe.
 */
#include "screens/match/GameplayInitializer.h"

#include <malloc.h>

#include <algorithm>

#include "core/quality/PerformanceEvents.h"
#include "core/utilities/SceneNames.h"
#include "data/GameCollections.h"
#include "data/MissingEntry.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/items/EnhancementData.h"
#include "data/match/CountermeasureData.h"
#include "data/match/EnvironmentData.h"
#include "data/match/MissileData.h"
#include "engine/base/Uuid.h"
#include "engine/generate/Noise.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/world/World.h"
#include "libs/logging/Logger.h"
#include "match/control/client/PracticeMatch.h"
#include "match/jets/player/Cameras.h"
#include "match/net/Invitation.h"
#include "match/render/aircraft/AircraftLook.h"
#include "match/render/map/MapScenery.h"
#include "match/render/map/Scenery.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/account_match/match_found.pb.h"
#include "screens/ViewControllerFactory.h"
#include "screens/match/MatchViewController.h"
#include "screens/tutorial/TutorialViewController.h"
#include "ui/framework/SceneWireframe.h"

namespace Stratolance {

using Match::ClientData;
using Match::MatchData;
using Match::MatchType;

GameplayInitializer::GameplayInitializer(ViewControllerFactory& factory, RemoteConfigCollection& configs,
                                         const GameCollections& collections)
    : factory(factory), configs(configs), collections(collections) {}

void GameplayInitializer::Inject(SceneWireframe& newWireframe, MetagameCacheCollection& newCaches) {
    // Only pointers are kept, so both objects must live until the next call replaces them.
    wireframe = &newWireframe;
    caches = &newCaches;
}

// Setting up matches

bool GameplayInitializer::SetupForPractice(const std::string& gamemodeKey, const std::string& map, int playerTeam) {
    try {
        // This clears the previous match before it looks anything up, so the old match data is
        // gone even when the result is false.
        SetupLocalMatch(gamemodeKey, map, MatchType::Offline, playerTeam, false);
    } catch (const MissingEntry& missing) {
        Logger::LogError("The practice match can't be set up: {0}", missing.what());
        return false;
    }
    // Unlike the online setups, this checks the match after it is stored, because the description
    // is only built during the setup.
    return CanPlay(ClientData::Current().matchData.matchInfo);
}

void GameplayInitializer::SetupLocalMatch(const std::string& gamemodeKey, const std::string& map, MatchType matchType,
                                          int playerTeam, bool consumeEnergy, const std::vector<std::string>& botNames,
                                          const std::string& analyticsId) {
    // Begin returns a reference into ClientData, so the assignments below fill the shared match
    // directly.
    MatchData& match = Begin(matchType, analyticsId);
    match.matchId = Engine::NewUuid();
    // The developers' environmentKey wins over the requested map. With environmentKey "a" and map
    // "b" the match is played on "a"; with an empty environmentKey it is played on "b".
    match.matchInfo = Match::DescribePractice(configs, gamemodeKey, environmentKey.empty() ? map : environmentKey,
                                              LocalPlayer(playerTeam, consumeEnergy), botNames);
    // This covers bots and also the local player, if the account has no country code. Codes that
    // are already set stay.
    for (protos::MatchPlayer& player : *match.matchInfo.mutable_players()) {
        if (player.country_code().empty()) player.set_country_code(collections.flags.GetRandomFlag().CountryCode());
    }
}

bool GameplayInitializer::SetupForOnlineLocalMatch(const protos::MatchLocalPush& push, const std::string& analyticsId) {
    // The check comes before Begin, so a refused push leaves the earlier match data untouched. It
    // also guarantees that the player is in the list, which ReplaceUnknownAircraft relies on.
    if (!CanPlay(push.match_info())) return false;
    MatchData& match = Begin(MatchType::OnlineLocal, analyticsId);
    match.matchId = Engine::NewUuid();
    match.matchInfo = push.match_info();
    ReplaceUnknownAircraft(match.matchInfo);
    return true;
}

bool GameplayInitializer::SetupForOnlineRemoteMatch(const protos::MatchFoundPush& push,
                                                    const std::string& analyticsId) {
    if (!CanPlay(push.match_info())) return false;
    MatchData& match = Begin(MatchType::OnlineRemote, analyticsId);
    // The server's id is kept instead of a new one. LoadOnMap derives the lighting from it, so all
    // participants need the same id.
    match.matchId = push.match_id();
    match.matchInfo = push.match_info();
    ReplaceUnknownAircraft(match.matchInfo);
    match.host = push.host();
    match.port = push.port();
    return true;
}

bool GameplayInitializer::CanPlay(const protos::MatchInfo& match) const {
    // The local player is recognised by the account's id, so the caches must have been injected.
    const auto own = std::ranges::find(match.players(), caches->player->PlayerId(), &protos::MatchPlayer::id);
    if (own == match.players().end()) {
        Logger::LogError("Could not find local player");
        return false;
    }
    const std::string scene = configs.EnvironmentData().GetSceneNameByKey(match.environment_key());
    // The conditions are checked in order and stop at the first that fails. Only the player's own
    // aircraft counts here; unknown aircraft of others are replaced later.
    const bool known = configs.GamemodesData().TryGetGamemode(match.gamemode_key()) &&
                       Engine::World::Current().GetScenes().Exists(scene) &&
                       configs.Aircrafts().GetAircraftById(own->aircraft_id());
    if (!known) {
        Logger::LogError("This version of the game can't play the match: mode {0}, map {1}, aircraft {2}",
                         match.gamemode_key(), match.environment_key(), own->aircraft_id());
    }
    return known;
}

/// Other players may fly aircraft that this version of the game doesn't know. They get the model of the player's own,
/// which only changes how they look here.
void GameplayInitializer::ReplaceUnknownAircraft(protos::MatchInfo& match) const {
    // The result isn't compared with the end of the list, so call this only after CanPlay has
    // found the player.
    const auto own = std::ranges::find(match.players(), caches->player->PlayerId(), &protos::MatchPlayer::id);
    // A copy, because own points into the message that the loop changes. The player's own aircraft
    // passed CanPlay, so the loop leaves it as it is.
    const std::string known(own->aircraft_id());
    for (protos::MatchPlayer& player : *match.mutable_players()) {
        if (!configs.Aircrafts().GetAircraftById(player.aircraft_id())) player.set_aircraft_id(known);
    }
}

MatchData& GameplayInitializer::Begin(MatchType type, const std::string& analyticsId) {
    ClientData& client = ClientData::Current();
    client.playerId = caches->player->PlayerId();
    client.configs = &configs;
    client.collections = &collections;
    // Resetting everything keeps values of an earlier match, such as the host and port of a remote
    // one, from leaking into a local match.
    client.matchData = {};
    client.matchData.matchType = type;
    // The id passed in links the match to an interaction that began earlier. Without one, the
    // match gets its own.
    client.matchData.analyticsInteractionId = analyticsId.empty() ? Engine::NewUuid() : analyticsId;
    return client.matchData;
}

protos::MatchPlayer GameplayInitializer::LocalPlayer(int team, bool consumeEnergy) const {
    protos::MatchPlayer player;
    const MetagamePlayerCache& account = *caches->player;
    player.set_id(account.PlayerId());
    player.set_name(account.Name());
    player.set_country_code(account.CountryCode());
    player.set_xp(account.XP());
    player.set_has_div_aduz_pass(account.HasDivAduzPass());
    player.set_team_id(team);
    // The cache's tag has brackets, which the name plates add themselves.
    if (const std::string tag = caches->clan->Tag(); !tag.empty()) player.set_clan_tag(tag.substr(1, tag.size() - 2));
    player.set_consume_energy(consumeEnergy);
    // Calling the mutable accessor is enough to mark the field as present, with an empty message
    // in it.
    player.mutable_mmr_breakdown();

    // Without a selected aircraft, the player gets no aircraft id, upgrades, decals or paint job,
    // but the items below are still packed.
    if (const MetagameAircraft* aircraft = caches->aircrafts->SelectedAircraft()) {
        player.set_aircraft_id(aircraft->aircraftId);
        for (auto& [part, level] : aircraft->upgrades) {
            auto& upgrade = *player.add_upgrades();
            upgrade.set_key(part);
            upgrade.set_value(level);
        }
        for (auto& decal : caches->decals->GetSelectedAndActiveDecals(aircraft->aircraftId))
            player.add_decal_ids(decal);
        auto paintJob = caches->paintJobs->GetSelectedPaintJobForAircraft(aircraft->aircraftId);
        if (paintJob) player.set_paint_job_id(paintJob->id);
    }

    // The player takes no more of each item than they own, and no more than a match allows.
    const MetagameConsumablesCache& owned = *caches->consumables;
    // Adds one entry for each id. With a maximum of 3, owning 7 gives 3 and owning 2 gives 2.
    // Owning none still adds an entry, with amount 0.
    auto pack = [&owned](auto& carried, const std::string& id, int maximum) {
        auto& item = *carried.Add();
        item.set_item_id(id);
        item.set_amount(std::min(owned.GetAmount(id), maximum));
    };
    for (auto& id : owned.MissileLoadout()) {
        // The limit is shared by the missile types but applied to each separately, so two types in
        // the loadout may each reach it.
        pack(*player.mutable_missiles(), id, configs.Missile().MaxPerMatch());
    }
    for (auto& id : owned.CountermeasureLoadout()) {
        pack(*player.mutable_countermeasures(), id, configs.PlayerCountermeasure().MaxPerMatch());
    }
    for (auto& id : owned.EnhancementLoadout()) {
        // Each enhancement has its own limit in the configuration. One that the configuration no
        // longer contains has no limit to apply and is left out.
        if (auto enhancement = configs.Enhancements().Enhancements().Find(id)) {
            pack(*player.mutable_enhancements(), id, enhancement->maxPerMatch);
        }
    }
    return player;
}

// Loading scenes

static constexpr const char *TutorialMap = "archipelago", *TutorialMapScene = "environments/Archipelago";

/// Loads the map in place of the current scene and adds the match scene, whose objects need the map.
static Engine::Task<> LoadOnMap(std::string matchScene) {
    // Held in the coroutine, so the measurement spans both scene loads and not just the code
    // before the first wait.
    const auto measured = Performance::Events::PushScopedLoadState();
    Engine::Scenes& scenes = Engine::World::Current().GetScenes();
    const ClientData& client = ClientData::Current();
    const std::string& map = client.matchData.matchInfo.environment_key();
    std::string environment = client.configs->EnvironmentData().GetSceneNameByKey(map);
    // Players can't begin without the tutorial, even if the configuration no longer has its map.
    if (environment.empty() && matchScene == Scenes::TutorialScene) environment = TutorialMapScene;
    if (environment.empty()) throw std::runtime_error("the configuration has no map \"" + map + "\"");
    // The match's id decides on the lighting, so that everybody in a match sees the same sky. The tutorial has no id
    // and always uses 0, which is daylight.
    const std::string& id = client.matchData.matchId;
    *Match::MapScenery::LightingSeed = id.empty() ? 0 : Engine::HashText(Match::Invitation(id).MatchId());
    // Started before the scenes are loaded, so that the map can be generated in the meantime. It
    // is pointless when nothing is drawn.
    if (Engine::GraphicsDevice::Current().Draws()) Match::MakeMapAhead(map);
    // The first load replaces the current scene, and the second adds to it. In the opposite order,
    // loading the map would remove the match scene again.
    co_await scenes.Load(environment);
    co_await scenes.Load(matchScene, Engine::LoadMode::Additive);
}

/// Frees what the hangar has shown, and memory that was only needed for loading.
static Engine::Task<> FreeMemory() {
    // The order matters: first drop the shapes, then wait two frames until their pictures are
    // released, and only then trim the heap. Trimming earlier would miss the memory of those
    // pictures.
    Match::AircraftShape::ForgetUnused();
    // Pictures are released during the next frames.
    for (int frame = 0; frame < 2; ++frame) co_await Engine::Yield();
    ::malloc_trim(0);
}

static void SwitchMainCamera(bool on) {
    for (auto* camera : Match::ComponentsContainer<Match::MainCameraComponent>::ListIterator()) {
        camera->SetCameraEnabled(on);
    }
}

// Needs a successful setup beforehand, because the map is taken from ClientData.
Engine::Task<> GameplayInitializer::LoadMatchScene() {
    // The first frame of a map takes longest to draw. Keep the camera off until the match's screen is ready, because
    // nobody would see that frame.
    const auto untilPresented = Engine::World::Current().GetScenes().OnLoaded.Subscribe([](const Engine::Scene& scene) {
        // The map's scene is loaded first and triggers this handler too, so the name has to be
        // checked.
        if (scene.Name() == Scenes::MatchScene) SwitchMainCamera(false);
    });
    co_await LoadOnMap(Scenes::MatchScene);
    wireframe->SetActiveScene(Scenes::MatchScene);
    wireframe->DismissViews();
    wireframe->PresentViewController(factory.CreateGameplayViewController());
    SwitchMainCamera(true);
    // Not awaited, so that whoever waits for this task needn't wait for the extra frames of the
    // cleanup.
    FreeMemory();
}

void GameplayInitializer::MakeTutorialAhead() {
    // Uses the same key that LoadTutorialScene stores, so that the map made here is the one needed
    // there.
    Match::MakeMapAhead(TutorialMap);
    Match::PaintSkyAhead(Art::SkyRecipe::Preset("day"));
    for (const char* aircraft : {"dart", "wasp"}) Match::AircraftShape::PaintAhead(aircraft);
}

Engine::Task<> GameplayInitializer::LoadTutorialScene() {
    ClientData& client = ClientData::Current();
    client.configs = &configs;
    client.collections = &collections;
    // Begin isn't used, because it reads the player's id from the caches. The match id stays
    // empty, which makes LoadOnMap choose lighting 0, in line with the "day" sky painted ahead.
    client.matchData = {};
    client.matchData.matchInfo.set_environment_key(TutorialMap);
    co_await LoadOnMap(Scenes::TutorialScene);
    wireframe->SetActiveScene(Scenes::TutorialScene);
    wireframe->PresentViewController(factory.CreateTutorialViewController());
    FreeMemory();
}

}  // namespace Stratolance
