/*
 * Runs the news page in a web view that exists only while the component is enabled and has a
 * mailbox. Begin resets everything and starts OpenSoon, which waits for the layout and calls Open;
 * Open builds the web view and loads the list. The page then reports back through pageEvents:
 * links become OnOpenNews or a step back, and load results switch between the page, the loading
 * text and the refresh button. Close undoes all of this and may be called at any stage.
 */
#include "screens/account/AttachableNewsView.h"

#include "libs/localization/LocalizationManager.h"
#include "metagame/news/MailboxWrapper.h"

namespace Stratolance {

using Dravo::WebView;

const Engine::RegisterComponents<AttachableNewsView> registered;

void AttachableNewsView::Describe(Engine::Fields& fields) {
    fields("loadingText", loadingText)("content", content)("disabledPanel", disabledPanel);
    fields("enabledPanel", enabledPanel)("refreshButton", refreshButton);
}

void AttachableNewsView::SetMailbox(const MailboxWrapper* value) {
    mailbox = value;
    // While the component is inactive, the mailbox is only stored, and OnEnable starts the page
    // later.
    if (IsActiveAndEnabled()) Begin();
}

void AttachableNewsView::OnEnable() {
    Begin();
}

void AttachableNewsView::Begin() {
    // Begin can run again while a page is open or about to open, for example after a new
    // SetMailbox, so the old state goes first.
    Close();
    const bool enabled = mailbox && WebView::IsSupported();
    enabledPanel->SetActive(enabled);
    disabledPanel->SetActive(!enabled);
    loadingText->Owner().SetActive(false);
    refreshButton->Owner().SetActive(false);
    if (!enabled) return;
    // Assigning replaces the previous subscription, so repeated calls of Begin don't add up
    // handlers.
    refreshClick = refreshButton->OnClick.Subscribe([this] {
        Close();
        Open();
    });
    opening = StartRoutine(OpenSoon());
}

Engine::Routine AttachableNewsView::OpenSoon() {
    co_await Engine::EndOfFrame();
    co_await Engine::NextFrame();
    co_await Engine::EndOfFrame();
    Open();
}

void AttachableNewsView::OnDisable() {
    refreshClick = {};
    Close();
}

void AttachableNewsView::Open() {
    // Without a localization manager or strings, the page receives an empty dictionary, "{}".
    const auto* texts = Dravo::LocalizationManager::Instance()
                            ? Dravo::LocalizationManager::Instance()->GetCurrentLanguageStrings()
                            : nullptr;
    webView = WebView::Builder()
                  .WithHostObject(*content)
                  .WithSupportedSchemes({KeyNewsScheme, KeyBackScheme})
                  .WithOptions({WebView::EnableBounceEffect, WebView::OpenLinksInExternalBrowser})
                  .WithJavascriptParameters({{"dict", texts ? Engine::ToJsonText(*texts) : "{}"}})
                  .WithCacheEnabled(true)
                  .Build();
    pageEvents += webView->OnMessageReceived.Subscribe([this](auto& message) { HandleMessage(message); });
    pageEvents += webView->OnPageLoad.Subscribe([this](const std::string&) { HandlePageLoad(); });
    pageEvents += webView->OnPageLoadFail.Subscribe([this](const std::string&) { HandlePageLoadFail(); });
    webView->Open();
    refreshButton->Owner().SetActive(false);
    Load();
}

void AttachableNewsView::Close() {
    // Cancels an opening that is still waiting, which could otherwise create a web view after the
    // component was disabled.
    opening.Stop();
    // Must precede the reset: the events belong to the web view, and the page handlers use it
    // without a null check.
    pageEvents.End();
    webView.reset();
    loadingText->Owner().SetActive(false);
}

void AttachableNewsView::Load(const std::string& path) {
    // Does nothing if no page is open, and the path isn't remembered. An open web view also
    // implies a mailbox, because Begin opens none without it.
    if (!webView) return;
    webView->Hide();
    loadingText->Owner().SetActive(true);
    const Dravo::Mailbox& news = mailbox->MainMailbox();
    // The path "a/1" loads the main address followed by "/a/1"; an empty path adds no slash.
    webView->Load(news.GetMainHtmlUri() + (path.empty() ? "" : "/" + path), news.GetParams());
}

bool AttachableNewsView::Back() {
    if (!webView || !webView->CanGoBack()) return false;
    webView->GoBack();
    return true;
}

void AttachableNewsView::HandleMessage(const WebView::WebViewMessage& message) {
    if (message.scheme == KeyBackScheme) {
        // The result is ignored, so a back link on the first page has no effect.
        Back();
    } else {
        OnOpenNews(message.path);
    }
}

void AttachableNewsView::HandlePageLoad() {
    webView->Show(false, 0);
    loadingText->Owner().SetActive(false);
    OnPageLoadFinished(true);
}

void AttachableNewsView::HandlePageLoadFail() {
    webView->Hide();
    loadingText->Owner().SetActive(false);
    // The web view stays hidden but alive. A click on refresh rebuilds it and loads the list, even
    // if it was an article that failed.
    refreshButton->Owner().SetActive(true);
    OnPageLoadFinished(false);
}

}  // namespace Stratolance
