#pragma once

#include <chrono>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "support/TcpServer.h"

namespace Support {

struct HttpRequest {
    std::string method;
    std::string target;  // Path and query.
    std::vector<std::pair<std::string, std::string>> headers;
    std::string body;

    /// Returns the value of a header, whose name may be in any case. Empty if the request doesn't have it.
    std::string Header(std::string_view name) const;
};

struct HttpAnswer {
    int status = 200;
    std::string body;
    std::vector<std::pair<std::string, std::string>> headers;
    std::chrono::milliseconds delay{0};
    enum { Whole, Cut, NoAnswer } send = Whole;  // Cut sends half of the body and then breaks the connection.
};

/// A local web server with scripted answers. Unknown paths get status 404.
///     Support::HttpServer server;
///     server.Answer("/news", {.body = "[]"});
///     … request server.Url("/news") …
///     EXPECT_EQ(server.Requests()[0].Header("Accept"), "…");
class HttpServer {
public:
    using Handler = std::function<HttpAnswer(const HttpRequest&)>;

    /// If a certificate is given, the server uses HTTPS, and clients must trust the certificate's CaFile.
    explicit HttpServer(std::shared_ptr<TestCertificate> certificate = nullptr);

    std::string Url(std::string_view path = "/") const;
    int Port() const { return server->Port(); }

    /// Sets the answer for all requests to this path, whatever their query.
    void Answer(const std::string& path, HttpAnswer answer);
    /// Sets answers that are sent one after another. The last one is repeated.
    void Answers(const std::string& path, std::vector<HttpAnswer> answers);
    /// Answers requests to this path with a function, which runs on a server thread.
    void Handle(const std::string& path, Handler handler);

    /// Returns all requests so far, in order of arrival.
    std::vector<HttpRequest> Requests() const;

private:
    void Serve(ServerConnection& connection);

    bool tls;
    mutable std::mutex lock;
    std::map<std::string, Handler> handlers;
    std::vector<HttpRequest> requests;
    std::unique_ptr<TcpServer> server;  // Declared last, because its threads use the other members.
};

}  // namespace Support
