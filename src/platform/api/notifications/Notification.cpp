/*
 * Collects the parts of a notification step by step and checks them together at the end. The
 * setters only store what they get and return the same builder for chaining, so their order
 * doesn't matter and a repeated call overwrites the earlier value. Build then checks the whole and
 * returns either a copy of the notification or the first problem found.
 */
#include "platform/api/notifications/Notification.h"

#include "engine/base/Text.h"

namespace Harrowen::Platform::Notifications {
namespace {

constexpr size_t LongestTitle = 50, LongestDescription = 150;

// Counts UTF-16 units, not bytes or visible characters: an emoji outside the basic plane counts as
// two. A title of exactly 50 units passes, one of 51 throws.
void CheckNotificationLength(const char* name, const std::string& text, size_t longest) {
    if (Engine::Utf16Length(text) <= longest) return;
    throw std::invalid_argument(std::string(name) + " exceeded the maximum size of " + std::to_string(longest) +
                                " characters.");
}

}  // namespace

NotificationBuilder NotificationBuilder::Create(std::string title, std::string description) {
    NotificationBuilder builder;
    builder.notification.Title = std::move(title);
    builder.notification.Description = std::move(description);
    return builder;
}

NotificationBuilder& NotificationBuilder::WithDateTimeTrigger(Engine::DateTime time) {
    notification.FireTime = time;
    // FireTime holds a value even if nobody set one, so this flag is what tells Build that a time
    // was chosen.
    hasTrigger = true;
    return *this;
}
NotificationBuilder& NotificationBuilder::WithCustomChannel(std::string channelId) {
    notification.ChannelId = std::move(channelId);
    return *this;
}
NotificationBuilder& NotificationBuilder::WithCampaign(std::string campaignId) {
    notification.CampaignId = std::move(campaignId);
    return *this;
}
NotificationBuilder& NotificationBuilder::WithAppIcon(std::string iconId, Engine::Color color) {
    notification.AppIconId = std::move(iconId);
    notification.Color = color;
    return *this;
}
NotificationBuilder& NotificationBuilder::WithAdditionalIcon(std::string iconId) {
    notification.AdditionalIconId = std::move(iconId);
    return *this;
}
NotificationBuilder& NotificationBuilder::WithStyle(NotificationStyle style) {
    notification.Style = style;
    return *this;
}
NotificationBuilder& NotificationBuilder::WithImageURL(std::string url, NotificationImageFallback fallback) {
    notification.ImageURL = std::move(url);
    notification.NotificationImageFallbackStrategy = fallback;
    return *this;
}
NotificationBuilder& NotificationBuilder::WithCustomId(std::string id) {
    notification.CustomId = std::move(id);
    return *this;
}

Result<Notification> NotificationBuilder::Build() const {
    try {
        CheckNotificationLength("Title", notification.Title, LongestTitle);
        CheckNotificationLength("Description", notification.Description, LongestDescription);
        if (notification.Title.empty()) throw std::invalid_argument("Title cannot be null or empty.");
        if (notification.Description.empty()) throw std::invalid_argument("Description cannot be null or empty.");
        if (!hasTrigger) throw std::logic_error("Cannot create notification without a trigger");
        // Checked here and not in the setters, because WithStyle may be called after WithImageURL.
        // BigPictureStyle without a picture passes.
        if (!notification.ImageURL.empty() && notification.Style != NotificationStyle::BigPictureStyle) {
            throw std::invalid_argument("Style must be BigPictureStyle when ImageURL is provided.");
        }
        return Result<Notification>::Success(notification);
    } catch (const std::logic_error&) {
        // std::invalid_argument derives from std::logic_error, so this handler turns all the
        // checks above into a failed result. Other exceptions, such as std::bad_alloc, still reach
        // the caller.
        return Result<Notification>::Error(std::current_exception());
    }
}

}  // namespace Harrowen::Platform::Notifications
