#include "libs/quenza/ServerSocket.h"

#include <cerrno>

#include <sys/epoll.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/base/Log.h"

namespace Quenza::Detail {

ServerSocket::ServerSocket(int file, std::shared_ptr<Engine::NetworkThread> thread)
    : file(file), thread(std::move(thread)) {}

ServerSocket::~ServerSocket() {
    ::close(file);
}

void ServerSocket::Post(void (ServerSocket::*action)()) {
    thread->Post([self = shared_from_this(), action] { (self.get()->*action)(); });
}

void ServerSocket::Serve(Handlers value) {
    handlers = std::move(value);
    Move();
}

void ServerSocket::Send(const quenza::Frame& frame) {
    const std::string bytes = Wrap(frame);
    bool first;
    {
        std::lock_guard guard(lock);
        if (closing) return;
        first = written.empty();
        written += bytes;
    }
    if (first) Post(&ServerSocket::Move);
}

void ServerSocket::Close() {
    constexpr auto LongestGoodbye = Engine::TimeSpan(5 * Engine::TimeSpan::TicksPerSecond);
    {
        std::lock_guard guard(lock);
        if (std::exchange(closing, true)) return;
    }
    Post(&ServerSocket::Move);
    thread->PostAfter(LongestGoodbye, [weak = weak_from_this()] {
        if (auto self = weak.lock()) self->End();
    });
}

void ServerSocket::End() {
    if (!handlers) return;
    thread->Unwatch(file);
    ::shutdown(file, SHUT_RDWR);
    const auto last = std::exchange(handlers, std::nullopt);
    last->closed();
}

void ServerSocket::Move() {
    if (!handlers) return;
    Receive();
    if (!handlers) return;
    if (!Write()) return End();
    const uint32_t wanted = EPOLLIN | (sent < sending.size() ? uint32_t(EPOLLOUT) : 0);
    thread->Watch(file, wanted, [weak = weak_from_this()](uint32_t) {
        if (auto self = weak.lock()) self->Move();
    });
}

void ServerSocket::Receive() {
    char bytes[16 * 1024];
    for (;;) {
        const ssize_t count = ::recv(file, bytes, sizeof bytes, MSG_DONTWAIT);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0 && errno == EAGAIN) return;
        if (count <= 0) return End();
        reader.Add({bytes, size_t(count)});
        try {
            while (auto frame = reader.Next()) {
                Take(std::move(*frame));
                if (!handlers) return;
            }
        } catch (const std::runtime_error& error) {
            Engine::Log(Engine::LogLevel::Warning, std::string("A client sent ") + error.what());
            return End();
        }
        if (size_t(count) < sizeof bytes) return;
    }
}

void ServerSocket::Take(quenza::Frame frame) {
    lastHeard = std::chrono::steady_clock::now();
    if (frame.kind() == quenza::Frame::HEARTBEAT) return Send(frame);
    if (frame.kind() == quenza::Frame::HELLO) reader.SetLongest(LongestFromClient);
    handlers->received(std::move(frame));
}

bool ServerSocket::Write() {
    for (;;) {
        if (sent == sending.size()) {
            std::lock_guard guard(lock);
            sending = std::exchange(written, {});
            sent = 0;
            if (sending.empty()) return !closing;
        }
        const ssize_t count = ::send(file, sending.data() + sent, sending.size() - sent, MSG_DONTWAIT | MSG_NOSIGNAL);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) return errno == EAGAIN;
        sent += size_t(count);
    }
}

}  // namespace Quenza::Detail
