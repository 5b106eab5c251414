/*
 * Runs a room that hosts one match after another. A player's "ready" call names a match; the room
 * fetches its description, waits for its players, fills the shared ServerData, loads the scenes
 * and sends the start time. Once the last player has left or the match is aborted, it unloads the
 * scenes and opens the port anew. The state leads from Idle through Preparing, Ready,
 * Initializing, Running and Unloading back to Idle. Much of the work spans several frames, so code
 * checks the state again after waiting. OnFrame drives timeouts, termination and status reports.
 */
#include "match/server/room/MatchServer.h"

#include <algorithm>

#include <malloc.h>
#include <unistd.h>

#include "data/ContentConfiguration.h"
#include "data/RemoteConfigLoader.h"
#include "data/aircraft/AircraftData.h"
#include "data/match/EnvironmentData.h"
#include "data/match/GamemodesData.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/base/Uuid.h"
#include "engine/net/DatagramKey.h"
#include "engine/world/World.h"
#include "libs/clock/GameServerTime.h"
#include "match/net/Invitation.h"
#include "match/server/control/MatchReport.h"
#include "match/server/room/GameRoomLogger.h"
#include "match/server/settings/Environment.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/consume_energy.pb.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<MatchServer> registered;

namespace {

const Engine::WorldLocal<ServerData> serverData;

/// Seconds for which an address can't request another match after it requested one that it isn't part of.
constexpr double BanTime = 5;
/// Seconds between disconnecting the players and closing the port, so that the last messages can leave.
constexpr float TimeForLastMessages = 0.5f;

bool IsHuman(const protos::MatchPlayer& player) {
    return !player.id().empty() && player.id() != Engine::NilUuid;
}

// An error of these kinds says nothing about the players, so LoadMatchInfo doesn't ban their
// addresses for it. Other errors count against them.
bool NobodyAnswered(const std::exception& error) {
    return dynamic_cast<const NQuenza::NotDelivered*>(&error) || dynamic_cast<const NQuenza::NotAnswered*>(&error);
}

/// Throws if the match needs something that doesn't exist. Players pay when a match begins, so it must not fail later.
void RequireKnownIds(const protos::MatchInfo& match, const RemoteConfigCollection& configs) {
    auto require = [](bool isKnown, const char* what, const std::string& id) {
        if (!isKnown) throw std::invalid_argument("there is no " + std::string(what) + " \"" + id + "\"");
    };
    require(configs.GamemodesData().TryGetGamemode(match.gamemode_key()), "game mode", match.gamemode_key());
    require(configs.EnvironmentData().RemoteConfig().maps.contains(match.environment_key()), "map",
            match.environment_key());
    // Comes after the check of the map's key, because the scene's name is looked up by that key.
    require(Engine::World::Current().GetScenes().Exists(
                configs.EnvironmentData().GetSceneNameServerByKey(match.environment_key())),
            "scene of the map", match.environment_key());
    for (auto& player : match.players()) {
        require(configs.Aircrafts().GetAircraftById(player.aircraft_id()), "aircraft", player.aircraft_id());
    }
}

}  // namespace

ServerData& ServerData::Current() {
    return *serverData;
}

// A peer's place in the list is its jet index. Empty places, such as those of bots, never equal a
// peer.
std::optional<int> ServerData::GetJetIndex(const Match::Peer& peer) const {
    auto place = std::find(peers.begin(), peers.end(), peer);
    return place == peers.end() ? std::nullopt : std::optional(int(place - peers.begin()));
}

void MatchServer::Describe(Engine::Fields& fields) {
    fields("server", server)("router", router)("statusForwarder", statusForwarder)("quenzaServer", quenzaServer);
    fields("matchStartDelay", matchStartDelay);
}

// Quits only when no report is under way. Otherwise it just notes the wish, and OnFrame calls it
// again in each frame until the reports are done.
void MatchServer::TerminateGameRoom() {
    leaving = true;
    if (MatchReports::Current().underWay == 0) GetWorld().Quit();
}

