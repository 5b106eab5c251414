/*
 * Converts between MqttMessage and the bytes of the protocol. Serialise writes the body first,
 * choosing the fields by message type, because the body's size has to stand in front of it. In the
 * other direction, MessageReader buffers incoming bytes until Next finds a complete message at the
 * front, and ReadMessage then takes the fields off a Body in the order in which Serialise wrote
 * them. Invalid input and texts that don't fit end in an MqttException.
 */
#include "libs/mqtt/MqttMessage.h"

#include "engine/base/Text.h"

namespace MqttLib {
namespace {

// The length is given explicitly because the text starts with a zero byte, where a view made from
// the pointer alone would end. It counts two bytes of length, six letters and the version.
constexpr std::string_view Protocol("\0\6MQIsdp\3", 9);
constexpr size_t LongestText = 0xFFFF;
constexpr size_t LongestBody = 268'435'455;  // maximum for a length of four bytes

/// Flags in CONNECT
constexpr uint8_t CleanStart = 0x02, HasWill = 0x04, WillRetained = 0x20, HasPassword = 0x40, HasUsername = 0x80;

// Writes the high byte first: 300 becomes the bytes 1 and 44.
void WriteNumber(std::string& bytes, uint16_t value) {
    bytes += char(value >> 8);
    bytes += char(value & 0xFF);
}
void WriteText(std::string& bytes, std::string_view text) {
    // Has to come before the cast below, which would turn a size of 65537 into 1, so that a reader
    // would take the remaining text for the next fields.
    if (text.size() > LongestText) throw MqttException("A text is too long");
    WriteNumber(bytes, uint16_t(text.size()));
    bytes += text;
}

// The flags must match the texts that follow, since ReadLogin decides by them what to read. A
// password without a username is left out.
void WriteLogin(std::string& bytes, const MqttLogin& login) {
    const bool username = !Engine::Trim(login.username).empty();
    const bool password = username && !Engine::Trim(login.password).empty();
    uint8_t flags = login.cleanStart ? CleanStart : 0;
    if (username) flags |= HasUsername;
    if (password) flags |= HasPassword;
    if (login.will)
        flags |= HasWill | uint8_t(uint8_t(login.will->qos) << 3) | (login.will->retained ? WillRetained : 0);
    bytes += Protocol;
    bytes += char(flags);
    WriteNumber(bytes, login.keepAlive);
    WriteText(bytes, login.clientId);
    if (login.will) {
        WriteText(bytes, login.will->topic);
        WriteText(bytes, login.will->payload);
    }
    if (username) WriteText(bytes, login.username);
    if (password) WriteText(bytes, login.password);
}

/// Reads the part of a message after the fixed header.
class Body {
public:
    // Only a view is kept, so the bytes must outlive the Body. Text and Rest return copies, which
    // stay valid when Next erases the buffer.
    explicit Body(std::string_view rest) : rest(rest) {}

    // The other reading methods all end up here, so a length that promises more bytes than are
    // left throws instead of reading past the end.
    std::string_view Take(size_t count) {
        if (count > rest.size()) throw MqttException("A message ends too early");
        const std::string_view taken = rest.substr(0, count);
        rest.remove_prefix(count);
        return taken;
    }
    uint8_t Byte() { return uint8_t(Take(1)[0]); }
    uint16_t Number() {
        // Read in a statement of its own, because C++ doesn't fix the order in which the operands
        // of | are evaluated.
        const uint8_t high = Byte();
        return uint16_t(high << 8 | Byte());
    }
    std::string Text() { return std::string(Take(Number())); }
    QoS Quality() { return ToQoS(Byte()); }
    std::string Rest() { return std::string(Take(rest.size())); }
    bool Empty() const { return rest.empty(); }

