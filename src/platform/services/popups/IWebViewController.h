#pragma once

#include <filesystem>
#include <string>

#include "engine/base/Event.h"
#include "platform/services/popups/Popup.h"

namespace Harrowen::Platform::Popups {

class IPopupData;

/// What a page sends when the player touches one of its links.
struct WebViewMessage {
    /// Of the popup's own commands.
    static constexpr const char* PopupScheme = "popuptool";
    static constexpr const char* BuyOfferMessage = "buyoffer";

    /// Everything stays empty for a link that is no whole address.
    static WebViewMessage Of(const std::string& link);

    /// The link as the page has it.
    std::string RawMessage;
    /// In lower case.
    std::string Scheme;
    /// The host, and what follows it.
    std::string Path;
    Texts Args;

    /// For the popup or the game; a web link is neither.
    bool IsValidMessage() const { return !Path.empty() && Scheme == PopupScheme; }
    bool IsCloseMessage() const { return Scheme == PopupScheme && (Path == "quit" || Path == "close"); }
    bool IsWebLink() const { return Scheme == "http" || Scheme == "https"; }
};

/// Shows the pages of popups, one at a time. Main thread only; its events come there too.
class IWebViewController {
public:
    virtual ~IWebViewController() = default;

    Engine::Event<const WebViewMessage&> OnMessageReceived;
    /// The player pressed the back key.
    Engine::Event<> OnExternalCloseCalled;
    /// Gets the reason.
    Engine::Event<const std::string&> OnPageFailedToLoad;
    /// The page is there, still hidden.
    Engine::Event<> OnPageLoaded;
    Engine::Event<> OnWebViewDisposed;

    /// Ends in OnPageLoaded or OnPageFailedToLoad, unless it is disposed before. The page's pictures lie beside it.
    /// Keeps no reference to the popup.
    virtual void Load(const std::filesystem::path& page, const IPopupData& popup) = 0;
    virtual void Show() = 0;
    virtual void Hide() = 0;
    virtual bool IsVisible() const = 0;
    /// There is a page to show.
    virtual bool IsInitialized() const = 0;
    virtual bool IsLoading() const = 0;
    /// The page is gone, also one that is still loading.
    virtual void Dispose() = 0;
};

}  // namespace Harrowen::Platform::Popups
