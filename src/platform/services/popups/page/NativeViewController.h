#pragma once

#include "engine/ui/Screen.h"
#include "platform/core/logging/PlatformLogger.h"
#include "platform/services/popups/IWebViewController.h"
#include "platform/services/popups/page/NativePopupRenderer.h"

namespace Harrowen::Platform::Popups {

/// Shows popup pages with the game's own UI. Reads and decodes them on worker threads.
class NativeViewController final : public IWebViewController, public Engine::Object {
public:
    NativeViewController(PlatformLogger logger, const PopupOffersOptions& options);
    ~NativeViewController() override { Close(); }

    void Load(const std::filesystem::path& page, const IPopupData& popup) override;
    void Show() override;
    void Hide() override;
    bool IsVisible() const override { return root && root->ActiveInHierarchy(); }
    bool IsInitialized() const override { return bool(root); }
    bool IsLoading() const override { return isLoading; }
    void Dispose() override;

private:
    /// Data of a page that is being loaded. The functions that prepare it are static, because the controller may be
    /// destroyed in the meantime.
    struct Page;
    static Engine::Task<> Prepare(std::shared_ptr<Page> page, Engine::CancelToken ended);
    static Engine::Task<> DownloadPictures(std::shared_ptr<Page> page, Engine::CancelToken ended);
    static Engine::Task<> KeepPicture(std::string url, std::filesystem::path file, Engine::CancelToken ended);
    Engine::Task<> Open(std::shared_ptr<Page> page);
    void Render(const Page& page);
    void WatchVideos();
    /// Destroys the page that is displayed.
    void Discard();
    /// Destroys the page that is displayed, and cancels one that is still loading.
    void Close();

    const PlatformLogger logger;
    const std::map<std::string, std::string> fonts;
    const NativePopupRenderer renderer;
    bool isLoading = false;
    /// Cancelled when a page is closed while it is loading.
    Engine::CancelSource load;
    Engine::Ref<Engine::Entity> root;
    /// Rotations of the screen that were allowed before the page opened. Restored when it closes.
    std::optional<Engine::Screen::Turns> turns;
    Engine::Subscriptions videos;
};

}  // namespace Harrowen::Platform::Popups
