#pragma once

#include <filesystem>
#include <string>

#include "engine/base/Event.h"
#include "platform/services/popups/Popup.h"

namespace Harrowen::Platform::Popups {

class IPopupData;

/// A link that the player has tapped in a popup's page.
struct WebViewMessage {
    /// Scheme of commands for the popup or the game.
    static constexpr const char* PopupScheme = "popuptool";
    static constexpr const char* BuyOfferMessage = "buyoffer";

    /// Parses a link. Returns an empty message if the link has no scheme.
    static WebViewMessage Of(const std::string& link);

    /// The unchanged link.
    std::string RawMessage;
    /// In lower case.
    std::string Scheme;
    /// Host in lower case, followed by the link's path.
    std::string Path;
    Texts Args;

    /// Whether this is a command for the popup or the game. Web links aren't.
    bool IsValidMessage() const { return !Path.empty() && Scheme == PopupScheme; }
    bool IsCloseMessage() const { return Scheme == PopupScheme && (Path == "quit" || Path == "close"); }
    bool IsWebLink() const { return Scheme == "http" || Scheme == "https"; }
};

/// Shows the pages of popups, one at a time. Main thread only, including its events.
class IWebViewController {
public:
    virtual ~IWebViewController() = default;

    Engine::Event<const WebViewMessage&> OnMessageReceived;
    /// Raised when the player presses the back key.
    Engine::Event<> OnExternalCloseCalled;
    /// The argument is the reason.
    Engine::Event<const std::string&> OnPageFailedToLoad;
    /// Raised when the page is loaded. It is still hidden then.
    Engine::Event<> OnPageLoaded;
    Engine::Event<> OnWebViewDisposed;

    /// Loads a page and raises OnPageLoaded or OnPageFailedToLoad, unless Dispose() is called first. The page's
    /// pictures must be in the same folder. Keeps no reference to the popup.
    virtual void Load(const std::filesystem::path& page, const IPopupData& popup) = 0;
    virtual void Show() = 0;
    virtual void Hide() = 0;
    virtual bool IsVisible() const = 0;
    /// Whether a page is loaded.
    virtual bool IsInitialized() const = 0;
    virtual bool IsLoading() const = 0;
    /// Discards the page, or cancels its loading.
    virtual void Dispose() = 0;
};

}  // namespace Harrowen::Platform::Popups
