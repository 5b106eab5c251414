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
    /// For handlers to set. What nobody accepts isn't acknowledged, and the broker may send it again.
    bool accepted = false;
};

/// A client of an MQTT broker. It belongs to the world's main thread, like everything that hears its events.
///
///     Mqtt client({.clientId = id, .username = name, .password = password});
///     subscriptions += client.Connected.Subscribe([&] { client.Subscribe("news", QoS::BestEfforts); });
///     client.InitClient("localhost", 1883, false);
class Mqtt : public Engine::Object {
public:
    /// The second tells whom to trust when TLS is used.
    explicit Mqtt(MqttLogin login, Engine::TlsOptions tls = {});
    ~Mqtt() override;

    /// Begins to connect. The callback hears once, after at most eight seconds, how it went: CONNECTING when the broker
    /// begins to answer (whether it lets the client in is told by the events), TIMEOUT or ERROR.
    void InitClient(const std::string& host, int port, bool useTls,
                    std::function<void(NetWorkState state)> callback = {});
    /// With a goodbye. No event follows.
    void Disconnect();
    bool IsConnected() const { return connected; }

    // These return the id by which the broker's acknowledgement is known, and throw MqttException without a connection.

    int Publish(const std::string& topic, const std::string& payload, QoS qos, bool retained);
    int Subscribe(std::vector<Subscription> subscriptions);
    int Subscribe(const std::string& topic, QoS qos) { return Subscribe({{topic, qos}}); }
    int Unsubscribe(const std::vector<std::string>& topics);

    /// For subscriptions with readers of their own, beside those of PublishArrived.
    using Subscriber = std::shared_ptr<const std::function<void(PublishArrivedArgs&)>>;
    int Subscribe(const Subscription& subscription, const Subscriber& subscriber);
    int Unsubscribe(const std::string& topic, const Subscriber& subscriber);

    Engine::Event<> Connected;
    /// With the broker's reason if it refused to let the client in; then the stream is still there.
    Engine::Event<const MqttConnectionResponse*> ConnectionLost;
    Engine::Event<PublishArrivedArgs&> PublishArrived;
    /// What the broker has acknowledged, by id.
    Engine::Event<int> Published, Subscribed, Unsubscribed;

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
    /// Of the present connection: who else holds it finds it gone afterwards.
    std::shared_ptr<Mqtt*> link;
    /// The same, while this object lives on.
    Engine::CancelSource timers;
    std::function<void(NetWorkState)> callback;
    MessageReader reader{0};
    bool connected = false;
    /// The broker has said something.
    bool answered = false;
    uint16_t nextId = 1;
    double nextPing = 0;
    /// By id, until they are acknowledged.
    std::map<uint16_t, Sent> sent;
    TopicTree<Subscriber> subscribers;
};

}  // namespace MqttLib
