#include <csignal>
#include <cstdio>
#include <thread>

#include "engine/world/ProgramFolders.h"
#include "engine/world/World.h"
#include "standins/platform/LocalServices.h"

namespace {
volatile std::sig_atomic_t ending = 0;
}

/// The platform's services for players on this machine: platform_services [PORT [FILE]]
int main(int argc, char** argv) {
    try {
        const int port = argc > 1 ? std::stoi(argv[1]) : 9100;
        if (port < 0 || port > 65535) throw std::out_of_range("no such port");
        std::signal(SIGINT, [](int) { ending = 1; });
        std::signal(SIGTERM, [](int) { ending = 1; });
        Engine::World world;
        const Stratolance::LocalServices services(
            argc > 2 ? argv[2] : Engine::UserDataFolder("stratolance") / "platform_services.json", uint16_t(port));
        std::printf("Listening on %s\n", services.Url().c_str());
        std::fflush(stdout);
        while (!ending) {
            world.RunFrame(0.01);
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\nUsage: platform_services [PORT [FILE]]\n", error.what());
        return 2;
    }
}
