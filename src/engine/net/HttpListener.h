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
    /// Without the query.
    std::string path;
    WebHeaders headers;
    std::string body;
    /// What stands behind the "?" of the address, by name.
    WebHeaders query;
    /// Of the client, without its port.
    std::string sender = {};

    /// In any letter case; empty when there is none.
    std::string_view Header(std::string_view name) const;
    std::string_view Query(std::string_view name) const;
};

struct HttpAnswer {
    int status = 200;
    std::string body;
    std::string contentType = "application/json";
    /// When others have to be asked first: the answer that goes out in place of this one, once it is there.
    Task<HttpAnswer> later = {};
};

/// Answers HTTP requests. The handler is called in the frames of the world that made the listener, one call at a time,
/// for whoever has the next of its Turns; what it throws is logged, and the client gets status 500. Slow clients take
/// no place from others.
class HttpListener {
public:
    using Handler = std::function<HttpAnswer(const HttpCall& call)>;

    /// Port 0 takes a free one. Throws as ListeningPort does; with an identity it speaks HTTPS. A request with more
    /// bytes than the longest body is refused.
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