// Goes through TerminateGameRoom, so even after a failure the reports under way can finish.
void MatchServer::Fail(const std::string& reason) {
    Logger::LogError("<MatchServer> {reason}", reason);
    failure = reason;
    TerminateGameRoom();
}

// Status reports

/// Reports whether the room is free. It takes no matches while no metagame server could describe them.
void MatchServer::ReportAvailability() {
    if (!open) return;
    const bool can = quenzaServer->CanCall();
    // Runs in each frame, so it logs only when the connection's state differs from the one logged
    // last.
    if (reportedCanCall != can) {
        reportedCanCall = can;
        if (can && state != State::Idle) {
            Logger::GetLogger()->LogInfo("<MatchServer> Connected to a metagame server again");
        } else if (can) {
            Logger::GetLogger()->LogInfo("<MatchServer> Ready for players on UDP port {port}", server->Port());
        } else {
            Logger::GetLogger()->LogWarning(
                "<MatchServer> Takes no matches until a metagame server is available in the stack \"{stack}\"",
                Environment::Current().stack);
        }
    }
    if (terminating) return;
    const bool free = can && state == State::Idle && !concluding && !leaving;
    // A status that was never reported counts as occupied, so the first report is sent when the
    // room becomes free.
    if (reportedFree.value_or(false) == free) return;
    reportedFree = free;
    if (free) {
        statusForwarder->SetReady();
    } else {
        statusForwarder->SetOccupied();
    }
}

Engine::Json MatchServer::Metadata() const {
    // Filled with zeros and passed with one byte less than its size, so the text ends with a zero
    // even if the name is cut off.
    char host[256] = {};
    ::gethostname(host, sizeof host - 1);
    return {{"serverId", Environment::Current().serverId}, {"host", host}, {"port", server->Port()}};
}

/// Returns the match's name for the log. Invitations are secret and must not be logged.
std::string MatchServer::NameOfMatch(const std::string& id) const {
    // With invitations, the id that players send is their proof, hence the fixed text. Without
    // them it comes from a peer and may have any length, so the log gets 100 characters at most.
    constexpr size_t Longest = 100;
    return invitations.empty() ? id.substr(0, Longest) : "by invitation";
}

// The event becomes part of the format string, and braces in it are placeholders. Text from
// players must therefore be passed as an argument.
template <class... Args>
void MatchServer::LogMatch(const std::string& event, const Args&... arguments) const {
    Logger::GetLogger()->LogInfo("<MatchServer> Match {id}: " + event, NameOfMatch(matchId), arguments...);
}

// The beginning

void MatchServer::OnCreate() {
    Dravo::GameServerTime::UseDeviceClock();
    GetWorld().Time().SetTargetFrameRate(FrameRate);
    // Installed before anything below can warn or fail, so that those messages reach the server's
    // output.
    auto logger = std::make_shared<GameRoomLogger>();
    logger->SetLogLevel(Environment::Current().logLevel);
    Logger::SetLogger(logger);
    for (auto& variable : Environment::Current().ignored) {
        logger->LogWarning("<MatchServer> {variable} is ignored: \"{value}\" is not a valid value", variable,
                           Environment::GetString(variable.c_str()).value_or(""));
    }
    try {
        ContentConfiguration().SetDefaults(configCollection);
    } catch (const std::exception& error) {
        Fail(error.what());
    }
}

void MatchServer::OnEnable() {
    subscriptions += router->RegisterRoute<ReadyArgs>(
        "ready", [this](const Match::Peer& peer, int, const ReadyArgs& args) { HandleReady(peer, args); });
    // Each connection begins as a guest. HandleReady turns it into a player once it has passed the
    // checks.
    subscriptions += server->OnPeerConnected.Subscribe([this](auto& connection) { server->MakeGuest(connection); });
    subscriptions +=
        server->OnPeerDisconnected.Subscribe([this](auto& connection, auto&) { HandlePeerDisconnected(connection); });
    subscriptions += statusForwarder->OnTerminate.Subscribe([this] { HandleTerminate(); });
    statusForwarder->metadata = [this] { return Metadata(); };
}

