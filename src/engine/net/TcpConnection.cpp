/*
 * Drives a TCP or TLS connection with curl, which connects, while the code here moves the bytes
 * without blocking. Calls from other threads don't touch curl: Write fills a buffer and Close sets
 * a flag, and both post the remaining work to the network thread. There, Start leads to Connected,
 * and from then on Move reads, sends and watches the socket until End gives up the curl handle.
 * One lock guards the waiting bytes, the other the closed flag and the handler calls.
 */
#include "engine/net/TcpConnection.h"

#include <arpa/inet.h>
#include <curl/curl.h>
#include <sys/epoll.h>

#include "engine/base/Text.h"
#include "engine/net/Transfers.h"

namespace Engine {
namespace Detail {
namespace {

TcpError::Kind KindOf(int result) {
    switch (result) {
        case CURLE_OPERATION_TIMEDOUT:
            return TcpError::Timeout;
        case CURLE_COULDNT_RESOLVE_HOST:
            return TcpError::UnknownHost;
        case CURLE_PEER_FAILED_VERIFICATION:
        case CURLE_SSL_PINNEDPUBKEYNOTMATCH:
        case CURLE_SSL_CACERT_BADFILE:
        case CURLE_SSL_CERTPROBLEM:
        case CURLE_SSL_ISSUER_ERROR:
            return TcpError::Certificate;
        default:
            return TcpError::ConnectFailed;
    }
}

/// Returns why a connection was lost. A server may only report after the handshake that it doesn't accept the client's
/// certificate.
TcpError::Kind KindOfLoss(std::string_view details) {
    const auto tells = [&](std::string_view word) { return details.find(word) != std::string_view::npos; };
    return tells("alert") && (tells("certificate") || tells("unknown ca")) ? TcpError::Certificate : TcpError::Lost;
}

/// Last message from curl during the current call. curl's own error buffer only keeps the first message of a
/// connection, even if it had nothing to do with the failure. One per thread, because curl may report something after
/// the connection's object is destroyed.
thread_local std::string lastText;

int KeepLastText(CURL*, curl_infotype kind, char* text, size_t length, void*) {
    if (kind == CURLINFO_TEXT) lastText = Trim(std::string_view(text, length));
    return 0;
}

}  // namespace

/// The connection itself. curl looks up the name, connects, checks the certificate and transfers the bytes. Used only
/// on the network thread, except for the members that the locks protect.
class TcpLink : public std::enable_shared_from_this<TcpLink> {
public:
    TcpLink(TcpOptions options, TcpHandlers handlers)
        : options(std::move(options)), handlers(std::move(handlers)), transfers(Transfers::Current()) {}

    // Separate from the constructor, because shared_from_this only works once a shared_ptr owns
    // the object.
    void Begin() { Post(&TcpLink::Start); }
    void Write(std::string_view bytes);
    size_t UnsentBytes();
    void Close();

private:
    void Start();
    void Connected(int result);
    /// Receives and sends as much as possible without waiting.
    void Move();
    void Receive();
    /// Returns false if the connection is lost.
    bool Send();
    void Leave();
    void Lose(int result) { Fail({KindOfLoss(lastText), TransferError(result, lastText.c_str())}); }
    void Fail(TcpError error);
    void End();
    // The task holds a shared_ptr, so the link stays alive until the action has run, even if its
    // TcpConnection is gone.
    void Post(void (TcpLink::*action)()) {
        transfers->Thread()->Post([self = shared_from_this(), action] { (self.get()->*action)(); });
    }
    template <class Handler, class... Args>
    void Call(Handler& handler, Args&&... args) {
        std::lock_guard guard(calling);
        if (!closed && handler) handler(std::forward<Args>(args)...);
    }

    const TcpOptions options;
    const TcpHandlers handlers;
    const std::shared_ptr<Transfers> transfers;
    CURL* easy = nullptr;
    curl_socket_t socket = CURL_SOCKET_BAD;
    char details[CURL_ERROR_SIZE] = {};
    std::string sending;  // TLS requires that the bytes stay in place until all are sent
    size_t sent = 0;
    bool leaving = false;

    std::recursive_mutex calling;  // held while a handler runs
    bool closed = false;
    std::mutex lock;
    std::string written;
    // Size of written plus the whole of sending, including the part of it that curl already took.
    size_t unsent = 0;
};

void TcpLink::Start() {
    if (transfers->Ended() || leaving) return;
    easy = curl_easy_init();
    bool numericV6 = options.host.find(':') != std::string::npos;
    std::string host = numericV6 ? "[" + options.host + "]" : options.host;
    std::string url = (options.useTls ? "https://" : "http://") + host + ":" + std::to_string(options.port);
    curl_easy_setopt(easy, CURLOPT_URL, url.c_str());
    curl_easy_setopt(easy, CURLOPT_CONNECT_ONLY, 1L);
    curl_easy_setopt(easy, CURLOPT_PROXY, "");
    curl_easy_setopt(easy, CURLOPT_SSL_ENABLE_ALPN, 0L);
    curl_easy_setopt(easy, CURLOPT_TCP_KEEPALIVE, 1L);
    // Rounded up, because curl takes 0 as its default of 300 seconds: 0.4 ms becomes 1, not 0.
    curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT_MS, long(std::ceil(options.timeout.TotalMilliseconds())));
    curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, details);
    ApplyTls(easy, options.tls);
    transfers->Start(easy, [self = shared_from_this()](int result) { self->Connected(result); });
}

