#pragma once

#include <memory>

#include "engine/device/SessionBus.h"
#include "support/LocalServer.h"

namespace Support {

/// A player's desktop with a message bus of its own that shows notifications. It handles messages only when the test
/// calls a function.
class Desktop {
public:
    /// If hasNotifications is false, no program on the bus shows notifications before StartNotifications is called.
    explicit Desktop(bool hasNotifications = true);
    void StartNotifications();

    const std::string& BusAddress() const { return address; }

    struct Notification {
        uint32_t id = 0;
        std::string title, text, picture;
        bool canBeClicked = false;
    };
    /// Returns all notifications that were ever shown.
    const std::vector<Notification>& Notifications();
    /// Returns the ids of notifications that programs have removed.
    const std::vector<uint32_t>& Closed();
    /// Does nothing if the notification's default action has no name, as on Xfce.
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
