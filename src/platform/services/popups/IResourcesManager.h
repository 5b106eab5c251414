#pragma once

#include <filesystem>
#include <functional>
#include <memory>

#include "engine/base/Event.h"
#include "platform/services/popups/Popup.h"

namespace Harrowen::Platform::Popups {

class IPopupData;

/// A list of popups from one source. `Source` is a name that each part of the program chooses for itself.
struct PopupListUpdate {
    std::string Source;
    std::vector<std::string> PopupIds;
};

struct OnResourceDownloadedEventArgs {
    std::string Id;
    /// Number of popups that are still waiting for their download.
    int DownloadQueueCount = 0;
    std::shared_ptr<IPopupData> Data;
};

struct OnResourceErrorDownloadEventArgs {
    std::string Id, ErrorMessage;
    int DownloadQueueCount = 0;
};

/// Callbacks for the popups that one source has requested.
struct DownloadCallbacks {
    std::string Source;
    std::function<void(const std::string& popupId)> DownloadCallback;
    std::function<void(const std::string& popupId, const std::string& error)> DownloadErrorCallback;
};

/// Provides the popups that are on this device, and downloads the ones that are requested. Main thread only.
class IResourcesManager {
public:
    virtual ~IResourcesManager() = default;

    Engine::Event<const OnResourceDownloadedEventArgs&> OnResourceDownloaded;
    Engine::Event<const OnResourceErrorDownloadEventArgs&> OnResourceErrorDownload;

    /// Adds to the popups that the source requests.
    virtual void UpdatePopupsToDownload(const PopupListUpdate& update) = 0;
    /// Replaces the popups that the source requests.
    virtual void OverridePopupsToDownload(const PopupListUpdate& update) = 0;
    virtual void RemovePopupsToDownload(const PopupListUpdate& update) = 0;
    /// Returns the popups that the source requests. Null if there are none.
    virtual const std::vector<std::string>* GetPopupListBySource(const std::string& source) const = 0;
    /// Sets the source's callbacks. A callback that is unset in `callbacks` doesn't replace an earlier one.
    virtual void RegistryOnDownloadCallbacks(const DownloadCallbacks& callbacks) = 0;
    virtual void RemoveOnDownloadCallbacks(const std::string& source) = 0;

    /// Writes the popup's page as it should be shown now. additionalTransformation maps placeholders, including their
    /// braces, to texts. If a placeholder has several pictures, `order` is the index of the one to use. Returns false
    /// if it fails.
    virtual bool TransformPopup(const IPopupData& popup, const Texts& additionalTransformation, size_t order) = 0;
    /// Returns whether the popup is completely downloaded.
    virtual bool IsResourcesAvailable(const std::string& popupId) const = 0;
    /// Returns whether any source has requested the popup, or whether it is downloaded already.
    virtual bool IsPopupIdOnList(const std::string& popupId) const = 0;
    /// Null if the popup isn't downloaded.
    virtual std::shared_ptr<IPopupData> GetPopupDataById(const std::string& popupId) const = 0;
    virtual std::filesystem::path GetPopupHtmlPath(const std::string& popupId) const = 0;

    virtual void ResumeDownload() = 0;
    virtual void PauseDownload() = 0;
};

}  // namespace Harrowen::Platform::Popups
