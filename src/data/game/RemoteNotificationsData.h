#pragma once

#include <string>
#include <vector>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// A notification that the server has configured and the device shows.
struct RemoteNotification {
    struct LocalizationData {
        std::string title, message;
        void Describe(Engine::Fields& fields) { fields("Title", title)("Message", message); }
    };
    /// Texts by language. Keys are regular expressions that match the beginning of a language code.
    using LocalizationDict = Engine::OrderedMap<std::string, LocalizationData>;

    std::string id;
    LocalizationDict localization;
    std::string pictureURL;
    /// Unix seconds.
    uint32_t fireAtUnix = 0;
    /// 0 if the notification is shown only once.
    uint32_t repeatAfterMinutes = 0;

    void Describe(Engine::Fields& fields);

    /// Returns the texts of the first key that matches the language, or else those of "en". Null if there are neither.
    const LocalizationData* GetLocalizationDataForLanguage(std::string_view language) const;
    /// Returns the next time at which the notification is shown, or the last time if it isn't shown again.
    Engine::DateTime GetFireUtcDate() const;
};

struct RemoteNotificationsConfig {
    std::vector<RemoteNotification> remoteNotifications;
    void Describe(Engine::Fields& fields) { fields("RemoteNotifications", remoteNotifications); }
};

class RemoteNotificationsData : public RemoteConfigurableData<RemoteNotificationsConfig> {};

}  // namespace Stratolance
