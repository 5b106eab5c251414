/*
 * Holds a private connection to a D-Bus message bus and exchanges messages by polling. The
 * constructor sends the greeting first, because a bus accepts no other message before Hello. Send
 * hands a message to the library, and Receive both writes what is still queued and collects what
 * has come in, so it has to be called regularly. Once the connection is lost, Send returns 0 and
 * Receive an empty list.
 */
#include "engine/device/SessionBus.h"

#include <cstdlib>
#include <filesystem>

#include <dbus/dbus.h>

#include "engine/base/Log.h"

namespace Engine {

void SessionBus::Unref::operator()(DBusMessage* message) const {
    dbus_message_unref(message);
}
// libdbus requires a private connection to be closed before its last reference is dropped.
void SessionBus::Close::operator()(DBusConnection* connection) const {
    dbus_connection_close(connection);
    dbus_connection_unref(connection);
}

std::string SessionBus::DefaultAddress() {
    if (const char* address = std::getenv("DBUS_SESSION_BUS_ADDRESS")) return address;
    // For example, /run/user/1000 gives "unix:path=/run/user/1000/bus" if that socket exists.
    const char* folder = std::getenv("XDG_RUNTIME_DIR");
    const std::filesystem::path socket = std::filesystem::path(folder ? folder : "") / "bus";
    std::error_code ignored;
    return folder && std::filesystem::exists(socket, ignored) ? "unix:path=" + socket.string() : std::string();
}

SessionBus::SessionBus(const std::string& address) {
    if (address.empty()) return;
    DBusError error = DBUS_ERROR_INIT;
    connection.reset(dbus_connection_open_private(address.c_str(), &error));
    if (!connection) {
        Log(LogLevel::Info, std::string("Can't connect to the D-Bus session bus: ") + error.message);
        dbus_error_free(&error);
        return;
    }
    // With false, losing the bus makes IsOpen return false instead of ending the process.
    dbus_connection_set_exit_on_disconnect(connection.get(), false);
    // Says hello by hand, because the library's own function would wait for the answer.
    Send(CallOf(DBUS_SERVICE_DBUS, DBUS_PATH_DBUS, DBUS_INTERFACE_DBUS, "Hello"));
}

bool SessionBus::IsOpen() const {
    return connection && dbus_connection_get_is_connected(connection.get());
}

SessionBus::Message SessionBus::CallOf(const char* destination, const char* path, const char* interface,
                                       const char* method) {
    return Message(dbus_message_new_method_call(destination, path, interface, method));
}

uint32_t SessionBus::Send(const Message& message) {
    dbus_uint32_t number = 0;
    if (!IsOpen() || !dbus_connection_send(connection.get(), message.get(), &number)) return 0;
    return number;
}

std::vector<SessionBus::Message> SessionBus::Receive() {
    std::vector<Message> messages;
    if (!IsOpen()) return messages;
    // The timeout of 0 makes this return at once, even if nothing has arrived.
    dbus_connection_read_write(connection.get(), 0);
    while (DBusMessage* message = dbus_connection_pop_message(connection.get())) messages.emplace_back(message);
    return messages;
}

}  // namespace Engine
