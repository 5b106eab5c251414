#pragma once

#include "engine/ui/RectTransform.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {

/// Interface through which a screen controls one of its tabs. The screen shows and hides the tab with View()->Show()
/// and View()->Hide().
class IAttachableViewController : public ViewController {
public:
    AttachableView* View() const { return static_cast<AttachableView*>(ViewController::View()); }
    /// Null if the view is destroyed.
    Engine::Entity* GetViewBaseObject() const { return View() ? View()->BaseObject() : nullptr; }
    /// Moves the tab's widgets into a place of the screen's layout and makes them fill it.
    void TransferBaseToTransform(Engine::RectTransform& place);

    /// Overrides must call this function.
    void Dismiss() override;
};

/// Base class of tab controllers. T is the tab's view, derived from AttachableView.
template <std::derived_from<AttachableView> T>
using AttachableViewControllerImplementation = ViewControllerImplementation<T, IAttachableViewController>;

}  // namespace Stratolance
