/*
 * Moves one client's frames between its stream and the server. Send, Close and Answered may be
 * called from the main thread and post the real work to the network thread, where Move writes,
 * receives and renews the watch. Output waits in written under the lock until Write takes it into
 * sending. If too much is unanswered or unread, receiving pauses until Answered or a write makes
 * room. An empty handlers means that End has run.
 */
#include "libs/quenza/ServerSocket.h"

#include <cerrno>

#include <sys/epoll.h>

#include "engine/base/Log.h"

namespace Quenza::Detail {

ServerSocket::ServerSocket(std::unique_ptr<Engine::AcceptedStream> stream,
                           std::shared_ptr<Engine::NetworkThread> thread)
    : stream(std::move(stream)), thread(std::move(thread)) {}

void ServerSocket::Post(void (ServerSocket::*action)()) {
    thread->Post([self = shared_from_this(), action] { (self.get()->*action)(); });
}

void ServerSocket::Serve(Handlers value) {
    handlers = std::move(value);
    Move();
}

void ServerSocket::Send(const quenza::Frame& frame) {
    /// Bytes. A client that reads its data never gets this far behind.
    constexpr size_t MostUnsent = 16 << 20;
    std::string bytes = Wrap(frame);
    bool first;
    {
        std::lock_guard guard(lock);
        if (closing) return;
        if (written.size() > MostUnsent) return Post(&ServerSocket::End);
        // If written isn't empty, a Move is already on its way or the socket is watched for
        // writing, so another post isn't needed.
        first = written.empty();
        first ? void(written = std::move(bytes)) : void(written += bytes);
    }
    if (first) Post(&ServerSocket::Move);
}

void ServerSocket::Close() {
    constexpr auto LongestGoodbye = Engine::TimeSpan(5 * Engine::TimeSpan::TicksPerSecond);
    {
        std::lock_guard guard(lock);
        // Queued bytes still go out: Write returns false once nothing is left, and Move then ends
        // the connection. The timer ends it if the client doesn't read.
        if (std::exchange(closing, true)) return;
    }
    Post(&ServerSocket::Move);
    thread->PostAfter(LongestGoodbye, [weak = weak_from_this()] {
        if (auto self = weak.lock()) self->End();
    });
}

void ServerSocket::Answered(size_t bytes) {
    --unanswered;
    unansweredBytes -= bytes;
    if (paused.exchange(false)) Post(&ServerSocket::Move);
}

void ServerSocket::End() {
    if (!handlers) return;
    thread->Unwatch(stream->File());
    stream->End();
    // Taken out first, so a nested End returns at once.
    const auto last = std::exchange(handlers, std::nullopt);
    last->closed();
}

void ServerSocket::Move() {
    if (!handlers) return;
    if (!Write()) return End();
    Receive();
    if (!handlers) return;
    if (!Write()) return End();
    // Answered may run between Receive's busy check and its setting of paused, and then finds
    // nothing to resume. This second look keeps the connection from staying paused with no one to
    // wake it.
    if (paused && !IsBusy() && paused.exchange(false)) Post(&ServerSocket::Move);
    const uint32_t wanted = (paused ? 0 : uint32_t(EPOLLIN)) | (sent < sending.size() ? uint32_t(EPOLLOUT) : 0);
    thread->Watch(stream->File(), wanted, [weak = weak_from_this()](uint32_t events) {
        const auto self = weak.lock();
        if (self && events & (EPOLLERR | EPOLLHUP)) return self->End();
        if (self) self->Move();
    });
}

bool ServerSocket::IsBusy() {
    constexpr int MostUnanswered = 8;  // low, because each answer may be long
    constexpr size_t MostUnansweredBytes = 64 << 10, MostUnread = 1 << 20;
    std::lock_guard guard(lock);
    // Tested before a frame is taken, so a single frame of 100 KiB still gets through and then
    // holds up the next ones.
    return unanswered >= MostUnanswered || unansweredBytes > MostUnansweredBytes ||
           sending.size() - sent + written.size() > MostUnread;
}

void ServerSocket::Receive() {
    constexpr int MostPieces = 4;
    char bytes[16 * 1024];
    paused = false;
    // Frames left in the reader by a pause are taken before new bytes are read.
    for (int pieces = 0; TakeFrames(); ++pieces) {
        if (IsBusy()) return void(paused = true);
        if (pieces == MostPieces) return Post(&ServerSocket::Move);  // gives other clients a chance
        const ssize_t count = stream->Receive(bytes, sizeof bytes);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0 && errno == EAGAIN) return;
        if (count <= 0) return End();
        reader.Add({bytes, size_t(count)});
    }
}

bool ServerSocket::TakeFrames() {
    try {
        while (handlers && !IsBusy()) {
            auto frame = reader.Next();
            if (!frame) break;
            Take(std::move(*frame));
        }
    } catch (const std::runtime_error& error) {
        Engine::Log(Engine::LogLevel::Warning, std::string("A client sent ") + error.what());
        End();
    }
    return handlers.has_value();
}

void ServerSocket::Take(quenza::Frame frame) {
    lastHeard = std::chrono::steady_clock::now();
    if (frame.kind() == quenza::Frame::HEARTBEAT) return greeted && !BeatsTooOften() ? Send({}) : End();
    if (frame.kind() == quenza::Frame::HELLO) {
        greeted = true;
        reader.SetLongest(LongestFromClient);
    }
    // Counted before the handover, because the main thread may call Answered right away.
    ++unanswered;
    unansweredBytes += frame.body().size();
    handlers->received(std::move(frame));
}

/// Heartbeats are the only frames that cost a client little but keep the shared thread busy, so their number is
/// limited.
bool ServerSocket::BeatsTooOften() {
    constexpr int MostInASecond = 30;  // clients send one every few seconds, but delayed ones may arrive together
    // The count restarts when more than a second has passed since the window began; the 31st
    // heartbeat within it ends the connection.
    if (lastHeard - countedSince > std::chrono::seconds(1)) countedSince = lastHeard, beats = 0;
    return ++beats > MostInASecond;
}

bool ServerSocket::Write() {
    for (;;) {
        if (sent == sending.size()) {
            std::lock_guard guard(lock);
            // Taken out under the lock, so that the sending itself doesn't block callers of Send.
            sending = std::exchange(written, {});
            sent = 0;
            if (sending.empty()) return !closing;
        }
        const ssize_t count = stream->Send(std::string_view(sending).substr(sent));
        if (count < 0 && errno == EINTR) continue;
        // EAGAIN keeps the remainder for a later Move; other errors end the connection.
        if (count < 0) return errno == EAGAIN;
        sent += size_t(count);
    }
}

}  // namespace Quenza::Detail
