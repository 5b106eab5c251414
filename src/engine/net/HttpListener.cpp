#include "engine/net/HttpListener.h"

#include <algorithm>
#include <cerrno>
#include <optional>

#include <sys/epoll.h>

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/net/NetworkThread.h"
#include "engine/net/Turns.h"
#include "engine/net/WebAddress.h"

namespace Engine {

namespace {

constexpr size_t LongestHead = 8 << 10;
constexpr size_t MostClients = 100;
/// Time limit for the whole request, and again for its answer, so that clients who send a byte now and then can't block
/// others.
constexpr TimeSpan Patience = TimeSpan(10 * TimeSpan::TicksPerSecond);

/// Parses the request line and headers. If they are invalid, throws the HttpAnswer for the client.
HttpCall ReadHead(std::string_view head) {
    HttpCall call;
    std::vector<std::string> lines = Split(head, "\r\n");
    const std::vector<std::string> first = Split(lines[0], " ");
    if (first.size() != 3 || !first[1].starts_with('/') || !first[2].starts_with("HTTP/1."))
        throw HttpAnswer{.status = 400};
    call.method = first[0];
    const WebAddress address("http://here" + first[1]);
    call.path = address.path;
    call.query = address.query;
    for (size_t i = 1; i < lines.size(); ++i) {
        const size_t colon = lines[i].find(':');
        if (colon == std::string::npos) throw HttpAnswer{.status = 400};
        call.headers.emplace_back(lines[i].substr(0, colon), Trim(std::string_view(lines[i]).substr(colon + 1)));
    }
    return call;
}

/// Returns the length of the request's body. If it is invalid or too long, throws the HttpAnswer for the client.
size_t LengthOfBody(const HttpCall& call, size_t longest) {
    if (!call.Header("Transfer-Encoding").empty()) throw HttpAnswer{.status = 501};
    const std::string_view told = call.Header("Content-Length");
    const auto length = told.empty() ? 0 : ParseInteger<int64_t>(told).value_or(-1);
    if (length < 0) throw HttpAnswer{.status = 400};
    if (size_t(length) > longest) throw HttpAnswer{.status = 413};
    return size_t(length);
}

/// Assembles a request from the pieces in which it arrives. Takes linear time, however small the pieces are.
class HttpReader {
public:
    explicit HttpReader(size_t longestBody) : longestBody(longestBody) {}

    /// Returns true if the request is complete. If it is invalid, throws the HttpAnswer for the client.
    bool Add(std::string_view bytes) {
        if (length) {
            call.body += bytes;
        } else {
            const size_t searched = std::max<size_t>(head.size(), 3) - 3;
            head += bytes;
            const size_t end = head.find("\r\n\r\n", searched);
            if (std::min(end, head.size()) > LongestHead) throw HttpAnswer{.status = 431};
            if (end == std::string::npos) return false;
            call = ReadHead(std::string_view(head).substr(0, end));
            length = LengthOfBody(call, longestBody);
            call.body = head.substr(end + 4);
            head = {};
        }
        if (call.body.size() < *length) return false;
        call.body.resize(*length);
        return true;
    }
    HttpCall Take() { return std::move(call); }

private:
    const size_t longestBody;
    std::string head;
    HttpCall call;
    std::optional<size_t> length;  // length of the body; empty until all headers have arrived
};

std::string WriteAnswer(const HttpAnswer& answer) {
    return Format("HTTP/1.1 {0} {1}\r\nContent-Type: {2}\r\nContent-Length: {3}\r\nConnection: close\r\n\r\n",
                  answer.status, answer.status < 400 ? "OK" : "Error", answer.contentType, answer.body.size()) +
           answer.body;
}

}  // namespace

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

/// Handles its clients on the network thread. Only the handler runs on the world's main thread.
class HttpListener::Server : public std::enable_shared_from_this<Server> {
public:
    Server(const std::string& address, uint16_t wanted, Handler handler, std::shared_ptr<const ServerIdentity> identity,
           size_t longestBody)
        : port(address, wanted, std::move(identity)), handler(std::move(handler)), longestBody(longestBody) {}

    uint16_t Port() const { return port.Port(); }
    void Start();
    void Stop();

private:
    struct Client {
        Client(std::unique_ptr<AcceptedStream> stream, size_t longestBody)
            : stream(std::move(stream)), reader(longestBody) {}

        std::unique_ptr<AcceptedStream> stream;
        HttpReader reader;
        std::string sending;
        /// True once the request is complete.
        bool asked = false;
    };
    using ClientPtr = std::shared_ptr<Client>;

    // The following function runs on the world's main thread.
    void AnswerWith(const ClientPtr& client, const std::string& path, const std::function<HttpAnswer()>& answering);

    // The following functions run on the network thread.
    void Accept();
    void MakeRoom();
    /// Receives and sends as much as possible without waiting.
    void Move(const ClientPtr& client);
    void Receive(const ClientPtr& client);
    void Ask(const ClientPtr& client, HttpCall call);
    void Answer(const ClientPtr& client, const HttpAnswer& answer);
    void End(const ClientPtr& client);
    void EndLater(const ClientPtr& client);