void MatchServer::OnDisable() {
    RecordEndOfMatch();  // if the program ends during a match, UnloadMatchScene isn't called
    subscriptions.Clear();
    // The previous callback uses this object, which may be gone when the forwarder asks next. The
    // new one holds a copy of the last values instead.
    if (statusForwarder) statusForwarder->metadata = [last = Metadata()] { return last; };
}

void MatchServer::OnStart() {
    // After a failure in OnCreate the port stays closed.
    if (HasFailed()) return;
    if (!GetWorld().GetScenes().Exists(MatchSceneName)) {
        return Fail("There is no scene " + std::string(MatchSceneName) + " in " +
                    GetWorld().Options().content.string());
    }
    if (OpenPort()) Start();
}

// Until open is set, players are refused and no status is reported. The room opens even if joining
// fails; ReportAvailability then keeps it from being reported as free until calls are possible.
Engine::Task<> MatchServer::Start() {
    // Matches can't be fetched before that.
    try {
        co_await quenzaServer->Joining();
    } catch (const std::exception&) {
    }
    ::malloc_trim(0);
    open = true;
}

// Called at the start and again by Reset after a match. There is one datagram key for the port,
// taken from the first invitation, so the others must carry the same one. On failure the room is
// already terminating when this returns false.
bool MatchServer::OpenPort() {
    const Environment& settings = Environment::Current();
    if (!invitations.empty()) Engine::DatagramKey() = Invitation(invitations.begin()->second).key;
    try {
        server->Initialize(settings.netManagerThreadPriority, settings.netManagerMaxConnectedPeers);
        return true;
    } catch (const std::exception& error) {
        Fail("Can't open UDP port " + std::to_string(server->Port()) + ": " + error.what());
        return false;
    }
}

// Players

void MatchServer::HandleReady(const Match::Peer& peer, const ReadyArgs& args) {
    if (players.contains(peer.Id())) return;
    // The peer may have been refused a moment ago: one datagram can contain thousands of "ready" calls.
    if (!peer.Connection()->Connected()) return;
    std::string reason = ReasonToRefuse(peer, args);
    // MakePlayer changes the connection, so it is tried only when there is no other reason to
    // refuse.
    if (reason.empty() && !server->MakePlayer(peer.Connection())) reason = "there are too many players";
    if (!reason.empty()) {
        Logger::GetLogger()->LogInfo("<MatchServer> Match {id}: refuses {player}, because {reason}",
                                     NameOfMatch(args.matchId), args.playerId.substr(0, 100), reason);
        return peer.Disconnect();
    }
    players[peer.Id()] = {args.playerId, args.matchId, peer};
    // Only the first player of an idle room sets off a match. Those who come later just join the
    // list.
    if (state != State::Idle) return;
    matchId = args.matchId;
    state = State::Preparing;
    LogMatch("{player} asks for it", args.playerId.substr(0, 100));
    // Reports the room as occupied right away instead of at the end of the next frame.
    ReportAvailability();
    LoadMatchInfo();
}

// Returns an empty string if the player is welcome. A banned address matters only in an idle room,
// because only there would the call request a new match.
std::string MatchServer::ReasonToRefuse(const Match::Peer& peer, const ReadyArgs& args) const {
    if (!open || concluding || leaving) return "the room is closed";
    if (!IsExpected(args)) return "the room doesn't expect this player now";
    const bool isDistrusted = state == State::Idle && bannedAddresses.contains(peer.Connection()->Address());
    return isDistrusted ? "this address has just asked for a match that it has no part in" : "";
}

