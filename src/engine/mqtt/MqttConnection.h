#pragma once

#include <filesystem>

#include "engine/world/Task.h"

namespace Engine {

/// The broker's answer to a login.
enum class MqttConnectResult {
    Success,
    UnsupportedProtocolVersion,
    ClientIdentifierNotValid,
    ServerUnavailable,
    BadUserNameOrPassword,
    NotAuthorized,
};

struct MqttLogin {
    std::string host;
    int port = 8883;
    std::string clientId, userName, password;
    /// PEM file with trusted authorities. If empty, the system's are used.
    std::filesystem::path caFile;
};

/// An encrypted connection to an MQTT 3.1.1 broker. A separate thread keeps it alive. If the connection is lost, it
/// isn't restored: create a new object. Main thread only.
class MqttConnection {
public:
    using Listener = std::function<void(const std::string& topic, const std::string& payload)>;

    /// Starts to connect. The listener receives all messages, on the main thread during the current world's frames.
    MqttConnection(const MqttLogin& login, Listener listener);
    /// Disconnects from the broker. Code that still awaits an answer receives TaskCancelled.
    ~MqttConnection();
    MqttConnection(const MqttConnection&) = delete;
    MqttConnection& operator=(const MqttConnection&) = delete;

    /// Returns the answer to the login. The task fails if the broker can't be reached or doesn't answer.
    Task<MqttConnectResult> Connected() const;
    bool IsConnected() const;

    // Both tasks complete when the broker confirms. They fail if it refuses, or if the connection is lost.
    Task<> Subscribe(const std::string& topic);
    Task<> Unsubscribe(const std::string& topic);
    /// Sends a message without confirmation, so it may get lost. Throws std::runtime_error if there is no connection.
    void Publish(const std::string& topic, const std::string& payload);

private:
    struct State;
    const std::shared_ptr<const Listener> listener;
    const std::shared_ptr<State> state;
};

}  // namespace Engine
