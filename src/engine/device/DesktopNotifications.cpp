/*
 * Keeps scheduled notifications in a JSON file and shows them on the desktop over the D-Bus
 * session bus when their time comes. Update runs in the world's loop after input is polled: it
 * sends what is due, takes in the bus messages and saves any changes. A notification on its way is
 * listed in sent, by the number of its call; the desktop's answer moves it to onDesktop, by the
 * desktop's own number, and sets shownAt. Later signals use that number to report a click or a
 * closing. The entries themselves are found by id, because their places in the list change.
 */
#include "engine/device/DesktopNotifications.h"

#include <algorithm>
#include <cerrno>

#include <dbus/dbus.h>

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/KeptFiles.h"
#include "engine/base/Text.h"
#include "engine/net/WebAddress.h"
#include "engine/net/WebRequest.h"
#include "engine/world/Desktop.h"

namespace Engine {
namespace {

const WorldLocal<DesktopNotifications> desktopNotifications;

constexpr const char* Service = "org.freedesktop.Notifications";
constexpr const char* ServicePath = "/org/freedesktop/Notifications";
constexpr const char* PicturesFolder = "notification-pictures";
constexpr const char* NotificationsFile = "notifications.json";
/// Only the newest are shown after a longer absence, so that the player isn't flooded.
constexpr size_t MostMissed = 3;
// Counts from the time an entry was shown. A click raises Clicked only while the entry is still
// kept.
constexpr int DaysRemembered = 30;
// Applies to each sender separately, and only to notifications not shown yet.
constexpr size_t MostWaiting = 500;

/// Escapes text, because desktops interpret some tags in it.
std::string Escaped(std::string_view text) {
    // The "&" must be replaced first. Otherwise "<" would become "&lt;" and then "&amp;lt;".
    return Replace(Replace(Replace(ValidUtf8(text), "&", "&amp;"), "<", "&lt;"), ">", "&gt;");
}

// The D-Bus library wants the address of the character pointer, not the pointer itself.
void AppendText(DBusMessageIter& to, const std::string& text) {
    const char* characters = text.c_str();
    dbus_message_iter_append_basic(&to, DBUS_TYPE_STRING, &characters);
}

/// Returns the program's name with a capital letter. Some desktops show it above the message.
std::string ProgramName() {
    std::string name = program_invocation_short_name;
    if (!name.empty()) name[0] = char(std::toupper(static_cast<unsigned char>(name[0])));
    return name;
}

// Hints form a dictionary from text to variant, so the value needs a container of its own inside
// the entry. Containers must be closed from the inside out.
void AppendHint(DBusMessageIter& hints, const char* name, const std::string& value) {
    DBusMessageIter entry, variant;
    dbus_message_iter_open_container(&hints, DBUS_TYPE_DICT_ENTRY, nullptr, &entry);
    AppendText(entry, name);
    dbus_message_iter_open_container(&entry, DBUS_TYPE_VARIANT, DBUS_TYPE_STRING_AS_STRING, &variant);
    AppendText(variant, value);
    dbus_message_iter_close_container(&entry, &variant);
    dbus_message_iter_close_container(&hints, &entry);
}

}  // namespace

DesktopNotifications& DesktopNotifications::Of(World& world) {
    return desktopNotifications.Get(world);
}

// Returns the times of waiting notifications later than the given one, in order. Works from the
// file alone. A missing or unreadable file gives an empty list, and notifications due at the same
// moment give one time.
std::vector<DateTime> DesktopNotifications::TimesIn(const std::filesystem::path& dataFolder, DateTime after) {
    std::vector<DateTime> times;
    try {
        const auto text = ReadFile(dataFolder / NotificationsFile);
        if (!text) return times;
        for (const DesktopNotification& one : FromJson<Kept>(*text).notifications) {
            if (!one.shownAt && one.fireTime > after) times.push_back(one.fireTime);
        }
    } catch (const std::exception&) {  // the next start of the program reports the error
    }
    std::ranges::sort(times);
    times.erase(std::unique(times.begin(), times.end()), times.end());
    return times;
}

DesktopNotifications::DesktopNotifications(World& world, bool isPlayerAway)
    : world(world), isPlayerAway(isPlayerAway), file(world.Options().data / NotificationsFile) {
    // FetchPicture names the files by the SHA-256 of their address: 32 bytes, so 64 hexadecimal
    // digits.
    constexpr size_t DigitsOfSha256 = 64;
    std::error_code ignored;
    for (const std::filesystem::path& picture : FindKeptFiles(world.Options().data / PicturesFolder, DigitsOfSha256)) {
        std::filesystem::remove(picture, ignored);
    }
    Load();
    LoopSystem system{typeid(DesktopNotifications), [this] { Update(); }, {}};
    InsertSystem(world.Loop(), typeid(Phase::PollInput), LoopPlace::After, std::move(system));
}

// Catches changes made since the last Update, such as a late call of Schedule.
DesktopNotifications::~DesktopNotifications() {
    Save();
}

// A missing file leaves the list as it is. An unreadable one is moved aside, because the next Save
// writes a new file at the same path.
void DesktopNotifications::Load() {
    try {
        if (const auto text = ReadFile(file)) kept = FromJson<Kept>(*text);
    } catch (const std::exception&) {
        kept = {};
        const std::string aside = file.string() + ".damaged";
        std::error_code ignored;
        std::filesystem::rename(file, aside, ignored);
        Log(LogLevel::Warning, "Can't read the scheduled notifications. The file was renamed to " + aside);
    }
    DropMissed();
}

// Clears out entries that are too old to show or to remember, and lists in missed what came due in
// the meantime. The list is sorted by time first, because the later steps rely on the order: the
// limit for each sender keeps the earliest ones, and missed begins with the oldest.
void DesktopNotifications::DropMissed() {
    const DateTime now = world.Time().UtcNow();
    missed.clear();
    auto& all = kept.notifications;
    std::ranges::stable_sort(all, {}, &DesktopNotification::fireTime);
    const auto isLate = [now](const DesktopNotification& one) {
        return one.isOnlyForItsTime && !one.shownAt && one.fireTime <= now;
    };
    const auto newest = std::ranges::find_if(all.rbegin(), all.rend(), isLate);
    // Of the late notifications meant only for their own time, the newest still comes if the
    // player is away. Its id is read now, because erasing makes the iterator invalid. 0 matches
    // nothing, since Schedule counts up before it assigns an id.
    const int comesLate = isPlayerAway && newest != all.rend() ? newest->id : 0;
    std::erase_if(all, [&](const DesktopNotification& one) {
        if (one.shownAt) return now - *one.shownAt > TimeSpan::FromDays(DaysRemembered);
        return (one.endTime && *one.endTime <= now) || (isLate(one) && one.id != comesLate);
    });
    std::map<std::string, size_t> waiting;  // earlier versions stored any number
    std::erase_if(all, [&waiting](const DesktopNotification& one) {
        return !one.shownAt && ++waiting[one.sender] > MostWaiting;
    });
    for (const DesktopNotification& one : all) {
        if (!one.shownAt && one.fireTime <= now) missed.push_back(one.id);
    }
    // Drops the oldest first: of five missed ones, the first two go and the newest three stay. The
    // entry must go before its id is removed from missed.
    while (missed.size() > MostMissed) {
        std::erase_if(all, [this](const DesktopNotification& one) { return one.id == missed.front(); });
        missed.erase(missed.begin());
    }
}

void DesktopNotifications::Save() {
    // The flag is cleared before writing, so a failed write is logged once and not repeated in
    // each pass of the loop. The next change writes the whole list again.
    if (!std::exchange(isChanged, false)) return;
    try {
        ReplaceFile(file, ToJsonText(kept), PrivateFile);
    } catch (const std::system_error& error) {
        Log(LogLevel::Warning, std::string("Can't save the scheduled notifications: ") + error.what());
    }
}

// Uses up an id even if the sender already has 500 waiting and the notification is dropped; Cancel
// then finds nothing under that id. The list counts as changed in that case too, so that lastId is
// saved and the id isn't given out again after a restart.
int DesktopNotifications::Schedule(DesktopNotification notification) {
    notification.id = ++kept.lastId;
    notification.shownAt.reset();
    isChanged = true;
    const auto waiting = std::ranges::count_if(kept.notifications, [&](const DesktopNotification& one) {
        return !one.shownAt && one.sender == notification.sender;
    });
    if (size_t(waiting) < MostWaiting) kept.notifications.push_back(std::move(notification));
    return kept.lastId;
}

// Leaves missed notifications in place, so a CancelAll right after the start doesn't swallow what
// the player has yet to see. Entries already shown stay too; Forget removes those.
void DesktopNotifications::Cancel(int id) {
    const bool isMissed = std::ranges::find(missed, id) != missed.end();
    isChanged |= !isMissed && std::erase_if(kept.notifications, [id](const DesktopNotification& one) {
                                  return one.id == id && !one.shownAt;
                              }) > 0;
}

void DesktopNotifications::CancelAll(std::string_view sender) {
    // The ids are collected first, because Cancel erases from the list that this loop walks
    // through.
    std::vector<int> ids;
    for (const DesktopNotification& one : kept.notifications) {
        if (one.sender == sender) ids.push_back(one.id);
    }
    for (int id : ids) Cancel(id);
}

// Only asks the desktop to close the messages. They leave onDesktop when the NotificationClosed
// signal arrives in Take. The bus exists whenever there is something to close, because onDesktop
// is filled from its answers.
void DesktopNotifications::Close(std::string_view sender) {
    for (const auto& [onBus, id] : onDesktop) {
        const DesktopNotification* shown = Find(id);
        if (!shown || shown->sender != sender) continue;
        const auto call = SessionBus::CallOf(Service, ServicePath, Service, "CloseNotification");
        const dbus_uint32_t number = onBus;
        dbus_message_append_args(call.get(), DBUS_TYPE_UINT32, &number, DBUS_TYPE_INVALID);
        bus->Send(call);
    }
}

void DesktopNotifications::Forget(int id) {
    isChanged |= std::erase_if(kept.notifications,
                               [id](const DesktopNotification& one) { return one.id == id && one.shownAt; }) > 0;
}

// A notification that was sent but not yet answered still counts as due, since shownAt is set only
// by the answer.
bool DesktopNotifications::AreDue() const {
    return std::ranges::any_of(kept.notifications, [now = world.Time().UtcNow()](const DesktopNotification& one) {
        return !one.shownAt && one.fireTime <= now;
    });
}

// The pointer is valid only until the list changes. Null if the id is unknown, for example after
// Cancel.
DesktopNotification* DesktopNotifications::Entry(int id) {
    const auto found = std::ranges::find(kept.notifications, id, &DesktopNotification::id);
    return found == kept.notifications.end() ? nullptr : &*found;
}
const DesktopNotification* DesktopNotifications::Find(int id) const {
    return const_cast<DesktopNotifications*>(this)->Entry(id);
}

void DesktopNotifications::Update() {
    const DateTime now = world.Time().UtcNow();
    // The exchange stores the new time in every call, so the difference is the gap since the
    // previous one. After a long gap, overdue notifications are sorted out before ShowDue could
    // send them all at once.
    if (now - std::exchange(lastUpdate, now) > TimeSpan::FromMinutes(1)) {  // the computer has slept
        DropMissed();
        isChanged = true;
    }
    ShowDue();
    if (bus) {
        for (const auto& message : bus->Receive()) Take(*message);
    }
    // Comes last, so that changes from sending, from answers and from calls since the last pass go
    // into one write.
    Save();
}

void DesktopNotifications::ShowDue() {
    // A connection that has closed isn't opened again, so from then on nothing is sent.
    if (kept.notifications.empty() || (bus && !bus->IsOpen())) return;
    const DateTime now = world.Time().UtcNow();
    for (size_t i = 0; i < kept.notifications.size(); ++i) {
        DesktopNotification& one = kept.notifications[i];
        if (one.shownAt || one.fireTime > now) continue;
        // The answer takes a while, and until then shownAt is empty. Without this test the same
        // message would be sent again in each pass.
        const bool isUnderWay = std::ranges::any_of(sent, [&](const auto& other) { return other.second == one.id; });
        if (isUnderWay) continue;
        if (!Connect()) return;
        Show(one);
    }
}

// Connects when the first notification is due, not earlier. An explicitly set bus address works
// without a desktop.
bool DesktopNotifications::Connect() {
    if (!bus) {
        if (busAddress.empty() && !Desktop::Current()) return false;  // there is no desktop to show them
        bus = std::make_unique<SessionBus>(busAddress.empty() ? SessionBus::DefaultAddress() : busAddress);
        // The bus delivers broadcast signals only to programs that ask for them. Without this
        // rule, no click or closing would arrive.
        const auto listen = SessionBus::CallOf(DBUS_SERVICE_DBUS, DBUS_PATH_DBUS, DBUS_INTERFACE_DBUS, "AddMatch");
        const char* signals = "type='signal',interface='org.freedesktop.Notifications'";
        dbus_message_append_args(listen.get(), DBUS_TYPE_STRING, &signals, DBUS_TYPE_INVALID);
        bus->Send(listen);
    }
    return bus->IsOpen();
}

void DesktopNotifications::Show(DesktopNotification& notification) {
    if (!IsWebAddress(notification.picture)) return Send(notification, notification.picture);
    // The number 0 marks a picture that is still loading, as there is no call yet. It keeps
    // ShowDue from starting the download again, and must be entered before FetchPicture, which
    // removes it.
    sent.emplace(0, notification.id);
    FetchPicture(notification.id, notification.picture);
}

// Takes the address by value, because the coroutine goes on after its caller has returned and the
// entry may have moved or vanished by then. If the download fails or takes longer than 10 seconds,
// the message is sent without a picture.
Task<> DesktopNotifications::FetchPicture(int id, std::string url) {
    WebRequest request{.url = url};
    request.file = world.Options().data / PicturesFolder / Hex(Sha256(url));
    request.timeout = TimeSpan::FromSeconds(10);
    std::error_code ignored;
    std::filesystem::create_directories(request.file.parent_path(), ignored);
    const WebResponse response = co_await request.Send();
    std::erase_if(sent, [id](const auto& one) { return one.first == 0 && one.second == id; });
    // Looked up again after the wait, since Cancel may have removed the notification meanwhile.
    const DesktopNotification* notification = Find(id);
    if (notification) Send(*notification, response.Ok() ? request.file.string() : std::string());
}

// The arguments must follow the order that Notify prescribes: program, replaced message, icon,
// title, text, actions, hints, duration. Only the text is escaped, because the title is plain text
// by the specification.
void DesktopNotifications::Send(const DesktopNotification& notification, const std::string& picture) {
    const auto call = SessionBus::CallOf(Service, ServicePath, Service, "Notify");
    DBusMessageIter arguments, list;
    dbus_message_iter_init_append(call.get(), &arguments);
    AppendText(arguments, ProgramName());
    // 0 asks for a new message instead of a change to an existing one.
    const dbus_uint32_t replaces = 0;
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_UINT32, &replaces);
    AppendText(arguments, "");  // icon; if empty, the desktop uses that of the program's desktop entry
    AppendText(arguments, ValidUtf8(notification.title));
    AppendText(arguments, Escaped(notification.text));
    dbus_message_iter_open_container(&arguments, DBUS_TYPE_ARRAY, DBUS_TYPE_STRING_AS_STRING, &list);
    AppendText(list, "default");      // the action for a click on the message itself
    AppendText(list, ProgramName());  // not shown, but Xfce ignores actions without a name
    dbus_message_iter_close_container(&arguments, &list);
    dbus_message_iter_open_container(&arguments, DBUS_TYPE_ARRAY, "{sv}", &list);
    AppendHint(list, "desktop-entry", program_invocation_short_name);
    if (!picture.empty()) AppendHint(list, "image-path", ValidUtf8(picture));
    dbus_message_iter_close_container(&arguments, &list);
    const dbus_int32_t desktopDecidesHowLong = -1;
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_INT32, &desktopDecidesHowLong);
    // With no number nothing is recorded as sent, so ShowDue tries the notification again.
    if (const uint32_t number = bus->Send(call)) sent.emplace(number, notification.id);
}

