#pragma once

#include "engine/ui/Screen.h"
#include "platform/core/logging/PlatformLogger.h"
#include "platform/services/popups/IWebViewController.h"
#include "platform/services/popups/page/NativePopupRenderer.h"

namespace Harrowen::Platform::Popups {

/// Shows pages as objects of the game's own interface. What takes time happens in the background.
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
    /// What a page is made of before it can be shown; nobody who prepares it needs the controller.
    struct Page;
    static Engine::Task<> Prepare(std::shared_ptr<Page> page, Engine::CancelToken ended);
    static Engine::Task<> DownloadPictures(std::shared_ptr<Page> page, Engine::CancelToken ended);
    static Engine::Task<> KeepPicture(std::string url, std::filesystem::path file, Engine::CancelToken ended);
    Engine::Task<> Open(std::shared_ptr<Page> page);
    void Render(const Page& page);
    void WatchFilms();
    /// The page that is there.
    void Discard();
    /// That, and one that is still loading.
    void Close();

    const PlatformLogger logger;
    const std::map<std::string, std::string> fonts;
    const NativePopupRenderer renderer;
    bool isLoading = false;
    /// A page may be closed while it loads; the controller stays.
    Engine::CancelSource load;
    Engine::Ref<Engine::Entity> root;
    /// As they were before the page.
    std::optional<Engine::Screen::Turns> turns;
    Engine::Subscriptions films;
};

}  // namespace Harrowen::Platform::Popups
