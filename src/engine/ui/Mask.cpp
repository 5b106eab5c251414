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
