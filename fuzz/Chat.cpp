// Fuzzes the chat server's port. Guests are let in without a login.
#include "engine/world/World.h"
#include "fuzz/Stranger.h"
#include "standins/chat/LocalChat.h"

using namespace Stratolance;

namespace {

// Admits everyone and also serves as the clock: Read moves `now` forward, and the budget's
// callback reads the same field.
struct Guests final : IChatGuests {
    Engine::Json Describe(const std::string& playerId) override { return {{"publicID", playerId}, {"name", "Ann"}}; }
    bool LetsIn(const std::string&, const std::string&) override { return true; }
    bool MayEnter(const std::string&, const std::string&) override { return true; }
    int64_t UnixNow() override { return now; }

    int64_t now = 1'700'000'000;
};

}  // namespace

void Read(std::string_view bytes) {
    static Engine::World world({.content = "content"});
    static Guests guests;
    static Budget budget({}, [] { return guests.now; });
    static LocalChat chat({}, guests, budget);
    guests.now += 3600;  // reset the limit on messages
    const Stranger stranger(chat.Port());
    // Sending two halves makes the server deal with input that arrives in pieces: 5 bytes go out
    // as 2 and then 3.
    for (const std::string_view part : {bytes.substr(0, bytes.size() / 2), bytes.substr(bytes.size() / 2)}) {
        stranger.Send(part);
        // A connection that stays open gets four turns per half, so an input costs at most eight
        // updates.
        for (int turns = 0; turns < 4 && stranger.IsConnected(); ++turns) {
            chat.Update();
            world.RunFrame(0.01);
        }
    }
}
