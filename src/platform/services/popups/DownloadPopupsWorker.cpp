#include "platform/services/popups/DownloadPopupsWorker.h"

#include "engine/base/Files.h"
#include "platform/services/popups/AnalyticsEvents.h"
#include "platform/services/popups/PictureDownload.h"

namespace Harrowen::Platform::Popups {
namespace {

/// An error whose reason was already logged.
struct LoggedError : std::runtime_error {
    LoggedError(const PlatformLogger& logger, const std::string& prefix, const std::string& reason)
        : std::runtime_error(reason) {
        logger.LogError(prefix + reason);
    }
};

}  // namespace

void DownloadPopupsWorker::EnqueuePopupToProcess(const std::string& popupId) {
    const bool isKnown =
        popupId == current || finished.contains(popupId) || std::ranges::find(waiting, popupId) != waiting.end();
    if (popupId.empty() || isKnown) return;
    waiting.push_back(popupId);
    if (!isRunning) ProcessQueue();
}

void DownloadPopupsWorker::PauseDownload() {
    isPaused = true;
    services.Popups.Pause();
    if (!current.empty()) waiting.push_back(current);
}

void DownloadPopupsWorker::ResumeDownload() {
    isPaused = false;
    services.Popups.Resume();
    if (!isRunning) ProcessQueue();
}

Engine::Task<> DownloadPopupsWorker::ProcessQueue() {
    const Engine::Ref self = this;
    isRunning = true;
    while (!isPaused && !waiting.empty()) {
        const std::string requested = current = waiting.front();
        waiting.pop_front();
        if (finished.contains(requested)) continue;
        std::vector<Popup> answer;
        std::string problem = "Popups json data is empty";
        try {
            answer = co_await Fetch(requested);
        } catch (const std::exception& error) {
            problem = error.what();
        }
        bool isReported = false, hasNew = false;
        for (const Popup& fresh : answer) {
            if (finished.contains(fresh.Identifier)) continue;
            const std::shared_ptr<IPopupData> popup = CreatePopupDataObject(fresh, services.Analytics);
            if (!popup) {
                problem = "unknown kind of popup: " + fresh.Category;
                ReportFailedRequest({500, problem, problem});
                break;
            }
            current = fresh.Identifier;
            std::string failure;
            try {
                co_await Process(fresh, popup);
            } catch (const LoggedError& error) {
                failure = error.what();
            } catch (const std::exception& error) {
                failure = error.what();
                services.Logger.LogError(
                    "DownloadPopupsWorker:StartProcessPopupResources Error while processing resources of popupId: " +
                    fresh.Identifier + " Error: " + failure);
            }
            current.clear();
            isReported |= fresh.Identifier == requested;
            if (failure.empty()) {
                hasNew = true;
                finished.insert(fresh.Identifier);
                OnResourceDownloaded({fresh.Identifier, int(waiting.size()), popup});
            } else {
                OnResourceErrorDownload({fresh.Identifier, failure, int(waiting.size())});
            }
            if (!self) co_return;  // an observer has destroyed this object by building another platform
        }
        current.clear();
        if (hasNew && waiting.empty()) CleanCache();
        if (isReported) continue;
        OnResourceErrorDownload({requested, problem, int(waiting.size())});
        if (!self) co_return;
    }
    current.clear();
    isRunning = false;
}

Engine::Task<std::vector<Popup>> DownloadPopupsWorker::Fetch(std::string popupId) {
    services.Analytics.SendEvent(AnalyticsEvents::PopupDownloadRequest, {{EventParamKey::ListPopupId, popupId}});
    const ServiceReply<std::vector<Popup>> reply = co_await services.Popups.GetPopupsById({popupId}, services.Language);
    if (!reply.Value) {
        ReportFailedRequest(reply.Error);
        throw std::runtime_error(reply.Error.ErrorMessage);
    }
    if (reply.Value->empty()) {
        throw LoggedError(services.Logger, "DownloadPopupsWorker:OnFetchPopups - ", "Popups json data is empty");
    }
    co_return *reply.Value;
}

void DownloadPopupsWorker::ReportFailedRequest(const Error& error) const {
    services.Logger.LogError("Could not fetch popups from Popup Tool API: " + error.ErrorMessage);
    services.Analytics.SendEvent(AnalyticsEvents::PopupDownloadRequestFailed,
                                 {{EventParamKey::StatusCode, std::to_string(error.StatusCode)},
                                  {EventParamKey::Error, error.ErrorMessage},
                                  {EventParamKey::Exception, error.Exception}});
}

Engine::Task<> DownloadPopupsWorker::Process(Popup fresh, std::shared_ptr<IPopupData> popup) {
    const std::optional<Popup> kept = services.Cache.Load(fresh.Identifier);
    if (!IsDownloadNeeded(fresh, *popup, kept)) co_return;

    if (!services.Cache.HasRoom()) throw std::runtime_error("the disk is nearly full");
    KeepRecord(fresh);
    co_await DownloadPictures(popup);
    if (!SavePage(*popup, {}, 0)) {
        throw LoggedError(services.Logger, "", "Error while saving html file of popupId: " + fresh.Identifier);
    }
    for (const ProductData& product : popup->Offers) stocks.SaveSharedOfferDataResource(product);
    services.Cache.Finish(fresh.Identifier);
}

void DownloadPopupsWorker::KeepRecord(const Popup& fresh) const {
    try {
        services.Cache.Begin(fresh);
    } catch (const std::runtime_error& error) {
        services.Logger.LogError("DownloadPopupsWorker:SavePopupOnCache - error to save popup id " + fresh.Identifier +
                                 " message: " + error.what());
        if (!std::filesystem::exists(services.Cache.GetPopupFolderPath(fresh.Identifier))) {
            services.Analytics.SendEvent(AnalyticsEvents::CreateRootDirectoryFailed);
        }
    }
}

bool DownloadPopupsWorker::SavePage(const IPopupData& popup, const Texts& additionalTransformation,
                                    size_t order) const {
    try {
        services.Cache.WritePage(popup, additionalTransformation, order);
        return true;
    } catch (const std::runtime_error& error) {
        services.Logger.LogError(std::string("The popup's page can't be saved: ") + error.what());
        services.Analytics.SendEvent(AnalyticsEvents::SavePopupHTMLFailed,
                                     {{EventParamKey::Message, error.what()}, {EventParamKey::PopupId, popup.Id}});
        return false;
    }
}

Engine::Task<> DownloadPopupsWorker::DownloadPictures(std::shared_ptr<IPopupData> popup) {
    for (const RemoteImageData& picture : popup->Images) {
        const std::filesystem::path file = services.Cache.PictureFile(popup->Id, picture);
        if (std::filesystem::exists(file)) continue;
        const auto downloaded = DownloadPicture(picture.ImageUrl);
        std::string problem;
        try {
            const auto bytes = co_await downloaded;
            Engine::ReplaceFile(file, *bytes);
        } catch (const std::system_error& error) {
            problem = error.what();
            services.Logger.LogWarning("Failed To Save Data to: " + file.string() +
                                       ". It may be missing free space in device storage! Exception: " + problem);
        } catch (const std::exception& error) {
            problem = error.what();
            services.Logger.LogError("Error when downloading image.", {{"url", picture.ImageUrl}, {"reason", problem}});
        }
        if (problem.empty()) continue;
        services.Analytics.SendEvent(AnalyticsEvents::ImageDownloadFailed,
                                     {{EventParamKey::ImageUrl, picture.ImageUrl},
                                      {EventParamKey::ImageKey, PopupCache::KeyOf(picture)},
                                      {EventParamKey::PopupId, popup->Id},
                                      {EventParamKey::Reason, problem}});
        throw LoggedError(services.Logger, "", "Error while downloading resources of popup " + popup->Id);
    }
}

bool DownloadPopupsWorker::IsDownloadNeeded(const Popup& fresh, const IPopupData& popup,
                                            const std::optional<Popup>& kept) const {
    if (!kept || fresh.HashHtml.empty() || fresh.HashHtml != kept->HashHtml ||
        fresh.OfferIdentifier != kept->OfferIdentifier) {
        return true;
    }
    // Even an unchanged page may refer to other pictures.
    const auto isMissing = [&](const RemoteImageData& picture) {
        return !std::filesystem::exists(services.Cache.PictureFile(popup.Id, picture));
    };
    return std::ranges::any_of(popup.Images, isMissing) ||
           std::ranges::any_of(popup.Offers, [this](const ProductData& product) {
               return !stocks.LoadSharedOfferDataResource(product.Id);
           });
}

void DownloadPopupsWorker::CleanCache() const {
    try {
        services.Cache.Keep(finished);
    } catch (const std::runtime_error& error) {
        services.Logger.LogWarning(std::string("Failed to delete cache exception message: ") + error.what());
    }
}

}  // namespace Harrowen::Platform::Popups
