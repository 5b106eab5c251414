#pragma once

#include <algorithm>
#include <deque>

#include "ui/framework/ViewController.h"

namespace Stratolance {

/// Shows a queue of popups one after the other, and dismisses itself after the last one.
template <class T>
class ModalViewController : public ViewControllerImplementation<T> {
public:
    /// Adds a popup to the queue. callback runs just before it is shown.
    void EnqueueViewController(std::unique_ptr<ViewController> popup, std::function<void()> callback = {}) {
        if (auto waiting = popup->View()) {
            waiting->AddAsSubview(this->View());
            waiting->Owner().SetActive(false);
        }
        views.push_back({std::move(popup), std::move(callback)});
    }
    /// Removes a popup from the queue. If it is shown now, the next one follows.
    void DequeueViewController(ViewController& popup) {
        if (&popup == this->PresentedViewController()) return DisplayNext();
        auto place = std::find_if(views.begin(), views.end(), [&](auto& one) { return one.popup.get() == &popup; });
        if (place == views.end()) return;
        popup.Destroy();
        this->DeleteLater(std::move(place->popup));
        views.erase(place);
    }
    void DisplayNext() {
        if (views.empty()) {
            this->SelfDismiss();
            return FinishedDisplaying();
        }
        if (auto current = this->PresentedViewController()) this->DismissViewController(*current);
        Waiting next = std::move(views.front());
        views.pop_front();
        if (next.callback) next.callback();
        this->PresentViewController(std::move(next.popup));
    }

protected:
    using ViewControllerImplementation<T>::ViewControllerImplementation;

    virtual void FinishedDisplaying() {}

private:
    struct Waiting {
        std::unique_ptr<ViewController> popup;
        std::function<void()> callback;
    };
    std::deque<Waiting> views;
};

}  // namespace Stratolance
