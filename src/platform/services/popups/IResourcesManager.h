#pragma once

#include <filesystem>
#include <functional>
#include <memory>

#include "engine/base/Event.h"
#include "platform/services/popups/Popup.h"

namespace Harrowen::Platform::Popups {

class IPopupData;

/// Popups that somebody wants.
struct PopupListUpdate {
    std::string Source;
    std::vector<std::string> PopupIds;
};

struct OnResourceDownloadedEventArgs {
    std::string Id;
    /// Popups that still wait for their download.
    int DownloadQueueCount = 0;
    std::shared_ptr<IPopupData> Data;
};

struct OnResourceErrorDownloadEventArgs {
    std::string Id, ErrorMessage;
    int DownloadQueueCount = 0;
};

/// What a source hears of its own popups.
struct DownloadCallbacks {
    std::string Source;
    std::function<void(const std::string& popupId)> DownloadCallback;
    std::function<void(const std::string& popupId, const std::string& error)> DownloadErrorCallback;
};

/// The popups that are on this device, and the way to get more. Main thread only.
class IResourcesManager {
public:
    virtual ~IResourcesManager() = default;

    Engine::Event<const OnResourceDownloadedEventArgs&> OnResourceDownloaded;
    Engine::Event<const OnResourceErrorDownloadEventArgs&> OnResourceErrorDownload;

    /// Adds to what the source wants.
    virtual void UpdatePopupsToDownload(const PopupListUpdate& update) = 0;
    /// Replaces it.
    virtual void OverridePopupsToDownload(const PopupListUpdate& update) = 0;
    virtual void RemovePopupsToDownload(const PopupListUpdate& update) = 0;
    /// Null for one that wants nothing.
    virtual const std::vector<std::string>* GetPopupListBySource(const std::string& source) const = 0;
    /// One that is set replaces the source's earlier one.
    virtual void RegistryOnDownloadCallbacks(const DownloadCallbacks& callbacks) = 0;
    virtual void RemoveOnDownloadCallbacks(const std::string& source) = 0;

    /// Writes the page as it is to be shown now, with these texts in place of their placeholders, braces included. The
    /// order chooses among several pictures for one place. False when it can't.
    virtual bool TransformPopup(const IPopupData& popup, const Texts& additionalTransformation, size_t order) = 0;
    /// Everything of the popup is there.
    virtual bool IsResourcesAvailable(const std::string& popupId) const = 0;
    /// Somebody wants it, or it is there.
    virtual bool IsPopupIdOnList(const std::string& popupId) const = 0;
    /// Null when it isn't there.
    virtual std::shared_ptr<IPopupData> GetPopupDataById(const std::string& popupId) const = 0;
    virtual std::filesystem::path GetPopupHtmlPath(const std::string& popupId) const = 0;

    virtual void ResumeDownload() = 0;
    virtual void PauseDownload() = 0;
};

}  // namespace Harrowen::Platform::Popups
