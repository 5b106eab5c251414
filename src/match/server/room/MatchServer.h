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

/// A game room: plays one match after another for the players who report as ready, and notifies the room scheduler or
/// the matchmaker when it is free. Each match runs in a scene of its own, which takes its data from ServerData.
///
/// Idle → Preparing (requests the match's description from the metagame) → Ready (waits for the other players) →
/// Initializing (loads the scenes) → Running (until the last player has left) → Unloading → Idle. If the metagame has
/// no such match, the room goes from Preparing back to Idle.
class MatchServer : public Engine::Component {
public:
    enum class State { Idle, Preparing, Ready, Initializing, Running, Unloading };

    static constexpr int FrameRate = 40;
    static constexpr const char* MatchSceneName = "Scenes/Server/MatchScene";
    /// Milliseconds that the server and the games have for loading a match before it begins.
    static constexpr int StartDelay = 8000;

    /// Loads the slow parts of a map in advance, given its key, so that the room doesn't freeze while it loads the
    /// match's scene. Optional. Set it before the first frame.
    std::function<Engine::Task<>(const std::string& map)> preload;

    /// Invitations by player id. If there are any, players identify themselves with the proof in their invitation;
    /// otherwise all players of a match send the match's id. Set it before the first frame.
    std::map<std::string, std::string> invitations;

    State RoomState() const { return state; }
    /// Returns the ids of the players who have reported as ready.
    std::vector<std::string> PlayerIds() const;
    size_t PlayerCount() const { return players.size(); }
    /// Disconnects the player and never lets them in again.
    void SendAway(const std::string& playerId);
    /// The configuration of the current match.
    const RemoteConfigCollection& Configs() const { return configCollection; }
    /// Ends the current match. Players get their rewards so far and are disconnected. Returns false and does nothing if
    /// no match is running or the match is still too short to count.
    bool EndMatch();
    /// What to do with a match that has begun but is too short to count.
    enum class Unfinished {
        PlayOn,  // continue until it counts
        CallOff  // end it at once; only if players haven't paid for the match or the caller refunds them
    };
    /// Ends the current match so that the program can quit. Returns true while the room is still needed: call it every
    /// frame until it returns false.
    bool Conclude(Unfinished unfinished = Unfinished::PlayOn);
    /// Ends the program, as soon as the metagame has all results.
    void TerminateGameRoom();
    /// True if the program has ended because the room can't work. Failure returns the reason.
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
        std::string matchId;  // as sent by the player; with invitations, a secret between the player and the room
        Match::Peer peer;
    };

    Engine::Task<> Start();
    bool OpenPort();
    /// Logs the reason and ends the program.
    void Fail(const std::string& reason);

    // Status reports
    void ReportAvailability();
    Engine::Json Metadata() const;
    std::string NameOfMatch(const std::string& id) const;
    template <class... Args>
    void LogMatch(const std::string& event, const Args&... arguments) const;

    // Players
    void HandleReady(const Match::Peer& peer, const ReadyArgs& args);
    /// Returns the reason why the player can't join. Empty if they can.
    std::string ReasonToRefuse(const Match::Peer& peer, const ReadyArgs& args) const;
    bool IsExpected(const ReadyArgs& args) const;
    bool IsInvited(const ReadyArgs& args) const;
    bool IsInMatch(const std::string& playerId) const;
    void HandlePeerDisconnected(const Engine::ReliablePeerPtr& connection);

    // Preparing a match
    Engine::Task<> LoadMatchInfo();
    void TakeMatchInfo(const protos::GetMatchInfoResponse& reply);
    void GiveUpMatchInfo(bool isTheirFault = true);
    void WaitForPlayers();
    void StartMatch();
    Engine::Task<> ConsumeEnergy(protos::ConsumeEnergyArgs args);
    Engine::Task<> LoadMatchScene();

    // Ending a match
    void AbortMatch();
    /// Counts and logs the match. Does nothing if no match was running.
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
    int matchStartDelay = StartDelay;

    State state = State::Idle;
    bool open = false;
    std::string failure;
    std::map<int, Player> players;   // players who reported as ready, by peer id
    std::set<std::string> sentAway;  // ids of players
    // Addresses that requested a match without being part of it, and the world time at which their ban ends.
    std::map<std::string, double> bannedAddresses;
    std::string matchId;
    protos::MatchInfo matchInfo;
    int matchPlayersCount = 0;  // number of players, without bots
    std::string environmentScene;
    float timer = 0;  // seconds in the state Ready
    std::optional<float> matchTimeoutTimer;
    int matchCount = 0;
    std::optional<double> matchBegan;  // when the match left Ready; empty if no match is running

    std::optional<bool> reportedCanCall, reportedFree;  // the states that were reported last
    bool terminating = false, concluding = false, settled = false, leaving = false;
    float terminationTimer = 0;
    State hangingDetectionState = State::Idle;
    float hangingDetectionTimer = 0;

    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
