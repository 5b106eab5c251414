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
    std::string target;  // path and query
    std::vector<std::pair<std::string, std::string>> headers;
    std::string body;

    /// In any letter case; empty when there is none.
    std::string Header(std::string_view name) const;
};

struct HttpAnswer {
    int status = 200;
    std::string body;
    std::vector<std::pair<std::string, std::string>> headers;
    std::chrono::milliseconds delay{0};
    enum { Whole, Cut, NoAnswer } send = Whole;  // Cut: half of the body, then the connection breaks
};

/// A local web server with scripted answers. Unknown paths get 404.
///     Support::HttpServer server;
///     server.Answer("/news", {.body = "[]"});
///     … request server.Url("/news") …
///     EXPECT_EQ(server.Requests()[0].Header("Accept"), "…");
class HttpServer {
public:
    using Handler = std::function<HttpAnswer(const HttpRequest&)>;

    /// With a certificate it speaks HTTPS, and clients need the certificate's CaFile.
    explicit HttpServer(std::shared_ptr<TestCertificate> certificate = nullptr);

    std::string Url(std::string_view path = "/") const;
    int Port() const { return server->Port(); }

    /// For requests to this path, whatever their query.
    void Answer(const std::string& path, HttpAnswer answer);
    /// One after the other; the last one stays.
    void Answers(const std::string& path, std::vector<HttpAnswer> answers);
    /// The function runs on a server thread.
    void Handle(const std::string& path, Handler handler);

    /// All requests so far, in the order of their arrival.
    std::vector<HttpRequest> Requests() const;

private:
    void Serve(ServerConnection& connection);

    bool tls;
    mutable std::mutex lock;
    std::map<std::string, Handler> handlers;
    std::vector<HttpRequest> requests;
    std::unique_ptr<TcpServer> server;  // last: its threads use the rest
};

}  // namespace Support