/// True if this player may join now. The first peer that names a player is accepted as that player, because only the
/// players of a match know the ids.
bool MatchServer::IsExpected(const ReadyArgs& args) const {
    if (!IsInvited(args)) return false;
    if (state == State::Idle) return true;
    // Relies on the order of the states: from Initializing on, nobody can join any more.
    if (state > State::Ready) return false;
    for (auto& [id, player] : players) {
        if (player.id == args.playerId) return false;
    }
    // While the description is being fetched, nobody knows who belongs to the match. TakeMatchInfo
    // sorts out the strangers afterwards.
    return state == State::Preparing || IsInMatch(args.playerId);
}

// The id is remembered, so IsInvited also refuses the player's later attempts to return.
void MatchServer::SendAway(const std::string& playerId) {
    sentAway.insert(playerId);
    for (auto& [id, player] : players) {
        if (player.id == playerId) player.peer.Disconnect();
    }
}

// Without invitations, an idle room takes any match id and a busy one only its own. With them, the
// call's matchId field must hold the proof from that player's invitation.
bool MatchServer::IsInvited(const ReadyArgs& args) const {
    if (sentAway.contains(args.playerId)) return false;
    if (invitations.empty()) return state == State::Idle || args.matchId == matchId;
    const auto invitation = invitations.find(args.playerId);
    return invitation != invitations.end() && Invitation(invitation->second).proof == args.matchId;
}

// Skips bots, so a peer that names an empty or nil id isn't taken for a player of the match.
bool MatchServer::IsInMatch(const std::string& playerId) const {
    return std::any_of(matchInfo.players().begin(), matchInfo.players().end(),
                       [&](auto& player) { return IsHuman(player) && player.id() == playerId; });
}

void MatchServer::HandlePeerDisconnected(const Engine::ReliablePeerPtr& connection) {
    // Guests and refused peers aren't in the list, so their leaving changes nothing. The rest is
    // only for the moment when the last player has gone.
    if (players.erase(connection->Id()) == 0 || !players.empty()) return;
    if (terminating) {
        EndMatch();  // their rewards still have to reach the metagame
        return TerminateGameRoom();
    }
    // Other states deal with an empty room themselves: TakeMatchInfo gives up the match, and
    // LoadMatchScene unloads it after loading.
    if (state != State::Running) return;
    UnloadMatchScene();
}

std::vector<std::string> MatchServer::PlayerIds() const {
    std::vector<std::string> ids;
    for (auto& [id, player] : players) ids.push_back(player.id);
    return ids;
}

// Preparing a match

Engine::Task<> MatchServer::LoadMatchInfo() {
    protos::GetMatchInfoArgs args;
    args.set_match_id(matchId);
    try {
        const protos::GetMatchInfoResponse& reply =
            co_await quenzaServer->Rpc<protos::GetMatchInfoResponse>("matchRemote", "getMatchInfo", args);
        // The match may have been given up during the wait, in which case the reply is dropped.
        if (state == State::Preparing) TakeMatchInfo(reply);
    } catch (const std::exception& error) {
        Logger::LogError(error, "<MatchServer> Could not load match info (match {id})", NameOfMatch(matchId));
        LogMatch("is cancelled");
        // Exceptions from TakeMatchInfo, such as one about an unknown aircraft, arrive here too
        // and lead to a ban.
        if (state == State::Preparing) GiveUpMatchInfo(!NobodyAnswered(error));
    }
}

