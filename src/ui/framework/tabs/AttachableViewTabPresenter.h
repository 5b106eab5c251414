#pragma once

#include "ui/framework/AttachableViewController.h"

namespace Stratolance {

/// Manages the tabs of a screen that have controllers of their own. A tab's controller is created when the tab is first
/// selected, and kept until the screen ends.
///
///     tabPresenter.AddCreateViewControllerAction("WarsTab", [&](auto&) { return factory.CreateClanWars(); });
///     subscriptions += view->settingsTabSubscriber.OnTabSelected.Subscribe(
///         [this](const std::string& tabId) { tabPresenter.HandleTabSelection(tabId); });
class AttachableViewTabPresenter {
public:
    using CreateViewController = std::function<std::unique_ptr<IAttachableViewController>(const std::string& tabId)>;

    /// Tabs are attached to the screen and fill baseViewTransform, a place in its view.
    AttachableViewTabPresenter(ViewController& screen, Engine::RectTransform& baseViewTransform)
        : screen(screen), baseViewTransform(&baseViewTransform) {}

    /// Sets the function that creates a tab's controller. Throws std::invalid_argument if it was already set for this
    /// tab.
    void AddCreateViewControllerAction(const std::string& tabId, CreateViewController method);
    /// Shows a tab. Does nothing if it is already selected.
    void HandleTabSelection(const std::string& tabId);
    /// Null if no tab is selected.
    IAttachableViewController* GetCurrentViewController() const { return Find(lastSelected); }
    bool IsSelected(const std::string& tabId) const { return tabId == lastSelected; }
    bool HasCachedViewByTabId(const std::string& tabId) const { return Find(tabId) != nullptr; }
    /// Deletes a tab's controller because its data has changed. A new one is created when the player next selects the
    /// tab.
    void DismissTab(const std::string& tabId);
    /// Like DismissTab, but if the tab is selected, it is created again at once. Everything presented on it is closed.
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
