#pragma once

#include "platform/services/popups/AnalyticsEvents.h"
#include "platform/services/popups/IPopupController.h"
#include "platform/services/popups/IResourcesManager.h"
#include "platform/services/popups/IWebViewController.h"
#include "platform/services/popups/PopupData.h"

namespace Harrowen::Platform::Popups {

/// Drives the page of an announcement: loads it, shows it, and does what the player's touches ask for. Popups that sell
/// something add to it.
class PopupController : public IPopupController, public Engine::Object {
public:
    /// All of it outlives the controller.
    PopupController(const IPopupData& popup, const PopupControllerServices& services)
        : popup(popup), services(services) {}

    const IPopupData& PopupData() const override { return popup; }
    bool IsAlreadyInitialized() const override { return isInitialized; }
    bool IsLoaded() const override { return isLoaded; }

    void Load() override;
    void Show() override;
    void Hide(bool runCallback) override;
    void Dispose() override { page.End(); }

protected:
    /// Binds to the page and loads it.
    void LoadPage();
    /// The popup's own command, other than to close it. False: it is one for the game.
    virtual bool ExecuteCommand(const WebViewMessage&) { return false; }
    /// How often a page is tried again that failed.
    virtual int Retries() const { return 2; }
    /// Ends the popup: one that was shown closes, another one failed.
    void Fail(const std::string& error);
    /// With the popup's id.
    void SendEvent(const char* name, AnalyticsParameters parameters = {}) const;
    /// Unless the controller ends before.
    template <class Action>
    void After(int milliseconds, Action action) {
        services.Threading.DispatchAfter(*this, milliseconds, std::move(action));
    }

    const IPopupData& popup;
    const PopupControllerServices services;
    bool isInitialized = false;

private:
    bool CanClosePopup() const;
    void OnMessageWasReceived(const WebViewMessage& message);
    void OnExternalCloseCalled();
    void OnPageLoaded();
    void OnPageFailedToLoad(const std::string& error);
    void SendDismissed(const char* reason) const;

    bool isLoaded = false;
    int loads = 0;
    /// Seconds of the world's clock.
    std::optional<double> shownAt;
    Engine::Subscriptions page;
};

}  // namespace Harrowen::Platform::Popups
