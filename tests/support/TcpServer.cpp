/*
 * Accepts loopback connections on one thread and runs the given function for each on another, over
 * plain sockets or, with a certificate, over TLS. Read and ReadLine share one buffer, so calls to
 * them can be mixed. The destructor first stops the accepting thread, then breaks the open
 * connections and joins their threads.
 */
#include "support/TcpServer.h"

#include <csignal>
#include <system_error>

#include <netinet/in.h>
#include <openssl/ssl.h>
#include <sys/socket.h>
#include <unistd.h>

namespace Support {

// Bytes beyond the length stay for the next call: if "ab" is buffered and "cde" arrives, Read(3)
// returns "abc" and keeps "de".
std::string ServerConnection::Read(size_t length) {
    char bytes[4096];
    while (buffered.size() < length) {
        size_t count = ReadSome(bytes, sizeof bytes);
        if (count == 0) break;
        buffered.append(bytes, count);
    }
    std::string result = buffered.substr(0, length);
    buffered.erase(0, length);
    return result;
}

// An empty line also gives an empty result, so callers can't tell it from the end of the stream.
// An unfinished last line stays in the buffer, where Read can still get it.
std::string ServerConnection::ReadLine() {
    char bytes[4096];
    size_t end;
    while ((end = buffered.find('\n')) == std::string::npos) {
        size_t count = ReadSome(bytes, sizeof bytes);
        if (count == 0) return {};
        buffered.append(bytes, count);
    }
    std::string line = buffered.substr(0, end);
    buffered.erase(0, end + 1);
    if (!line.empty() && line.back() == '\r') line.pop_back();
    return line;
}

class TcpServer::Connection final : public ServerConnection {
public:
    Connection(TcpServer& server, int socket) : server(server), socket(socket) {
        if (!server.tls) return;
        session = SSL_new(static_cast<SSL_CTX*>(server.tls));
        SSL_set_fd(session, socket);
    }
    ~Connection() override {
        if (session) SSL_free(session);
        ::close(socket);
    }
    // Runs on the connection's own thread, so a slow handshake doesn't hold up other clients.
    bool Greet() { return !session || SSL_accept(session) == 1; }
    void Goodbye() {
        if (session) SSL_shutdown(session);
        ::shutdown(socket, SHUT_WR);
    }
    // Wakes a thread that is blocked in reading. The descriptor stays open until the destructor,
    // so its number can't be reused meanwhile.
    void Abort() { ::shutdown(socket, SHUT_RDWR); }

    size_t ReadSome(char* bytes, size_t length) override {
        auto count = session ? SSL_read(session, bytes, int(length)) : ::recv(socket, bytes, length, 0);
        return count > 0 ? size_t(count) : 0;
    }
    bool Write(std::string_view bytes) override {
        while (!bytes.empty()) {
            auto count = session ? SSL_write(session, bytes.data(), int(bytes.size()))
                                 : ::send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
            if (count <= 0) return false;
            bytes.remove_prefix(size_t(count));
        }
        return true;
    }
    void Reset() override {
        // Lingering for zero seconds makes close send a reset. The flag then prevents Goodbye,
        // which would end the stream regularly first.
        linger hard{1, 0};
        ::setsockopt(socket, SOL_SOCKET, SO_LINGER, &hard, sizeof hard);
        reset = true;
    }
    bool ServerEnding() const override { return server.ending; }

    bool reset = false;

private:
    TcpServer& server;
    int socket;
    SSL* session = nullptr;
};

TcpServer::TcpServer(Serve serve, std::shared_ptr<TestCertificate> given)
    : serve(std::move(serve)), certificate(std::move(given)) {
    // OpenSSL writes to the socket without MSG_NOSIGNAL, so a client that has gone would otherwise
    // end the test program.
    std::signal(SIGPIPE, SIG_IGN);
    if (certificate) {
        SSL_CTX* context = SSL_CTX_new(TLS_server_method());
        SSL_CTX_use_certificate_chain_file(context, certificate->ChainFile().c_str());
        SSL_CTX_use_PrivateKey_file(context, certificate->KeyFile().c_str(), SSL_FILETYPE_PEM);
        tls = context;
    }
    socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    // The port stays 0, so the system chooses a free one, which getsockname then reports.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t length = sizeof address;
    if (::bind(socket, reinterpret_cast<sockaddr*>(&address), length) != 0 || ::listen(socket, 64) != 0)
        throw std::system_error(errno, std::generic_category(), "can't start a test server");
    ::getsockname(socket, reinterpret_cast<sockaddr*>(&address), &length);
    port = ntohs(address.sin_port);
    acceptor = std::thread([this] { Accept(); });
}

TcpServer::~TcpServer() {
    // Set before the shutdown wakes accept4, so that Accept sees it and returns.
    ending = true;
    ::shutdown(socket, SHUT_RDWR);
    acceptor.join();
    {
        std::lock_guard guard(lock);
        for (Connection* connection : open) connection->Abort();
    }
    // No thread is added after the acceptor has ended, so the list needs no lock here. Holding it
    // would block the connection threads, which take it to finish.
    for (auto& thread : threads) thread.join();
    ::close(socket);
    SSL_CTX_free(static_cast<SSL_CTX*>(tls));
}

void TcpServer::Accept() {
    for (;;) {
        int file = ::accept4(socket, nullptr, nullptr, SOCK_CLOEXEC);
        if (ending || file < 0) {
            if (file >= 0) ::close(file);
            return;
        }
        ++accepted;
        auto connection = std::make_shared<Connection>(*this, file);
        std::lock_guard guard(lock);
        open.push_back(connection.get());
        threads.emplace_back([this, connection = std::move(connection)]() mutable {
            if (connection->Greet()) serve(*connection);
            // The connection leaves the list before it is destroyed, both under the lock, so the
            // server's destructor can't abort one that no longer exists.
            std::lock_guard guard(lock);
            open.remove(connection.get());
            if (!connection->reset) connection->Goodbye();
            connection.reset();
        });
    }
}

}  // namespace Support
