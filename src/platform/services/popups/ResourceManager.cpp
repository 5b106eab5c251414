/*
 * Keeps a list of wanted popup IDs for each source and hands the IDs to a download worker. When
 * the worker reports a result, the data of a successful download is stored, then the callbacks of
 * the sources that want the popup run, and last the manager's own event is raised. Lists and
 * downloaded data are independent: removing an ID from a list doesn't discard a popup that has
 * arrived.
 */
#include "platform/services/popups/ResourceManager.h"

#include "platform/services/popups/AnalyticsEvents.h"

namespace Harrowen::Platform::Popups {
namespace {

bool IsEmpty(const PopupListUpdate& update) {
    return update.Source.empty() || update.PopupIds.empty();
}

}  // namespace

ResourceManager::ResourceManager(const Services& services)
    : analytics(services.Analytics),
      logger(services.Logger),
      cache(services.Folder),
      worker({services.Popups, cache, services.Analytics, services.Logger, services.Language}) {
    subscriptions += worker.OnResourceDownloaded.Subscribe([this](const auto& args) { OnDownloadCompleted(args); });
    subscriptions += worker.OnResourceErrorDownload.Subscribe([this](const auto& args) { OnDownloadError(args); });
}

void ResourceManager::UpdatePopupsToDownload(const PopupListUpdate& update) {
    if (IsEmpty(update)) {
        return logger.LogInfo(
            "[PopupTool] ResourceManager:UpdatePopupList - No popup id were received by PopupTool-SDK");
    }
    std::vector<std::string>& wanted = popupIdsBySource[update.Source];
    for (const std::string& id : update.PopupIds) {
        if (id.empty()) continue;
        // If the list holds a and b, an update with b and c makes it a, b, c, and the worker gets
        // both b and c.
        if (std::ranges::find(wanted, id) == wanted.end()) wanted.push_back(id);
        worker.EnqueuePopupToProcess(id);  // retries a failed download
    }
}

void ResourceManager::OverridePopupsToDownload(const PopupListUpdate& update) {
    if (IsEmpty(update)) {
        return logger.LogInfo(
            "[PopupTool] ResourceManager:OverridePopupsToDownload - No popup id were received by PopupTool-SDK");
    }
    // Other sources keep their lists. A list of a and b overridden with b and c becomes b, c. An
    // empty update has been refused above, so this method can't be used just to clear a list.
    popupIdsBySource[update.Source].clear();
    UpdatePopupsToDownload(update);
}

void ResourceManager::RemovePopupsToDownload(const PopupListUpdate& update) {
    if (IsEmpty(update)) {
        return logger.LogError(
            "[PopupTool] ResourceManager:RemovePopupsToDownload - No popup id were received by PopupTool-SDK");
    }
    std::vector<std::string>* wanted = popupIdsBySource.Find(update.Source);
    if (!wanted) {
        return logger.LogError(
            "[PopupTool] ResourceManager:RemovePopupsToDownload - Error while Updating popup list: " + update.Source +
            " has requested no popups");
    }
    for (const std::string& id : update.PopupIds) std::erase(*wanted, id);
    // Without this, GetPopupListBySource() would return an empty list instead of null. The pointer
    // `wanted` is invalid afterwards.
    if (wanted->empty()) popupIdsBySource.erase(update.Source);
}

void ResourceManager::RegistryOnDownloadCallbacks(const DownloadCallbacks& callbacks) {
    DownloadCallbacks& registered = callbacksBySource[callbacks.Source];
    registered.Source = callbacks.Source;
    // A null callback keeps the one registered earlier, so a source can register the two in
    // separate calls.
    if (callbacks.DownloadCallback) registered.DownloadCallback = callbacks.DownloadCallback;
    if (callbacks.DownloadErrorCallback) registered.DownloadErrorCallback = callbacks.DownloadErrorCallback;
}

// Returns copies, so a callback may change the lists or the registrations while the caller is
// still looping over the result. Sources without registered callbacks are left out.
std::vector<DownloadCallbacks> ResourceManager::CallbacksFor(const std::string& popupId) const {
    std::vector<DownloadCallbacks> found;
    for (const auto& [source, wanted] : popupIdsBySource) {
        const auto callbacks = callbacksBySource.find(source);
        if (callbacks != callbacksBySource.end() && std::ranges::find(wanted, popupId) != wanted.end()) {
            found.push_back(callbacks->second);
        }
    }
    return found;
}

void ResourceManager::OnDownloadCompleted(const OnResourceDownloadedEventArgs& args) {
    // Stored before anyone is told, so that a callback which asks for the popup at once finds its
    // data.
    popups[args.Id] = args.Data;
    for (const DownloadCallbacks& callbacks : CallbacksFor(args.Id)) {
        if (callbacks.DownloadCallback) callbacks.DownloadCallback(args.Id);
    }
    OnResourceDownloaded(args);
}

// Leaves `popups` alone, so data from an earlier successful download of the same popup remains
// available.
void ResourceManager::OnDownloadError(const OnResourceErrorDownloadEventArgs& args) {
    analytics.SendEvent(AnalyticsEvents::DownloadFailed,
                        {{EventParamKey::PopupId, args.Id}, {EventParamKey::Reason, args.ErrorMessage}});
    for (const DownloadCallbacks& callbacks : CallbacksFor(args.Id)) {
        if (callbacks.DownloadErrorCallback) callbacks.DownloadErrorCallback(args.Id, args.ErrorMessage);
    }
    OnResourceErrorDownload(args);
}

bool ResourceManager::TransformPopup(const IPopupData& popup, const Texts& additionalTransformation, size_t order) {
    // The worker is asked to save the page only if the popup has been downloaded; otherwise the
    // result is false.
    return IsResourcesAvailable(popup.Id) && worker.SavePage(popup, additionalTransformation, order);
}

bool ResourceManager::IsPopupIdOnList(const std::string& popupId) const {
    // A downloaded popup counts as listed even after its source has removed it.
    if (IsResourcesAvailable(popupId)) return true;
    return std::ranges::any_of(popupIdsBySource, [&](const auto& source) {
        return std::ranges::find(source.second, popupId) != source.second.end();
    });
}

std::shared_ptr<IPopupData> ResourceManager::GetPopupDataById(const std::string& popupId) const {
    const auto found = popups.find(popupId);
    // Null until the popup has been downloaded. The caller shares ownership of the data.
    return found == popups.end() ? nullptr : found->second;
}

}  // namespace Harrowen::Platform::Popups
