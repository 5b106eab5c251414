/*
 * Runs one connection to an MQTT broker at a time, from the login to the repetition of
 * unacknowledged requests. The TCP handlers post their work to the world, where it runs only while
 * link is alive, so resetting link in End cuts off whatever an old connection has still queued.
 * Receive feeds the bytes to the reader, and Dispatch turns each complete message into an event or
 * a reply. Request numbers outgoing messages and keeps those that need an acknowledgement in sent,
 * from which SendAgain repeats them.
 */
#include "libs/mqtt/Mqtt.h"

#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/base/TypeName.h"
#include "engine/world/World.h"
#include "libs/mqtt/Log.h"

namespace MqttLib {
namespace {

constexpr size_t LongestFromBroker = 1 << 20;
constexpr double ConnectionTimeout = 8, ResendInterval = 5, ResendCheck = 2;  // seconds

double Now() {
    return Engine::World::Current().Time().RealSinceStart();
}

}  // namespace

void LogUncaughtException() {
    const std::string line = "MqttLib: Uncaught exception from user delegate: " + Engine::CurrentExceptionText();
    Log::Write(LogLevel::ERROR, line);
    Engine::Log(Engine::LogLevel::Error, line);
}

Mqtt::Mqtt(MqttLogin login, Engine::TlsOptions tls) : login(std::move(login)), tls(std::move(tls)) {}

Mqtt::~Mqtt() {
    End();
}

void Mqtt::InitClient(const std::string& host, int port, bool useTls, std::function<void(NetWorkState)> onState) {
    // Ends a previous connection first. Its unacknowledged messages are dropped, but the listeners
    // in subscribers stay registered.
    End();
    callback = std::move(onState);
    reader = MessageReader(LongestFromBroker);
    link = std::make_shared<Mqtt*>(this);
    // End has cancelled the old source, so the new connection's timers need a fresh one.
    timers = {};
    answered = false;
    // Wraps an action so that it is skipped if this connection has ended by the time it runs. The
    // handler for incoming bytes copies them, because the view may no longer be valid then.
    const auto post = [&world = Engine::World::Current(), weak = std::weak_ptr(link)](auto action) {
        world.Post([weak, action = std::move(action)] {
            if (auto self = weak.lock()) action(**self);
        });
    };
    tcp = std::make_unique<Engine::TcpConnection>(
        Engine::TcpOptions{.host = host,
                           .port = port,
                           .useTls = useTls,
                           .tls = tls,
                           .timeout = Engine::TimeSpan::FromSeconds(ConnectionTimeout)},
        Engine::TcpHandlers{
            [post] {
                post([](Mqtt& self) {
                    // From here on requests are possible, although the broker hasn't accepted the
                    // login yet.
                    self.connected = true;
                    self.Send({.msgType = MessageType::CONNECT, .login = self.login});
                });
            },
            [post](std::string_view bytes) { post([bytes = std::string(bytes)](Mqtt& self) { self.Receive(bytes); }); },
            [post](const Engine::TcpError& error) { post([error](Mqtt& self) { self.Closed(error); }); }});
    GiveUp(timers.Token());
}

Engine::Task<> Mqtt::GiveUp(Engine::CancelToken token) {
    co_await Engine::Delay(Engine::TimeSpan::FromSeconds(ConnectionTimeout), token);
    if (answered) co_return;
    // Ending comes before reporting, so a callback that calls InitClient again doesn't have its
    // new connection closed.
    End();
    Report(NetWorkState::TIMEOUT);
}

void Mqtt::Report(NetWorkState state) {
    // The callback is taken out before the call, so it runs at most once and may itself set a new
    // one through InitClient.
    if (const auto waiting = std::exchange(callback, {})) waiting(state);
}

/// Closes the connection and ignores everything that still arrives from it.
void Mqtt::End() {
    // The flag answered is left alone here because Closed still reads it after End.
    connected = false;
    timers.Cancel();
    link.reset();
    sent.clear();
    if (const auto closing = std::exchange(tcp, nullptr)) closing->Close();
}

void Mqtt::Disconnect() {
    if (connected) Send({.msgType = MessageType::DISCONNECT});
    // Dropping the callback means that an attempt interrupted by Disconnect never reports a state.
    callback = {};
    End();
}

void Mqtt::Closed(const Engine::TcpError& error) {
    if (answered && error.kind == Engine::TcpError::None) {
        Log::Write(LogLevel::INFO, "The broker has closed the connection");
    } else {
        Log::Write(LogLevel::ERROR, "The connection has ended: " + error.message);
    }
    End();
    // Once the broker has answered, the callback has been used up, so the loss is reported by the
    // event instead.
    if (answered) return ConnectionLost(nullptr);
    Report(error.kind == Engine::TcpError::Timeout ? NetWorkState::TIMEOUT : NetWorkState::ERROR);
}

// Messages from the broker

void Mqtt::Receive(std::string_view bytes) {
    const std::weak_ptr connection = link;
    if (!std::exchange(answered, true)) {
        // Set before KeepAlive starts, since its loop reads nextPing first and an old value would
        // cause a ping at once.
        nextPing = Now() + login.keepAlive;
        KeepAlive(timers.Token());
        SendAgain(timers.Token());
        Report(NetWorkState::CONNECTING);
    }
    // The callback in Report may have closed the connection or destroyed this object, so no member
    // may be touched before this check.
    if (connection.expired()) return;
    reader.Add(bytes);
    try {
        // Event handlers may close the connection or even destroy this object.
        while (!connection.expired()) {
            const auto message = reader.Next();
            if (!message) return;
            Dispatch(*message);
        }
    } catch (const MqttException& error) {
        // A message that can't be handled ends the connection as if it had been lost.
        Closed({Engine::TcpError::Lost, error.what()});
    }
}

void Mqtt::Dispatch(const MqttMessage& message) {
    Log::Write(LogLevel::DEBUG, "Message " + std::string(Engine::EnumName(message.msgType)) + " received");
    const uint16_t id = message.messageID;
    switch (message.msgType) {
        case MessageType::CONNACK:
            if (message.response == MqttConnectionResponse::Accepted) return Connected();
            return ConnectionLost(&message.response);
        case MessageType::PUBLISH:
            return Arrive(message);
        case MessageType::PUBACK:
        case MessageType::PUBCOMP:
            sent.erase(id);
            return Published(id);
        case MessageType::PUBREC:
            // PUBREC stops the repetition of the PUBLISH. Published is raised only when PUBCOMP
            // follows.
            sent.erase(id);
            return Acknowledge(MessageType::PUBREL, id);
        case MessageType::PUBREL:
            return Acknowledge(MessageType::PUBCOMP, id);
        case MessageType::SUBACK:
            sent.erase(id);
            return Subscribed(id);
        case MessageType::UNSUBACK:
            return Unsubscribed(id);
        case MessageType::PINGREQ:
            return Send({.msgType = MessageType::PINGRESP});
        case MessageType::PINGRESP:
            return;
        case MessageType::DISCONNECT:
            return ConnectionLost(nullptr);
        default:
            throw MqttException("Unsupported Message Type");
    }
}

void Mqtt::Arrive(const MqttMessage& message) {
    const std::weak_ptr connection = link;
    // The event and the matching subscribers share these arguments, so the value that accepted has
    // after the last call decides. The strings belong to the message held by Receive and outlive
    // this object if a handler destroys it.
    PublishArrivedArgs args{message.topic, message.payload, message.msgQos, message.isRetained};
    PublishArrived(args);
    if (connection.expired()) return;
    for (const Subscriber& subscriber : subscribers.CollectMatches(message.topic)) CallListener(*subscriber, args);
    if (!args.accepted || connection.expired()) return;
    // BestEfforts messages get no acknowledgement, even if accepted.
    if (message.msgQos == QoS::AtLeastOnce) Acknowledge(MessageType::PUBACK, message.messageID);
    if (message.msgQos == QoS::OnceAndOnceOnly) Acknowledge(MessageType::PUBREC, message.messageID);
}

// Messages to the broker

void Mqtt::Send(const MqttMessage& message) {
    if (tcp) tcp->Write(Serialise(message));
}

int Mqtt::Request(MqttMessage message) {
    if (!connected) throw MqttException("You need to connect to a broker before trying to Publish");
    // The 16-bit counter wraps from 65535 to 0, which MQTT doesn't allow as an id, so 1 is tried
    // next. Ids still waiting in sent are skipped, or an acknowledgement would be ambiguous.
    do {
        message.messageID = nextId++;
    } while (message.messageID == 0 || sent.contains(message.messageID));
    Send(message);
    // BestEfforts requests get an id too but are never repeated.
    if (message.msgQos != QoS::BestEfforts) sent[message.messageID] = {message, Now()};
    return message.messageID;
}

int Mqtt::Publish(const std::string& topic, const std::string& payload, QoS qos, bool retained) {
    // A publish shows the broker that the client is alive, so the next ping moves to a full
    // keepAlive from now.
    nextPing = Now() + login.keepAlive;
    return Request(
        {.msgType = MessageType::PUBLISH, .isRetained = retained, .msgQos = qos, .topic = topic, .payload = payload});
}

int Mqtt::Subscribe(std::vector<Subscription> subscriptions) {
    return Request(
        {.msgType = MessageType::SUBSCRIBE, .msgQos = QoS::AtLeastOnce, .subscriptions = std::move(subscriptions)});
}

int Mqtt::Unsubscribe(const std::vector<std::string>& topics) {
    MqttMessage message{.msgType = MessageType::UNSUBSCRIBE};
    for (const std::string& topic : topics) message.subscriptions.push_back({topic});
    return Request(std::move(message));
}

int Mqtt::Subscribe(const Subscription& subscription, const Subscriber& subscriber) {
    subscribers.Add(subscription.topic, subscriber);
    return Subscribe(std::vector{subscription});
}

int Mqtt::Unsubscribe(const std::string& topic, const Subscriber& subscriber) {
    subscribers.Remove(topic, subscriber);
    return Unsubscribe({topic});
}

Engine::Task<> Mqtt::KeepAlive(Engine::CancelToken token) {
    while (true) {
        if (const double rest = nextPing - Now(); rest > 0) {
            // On slow computers, Delay takes longer than the broker waits, so check again every second.
            co_await Engine::Delay(Engine::TimeSpan::FromSeconds(std::min(rest, 1.0)), token);
        } else {
            Send({.msgType = MessageType::PINGREQ});
            // Without a later time, the loop would keep sending pings and never reach the
            // co_await.
            nextPing = Now() + login.keepAlive;
        }
    }
}

Engine::Task<> Mqtt::SendAgain(Engine::CancelToken token) {
    while (true) {
        co_await Engine::Delay(Engine::TimeSpan::FromSeconds(ResendCheck), token);
        // Nothing in this loop suspends the coroutine, so sent isn't changed by other tasks while
        // it is iterated.
        for (auto& [id, waiting] : sent) {
            // With a check every 2 seconds and an interval of 5, a message sent just after a check
            // is still too young at 2 and 4 seconds and is repeated at about 6.
            if (Now() - waiting.at < ResendInterval) continue;
            waiting.at = Now();
            waiting.message.isDuplicate = true;
            Log::Write(LogLevel::DEBUG, "Re-Sending - " + std::to_string(id));
            Send(waiting.message);
        }
    }
}

}  // namespace MqttLib
