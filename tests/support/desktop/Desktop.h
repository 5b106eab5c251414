#pragma once

#include <memory>

#include "engine/device/SessionBus.h"
#include "support/LocalServer.h"

namespace Support {

/// A player's desktop with a message bus of its own, which shows notifications. It answers when a test looks at it.
class Desktop {
public:
    /// Without notifications nobody on the bus shows any.
    explicit Desktop(bool hasNotifications = true);

    const std::string& BusAddress() const { return address; }

    struct Notification {
        uint32_t id = 0;
        std::string title, text, picture;
    };
    /// All that were ever shown.
    const std::vector<Notification>& Notifications();
    /// Those that programs took away again.
    const std::vector<uint32_t>& Closed();
    void Click(uint32_t id);

private:
    void Serve();
    void Show(DBusMessage& call);

    LocalServer server;
    std::string address;
    Engine::SessionBus bus;
    std::vector<Notification> notifications;
    std::vector<uint32_t> closed;
};

}  // namespace Support
