#pragma once

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

/// Messages of the protocol MQTT 3.1. Clients publish texts to the topics of a broker, which forwards them to all
/// clients that subscribed to the topic.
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

/// The data that a client sends when it connects.
struct MqttLogin {
    struct Will {
        std::string topic, payload;
        QoS qos = QoS::BestEfforts;
        bool retained = false;
    };

    std::string clientId, username, password;
    uint16_t keepAlive = 30;  // seconds
    bool cleanStart = true;
    /// Message that the broker publishes if the connection to the client is lost.
    std::optional<Will> will;
};

/// One message of any type. The type decides which fields are used.
struct MqttMessage {
    MessageType msgType{};
    bool isDuplicate = false, isRetained = false;
    QoS msgQos = QoS::BestEfforts;
    uint16_t messageID = 0;

    std::string topic, payload;  // PUBLISH
    // SUBSCRIBE, UNSUBSCRIBE; in SUBACK the granted qualities of service, without topics
    std::vector<Subscription> subscriptions;
    MqttConnectionResponse response{};  // CONNACK
    MqttLogin login;                    // CONNECT
};

/// Throws MqttException if a text is too long for the protocol.
std::string Serialise(const MqttMessage& message);

/// Splits a stream of bytes into messages. Safe for any input.
class MessageReader {
public:
    /// `longest` is the maximum size of a message in bytes. Next throws if a message is longer.
    explicit MessageReader(size_t longest) : longest(longest) {}

    void Add(std::string_view bytes) { buffered += bytes; }
    /// Returns the next message, or null if it hasn't arrived completely. Throws MqttException if the data is invalid;
    /// don't use the reader after that.
    std::optional<MqttMessage> Next();

private:
    size_t longest;
    std::string buffered;
};

}  // namespace MqttLib
