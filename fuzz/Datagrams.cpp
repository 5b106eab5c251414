// Fuzzes the datagrams that a player's game sends to the match server. The input is a series of calls, each with the
// number of the call, the length of its payload and the payload. For unknown numbers the payload is sent as a whole
// datagram.
#include <chrono>
#include <optional>
#include <thread>

#include "data/ContentConfiguration.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/ProgramFolders.h"
#include "engine/world/World.h"
#include "fuzz/Stranger.h"
#include "match/jets/input/InputSystems.h"
#include "match/net/Clock.h"
#include "match/net/MatchClient.h"
#include "match/server/local/BotMatch.h"
#include "match/server/room/MatchServer.h"
#include "match/server/settings/Environment.h"
#include "protocol/Message.h"

using namespace Stratolance;
using namespace Stratolance::Match;

namespace {

/// A match of one player and five bots.
class Flight {
public:
    // Starts the server, lets one client join through a real connection and returns once the match
    // is running. The order matters: the settings are changed before the room's entity is made,
    // and the client can connect only when the port is known.
    Flight() {
        Environment& settings = Environment::Current();
        settings.varnelEnabled = false;
        settings.matchmakerUrl.clear();
        settings.logLevel = Harrowen::Logging::LogLevel::Fatal;
        settings.matchTimeout = 1e9f;
        Engine::Json description = Engine::ContentJson("scenes/Scenes/Server/StartScene")["entities"][0];
        // This relies on the last component in the scene's description being the one that takes
        // the delay.
        description["components"].back()["matchStartDelay"] = 0;
        Engine::Entity& entity = Engine::MakeEntity(description, world.GetScenes().Active(), nullptr, "Room");
        room = entity.Get<MatchServer>();
        server = entity.Get<Server>();
        // With port 0 the system picks a free one. The wait below ends when Port() reports it, and
        // Join then connects to it.
        server->SetPort(0);
        entity.Get<QuenzaServer>()->UseLocalMetagame(
            [this](std::string route, std::string) { return Answer(route.ends_with(".getMatchInfo")); });
        Run([this] { return server->Port() != 0; });
        Join();
        Run([this] { return room->RoomState() == MatchServer::State::Running; });
        // Hear passes this connection to the server with each datagram, so the fuzzed calls count
        // as coming from the player who joined.
        ann = ServerData::Current().peers[0]->Connection();
    }
    // Turns false when the match ends or the player's connection is closed. Read then replaces the
    // whole flight before it handles the next input.
    bool GoesOn() const { return room->RoomState() == MatchServer::State::Running && ann->Connected(); }
    void Hear(size_t route, std::string payload) {
        // The list has ten routes, so the numbers 0 to 9 select a call and 10 to 255 send the
        // payload without an envelope.
        if (route >= routes.size()) return server->OnReceived(ann, payload);
        Rpc call;
        // The call carries the current tick, as the input supplies only the route and the payload.
        call.tick = NetTime::Now().tick;
        call.payload = std::move(payload);
        server->OnReceived(ann, Datagram::Of(routes[route], {&call, 1}));
    }
    void Pass() { world.RunFrame(double(Clock::DeltaTime)); }

private:
    // Stands in for the metagame. Only the request for the match's description gets a filled
    // reply; other routes get an empty one. The task is already complete when it is returned.
    Engine::Task<std::string> Answer(bool describesMatch) {
        protos::GetMatchInfoResponse reply;
        if (describesMatch) {
            const ContentConfiguration content;
            reply.set_config(Engine::JsonText(content.Metagame()));
            *reply.mutable_client_config() = content.ClientConfig();
            for (auto& mode : *reply.mutable_client_config()->mutable_gamemodes()->mutable_modes()) {
                // The long duration keeps the match from running out of time, so that one flight
                // can serve many inputs.
                mode.mutable_value()->set_match_duration(1'000'000);
            }
            *reply.mutable_match_info() = DescribeMatch(room->Configs(), "deathmatch", "desert", {"Ann"});
        }
        Engine::TaskSource<std::string> answer;
        answer.Complete(Protocol::Encode(reply));
        return answer.GetTask();
    }
    void Join() {
        const Engine::Json description{{"name", "Ann's game"},
                                       {"components",
                                        {{{"type", "Client"}},
                                         {{"type", "Router"}, {"transport", ""}},
                                         {{"type", "MatchClient"}, {"client", ""}, {"router", ""}}}}};
        auto game = Engine::MakeEntity(description, world.GetScenes().Active(), nullptr, "Game").Get<MatchClient>();
        game->Initialize(0, Engine::ThreadPriority::Normal);
        const auto connecting = game->Connect("127.0.0.1", server->Port());
        // Ready is sent only after the attempt to connect is done. Frames must go on meanwhile,
        // because the client and the server share this world.
        Run([&] { return connecting.Done(); });
        game->Ready("Ann", "m1");
    }
    template <class Condition>
    void Run(Condition condition) {
        // Returns only when the condition holds. The short sleep between frames leaves time to
        // other threads and to the network.
        while (!condition()) {
            Pass();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    // Declared before the pointers and the connection, so it exists when the constructor's body
    // fills them and is destroyed after them.
    Engine::World world{{.content = "content", .data = Engine::NoFolder}};
    MatchServer* room = nullptr;
    Server* server = nullptr;
    Engine::ReliablePeerPtr ann;
    const InputRoutes own{0}, others{1};
    // The position in this list is the route number in the input: 0 is own.sync, 6 is others.sync
    // and 7 is "ping". Reordering it changes the meaning of saved inputs.
    const std::vector<std::string> routes{
        own.sync,          own.autoDestruct, own.shootMissile, own.useFlare, own.activateEnhancement,
        own.changeMissile, others.sync,      "ping",           "ready",      "instantRespawn"};
};

}  // namespace

void Read(std::string_view bytes) {
    static std::optional<Flight> flight;
    if (flight && !flight->GoesOn()) flight.reset();
    if (!flight) flight.emplace();
    // The bytes 7, 2, 'A', 'B' call "ping" with the payload "AB" and remove four bytes. If the
    // length exceeds what is left, the payload is cut short and the input ends. A single last byte
    // is ignored.
    while (bytes.size() >= 2) {
        const size_t route = uint8_t(bytes[0]), length = uint8_t(bytes[1]);
        flight->Hear(route, std::string(bytes.substr(2, length)));
        bytes.remove_prefix(std::min(bytes.size(), 2 + length));
    }
    flight->Pass();
}
