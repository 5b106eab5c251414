#pragma once

#include <string>
#include <vector>

#include "engine/world/Task.h"
#include "match/control/client/ClientData.h"

namespace protos {
class MatchFoundPush;
class MatchLocalPush;
}  // namespace protos

namespace Stratolance {

class GameCollections;
class MetagameCacheCollection;
class RemoteConfigCollection;
class SceneWireframe;
class ViewControllerFactory;

/// Prepares and loads matches. First call one of the Setup functions, which describe the match in ClientData, then
/// LoadMatchScene. The application has one instance.
class GameplayInitializer final : public Engine::Object {
public:
    GameplayInitializer(ViewControllerFactory& factory, RemoteConfigCollection& configs,
                        const GameCollections& collections);

    /// Sets the objects that are recreated each time the game starts or restarts. Call it each time.
    void Inject(SceneWireframe& wireframe, MetagameCacheCollection& caches);

    /// Sets up a practice match against bots. It runs locally, and no server knows about it. Returns false if the
    /// configuration lacks something that the match needs.
    bool SetupForPractice(const std::string& gamemodeKey, const std::string& environmentKey, int playerTeam);
    /// Sets up a match that runs locally. Bots without names are numbered. If analyticsId is empty, the match gets a
    /// new id.
    void SetupLocalMatch(const std::string& gamemodeKey, const std::string& environmentKey, Match::MatchType matchType,
                         int playerTeam, bool consumeEnergy, const std::vector<std::string>& botNames = {},
                         const std::string& analyticsId = {});
    /// Sets up a match that the metagame server has assigned but that runs locally. Returns false if the player isn't
    /// in the match, or if this version of the game lacks its mode, map or the player's aircraft.
    bool SetupForOnlineLocalMatch(const protos::MatchLocalPush& push, const std::string& analyticsId = {});
    /// Sets up a match that a match server runs. Returns false in the same cases as SetupForOnlineLocalMatch.
    bool SetupForOnlineRemoteMatch(const protos::MatchFoundPush& push, const std::string& analyticsId);

    /// Leaves the hangar, loads the match that was set up and shows its screen.
    Engine::Task<> LoadMatchScene();
    /// Loads the flying tutorial. Doesn't need any data of the player's account.
    Engine::Task<> LoadTutorialScene();
    /// Begins to generate the tutorial's map, sky and aircraft on other threads. Call it long before LoadTutorialScene,
    /// so that loading needn't wait for them.
    static void MakeTutorialAhead();

    /// For developers: key of the map to use for local matches instead of the requested one. Empty to use the requested
    /// one.
    std::string environmentKey;

private:
    protos::MatchPlayer LocalPlayer(int team, bool consumeEnergy) const;
    /// True if the player is in the match and this version of the game knows its mode, its map and the player's
    /// aircraft. The server may be newer than the game.
    bool CanPlay(const protos::MatchInfo& match) const;
    void ReplaceUnknownAircraft(protos::MatchInfo& match) const;
    Match::MatchData& Begin(Match::MatchType type, const std::string& analyticsId);

    ViewControllerFactory& factory;
    RemoteConfigCollection& configs;
    const GameCollections& collections;
    SceneWireframe* wireframe = nullptr;
    MetagameCacheCollection* caches = nullptr;
};

}  // namespace Stratolance
