#include "standins/metagame/MatchRoom.h"

#include <random>
#include <utility>

#include "data/ContentConfiguration.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/ProgramFolders.h"
#include "engine/world/World.h"
#include "match/server/room/MatchServer.h"
#include "match/server/settings/Environment.h"
#include "standins/database/Database.h"

namespace Stratolance::Local {
namespace {

constexpr double SecondsForAnybody = 90;

/// Waits for the answer without blocking the room's frames.
Engine::Task<std::string> AwaitAnswer(std::future<std::string> answer) {
    while (answer.wait_for(std::chrono::seconds(0)) != std::future_status::ready) co_await Engine::Yield();
    try {
        co_return answer.get();
    } catch (const DatabaseUnavailable& error) {
        throw NQuenza::NotDelivered(error.what());  // nothing was changed, so the room repeats its results without end
    } catch (const DatabaseError& error) {
        throw NQuenza::NotDone(error.what());  // the room soon gives up
    }
}

}  // namespace

MatchRoom::MatchRoom(Options options, Ask ask)
    : options(std::move(options)), ask(std::move(ask)), thread([this] { Run(); }) {}

MatchRoom::~MatchRoom() {
    stop = true;
    thread.join();
}

void MatchRoom::SendAway(const std::string& playerId) {
    if (!options.invitations.contains(playerId)) return;
    std::lock_guard guard(lock);
    leaving.push_back(playerId);
}

std::vector<std::string> MatchRoom::TakeLeaving() {
    std::lock_guard guard(lock);
    return std::exchange(leaving, {});
}

int MatchRoom::Port() {
    return port.get();
}

void MatchRoom::ReportPort(int openedPort) {
    if (!std::exchange(isPortReported, true)) opened.set_value(openedPort);
}

/// Errors end only this match, not the server.
void MatchRoom::Run() {
    try {
        Play();
    } catch (...) {
        Engine::LogCurrentException("in a match room");
    }
    ReportPort(0);
    done = true;
}

void MatchRoom::Play() {
    bool decided = false;
    Engine::World world(
        {.content = options.content, .data = Engine::NoFolder, .seed = std::random_device()(), .realTime = true});
    ContentConfiguration::UseSnapshot(options.configuration);
    auto& settings = Networking::Core::Environment::Current();
    settings.varnelEnabled = false;
    settings.matchmakerUrl.clear();  // only the metagame server assigns matches
    settings.logLevel = Harrowen::Logging::LogLevel::Error;
    settings.readyTolerance = options.patience;
    settings.matchTimeout = options.timeout;
    settings.delayToSetReady = 3;  // seconds; enough for the results to reach the metagame server

    const Engine::Json description = Engine::ContentJson("scenes/Scenes/Server/StartScene")["entities"][0];
    Engine::Entity& entity = Engine::MakeEntity(description, world.GetScenes().Active(), nullptr, "MatchRoom");
    auto room = entity.Get<Match::MatchServer>();
    room->invitations = options.invitations;
    auto server = entity.Get<Match::Server>();
    server->SetAddress(options.address);
    server->SetPort(options.port);
    entity.Get<Match::QuenzaServer>()->UseLocalMetagame([&](std::string route, std::string bytes) {
        const std::string method = route.substr(route.rfind('.') + 1);
        decided = decided || method == "endMatch";
        return AwaitAnswer(ask(method, bytes));
    });

    bool played = false, begun = false;
    size_t pilots = 0;
    while (!stop && !world.Quitting()) {
        world.RunFrame();
        for (const std::string& playerId : TakeLeaving()) room->SendAway(playerId);
        if (ending && !room->Conclude(Match::MatchServer::Unfinished::CallOff)) break;
        if (room->HasFailed()) throw std::runtime_error(room->Failure());
        if (server->Port() != 0) ReportPort(server->Port());
        const auto state = room->RoomState();
        const bool begins =
            state == Match::MatchServer::State::Initializing || state == Match::MatchServer::State::Running;
        // The metagame server pays victories only to players who were there when the match was decided. It may take the
        // result later, when they have gone home.
        const bool leave = begun && !decided && room->PlayerCount() < pilots;
        if (leave) ask("pilots", Engine::Join(room->PlayerIds(), " "));
        if (begins && !std::exchange(begun, true)) ask("begin", Engine::Join(room->PlayerIds(), " "));
        pilots = room->PlayerCount();
        const bool waits = state <= Match::MatchServer::State::Ready;
        const bool isAbandoned = waits && givenUp && room->PlayerIds().empty();
        const bool idle = state == Match::MatchServer::State::Idle;
        played = played || !idle;
        const bool isOver = idle && (played || world.Time().UnscaledNow() > SecondsForAnybody);
        // If the room is still needed, the metagame server doesn't have its result yet.
        if ((isAbandoned || isOver) && !room->Conclude()) break;
    }
}

}  // namespace Stratolance::Local
