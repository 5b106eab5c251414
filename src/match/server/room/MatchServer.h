#pragma once

#include <map>
#include <set>

#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "match/net/MatchClient.h"
#include "match/net/Server.h"
#include "match/server/cluster/QuenzaServer.h"
#include "match/server/room/ServerData.h"
#include "match/server/scheduler/StatusForwarder.h"

namespace protos {
class ConsumeEnergyArgs;
}

namespace Stratolance::Match {

/// A game room: plays one match after the other for the players who say "ready", and tells whoever assigns matches when
/// it is free. The match itself runs in a scene of its own, which finds what it needs in ServerData.
///
/// Idle → Preparing (asks the metagame for the match) → Ready (waits for the other players) → Initializing (loads the
/// scenes) → Running (until the last player has left) → Unloading → Idle. A match that can't begin goes from Preparing
/// or Ready to Unloading at once.
class MatchServer : public Engine::Component {
public:
    enum class State { Idle, Preparing, Ready, Initializing, Running, Unloading };

    static constexpr int FrameRate = 40;
    static constexpr const char* MatchSceneName = "Scenes/Server/MatchScene";

    /// Makes what takes long of a map, by its key, so that the room doesn't stand still when the match's scene needs
    /// it. May be empty. Set it before the first frame.
    std::function<Engine::Task<>(const std::string& map)> preload;

    /// What each player must tell in place of the match's id, so that nobody comes in another one's name; empty: all
    /// tell the same one. Set it before the first frame.
    std::map<std::string, std::string> invitations;

    State RoomState() const { return state; }
    /// Who said "ready".
    std::vector<std::string> PlayerIds() const;
    size_t PlayerCount() const { return players.size(); }
    /// For good.
    void SendAway(const std::string& playerId);
    /// The configuration of the current match.
    const RemoteConfigCollection& Configs() const { return configCollection; }
    /// Players get what they have earned so far, and go home. False without a match that counts.
    bool EndMatch();
    /// What becomes of a match that has begun, but is too short to count.
    enum class Unfinished {
        PlayOn,  // until it counts
        CallOff  // nobody has paid, or whoever asks gives it back
    };
    /// The program has to end, and so has the match, as it stands. False once nobody needs the room any more and the
    /// metagame has all results; until then call it in every frame.
    bool Conclude(Unfinished unfinished = Unfinished::PlayOn);
    /// Ends the program, as soon as the metagame has all results.
    void TerminateGameRoom();
    /// True if it has ended because it can't work. Failure says why.
    bool HasFailed() const { return !failure.empty(); }
    const std::string& Failure() const { return failure; }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    struct Player {
        std::string id;
        std::string matchId;  // as he told it: with invitations a secret between him and the room
        Match::Peer peer;
    };

    Engine::Task<> Start();
    bool OpenPort();
    /// Ends the program with this reason.
    void Fail(const std::string& reason);

    // What others know of the room
    void TellWhetherItIsFree();
    Engine::Json Metadata() const;
    std::string NameOfMatch(const std::string& id) const;
    template <class... Args>
    void LogMatch(const std::string& event, const Args&... arguments) const;

    // Players
    void HandleReady(const Match::Peer& peer, const ReadyArgs& args);
    /// Why this player can't come in; empty when he can.
    std::string ReasonToRefuse(const Match::Peer& peer, const ReadyArgs& args) const;
    bool IsExpected(const ReadyArgs& args) const;
    bool IsInvited(const ReadyArgs& args) const;
    bool IsInMatch(const std::string& playerId) const;
    void HandlePeerDisconnected(const Engine::ReliablePeerPtr& connection);

    // From the first player to the match's scene
    Engine::Task<protos::GetMatchInfoResponse> FetchMatchInfo();
    Engine::Task<> LoadMatchInfo();
    void TakeMatchInfo(const protos::GetMatchInfoResponse& reply);
    void GiveUpMatchInfo(bool isTheirFault = true);
    void WaitForPlayers();
    void TellWhoIsMissing();
    void StartMatch();
    Engine::Task<> ConsumeEnergy(protos::ConsumeEnergyArgs args);
    Engine::Task<> LoadMatchScene();

    // The end
    void AbortMatch();
    /// Counts and logs the match, if there was one.
    void RecordEndOfMatch();
    Engine::Task<> UnloadMatchScene();
    Engine::Task<> Reset(float delay);
    void HandleTerminate();
    void ProcessTermination();
    void DetectHanging();

    RemoteConfigCollection configCollection;
    GameCollections collections{configCollection};
    Engine::Ref<Match::Server> server;
    Engine::Ref<Match::Router> router;
    Engine::Ref<Match::StatusForwarder> statusForwarder;
    Engine::Ref<Match::QuenzaServer> quenzaServer;
    int matchStartDelay = 8000;  // milliseconds in which both sides make the match

    State state = State::Idle;
    bool open = false;
    std::string failure;
    std::map<int, Player> players;             // who said "ready", by peer id
    std::set<std::string> sentAway;            // by player id
    std::map<std::string, double> distrusted;  // addresses that asked for a match without them, and until when
    std::string matchId;
    protos::MatchInfo matchInfo;
    int matchPlayersCount = 0;  // without bots
    size_t toldPlayers = 0;     // who were there when the others last heard who is missing
    std::string environmentScene;
    float timer = 0;  // seconds in Ready
    std::optional<float> matchTimeoutTimer;
    int matchCount = 0;
    int lateFrames = 0;
    std::optional<double> matchBegan;  // when it left Ready; none while no match runs

    std::optional<bool> canCall, toldFree;  // as last told
    bool terminating = false, concluding = false, settled = false, leaving = false;
    float terminationTimer = 0;
    State hangingDetectionState = State::Idle;
    float hangingDetectionTimer = 0;

    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
