#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/base/OrderedMap.h"
#include "engine/world/Entity.h"

namespace Dravo {

/// A web page inside the game that covers a UI element. The device provides the IWebPage that shows it. On devices
/// without one, all functions only log "WebView is disabled!".
///     auto news = WebView::Builder().WithHostObject(area).WithSupportedSchemes({"stratolance"}).Build();
///     news->Open(); news->Load(mailbox.GetMainHtmlUri(), mailbox.GetParams()); news->Show(true, 0.4f);
class WebView {
public:
    enum Options {
        None = 0,
        ShowLoadingSpinner = 1,
        EnableBounceEffect = 2,
        EnableZoom = 4,
        EnableVerticalScrollbar = 8,
        EnableHorizontalScrollbar = 16,
        OpenLinksInExternalBrowser = 32,
        EnableBackButton = 50,
    };
    using Texts = Engine::OrderedMap<std::string, std::string>;

    /// A link with a supported scheme that the player tapped, such as stratolance://path?name=value.
    struct WebViewMessage {
        std::string rawMessage, scheme, path;
        Texts args;
        static WebViewMessage Parse(const std::string& link);
    };

    struct Settings {
        Engine::Ref<Engine::Entity> hostObject;
        /// HTML that is shown if a page can't be loaded.
        std::string failHtml;
        std::vector<std::string> supportedSchemes;
        /// Passed to the JavaScript function "main" of each loaded page.
        Texts javascriptParameters;
        int options = None;
        Engine::Color backgroundColor{0, 0, 0, 0};
        int alpha = 1;
        bool cacheEnabled = false;

        /// True if any bit of the option is set. EnableBackButton shares its bits with three other options, so it is
        /// also on if one of these is set.
        bool Has(Options option) const { return (options & option) != 0; }
    };

    class Builder {
    public:
        Builder& WithHostObject(Engine::Entity& value) { return settings.hostObject = &value, *this; }
        Builder& WithFailHtml(std::string value) { return settings.failHtml = std::move(value), *this; }
        Builder& WithSupportedSchemes(const std::vector<std::string>& value);
        Builder& WithJavascriptParameters(Texts value) {
            return settings.javascriptParameters = std::move(value), *this;
        }
        Builder& WithOptions(std::initializer_list<Options> value);
        Builder& WithBackgroundColor(Engine::Color value) { return settings.backgroundColor = value, *this; }
        Builder& WithAlpha(int value) { return settings.alpha = value, *this; }
        Builder& WithCacheEnabled(bool value) { return settings.cacheEnabled = value, *this; }
        std::unique_ptr<WebView> Build() const { return std::make_unique<WebView>(settings); }

    private:
        Settings settings;
    };

    /// Shows the page on this device. Implementations raise the events on the main thread.
    class IWebPage {
    public:
        virtual ~IWebPage() = default;
        virtual void ClearCache() = 0;
        virtual void Load(const std::string& url) = 0;
        virtual void LoadHtml(const std::string& html) = 0;
        /// Calls `answer` with "0" if the script ran without errors.
        virtual void RunScript(const std::string& script,
                               std::function<void(const std::string& resultCode)> answer) = 0;
        virtual void Show(bool fade, float duration) = 0;
        virtual void Hide(bool fade, float duration) = 0;
        virtual bool CanGoBack() const = 0;
        virtual void GoBack() = 0;

        Engine::Event<const std::string&> OnStarted;
        Engine::Event<int, const std::string&> OnFinished;                   // HTTP status, address
        Engine::Event<int, const std::string&, const std::string&> OnError;  // error code, address, message
        Engine::Event<const std::string&> OnLink;                            // a link with a supported scheme
        Engine::Event<> OnCloseRequest;
        Engine::Event<int> OnKeyCode;
    };
    using PageFactory = std::function<std::unique_ptr<IWebPage>(const Settings& settings)>;
    /// Sets the function that creates pages in the current world.
    static void SetPageFactory(PageFactory value);

    explicit WebView(Settings settings) : settings(std::move(settings)) {}
    ~WebView() { Close(); }

    static bool IsSupported();
    void Open();
    void Load(const std::string& url, const Texts& queryDictionary = {});
    void Show(bool fade, float duration);
    void Hide();
    void Close();
    bool CanGoBack() const;
    void GoBack();

    Engine::Event<const WebViewMessage&> OnMessageReceived;
    Engine::Event<const std::string&> OnPageWillLoad, OnPageLoad;
    /// The address is empty if the request itself failed, without an HTTP status.
    Engine::Event<const std::string&> OnPageLoadFail;
    Engine::Event<> OnOpen, OnShow, OnHide, OnClose;
    Engine::Event<int> OnKeyCodeReceived;

private:
    void Listen();
    void HandleFinished(int status, const std::string& url);

    Settings settings;
    std::unique_ptr<IWebPage> page;  // null while the view is closed
    bool isShowing = false;
    Engine::Subscriptions subscriptions;
};

}  // namespace Dravo
