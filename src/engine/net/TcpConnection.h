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
    TimeSpan timeout = TimeSpan::FromSeconds(10);  // for resolving, connecting and the TLS handshake
};

struct TcpError {
    enum Kind : uint8_t { None, Timeout, UnknownHost, ConnectFailed, Certificate, Lost };
    Kind kind = None;  // None: the other side closed in order
    std::string message;
};

/// Whether a host name or address is this machine itself, so that nobody listens in between.
bool IsThisMachine(std::string_view host);

/// Called on the world's NetworkThread, one at a time: keep them short, and post to the world what belongs to its main
/// thread.
struct TcpHandlers {
    std::function<void()> connected;
    std::function<void(std::string_view bytes)> received;
    std::function<void(const TcpError& error)> closed;  // once, also when connecting failed; nothing follows
};

/// A stream of bytes to a server, with TLS if asked. Any thread may use it.
class TcpConnection {
public:
    /// Begins to connect.
    TcpConnection(TcpOptions options, TcpHandlers handlers);
    /// Closes.
    ~TcpConnection();
    TcpConnection(const TcpConnection&) = delete;
    TcpConnection& operator=(const TcpConnection&) = delete;

    /// In the order of the calls; what is written before the connection stands waits for it.
    void Write(std::string_view bytes);
    /// What is written but not sent yet.
    size_t UnsentBytes() const;
    /// Once it returns no handler runs any more (except the one that calls it). Hold no lock that a handler takes.
    void Close();

private:
    std::shared_ptr<Detail::TcpLink> link;
};

}  // namespace Engine