void TcpLink::Connected(int result) {
    if (result != CURLE_OK) return Fail({KindOf(result), TransferError(result, details)});
    curl_easy_getinfo(easy, CURLINFO_ACTIVESOCKET, &socket);
    curl_easy_setopt(easy, CURLOPT_DEBUGFUNCTION, &KeepLastText);
    curl_easy_setopt(easy, CURLOPT_VERBOSE, 1L);
    Call(handlers.connected);
    Move();
}

void TcpLink::Move() {
    // A Move that Write posts before the connection is up ends here; Connected calls Move itself
    // and sends what has gathered.
    if (!easy || socket == CURL_SOCKET_BAD) return;
    lastText.clear();
    Receive();
    if (!easy || !Send()) return;
    if (leaving && sent == sending.size()) return End();
    // Waits for EPOLLOUT only while bytes are left, since an idle socket is nearly always writable
    // and would wake the thread for nothing.
    uint32_t wanted = EPOLLIN | (sent < sending.size() ? uint32_t(EPOLLOUT) : 0);
    transfers->Thread()->Watch(socket, wanted, [weak = weak_from_this()](uint32_t) {
        if (auto self = weak.lock()) self->Move();
    });
}

void TcpLink::Receive() {
    char bytes[16 * 1024];
    for (int pieces = 0; easy; ++pieces) {
        // After 64 pieces of at most 16 KiB, so 1 MiB, the rest is left to a posted Move. Waiting
        // for the socket wouldn't do, because TLS may already hold decrypted bytes that epoll
        // doesn't see.
        if (pieces == 64) {  // lets other connections have their turn
            return Post(&TcpLink::Move);
        }
        size_t count = 0;
        CURLcode result = curl_easy_recv(easy, bytes, sizeof bytes, &count);
        if (result == CURLE_AGAIN) return;
        if (result != CURLE_OK) return Lose(result);
        if (count == 0) return Fail({});
        Call(handlers.received, std::string_view(bytes, count));
    }
}

bool TcpLink::Send() {
    for (;;) {
        // Takes all that was written meanwhile as the next block. The unsent count falls by whole
        // blocks: if curl takes 60 of 100 bytes, it stays at 100 until the other 40 are gone.
        if (sent == sending.size()) {
            std::lock_guard guard(lock);
            unsent -= sending.size();
            sending.clear();
            sending.swap(written);
            sent = 0;
            if (sending.empty()) return true;
        }
        size_t count = 0;
        CURLcode result = curl_easy_send(easy, sending.data() + sent, sending.size() - sent, &count);
        if (result == CURLE_AGAIN) return true;
        if (result != CURLE_OK) {
            Lose(result);
            return false;
        }
        sent += count;
    }
}

void TcpLink::Write(std::string_view bytes) {
    bool first;
    {
        std::lock_guard guard(lock);
        // Only a write that finds the buffer empty posts a Move; later ones go along with it, as
        // Send takes the whole buffer.
        first = written.empty();
        written += bytes;
        unsent += bytes.size();
    }
    if (first) Post(&TcpLink::Move);
}

size_t TcpLink::UnsentBytes() {
    std::lock_guard guard(lock);
    return unsent;
}

void TcpLink::Close() {
    {
        std::lock_guard guard(calling);
        if (std::exchange(closed, true)) return;
    }
    Post(&TcpLink::Leave);
}

void TcpLink::Leave() {
    constexpr auto LongestGoodbye = TimeSpan(5 * TimeSpan::TicksPerSecond);
    leaving = true;
    if (socket == CURL_SOCKET_BAD) return End();
    // Limits how long a server that takes no bytes can delay the end. If Move has ended the link
    // earlier, End finds no handle and does nothing.
    transfers->Thread()->PostAfter(LongestGoodbye, [weak = weak_from_this()] {
        if (auto self = weak.lock()) self->End();
    });
    Move();
}

// The handle is given up before the handler runs, and closed is set only afterwards, because Call
// skips handlers once it is set. If the owner has already called Close, the handler isn't called.
void TcpLink::Fail(TcpError error) {
    auto keep = shared_from_this();
    End();
    Call(handlers.closed, error);
    std::lock_guard guard(calling);
    closed = true;
}

void TcpLink::End() {
    if (!easy) return;
    auto keep = shared_from_this();
    // Stops watching before curl closes the socket, because the system may then give its number to
    // a new connection.
    if (socket != CURL_SOCKET_BAD) transfers->Thread()->Unwatch(std::exchange(socket, CURL_SOCKET_BAD));
    transfers->End(std::exchange(easy, nullptr));
}

}  // namespace Detail

bool IsThisMachine(std::string_view host) {
    in_addr address{};
    if (::inet_pton(AF_INET, std::string(host).c_str(), &address) == 1) return ntohl(address.s_addr) >> 24 == 127;
    const std::string name = ToLower(host);
    return name == "localhost" || name.ends_with(".localhost") || name == "::1" || name == "[::1]";
}

TcpConnection::TcpConnection(TcpOptions options, TcpHandlers handlers)
    : link(std::make_shared<Detail::TcpLink>(std::move(options), std::move(handlers))) {
    link->Begin();
}

TcpConnection::~TcpConnection() {
    Close();
}

void TcpConnection::Write(std::string_view bytes) {
    link->Write(bytes);
}

size_t TcpConnection::UnsentBytes() const {
    return link->UnsentBytes();
}

void TcpConnection::Close() {
    link->Close();
}

}  // namespace Engine