void MatchServer::TakeMatchInfo(const protos::GetMatchInfoResponse& reply) {
    matchInfo = reply.match_info();
    // Counts people only. With six jets, four of them flown by bots, WaitForPlayers waits for two
    // players.
    matchPlayersCount = int(std::count_if(matchInfo.players().begin(), matchInfo.players().end(), IsHuman));
    const bool anyoneIsInIt =
        std::any_of(players.begin(), players.end(), [this](auto& player) { return IsInMatch(player.second.id); });
    if (!anyoneIsInIt) {
        LogMatch("is cancelled: none of the players who asked for it is part of it");
        return GiveUpMatchInfo();
    }
    for (auto player = players.begin(); player != players.end();) {
        if (IsInMatch(player->second.id)) {
            ++player;
        } else {
            LogMatch("sends {player} away, who isn't part of it", player->second.id.substr(0, 100));
            player->second.peer.Disconnect();
            player = players.erase(player);
        }
    }
    // The reply may bring its own configuration, so it has to be applied before the ids are
    // checked against it.
    RemoteConfigLoader(configCollection).OverrideConfigs(reply.config(), reply.client_config());
    RequireKnownIds(matchInfo, configCollection);
    LogMatch("is {mode} on {map} for {players} players", matchInfo.gamemode_key(), matchInfo.environment_key(),
             matchPlayersCount);
    // Set only after everything that can throw. Until then the state is Preparing, which is what
    // LoadMatchInfo needs to give the match up.
    state = State::Ready;
    timer = 0;
}

/// Disconnects the players who asked for the match. If that was their fault, their addresses can't request matches for
/// a moment.
void MatchServer::GiveUpMatchInfo(bool isTheirFault) {
    // A ban given at 100 s ends at 105 s, when OnFrame removes it.
    const double until = GetWorld().Time().UnscaledNow() + BanTime;
    for (auto& [id, player] : players) {
        if (isTheirFault) bannedAddresses[player.peer.Connection()->Address()] = until;
        player.peer.Disconnect();
    }
    players.clear();
    if (terminating) return TerminateGameRoom();
    state = State::Idle;
}

void MatchServer::OnFrame() {
    // Tries again to quit, in case a report was still under way the last time.
    if (leaving) TerminateGameRoom();
    DetectHanging();
    std::erase_if(bannedAddresses, [now = GetWorld().Time().UnscaledNow()](auto& one) { return one.second <= now; });
    if (state == State::Ready) WaitForPlayers();
    if (state == State::Idle) ProcessTermination();
    // The timer exists only while a match with a time limit is loading or running. It counts the
    // world's scaled time, unlike the wait for players.
    if (matchTimeoutTimer && (*matchTimeoutTimer -= GetWorld().Time().Delta()) <= 0) {
        LogMatch("has taken too long and is ended");
        AbortMatch();
    }
    // Comes last, so that the report reflects the changes made in this frame.
    ReportAvailability();
}

// Begins as soon as all people are there, or without the missing ones when the tolerance is used
// up. With three of four present, it waits for the full tolerance; the fourth is refused after
// that.
void MatchServer::WaitForPlayers() {
    timer += GetWorld().Time().UnscaledDelta();
    if (timer >= Environment::Current().readyTolerance || int(players.size()) >= matchPlayersCount) StartMatch();
}

void MatchServer::StartMatch() {
    // One place per jet, in the order of the description. Places of bots and of absent players
    // stay empty.
    std::vector<std::optional<Match::Peer>> peers(size_t(matchInfo.players_size()));
    protos::ConsumeEnergyArgs energy;
    for (auto& [id, player] : players) {
        auto& descriptions = matchInfo.players();
        // Finds an entry for each player, because TakeMatchInfo and IsExpected admit only those
        // who are part of the match.
        auto description = std::find_if(descriptions.begin(), descriptions.end(),
                                        [&, &player = player](auto& one) { return one.id() == player.id; });
        peers[size_t(description - descriptions.begin())] = player.peer;
        // Only players who are present can be charged, and only if the description says so.
        if (description->consume_energy()) energy.add_player_ids(player.id);
    }
    LogMatch("begins with {players}", Engine::Join(PlayerIds(), ", "));
    matchBegan = GetWorld().Time().UnscaledNow();
    ConsumeEnergy(std::move(energy));
    // Must be complete before the scenes load, because the match reads it from there. Replacing
    // the whole struct also drops what the previous match left in it. With invitations the id
    // would be a player's proof, so it isn't passed on. The start time is fixed here, so loading
    // uses up part of the delay.
    ServerData::Current() = {.router = router,
                             .quenzaServer = quenzaServer,
                             .configs = &configCollection,
                             .collections = &collections,
                             .matchId = invitations.empty() ? matchId : "",
                             .name = NameOfMatch(matchId),
                             .matchInfo = matchInfo,
                             .peers = std::move(peers),
                             .matchStartTimestamp = NetTime::UnixTime() + matchStartDelay,
                             .abort = [this] { AbortMatch(); }};
    state = State::Initializing;
    const float timeout = Environment::Current().matchTimeout;
    if (timeout > 0) matchTimeoutTimer = timeout;
    LoadMatchScene();
}

