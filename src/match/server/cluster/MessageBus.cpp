/*
 * Turns NATS messages into calls with answers, without blocking the thread that polls. An outgoing
 * call gets its own answer subject, is sent at once or as soon as the connection is back, and
 * stays in a list until Poll finds an answer, a missing receiver, the deadline or a closed
 * connection. Incoming calls are taken from one subscription in Poll, handed to the handler, and
 * answered with either a reply or an "Error" header. The library's threads touch only the two
 * flags in Link.
 */
#include "match/server/cluster/MessageBus.h"

#include <atomic>

#include <nats/nats.h>

#include "engine/net/WebRequest.h"
#include "engine/world/World.h"

namespace NQuenza {
namespace {

void Check(natsStatus status) {
    if (status != NATS_OK) throw std::runtime_error(natsStatus_GetText(status));
}

/// State of a connection, as reported by the library's threads. The library itself must not be asked: while it tries to
/// reconnect, all its functions block.
struct Link {
    // Atomic because the library's threads write them while the bus reads them. connected starts
    // as true: the first connection is made in the constructor, which throws on failure, and
    // HandleReconnected reports only later ones.
    std::atomic<bool> connected = true, closed = false;
};
/// The library holds a reference of its own and releases it after reporting that the connection is closed.
using SharedLink = std::shared_ptr<Link>;

void HandleDisconnected(natsConnection*, void* link) {
    (*static_cast<SharedLink*>(link))->connected = false;
}
void HandleReconnected(natsConnection*, void* link) {
    (*static_cast<SharedLink*>(link))->connected = true;
}
void HandleClosed(natsConnection*, void* link) {
    // Takes over the library's reference and frees it on return, so no callback may use it after
    // this one.
    const std::unique_ptr<SharedLink> ended(static_cast<SharedLink*>(link));
    (*ended)->connected = false;
    (*ended)->closed = true;
}

struct DestroyNats {
    void operator()(natsOptions* options) const { natsOptions_Destroy(options); }
    void operator()(natsMsg* message) const { natsMsg_Destroy(message); }
    void operator()(natsSubscription* subscription) const { natsSubscription_Destroy(subscription); }
};
template <class T>
using Owned = std::unique_ptr<T, DestroyNats>;

Owned<natsOptions> MakeOptions(const NatsConfig& config) {
    natsOptions* made = nullptr;
    Check(natsOptions_Create(&made));
    Owned<natsOptions> options(made);
    Check(natsOptions_SetURL(made, config.endpoint.c_str()));
    Check(natsOptions_SetTimeout(made, config.connectionTimeoutMs));
    Check(natsOptions_SetMaxReconnect(made, config.maxReconnectionAttempts));
    Check(natsOptions_SetReconnectWait(made, config.reconnectWaitInMs));
    // The library takes one jitter for plain connections and one for TLS; both get the same value.
    Check(natsOptions_SetReconnectJitter(made, config.reconnectJitterInMs, config.reconnectJitterInMs));
    Check(natsOptions_SetReconnectBufSize(made, config.reconnectBufSize));
    // With the defaults, a ping each second and two allowed unanswered, a silent connection is
    // given up after about three seconds.
    Check(natsOptions_SetPingInterval(made, config.pingIntervalInMs));
    Check(natsOptions_SetMaxPingsOut(made, config.maxPingsOut));
    return options;
}

Owned<natsMsg> MakeMessage(const std::string& subject, const std::string& replyTo, std::string_view bytes) {
    natsMsg* message = nullptr;
    Check(natsMsg_Create(&message, subject.c_str(), replyTo.empty() ? nullptr : replyTo.c_str(), bytes.data(),
                         int(bytes.size())));
    return Owned<natsMsg>(message);
}

/// Null if nothing has arrived.
Owned<natsMsg> Next(natsSubscription* subscription) {
    natsMsg* message = nullptr;
    // A timeout of 0 returns at once, so polling never waits. The status is dropped because an
    // empty result already says that there is nothing to handle.
    natsSubscription_NextMsg(&message, subscription, 0);
    return Owned<natsMsg>(message);
}

// Gives an empty string for a missing header, so callers can't tell it from an empty one.
std::string Header(natsMsg* message, const char* name) {
    const char* value = nullptr;
    return natsMsgHeader_Get(message, name, &value) == NATS_OK ? value : "";
}

std::string Bytes(natsMsg* message) {
    return {natsMsg_GetData(message), size_t(natsMsg_GetDataLength(message))};
}

}  // namespace

struct MessageBus::Connection {
    const SharedLink link = std::make_shared<Link>();
    natsConnection* nats = nullptr;
    Owned<natsSubscription> calls;
    /// Subscriptions of finished calls. They are destroyed while connected, because destroying them can block
    /// otherwise.
    std::vector<Owned<natsSubscription>> unused;
    // Number of handlers now running. It lives here and not in the bus because Answer can outlast
    // the bus and still has to count down.
    int serving = 0;
    int maxPendingMessages;

