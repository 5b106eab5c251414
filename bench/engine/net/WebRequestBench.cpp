/*
 * Measures web requests against a small HTTP server in the same process, so that no outside
 * network takes part. The server accepts connections on one thread and serves each on a thread of
 * its own. The benchmark sends a group of requests at once, then waits for them one after the
 * other and reports the requests per second.
 */
#include "engine/net/WebRequest.h"

#include <thread>

#include <benchmark/benchmark.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/world/World.h"

using namespace Engine;

namespace {

/// Answers every request with the same few bytes, as fast as possible.
class Server {
public:
    Server() {
        // The port is left at 0, so the system picks a free one, and getsockname reads it back for
        // Url. The acceptor starts last, when the socket is already listening.
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t length = sizeof address;
        ::bind(socket, reinterpret_cast<sockaddr*>(&address), length);
        ::listen(socket, 64);
        ::getsockname(socket, reinterpret_cast<sockaddr*>(&address), &length);
        port = ntohs(address.sin_port);
        acceptor = std::thread([this] {
            for (int client; (client = ::accept(socket, nullptr, nullptr)) >= 0;)
                connections.emplace_back([client] { Serve(client); });
        });
    }
    // The order matters: the shutdown wakes the blocked accept, and the acceptor must have ended
    // before the list of connections is walked, because it adds to that list. A connection's
    // thread ends when its client closes or a call fails, and the join waits for that.
    ~Server() {
        ::shutdown(socket, SHUT_RDWR);
        acceptor.join();
        for (auto& connection : connections) connection.join();
        ::close(socket);
    }
    std::string Url() const { return "http://127.0.0.1:" + std::to_string(port) + "/"; }

private:
    static void Serve(int client) {
        // Content-Length must match the body, here the two characters "{}". Without it a client
        // could not tell where the answer ends while the connection stays open.
        constexpr std::string_view Answer = "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\n{}";
        char request[4096];
        while (::recv(client, request, sizeof request, 0) > 0)
            if (::send(client, Answer.data(), Answer.size(), MSG_NOSIGNAL) < 0) break;
        ::close(client);
    }

    int socket = ::socket(AF_INET, SOCK_STREAM, 0);
    int port = 0;
    std::thread acceptor;
    std::vector<std::thread> connections;
};

void Requests(benchmark::State& state) {
    Server server;
    World world;
    WebRequest request{.url = server.Url(), .headers = {{"Content-Type", "application/json"}}};
    std::vector<Task<WebResponse>> running(size_t(state.range(0)));
    for (auto _ : state) {
        // All requests are started before the first is awaited, so with an argument of 16 they
        // overlap.
        for (auto& task : running) task = request.Send();
        for (auto& task : running) {
            while (!task.Done()) std::this_thread::yield();
            if (!task.Result().Ok()) state.SkipWithError("a request failed");
        }
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(Requests)->Arg(1)->Arg(16)->UseRealTime()->Unit(benchmark::kMicrosecond);

}  // namespace
