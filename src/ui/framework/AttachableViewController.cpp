#include "ui/framework/AttachableViewController.h"

namespace Stratolance {

void IAttachableViewController::TransferBaseToTransform(Engine::RectTransform& place) {
    Engine::Entity* base = GetViewBaseObject();
    if (!base) return;
    base->SetParent(&place.Owner(), false);
    base->SetLocalScale(Engine::Vector3::One);  // the tab's view may have had another scale before
    auto& rect = Engine::RectTransform::Of(*base);
    rect.SetSizeDelta({});
    rect.SetAnchoredPosition({});
}

void IAttachableViewController::Dismiss() {
    if (View()) View()->Hide();
}

}  // namespace Stratolance
