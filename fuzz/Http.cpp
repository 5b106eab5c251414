// Fuzzes the HTTP port on which players read the news and write to the help desk.
#include <thread>

#include "engine/world/World.h"
#include "fuzz/Stranger.h"
#include "standins/platform/LocalMessage.h"
#include "standins/platform/LocalNews.h"
#include "standins/platform/LocalSupport.h"
#include "support/TemporaryFolder.h"

using namespace Stratolance;

namespace {

// The folder is declared before the list, so it is destroyed after the services that were given
// its path.
struct Services {
    const Support::TemporaryFolder folder;
    ServiceList list;

    Services() {
        list.push_back(std::make_unique<LocalNews>("content"));
        list.push_back(std::make_unique<LocalSupport>(folder));
        list.push_back(std::make_unique<LocalMessage>(folder / "message.txt"));
    }
};

}  // namespace

void Read(std::string_view bytes) {
    static Engine::World world({.content = "content"});
    static const Services services;
    // The handler needs no capture because the services are static. They are also constructed
    // before the listener and so outlive it.
    static const Engine::HttpListener listener(
        "127.0.0.1", 0, [](const Engine::HttpCall& call) { return AnswerStranger(services.list, call); });
    const Stranger stranger(listener.Port());
    stranger.Send(bytes);
    stranger.SayNoMore();
    // With the sending side shut down, the server gets no further bytes. Frames run until it
    // closes the connection, which ends the input.
    while (stranger.IsConnected()) {
        world.RunFrame(0.001);
        std::this_thread::yield();
    }
}
