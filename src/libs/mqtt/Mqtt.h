#pragma once

#include <functional>
#include <map>
#include <memory>

#include "engine/base/Event.h"
#include "engine/net/TcpConnection.h"
#include "engine/world/Task.h"
#include "libs/mqtt/MqttMessage.h"
#include "libs/mqtt/TopicTree.h"

namespace MqttLib {

enum class NetWorkState { CLOSED, CONNECTING, CONNECTED, DISCONNECTED, TIMEOUT, ERROR };

struct PublishArrivedArgs {
    const std::string& topic;
    const std::string& payload;
    QoS qualityOfService;
    bool retained;
    /// Set it to true to acknowledge the message. Otherwise the broker may send it again.
    bool accepted = false;
};

/// Logs the exception that is being handled. Call it only from a catch block.
void LogUncaughtException();

/// Calls a listener and logs its exception, so that the next message is still handled.
template <class Listener, class... Args>
void CallListener(const Listener& listener, Args&&... arguments) {
    try {
        listener(std::forward<Args>(arguments)...);
    } catch (...) {
        LogUncaughtException();
    }
}

/// An event that names this library in the log if a handler throws.
template <class... Args>
class MqttEvent : public Engine::Event<Args...> {
public:
    Engine::Subscription Subscribe(std::function<void(Args...)> handler) {
        return Engine::Event<Args...>::Subscribe([handler = std::move(handler)](Args... arguments) {
            CallListener(handler, std::forward<Args>(arguments)...);
        });
    }
};

/// A client for an MQTT broker. Use it only on the main thread; its events are raised there as well.
///     Mqtt client({.clientId = id, .username = name, .password = password});
///     subscriptions += client.Connected.Subscribe([&] { client.Subscribe("news", QoS::BestEfforts); });
///     client.InitClient("localhost", 1883, false);
class Mqtt : public Engine::Object {
public:
    /// `tls` says which certificates to trust. Used only if InitClient enables TLS.
    explicit Mqtt(MqttLogin login, Engine::TlsOptions tls = {});
    ~Mqtt() override;

    /// Starts to connect. The callback is called once, within eight seconds: with CONNECTING when the broker sends its
    /// first answer, otherwise with TIMEOUT or ERROR. Whether the broker accepts the client is reported by the events.
    void InitClient(const std::string& host, int port, bool useTls,
                    std::function<void(NetWorkState state)> callback = {});
    /// Closes the connection properly. Raises no events.
    void Disconnect();
    bool IsConnected() const { return connected; }

    // These functions return the id that the broker's acknowledgement will contain. They throw MqttException if there
    // is no connection.

    int Publish(const std::string& topic, const std::string& payload, QoS qos, bool retained);
    int Subscribe(std::vector<Subscription> subscriptions);
    int Subscribe(const std::string& topic, QoS qos) { return Subscribe({{topic, qos}}); }
    int Unsubscribe(const std::vector<std::string>& topics);

    /// Receives the messages of one subscription. Called after the event PublishArrived.
    using Subscriber = std::shared_ptr<const std::function<void(PublishArrivedArgs&)>>;
    int Subscribe(const Subscription& subscription, const Subscriber& subscriber);
    int Unsubscribe(const std::string& topic, const Subscriber& subscriber);

    MqttEvent<> Connected;
    /// Raised with the broker's reason if it refused the login, in which case the TCP connection is still open.
    /// Otherwise the reason is null.
    MqttEvent<const MqttConnectionResponse*> ConnectionLost;
    MqttEvent<PublishArrivedArgs&> PublishArrived;
    /// Raised with the id of the request that the broker has acknowledged.
    MqttEvent<int> Published, Subscribed, Unsubscribed;

private:
    struct Sent {
        MqttMessage message;
        double at;
    };

    void Receive(std::string_view bytes);
    void Dispatch(const MqttMessage& message);
    void Arrive(const MqttMessage& message);
    void Acknowledge(MessageType type, uint16_t id) { Send({.msgType = type, .messageID = id}); }
    void Closed(const Engine::TcpError& error);
    void Report(NetWorkState state);
    void End();

    int Request(MqttMessage message);
    void Send(const MqttMessage& message);
    Engine::Task<> GiveUp(Engine::CancelToken token);
    Engine::Task<> KeepAlive(Engine::CancelToken token);
    Engine::Task<> SendAgain(Engine::CancelToken token);

    const MqttLogin login;
    const Engine::TlsOptions tls;
    std::unique_ptr<Engine::TcpConnection> tcp;
    /// Identifies the current connection. Callbacks hold weak references to it, so that they notice if it has ended.
    std::shared_ptr<Mqtt*> link;
    /// Cancels the timers of the current connection.
    Engine::CancelSource timers;
    std::function<void(NetWorkState)> callback;
    MessageReader reader{0};
    bool connected = false;
    /// True if the broker has sent anything.
    bool answered = false;
    uint16_t nextId = 1;
    double nextPing = 0;
    /// Messages that haven't been acknowledged yet, by id.
    std::map<uint16_t, Sent> sent;
    TopicTree<Subscriber> subscribers;
};

}  // namespace MqttLib
