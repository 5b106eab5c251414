#pragma once

#include "engine/base/Event.h"
#include "platform/services/popups/IResourcesManager.h"
#include "platform/services/popups/PopupData.h"

namespace Harrowen::Platform::Popups {

struct ShowSuccessArgs {
    std::string PopupId;
    /// Products that the popup sells. Empty for an announcement.
    std::vector<ProductData> OfferData;
};

/// Events about popups that were requested.
struct PopupEvents {
    /// Raised when a popup is visible.
    Engine::Event<const ShowSuccessArgs&> OnShowSuccess;
    /// The arguments are the popup's id and one of ShowPopupErrors.
    Engine::Event<const std::string&, const std::string&> OnPopupShowError;
    /// Raised with the popup's id, just before it becomes visible.
    Engine::Event<const std::string&> OnPopupReadyToShow;
    Engine::Event<const std::string&> OnPopupLoadStarted;
};

/// Downloads popups, and shows them one at a time when the game allows it. Main thread only.
class IPopupTool : public PopupEvents {
public:
    virtual ~IPopupTool() = default;

    /// Raised after each download, with all popups known so far.
    Engine::Event<const std::vector<Popup>&> OnPopupsDownloaded;

    virtual bool IsNetworkEnabled() const = 0;
    virtual void SetNetworkEnabled(bool enabled) = 0;

    /// Shows the popup now or later; OnShowSuccess reports when. `impression` is only passed on to analytics.
    virtual void ShowPopup(const std::string& popupId, const std::string& impression = {}) = 0;
    virtual void HidePopup() = 0;
    virtual bool PopupVisible() const = 0;
    virtual bool HasPendingPopups() const = 0;
    /// Shows the next waiting popup, if that is possible now.
    virtual void RetryPopups() = 0;

    /// Adds popups to the list of popups to download.
    virtual void UpdatePopupList(const std::vector<std::string>& popupIds) = 0;
    virtual bool IsPopupDownloaded(const std::string& popupId) const = 0;
    /// Returns the object that downloads popups, for callers with their own lists and callbacks. Null if this device
    /// doesn't support popups.
    virtual IResourcesManager* Resources() = 0;
    virtual void ReloadOffers() = 0;
};

}  // namespace Harrowen::Platform::Popups
