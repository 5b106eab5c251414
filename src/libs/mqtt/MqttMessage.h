#pragma once

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

/// MQTT 3.1: clients publish texts to topics of a broker, which hands them to everybody who subscribed to the topic.
namespace MqttLib {

enum class MessageType : uint8_t {
    CONNECT = 1,
    CONNACK,
    PUBLISH,
    PUBACK,
    PUBREC,
    PUBREL,
    PUBCOMP,
    SUBSCRIBE,
    SUBACK,
    UNSUBSCRIBE,
    UNSUBACK,
    PINGREQ,
    PINGRESP,
    DISCONNECT
};

enum class QoS : uint8_t { BestEfforts, AtLeastOnce, OnceAndOnceOnly };

/// The broker's answer to CONNECT.
enum class MqttConnectionResponse : uint8_t {
    Accepted,
    UnacceptableProtocol,
    IdentifierRejected,
    BrokerUnavailable,
    BadUsernameOrPassword,
    NotAuthorized
};

class MqttException : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

struct Subscription {
    std::string topic;
    QoS qualityOfService = QoS::BestEfforts;
};

/// What a client says of itself.
struct MqttLogin {
    struct Will {
        std::string topic, payload;
        QoS qos = QoS::BestEfforts;
        bool retained = false;
    };

    std::string clientId, username, password;
    uint16_t keepAlive = 30;  // seconds
    bool cleanStart = true;
    /// Published by the broker when the client is lost.
    std::optional<Will> will;
};

/// One message of any type; which fields count depends on it.
struct MqttMessage {
    MessageType msgType{};
    bool isDuplicate = false, isRetained = false;
    QoS msgQos = QoS::BestEfforts;
    uint16_t messageID = 0;

    std::string topic, payload;               // PUBLISH
    std::vector<Subscription> subscriptions;  // SUBSCRIBE, UNSUBSCRIBE; in SUBACK what was granted, without topics
    MqttConnectionResponse response{};        // CONNACK
    MqttLogin login;                          // CONNECT
};

/// Throws MqttException for texts that are too long for the protocol.
std::string Serialise(const MqttMessage& message);

/// Cuts a stream of bytes into messages, whatever the other side sends.
class MessageReader {
public:
    /// Longer messages are refused.
    explicit MessageReader(size_t longest) : longest(longest) {}

    void Add(std::string_view bytes) { buffered += bytes; }
    /// None until one has arrived whole. Throws MqttException for what is no message; nothing can be read after it.
    std::optional<MqttMessage> Next();

private:
    size_t longest;
    std::string buffered;
};

}  // namespace MqttLib
