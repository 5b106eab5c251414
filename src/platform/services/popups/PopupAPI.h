#pragma once

#include "platform/core/networking/PlatformNetworking.h"
#include "platform/services/popups/Popup.h"

namespace Harrowen::Platform::Popups {

/// Error of a request to a live-ops service. StatusCode is the HTTP status. For errors in the client, it is the most
/// similar status, such as 500 for an answer that can't be parsed.
struct Error {
    int StatusCode = 0;
    std::string ErrorMessage;
    /// Why the answer can't be used. Empty for other errors.
    std::string Exception;
};

/// Result of a request. Error is only valid if Value is empty.
template <class T>
struct ServiceReply {
    std::optional<T> Value;
    Popups::Error Error;
};

/// Identifies the game and the player in requests to the live-ops services.
struct LiveOpsPlayer {
    int GameId = 0;
    std::string PlayerId;

    /// Returns the query parameters that every request needs.
    std::vector<std::pair<std::string, std::string>> Query(const std::string& language) const;
};

/// Fetches popups from the live-ops service and caches them until the game ends. Main thread only. Requests that are
/// running when this object is destroyed still complete.
class PopupAPI {
public:
    using Tags = Engine::OrderedMap<std::string, std::vector<std::string>>;

    PopupAPI(const PlatformNetworking& networking, PlatformLogger logger, LiveOpsPlayer player)
        : networking(networking), logger(std::move(logger)), player(std::move(player)) {}

    Engine::Task<ServiceReply<std::vector<Popup>>> GetPopupsById(const std::vector<std::string>& popupIds,
                                                                 const std::string& language) const;
    /// Returns the ids of the popups for each tag.
    Engine::Task<ServiceReply<Tags>> GetPopupIdsWithTags(const std::string& language) const;
    std::vector<Popup> GetCachedPopups() const;

    /// Refuses all requests until Resume() is called.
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
