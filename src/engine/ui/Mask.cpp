/*
 * Links a mask to the RectTransform of its entity while it is enabled, and reports changes to the
 * InterfaceTree: new insets as a change of look, switching on or off as a change of order.
 */
#include "engine/ui/Mask.h"

#include "engine/ui/InterfaceTree.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<Mask> registered;
}

void Mask::SetInsets(Edges value) {
    insets = value;
    InterfaceTree::Of(GetWorld()).LookChanged();
}

Rect Mask::Area() const {
    Rect whole = RectTransform::Of(Owner()).LocalRect();
    // Insets larger than the rectangle give an empty area, not a negative size.
    return {whole.x + insets.left, whole.y + insets.bottom, std::max(whole.width - insets.Horizontal(), 0.0f),
            std::max(whole.height - insets.Vertical(), 0.0f)};
}

void Mask::Describe(Fields& fields) {
    fields("insets", insets);
}

void Mask::OnEnable() {
    RectTransform::Of(Owner()).mask = this;
    InterfaceTree::Of(GetWorld()).OrderChanged();
}
void Mask::OnDisable() {
    RectTransform::Of(Owner()).mask = nullptr;
    InterfaceTree::Of(GetWorld()).OrderChanged();
}

}  // namespace Engine
