#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

struct DBusConnection;
struct DBusMessage;

namespace Engine {

/// A connection to the D-Bus session bus, over which the player's programs and desktop exchange messages. Its functions
/// never block. Main thread only.
class SessionBus {
public:
    /// Returns the address of the player's session bus; empty if there is none.
    static std::string DefaultAddress();

    /// Connects to a bus. Check with IsOpen whether it succeeded.
    explicit SessionBus(const std::string& address);
    bool IsOpen() const;

    struct Unref {
        void operator()(DBusMessage* message) const;
    };
    using Message = std::unique_ptr<DBusMessage, Unref>;
    /// Creates a method call. Append its arguments, then pass it to Send.
    static Message CallOf(const char* destination, const char* path, const char* interface, const char* method);

    /// Returns the message's serial number, which the reply refers to; 0 if it can't be sent.
    uint32_t Send(const Message& message);
    /// Returns the messages that have arrived since the last call.
    std::vector<Message> Receive();

private:
    struct Close {
        void operator()(DBusConnection* connection) const;
    };
    std::unique_ptr<DBusConnection, Close> connection;
};

}  // namespace Engine
