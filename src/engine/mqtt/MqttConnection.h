#pragma once

#include <filesystem>

#include "engine/world/Task.h"

namespace Engine {

/// What a broker says to a login.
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
    /// Authorities as PEM, in place of the system's.
    std::filesystem::path caFile;
};

/// One encrypted connection to a broker that speaks MQTT 3.1.1, kept up by a thread of its own. A lost one isn't
/// mended. Main thread only.
class MqttConnection {
public:
    using Listener = std::function<void(const std::string& topic, const std::string& payload)>;

    /// Begins to connect. The listener hears every message in a frame of this world.
    MqttConnection(const MqttLogin& login, Listener listener);
    /// Takes leave of the broker. Who still waits for an answer gets TaskCancelled.
    ~MqttConnection();
    MqttConnection(const MqttConnection&) = delete;
    MqttConnection& operator=(const MqttConnection&) = delete;

    /// The answer to the login. Fails when there is none.
    Task<MqttConnectResult> Connected() const;
    bool IsConnected() const;

    // These fail when the broker refuses and when the connection is lost.
    Task<> Subscribe(const std::string& topic);
    Task<> Unsubscribe(const std::string& topic);
    /// Throws std::runtime_error when it can't be sent. Whether it arrives, nobody tells.
    void Publish(const std::string& topic, const std::string& payload);

private:
    struct State;
    const std::shared_ptr<const Listener> listener;
    const std::shared_ptr<State> state;
};

}  // namespace Engine
