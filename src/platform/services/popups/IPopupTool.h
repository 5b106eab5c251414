#pragma once

#include "engine/base/Event.h"
#include "platform/services/popups/IResourcesManager.h"
#include "platform/services/popups/PopupData.h"

namespace Harrowen::Platform::Popups {

struct ShowSuccessArgs {
    std::string PopupId;
    /// What it sells; empty for an announcement.
    std::vector<ProductData> OfferData;
};

/// What happens to popups that somebody asked for.
struct PopupEvents {
    /// It is on the screen.
    Engine::Event<const ShowSuccessArgs&> OnShowSuccess;
    /// Gets the popup and one of ShowPopupErrors.
    Engine::Event<const std::string&, const std::string&> OnPopupShowError;
    /// It is about to be shown.
    Engine::Event<const std::string&> OnPopupReadyToShow;
    Engine::Event<const std::string&> OnPopupLoadStarted;
};

/// Gets popups and shows them, one at a time, as soon as the game allows it. Main thread only.
class IPopupTool : public PopupEvents {
public:
    virtual ~IPopupTool() = default;

    /// After each download, with all popups that are known.
    Engine::Event<const std::vector<Popup>&> OnPopupsDownloaded;

    virtual bool IsNetworkEnabled() const = 0;
    virtual void SetNetworkEnabled(bool enabled) = 0;

    /// Now or later; OnShowSuccess tells when. False when it was refused, as an offer that is sold out. The impression
    /// only goes into the analytics.
    virtual bool ShowPopup(const std::string& popupId, const std::string& impression = {}) = 0;
    virtual void HidePopup() = 0;
    virtual bool PopupVisible() const = 0;
    virtual bool HasPendingPopups() const = 0;
    /// Takes up one that waits, if its time has come.
    virtual void RetryPopups() = 0;

    /// Downloads these, too.
    virtual void UpdatePopupList(const std::vector<std::string>& popupIds) = 0;
    virtual bool IsPopupDownloaded(const std::string& popupId) const = 0;
    /// For lists and callbacks of other sources; null when popups don't work on this device.
    virtual IResourcesManager* Resources() = 0;
    virtual void ReloadOffers() = 0;
};

}  // namespace Harrowen::Platform::Popups