    const std::shared_ptr<Turns> turns = Turns::Current();
    const std::shared_ptr<NetworkThread> thread = NetworkThread::Current();
    ListeningPort port;
    const Handler handler;
    const size_t longestBody;
    bool running = true;             // used only on the world's main thread
    std::vector<ClientPtr> clients;  // oldest first
};

void HttpListener::Server::Start() {
    thread->Post([weak = weak_from_this()] {
        const auto self = weak.lock();
        if (!self) return;
        self->thread->Watch(self->port.File(), EPOLLIN, [weak](uint32_t) {
            if (const auto server = weak.lock()) server->Accept();
        });
    });
}

void HttpListener::Server::Stop() {
    running = false;
    port.Close();
    thread->Post([self = shared_from_this()] {
        self->thread->Unwatch(self->port.File());
        while (!self->clients.empty()) self->End(ClientPtr(self->clients.back()));
    });
}

void HttpListener::Server::Accept() {
    for (int come = 0; come < ListeningPort::MostAtOnce; ++come) {
        auto stream = port.Accept();
        if (!stream) return;
        if (clients.size() >= MostClients) MakeRoom();
        auto client = std::make_shared<Client>(std::move(stream), longestBody);
        clients.push_back(client);
        EndLater(client);
        Move(client);
    }
}

void HttpListener::Server::MakeRoom() {
    std::vector<TakenPlace> places;
    for (auto& client : clients) places.push_back({client->stream->Address(), client->asked});
    End(ClientPtr(clients[WhoGivesWay(places)]));
}

void HttpListener::Server::Move(const ClientPtr& client) {
    if (!client->stream) return;
    if (!client->asked) Receive(client);
    while (client->stream && !client->sending.empty()) {
        const ssize_t count = client->stream->Send(client->sending);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0 && errno == EAGAIN) break;
        if (count <= 0) return End(client);
        client->sending.erase(0, size_t(count));
        if (client->sending.empty()) return End(client);
    }
    if (!client->stream) return;
    const uint32_t wanted =
        (client->asked ? 0 : uint32_t(EPOLLIN)) | (client->sending.empty() ? 0 : uint32_t(EPOLLOUT));
    thread->Watch(client->stream->File(), wanted, [weak = weak_from_this(), client](uint32_t events) {
        const auto self = weak.lock();
        if (self && events & (EPOLLERR | EPOLLHUP)) return self->End(client);
        if (self) self->Move(client);
    });
}

void HttpListener::Server::Receive(const ClientPtr& client) {
    constexpr int MostPieces = 16;  // after this many pieces, other clients have their turn
    char bytes[16 * 1024];
    for (int pieces = 0; pieces < MostPieces; ++pieces) {
        const ssize_t count = client->stream->Receive(bytes, sizeof bytes);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0 && errno == EAGAIN) return;
        if (count <= 0) return End(client);
        try {
            if (!client->reader.Add({bytes, size_t(count)})) continue;
            client->asked = true;
            return Ask(client, client->reader.Take());
        } catch (const HttpAnswer& refusal) {
            client->asked = true;
            client->sending = WriteAnswer(refusal);
            return;
        }
    }
    // The encryption layer may already hold more bytes, for which the socket reports no event. So continue without
    // waiting for one.
    thread->Post([weak = weak_from_this(), client] {
        if (const auto self = weak.lock()) self->Move(client);
    });
}

void HttpListener::Server::Ask(const ClientPtr& client, HttpCall call) {
    call.sender = client->stream->Address();
    turns->Add(turns->Open(client->stream->Address()), [weak = weak_from_this(), client, call = std::move(call)] {
        const auto self = weak.lock();
        if (!self || !self->running) return;
        self->AnswerWith(client, call.path, [&] { return self->handler(call); });
    });
}

void HttpListener::Server::AnswerWith(const ClientPtr& client, const std::string& path,
                                      const std::function<HttpAnswer()>& answering) {
    HttpAnswer answer{.status = 500};
    try {
        answer = answering();
    } catch (...) {
        LogCurrentException("while answering " + path);
    }
    if (const Task<HttpAnswer> later = answer.later) {
        return later.Then([self = shared_from_this(), client, path, later] {
            self->AnswerWith(client, path, [&] { return later.Result(); });
        });
    }
    thread->Post([self = shared_from_this(), client, answer = std::move(answer)] { self->Answer(client, answer); });
}

void HttpListener::Server::Answer(const ClientPtr& client, const HttpAnswer& answer) {
    if (!client->stream) return;
    client->sending = WriteAnswer(answer);
    EndLater(client);
    Move(client);
}

void HttpListener::Server::End(const ClientPtr& client) {
    if (!client->stream) return;
    thread->Unwatch(client->stream->File());
    client->stream->End();
    client->stream.reset();
    std::erase(clients, client);
}

/// Disconnects the client after the time limit, unless they have completed their request by then.
void HttpListener::Server::EndLater(const ClientPtr& client) {
    thread->PostAfter(Patience, [weak = weak_from_this(), slow = std::weak_ptr(client), asked = client->asked] {
        const auto self = weak.lock();
        const auto client = slow.lock();
        if (self && client && client->asked == asked) self->End(client);
    });
}

HttpListener::HttpListener(const std::string& address, uint16_t port, Handler handler,
                           std::shared_ptr<const ServerIdentity> identity, size_t longestBody)
    : server(std::make_shared<Server>(address, port, std::move(handler), std::move(identity), longestBody)) {
    server->Start();
}

HttpListener::~HttpListener() {
    server->Stop();
}

uint16_t HttpListener::Port() const {
    return server->Port();
}

}  // namespace Engine
