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

/// Receives later reports from a device class, by method name. May be called on any thread.
using DeviceListener = std::function<Json(std::string_view method, const std::vector<Json>& arguments)>;
/// Replaces a class of the device's system by a function. It receives the name and arguments of a method, and returns
/// the method's result.
using DeviceClass =
    std::function<Json(std::string_view method, const std::vector<Json>& arguments, const DeviceListener& listener)>;

/// Access to the functions of the player's device. A phone offers them as classes and methods of its system. Here,
/// SetClass registers a replacement for each class, and Call calls its methods by name. The arguments are those of the
/// phone's method, except for the running activity, which is always this program, and the listener, which is passed
/// separately.
///
/// May be used from any thread, if a function doesn't say otherwise.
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
    /// Registers a class. A name without a package applies to the class of that name in every package. "DeviceInfo" is
    /// registered by default.
    void SetClass(std::string name, DeviceClass value);

    /// Sends a message from the device to the components of an entity (see Component::OnMessage). It arrives in the
    /// next frame.
    void SendMessage(std::string entity, std::string method, Json argument = {});

    /// Opens an http or https URL in the player's browser. Returns false if the URL is of another kind, or if there is
    /// no display.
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
    /// Receives the index of the pressed button, or -1 if the player closes the dialog or there is no display.
    using Answer = std::function<void(int button)>;
    /// Shows a dialog in the next frame. Unless SetDialogs was called, the system shows it and the frame lasts until
    /// the player has answered.
    void ShowDialog(Dialog dialog, Answer answer);
    /// Sets a function that shows dialogs inside the game.
    void SetDialogs(std::function<void(const Dialog& dialog, const Answer& answer)> value) {
        dialogs = std::move(value);
    }

    struct Invitation {
        std::string title, text, link;
    };
    /// Offers a text and a link to the player's other programs. Unless SetShareSheet was called, copies them to the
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
    std::function<bool(const std::string&url)> browser, ownPages;
    std::function<void(const Dialog& dialog, const Answer& answer)> dialogs;
    std::function<void(const Invitation& invitation)> shareSheet;
    std::function<void(const std::string& text)> clipboard;
    Cursor cursor = Cursor::Arrow;
};

}  // namespace Engine
