#pragma once

#include <map>
#include <optional>

#include "engine/base/Event.h"
#include "engine/device/SessionBus.h"
#include "engine/world/World.h"

namespace Engine {

/// A message that the player's desktop shows at a certain time.
struct DesktopNotification {
    /// Name of the part of the program that scheduled it, for CancelAll and Close.
    std::string sender;
    std::string title, text;
    /// Path of a file or a web address. Empty if there is no picture.
    std::string picture;
    DateTime fireTime;
    /// If true, the notification is dropped unless the program is running at fireTime.
    bool isOnlyForItsTime = false;
    /// If set, the notification is dropped instead of being shown after this time.
    std::optional<DateTime> endTime;
    /// Any data of the sender.
    Json data;

    // DesktopNotifications sets the following fields.
    int id = 0;
    std::optional<DateTime> shownAt;

    void Describe(Fields& f) {
        f("sender", sender)("title", title)("text", text)("picture", picture)("fireTime", fireTime);
        f("isOnlyForItsTime", isOnlyForItsTime)("endTime", endTime)("data", data)("id", id)("shownAt", shownAt);
    }
};

/// Schedules notifications on the player's desktop. If one becomes due while the program isn't running, or while no
/// desktop is available, it is shown at the next start with a desktop. If one becomes due while the computer sleeps, it
/// is shown when the computer wakes up. If many were missed, only the newest are shown. Clicking a notification brings
/// the window to the front. Notifications are stored in "notifications.json" in the data folder. Main thread only.
class DesktopNotifications final : public Object {
public:
    /// Pass true if the system started the program just to remind the player. Then the newest notification with
    /// isOnlyForItsTime is shown even if its time has passed. Until the desktop has shown one, refused notifications
    /// are tried again in the next frame, because some desktops show none in the first seconds after the login.
    explicit DesktopNotifications(World& world, bool isPlayerAway = false);
    ~DesktopNotifications() override;
    static DesktopNotifications& Of(World& world);
    /// Returns the times after the given one at which notifications that are stored in a data folder are due.
    static std::vector<DateTime> TimesIn(const std::filesystem::path& dataFolder, DateTime after);

    /// Schedules a notification and returns its id. Ignores it if the sender has 500 others waiting: a server that the
    /// player has visited may have sent any number of them.
    int Schedule(DesktopNotification notification);
    /// Cancels a notification that isn't due yet. Does nothing if it was already shown, or if it was missed and is
    /// about to be shown.
    void Cancel(int id);
    void CancelAll(std::string_view sender);
    /// Removes the sender's notifications from the desktop.
    void Close(std::string_view sender);
    /// Returns a notification that is scheduled or was shown in the last thirty days; otherwise null.
    const DesktopNotification* Find(int id) const;
    /// Deletes the record of a notification that was shown.
    void Forget(int id);
    /// Stores changes now instead of at the end of the frame.
    void Save();
    /// Returns true if a notification is due but hasn't been shown yet.
    bool AreDue() const;
    /// Returns true if the desktop still shows a notification of this run. Some desktops remove them when the program
    /// ends.
    bool AreShown() const { return bus && bus->IsOpen() && !onDesktop.empty(); }

    /// Raised when the desktop has accepted a notification.
    Event<const DesktopNotification&> Shown;
    Event<const DesktopNotification&> Clicked;

    /// Sets the address of the D-Bus over which notifications are sent to the desktop. By default, the player's session
    /// bus is used, but only if the program has a window.
    void SetBusAddress(std::string value) { busAddress = std::move(value); }

private:
    struct Kept {
        int lastId = 0;
        std::vector<DesktopNotification> notifications;
        void Describe(Fields& f) { f("lastId", lastId)("notifications", notifications); }
    };
    void Load();
    /// Drops notifications that became due while the program couldn't show them, except for the newest.
    void DropMissed();
    void Update();
    void ShowDue();
    void Show(DesktopNotification& notification);
    Task<> FetchPicture(int id, std::string url);
    bool Connect();
    void Send(const DesktopNotification& notification, const std::string& picture);
    void Take(DBusMessage& message);
    void TakeAnswer(int id, DBusMessage& message);
    DesktopNotification* Entry(int id);

    World& world;
    const bool isPlayerAway;
    const std::filesystem::path file;
    Kept kept;
    bool isChanged = false;
    DateTime lastUpdate = world.Time().UtcNow();
    /// Ids of notifications that became due while the program wasn't running or the computer slept.
    std::vector<int> missed;
    /// True once the desktop has refused a notification.
    bool wasRefused = false;
    /// Ids of notifications that the desktop hasn't confirmed yet. The key is the serial number of the D-Bus message,
    /// or 0 while the picture is being downloaded.
    std::multimap<uint32_t, int> sent;
    /// Maps the desktop's ids to ours.
    std::map<uint32_t, int> onDesktop;
    std::string busAddress;
    std::unique_ptr<SessionBus> bus;
};

}  // namespace Engine
