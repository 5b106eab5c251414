/*
 * Serves scripted HTTP answers to tests and records the requests. Each connection runs Serve,
 * which reads a request, looks up the handler for its path and sends the answer, until one side
 * ends. A lock guards the handlers and the recorded requests, which tests use from other threads.
 */
#include "support/HttpServer.h"

#include <cstring>

namespace Support {
namespace {

// Splits at the first and last space: "GET /iap HTTP/1.1" gives the method GET and the target
// /iap. Returns false for a line with fewer than two spaces.
bool ReadRequest(ServerConnection& connection, HttpRequest& request) {
    std::string line = connection.ReadLine();
    size_t first = line.find(' '), last = line.rfind(' ');
    if (first == std::string::npos || first == last) return false;
    request.method = line.substr(0, first);
    request.target = line.substr(first + 1, last - first - 1);
    while (!(line = connection.ReadLine()).empty()) {
        size_t colon = line.find(':');
        if (colon == std::string::npos) return false;
        size_t value = line.find_first_not_of(' ', colon + 1);
        request.headers.emplace_back(line.substr(0, colon), value == std::string::npos ? "" : line.substr(value));
    }
    std::string length = request.Header("Content-Length");
    if (!length.empty()) request.body = connection.Read(std::stoul(length));
    return true;
}

/// Sends an answer. Returns false if the connection has ended.
bool SendAnswer(ServerConnection& connection, const HttpAnswer& answer, bool withBody) {
    // Sleeps in slices of at most 5 ms, so a long delay doesn't hold up the server's end.
    for (auto rest = answer.delay; rest.count() > 0 && !connection.ServerEnding(); rest -= std::chrono::milliseconds(5))
        std::this_thread::sleep_for(std::min(rest, std::chrono::milliseconds(5)));
    if (answer.send == HttpAnswer::NoAnswer) {
        connection.Reset();
        return false;
    }
    std::string text = "HTTP/1.1 " + std::to_string(answer.status) + " Scripted\r\n";
    for (auto& [name, value] : answer.headers) text += name + ": " + value + "\r\n";
    // States the full size even if less follows. A Cut body of 10 bytes sends 5, and the client
    // misses the rest.
    text += "Content-Length: " + std::to_string(answer.body.size()) + "\r\n\r\n";
    const bool large = withBody && answer.send == HttpAnswer::Whole && answer.body.size() > 1 << 20;
    // Written separately, to avoid copying a large body.
    if (large) return connection.Write(text) && connection.Write(answer.body);
    if (withBody) text += answer.send == HttpAnswer::Cut ? answer.body.substr(0, answer.body.size() / 2) : answer.body;
    // Only a Whole answer keeps the connection open for another request.
    return connection.Write(text) && answer.send == HttpAnswer::Whole;
}

}  // namespace

std::string HttpRequest::Header(std::string_view name) const {
    for (auto& [known, value] : headers) {
        if (known.size() == name.size() && strncasecmp(known.data(), name.data(), name.size()) == 0) return value;
    }
    return {};
}

HttpServer::HttpServer(std::shared_ptr<TestCertificate> certificate)
    : tls(certificate != nullptr),
      server(std::make_unique<TcpServer>([this](ServerConnection& connection) { Serve(connection); }, certificate)) {}

std::string HttpServer::Url(std::string_view path) const {
    return (tls ? "https://localhost:" : "http://localhost:") + std::to_string(Port()) + std::string(path);
}

void HttpServer::Answer(const std::string& path, HttpAnswer answer) {
    Handle(path, [answer = std::move(answer)](const HttpRequest&) { return answer; });
}

// Repeats the last answer when the list runs out: with two answers, the third request gets index
// 1. The list must not be empty. Serve copies handlers, so the copies share one counter.
void HttpServer::Answers(const std::string& path, std::vector<HttpAnswer> answers) {
    Handle(path, [answers = std::move(answers), next = std::make_shared<std::atomic<size_t>>(0)](const HttpRequest&) {
        return answers[std::min((*next)++, answers.size() - 1)];
    });
}

void HttpServer::Handle(const std::string& path, Handler handler) {
    std::lock_guard guard(lock);
    handlers[path] = std::move(handler);
}

std::vector<HttpRequest> HttpServer::Requests() const {
    std::lock_guard guard(lock);
    return requests;
}

void HttpServer::Serve(ServerConnection& connection) {
    for (;;) {
        HttpRequest request;
        if (!ReadRequest(connection, request)) return;
        Handler handler;
        {
            std::lock_guard guard(lock);
            // Recorded before answering, so a client that has its answer finds its request here.
            requests.push_back(request);
            // Ignores the query: "/a?b=1" finds the handler of "/a".
            auto found = handlers.find(request.target.substr(0, request.target.find('?')));
            if (found != handlers.end()) handler = found->second;
        }
        // Runs outside the lock, so a slow handler doesn't block other connections.
        HttpAnswer answer = handler ? handler(request) : HttpAnswer{.status = 404};
        if (!SendAnswer(connection, answer, request.method != "HEAD")) return;
    }
}

}  // namespace Support
