#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/Sprite.h"

namespace Stratolance {

/// An emblem of three layers, each in a colour of its own, with an outline. The layers are put into one picture when
/// they change; changing colours costs nothing.
class Badge final : public Engine::Graphic {
public:
    static constexpr int PictureSize = 256;
    /// It reaches a little beyond its rectangle, for the outline.
    static constexpr float Overhang = 1.05f;

    // Part of the picture that is shown, in shares

    Engine::Rect UvRect() const { return m_UVRect; }
    void SetUvRect(Engine::Rect value);

    // The whole texture of each is used. Without a shape it is a plain square

    void SetShapeSprite(const Engine::Sprite& value) { SetLayer(m_ShapeSprite, value); }
    void SetOverlaySprite(const Engine::Sprite& value) { SetLayer(m_OverlaySprite, value); }
    void SetSymbolSprite(const Engine::Sprite& value) { SetLayer(m_SymbolSprite, value); }

    void SetShapeColor(Engine::Color value) { SetLayerColor(m_ShapeColor, value); }
    void SetOverlayColor(Engine::Color value) { SetLayerColor(m_OverlayColor, value); }
    void SetSymbolColor(Engine::Color value) { SetLayerColor(m_SymbolColor, value); }
    void SetOutlineColor(Engine::Color value) { SetLayerColor(m_OutlineColor, value); }
    /// From 0 to 1.
    void SetOutlineWidth(float value);

    /// Makes everything anew.
    void ForceUpdate();
    void SetNativeSize();

    void OnCreate() override;
    void OnDraw(Engine::Brush& brush) override;
    void Describe(Engine::Fields& fields) override;

private:
    void SetLayer(Engine::Sprite& layer, const Engine::Sprite& value);
    void SetLayerColor(Engine::Color& color, Engine::Color value);
    void GenerateBadgeTexture();
    void WriteColors();

    Engine::Rect m_UVRect{0, 0, 1, 1};
    Engine::Sprite m_ShapeSprite, m_OverlaySprite, m_SymbolSprite;
    Engine::Color m_ShapeColor, m_OverlayColor, m_SymbolColor, m_OutlineColor = Engine::Color::Black;
    float m_OutlineWidth = 0.127f;

    /// Empty until it is first drawn.
    std::shared_ptr<Engine::Texture> m_RawBadge;
    bool m_TextureDirty = false;
};

}  // namespace Stratolance
