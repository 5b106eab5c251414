#include "match/server/cluster/MessageBus.h"

#include <nats/nats.h>

#include "engine/base/Format.h"
#include "engine/world/World.h"

namespace NQuenza {
namespace {

void Check(natsStatus status) {
    if (status != NATS_OK) throw std::runtime_error(natsStatus_GetText(status));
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
    Check(natsOptions_SetReconnectJitter(made, config.reconnectJitterInMs, config.reconnectJitterInMs));
    Check(natsOptions_SetReconnectBufSize(made, config.reconnectBufSize));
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

/// Null when nothing has arrived.
Owned<natsMsg> Next(natsSubscription* subscription) {
    natsMsg* message = nullptr;
    natsSubscription_NextMsg(&message, subscription, 0);
    return Owned<natsMsg>(message);
}

std::string Header(natsMsg* message, const char* name) {
    const char* value = nullptr;
    return natsMsgHeader_Get(message, name, &value) == NATS_OK ? value : "";
}

std::string Bytes(natsMsg* message) {
    return {natsMsg_GetData(message), size_t(natsMsg_GetDataLength(message))};
}

}  // namespace

struct MessageBus::Connection {
    natsConnection* nats = nullptr;
    std::string inbox;  // answers come to its subjects 1, 2, 3, …
    Owned<natsSubscription> answers, calls;
    int serving = 0;
    int maxPendingMessages;

    explicit Connection(const NatsConfig& config) : maxPendingMessages(config.maxPendingMessages) {
        Check(natsConnection_Connect(&nats, MakeOptions(config).get()));
        natsInbox* name = nullptr;
        Check(natsInbox_Create(&name));
        inbox = std::string(name) + ".";
        natsInbox_Destroy(name);
        answers = Subscribe(inbox + "*");
    }
    ~Connection() {
        answers.reset();
        calls.reset();
        natsConnection_Destroy(nats);
    }
    Owned<natsSubscription> Subscribe(const std::string& subject) {
        natsSubscription* subscription = nullptr;
        Check(natsConnection_SubscribeSync(&subscription, nats, subject.c_str()));
        Check(natsSubscription_SetPendingLimits(subscription, maxPendingMessages, -1));  // however long they are
        return Owned<natsSubscription>(subscription);
    }
    void Publish(const Owned<natsMsg>& message) { Check(natsConnection_PublishMsg(nats, message.get())); }
};

MessageBus::MessageBus(const NatsConfig& config) : config(config), connection(std::make_shared<Connection>(config)) {}

MessageBus::~MessageBus() {
    if (natsConnection_Status(connection->nats) == NATS_CONN_STATUS_CONNECTED) {
        natsConnection_FlushTimeout(connection->nats, config.serverShutdownDeadlineMs);
    }
    for (auto& [number, call] : waiting) call.answer.Cancel();
}

bool MessageBus::Closed() const {
    return natsConnection_IsClosed(connection->nats);
}

int64_t MessageBus::MaxPayload() const {
    return natsConnection_GetMaxPayload(connection->nats);
}

Engine::Task<std::string> MessageBus::Call(const std::string& subject, const std::string& route,
                                           std::string_view bytes) {
    WaitingCall call{{}, Engine::World::Current().Time().UnscaledNow() + config.requestTimeoutMs / 1000.0};
    try {
        auto message = MakeMessage(subject, connection->inbox + std::to_string(++calls), bytes);
        Check(natsMsgHeader_Set(message.get(), "Route", route.c_str()));
        connection->Publish(message);
        waiting.emplace(calls, call);
    } catch (const std::exception& error) {
        call.answer.Fail(std::make_exception_ptr(NotDelivered(error.what())));
    }
    return call.answer.GetTask();
}

void MessageBus::Serve(const std::string& subject, CallHandler given) {
    handler = std::move(given);
    connection->calls = connection->Subscribe(subject);
}

void MessageBus::Poll() {
    HandleAnswers();
    EndLateCalls();
    if (handler) TakeCalls();
}

void MessageBus::HandleAnswers() {
    while (auto message = Next(connection->answers.get())) {
        std::string_view subject = natsMsg_GetSubject(message.get());
        auto number = Engine::ParseInteger<uint64_t>(subject.substr(connection->inbox.size()));
        auto call = waiting.extract(number.value_or(0));
        if (call.empty()) continue;  // too late
        const auto& answer = call.mapped().answer;
        if (natsMsg_IsNoResponders(message.get())) {
            answer.Fail(std::make_exception_ptr(NotDelivered("The server is gone")));
        } else if (std::string error = Header(message.get(), "Error"); !error.empty()) {
            answer.Fail(error);
        } else {
            answer.Complete(Bytes(message.get()));
        }
    }
}

void MessageBus::EndLateCalls() {
    const double now = Engine::World::Current().Time().UnscaledNow();
    while (!waiting.empty() && (waiting.begin()->second.deadline <= now || Closed())) {
        waiting.extract(waiting.begin()).mapped().answer.Fail("The server did not answer in time");
    }
}

void MessageBus::TakeCalls() {
    while (connection->serving < config.serverMaxNumberOfRpcs) {
        auto message = Next(connection->calls.get());
        if (!message) return;
        const char* replyTo = natsMsg_GetReply(message.get());
        if (replyTo) Answer(connection, handler, replyTo, Header(message.get(), "Route"), Bytes(message.get()));
    }
}

Engine::Task<> MessageBus::Answer(std::shared_ptr<Connection> connection, CallHandler handler, std::string replyTo,
                                  std::string route, std::string bytes) {
    std::string error;
    ++connection->serving;
    try {
        std::string reply = co_await handler(std::move(route), std::move(bytes));
        connection->Publish(MakeMessage(replyTo, {}, reply));
    } catch (const std::exception& failure) {
        error = failure.what();
    }
    --connection->serving;
    if (error.empty()) co_return;
    auto message = MakeMessage(replyTo, {}, {});
    Check(natsMsgHeader_Set(message.get(), "Error", error.c_str()));
    connection->Publish(message);
}

}  // namespace NQuenza
