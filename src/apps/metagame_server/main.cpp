#include <csignal>
#include <cstdio>
#include <stdexcept>

#include "engine/world/ProgramFolders.h"
#include "localserver/LocalServer.h"

namespace {

constexpr const char* Usage = R"(Usage: metagame_server [options]
Serves the metagame to games on this machine: accounts, hangar, purchases, events. The game brings the same server with it
and needs this program only when several games play together.
  --port N           listen there (9000)
  --database FILE    keep the accounts there (metagame.db in the user's data folder)
  --content FOLDER   read the game's files from here
)";

Stratolance::LocalServerOptions Parse(int argc, char** argv) {
    Stratolance::LocalServerOptions options{.content = Engine::FindContentFolder(),
                                            .database = Engine::UserDataFolder("stratolance") / "metagame.db",
                                            .port = 9000};
    for (int i = 1; i < argc; ++i) {
        const std::string option = argv[i];
        if (i + 1 == argc) throw std::invalid_argument(option + " needs a value");
        const std::string value = argv[++i];
        if (option == "--port") {
            options.port = uint16_t(std::stoi(value));
        } else if (option == "--database") {
            options.database = value;
        } else if (option == "--content") {
            options.content = value;
        } else {
            throw std::invalid_argument("There is no option " + option);
        }
    }
    return options;
}

}  // namespace

int main(int argc, char** argv) {
    if (argc == 2 && (argv[1] == std::string("--help") || argv[1] == std::string("-h"))) {
        return std::fputs(Usage, stdout) < 0;
    }
    try {
        sigset_t signals;
        sigemptyset(&signals);
        for (int signal : {SIGINT, SIGTERM}) sigaddset(&signals, signal);
        pthread_sigmask(SIG_BLOCK, &signals, nullptr);  // also for the server's thread
        const Stratolance::LocalServer server(Parse(argc, argv));
        std::printf("Listening on %s:%d\n", server.Address().c_str(), server.Port());
        std::fflush(stdout);
        int signal;
        sigwait(&signals, &signal);
        return 0;
    } catch (const std::invalid_argument& error) {
        std::fprintf(stderr, "%s\n%s", error.what(), Usage);
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
