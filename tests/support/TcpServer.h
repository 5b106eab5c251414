#pragma once

#include <atomic>
#include <functional>
#include <list>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>

#include "support/TestCertificate.h"

namespace Support {

/// The server's end of a connection. Calls block, and fail once the client or the server has closed it.
class ServerConnection {
public:
    virtual ~ServerConnection() = default;
    /// Reads exactly this number of bytes, or fewer at the end of the stream.
    std::string Read(size_t length);
    /// Reads a line without its end, which may be LF or CRLF. Empty at the end of the stream.
    std::string ReadLine();
    virtual bool Write(std::string_view bytes) = 0;
    /// Aborts the connection, so that the client receives an error instead of a regular end.
    virtual void Reset() = 0;
    virtual bool ServerEnding() const = 0;

protected:
    virtual size_t ReadSome(char* bytes, size_t length) = 0;

private:
    std::string buffered;
};

/// A local server that runs a function for each connection, on a thread of its own. It closes the connection when the
/// function returns.
class TcpServer {
public:
    using Serve = std::function<void(ServerConnection&)>;

    /// If a certificate is given, the server uses TLS.
    explicit TcpServer(Serve serve, std::shared_ptr<TestCertificate> certificate = nullptr);
    /// Closes all connections.
    ~TcpServer();
    TcpServer(const TcpServer&) = delete;
    TcpServer& operator=(const TcpServer&) = delete;

    int Port() const { return port; }
    /// Returns the number of connections accepted so far.
    int Accepted() const { return accepted; }

private:
    class Connection;
    void Accept();

    Serve serve;
    std::shared_ptr<TestCertificate> certificate;
    void* tls = nullptr;
    int socket = -1;
    int port = 0;
    std::atomic<bool> ending{false};
    std::atomic<int> accepted{0};
    std::mutex lock;
    std::list<Connection*> open;
    std::list<std::thread> threads;
    std::thread acceptor;
};

}  // namespace Support
