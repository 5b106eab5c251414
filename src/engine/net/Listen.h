#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include <sys/types.h>

struct ssl_ctx_st;
struct ssl_st;

namespace Engine {

/// What a server proves itself with to clients on other machines. Connections are encrypted with it.
class ServerIdentity {
public:
    /// PEM files. Throws std::runtime_error when they can't be read or don't belong together. Files made below let in
    /// only clients who have the first one, others everybody.
    ServerIdentity(const std::filesystem::path& certificate, const std::filesystem::path& key);
    ~ServerIdentity();
    ServerIdentity(const ServerIdentity&) = delete;
    ServerIdentity& operator=(const ServerIdentity&) = delete;

private:
    friend class AcceptedStream;
    ssl_ctx_st* context;
};

/// Makes both files anew for the name or address under which clients know the server. They believe it, and it them,
/// once its owner has given them the first one, and nobody else. Throws when a file can't be written.
void MakeServerCertificate(const std::string& host, const std::filesystem::path& certificate,
                           const std::filesystem::path& key);
bool IsCertificateFor(const std::string& host, const std::filesystem::path& certificate);

/// The server's end of a connection, which never waits.
class AcceptedStream {
public:
    /// Takes over an open socket.
    AcceptedStream(int file, std::shared_ptr<const ServerIdentity> identity);
    ~AcceptedStream();
    AcceptedStream(const AcceptedStream&) = delete;
    AcceptedStream& operator=(const AcceptedStream&) = delete;

    int File() const { return file; }
    /// The client's, as a number like "192.168.1.5".
    const std::string& Address() const { return address; }
    // As recv() and send() tell it: -1 with EAGAIN in errno when nothing goes at the moment.
    ssize_t Receive(char* bytes, size_t count);
    ssize_t Send(std::string_view bytes);
    /// The client learns it at once.
    void End();

private:
    ssize_t ResultOf(int result);

    const int file;
    std::string address;
    const std::shared_ptr<const ServerIdentity> identity;
    ssl_st* tls = nullptr;
};

/// A client's place on a server that has only so many.
struct TakenPlace {
    std::string_view address;
    /// He has said something sensible.
    bool isKnown = false;
};
/// Who gives way to the next client when all places are taken, by his position: somebody of the address that has most
/// of them, best one who isn't known yet. So a crowd keeps out nobody but itself.
size_t WhoGivesWay(std::span<const TakenPlace> places);

/// A TCP port on which a server waits for clients.
class ListeningPort {
public:
    /// Port 0 takes a free one. Throws std::system_error when the address can't be had, and std::invalid_argument for
    /// one that other machines reach while there is no identity.
    ListeningPort(const std::string& address, uint16_t port, std::shared_ptr<const ServerIdentity> identity = nullptr);
    ~ListeningPort();
    ListeningPort(const ListeningPort&) = delete;
    ListeningPort& operator=(const ListeningPort&) = delete;

    /// For those who want to know when a client comes.
    int File() const { return file; }
    uint16_t Port() const;
    /// So many newcomers at once, then others have their turn: a crowd never ends.
    static constexpr int MostAtOnce = 16;
    /// The next client; null when nobody waits. Whoever comes while no more files can be opened is turned away.
    std::unique_ptr<AcceptedStream> Accept();
    /// Others can have the port at once.
    void Close();

private:
    const std::shared_ptr<const ServerIdentity> identity;
    const int file;
    int spare;
};

}  // namespace Engine
