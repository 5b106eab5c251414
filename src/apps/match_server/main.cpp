#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <optional>
#include <random>
#include <utility>

#include <malloc.h>

#include "engine/base/CommandLine.h"
#include "engine/base/Files.h"
#include "engine/base/HeapLimit.h"
#include "engine/base/Log.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/ProgramFolders.h"
#include "engine/world/World.h"
#include "match/map/MapGround.h"
#include "match/server/cluster/QuenzaServer.h"
#include "match/server/local/BotMatch.h"
#include "match/server/local/LocalMetagame.h"
#include "match/server/room/GameRoomLogger.h"
#include "match/server/settings/Environment.h"
#include "protocol/account_match/end_match.pb.h"

using namespace Stratolance::Match;

namespace {

constexpr const char* Usage = R"(Usage: match_server [options]
Runs online matches on UDP port 8080, or on the port in the environment variable PORT. Other settings are environment
variables, too; see docs/match-server.md.
  --local             run without a metagame server, and describe the matches itself
  --match FILE.json   like --local, but with the match in this file: gamemodeKey, environmentKey, players…, all optional
  --bots MODE         play one match of bots in this game mode as fast as possible, and print its result
  --map NAME          map for --bots (desert)
  --content FOLDER    folder with the game's files
  --seed N            seed for random numbers, to get the same ones in every run
)";

struct Arguments {
    bool help = false, local = false;
    /// File with the description of the match. Empty if the program or a metagame server describes it.
    std::filesystem::path match;
    std::string bots, map = "desert";
    std::filesystem::path content;
    uint64_t seed = std::random_device()();
};

Arguments Parse(int argc, char** argv) {
    Arguments result;
    Engine::CommandLine line;
    line.Add("--help", result.help);
    line.Add("-h", result.help);
    line.Add("--local", result.local);
    line.Add("--match", result.match);
    line.Add("--bots", result.bots);
    line.Add("--map", result.map);
    line.Add("--content", result.content);
    line.Add("--seed", result.seed);
    line.Parse(argc, argv);
    if (result.content.empty() && !result.help) result.content = Engine::FindContentFolder();
    return result;
}

protos::MatchInfo ReadMatch(const std::filesystem::path& file) {
    protos::MatchInfo match;
    auto text = Engine::ReadFile(file);
    if (!text) throw std::invalid_argument("There is no file " + file.string());
    if (!Protocol::FromJson(*text, match))
        throw std::invalid_argument(file.string() + " isn't a valid description of a match");
    CheckMatch(match);
    return match;
}

int PlayBots(const Arguments& arguments) {
    Engine::World world({.content = arguments.content, .seed = arguments.seed});
    const MatchResult result = BotMatch(arguments.bots, arguments.map).Play();
    std::puts(Engine::IndentedJsonText(Engine::ParseJson(Protocol::ToJson(result.ToProto()))).c_str());
    return 0;
}

/// Writes the engine's log messages through the room's logger, which never blocks if nobody reads its output.
class EngineLines : public Engine::LogSink {
public:
    EngineLines() { logger.SetLogLevel(Environment::Current().logLevel); }
    void Write(Engine::LogLevel level, std::string_view message) override {
        // Both enums have the same levels.
        logger.Log(Harrowen::Logging::LogLevel(int(level)), nullptr, "{0}", {message});
    }

private:
    GameRoomLogger logger;
};

volatile std::sig_atomic_t interrupted = false;

/// Lets the room end in good order on the first signal, and at once on a second one of the same kind.
void EndOnSignals() {
    bool hasNohup = false;
    for (const int signal : {SIGTERM, SIGHUP, SIGINT}) {
        const auto before = std::signal(signal, [](int number) {
            interrupted = true;
            // A closed terminal can send SIGHUP twice. The default action of the others wouldn't end the first process
            // of a container.
            std::signal(number, number == SIGHUP ? SIG_IGN : [](int second) { std::_Exit(128 + second); });
        });
        // Scripts make all programs that they start with & ignore SIGINT. But Ctrl+C should end such rooms, too, unless
        // they were started with nohup, which makes them ignore SIGHUP.
        if (signal == SIGHUP) hasNohup = before == SIG_IGN;
        if (hasNohup && before == SIG_IGN) std::signal(signal, SIG_IGN);
    }
}

int RunRoom(const Arguments& arguments) {
    EndOnSignals();
    Engine::World world(
        {.content = arguments.content, .data = Engine::NoFolder, .seed = arguments.seed, .realTime = true});
    world.SetSink(std::make_unique<EngineLines>());
    const protos::MatchInfo match = arguments.match.empty() ? protos::MatchInfo() : ReadMatch(arguments.match);
    const bool isLocal = arguments.local || !arguments.match.empty();
    std::optional<LocalMetagame> metagame;
    MatchServer* room = nullptr;
    Engine::Subscription loaded = world.GetScenes().OnLoaded.Subscribe([&](Engine::Scene&) {
        if (room) return;  // a match has been loaded, and the room exists already
        room = world.FindFirst<MatchServer>();
        if (!room) return;
        room->Get<Server>()->SetPort(Environment::Current().port);
        room->preload = [](const std::string& map) {
            return Engine::RunOnWorker([map] {
                MapShape::Of(map);
                malloc_trim(0);  // building the map needed twice the memory that it keeps
            });
        };
        metagame.emplace(*room, match);
        auto local = [&](std::string route, std::string bytes) { return metagame->Answer(route, bytes); };
        if (isLocal) room->Get<QuenzaServer>()->UseLocalMetagame(local);
    });
    const Engine::Task<> loading = world.GetScenes().Load("Scenes/Server/StartScene");
    std::signal(SIGPIPE, SIG_IGN);  // keeps matches running if the reader of the log goes away
    auto state = MatchServer::State::Preparing;
    while (!world.Quitting()) {
        world.RunFrame();
        if (loading.Done() && !room) {
            throw std::runtime_error("The start scene in " + arguments.content.string() + " has no match server");
        }
        const auto before = std::exchange(state, room ? room->RoomState() : state);
        // The room may stay idle for a long time.
        if (state != before && state == MatchServer::State::Idle) malloc_trim(0);
        // Players lose nothing if a local match is called off, but they paid to enter an online one. Destroying the
        // world then notifies the servers that the room is gone.
        const auto unfinished = isLocal ? MatchServer::Unfinished::CallOff : MatchServer::Unfinished::PlayOn;
        if (interrupted && !(room && room->Conclude(unfinished))) break;
    }
    return room && room->HasFailed();
}

}  // namespace

int main(int argc, char** argv) {
    Engine::ReturnLargeBlocks();
    try {
        const Arguments arguments = Parse(argc, argv);
        if (arguments.help) return std::fputs(Usage, stdout) < 0;
        return arguments.bots.empty() ? RunRoom(arguments) : PlayBots(arguments);
    } catch (const std::invalid_argument& error) {
        std::fprintf(stderr, "%s\n%s\n", Usage, error.what());
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
