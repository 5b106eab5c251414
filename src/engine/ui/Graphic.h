#pragma once

#include <memory>

#include "engine/ui/RectTransform.h"

namespace Engine {

class Brush;
struct BrushMesh;
class Material;

/// Base of everything in an interface that can be seen. Derive from it to draw shapes of your own: fill OnDraw and call
/// Redraw when its result would change.
class Graphic : public Component {
public:
    Graphic();
    ~Graphic() override;

    RectTransform& GetRect() const;

    /// Multiplies everything that it draws.
    Color GetColor() const { return color ? *color : DefaultColor(); }
    void SetColor(Color value);
    float Alpha() const { return GetColor().a; }
    void SetAlpha(float value) { SetColor(GetColor().WithAlpha(value)); }

    /// Whether it stops pointers.
    bool IsRaycastTarget() const { return raycastTarget; }
    void SetRaycastTarget(bool value) { raycastTarget = value; }

    /// Draws it with a shader of its own; null is the interface's.
    Material* GetMaterial() const { return material.get(); }
    void SetMaterial(std::shared_ptr<Material> value);

    /// Draws in the rectangle's own units, around its pivot. Runs only after a change, not in every frame.
    virtual void OnDraw(Brush& brush) = 0;
    /// Its result has changed.
    void Redraw();

    /// The size that it would like, for layout groups; 0 where it has no wish. The height may depend on the width.
    virtual float PreferredWidth() { return 0; }
    virtual float PreferredHeight(float width) { return (void)width, 0; }

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    /// The preferred size has changed: layout groups above make room.
    void Resized();

    virtual Color DefaultColor() const { return Color::White; }
    /// For those that put the colour itself into their shapes, so that only its opacity is applied later.
    virtual bool DrawsOwnColor() const { return false; }

    std::optional<Color> color;
    bool raycastTarget = true;

private:
    friend class Control;
    friend class InterfaceTree;
    friend class LayoutGroup;
    friend class RectTransform;

    std::shared_ptr<Material> material;
    /// By which its control darkens or fades it.
    Color shade;
    mutable RectTransform* rect = nullptr;
    Graphic* nextHere = nullptr;
    std::unique_ptr<BrushMesh> mesh;
};

}  // namespace Engine
