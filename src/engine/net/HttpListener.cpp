#include "engine/net/HttpListener.h"

// With these, as the library was built
#define CPPHTTPLIB_OPENSSL_SUPPORT
#define CPPHTTPLIB_ZLIB_SUPPORT
#define CPPHTTPLIB_BROTLI_SUPPORT
#include <httplib.h>

#include <future>

#include "engine/base/Text.h"
#include "engine/world/World.h"

namespace Engine {

std::string_view HttpCall::Header(std::string_view name) const {
    for (auto& [known, value] : headers) {
        if (EqualIgnoringCase(known, name)) return value;
    }
    return {};
}

std::string_view HttpCall::Query(std::string_view name) const {
    for (auto& [known, value] : query) {
        if (known == name) return value;
    }
    return {};
}

class HttpListener::Server {
public:
    Server(const std::string& address, uint16_t wanted, Handler handler)
        : world(World::Current()), handler(std::make_shared<const Handler>(std::move(handler))) {
        constexpr size_t LongestBody = 1 << 20;
        http.set_payload_max_length(LongestBody);
        http.set_keep_alive_max_count(1);
        auto answer = [this](const httplib::Request& request, httplib::Response& response) {
            Answer(request, response);
        };
        http.Get(".*", answer).Post(".*", answer).Put(".*", answer).Patch(".*", answer).Delete(".*", answer);
        if (wanted != 0) {
            port = http.bind_to_port(address, wanted) ? wanted : 0;
        } else {
            const int free = http.bind_to_any_port(address);
            port = free > 0 ? uint16_t(free) : 0;
        }
        if (port == 0) throw std::runtime_error("Can't listen on " + address + ":" + std::to_string(wanted));
        thread = std::thread([this] { http.listen_after_bind(); });
        while (!http.is_running()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ~Server() {
        ending = true;
        http.stop();
        thread.join();
    }

    uint16_t port = 0;

private:
    void Answer(const httplib::Request& request, httplib::Response& response) {
        HttpCall call{request.method,
                      request.path,
                      {request.headers.begin(), request.headers.end()},
                      request.body,
                      {request.params.begin(), request.params.end()}};
        auto answered = std::make_shared<std::promise<HttpAnswer>>();
        auto future = answered->get_future();
        world.Post([handler = std::weak_ptr(handler), call = std::move(call), answered] {
            const auto alive = handler.lock();
            if (!alive) return;
            try {
                answered->set_value((*alive)(call));
            } catch (...) {
                LogCurrentException("while answering " + call.path);
                answered->set_value({.status = 500});
            }
        });
        // The listener may end before the world gets there.
        while (future.wait_for(std::chrono::milliseconds(20)) != std::future_status::ready) {
            if (!ending) continue;
            response.status = 503;
            return;
        }
        const HttpAnswer answer = future.get();
        response.status = answer.status;
        response.set_content(answer.body, answer.contentType);
    }

    World& world;
    std::shared_ptr<const Handler> handler;
    std::atomic<bool> ending{false};
    httplib::Server http;
    std::thread thread;
};

HttpListener::HttpListener(const std::string& address, uint16_t wanted, Handler handler)
    : server(std::make_unique<Server>(address, wanted, std::move(handler))), port(server->port) {}
HttpListener::~HttpListener() = default;

}  // namespace Engine
