#pragma once

#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "engine/world/Ref.h"

namespace Stratolance {

/// Looks after a part of a screen's view, and comes and goes with the screen.
class IViewElementController {
public:
    virtual ~IViewElementController() = default;
    virtual void Present() = 0;
    virtual void Dismiss() = 0;
};

/// Those of one owner, in the order in which they were added.
class ViewElementControllers {
public:
    template <class Element>
    Element& Add(std::unique_ptr<Element> element) {
        Element& added = *element;
        elements.push_back(std::move(element));
        return added;
    }
    void Present() const {
        for (size_t i = 0; i < elements.size(); ++i) elements[i]->Present();
    }
    void Dismiss() const {
        for (size_t i = 0; i < elements.size(); ++i) elements[i]->Dismiss();
    }

private:
    std::vector<std::unique_ptr<IViewElementController>> elements;
};

/// Base of controllers of a component of type T. Those who override Present or Dismiss call this class's first.
template <class T>
class ViewElementController : public IViewElementController {
public:
    explicit ViewElementController(T& element) : element(&element) {}

    void Present() override { elementControllers.Present(); }
    void Dismiss() override {
        elementControllers.Dismiss();
        subscriptions.End();
    }
    /// For a part of this part.
    template <class Element>
    Element& AddElementController(std::unique_ptr<Element> controller) {
        return elementControllers.Add(std::move(controller));
    }

protected:
    Engine::Ref<T> element;
    /// What Present subscribes to.
    Engine::Subscriptions subscriptions;

private:
    ViewElementControllers elementControllers;
};

}  // namespace Stratolance
