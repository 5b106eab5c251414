/*
 * Plays the part of a desktop's notification service on a private D-Bus daemon. Calls from
 * programs wait until Notifications, Closed or Click runs Serve, which records them and sends the
 * answers and signals. StartNotifications has to obtain the service's name first, so that calls
 * addressed to that name reach this connection.
 */
#include "support/desktop/Desktop.h"

#include <algorithm>
#include <chrono>
#include <stdexcept>
#include <thread>

#include <dbus/dbus.h>

namespace Support {
namespace {

constexpr const char* DesktopService = "org.freedesktop.Notifications";

// Reads one argument and moves on, so that repeated calls read consecutive arguments. An argument
// of another type gives an empty text and is passed over too.
std::string TextAt(DBusMessageIter& at) {
    const char* text = "";
    if (dbus_message_iter_get_arg_type(&at) == DBUS_TYPE_STRING) dbus_message_iter_get_basic(&at, &text);
    dbus_message_iter_next(&at);
    return text;
}

/// Returns true if the first action is the default one and has a name.
bool HasDefaultAction(DBusMessageIter& actions) {
    DBusMessageIter entry;
    dbus_message_iter_recurse(&actions, &entry);
    // Actions are a flat list of keys and labels. The first call reads the key and the second the
    // label, so "default", "Open" gives true and "default", "" gives false.
    return TextAt(entry) == "default" && !TextAt(entry).empty();
}

/// Returns the picture's path from the hints of a notification.
std::string PictureIn(DBusMessageIter& hints) {
    DBusMessageIter entry, pair, value;
    dbus_message_iter_recurse(&hints, &entry);
    for (; dbus_message_iter_get_arg_type(&entry) != DBUS_TYPE_INVALID; dbus_message_iter_next(&entry)) {
        dbus_message_iter_recurse(&entry, &pair);
        const std::string name = TextAt(pair);
        // TextAt has moved from the key to the variant beside it, which must be opened before its
        // text can be read.
        dbus_message_iter_recurse(&pair, &value);
        if (name == "image-path") return TextAt(value);
    }
    return {};
}

}  // namespace

// The members are initialized in the order of their declaration: the server has to run before its
// port can go into the address, and the bus connects to that address.
Desktop::Desktop(bool hasNotifications)
    : server("dbus-daemon", {"--config-file=tests/support/desktop/session-bus.conf", "--nofork",
                             "--address=tcp:host=127.0.0.1,port={port}"}),
      address("tcp:host=127.0.0.1,port=" + std::to_string(server.Port())),
      bus(address) {
    if (hasNotifications) StartNotifications();
}

void Desktop::StartNotifications() {
    const auto call = Engine::SessionBus::CallOf(DBUS_SERVICE_DBUS, DBUS_PATH_DBUS, DBUS_INTERFACE_DBUS, "RequestName");
    const dbus_uint32_t flags = 0;
    dbus_message_append_args(call.get(), DBUS_TYPE_STRING, &DesktopService, DBUS_TYPE_UINT32, &flags,
                             DBUS_TYPE_INVALID);
    const uint32_t number = bus.Send(call);
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (std::chrono::steady_clock::now() < end) {
        for (const auto& message : bus.Receive()) {
            // The bus also sends signals such as NameAcquired, so the answer is recognized by the
            // serial number of the request.
            if (dbus_message_get_reply_serial(message.get()) == number) return;
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    throw std::runtime_error("The message bus did not answer the request for a name");
}

const std::vector<Desktop::Notification>& Desktop::Notifications() {
    Serve();
    return notifications;
}
const std::vector<uint32_t>& Desktop::Closed() {
    Serve();
    return closed;
}

void Desktop::Serve() {
    for (const auto& message : bus.Receive()) {
        if (dbus_message_is_method_call(message.get(), DesktopService, "Notify")) Show(*message);
        if (!dbus_message_is_method_call(message.get(), DesktopService, "CloseNotification")) continue;
        dbus_uint32_t id = 0;
        dbus_message_get_args(message.get(), nullptr, DBUS_TYPE_UINT32, &id, DBUS_TYPE_INVALID);
        closed.push_back(id);
        // Tells the program that the notification has ended, with its own call as the reason.
        const Engine::SessionBus::Message signal(
            dbus_message_new_signal("/org/freedesktop/Notifications", DesktopService, "NotificationClosed"));
        const dbus_uint32_t byCall = 3;
        dbus_message_append_args(signal.get(), DBUS_TYPE_UINT32, &id, DBUS_TYPE_UINT32, &byCall, DBUS_TYPE_INVALID);
        bus.Send(signal);
    }
}

void Desktop::Show(DBusMessage& call) {
    DBusMessageIter at;
    dbus_message_iter_init(&call, &at);
    // Skips the program's name, the replaced notification and the icon.
    for (int skipped = 0; skipped < 3; ++skipped) dbus_message_iter_next(&at);
    // Braces evaluate their values from left to right, which the successive reads of title, text
    // and actions rely on. Ids start at 101, so the third notification gets 103.
    Notification notification{uint32_t(notifications.size() + 101), TextAt(at), TextAt(at), {}, HasDefaultAction(at)};
    // HasDefaultAction looked into the list through an iterator of its own, so this one still has
    // to step over the list to reach the hints.
    dbus_message_iter_next(&at);
    notification.picture = PictureIn(at);
    notifications.push_back(notification);

    const Engine::SessionBus::Message answer(dbus_message_new_method_return(&call));
    dbus_message_append_args(answer.get(), DBUS_TYPE_UINT32, &notification.id, DBUS_TYPE_INVALID);
    bus.Send(answer);
}

void Desktop::Click(uint32_t id) {
    // Knows the notifications served so far, so a test gets the id from Notifications first. Other
    // ids are ignored.
    if (!std::ranges::any_of(notifications, [id](auto& one) { return one.id == id && one.canBeClicked; })) return;
    const Engine::SessionBus::Message signal(
        dbus_message_new_signal("/org/freedesktop/Notifications", DesktopService, "ActionInvoked"));
    const char* action = "default";
    dbus_message_append_args(signal.get(), DBUS_TYPE_UINT32, &id, DBUS_TYPE_STRING, &action, DBUS_TYPE_INVALID);
    bus.Send(signal);
    Serve();
}

}  // namespace Support
