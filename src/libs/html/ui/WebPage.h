#pragma once

#include <string>
#include <vector>

#include "engine/world/Task.h"
#include "libs/html/ui/PageView.h"
#include "libs/mailbox/WebView.h"

namespace Html {

/// Shows web pages in a WebView. Scripts don't run.
class WebPage final : public Dravo::WebView::IWebPage {
public:
    explicit WebPage(const Dravo::WebView::Settings& settings);
    ~WebPage() override;

    void ClearCache() override;
    void Load(const std::string& url) override;
    void LoadHtml(const std::string& html) override;
    void RunScript(const std::string& script, std::function<void(const std::string& resultCode)> answer) override;
    void Show(bool fade, float duration) override;
    void Hide(bool fade, float duration) override;
    bool CanGoBack() const override { return history.size() > 1; }
    void GoBack() override;

    PageView& View() { return *view; }

private:
    struct Document;
    /// The screen's size and that of the page's view, both in the page's pixels.
    struct Sizes {
        RSize screen, view;
    };

    /// Cancels the current download and clears the view.
    void Begin(const std::string& address);
    Engine::Task<> LoadPage(std::string url, Engine::CancelToken token);
    Engine::Task<> ShowPage(std::string html, Engine::CancelToken token);
    static Engine::Task<std::shared_ptr<Document>> Read(std::shared_ptr<const std::string> html, std::string sheets,
                                                        Sizes sizes);
    Engine::Task<std::string> LoadStylesheets(std::vector<std::string> addresses, Engine::CancelToken token);
    void FollowLink(HtmlLinkClickedEventArgs& args);
    void FadeTo(float alpha, bool fade, float duration);

    std::vector<std::string> schemes;
    bool opensBrowser;
    float opacity;
    Engine::Ref<PageView> view;
    Engine::Ref<Engine::Entity> frame;
    Engine::CancelSource loading;
    Engine::Subscriptions subscriptions;
    /// Addresses of the visited pages. The current one is last.
    std::vector<std::string> history;
    bool hasScripts = false;
};

}  // namespace Html
