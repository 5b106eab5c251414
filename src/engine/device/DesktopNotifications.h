#pragma once

#include <map>
#include <optional>

#include "engine/base/Event.h"
#include "engine/device/SessionBus.h"
#include "engine/world/World.h"

namespace Engine {

struct DesktopNotification {
    /// Which part of the program it belongs to.
    std::string sender;
    std::string title, text;
    /// A file, or a web address; empty for none.
    std::string picture;
    DateTime fireTime;
    /// Not shown any more when the program wasn't running at its time.
    bool isOnlyForItsTime = false;
    /// The sender's own.
    Json data;

    // Set by DesktopNotifications
    int id = 0;
    std::optional<DateTime> shownAt;

    void Describe(Fields& f) {
        f("sender", sender)("title", title)("text", text)("picture", picture)("fireTime", fireTime);
        f("isOnlyForItsTime", isOnlyForItsTime)("data", data)("id", id)("shownAt", shownAt);
    }
};

/// Messages that the player's desktop shows beside the program's window. They are planned for a time; one that comes
/// while the program isn't running is shown at its next start. A click on one brings the window to the front. Without a
/// desktop they wait for a start with one. "notifications.json" of the data folder keeps them. Main thread only.
class DesktopNotifications final : public Object {
public:
    /// For the player who isn't there, messages that are only for their time come late too, the newest of them.
    explicit DesktopNotifications(World& world, bool isPlayerAway = false);
    ~DesktopNotifications() override;
    static DesktopNotifications& Of(World& world);
    /// When those are due that a program with this data folder has planned, after a moment.
    static std::vector<DateTime> TimesIn(const std::filesystem::path& dataFolder, DateTime after);

    /// Gives the id.
    int Schedule(DesktopNotification notification);
    /// What is shown already stays; so does what was missed and is about to be shown.
    void Cancel(int id);
    void CancelAll(std::string_view sender);
    /// Takes what the desktop still shows off it.
    void Close(std::string_view sender);
    /// Planned, or shown in the last thirty days; else null.
    const DesktopNotification* Find(int id) const;
    /// That it was shown.
    void Forget(int id);
    /// Some should be on the desktop by now.
    bool AreDue() const;

    /// The desktop has it.
    Event<const DesktopNotification&> Shown;
    Event<const DesktopNotification&> Clicked;

    /// Instead of the bus of the player's session, which only programs with a window use.
    void SetBusAddress(std::string value) { busAddress = std::move(value); }

private:
    struct Kept {
        int lastId = 0;
        std::vector<DesktopNotification> notifications;
        void Describe(Fields& f) { f("lastId", lastId)("notifications", notifications); }
    };
    void Load();
    void Save();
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
    /// Its time came while the program wasn't running.
    std::vector<int> missed;
    /// On their way to the desktop: by number of the message, zero while the picture is fetched.
    std::multimap<uint32_t, int> sent;
    /// Ours by those of the desktop.
    std::map<uint32_t, int> onDesktop;
    std::string busAddress;
    std::unique_ptr<SessionBus> bus;
};

}  // namespace Engine
