/*
 * Creates the controllers of tabs on demand and shows one at a time. HandleTabSelection records
 * the id in lastSelected, hides the attached views and calls ShowSelected, which shows a cached
 * controller or makes one with the registered function. The screen owns the controllers; the map
 * here holds only references to them.
 */
#include "ui/framework/tabs/AttachableViewTabPresenter.h"

#include "core/audio/FeedbackManager.h"
#include "libs/logging/Logger.h"

namespace Stratolance {

void AttachableViewTabPresenter::AddCreateViewControllerAction(const std::string& tabId, CreateViewController method) {
    if (!actionsToCreateViewController.emplace(tabId, std::move(method)).second) {
        throw std::invalid_argument("the tab " + tabId + " exists already");
    }
}

void AttachableViewTabPresenter::HandleTabSelection(const std::string& tabId) {
    if (tabId == lastSelected) return;
    lastSelected = tabId;
    FeedbackManager::PlayGeneralButton();
    for (auto& [id, controller] : attachedViewControllers) {
        if (controller) controller->View()->Hide();
    }
    ShowSelected();
}

void AttachableViewTabPresenter::ShowSelected() {
    if (auto cached = Find(lastSelected)) return cached->View()->Show();

    auto create = actionsToCreateViewController.find(lastSelected);
    if (create == actionsToCreateViewController.end()) {
        // The tab remains the selected one although nothing is shown, so selecting it again does
        // nothing.
        return Logger::LogError("There is not an action to create the tab \"{0}\"", lastSelected);
    }
    std::unique_ptr<IAttachableViewController> made = create->second(lastSelected);
    // Taken before the pointer is moved to the screen, because made is empty afterwards.
    IAttachableViewController& controller = *made;
    controller.TransferBaseToTransform(*baseViewTransform);
    screen.AttachViewController(std::move(made));
    attachedViewControllers[lastSelected] = &controller;
    controller.View()->Show();
}

IAttachableViewController* AttachableViewTabPresenter::Find(const std::string& tabId) const {
    auto found = attachedViewControllers.find(tabId);
    return found == attachedViewControllers.end() ? nullptr : found->second.Get();
}

// Leaves lastSelected unchanged. If the dismissed tab is the selected one, HandleTabSelection
// ignores its id until another tab was chosen; RemakeTab shows it again directly.
void AttachableViewTabPresenter::DismissTab(const std::string& tabId) {
    if (auto controller = Find(tabId)) {
        // the widgets are in the screen's view and aren't destroyed with the tab's
        Engine::Ref<Engine::Entity> widgets = controller->GetViewBaseObject();
        screen.DettachViewController(*controller);
        if (widgets) widgets->Destroy();
    }
    attachedViewControllers.erase(tabId);
}

void AttachableViewTabPresenter::RemakeTab(const std::string& tabId) {
    DismissTab(tabId);
    if (tabId == lastSelected) ShowSelected();
}

}  // namespace Stratolance