// Handles answers to Notify as well as signals about messages on the desktop.
void DesktopNotifications::Take(DBusMessage& message) {
    const auto answered = sent.find(dbus_message_get_reply_serial(&message));
    // A signal has the reply number 0, which would match a picture that is still loading.
    if (answered != sent.end() && answered->first != 0) {
        // Copied, because TakeAnswer may erase the entry that the iterator points to.
        const int id = answered->second;
        return TakeAnswer(id, message);
    }
    dbus_uint32_t onBus = 0;
    // Both signals begin with the number of the message. The arguments after it aren't needed and
    // are left unread.
    if (!dbus_message_get_args(&message, nullptr, DBUS_TYPE_UINT32, &onBus, DBUS_TYPE_INVALID)) return;
    const auto shown = onDesktop.find(onBus);
    // Signals can concern the messages of other programs, whose numbers aren't listed here.
    if (shown == onDesktop.end()) return;
    const int id = shown->second;
    if (dbus_message_is_signal(&message, Service, "NotificationClosed")) onDesktop.erase(shown);
    if (!dbus_message_is_signal(&message, Service, "ActionInvoked")) return;
    if (Desktop::Current()) Desktop::Current()->BringWindowToFront();
    // Handlers get a copy, since they may call Forget or Schedule and so change the list.
    if (const DesktopNotification* found = Find(id)) Clicked.Raise(DesktopNotification(*found));
}

