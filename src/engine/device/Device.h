#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Json.h"
#include "engine/world/Desktop.h"

namespace Engine {

class World;

/// Receives callbacks of a DeviceClass: the name of the callback's method and its arguments. May be called on any
/// thread.
using DeviceListener = std::function<Json(std::string_view method, const std::vector<Json>& arguments)>;
/// Implements a class of the device's operating system. It receives the name and arguments of a method, and returns the
/// method's result. It can report later events to the listener.
using DeviceClass =
    std::function<Json(std::string_view method, const std::vector<Json>& arguments, const DeviceListener& listener)>;

/// Functions of the player's device. On a phone, the operating system offers them as classes with methods. On other
/// devices, SetClass registers an implementation of each class, and Call calls its methods by name. Pass the same
/// arguments as on the phone, except for the Android activity and the listener, which has its own parameter.
///
/// May be used from any thread, unless a function says otherwise.
class Device {
public:
    explicit Device(World& world);
    static Device& Of(World& world);
    static Device& Current();

    /// Calls a method. Returns null if the device has no such class or method. Get turns null into false, 0 or an empty
    /// text, so missing functions appear as unavailable.
    Json Call(std::string_view className, std::string_view method, const std::vector<Json>& arguments = {},
              const DeviceListener& listener = {});
    template <class T>
    T Get(std::string_view className, std::string_view method, const std::vector<Json>& arguments = {}) {
        Json answer = Call(className, method, arguments);
        return answer.is_null() ? T() : FromJson<T>(answer);
    }
    bool HasClass(std::string_view name) const { return bool(FindClass(name)); }
    /// Registers a class. A name without a package, such as "DeviceInfo", applies to the classes of that name in all
    /// packages. "DeviceInfo" is registered by default.
    void SetClass(std::string name, DeviceClass value);

    /// Sends a message from the device to the components of an entity (see Component::OnMessage). It arrives in the
    /// next frame.
    void SendMessage(std::string entity, std::string method, Json argument = {});

    /// Opens an http or https URL in the player's browser, or a link to an e-mail address in their mail program.
    /// Returns false if the URL is of another kind, or if there is no desktop.
    bool OpenUrl(const std::string& url);
    /// Replaces the browser, for example in tests.
    void SetBrowser(std::function<bool(const std::string& url)> value) { browser = std::move(value); }
    /// Sets a function that OpenUrl tries before the browser. It returns true if the program has shown the page itself.
    void SetOwnPages(std::function<bool(const std::string& url)> value) { ownPages = std::move(value); }

    struct Dialog {
        std::string title, message;
        std::vector<std::string> buttons;
        bool operator==(const Dialog&) const = default;
    };
    /// Receives the index of the pressed button, or -1 if the player closes the dialog or there is no desktop.
    using Answer = std::function<void(int button)>;
    /// Shows a dialog in the next frame. Unless SetDialogs was called, the desktop shows it, and the game stands still
    /// until the player has answered.
    void ShowDialog(Dialog dialog, Answer answer);
    /// Sets a function that shows dialogs inside the game.
    void SetDialogs(std::function<void(const Dialog& dialog, const Answer& answer)> value) {
        dialogs = std::move(value);
    }

    struct Invitation {
        std::string title, text, link;
    };
    /// Lets the player share a text and a link with other programs. Unless SetShareSheet was called, copies them to the
    /// clipboard and shows them in a dialog.
    void Share(const Invitation& invitation);
    void SetShareSheet(std::function<void(const Invitation& invitation)> value) { shareSheet = std::move(value); }

    /// Copies text to the clipboard. Main thread only, like SetCursor.
    void CopyText(const std::string& text) { clipboard(text); }
    void SetClipboard(std::function<void(const std::string& text)> value) { clipboard = std::move(value); }

    using Cursor = CursorShape;
    /// Sets the shape of the mouse cursor.
    void SetCursor(Cursor cursor);
    Cursor GetCursor() const { return cursor; }

private:
    DeviceClass FindClass(std::string_view name) const;

    World& world;
    mutable std::mutex lock;
    std::map<std::string, DeviceClass, std::less<>> classes;
    std::function<bool(const std::string& url)> browser, ownPages;
    std::function<void(const Dialog& dialog, const Answer& answer)> dialogs;
    std::function<void(const Invitation& invitation)> shareSheet;
    std::function<void(const std::string& text)> clipboard;
    Cursor cursor = Cursor::Arrow;
};

}  // namespace Engine