    explicit Connection(const NatsConfig& config) : maxPendingMessages(config.maxPendingMessages) {
        const auto options = MakeOptions(config);
        auto told = std::make_unique<SharedLink>(link);
        Check(natsOptions_SetDisconnectedCB(options.get(), HandleDisconnected, told.get()));
        Check(natsOptions_SetReconnectedCB(options.get(), HandleReconnected, told.get()));
        Check(natsOptions_SetClosedCB(options.get(), HandleClosed, told.get()));
        Check(natsConnection_Connect(&nats, options.get()));
        // Only now does HandleClosed own the reference. If anything above throws, told still frees
        // it.
        told.release();
    }
    ~Connection() {
        // Subscriptions belong to the connection, so they go before it.
        unused.clear();
        calls.reset();
        natsConnection_Destroy(nats);
    }
    Owned<natsSubscription> Subscribe(const std::string& subject) {
        natsSubscription* subscription = nullptr;
        Check(natsConnection_SubscribeSync(&subscription, nats, subject.c_str()));
        // Messages beyond this number are dropped by the library until the queue is read.
        Check(natsSubscription_SetPendingLimits(subscription, maxPendingMessages, -1));  // no limit on bytes
        return Owned<natsSubscription>(subscription);
    }
    void Publish(const Owned<natsMsg>& message) { Check(natsConnection_PublishMsg(nats, message.get())); }
};

/// A call that waits for its answer. It has an answer subject of its own, because NATS reports a missing receiver only
/// through the state of that subject.
struct MessageBus::WaitingCall {
    double deadline;
    std::string inbox;
    Owned<natsMsg> unsent;  // null once it was sent
    Owned<natsSubscription> answers;
    Engine::TaskSource<std::string> answer;

