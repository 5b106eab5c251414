#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/Sprite.h"

namespace Stratolance {

/// An emblem, such as a clan's, made of three layers and an outline, each with its own colour. The layers are combined
/// in one texture when a picture changes; changing colours is free.
class Badge final : public Engine::Graphic {
public:
    static constexpr int PictureSize = 256;
    /// The badge is drawn slightly larger than its rectangle, to have room for the outline.
    static constexpr float Overhang = 1.05f;

    // Part of the texture that is shown, from 0 to 1

    Engine::Rect UvRect() const { return m_UVRect; }
    void SetUvRect(Engine::Rect value);

    // Pictures of the layers. Each fills the whole badge. Without a shape, a plain square is used

    void SetShapeSprite(const Engine::Sprite& value) { SetLayer(m_ShapeSprite, value); }
    void SetOverlaySprite(const Engine::Sprite& value) { SetLayer(m_OverlaySprite, value); }
    void SetSymbolSprite(const Engine::Sprite& value) { SetLayer(m_SymbolSprite, value); }

    void SetShapeColor(Engine::Color value) { SetLayerColor(m_ShapeColor, value); }
    void SetOverlayColor(Engine::Color value) { SetLayerColor(m_OverlayColor, value); }
    void SetSymbolColor(Engine::Color value) { SetLayerColor(m_SymbolColor, value); }
    void SetOutlineColor(Engine::Color value) { SetLayerColor(m_OutlineColor, value); }
    /// Sets the width of the outline, from 0 to 1.
    void SetOutlineWidth(float value);

    /// Draws the texture again and applies all colours.
    void ForceUpdate();
    /// Gives the badge a fixed size, at which its texture is neither enlarged nor reduced.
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

    /// Null until the badge is first drawn.
    std::shared_ptr<Engine::Texture> m_RawBadge;
    bool m_TextureDirty = false;
};

}  // namespace Stratolance
