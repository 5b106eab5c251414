#pragma once

#include <memory>

#include "engine/ui/Control.h"
#include "engine/world/Routine.h"
#include "libs/mailbox/WebView.h"

namespace Stratolance {

class MailboxWrapper;

/// The page of the makers' news. It is open while this can be seen.
class AttachableNewsView final : public Engine::Component {
public:
    /// Schemes of the page's links that the game follows itself.
    static constexpr const char *KeyNewsScheme = "stratolance-news", *KeyBackScheme = "stratolance-back";

    /// Whether it is there.
    Engine::Event<bool> OnPageLoadFinished;
    /// The path of a message that the player wants to read.
    Engine::Event<const std::string&> OnOpenNews;

    /// Null leaves only the note that there is no news.
    void SetMailbox(const MailboxWrapper* value);
    /// The beginning, or a page below it.
    void Load(const std::string& path = {});
    /// To the page before. False when there is none.
    bool Back();

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void Begin();
    /// Once everything has its place.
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
