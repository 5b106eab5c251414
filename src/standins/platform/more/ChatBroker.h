#pragma once

#include <map>
#include <optional>

#include "engine/base/Json.h"
#include "engine/mqtt/MqttConnection.h"

namespace Stratolance {

/// Where the chat's broker is, and the account that rules it.
struct BrokerAccess {
    std::string host = "localhost";
    int port = 8883;
    /// Whom to trust in place of the system's authorities, as PEM.
    std::string caFile;
    std::string userName, password;
    void Describe(Engine::Fields& fields) {
        fields("host", host)("port", port)("caFile", caFile)("userName", userName)("password", password);
    }
};

/// What an administrator does with a mosquitto whose plugin for dynamic security keeps the players' passwords and
/// rights; he also hears what they say.
class ChatBroker : public Engine::Object {
public:
    /// The listener hears every message in any room.
    ChatBroker(BrokerAccess access, Engine::MqttConnection::Listener listener)
        : access(std::move(access)), listener(std::move(listener)) {}
    ~ChatBroker() override { ForgetCommands(); }

    /// Does nothing while it is connected. Fails when the broker doesn't answer or refuses.
    Engine::Task<> Connect();
    /// What the broker has against each of the commands, in their order; empty for those that it followed. Connects
    /// first, and asks again when the broker went away before it answered: none of them does more the second time.
    Engine::Task<std::vector<std::string>> Command(std::vector<Engine::Json> commands);

private:
    Engine::Task<> ConnectAnew();
    void Hear(const std::string& topic, const std::string& payload);
    void HearAnswers(const std::string& payload);
    /// Their answers were lost with the connection.
    void ForgetCommands();

    const BrokerAccess access;
    const Engine::MqttConnection::Listener listener;
    std::unique_ptr<Engine::MqttConnection> connection;
    Engine::Task<> connecting;
    int lastCommand = 0;
    /// By the number that the answer repeats.
    std::map<std::string, Engine::TaskSource<std::optional<std::vector<std::string>>>> waiting;
};

}  // namespace Stratolance
