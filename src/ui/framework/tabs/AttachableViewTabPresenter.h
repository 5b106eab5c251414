#pragma once

#include "ui/framework/AttachableViewController.h"

namespace Stratolance {

/// The tabs of a screen that have controllers of their own. Each is made when it is first chosen and kept; they end
/// with the screen.
///
///     tabPresenter.AddCreateViewControllerAction("WarsTab", [&](auto&) { return factory.CreateClanWars(); });
///     subscriptions += view->settingsTabSubscriber.OnTabSelected.Subscribe(
///         [this](const std::string& tabId) { tabPresenter.HandleTabSelection(tabId); });
class AttachableViewTabPresenter {
public:
    using CreateViewController = std::function<std::unique_ptr<IAttachableViewController>(const std::string& tabId)>;

    /// The tabs are attached to the screen and fill a place of its view.
    AttachableViewTabPresenter(ViewController& screen, Engine::RectTransform& baseViewTransform)
        : screen(screen), baseViewTransform(&baseViewTransform) {}

    /// One for each tab.
    void AddCreateViewControllerAction(const std::string& tabId, CreateViewController method);
    /// Nothing happens for the tab that was chosen last.
    void HandleTabSelection(const std::string& tabId);
    /// Null when there is none.
    IAttachableViewController* GetCurrentViewController() const { return Find(lastSelected); }
    bool IsSelected(const std::string& tabId) const { return tabId == lastSelected; }
    bool HasCachedViewByTabId(const std::string& tabId) const { return Find(tabId) != nullptr; }
    /// Its data has changed: it is made anew the next time that the player comes to it from another tab.
    void DismissTab(const std::string& tabId);
    /// The same, but the tab that is shown is made anew at once. What stands on it goes with it.
    void RemakeTab(const std::string& tabId);

private:
    void ShowSelected();
    IAttachableViewController* Find(const std::string& tabId) const;

    ViewController& screen;
    Engine::Ref<Engine::RectTransform> baseViewTransform;
    std::map<std::string, CreateViewController> actionsToCreateViewController;
    std::map<std::string, Engine::Ref<IAttachableViewController>> attachedViewControllers;
    std::string lastSelected;
};

}  // namespace Stratolance