Engine::Task<> MatchServer::ConsumeEnergy(protos::ConsumeEnergyArgs args) {
    // Copied before the wait, because the room may already host another match when the call fails.
    const std::string match = NameOfMatch(matchId), players = Engine::Join(args.player_ids(), ", ");
    auto call =
        quenzaServer->Rpc<protos::Response>("matchRemote", "consumeEnergy", args, invitations.empty() ? matchId : "");
    try {
        // The match doesn't wait for this call, and a failure is only logged.
        co_await call;
    } catch (const std::exception& error) {
        Logger::LogError(error, "<MatchServer> Match {id}: Could not consume the energy of {players}", match, players);
    }
}

Engine::Task<> MatchServer::LoadMatchScene() {
    Engine::Scenes& scenes = GetWorld().GetScenes();
    try {
        if (preload) co_await preload(matchInfo.environment_key());
        // Kept in a member, because UnloadMatchScene needs the name again.
        environmentScene = configCollection.EnvironmentData().GetSceneNameServerByKey(matchInfo.environment_key());
        co_await scenes.Load(environmentScene, Engine::LoadMode::Additive);
        co_await scenes.Load(MatchSceneName, Engine::LoadMode::Additive);
        scenes.SetActive(*scenes.Find(MatchSceneName));
    } catch (const std::exception& error) {
        Logger::LogError(error, "<MatchServer> Match {id}: Could not load the match's scenes", NameOfMatch(matchId));
        AbortMatch();
    }
    // Also reached after a failure. Unless the room is terminating, AbortMatch has emptied the
    // player list by then, so the branch below unloads whatever was loaded. The same happens if
    // the match was aborted during loading.
    state = State::Running;
    if (players.empty()) {  // all of them left during loading
        UnloadMatchScene();
    } else {
        router->SendEvent("start", Long(ServerData::Current().matchStartTimestamp));
    }
}

// The end

bool MatchServer::EndMatch() {
    // In other states settle must not be called, because StartMatch leaves it unset in the new
    // ServerData.
    return state == State::Running && ServerData::Current().settle();
}

bool MatchServer::Conclude(Unfinished unfinished) {
    // True only for the first call. Setting the flag also closes the room to new players and has
    // it reported as occupied.
    const bool isFirst = !std::exchange(concluding, true);
    // Later calls try again until the match could be settled.
    if (!settled) settled = EndMatch();
    const bool hasBegun = state == State::Initializing || state == State::Running;
    // Tells the caller whether the room still has to live. A match that is just loading keeps it
    // alive with PlayOn; otherwise it takes a settled match or a report under way.
    const bool isNeeded =
        MatchReports::Current().underWay > 0 || (hasBegun && (settled || unfinished == Unfinished::PlayOn));
    if (isFirst && isNeeded) {
        Logger::GetLogger()->LogInfo(
            "<MatchServer> Shutting down as soon as the result of the current match is reported");
    }
    return isNeeded;
}

// Settles a running match before its scenes are unloaded, so that it can still have a result. A
// match in the Ready state has no scenes yet and needs only a reset.
void MatchServer::AbortMatch() {
    for (auto& [id, player] : players) player.peer.Disconnect();
    EndMatch();
    if (terminating) return TerminateGameRoom();
    matchTimeoutTimer.reset();
    if (state == State::Initializing) players.clear();  // LoadMatchScene unloads the scenes once they are loaded
    if (state == State::Running) UnloadMatchScene();
    if (state == State::Ready) Reset(TimeForLastMessages);
}