    template <class Failure>
    void Fail(const char* reason) const {
        answer.Fail(std::make_exception_ptr(Failure(reason)));
    }
};

MessageBus::MessageBus(const NatsConfig& config) : config(config), connection(std::make_shared<Connection>(config)) {}

MessageBus::~MessageBus() {
    // Skipped while disconnected, because the library's functions would block until the
    // reconnection ends.
    if (Connected()) natsConnection_FlushTimeout(connection->nats, config.serverShutdownDeadlineMs);
    for (auto& call : waiting) call->answer.Cancel();
}

bool MessageBus::Connected() const {
    return connection->link->connected;
}

bool MessageBus::Closed() const {
    return connection->link->closed;
}

int64_t MessageBus::MaxPayload() const {
    return natsConnection_GetMaxPayload(connection->nats);
}

Engine::Task<std::string> MessageBus::Call(const std::string& subject, const std::string& route, std::string_view bytes,
                                           const std::string& matchId) {
    auto call = std::make_unique<WaitingCall>();
    // Counts from the call and not from the sending, so time spent waiting for a connection uses
    // it up: a call made at 12 s with 5000 ms ends at 17 s.
    call->deadline = Engine::World::Current().Time().UnscaledNow() + config.requestTimeoutMs / 1000.0;
    auto answer = call->answer.GetTask();
    try {
        natsInbox* name = nullptr;
        Check(natsInbox_Create(&name));
        call->inbox = name;
        natsInbox_Destroy(name);
        call->unsent = MakeMessage(subject, call->inbox, bytes);
        Check(natsMsgHeader_Set(call->unsent.get(), "Route", route.c_str()));
        if (!matchId.empty()) {
            // Escaped so that the id can't contain characters that would break a header, such as
            // line breaks.
            Check(natsMsgHeader_Set(call->unsent.get(), "Match", Engine::EscapeUrl(matchId).c_str()));
        }
        // If sending throws here, the call fails at once as NotDelivered and never enters the
        // waiting list.
        if (Connected()) Send(*call);
        waiting.push_back(std::move(call));
    } catch (const std::exception& error) {
        call->Fail<NotDelivered>(error.what());
    }
    return answer;
}

void MessageBus::Send(WaitingCall& call) {
    // Subscribes before publishing, or a fast answer could arrive with nobody listening. The
    // subscription may exist already if an earlier attempt failed while publishing.
    if (!call.answers) call.answers = connection->Subscribe(call.inbox);
    connection->Publish(call.unsent);
    // Cleared only after publishing succeeded, so a failed attempt leaves the message for the next
    // Poll.
    call.unsent.reset();
}

void MessageBus::Serve(const std::string& subject, CallHandler given) {
    handler = std::move(given);
    connection->calls = connection->Subscribe(subject);
}

void MessageBus::Poll() {
    std::erase_if(waiting, [this](auto& call) {
        if (!Finish(*call)) return false;
        // Set aside and not destroyed here, since the connection may be down.
        if (call->answers) connection->unused.push_back(std::move(call->answers));
        return true;
    });
    if (Connected()) connection->unused.clear();
    if (handler) TakeCalls();
}

bool MessageBus::Finish(WaitingCall& call) {
    if (call.unsent && Connected()) {
        try {
            Send(call);
        } catch (const std::exception&) {  // the connection is lost again
        }
    }
    natsMsg* message = nullptr;
    // Without a subscription nothing can have arrived, which is treated like an empty queue, so
    // that the deadline is still checked below.
    const natsStatus status = call.answers ? natsSubscription_NextMsg(&message, call.answers.get(), 0) : NATS_TIMEOUT;
    const Owned<natsMsg> answer(message);
    if (answer) {
        if (std::string error = Header(message, "Error"); !error.empty()) {
            call.Fail<NotDone>(error.c_str());
        } else {
            call.answer.Complete(Bytes(message));
        }
    } else if (status == NATS_NO_RESPONDERS) {
        call.Fail<ServerGone>("The server is gone");
    } else if (!Closed() && Engine::World::Current().Time().UnscaledNow() < call.deadline) {
        return false;
    } else if (call.unsent) {
        call.Fail<NotDelivered>("There is no connection to the message bus");
    } else {
        call.Fail<NotAnswered>("The server did not answer in time");
    }
    return true;
}

// Stops at the limit of running handlers. Further calls stay in the subscription's queue until a
// later Poll finds a free place.
void MessageBus::TakeCalls() {
    while (connection->serving < config.serverMaxNumberOfRpcs) {
        auto message = Next(connection->calls.get());
        if (!message) return;
        const char* replyTo = natsMsg_GetReply(message.get());
        // A message without a reply subject is dropped without running the handler. The task isn't
        // awaited, so several calls can be in progress together.
        if (replyTo) Answer(connection, handler, replyTo, Header(message.get(), "Route"), Bytes(message.get()));
    }
}

// Takes its arguments by value because they must survive the handler's suspensions, even if the
// bus is destroyed meanwhile.
Engine::Task<> MessageBus::Answer(std::shared_ptr<Connection> connection, CallHandler handler, std::string replyTo,
                                  std::string route, std::string bytes) {
    std::string error;
    ++connection->serving;
    try {
        std::string reply = co_await handler(std::move(route), std::move(bytes));
        connection->Publish(MakeMessage(replyTo, {}, reply));
    } catch (const std::exception& failure) {
        // Only noted here, because the error reply is sent after the place is freed. A failure to
        // publish the reply lands here too.
        error = failure.what();
    }
    --connection->serving;
    if (error.empty()) co_return;
    auto message = MakeMessage(replyTo, {}, {});
    Check(natsMsgHeader_Set(message.get(), "Error", error.c_str()));
    connection->Publish(message);
}

}  // namespace NQuenza
