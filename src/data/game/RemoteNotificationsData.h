#pragma once

#include <string>
#include <vector>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// A notification that the server plans and the device shows.
struct RemoteNotification {
    struct LocalizationData {
        std::string title, message;
        void Describe(Engine::Fields& fields) { fields("Title", title)("Message", message); }
    };
    /// By the beginning of a language's code, as a regular expression.
    using LocalizationDict = Engine::OrderedMap<std::string, LocalizationData>;

    std::string id;
    LocalizationDict localization;
    std::string pictureURL;
    /// Seconds since 1970.
    uint32_t fireAtUnix = 0;
    /// 0: never.
    uint32_t repeatAfterMinutes = 0;

    void Describe(Engine::Fields& fields);

    /// Of the first key that fits, else of "en"; null when there is neither.
    const LocalizationData* GetLocalizationDataForLanguage(std::string_view language) const;
    /// The next time, or the last one when there is no more.
    Engine::DateTime GetFireUtcDate() const;
};

struct RemoteNotificationsConfig {
    std::vector<RemoteNotification> remoteNotifications;
    void Describe(Engine::Fields& fields) { fields("RemoteNotifications", remoteNotifications); }
};

class RemoteNotificationsData : public RemoteConfigurableData<RemoteNotificationsConfig> {};

}  // namespace Stratolance
