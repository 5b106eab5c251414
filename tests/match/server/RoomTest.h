/*
 * Sets up a real room and lets tests join it over local connections while they play the servers
 * around it. RoomTest builds the room's entity from game content and routes the metagame requests
 * to Answer, which a derived fixture implements. Connect and Join add a Phone to the same world,
 * so one call to RunFrame advances both ends. Tests then run frames until RoomState or the
 * matchmaker's requests show the progress they expect.
 */
#pragma once

#include <gmock/gmock.h>

#include "data/ContentConfiguration.h"
#include "engine/base/Text.h"
#include "engine/world/EntityLoader.h"
#include "match/net/Client.h"
#include "match/server/room/MatchServer.h"
#include "match/server/settings/Environment.h"
#include "protocol/Message.h"
#include "support/Await.h"
#include "support/HttpServer.h"

namespace Stratolance::Match {

/// One player's connection to the match server. It lives in the room's own world.
struct Phone {
    Engine::Entity& entity;
    // The references are initialized in the order of declaration, so entity has to stay above
    // them.
    Client& client = *entity.Get<Client>();
    Router& router = *entity.Get<Router>();
    MatchClient& match = *entity.Get<MatchClient>();
    /// Completes with the answer to this player's "ready".
    Engine::Task<int64_t> start;
    bool connected = true;
    Engine::Subscription disconnected;

    Phone(Engine::World& world, int port) : entity(MakeEntity(world)) {
        // The handler keeps this pointer, so a Phone must not move. RoomTest therefore holds
        // phones by unique_ptr.
        disconnected = match.OnDisconnected.Subscribe([this](auto&) { connected = false; });
        match.Initialize(0, Engine::ThreadPriority::Normal);
        Support::Await(world, match.Connect("127.0.0.1", port));
    }
    static Engine::Entity& MakeEntity(Engine::World& world) {
        return Engine::MakeEntity({{"name", "Phone"},
                                   {"components",
                                    {{{"type", "Client"}},
                                     {{"type", "Router"}, {"transport", ""}},
                                     {{"type", "MatchClient"}, {"client", ""}, {"router", ""}}}}},
                                  world.GetScenes().Active(), nullptr, "test");
    }
};

/// A room of a match server, with a metagame server and a matchmaker that the test controls.
struct RoomTest : testing::Test {
    using State = MatchServer::State;

    // Members are destroyed in reverse order: phones go first, then the world with the room, and
    // the matchmaker goes last.
    Support::HttpServer matchmaker;
    Engine::World world{{.content = "content"}};
    Environment& settings = Environment::Current();
    MatchServer* room = nullptr;
    Server* server = nullptr;
    std::vector<std::unique_ptr<Phone>> phones;

    /// The given components are placed before the room's own.
    explicit RoomTest(int matchStartDelay = MatchServer::StartDelay, const std::vector<std::string>& components = {}) {
        settings.varnelEnabled = false;
        settings.matchmakerUrl = matchmaker.Url("");
        settings.logLevel = Harrowen::Logging::LogLevel::Fatal;
        Engine::Json description = Engine::ContentJson("scenes/Scenes/Server/StartScene")["entities"][0];
        Engine::Json& all = description["components"];
        // This relies on the last component of the scene's first entity being the one that reads
        // the delay.
        all.back()["matchStartDelay"] = matchStartDelay;
        // Each one is inserted at the front, so {"A", "B"} ends up as B, A and then the room's
        // own.
        for (auto& component : components) all.insert(all.begin(), component);
        Engine::Entity& entity = Engine::MakeEntity(description, world.GetScenes().Active(), nullptr, "test");
        room = entity.Get<MatchServer>();
        server = entity.Get<Server>();
        // Port 0 lets the system pick a free port. Connect asks the server for the actual one.
        server->SetPort(0);
        // The route is cut after its last dot, so "a.b.endMatch" arrives as "endMatch". Answer is
        // still pure virtual while this constructor runs, so no request may be handled before the
        // derived fixture exists.
        entity.Get<QuenzaServer>()->UseLocalMetagame(
            [this](std::string route, std::string bytes) { return Answer(route.substr(route.rfind('.') + 1), bytes); });
    }
    virtual Engine::Task<std::string> Answer(const std::string& method, const std::string& bytes) = 0;
    static Engine::Task<std::string> Reply(const Protocol::Message& message) {
        Engine::TaskSource<std::string> reply;
        reply.Complete(Protocol::Encode(message));
        return reply.GetTask();
    }

    Phone& Connect() {
        phones.push_back(std::make_unique<Phone>(world, server->Port()));
        return *phones.back();
    }
    // Does not wait for the answer, which arrives in start while frames run. The reference stays
    // valid when more players join, until phones is cleared.
    Phone& Join(const std::string& player, const std::string& match = "m1") {
        Phone& phone = Connect();
        phone.start = phone.match.Ready(player, match);
        return phone;
    }
    void WaitFor(State state, Support::Place place = Support::Place::current()) {
        Support::RunUntil(world, [&] { return room->RoomState() == state; }, place);
    }
    /// Returns the statuses that the matchmaker received, in order.
    std::vector<std::string> Statuses() {
        std::vector<std::string> all;
        for (auto& request : matchmaker.Requests()) all.push_back(request.target.substr(request.target.rfind('/') + 1));
        return all;
    }
};

}  // namespace Stratolance::Match
