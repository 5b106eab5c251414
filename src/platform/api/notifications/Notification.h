#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "platform/api/Result.h"

namespace Harrowen::Platform::Notifications {

enum class NotificationStyle { None, BigPictureStyle, BigTextStyle };

/// What to do if the picture can't be loaded.
enum class NotificationImageFallback { DoNotShow, ShowWithoutImage };

/// A message that the device shows at a set time, even if the game isn't running.
struct Notification {
    std::string Title, Description;
    /// Colour of the app icon.
    Engine::Color Color{0, 0, 0, 0};
    std::string ChannelId;
    Engine::DateTime FireTime;
    std::string CampaignId;
    std::string AppIconId, AdditionalIconId;
    NotificationStyle Style = NotificationStyle::None;
    std::string ImageURL;
    NotificationImageFallback NotificationImageFallbackStrategy = NotificationImageFallback::DoNotShow;
    /// Id for the game's own use.
    std::string CustomId;
};

/// Data that is stored about a notification until it is shown.
struct ScheduledNotification {
    Engine::DateTime fireDate;
    std::string channelId, campaignId, customId;

    ScheduledNotification() = default;
    explicit ScheduledNotification(const Notification& notification)
        : fireDate(notification.FireTime),
          channelId(notification.ChannelId),
          campaignId(notification.CampaignId),
          customId(notification.CustomId) {}
    void Describe(Engine::Fields& fields) {
        fields("fireDate", fireDate)("channelId", channelId)("campaignId", campaignId)("customId", customId);
    }
};

/// Builds a notification, and rejects one that devices wouldn't show.
class NotificationBuilder {
public:
    static NotificationBuilder Create(std::string title, std::string description);

    NotificationBuilder& WithDateTimeTrigger(Engine::DateTime time);
    NotificationBuilder& WithCustomChannel(std::string channelId);
    NotificationBuilder& WithCampaign(std::string campaignId);
    NotificationBuilder& WithAppIcon(std::string iconId, Engine::Color color = {0, 0, 0, 0});
    NotificationBuilder& WithAdditionalIcon(std::string iconId);
    NotificationBuilder& WithStyle(NotificationStyle style);
    NotificationBuilder& WithImageURL(std::string url, NotificationImageFallback fallback);
    NotificationBuilder& WithCustomId(std::string id);

    /// Fails with std::invalid_argument if a text is missing or too long, or if there is a picture without
    /// BigPictureStyle. Fails with std::logic_error if no time was set.
    Result<Notification> Build() const;

private:
    Notification notification;
    bool hasTrigger = false;
};

}  // namespace Harrowen::Platform::Notifications
