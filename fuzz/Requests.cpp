// Fuzzes the requests of two players to the metagame server. Each line is a request, written as "route {its argument}".
// Lines that begin with a space come from the second player. "@1" and "@2" are replaced by the players' ids.
#include <array>
#include <optional>

#include "engine/base/Text.h"
#include "engine/world/World.h"
#include "fuzz/Stranger.h"
#include "standins/metagame/Metagame.h"

using namespace Stratolance::Local;

namespace {

struct Server {
    Metagame metagame{""};
    std::array<std::string, 2> players;

    Server() {
        for (std::string& player : players) Ask(player, "authenticationHandler.createAccount", "{}");
    }
    void Ask(std::string& player, std::string_view route, std::string_view argument) {
        metagame.Answer(player, {"metagame." + std::string(route), std::string(argument), true, {}}, "127.0.0.1");
    }
    void Hear(std::string_view line) {
        std::string& player = players[line.starts_with(' ')];
        if (line.starts_with(' ')) line.remove_prefix(1);
        const size_t end = std::min(line.find(' '), line.size());
        std::string argument(line.substr(end));
        for (size_t i = 0; i < players.size(); ++i) {
            argument = Engine::Replace(argument, "@" + std::to_string(i + 1), players[i]);
        }
        std::string asking = player;  // a login request may change it
        Ask(asking, line.substr(0, end), argument);
    }
};

}  // namespace

void Read(std::string_view bytes) {
    constexpr int Lifetime = 1000;  // inputs until an empty server replaces the old one
    static Engine::World world({.content = "content"});
    static std::optional<Server> server;
    static int age = 0;
    if (age++ % Lifetime == 0) server.emplace();
    for (const std::string& line : Engine::Split(bytes, "\n")) server->Hear(line);
    server->metagame.Update();
    world.RunFrame(60);
}
