#pragma once

#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "engine/world/Ref.h"

namespace Stratolance {

/// Controls a part of a screen's view. It is presented and dismissed together with the screen.
class IViewElementController {
public:
    virtual ~IViewElementController() = default;
    virtual void Present() = 0;
    virtual void Dismiss() = 0;
};

/// A list of element controllers. They are presented and dismissed in the order in which they were added.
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

/// Base class for the controller of a component of type T. Overrides of Present and Dismiss must call the functions of
/// this class first.
template <class T>
class ViewElementController : public IViewElementController {
public:
    explicit ViewElementController(T& element) : element(&element) {}

    void Present() override { elementControllers.Present(); }
    void Dismiss() override {
        elementControllers.Dismiss();
        subscriptions.End();
    }
    /// Adds a controller for a part of this component.
    template <class Element>
    Element& AddElementController(std::unique_ptr<Element> controller) {
        return elementControllers.Add(std::move(controller));
    }

protected:
    Engine::Ref<T> element;
    /// Subscriptions made in Present. They end with Dismiss.
    Engine::Subscriptions subscriptions;

private:
    ViewElementControllers elementControllers;
};

}  // namespace Stratolance