// An error carries no number, which is how a refusal is recognized. A refusal is logged only the
// first time. It is tried again only if the player is away and none of the messages is on the
// desktop.
void DesktopNotifications::TakeAnswer(int id, DBusMessage& message) {
    dbus_uint32_t onBus = 0;
    const bool isShown = dbus_message_get_args(&message, nullptr, DBUS_TYPE_UINT32, &onBus, DBUS_TYPE_INVALID);
    // Otherwise, the notification stays in the list of sent ones, so it isn't tried again before the next start.
    const bool triesAgain = isPlayerAway && onDesktop.empty();
    if (isShown || triesAgain) std::erase_if(sent, [id](const auto& one) { return one.second == id; });
    if (!isShown) {
        const char* error = dbus_message_get_error_name(&message);
        if (std::exchange(wasRefused, true)) return;
        return Log(LogLevel::Info, std::string("The desktop can't show notifications: ") + (error ? error : ""));
    }
    onDesktop[onBus] = id;
    DesktopNotification* notification = Entry(id);
    // The notification may have been cancelled between the call and its answer. It is on the
    // desktop all the same, but there is no entry left to mark.
    if (!notification) return;
    notification->shownAt = world.Time().UtcNow();
    isChanged = true;
    // From here on it counts as shown, no longer as missed.
    std::erase(missed, id);
    Shown.Raise(DesktopNotification(*notification));
}

}  // namespace Engine
