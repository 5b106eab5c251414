/*
 * Drives a web page object that a factory set for the current world creates. Open creates the page
 * and Listen forwards its events as events of the view, with tapped links parsed into messages.
 * Load, Show, Hide and GoBack do nothing while there is no page, so Open has to come first. Close
 * drops the page, and a later Open creates a new one from the same settings.
 */
#include "libs/mailbox/WebView.h"

#include "engine/base/Format.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/net/WebAddress.h"
#include "engine/net/WebRequest.h"
#include "engine/world/World.h"
#include "libs/installation/DeviceInfo.h"

namespace Dravo {
namespace {

const Engine::WorldLocal<WebView::PageFactory> pageFactory;

constexpr int FirstSupportedSdk = 21;
constexpr float HideDuration = 0.4f;

bool Supported() {
    if (WebView::IsSupported()) return true;
    Engine::Log(Engine::LogLevel::Info, "WebView is disabled!");
    return false;
}

void Warn(const std::string& text) {
    Engine::Log(Engine::LogLevel::Warning, text);
}

}  // namespace

WebView::WebViewMessage WebView::WebViewMessage::Parse(const std::string& link) {
    WebViewMessage message{.rawMessage = link, .scheme = link.substr(0, link.find(':')), .path = {}, .args = {}};
    // Without a colon the scheme is the whole link, and its size plus one would lie past the end,
    // where substr throws. The minimum leaves an empty rest instead.
    std::string rest = link.substr(std::min(message.scheme.size() + 1, link.size()));
    if (rest.starts_with("//")) rest.erase(0, 2);
    size_t query = std::min(rest.find('?'), rest.size());
    message.path = Engine::UnescapeUrl(std::string_view(rest).substr(0, query));
    if (query == rest.size()) return message;
    // The query is split before its parts are unescaped, so an escaped "&" or "=" stays inside its
    // name or value.
    for (const std::string& pair : Engine::Split(rest.substr(query + 1), "&", false)) {
        size_t equal = std::min(pair.find('='), pair.size());
        message.args[Engine::UnescapeUrl(pair.substr(0, equal))] =
            Engine::UnescapeUrl(pair.substr(std::min(equal + 1, pair.size())));
    }
    return message;
}

WebView::Builder& WebView::Builder::WithSupportedSchemes(const std::vector<std::string>& value) {
    // Repeated calls add up here, while WithOptions starts again from None and replaces earlier
    // options.
    settings.supportedSchemes.insert(settings.supportedSchemes.end(), value.begin(), value.end());
    return *this;
}

WebView::Builder& WebView::Builder::WithOptions(std::initializer_list<Options> value) {
    settings.options = None;
    for (Options option : value) settings.options |= option;
    return *this;
}

void WebView::SetPageFactory(PageFactory value) {
    *pageFactory = std::move(value);
}

bool WebView::IsSupported() {
    return *pageFactory && DeviceInfo::HasSdk(FirstSupportedSdk);
}

void WebView::Open() {
    if (!Supported()) return;
    // Opening a view that is already open keeps its page and only raises OnOpen again.
    if (!page) {
        page = (*pageFactory)(settings);
        Listen();
    }
    OnOpen();
}

// The handlers capture a plain this. That holds because Close, which the destructor calls too,
// ends the subscriptions.
void WebView::Listen() {
    subscriptions += page->OnStarted.Subscribe([this](const std::string& url) { OnPageWillLoad(url); });
    subscriptions +=
        page->OnFinished.Subscribe([this](int status, const std::string& url) { HandleFinished(status, url); });
    subscriptions += page->OnError.Subscribe([this](int code, const std::string& url, const std::string& message) {
        Warn(Engine::Format("Failed with status {0} to load {1} with message: {2}", code, url, message));
        OnPageLoadFail("");
    });
    subscriptions +=
        page->OnLink.Subscribe([this](const std::string& link) { OnMessageReceived(WebViewMessage::Parse(link)); });
    subscriptions += page->OnCloseRequest.Subscribe([this] { Close(); });
    subscriptions += page->OnKeyCode.Subscribe([this](int key) { OnKeyCodeReceived(key); });
}

void WebView::Load(const std::string& url, const Texts& queryDictionary) {
    if (!Supported() || !page) return;
    if (!settings.cacheEnabled) page->ClearCache();
    std::vector<std::string> pairs;
    for (auto& [name, value] : queryDictionary) {
        // Escaping each name and value keeps a "&" or "=" inside them from being taken for a
        // separator.
        pairs.push_back(Engine::EscapeUrl(name) + "=" + Engine::EscapeUrl(value));
    }
    page->Load(url + "?" + Engine::Join(pairs, "&"));
}

void WebView::HandleFinished(int status, const std::string& url) {
    // Any status but 200 counts as a failure, even another 2xx.
    if (status != 200) {
        Warn(Engine::Format("Failed with status {0} to load {1}", status, url));
        if (!settings.failHtml.empty()) page->LoadHtml(settings.failHtml);
        return OnPageLoadFail(url);
    }
    // The parameters become a JSON text that is the argument of main. An error in the script is
    // only logged and doesn't stop OnPageLoad.
    page->RunScript("main(" + Engine::ToJsonText(settings.javascriptParameters) + ");", [](const std::string& code) {
        if (code != "0") Warn("Failed to add placeholders to WebView.");
    });
    Engine::Log(Engine::LogLevel::Info, "Showing WebView instance for url " + url);
    OnPageLoad(url);
}

void WebView::Show(bool fade, float duration) {
    if (!Supported() || !page || isShowing) return;
    isShowing = true;
    page->Show(fade, duration);
    OnShow();
}

void WebView::Hide() {
    if (!page || !isShowing) return;
    isShowing = false;
    page->Hide(false, HideDuration);
    OnHide();
}

void WebView::Close() {
    if (!page) return;
    // Hide needs the page, so it runs before the reset; a visible view thus raises OnHide before
    // OnClose. A second Close returns above without events.
    Hide();
    subscriptions.End();
    page.reset();
    OnClose();
}

bool WebView::CanGoBack() const {
    return Supported() && page && page->CanGoBack();
}

void WebView::GoBack() {
    if (page) page->GoBack();
}

}  // namespace Dravo