    static QoS ToQoS(uint8_t value) {
        // Two bits can also hold 3, which is no quality of service.
        if (value > uint8_t(QoS::OnceAndOnceOnly)) throw MqttException("A quality of service that there isn't");
        return QoS(value);
    }

private:
    std::string_view rest;
};

MqttLogin ReadLogin(Body& body) {
    // Compares name and version at once, so a different version is refused as well.
    if (body.Take(Protocol.size()) != Protocol) throw MqttException("Another protocol");
    MqttLogin login;
    const uint8_t flags = body.Byte();
    login.cleanStart = flags & CleanStart;
    login.keepAlive = body.Number();
    login.clientId = body.Text();
    if (flags & HasWill) {
        MqttLogin::Will& will = *(login.will = MqttLogin::Will());
        will.topic = body.Text();
        will.payload = body.Text();
        will.qos = Body::ToQoS(flags >> 3 & 3);
        will.retained = flags & WillRetained;
    }
    if (flags & HasUsername) login.username = body.Text();
    if (flags & HasPassword) login.password = body.Text();
    return login;
}

// Splits the first byte of a message: 0x3B is type 3 (PUBLISH), duplicate, quality 1 and retained.
MqttMessage ReadMessage(uint8_t header, std::string_view bytes) {
    MqttMessage message{.msgType = MessageType(header >> 4),
                        .isDuplicate = bool(header & 8),
                        .isRetained = bool(header & 1),
                        .msgQos = Body::ToQoS(header >> 1 & 3)};
    Body body(bytes);
    switch (message.msgType) {
        case MessageType::CONNECT:
            message.login = ReadLogin(body);
            break;
        case MessageType::CONNACK:
            // Skips the byte in front of the response, which Serialise writes as zero.
            body.Byte();
            message.response = MqttConnectionResponse(body.Byte());
            break;
        case MessageType::PUBLISH:
            message.topic = body.Text();
            // BestEfforts messages aren't acknowledged and carry no ID. Reading one anyway would
            // cut two bytes off the payload.
            if (message.msgQos != QoS::BestEfforts) message.messageID = body.Number();
            message.payload = body.Rest();
            break;
        case MessageType::SUBSCRIBE:
        case MessageType::UNSUBSCRIBE:
            message.messageID = body.Number();
            // The list has no count and runs to the end of the body. An entry that is cut off
            // throws.
            while (!body.Empty()) {
                Subscription& one = message.subscriptions.emplace_back();
                one.topic = body.Text();
                if (message.msgType == MessageType::SUBSCRIBE) one.qualityOfService = body.Quality();
            }
            break;
        case MessageType::SUBACK:
            message.messageID = body.Number();
            // Not checked, because brokers use different numbers for refused subscriptions.
            while (!body.Empty()) message.subscriptions.push_back({{}, QoS(body.Byte())});
            break;
        case MessageType::PUBACK:
        case MessageType::PUBREC:
        case MessageType::PUBREL:
        case MessageType::PUBCOMP:
        case MessageType::UNSUBACK:
            message.messageID = body.Number();
            break;
        case MessageType::PINGREQ:
        case MessageType::PINGRESP:
        case MessageType::DISCONNECT:
            break;
        default:
            throw MqttException("Unsupported Message Type");
    }
    return message;
}

}  // namespace

std::string Serialise(const MqttMessage& message) {
    std::string body;
    switch (message.msgType) {
        case MessageType::CONNECT:
            WriteLogin(body, message.login);
            break;
        case MessageType::CONNACK:
            body = {'\0', char(message.response)};
            break;
        case MessageType::PUBLISH:
            WriteText(body, message.topic);
            if (message.msgQos != QoS::BestEfforts) WriteNumber(body, message.messageID);
            body += message.payload;
            break;
        case MessageType::PINGREQ:
        case MessageType::PINGRESP:
        case MessageType::DISCONNECT:
            break;
        default:
            WriteNumber(body, message.messageID);
            // SUBSCRIBE writes topics with qualities, UNSUBSCRIBE only topics and SUBACK only
            // qualities. For the other types that get here, the list has to be empty.
            for (const Subscription& one : message.subscriptions) {
                if (message.msgType != MessageType::SUBACK) WriteText(body, one.topic);
                if (message.msgType != MessageType::UNSUBSCRIBE) body += char(one.qualityOfService);
            }
    }
    if (body.size() > LongestBody) throw MqttException("A message is too long");

    std::string bytes(1, char(uint8_t(message.msgType) << 4 | (message.isDuplicate ? 8 : 0) |
                              uint8_t(message.msgQos) << 1 | (message.isRetained ? 1 : 0)));
    size_t length = body.size();
    // Writes seven bits per byte, lowest first, and adds 128 if more follow: 321 becomes 193 and
    // 2. An empty body still needs one zero byte, hence the check at the end.
    do {
        bytes += char(length % 128 | (length > 127 ? 128 : 0));
        length /= 128;
    } while (length > 0);
    return bytes + body;
}

// Removes nothing from the buffer before a message is complete, so each call decodes the length
// again from the start.
std::optional<MqttMessage> MessageReader::Next() {
    constexpr size_t MostLengthBytes = 4;
    size_t length = 0, begin = 1;
    while (true) {
        // Tested before waiting for more data, so a fourth length byte that announces a fifth
        // fails at once.
        if (begin > MostLengthBytes) throw MqttException("A message without an end");
        if (begin >= buffered.size()) return std::nullopt;
        const uint8_t part = uint8_t(buffered[begin]);
        length |= size_t(part & 127) << 7 * (begin - 1);
        ++begin;
        if (!(part & 128)) break;
    }
    // Comes before the wait for the body, so that a message that is too long is refused without
    // buffering it first. The length doesn't include the fixed header.
    if (length > longest) throw MqttException("A message of " + std::to_string(length) + " bytes");
    if (buffered.size() < begin + length) return std::nullopt;
    MqttMessage message = ReadMessage(uint8_t(buffered[0]), std::string_view(buffered).substr(begin, length));
    // Must follow ReadMessage, which reads from a view into this buffer.
    buffered.erase(0, begin + length);
    return message;
}

}  // namespace MqttLib
