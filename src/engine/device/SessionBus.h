#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

struct DBusConnection;
struct DBusMessage;

namespace Engine {

/// The bus over which this player's programs talk to each other. Nothing ever waits for it. Main thread only.
class SessionBus {
public:
    /// Nothing when the player has no such bus.
    static std::string DefaultAddress();

    /// IsOpen tells whether it worked.
    explicit SessionBus(const std::string& address);
    bool IsOpen() const;

    struct Unref {
        void operator()(DBusMessage* message) const;
    };
    using Message = std::unique_ptr<DBusMessage, Unref>;
    /// To fill in the arguments and send.
    static Message CallOf(const char* destination, const char* path, const char* interface, const char* method);

    /// The number that its answer will name; 0 when it can't be sent.
    uint32_t Send(const Message& message);
    /// What has arrived since the last call.
    std::vector<Message> Receive();

private:
    struct Close {
        void operator()(DBusConnection* connection) const;
    };
    std::unique_ptr<DBusConnection, Close> connection;
};

}  // namespace Engine
