/*
 * Links each enabled graphic into its rectangle's list and tells the world's InterfaceTree what
 * has changed. A change to the drawn shapes goes through Redraw, which also zeroes the mesh's
 * scale, while a new material needs LookChanged alone. OrderChanged follows when a graphic joins
 * or leaves the list.
 */
#include "engine/ui/Graphic.h"

#include "engine/ui/InterfaceTree.h"
#include "engine/world/World.h"

namespace Engine {

Graphic::Graphic() = default;
Graphic::~Graphic() = default;

RectTransform& Graphic::GetRect() const {
    if (!rect) rect = &RectTransform::Of(Owner());
    return *rect;
}

void Graphic::SetColor(Color value) {
    if (color == value) return;
    Color before = GetColor();
    color = value;
    // Fading from opacity 1 to 0.5 with the same tint keeps the mesh.
    if (DrawsOwnColor() && before.WithAlpha(1) != value.WithAlpha(1)) {
        Redraw();
    } else {
        InterfaceTree::Of(GetWorld()).LookChanged();
    }
}

void Graphic::SetMaterial(std::shared_ptr<Material> value) {
    material = std::move(value);
    InterfaceTree::Of(GetWorld()).LookChanged();
}

void Graphic::Redraw() {
    if (mesh) mesh->scale = 0;
    InterfaceTree::Of(GetWorld()).LookChanged();
}

void Graphic::Resized() {
    GetRect().AskForRoom();
}

void Graphic::Describe(Fields& fields) {
    fields("color", color)("raycastTarget", raycastTarget);
}

void Graphic::OnCreate() {
    GetRect();
}

void Graphic::OnEnable() {
    // Appends at the end, so graphics on one entity stay in the order in which they were enabled.
    Graphic** end = &GetRect().graphics;
    while (*end) end = &(*end)->nextHere;
    *end = this;
    nextHere = nullptr;
    // Disabled graphics aren't notified when their rectangle changes.
    if (mesh && mesh->area != GetRect().LocalRect()) Redraw();
    InterfaceTree::Of(GetWorld()).OrderChanged();
}

void Graphic::OnDisable() {
    Graphic** link = &GetRect().graphics;
    while (*link && *link != this) link = &(*link)->nextHere;
    if (*link) *link = nextHere;
    InterfaceTree::Of(GetWorld()).OrderChanged();
}

}  // namespace Engine
