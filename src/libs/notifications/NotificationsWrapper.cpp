/*
 * Answers calls to the device class "NotificationsWrapper" with desktop notifications.
 * AddDesktopNotificationsWrapper installs a handler that passes the method name and JSON arguments
 * to CallWrapper, which reads the arguments by position and leaves scheduling to ShowLater. Delays
 * arrive in seconds and become UTC times there.
 */
#include "libs/notifications/NotificationsWrapper.h"

#include "engine/device/DesktopNotifications.h"
#include "engine/device/Device.h"

namespace Dravo {
namespace {

using Engine::Json;

// Schedule and CancelAll must use the same sender, or "Clear" would miss the notifications made
// here.
constexpr const char* ReminderSender = "game";

/// True for reminders to return to the game. They aren't shown late, because the player has already returned by then.
bool IsOnlyForItsTime(const std::string& tag) {
    return tag.starts_with("retention");
}

// Both delays count from the same moment. With seconds = 60 and secondsToEnd = 300, the
// notification fires after one minute and ends four minutes after that.
Json ShowLater(Engine::World& world, const std::string& tag, const std::string& title, const std::string& text,
               int seconds, const std::string& picture = {}, std::optional<int> secondsToEnd = {}) {
    const Engine::DateTime now = world.Time().UtcNow();
    Engine::DesktopNotification notification{.sender = ReminderSender,
                                             .title = title,
                                             .text = text,
                                             .picture = picture,
                                             .fireTime = now.AddSeconds(seconds),
                                             .isOnlyForItsTime = IsOnlyForItsTime(tag)};
    if (secondsToEnd) notification.endTime = now.AddSeconds(*secondsToEnd);
    return Engine::DesktopNotifications::Of(world).Schedule(std::move(notification));
}

/// Handles calls to the device class. Images and icons from the phone app's resources aren't available here, so they
/// are left out.
Json CallWrapper(Engine::World& world, std::string_view method, const std::vector<Json>& arguments) {
    // Throws std::out_of_range if the caller passed too few arguments.
    const auto text = [&](size_t i) { return arguments.at(i).get<std::string>(); };
    // Shows missed notifications before Clear can delete them.
    if (method == "Init") Engine::DesktopNotifications::Of(world);
    if (method == "Clear") Engine::DesktopNotifications::Of(world).CancelAll(ReminderSender);
    if (method == "HasPermission") return true;
    // Must come before the next branch, which also accepts "DisplayLater" and would drop the end
    // time in the fifth argument.
    if (method == "DisplayLater" && arguments.size() > 4) {
        return ShowLater(world, text(0), text(1), text(2), arguments[3].get<int>(), {}, arguments[4].get<int>());
    }
    if (method == "DisplayLater" || method == "DisplayLaterWithLocalPicture") {
        return ShowLater(world, text(0), text(1), text(2), arguments.at(3).get<int>());
    }
    // Argument 4 is the picture. The end time is argument 7, so it is used only if there are at
    // least eight arguments; 5 and 6 are ignored.
    if (method == "DisplayLaterWithUrlPicture") {
        return ShowLater(world, text(0), text(1), text(2), arguments.at(3).get<int>(), text(4),
                         arguments.size() > 7 ? std::optional(arguments[7].get<int>()) : std::nullopt);
    }
    // Takes a single argument, a JSON text. Missing members become empty texts, and a missing
    // delay becomes 0, which means now.
    if (method == "DisplayLaterWithCustomNotification") {
        const Json custom = Engine::ParseJson(text(0));
        return ShowLater(world, custom.value("tag", ""), custom.value("title", ""), custom.value("description", ""),
                         custom.value("delayInSeconds", 0));
    }
    // "Init", "Clear" and unknown methods end here with an empty result.
    return {};
}

}  // namespace

void AddDesktopNotificationsWrapper() {
    Engine::World& world = Engine::World::Current();
    Engine::Device& device = Engine::Device::Of(world);
    if (device.HasClass("NotificationsWrapper")) return;
    // The handler keeps a reference to the world, so it must not be called after the world is
    // gone.
    device.SetClass("NotificationsWrapper",
                    [&world](std::string_view method, const std::vector<Json>& arguments,
                             const Engine::DeviceListener&) { return CallWrapper(world, method, arguments); });
}

}  // namespace Dravo
