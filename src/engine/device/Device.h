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

/// Takes what a device class reports later, by method name, perhaps on another thread.
using DeviceListener = std::function<Json(std::string_view method, const std::vector<Json>& arguments)>;
/// Stands for a class of the device's system and all its objects.
using DeviceClass =
    std::function<Json(std::string_view method, const std::vector<Json>& arguments, const DeviceListener& listener)>;

/// What only the player's device can do. A phone's system is reached by the names of its classes and methods; here
/// whoever knows a class stands in for it with SetClass. The arguments are those of the phone's method without the
/// running activity, which is always this program, and without the listener, which is given apart.
///
/// Any thread may call it.
class Device {
public:
    explicit Device(World& world);
    static Device& Of(World& world);
    static Device& Current();

    /// Null when the device has no such class or method: that reads as false, 0 or an empty text, so what this device
    /// can't do reports itself as unavailable.
    Json Call(std::string_view className, std::string_view method, const std::vector<Json>& arguments = {},
              const DeviceListener& listener = {});
    template <class T>
    T Get(std::string_view className, std::string_view method, const std::vector<Json>& arguments = {}) {
        Json answer = Call(className, method, arguments);
        return answer.is_null() ? T() : FromJson<T>(answer);
    }
    bool HasClass(std::string_view name) const { return bool(FindClass(name)); }
    /// A name without a package stands for that class in every package. There from the start: "DeviceInfo".
    void SetClass(std::string name, DeviceClass value);

    /// A message from the device's side to the components of an entity, in the next frame.
    void SendMessage(std::string entity, std::string method, Json argument = {});

    /// Opens an http or https address in the player's browser. False for any other address, and when there is no
    /// display.
    bool OpenUrl(const std::string& url);
    void SetBrowser(std::function<bool(const std::string& url)> value) { browser = std::move(value); }
    /// Asked before the browser: for addresses of pages that the program shows itself, and of which it returns true.
    void SetOwnPages(std::function<bool(const std::string& url)> value) { ownPages = std::move(value); }

    struct Dialog {
        std::string title, message;
        std::vector<std::string> buttons;
        bool operator==(const Dialog&) const = default;
    };
    /// Receives the number of the pressed button, or -1 when the player closes the dialog or there is no display.
    using Answer = std::function<void(int button)>;
    /// In the next frame. Where nobody shows it in the game, that frame lasts until the player has answered.
    void ShowDialog(Dialog dialog, Answer answer);
    void SetDialogs(std::function<void(const Dialog& dialog, const Answer& answer)> value) {
        dialogs = std::move(value);
    }

    struct Invitation {
        std::string title, text, link;
    };
    /// Offers a text and a link to the player's other programs. Where none takes them by itself, they go to the
    /// clipboard and a dialog shows them.
    void Share(const Invitation& invitation);
    void SetShareSheet(std::function<void(const Invitation& invitation)> value) { shareSheet = std::move(value); }

    /// For other programs to paste. Main thread only, like the cursor.
    void CopyText(const std::string& text) { clipboard(text); }
    void SetClipboard(std::function<void(const std::string& text)> value) { clipboard = std::move(value); }

    using Cursor = CursorShape;
    /// The shape of the mouse's cursor.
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
