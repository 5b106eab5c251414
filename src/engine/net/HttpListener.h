#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/net/Listen.h"
#include "engine/net/WebRequest.h"
#include "engine/world/Task.h"

namespace Engine {

struct HttpCall {
    std::string method;
    /// The part of the URL before the "?".
    std::string path;
    WebHeaders headers;
    std::string body;
    /// Parameters after the "?" in the URL.
    WebHeaders query;
    /// IP address of the client, without a port.
    std::string sender = {};

    /// Returns a header's value, ignoring the case of its name. Empty if there is none.
    std::string_view Header(std::string_view name) const;
    /// Returns a parameter of the URL; empty if there is none.
    std::string_view Query(std::string_view name) const;
};

struct HttpAnswer {
    int status = 200;
    std::string body;
    std::string contentType = "application/json";
    /// Set this if the answer isn't known yet. The client then receives the task's result instead of this answer.
    Task<HttpAnswer> later = {};
};

/// A small HTTP server. The handler runs on the main thread of the world that created the listener, one request at a
/// time. Clients that have used the least time recently come first: see Turns. If the handler throws, the error is
/// logged and the client receives status 500. Slow clients are disconnected.
class HttpListener {
public:
    using Handler = std::function<HttpAnswer(const HttpCall& call)>;

    /// Starts listening; port 0 chooses a free one. Uses HTTPS if there is an identity. Requests whose body is longer
    /// than longestBody bytes are refused. Throws like ListeningPort.
    HttpListener(const std::string& address, uint16_t port, Handler handler,
                 std::shared_ptr<const ServerIdentity> identity = nullptr, size_t longestBody = 1 << 20);
    ~HttpListener();
    HttpListener(const HttpListener&) = delete;
    HttpListener& operator=(const HttpListener&) = delete;

    uint16_t Port() const;

private:
    class Server;
    std::shared_ptr<Server> server;
};

}  // namespace Engine
