#pragma once

#include "platform/services/popups/AnalyticsEvents.h"
#include "platform/services/popups/IPopupController.h"
#include "platform/services/popups/IResourcesManager.h"
#include "platform/services/popups/IWebViewController.h"
#include "platform/services/popups/PopupData.h"

namespace Harrowen::Platform::Popups {

/// Controls the page of an announcement: loads and shows it, and handles the links that the player taps. Popups that
/// sell something derive from it.
class PopupController : public IPopupController, public Engine::Object {
public:
    /// The popup and the services must outlive the controller.
    PopupController(const IPopupData& popup, const PopupControllerServices& services)
        : popup(popup), services(services) {}

    const IPopupData& PopupData() const override { return popup; }
    bool IsAlreadyInitialized() const override { return isInitialized; }
    bool IsLoaded() const override { return isLoaded; }
    bool HasAction() const override { return hasAction; }

    void Load() override;
    void Show() override;
    void Hide(bool runCallback) override;
    void Dispose() override { page.End(); }

protected:
    /// Subscribes to the view's events and loads the page.
    void LoadPage();
    /// Handles commands that only some kinds of popups have, such as buying an offer. Returns false if the game has to
    /// handle the command.
    virtual bool ExecuteCommand(const WebViewMessage&) { return false; }
    /// Number of times that loading a page is retried after a failure.
    virtual int Retries() const { return 2; }
    /// Ends the popup after an error: closes it if it was visible already, otherwise raises OnError.
    void Fail(const std::string& error);
    /// Sends an analytics event with the popup's id.
    void SendEvent(const char* name, AnalyticsParameters parameters = {}) const;
    /// Runs the action after a delay, unless the controller is destroyed first.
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

    bool isLoaded = false, hasAction = false;
    int loads = 0;
    /// Time when the popup became visible, in seconds. Unset before that.
    std::optional<double> shownAt;
    Engine::Subscriptions page;
};

}  // namespace Harrowen::Platform::Popups
