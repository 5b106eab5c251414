#pragma once

#include "platform/core/networking/PlatformNetworking.h"
#include "platform/services/popups/Popup.h"

namespace Harrowen::Platform::Popups {

/// Why a service gave nothing; the code is like one of HTTP.
struct Error {
    int StatusCode = 0;
    std::string ErrorMessage;
};

/// The error counts when there is no value.
template <class T>
struct ServiceReply {
    std::optional<T> Value;
    Popups::Error Error;
};

/// For whom the live-ops services answer.
struct LiveOpsPlayer {
    int GameId = 0;
    std::string PlayerId;

    /// What every request says, in this language.
    std::vector<std::pair<std::string, std::string>> Query(const std::string& language) const;
};

/// Gets popups from the service that has them, and remembers them for this run. Main thread only; answers still come
/// when it has ended.
class PopupAPI {
public:
    using Tags = Engine::OrderedMap<std::string, std::vector<std::string>>;

    PopupAPI(const PlatformNetworking& networking, PlatformLogger logger, LiveOpsPlayer player)
        : networking(networking), logger(std::move(logger)), player(std::move(player)) {}

    Engine::Task<ServiceReply<std::vector<Popup>>> GetPopupsById(const std::vector<std::string>& popupIds,
                                                                 const std::string& language) const;
    /// The popups of each tag.
    Engine::Task<ServiceReply<Tags>> GetPopupIdsWithTags(const std::string& language) const;
    std::vector<Popup> GetCachedPopups() const;

    /// Every request is refused until it resumes.
    void Pause() { isPaused = true; }
    void Resume() { isPaused = false; }

private:
    using Cache = Engine::OrderedMap<std::string, Popup>;
    PlatformRequest RequestFor(std::string_view what, const std::string& language) const;

    const PlatformNetworking networking;
    const PlatformLogger logger;
    const LiveOpsPlayer player;
    const std::shared_ptr<Cache> cache = std::make_shared<Cache>();
    bool isPaused = false;
};

}  // namespace Harrowen::Platform::Popups
