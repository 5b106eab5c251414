/*
 * Serves the platform's services from one process until SIGINT or SIGTERM arrives. The arguments
 * give the port and the data file, and the folder of that file is claimed before the services
 * start. After that a loop runs short frames, and the signal handlers do no more than set a flag
 * that the loop checks. Wrong arguments end with the usage and code 2, other errors with code 1.
 */
#include <csignal>
#include <cstdio>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include "engine/base/CommandLine.h"
#include "engine/world/ProgramFolders.h"
#include "engine/world/World.h"
#include "standins/platform/more/LocalServices.h"

namespace {
// A handler can interrupt the loop anywhere, so the flag has a type that is written in one step.
// Without volatile, the loop might not notice the change.
volatile std::sig_atomic_t ending = 0;

constexpr const char* Usage = R"(Usage: platform_services [PORT [FILE]]
Runs the platform's services for players on this machine.
  PORT   port to listen on (9100)
  FILE   file for the players' data (platform_services.json in the user's data folder)
)";
}  // namespace

int main(int argc, char** argv) {
    try {
        bool help = false;
        std::vector<std::string> arguments;
        Engine::CommandLine line;
        line.Add("--help", help);
        line.Add("-h", help);
        line.AddOthers([&](const std::string& argument) { arguments.push_back(argument); });
        line.Parse(argc, argv);
        if (help) return std::fputs(Usage, stdout) < 0;
        // The first argument too many is named: "9100 a.json b.json" complains about b.json.
        if (arguments.size() > 2) throw std::invalid_argument("Unexpected argument " + arguments[2]);
        const auto port = arguments.empty() ? uint16_t(9100) : Engine::NumberArgument<uint16_t>(arguments[0], "PORT");
        std::signal(SIGINT, [](int) { ending = 1; });
        std::signal(SIGTERM, [](int) { ending = 1; });
        const std::filesystem::path file = arguments.size() > 1
                                               ? std::filesystem::path(arguments[1])
                                               : Engine::UserDataFolder("stratolance") / "platform_services.json";
        // Other data, such as clans, is in files beside this one, whose names are always the same. So only one stand-in
        // can use the folder. The lock has a name of its own, because the game claims the folder while it runs.
        if (!Engine::ClaimFolder(file.parent_path() / "platform_services.lock")) {
            throw std::runtime_error(
                "platform_services is running already. Another one needs a FILE in a folder of its own");
        }
        Engine::World world;
        const Stratolance::LocalServices services(file, port);
        std::printf("Listening on %s\n", services.Url().c_str());
        // Output to a pipe or file is buffered in blocks, so without this a script waiting for the
        // address wouldn't see it while the loop runs.
        std::fflush(stdout);
        while (!ending) {
            world.RunFrame(0.01);
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        return 0;
    } catch (const std::invalid_argument& error) {
        // This handler must come before the one for std::exception, a base class that would catch
        // these errors too and leave out the usage.
        std::fprintf(stderr, "%s\n%s\n", Usage, error.what());
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
