#pragma once

#include <memory>

#include "engine/ui/Control.h"
#include "engine/world/Routine.h"
#include "libs/mailbox/WebView.h"

namespace Stratolance {

class MailboxWrapper;

/// Shows the game's news as a web page, which is loaded only while the view is visible.
class AttachableNewsView final : public Engine::Component {
public:
    /// URL schemes of links on the page that the game handles itself.
    static constexpr const char *KeyNewsScheme = "stratolance-news", *KeyBackScheme = "stratolance-back";

    /// Raised with true if the page was loaded, with false if loading failed.
    Engine::Event<bool> OnPageLoadFinished;
    /// Raised with the path of the message that the player wants to read.
    Engine::Event<const std::string&> OnOpenNews;

    /// Sets where the news comes from. Null shows a note that there is no news.
    void SetMailbox(const MailboxWrapper* value);
    /// Loads the page at the path, or the list of news if the path is empty.
    void Load(const std::string& path = {});
    /// Returns to the previous page. Returns false if there is none.
    bool Back();

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void Begin();
    /// Opens the page after two frames, when the layout is complete.
    Engine::Routine OpenSoon();
    void Open();
    void Close();
    void HandleMessage(const Dravo::WebView::WebViewMessage& message);
    void HandlePageLoad();
    void HandlePageLoadFail();

    Engine::Ref<Engine::Text> loadingText;
    Engine::Ref<Engine::Entity> content, disabledPanel, enabledPanel;
    Engine::Ref<Engine::Button> refreshButton;
    const MailboxWrapper* mailbox = nullptr;
    std::unique_ptr<Dravo::WebView> webView;
    Engine::RoutineHandle opening;
    Engine::Subscription refreshClick;
    Engine::Subscriptions pageEvents;
};

}  // namespace Stratolance
