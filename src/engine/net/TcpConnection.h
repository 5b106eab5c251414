#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Time.h"
#include "engine/net/Tls.h"

namespace Engine {

namespace Detail {
class TcpLink;
}

struct TcpOptions {
    std::string host;
    int port = 0;
    bool useTls = false;
    TlsOptions tls;
    TimeSpan timeout = TimeSpan::FromSeconds(10);  // for name lookup, connecting and TLS handshake together
};

struct TcpError {
    enum Kind : uint8_t { None, Timeout, UnknownHost, ConnectFailed, Certificate, Lost };
    Kind kind = None;  // None means that the other side closed the connection normally
    std::string message;
};

/// Returns true for "localhost" and loopback addresses such as "127.0.0.1". Unencrypted traffic is safe there, because
/// it never leaves the computer.
bool IsThisMachine(std::string_view host);

/// Callbacks of a TcpConnection. They are called on the world's NetworkThread, one at a time. Keep them short, and use
/// World::Post for work that belongs on the main thread.
struct TcpHandlers {
    std::function<void()> connected;
    std::function<void(std::string_view bytes)> received;
    // Called once, even if connecting failed; always the last callback.
    std::function<void(const TcpError& error)> closed;
};

/// A TCP connection to a server, optionally encrypted with TLS. May be used from any thread.
class TcpConnection {
public:
    /// Starts to connect. The handlers report the result.
    TcpConnection(TcpOptions options, TcpHandlers handlers);
    /// Closes the connection, like Close.
    ~TcpConnection();
    TcpConnection(const TcpConnection&) = delete;
    TcpConnection& operator=(const TcpConnection&) = delete;

    /// Sends bytes in the order of the calls. If the connection isn't established yet, they are sent once it is.
    void Write(std::string_view bytes);
    /// Returns the number of bytes that were written but not sent yet.
    size_t UnsentBytes() const;
    /// Closes the connection after all written bytes are sent. Waits for a handler that is running (unless the handler
    /// itself calls this); afterwards none is called any more. Don't hold a lock that a handler needs.
    void Close();

private:
    std::shared_ptr<Detail::TcpLink> link;
};

}  // namespace Engine
