// What two players ask the metagame server: a request a line, as "route {its argument}". The second one's lines begin
// with a space. "@1" and "@2" stand for their ids.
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
        std::string asking = player;  // he may log in as somebody else
        Ask(asking, line.substr(0, end), argument);
    }
};

}  // namespace

void Read(std::string_view bytes) {
    constexpr int Lifetime = 1000;  // then everything that was bought and founded is gone
    static Engine::World world({.content = "content"});
    static std::optional<Server> server;
    static int age = 0;
    if (age++ % Lifetime == 0) server.emplace();
    for (const std::string& line : Engine::Split(bytes, "\n")) server->Hear(line);
    server->metagame.Update();
    world.RunFrame(60);
}
