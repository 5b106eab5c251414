#pragma once

#include <memory>

#include "engine/ui/RectTransform.h"

namespace Engine {

class Brush;
struct BrushMesh;
class Material;

/// Base class of everything visible in the UI. To draw your own shapes, override OnDraw, and call Redraw whenever its
/// result would change.
class Graphic : public Component {
public:
    Graphic();
    ~Graphic() override;

    RectTransform& GetRect() const;

    /// Tints everything that the graphic draws.
    Color GetColor() const { return color ? *color : DefaultColor(); }
    void SetColor(Color value);
    float Alpha() const { return GetColor().a; }
    void SetAlpha(float value) { SetColor(GetColor().WithAlpha(value)); }

    /// If true, the graphic blocks pointers, so that they don't reach the widgets behind it.
    bool IsRaycastTarget() const { return raycastTarget; }
    void SetRaycastTarget(bool value) { raycastTarget = value; }

    /// Material to draw the graphic with; null for the UI's default material.
    Material* GetMaterial() const { return material.get(); }
    void SetMaterial(std::shared_ptr<Material> value);

    /// Draws the graphic, in the units of its rectangle. The origin is the pivot. Called only after a change, not in
    /// every frame.
    virtual void OnDraw(Brush& brush) = 0;
    /// Call this when the result of OnDraw would change.
    void Redraw();

    /// The size that the graphic requests from layout groups; 0 if it has no preference. The height can depend on the
    /// width.
    virtual float PreferredWidth() { return 0; }
    virtual float PreferredHeight(float width) { return (void)width, 0; }

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    /// Call this when the preferred size has changed, so that layout groups adapt.
    void Resized();

    virtual Color DefaultColor() const { return Color::White; }
    /// Returns true if OnDraw already uses the graphic's colour. Only its opacity is then applied afterwards.
    virtual bool DrawsOwnColor() const { return false; }

    std::optional<Color> color;
    bool raycastTarget = true;

private:
    friend class Control;
    friend class InterfaceTree;
    friend class LayoutGroup;
    friend class RectTransform;

    std::shared_ptr<Material> material;
    /// Tint that the graphic's control sets to show its state. Multiplied with the colour.
    Color shade;
    mutable RectTransform* rect = nullptr;
    /// Next graphic on the same entity.
    Graphic* nextHere = nullptr;
    std::unique_ptr<BrushMesh> mesh;
};

}  // namespace Engine
