#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include <sys/types.h>

struct ssl_ctx_st;
struct ssl_st;

namespace Engine {

/// A server's certificate and private key, for encrypted connections. Clients recognise the server by its certificate.
class ServerIdentity {
public:
    /// Loads two PEM files. If they were created by MakeServerCertificate, only clients that have the certificate file
    /// can connect; otherwise everyone can. Throws std::runtime_error if the files can't be read or don't match.
    ServerIdentity(const std::filesystem::path& certificate, const std::filesystem::path& key);
    ~ServerIdentity();
    ServerIdentity(const ServerIdentity&) = delete;
    ServerIdentity& operator=(const ServerIdentity&) = delete;

private:
    friend class AcceptedStream;
    ssl_ctx_st* context;
};

/// Creates the certificate file and the key file for a server that clients reach by the given host names or addresses.
/// The certificate file also holds a key for the players: give it to everyone who may connect, and to nobody else.
/// Throws if a file can't be written.
void MakeServerCertificate(const std::vector<std::string>& hosts, const std::filesystem::path& certificate,
                           const std::filesystem::path& key);
/// Returns true if the certificate is valid for this host name or address.
bool IsCertificateFor(const std::string& host, const std::filesystem::path& certificate);

/// Returns the address that this machine has in the network through which it reaches the given IP address. That is the
/// same address if it belongs to this machine. Empty if there is no such network. Sends nothing.
std::string OwnAddressTowards(const std::string& address);

/// The server's end of a TCP connection. Its functions never block.
class AcceptedStream {
public:
    /// Takes ownership of an open socket. Encrypts the connection if there is an identity.
    AcceptedStream(int file, std::shared_ptr<const ServerIdentity> identity);
    ~AcceptedStream();
    AcceptedStream(const AcceptedStream&) = delete;
    AcceptedStream& operator=(const AcceptedStream&) = delete;

    int File() const { return file; }
    /// IP address of the client, such as "192.168.1.5".
    const std::string& Address() const { return address; }
    /// IP address of this machine that the client has called.
    const std::string& CalledAddress() const { return calledAddress; }
    // These return the same as recv() and send(): the number of bytes, 0 if the client has closed the connection, or -1
    // with the reason in errno. EAGAIN means: try again later.
    ssize_t Receive(char* bytes, size_t count);
    ssize_t Send(std::string_view bytes);
    /// Closes the connection.
    void End();

private:
    ssize_t ResultOf(int result);

    const int file;
    const std::string address, calledAddress;
    const std::shared_ptr<const ServerIdentity> identity;
    ssl_st* tls = nullptr;
};

/// One of a server's connections, for WhoGivesWay.
struct TakenPlace {
    std::string_view address;
    /// True once the client has sent a valid request.
    bool isKnown = false;
};
/// Chooses which connection to close if a server has reached its limit and another client arrives. Returns the index of
/// a client from the address with the most connections, preferably one that hasn't sent a valid request yet. This
/// prevents a single address from locking out other clients.
size_t WhoGivesWay(std::span<const TakenPlace> places);
/// Does the same for clients that stay connected. Returns nothing if the newcomer from this address has to be refused:
/// a client that has sent a valid request gives way only if its address has more connections than the newcomer's,
/// counting the new one. Otherwise, clients that connect again would replace each other endlessly.
std::optional<size_t> WhoGivesWayTo(std::string_view newcomer, std::span<const TakenPlace> places);

/// A TCP port on which a server waits for clients.
class ListeningPort {
public:
    /// Starts listening; port 0 chooses a free one. Throws std::system_error if the port can't be opened, and
    /// std::invalid_argument if other computers can reach the address but there is no identity.
    ListeningPort(const std::string& address, uint16_t port, std::shared_ptr<const ServerIdentity> identity = nullptr);
    ~ListeningPort();
    ListeningPort(const ListeningPort&) = delete;
    ListeningPort& operator=(const ListeningPort&) = delete;

    /// File descriptor to wait on: it becomes readable when a client connects.
    int File() const { return file; }
    uint16_t Port() const;
    /// Accept at most this many clients in a row, so that a flood of them doesn't delay everything else.
    static constexpr int MostAtOnce = 16;
    /// Returns the next client; null if none is waiting. If the system can't open more files, waiting clients are
    /// disconnected.
    std::unique_ptr<AcceptedStream> Accept();
    /// Stops listening. Another program can use the port at once.
    void Close();

private:
    const std::shared_ptr<const ServerIdentity> identity;
    const int file;
    int spare;
    /// True if the log says that the system can't open more files.
    bool hasToldOfShortage = false;
};

}  // namespace Engine
