#include <csignal>
#include <cstdio>
#include <stdexcept>
#include <thread>

#include "engine/base/NumberArgument.h"
#include "engine/world/ProgramFolders.h"
#include "engine/world/World.h"
#include "standins/platform/more/LocalServices.h"

namespace {
volatile std::sig_atomic_t ending = 0;

constexpr const char* Usage = R"(Usage: platform_services [PORT [FILE]]
Runs the platform's services for players on this machine.
  PORT   port to listen on (9100)
  FILE   file for the players' data (platform_services.json in the user's data folder)
)";
}  // namespace

int main(int argc, char** argv) {
    for (int i = 1; i < argc; ++i) {
        if (argv[i] == std::string("--help") || argv[i] == std::string("-h")) return std::fputs(Usage, stdout) < 0;
    }
    try {
        if (argc > 3) throw std::invalid_argument(std::string("Unexpected argument ") + argv[3]);
        const auto port = argc > 1 ? Engine::NumberArgument<uint16_t>(argv[1], "PORT") : uint16_t(9100);
        std::signal(SIGINT, [](int) { ending = 1; });
        std::signal(SIGTERM, [](int) { ending = 1; });
        Engine::World world;
        const Stratolance::LocalServices services(
            argc > 2 ? argv[2] : Engine::UserDataFolder("stratolance") / "platform_services.json", port);
        std::printf("Listening on %s\n", services.Url().c_str());
        std::fflush(stdout);
        while (!ending) {
            world.RunFrame(0.01);
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        return 0;
    } catch (const std::invalid_argument& error) {
        std::fprintf(stderr, "%s\n%s", error.what(), Usage);
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
