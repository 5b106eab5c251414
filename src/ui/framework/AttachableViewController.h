#pragma once

#include "engine/ui/RectTransform.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {

/// A tab, as the screen sees it that attaches it. The screen decides when it is shown: View()->Show(), View()->Hide().
class IAttachableViewController : public ViewController {
public:
    AttachableView* View() const { return static_cast<AttachableView*>(ViewController::View()); }
    /// Null when it is destroyed.
    Engine::Entity* GetViewBaseObject() const { return View() ? View()->BaseObject() : nullptr; }
    /// Moves the tab's widgets into a place of the screen's layout, which they fill.
    void TransferBaseToTransform(Engine::RectTransform& place);

    /// Those who override it call this.
    void Dismiss() override;
};

/// Base of the controllers of tabs; T derives from AttachableView.
template <std::derived_from<AttachableView> T>
using AttachableViewControllerImplementation = ViewControllerImplementation<T, IAttachableViewController>;

}  // namespace Stratolance
