/*
 * Draws an emblem in two stages. The layer pictures are first combined into a square render
 * target, m_RawBadge, which OnDraw creates on the first draw and fills again once SetLayer or
 * ForceUpdate has set m_TextureDirty. Colours and the outline width stay out of that texture:
 * WriteColors hands them to the material, with which the target is then drawn as one quad. A new
 * picture therefore costs a copy at the next draw, while a new colour only changes material
 * values.
 */
#include "ui/framework/widgets/Badge.h"

#include <algorithm>
#include <cmath>

#include "engine/render/GraphicsDevice.h"
#include "engine/render/Material.h"
#include "engine/ui/Brush.h"
#include "engine/ui/SpriteStore.h"
#include "engine/world/World.h"

namespace Stratolance {

const Engine::RegisterComponents<Badge> registered;

/// Returns the sprite's texture. Null if the sprite is empty.
static std::shared_ptr<Engine::Texture> WholeTexture(const Engine::Sprite& sprite) {
    // An empty sprite ends here with a null texture, and one that already has a texture needs no
    // lookup.
    if (!sprite || sprite.GetTexture()) return sprite.GetTexture();
    // SpriteStore packs small pictures into shared textures. At this height, the picture gets a texture of its own.
    constexpr float Height = Badge::PictureSize * 1.25f;
    return Engine::SpriteStore::Of(Engine::World::Current()).Get(sprite.Name(), Height).texture;
}

void Badge::Describe(Engine::Fields& fields) {
    Graphic::Describe(fields);
    fields("shapeSprite", m_ShapeSprite)("overlaySprite", m_OverlaySprite)("symbolSprite", m_SymbolSprite);
    fields("shapeColor", m_ShapeColor)("overlayColor", m_OverlayColor)("symbolColor", m_SymbolColor);
    fields("outlineColor", m_OutlineColor)("outlineWidth", m_OutlineWidth);
}

void Badge::OnCreate() {
    Graphic::OnCreate();
    SetMaterial(Engine::Material::Create("UI/Badge"));
    WriteColors();
}

void Badge::SetUvRect(Engine::Rect value) {
    if (value == m_UVRect) return;
    m_UVRect = value;
    Redraw();
}

void Badge::SetOutlineWidth(float value) {
    if (value == m_OutlineWidth) return;
    m_OutlineWidth = value;
    WriteColors();
}

void Badge::SetLayer(Engine::Sprite& layer, const Engine::Sprite& value) {
    if (layer == value) return;
    layer = value;
    m_TextureDirty = true;
    Redraw();
}

void Badge::SetLayerColor(Engine::Color& color, Engine::Color value) {
    // Limit for the sum of the squared differences, so it stands for a distance of about 0.00001.
    // Changing one channel by 1/255 gives about 0.000015, which is far above it.
    constexpr float Same = 9.9999994e-11f;
    const Engine::Color change{color.r - value.r, color.g - value.g, color.b - value.b, color.a - value.a};
    if (change.r * change.r + change.g * change.g + change.b * change.b + change.a * change.a < Same) return;
    color = value;
    WriteColors();
}

void Badge::ForceUpdate() {
    m_TextureDirty = true;
    WriteColors();
    Redraw();
}

void Badge::SetNativeSize() {
    Engine::RectTransform& rect = GetRect();
    // With both anchors at the same point, the parent's size no longer stretches the badge. A UV
    // rectangle 0.5 wide then gives a width of 128.
    rect.SetAnchors(rect.AnchorMin(), rect.AnchorMin());
    rect.SetSize({std::nearbyint(PictureSize * m_UVRect.width), std::nearbyint(PictureSize * m_UVRect.height)});
}

void Badge::GenerateBadgeTexture() {
    const auto blit = Engine::Material::Create("UI/BadgeBlit");
    // A missing overlay or symbol is replaced by zeros, but a missing shape by white.
    const auto orNothing = [](std::shared_ptr<Engine::Texture> texture) {
        constexpr uint32_t Clear[] = {0};
        return texture ? texture : Engine::Texture::Create({}, std::as_bytes(std::span(Clear)));
    };
    if (!blit) return;
    blit->Set("_OverlayTex", orNothing(WholeTexture(m_OverlaySprite)));
    blit->Set("_SymbolTex", orNothing(WholeTexture(m_SymbolSprite)));
    const auto shape = WholeTexture(m_ShapeSprite);
    Engine::GraphicsDevice::Current().Copy(shape ? shape : Engine::Texture::White(), m_RawBadge, blit.get(), 0);
}

void Badge::WriteColors() {
    Engine::Material* const material = GetMaterial();
    // Without a material, the values wait in the members until a later call, such as the one in
    // OnCreate.
    if (!material) return;
    material->Set("_ShapeColor", m_ShapeColor);
    material->Set("_OverlayColor", m_OverlayColor);
    material->Set("_SymbolColor", m_SymbolColor);
    material->Set("_OutlineColor", m_OutlineColor);
    material->Set("_OutlineWidth", std::clamp(m_OutlineWidth, 0.0f, 1.0f));
}

void Badge::OnDraw(Engine::Brush& brush) {
    const bool first = !m_RawBadge;
    if (first) {
        m_RawBadge = Engine::Texture::Create({.width = PictureSize, .height = PictureSize, .target = true});
        WriteColors();  // apply the colours from the layout file
    }
    // Reading and clearing the flag in one step lets several picture changes before a draw share
    // one copy.
    if (first || std::exchange(m_TextureDirty, false)) GenerateBadgeTexture();

    const Engine::Rect area = brush.Area();
    // Scales about the origin of the area's coordinates: edges at -50 and 50 move to -52.5 and
    // 52.5.
    const float left = area.x * Overhang, low = area.y * Overhang;
    const float right = area.Right() * Overhang, top = area.Top() * Overhang;
    const Engine::Vector2 corners[] = {{left, low}, {left, top}, {right, top}, {right, low}};
    const Engine::Rect& uv = m_UVRect;
    const Engine::Vector2 uvs[] = {{uv.x, uv.y}, {uv.x, uv.Top()}, {uv.Right(), uv.Top()}, {uv.Right(), uv.y}};
    const Engine::Color colors[] = {Engine::Color::White, Engine::Color::White, Engine::Color::White,
                                    Engine::Color::White};
    brush.Quad(corners, uvs, colors, m_RawBadge);
}

}  // namespace Stratolance
