/*
 * Checks the listening side in a single thread. ChangedGame plays a TLS client through OpenSSL
 * directly, and the test takes turns between its steps and Receive on the accepted connection. The
 * last test leaves no file descriptors for a new port and expects the system's error.
 */
#include "engine/net/Listen.h"

#include <cerrno>

#include <arpa/inet.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <openssl/ssl.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include "support/TemporaryFolder.h"

using namespace Engine;

namespace {

/// A client that speaks TLS without the game's own code, so that it can misbehave.
class ChangedGame {
public:
    ChangedGame(uint16_t port, const std::filesystem::path& certificate) : context(SSL_CTX_new(TLS_client_method())) {
        // The system completes the connection by itself, so connect returns before the server
        // calls Accept in the same thread.
        sockaddr_in server{.sin_family = AF_INET, .sin_port = htons(port)};
        server.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        ::connect(file, reinterpret_cast<sockaddr*>(&server), sizeof server);
        SSL_CTX_use_certificate_file(context, certificate.c_str(), SSL_FILETYPE_PEM);
        SSL_CTX_use_PrivateKey_file(context, certificate.c_str(), SSL_FILETYPE_PEM);
        tls = SSL_new(context);
        SSL_set_fd(tls, file);
    }
    ~ChangedGame() {
        SSL_free(tls);
        SSL_CTX_free(context);
        ::close(file);
    }
    /// Does one step of the TLS handshake without waiting. Returns true if the handshake is complete.
    bool Greet() {
        // Both ends share a thread, so a blocking SSL_connect would wait for ever for a server
        // that can't run. The old flags come back for the later writes.
        const int flags = ::fcntl(file, F_GETFL);
        ::fcntl(file, F_SETFL, flags | O_NONBLOCK);
        const bool done = SSL_connect(tls) == 1;
        ::fcntl(file, F_SETFL, flags);
        return done;
    }
    void ChangeKeys() {
        // This just marks the update; the handshake call sends it. The other side isn't asked to
        // renew its own keys.
        SSL_key_update(tls, SSL_KEY_UPDATE_NOT_REQUESTED);
        SSL_do_handshake(tls);
    }
    void Say(std::string_view text) { SSL_write(tls, text.data(), int(text.size())); }

private:
    const int file = ::socket(AF_INET, SOCK_STREAM, 0);
    SSL_CTX* context;
    SSL* tls;
};

TEST(ListenTest, AClientThatOnlyRenewsItsKeysDoesNotBlockOthers) {
    const Support::TemporaryFolder folder;
    const std::filesystem::path certificate = folder / "server.crt", key = folder / "server.key";
    MakeServerCertificate({"127.0.0.1"}, certificate, key);
    ListeningPort port("127.0.0.1", 0, std::make_shared<ServerIdentity>(certificate, key));
    ChangedGame eve(port.Port(), certificate);
    const auto accepted = port.Accept();
    ASSERT_TRUE(accepted);
    char bytes[100];
    for (int step = 0; step < 1000 && !eve.Greet(); ++step) accepted->Receive(bytes, sizeof bytes);
    constexpr int Changes = 50;
    for (int i = 0; i < Changes; ++i) eve.ChangeKeys();
    eve.Say("x");
    int turns = 0;
    while (turns < 10'000 && accepted->Receive(bytes, sizeof bytes) < 0 && errno == EAGAIN) ++turns;
    // With 50 updates before the x, at least 50 empty returns show that Receive doesn't work
    // through them all in one call.
    EXPECT_GE(turns, Changes);
    EXPECT_LT(turns, 10'000);
}

TEST(ListenTest, ThrowsIfTooManyFilesAreOpen) {
    rlimit before;
    ::getrlimit(RLIMIT_NOFILE, &before);
    // Descriptors 0 to 2 are normally taken, so a limit of 3 leaves none. Keeping the hard limit
    // lets the old value be restored.
    const rlimit none{3, before.rlim_max};
    ::setrlimit(RLIMIT_NOFILE, &none);
    std::error_code error;
    try {
        ListeningPort port("127.0.0.1", 0);
    } catch (const std::system_error& failure) {
        error = failure.code();
    }
    ::setrlimit(RLIMIT_NOFILE, &before);
    EXPECT_EQ(error, std::errc::too_many_files_open);
}

}  // namespace
