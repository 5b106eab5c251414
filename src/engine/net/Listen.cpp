/*
 * Opens a TCP port, accepts its clients as non-blocking streams, and encrypts them with TLS if the
 * server has an identity. ListeningPort shares its ServerIdentity with the AcceptedStreams it
 * creates; their Receive and Send go through OpenSSL if there is a session and straight to the
 * socket otherwise, and ResultOf makes both look alike. The choice of who has to leave a full
 * server works on plain lists and touches no socket. OpenSSL's error queue belongs to the thread
 * and not to a connection, so it is emptied after loading, transferring and ending.
 */
#include "engine/net/Listen.h"

#include <algorithm>
#include <cerrno>
#include <map>
#include <stdexcept>
#include <system_error>

#include <arpa/inet.h>
#include <fcntl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <openssl/err.h>
#include <openssl/ssl.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/base/Log.h"
#include "engine/net/PlayerKey.h"
#include "engine/net/TcpConnection.h"

namespace Engine {

namespace {

int OpenSpareFile() {
    return ::open("/dev/null", O_RDONLY | O_CLOEXEC);
}

int Listen(const std::string& address, uint16_t port) {
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_port = htons(port);
    if (::inet_pton(AF_INET, address.c_str(), &place.sin_addr) != 1) {
        if (!IsThisMachine(address)) throw std::invalid_argument(address + " is not an IP address such as 192.168.1.5");
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    }
    const int file = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    if (file < 0) throw std::system_error(errno, std::generic_category(), "can't create a socket");
    const int yes = 1;
    ::setsockopt(file, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    if (::bind(file, reinterpret_cast<sockaddr*>(&place), sizeof place) != 0 || ::listen(file, SOMAXCONN) != 0) {
        // close() may change errno, so the reason is saved first.
        const int error = errno;
        ::close(file);
        throw std::system_error(error, std::generic_category(),
                                "can't listen on " + address + ":" + std::to_string(port));
    }
    return file;
}

/// Returns the IP address of one end of a connection. `ask` is getsockname for this end and getpeername for the other.
std::string AddressOf(int file, decltype(&::getsockname) ask) {
    sockaddr_in place{};
    socklen_t length = sizeof place;
    char text[INET_ADDRSTRLEN] = {};
    ask(file, reinterpret_cast<sockaddr*>(&place), &length);
    return ::inet_ntop(AF_INET, &place.sin_addr, text, sizeof text);
}

/// Requires clients to have the player's key from the certificate file. Returns false if the file doesn't contain this
/// server's certificate.
bool LetInOnlyPlayers(SSL_CTX& context, const std::filesystem::path& file) {
    if (SSL_CTX_load_verify_locations(&context, file.c_str(), nullptr) != 1) return false;
    X509_STORE* known = SSL_CTX_get_cert_store(&context);
    const std::unique_ptr<STACK_OF(X509), void (*)(STACK_OF(X509)*)> certificates(
        X509_STORE_get1_all_certs(known), [](STACK_OF(X509) * all) { sk_X509_pop_free(all, X509_free); });
    bool hasOwn = false;
    for (int i = 0; i < sk_X509_num(certificates.get()); ++i) {
        // Compares with the certificate that the context already holds, so the constructor has to
        // load the server's own chain before it calls this function.
        hasOwn |= X509_cmp(sk_X509_value(certificates.get(), i), SSL_CTX_get0_certificate(&context)) == 0;
    }
    // SSL_VERIFY_PEER alone would still admit a client that sends no certificate at all.
    SSL_CTX_set_verify(&context, SSL_VERIFY_PEER | SSL_VERIFY_FAIL_IF_NO_PEER_CERT, nullptr);
    // Lets returning clients resume their TLS session.
    constexpr unsigned char Players[] = {'p'};
    SSL_CTX_set_session_id_context(&context, Players, sizeof Players);
    return hasOwn;
}

}  // namespace

std::string OwnAddressTowards(const std::string& address) {
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_port = htons(1);  // any port will do
    const int file = ::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    // Connecting a UDP socket only makes the system pick a route and a local address, which
    // getsockname then reads. If the text isn't an IP address or there is no route, the result
    // stays empty.
    const bool isReachable = ::inet_pton(AF_INET, address.c_str(), &place.sin_addr) == 1 &&
                             ::connect(file, reinterpret_cast<sockaddr*>(&place), sizeof place) == 0;
    socklen_t length = sizeof place;
    char text[INET_ADDRSTRLEN] = {};
    if (isReachable && ::getsockname(file, reinterpret_cast<sockaddr*>(&place), &length) == 0) {
        ::inet_ntop(AF_INET, &place.sin_addr, text, sizeof text);
    }
    if (file >= 0) ::close(file);
    return text;
}

// ServerIdentity

ServerIdentity::ServerIdentity(const std::filesystem::path& certificate, const std::filesystem::path& key)
    : context(SSL_CTX_new(TLS_server_method())) {
    SSL_CTX_set_min_proto_version(context, TLS1_2_VERSION);
    // A write may finish after part of the bytes, and a retry after EAGAIN may pass the same bytes
    // from another place in memory.
    SSL_CTX_set_mode(context, SSL_MODE_ENABLE_PARTIAL_WRITE | SSL_MODE_ACCEPT_MOVING_WRITE_BUFFER);
    // Otherwise a client that endlessly renegotiates its keys would block the thread.
    SSL_CTX_clear_mode(context, SSL_MODE_AUTO_RETRY);
    const bool isClosed = HoldsPlayerKey(certificate);
    // If the certificate file holds a player's key, it begins with the player's certificate, so
    // the server's own chain is read from the key file.
    const std::filesystem::path& own = isClosed ? key : certificate;
    const bool fit = SSL_CTX_use_certificate_chain_file(context, own.c_str()) == 1 &&
                     SSL_CTX_use_PrivateKey_file(context, key.c_str(), SSL_FILETYPE_PEM) == 1 &&
                     (!isClosed || LetInOnlyPlayers(*context, certificate));
    ERR_clear_error();
    if (fit) return;
    // The destructor doesn't run when a constructor throws, so the context is freed here.
    SSL_CTX_free(context);
    throw std::runtime_error(certificate.string() + " and " + key.string() +
                             " are not a valid certificate with its private key");
}

ServerIdentity::~ServerIdentity() {
    SSL_CTX_free(context);
}

// AcceptedStream

AcceptedStream::AcceptedStream(int file, std::shared_ptr<const ServerIdentity> proof)
    : file(file),
      address(AddressOf(file, &::getpeername)),
      calledAddress(AddressOf(file, &::getsockname)),
      identity(std::move(proof)) {
    if (!identity) return;
    tls = SSL_new(identity->context);
    SSL_set_fd(tls, file);
    SSL_set_accept_state(tls);
}

AcceptedStream::~AcceptedStream() {
    SSL_free(tls);
    ::close(file);
}

ssize_t AcceptedStream::ResultOf(int result) {
    if (result > 0) return result;
    // SSL_get_error also looks at the thread's error queue, so it has to come before the queue is
    // cleared.
    const int error = SSL_get_error(tls, result);
    ERR_clear_error();
    if (error == SSL_ERROR_ZERO_RETURN) return 0;
    // In TLS, reading may have to wait until the socket can be written, and the reverse, so both
    // cases become EAGAIN. Other failures are reported as a lost connection.
    errno = error == SSL_ERROR_WANT_READ || error == SSL_ERROR_WANT_WRITE ? EAGAIN : ECONNRESET;
    return -1;
}

ssize_t AcceptedStream::Receive(char* bytes, size_t count) {
    if (tls) return ResultOf(SSL_read(tls, bytes, int(count)));
    return ::recv(file, bytes, count, MSG_DONTWAIT);
}

ssize_t AcceptedStream::Send(std::string_view bytes) {
    constexpr size_t MostAtOnce = 1 << 20;
    // SSL_write takes an int, so a larger size is cut to 1 MiB: of 3 MiB, at most the first
    // 1,048,576 bytes are sent, and the caller has to send the rest later.
    if (tls) return ResultOf(SSL_write(tls, bytes.data(), int(std::min(bytes.size(), MostAtOnce))));
    return ::send(file, bytes.data(), bytes.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
}

void AcceptedStream::End() {
    // Tells the client that the stream ends here. OpenSSL treats this call as an error during a
    // handshake.
    if (tls && SSL_is_init_finished(tls)) SSL_shutdown(tls);
    ERR_clear_error();
    ::shutdown(file, SHUT_RDWR);
}

// Compares pairs of the address's number of connections and whether the client is still unknown,
// so the number decides first. With A known, A unknown and B unknown, the pairs are (2, 0), (2, 1)
// and (1, 1), and index 1 is chosen. Among equals, the first one wins.
size_t WhoGivesWay(std::span<const TakenPlace> places) {
    std::map<std::string_view, int> taken;
    for (const TakenPlace& place : places) ++taken[place.address];
    const auto rank = [&](const TakenPlace& place) { return std::pair(taken[place.address], !place.isKnown); };
    return size_t(std::ranges::max_element(places, {}, rank) - places.begin());
}

std::optional<size_t> WhoGivesWayTo(std::string_view newcomer, std::span<const TakenPlace> places) {
    const auto placesOf = [&](std::string_view address) {
        return std::ranges::count(places, address, &TakenPlace::address);
    };
    const size_t leaving = WhoGivesWay(places);
    // If a known client's address has 3 connections and the newcomer's has 1, 3 <= 2 is false and
    // the known client gives way. If it has only 2, 2 <= 2 holds and the newcomer is refused. The
    // list must not be empty, because it is indexed here.
    const bool mayStay = places[leaving].isKnown && placesOf(places[leaving].address) <= placesOf(newcomer) + 1;
    return mayStay ? std::nullopt : std::optional(leaving);
}

// ListeningPort

ListeningPort::ListeningPort(const std::string& address, uint16_t port, std::shared_ptr<const ServerIdentity> proof)
    : identity(std::move(proof)),
      file(identity || IsThisMachine(address)
               ? Listen(address, port)
               : throw std::invalid_argument(address +
                                             " can be reached from other machines: this requires a certificate")),
      spare(OpenSpareFile()) {}

ListeningPort::~ListeningPort() {
    ::close(file);
    if (spare >= 0) ::close(spare);
}

uint16_t ListeningPort::Port() const {
    sockaddr_in place{};
    socklen_t length = sizeof place;
    ::getsockname(file, reinterpret_cast<sockaddr*>(&place), &length);
    return ntohs(place.sin_port);
}

std::unique_ptr<AcceptedStream> ListeningPort::Accept() {
    // A round either returns or turns one client away, so the limit bounds the refusals in one
    // call.
    for (int come = 0; come < MostAtOnce; ++come) {
        if (const int client = ::accept4(file, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK); client >= 0) {
            const int yes = 1;
            ::setsockopt(client, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
            return std::make_unique<AcceptedStream>(client, identity);
        }
        if (errno != EMFILE && errno != ENFILE) return nullptr;
        if (!std::exchange(hasToldOfShortage, true)) {
            Log(LogLevel::Error,
                "Some clients can't connect, because this program has as many files and connections open "
                "as the system allows: see \"ulimit -n\", or LimitNOFILE in a systemd service");
        }
        // Clients that stay in the queue would wake the server again and again. So free the spare file, accept the
        // client with it, and disconnect them.
        if (spare >= 0) ::close(spare);
        const int refused = ::accept4(file, nullptr, nullptr, SOCK_CLOEXEC);
        if (refused >= 0) ::close(refused);
        spare = OpenSpareFile();
        if (refused < 0) return nullptr;
    }
    return nullptr;
}

void ListeningPort::Close() {
    ::shutdown(file, SHUT_RDWR);
}

}  // namespace Engine
