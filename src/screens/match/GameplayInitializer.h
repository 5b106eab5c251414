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

/// Turns a wish to play into a match: one of the set-ups describes it, then LoadMatchScene begins it. The application
/// has one.
class GameplayInitializer final : public Engine::Object {
public:
    GameplayInitializer(ViewControllerFactory& factory, RemoteConfigCollection& configs,
                        const GameCollections& collections);

    /// At each start of the game.
    void Inject(SceneWireframe& wireframe, MetagameCacheCollection& caches);

    /// Against five bots. No server hears of it. False, and no match, when the configuration lacks what it needs.
    bool SetupForPractice(const std::string& gamemodeKey, const std::string& environmentKey, int playerTeam);
    /// Without names the bots are numbered; without an analytics id it gets one of its own.
    void SetupLocalMatch(const std::string& gamemodeKey, const std::string& environmentKey, Match::MatchType matchType,
                         int playerTeam, bool consumeEnergy, const std::vector<std::string>& botNames = {},
                         const std::string& analyticsId = {});
    /// One that the metagame server has assigned and this machine runs. False, and no match, when the player isn't in
    /// it, or this game lacks its mode or map.
    bool SetupForOnlineLocalMatch(const protos::MatchLocalPush& push, const std::string& analyticsId = {});
    /// The same for one that a match server runs.
    bool SetupForOnlineRemoteMatch(const protos::MatchFoundPush& push, const std::string& analyticsId);

    /// Leaves the hangar for the match that was set up, and shows it.
    Engine::Task<> LoadMatchScene();
    /// For a player who learns to fly. Nothing of him is known yet.
    Engine::Task<> LoadTutorialScene();
    /// Begins on other threads with what that scene will show. Long before it, so that it needn't wait.
    static void MakeTutorialAhead();

    /// On which map practice matches take place, whatever was chosen; empty for the chosen one. For developers.
    std::string environmentKey;

private:
    protos::MatchPlayer LocalPlayer(int team, bool consumeEnergy) const;
    /// Of a newer server or with newer players.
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
