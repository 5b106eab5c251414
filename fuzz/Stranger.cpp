/*
 * Connects the fuzzer's entry point to the Read function of each fuzz program, and implements the
 * small TCP client that some of them use. The client ignores failed calls, since a lost connection
 * shows up later in IsConnected.
 */
#include "fuzz/Stranger.h"

#include <cerrno>
#include <cstdint>
#include <string>

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/base/Log.h"

Stranger::Stranger(int port) : file(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    const sockaddr_in server{
        .sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    ::connect(file, reinterpret_cast<const sockaddr*>(&server), sizeof server);
}

Stranger::~Stranger() {
    const linger atOnce{.l_onoff = 1, .l_linger = 0};
    ::setsockopt(file, SOL_SOCKET, SO_LINGER, &atOnce, sizeof atOnce);
    ::close(file);
}

// MSG_NOSIGNAL keeps a closed connection from ending the process with SIGPIPE. MSG_DONTWAIT drops
// what doesn't fit instead of blocking.
void Stranger::Send(std::string_view bytes) const {
    ::send(file, bytes.data(), bytes.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
}

void Stranger::SayNoMore() const {
    ::shutdown(file, SHUT_WR);
}

bool Stranger::IsConnected() const {
    char answer[16 << 10];
    for (;;) {
        const ssize_t count = ::recv(file, answer, sizeof answer, MSG_DONTWAIT);
        // EAGAIN means that nothing is left to read while the connection is still open. Other
        // errors, such as a reset, count as closed.
        if (count < 0) return errno == EAGAIN || errno == EINTR;
        if (count == 0) return false;
    }
}

namespace {
struct Silence final : Engine::LogSink {
    void Write(Engine::LogLevel, std::string_view) override {}
};
}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    // Static, because the thread keeps the pointer to the sink after this call returns.
    static Silence silence;
    Engine::SetThreadLogSink(&silence);
    Read({reinterpret_cast<const char*>(data), size});
    return 0;
}
