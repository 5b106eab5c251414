#pragma once

#include <map>
#include <optional>

#include "engine/base/Json.h"
#include "engine/mqtt/MqttConnection.h"

namespace Stratolance {

/// Address of the chat's MQTT broker, and its administrator's account.
struct BrokerAccess {
    std::string host = "localhost";
    int port = 8883;
    /// PEM file with the certificate authority to trust instead of the system's.
    std::string caFile;
    std::string userName, password;
    void Describe(Engine::Fields& fields) {
        fields("host", host)("port", port)("caFile", caFile)("userName", userName)("password", password);
    }
};

/// Administers a mosquitto broker through its dynamic security plugin, which keeps the players' passwords and rights.
/// Also receives all chat messages.
class ChatBroker : public Engine::Object {
public:
    /// The listener is called for every message in any room.
    ChatBroker(BrokerAccess access, Engine::MqttConnection::Listener listener)
        : access(std::move(access)), listener(std::move(listener)) {}
    ~ChatBroker() override { AbandonCommands(); }

    /// Does nothing if it is already connected. Fails if the broker doesn't answer or refuses the login.
    Engine::Task<> Connect();
    /// Sends commands and returns an error message for each, in order; empty if the command succeeded. Connects first,
    /// and retries if the connection breaks before the answer, so repeating a command must do no harm.
    Engine::Task<std::vector<std::string>> Command(std::vector<Engine::Json> commands);

private:
    Engine::Task<> ConnectAnew();
    void HandleMessage(const std::string& topic, const std::string& payload);
    void HandleAnswers(const std::string& payload);
    /// Wakes all tasks that wait for an answer. The answers were lost with the connection, so the tasks have to retry.
    void AbandonCommands();

    const BrokerAccess access;
    const Engine::MqttConnection::Listener listener;
    std::unique_ptr<Engine::MqttConnection> connection;
    Engine::Task<> connecting;
    int lastCommand = 0;
    /// Commands without an answer yet, by the number that the broker repeats in its answer.
    std::map<std::string, Engine::TaskSource<std::optional<std::vector<std::string>>>> waiting;
};

}  // namespace Stratolance
