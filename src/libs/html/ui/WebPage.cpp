/*
 * Shows web pages in a view: gets the HTML by download or from the caller, has it parsed on a
 * worker thread and hands the finished box tree to the view. Load and LoadHtml both start with
 * Begin, which cancels the previous load and gives the new one its own cancel token. LoadPage then
 * downloads and reports progress, while ShowPage parses and displays. Both check the token after a
 * download or a parse, because by then another load may have begun or the page may be gone. A
 * clicked link goes to the app, to the device's browser or back into Load.
 */
#include "libs/html/ui/WebPage.h"

#include <algorithm>

#include "engine/device/Device.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Tween.h"
#include "libs/html/boxes/LayoutCorrections.h"
#include "libs/html/container/StylesheetLoadHandler.h"
#include "libs/html/parsing/DomParser.h"
#include "libs/html/parsing/WebReference.h"
#include "libs/html/ui/PageDownloader.h"

namespace Html {

using Dravo::WebView;

/// A page that was parsed on a worker thread.
struct WebPage::Document {
    // Built on the worker. ShowPage moves both parts into the view, so the document is used up
    // afterwards.
    std::unique_ptr<CssBox> root;
    std::shared_ptr<const CssData> styles;
};

namespace {

/// The text of a page can contain images, so its total length may be much higher than the length without them.
constexpr size_t LongestPage = 5'000'000, LongestReading = 500'000, MostSheets = 10;
constexpr int Found = 200;
// Given to the style sheet parser and to the tree builder, so that both work for the same medium.
constexpr const char* Media = "screen";

// Subtracts each data: address, up to the quote, bracket, space or line break that ends it. In
// src="data:abc" the 8 characters of data:abc don't count, but the quotes do. An address that
// never ends is taken to reach the end of the page.
size_t LengthWithoutPictures(std::string_view page) {
    size_t length = page.size();
    for (size_t at = page.find("data:"); at != page.npos; at = page.find("data:", at)) {
        const size_t end = std::min(page.find_first_of("\"') \n<>", at), page.size());
        length -= end - at;
        at = end;
    }
    return length;
}

// Searches depth first, starting with the box itself, and stops at the first script.
bool HasScripts(const CssBox& box) {
    return box.TagName() == "script" ||
           std::ranges::any_of(box.Boxes(), [](auto& child) { return HasScripts(*child); });
}

}  // namespace

// Builds an entity that fills the host object, with the view inside it. It stays inactive until
// Show is called.
WebPage::WebPage(const WebView::Settings& settings)
    : schemes(settings.supportedSchemes),
      opensBrowser(settings.Has(WebView::OpenLinksInExternalBrowser)),
      opacity(float(settings.alpha)) {
    frame = &Engine::Entity::Create("WebPage", settings.hostObject.Get());
    Engine::RectTransform::Of(*frame).Fill();
    // FadeTo changes the alpha of this group, which must therefore exist before Show.
    frame->Add<Engine::CanvasGroup>();
    if (settings.backgroundColor.a > 0) frame->Add<Engine::Image>().SetColor(settings.backgroundColor);
    view = &PageView::Create(*frame);
    view->Area().edge = settings.Has(WebView::EnableBounceEffect) ? Engine::ScrollArea::Edge::Elastic
                                                                  : Engine::ScrollArea::Edge::Clamped;
    subscriptions += view->Container().LinkClicked.Subscribe([this](auto& args) { FollowLink(args); });
    frame->SetActive(false);
}

// Cancels first, so that a load that is still waiting finds its token cancelled and doesn't touch
// the page again.
WebPage::~WebPage() {
    loading.Cancel();
    if (frame) frame->Destroy();
}

void WebPage::ClearCache() {
    PageCache().Clear();
}

// Loading

void WebPage::Begin(const std::string& address) {
    loading.Cancel();
    // A cancelled source stays cancelled, so the next load needs a new one.
    loading = {};
    if (!view) return;
    view->Container().Clear();
    view->Container().SetAddress(address);
    view->Redraw();
}

// An address that is already last in the history isn't added again. Loading the same page twice
// thus leaves one entry, and GoBack can call this method without lengthening the history.
void WebPage::Load(const std::string& url) {
    Begin(url);
    if (history.empty() || history.back() != url) history.push_back(url);
    LoadPage(url, loading.Token());
}

// The page has no address and doesn't enter the history, so GoBack doesn't return to it.
void WebPage::LoadHtml(const std::string& html) {
    Begin({});
    ShowPage(html, loading.Token());
}

// Removes the current page and loads the one before it. With the history a, b this drops b and
// loads a, which is already last and so isn't added again.
void WebPage::GoBack() {
    if (!CanGoBack()) return;
    history.pop_back();
    // Passes a copy, because a reference into the history would depend on a vector that Load can
    // change.
    Load(std::string(history.back()));
}

// Takes its arguments by value, since the caller's strings may be gone when the coroutine resumes
// after a wait. A cancelled load ends silently, without OnError or OnFinished.
Engine::Task<> WebPage::LoadPage(std::string url, Engine::CancelToken token) {
    try {
        OnStarted(url);
        if (!IsWebAddress(url)) co_return OnError(0, url, "only pages of the web can be shown");
        const Engine::WebResponse response = co_await Fetch(url, LongestPage, token);
        if (token.Cancelled()) co_return;
        if (response.status == 0 || (!response.Ok() && response.status == Found)) {
            co_return OnError(response.status, url, response.error);
        }
        // The download limit applies to the whole body. This lower limit counts only what is left
        // without embedded images.
        if (LengthWithoutPictures(response.body) > LongestReading) co_return OnError(0, url, "it is too long");
        // The response's address replaces the requested one, because relative links on the page
        // are resolved against it.
        if (view) view->Container().SetAddress(response.address);
        if (response.status == Found) co_await ShowPage(response.body, token);
        if (!token.Cancelled()) OnFinished(response.status, url);
    } catch (const Engine::TaskCancelled&) {
    } catch (const std::exception& error) {
        if (!token.Cancelled()) OnError(0, url, error.what());
    }
}

// Parses the page once without style sheets to find their addresses, and a second time with their
// text if there are any. Styles are applied while the tree is built, so sheets that arrive later
// need a new tree.
Engine::Task<> WebPage::ShowPage(std::string html, Engine::CancelToken token) {
    // Read here, before the work moves to the worker, which gets only copies of the sizes.
    const Sizes sizes{view->Container().Adapter().Screen(), view->VisibleSize()};
    // Shared rather than copied, because both parses need the text.
    const auto text = std::make_shared<const std::string>(std::move(html));
    Engine::Task<std::shared_ptr<Document>> reading = Read(text, {}, sizes);
    std::shared_ptr<Document> document = co_await reading;
    if (token.Cancelled()) co_return;
    const std::vector<std::string> addresses = StylesheetLoadHandler::FindStylesheets(*document->root);
    if (!addresses.empty()) {
        const std::string sheets = co_await LoadStylesheets(addresses, token);
        reading = Read(text, sheets, sizes);
        document = co_await reading;
    }
    // Covers both paths: a new load may have begun while the sheets were downloaded or parsed.
    if (token.Cancelled() || !view) co_return;
    // Must come before the next line, which moves the tree away.
    hasScripts = HasScripts(*document->root);
    view->SetPage(std::move(document->root), std::move(document->styles));
}

/// Parses the page on a worker thread, because that can take long.
Engine::Task<std::shared_ptr<WebPage::Document>> WebPage::Read(std::shared_ptr<const std::string> html,
                                                               std::string sheets, Sizes sizes) {
    return Engine::RunOnWorker([html = std::move(html), sheets = std::move(sheets), sizes] {
        // The parser gets a pointer to the colours, so they are declared first and outlive it.
        NamedColors colors(sizes.screen);
        const CssParser parser(&colors, sizes.screen, sizes.view);
        auto document = std::make_shared<Document>();
        auto styles = std::make_shared<CssData>();
        WorkLimit limit;
        parser.ParseStyleSheet(*styles, sheets, Media, limit);
        // The sheets must be parsed completely before this, because the document keeps the styles
        // as const and the tree is built with them.
        document->styles = std::move(styles);
        document->root = DomParser(parser).GenerateCssTree(*html, document->styles, Media);
        CorrectForLayout(*document->root);
        return document;
    });
}

/// Downloads the style sheets one after another, because their order matters. Skips those that can't be loaded.
Engine::Task<std::string> WebPage::LoadStylesheets(std::vector<std::string> addresses, Engine::CancelToken token) {
    std::string sheets;
    // Only the first ten sheets are loaded; the rest are dropped.
    addresses.resize(std::min(addresses.size(), MostSheets));
    for (const std::string& address : addresses) {
        Engine::TaskSource<std::string> source;
        // Ends the wait below if the page is left before the sheet has arrived.
        token.OnCancel([source] { source.Cancel(); });
        StylesheetLoadHandler::LoadStylesheet(view->Container(), address,
                                              [source](std::string sheet) { source.Complete(std::move(sheet)); });
        // The line break keeps the end of one sheet apart from the start of the next.
        sheets += co_await source.GetTask() + "\n";
    }
    co_return sheets;
}

// Links and scripts

void WebPage::FollowLink(HtmlLinkClickedEventArgs& args) {
    if (args.link.empty() || args.link.starts_with('#')) return;
    args.handled = true;
    const std::string address = ResolveReference(view->Container().Address(), args.link);
    if (std::ranges::find(schemes, SchemeOf(address)) != schemes.end()) return OnLink(address);
    if (opensBrowser || !IsWebAddress(address)) {
        Engine::Device::Current().OpenUrl(address);  // OpenUrl accepts only web and e-mail addresses
    } else {
        Load(address);
    }
}

// Ignores the script and answers at once. The answer is "0" if the page shown last contains no
// script element, otherwise a message.
void WebPage::RunScript(const std::string&, std::function<void(const std::string& resultCode)> answer) {
    answer(hasScripts ? "scripts don't run here" : "0");
}

// Showing

void WebPage::FadeTo(float alpha, bool fade, float duration) {
    Engine::CanvasGroup& group = *frame->Get<Engine::CanvasGroup>();
    Engine::KillTweens(group);
    if (!fade || duration <= 0) return group.SetAlpha(alpha);
    Engine::Fade(group, alpha, duration);
}

void WebPage::Show(bool fade, float duration) {
    if (!frame) return;
    frame->SetActive(true);
    // Starts from invisible, even if the page was already showing.
    if (fade) frame->Get<Engine::CanvasGroup>()->SetAlpha(0);
    FadeTo(opacity, fade, duration);
}

// Hides at once; the fade and its duration are ignored.
void WebPage::Hide(bool, float) {
    if (frame) frame->SetActive(false);
}

}  // namespace Html