void MatchServer::RecordEndOfMatch() {
    // Taking the value out makes sure that each match is counted and logged once, although both
    // UnloadMatchScene and OnDisable call this.
    const auto began = std::exchange(matchBegan, std::nullopt);
    if (!began) return;
    ++matchCount;
    const int seconds = int(GetWorld().Time().UnscaledNow() - *began);
    if (ServerData::Current().hasResult) {
        LogMatch("is over after {seconds} s", seconds);
    } else {
        LogMatch("is over after {seconds} s: it has no result", seconds);
    }
}

Engine::Task<> MatchServer::UnloadMatchScene() {
    RecordEndOfMatch();
    // Set before the first wait, so that a player who leaves meanwhile doesn't set off a second
    // unloading.
    state = State::Unloading;
    matchTimeoutTimer.reset();
    Engine::Scenes& scenes = GetWorld().GetScenes();
    co_await scenes.Unload(MatchSceneName);
    co_await scenes.Unload(environmentScene);
    // Cleared only after the scenes are gone, because the match holds a pointer to it. Reports
    // under way have their own copy.
    ServerData::Current() = {};
    ::malloc_trim(0);
    Reset(Environment::Current().delayToSetReady);
}

/// Makes the room available again after a delay. Opens the port anew to get rid of old connections.
Engine::Task<> MatchServer::Reset(float delay) {
    // Needed when AbortMatch calls this in the Ready state: otherwise OnFrame could start the
    // match during the delay.
    state = State::Unloading;
    co_await Engine::Delay(Engine::TimeSpan::FromSeconds(double(delay)));
    players.clear();
    const Environment& settings = Environment::Current();
    // With a limit of three matches, the room ends after the third. Matches that never began
    // aren't counted.
    bool enough = settings.matchesLimitEnabled && matchCount >= settings.maxAmountOfMatches;
    if (terminating || enough) {
        TerminateGameRoom();
    } else if (OpenPort()) {
        state = State::Idle;
    }
}

// Only takes note of the request and tells the players. The room ends when it has been idle for
// the delay, when the last player leaves, or when Reset or AbortMatch sees the flag.
void MatchServer::HandleTerminate() {
    Logger::GetLogger()->LogInfo("<MatchServer> Asked to shut down; will do so after the current match");
    if (state == State::Preparing || state == State::Initializing || state == State::Running) {
        for (auto& [id, player] : players) player.peer.SendEvent("forceDisconnect", String(player.matchId));
    }
    terminating = true;
    terminationTimer = Environment::Current().delayToTerminate;
}

// Called only in the Idle state, so the delay doesn't run down during a match. Until it is over,
// the room still accepts players.
void MatchServer::ProcessTermination() {
    if (terminating && (terminationTimer -= GetWorld().Time().Delta()) <= 0) TerminateGameRoom();
}

void MatchServer::DetectHanging() {
    const Environment& settings = Environment::Current();
    if (!settings.hangingDetectionEnabled) return;
    // Each change of state restarts the timer, so it measures the time spent in a single state.
    // The limit must therefore exceed the longest match.
    if (std::exchange(hangingDetectionState, state) != state) hangingDetectionTimer = 0;
    // An idle room may wait for players as long as it likes.
    if (state == State::Idle) return;
    hangingDetectionTimer += GetWorld().Time().UnscaledDelta();
    if (hangingDetectionTimer > settings.hangingDetectionTime && settings.hangingTerminationEnabled && !leaving) {
        Fail(Engine::Format("Shutting down, because the room has been {0} for more than {1} s", Engine::EnumName(state),
                            settings.hangingDetectionTime));
    }
}

}  // namespace Stratolance::Match
