/*
 * Draws the map of a conquest run: markers joined by lines, a pulsing pointer, and a background
 * that scrolls more slowly. The map view's Setup must run before MoveToTerritory, because it
 * places the markers at random heights and later steps read those positions back from the markers.
 * On a move, the territories view starts the pointer and its own scrolling and returns the scroll
 * target, which the map view turns into a shift of texture coordinates over the same time. Setting
 * up again reuses the markers, lines and textures already made.
 */
#include "screens/conquest/StratoConquestMapView.h"

#include "art/Pictures.h"
#include "core/utilities/MathUtils.h"
#include "engine/generate/KeptPictures.h"
#include "engine/render/PictureFile.h"
#include "engine/ui/text/ContentText.h"
#include "engine/world/World.h"
#include "metagame/conquest/MetagameStratoConquestCache.h"
#include "protocol/social/strato_conquest.pb.h"

namespace Stratolance {

using Tower = StratoConquestTowerCache;

const Engine::RegisterComponents<StratoConquestTerritory, StratoConquestTerritoryTrail, StratoConquestTerritoryPointer,
                                 StratoConquestTerritoriesView, StratoConquestMapView>
    registered;

// Types other than the two jackpots, unknown ones included, get the common colour.
Engine::Color TerritoryColors::Of(std::string_view territoryType) const {
    if (territoryType == Tower::TerritoryTypeJackpot) return jackpot;
    if (territoryType == Tower::TerritoryTypeSuperJackpot) return superJackpot;
    return common;
}

// A territory and the line to the next one

void StratoConquestTerritory::Setup(const Engine::Sprite& sprite, int number, bool isCommon, Engine::Color color) {
    Engine::MirrorForReading(Owner());
    background->SetPicture(sprite);
    background->SetColor(color);
    // The empty text also clears a number that a reused marker showed before.
    numberText->SetText(isCommon ? std::to_string(number) : "");
}

void StratoConquestTerritoryTrail::Setup(Engine::Vector2 first, Engine::Vector2 second) {
    // Both points are centres of markers, and the line leaves out a radius of 70 at each end. From
    // (0, 0) to (300, 400) the length is 500, so the line starts at (42, 56), is 360 wide and is
    // turned by about 53 degrees.
    const Engine::Vector2 way = second - first;
    const float length = Length(way);
    // Points that coincide have no direction; the zero vector avoids a division by zero.
    const Engine::Vector2 direction = length > 1e-5f ? way / length : Engine::Vector2();
    trialImage->GetRect().SetWidth(length - 2 * TerritoryRadius);
    auto& rect = Engine::RectTransform::Of(Owner());
    rect.SetAnchoredPosition(first + direction * TerritoryRadius);
    Owner().SetLocalRotation(Engine::Quaternion::Euler(0, 0, std::atan2(way.y, way.x) * Engine::RadiansToDegrees));
}

// The player's position

namespace ConquestRings {
/// Each ring grows and fades from one of these values to the next within a second, then starts again.
constexpr float Sizes[] = {0, 32, 54, 75, 98, 125}, Alphas[] = {1, 0.75f, 0.5f, 0.25f, 0.1f, 0};
// Number of steps between neighbouring values, one less than the values, so index i + 1 stays
// inside both arrays.
constexpr int Count = 5;
}  // namespace ConquestRings

void StratoConquestTerritoryPointer::Describe(Engine::Fields& fields) {
    fields("circlesContainer", circlesContainer);
}

void StratoConquestTerritoryPointer::OnCreate() {
    using namespace ConquestRings;
    for (int i = 0; i < Count; ++i) {
        Engine::Entity& circle = Engine::Entity::Create("Circle", &circlesContainer->Owner());
        auto& ring = circle.Add<Engine::Image>();
        ring.SetPicture("hud-ring");
        ring.SetRaycastTarget(false);
        ring.GetRect().Dock(Engine::Side::Center, {Sizes[Count], Sizes[Count]});
        circles.emplace_back(&ring);
    }
    StartAnimation();
    IdleAnimation();
}

void StratoConquestTerritoryPointer::StartAnimation() {
    circlesContainer->SetAlpha(0);
    circlesContainer->Owner().SetLocalScale({});
    Engine::Fade(*circlesContainer, 1, 0.6f);
    Engine::Scale(circlesContainer->Owner(), 2.5f, 0.5f).SetEase(Engine::Ease::OutCubic);
}

void StratoConquestTerritoryPointer::IdleAnimation() {
    using namespace ConquestRings;
    // Ring i ends with the size and alpha at which ring i + 1 begins, so the restart after each
    // second doesn't show and the rings seem to spread without a break. Ring 1 grows from 32 to
    // 54, which is a scale of 0.256 to 0.432. A linear ease keeps the rings from slowing down at
    // each handover.
    for (size_t i = 0; i < circles.size(); ++i) {
        Engine::Image& ring = *circles[i];
        Engine::Tween(&ring, 1, {},
                      [&ring, i](float share) {
                          const float scale = Engine::Lerp(Sizes[i], Sizes[i + 1], share) / Sizes[Count];
                          ring.Owner().SetLocalScale({scale, scale, 1});
                          ring.SetAlpha(Engine::Lerp(Alphas[i], Alphas[i + 1], share));
                      })
            .SetEase(Engine::Ease::Linear)
            .SetLoops(-1);
    }
}

void StratoConquestTerritoryPointer::ChangeColor(Engine::Color color, float seconds) {
    for (auto& circle : circles) {
        Engine::Image& ring = *circle;
        const Engine::Color from = ring.GetColor();
        Engine::Tween(&ring, seconds, {}, [&ring, from, color](float share) {
            // IdleAnimation changes the alpha at the same time, so it is read from the ring at
            // each step; a fixed value would disturb the fading.
            ring.SetColor(Engine::Lerp(from, color, share).WithAlpha(ring.Alpha()));
        });
    }
}

// All territories

void StratoConquestTerritoriesView::Describe(Engine::Fields& fields) {
    fields("trailsContainer", trailsContainer)("territoryPointer", territoryPointer);
    fields("territoriesContainer", territoriesContainer)("territoryTemplate", territoryTemplate);
    fields("trailTemplate", trailTemplate)("territoryCommon", territoryCommon);
    fields("territoryJackpot", territoryJackpot)("territorySuperJackpot", territorySuperJackpot);
}

/// Returns the item with this index from those already made, or adds one by copying the template.
template <class Item>
static Item& TakeConquestItem(std::vector<Engine::Ref<Item>>& made, size_t index, const Item& model,
                              Engine::Entity& parent) {
    // Indices must come in ascending order without gaps, because a copy is added only when the
    // index equals the number of items made.
    if (index == made.size()) made.emplace_back(model.Owner().Clone(&parent).template Get<Item>());
    made[index]->Owner().SetActive(true);
    return *made[index];
}

/// Anchors the item to the middle of its parent's left edge, from which its position is measured.
static Engine::RectTransform& HangOnLeftEdge(Engine::Component& item, Engine::Vector2 pivot) {
    auto& rect = Engine::RectTransform::Of(item.Owner());
    rect.SetAnchors({0, 0.5f}, {0, 0.5f});
    rect.SetPivot(pivot);
    return rect;
}

// Each call draws a new random height, so Setup calls this once per marker. With a marker 140 wide
// and a container 400 high, index 2 gives x = 70 + 600 = 670 and y between -200 and 200.
Engine::Vector2 StratoConquestTerritoriesView::GenerateTerritoryPosition(int index) const {
    const float height = territoriesContainer->Height();
    return {territoryTemplate->Width() / 2 + float(TerritorySpacing * index),
            GetWorld().Randoms().Range(-height / 2, height / 2)};
}

// Keeps the colours and the number of territories for MovePointer. Lines start with the second
// territory, so there is one fewer than markers. An unknown type gets the common picture and
// colour, but no number.
void StratoConquestTerritoriesView::Setup(const protos::StratoConquestTowerConfig& tower,
                                          const TerritoryColors& newColors) {
    colors = newColors;
    territories = tower.territories_size();
    Engine::Vector2 before;
    for (int i = 0; i < territories; ++i) {
        const std::string type = tower.territories(i).type();
        StratoConquestTerritory& marker =
            TakeConquestItem(instantiatedTerritories, size_t(i), *territoryTemplate, territoriesContainer->Owner());
        marker.Setup(type == Tower::TerritoryTypeJackpot        ? territoryJackpot
                     : type == Tower::TerritoryTypeSuperJackpot ? territorySuperJackpot
                                                                : territoryCommon,
                     i + 1, type == Tower::TerritoryTypeCommon, colors.Of(type));
        const Engine::Vector2 place = GenerateTerritoryPosition(i);
        HangOnLeftEdge(marker, {0.5f, 0.5f}).SetAnchoredPosition(place);
        if (i > 0) {
            StratoConquestTerritoryTrail& trail =
                TakeConquestItem(instantiatedTrails, size_t(i - 1), *trailTemplate, trailsContainer->Owner());
            // The pivot at the left end makes the line start at its position and turn around that
            // end, which the calculation in the trail's Setup relies on.
            HangOnLeftEdge(trail, {0, 0.5f});
            trail.Setup(before, place);
        }
        before = place;
    }
    // Uses the anchors and pivot of the markers, so that MovePointer can give the pointer a
    // marker's position unchanged.
    HangOnLeftEdge(*territoryPointer, {0.5f, 0.5f});
}

Engine::Vector2 StratoConquestTerritoriesView::MovePointer(int territoryIndex, std::string_view territoryType) {
    const auto whole = [](Engine::Vector2 place) { return Engine::Vector2{std::round(place.x), std::round(place.y)}; };
    // An index without a marker makes at() throw std::out_of_range. A negative one turns into a
    // huge size_t and throws too.
    const Engine::Vector2 marker =
        Engine::RectTransform::Of(instantiatedTerritories.at(size_t(territoryIndex))->Owner()).AnchoredPosition();
    Engine::MoveAnchored(Engine::RectTransform::Of(territoryPointer->Owner()), whole(marker), MoveAnimationDuration);
    territoryPointer->ChangeColor(colors.Of(territoryType), MoveAnimationDuration);

    auto& rect = Engine::RectTransform::Of(Owner());
    const float x =
        AnimationUtils::GetContainerScrollPosition(float(TerritorySpacing * territoryIndex), TerritoryContainerPadding,
                                                   float(TerritorySpacing * (territories - 1)), rect.Width());
    // The negated height brings the marker to the middle: one at 120 moves the view to -120. The
    // movement ends on whole units, while the returned position is not rounded.
    Engine::MoveAnchored(rect, whole({x, -marker.y}), MoveAnimationDuration);
    return {x, -marker.y};
}

Engine::Vector3 StratoConquestTerritoriesView::GetTerritoryPosition(int territoryIndex) const {
    return instantiatedTerritories.at(size_t(territoryIndex))->Owner().Position();
}

// Background

namespace ConquestMap {

/// Paints the islands in the colours of a tactical display.
Engine::Picture PaintLand(int size) {
    Engine::Picture land = Art::DrawPicture("MapTexture_archipelago", size);
    const Engine::Color deep = Engine::Color::Rgb(0x0A1B33), bright = Engine::Color::Rgb(0x8FC2E6);
    for (uint32_t& pixel : land.pixels) {
        const Engine::Color seen = Engine::UnpackColor(pixel);
        // The weights add up to 1, so the brightness keeps the range of the channels. It selects a
        // tone between the dark and the bright blue, into which 30% of the original colour is then
        // mixed.
        const float light = seen.r * 0.5f + seen.g * 0.4f + seen.b * 0.1f;
        pixel = PackColor(Lerp(Lerp(deep, bright, light), seen, 0.3f).WithAlpha(1));
    }
    return land;
}

/// Draws a grid of thin lines that are brighter where they cross.
Engine::Picture DrawSquares(int size) {
    constexpr int Squares = 8, Arm = 6;
    Engine::Picture picture(size, size);
    const int side = size / Squares;
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            // Distance to the nearest line on either side. At size 1024 a square is 128 wide, so x
            // = 126 and x = 130 are both 2 away from a line. Pixel (130, 256) is on a line near a
            // crossing and gets 0.7; (160, 256) is 32 away from the crossing and gets 0.16.
            const int fromColumn = std::min(x % side, side - x % side), fromRow = std::min(y % side, side - y % side);
            const bool onLine = std::min(fromColumn, fromRow) == 0;
            if (!onLine) continue;
            const bool atCrossing = std::max(fromColumn, fromRow) <= Arm;
            picture.At(x, y) = PackColor(Engine::Color::White.WithAlpha(atCrossing ? 0.7f : 0.16f));
        }
    }
    return picture;
}

std::shared_ptr<Engine::Texture> MakeEndless(const std::string& name, Engine::Picture (*paint)(int)) {
    constexpr int Size = 1024;
    Engine::TextureOptions options;
    options.width = options.height = Size;
    options.filter = Engine::TextureFilter::Trilinear;
    options.mipmaps = true;
    // Scrolling can take the texture coordinates outside 0 to 1. Mirrored copies meet at equal
    // edges, so no seam shows even if the picture doesn't tile.
    options.wrap = Engine::TextureWrap::Mirror;
    return Engine::MakeTexture(
        options, [&] { return Engine::KeptPictures().Get("conquest " + name, [paint] { return paint(Size); }); });
}

}  // namespace ConquestMap

std::shared_ptr<Engine::Texture> ConquestLand() {
    return ConquestMap::MakeEndless("land", ConquestMap::PaintLand);
}

void StratoConquestMapView::Describe(Engine::Fields& fields) {
    fields("group", group)("mapImage", mapImage)("mapHighlightImage", mapHighlightImage);
    fields("territoriesView", territoriesView);
}

void StratoConquestMapView::Setup(const protos::StratoConquestTowerConfig& tower, const TerritoryColors& colors) {
    Engine::MirrorForReading(Owner());
    territoriesView->Setup(tower, colors);
    SetupMapImage();
}

void StratoConquestMapView::SetupMapImage() {
    if (!mapImage->GetTexture()) {
        mapImage->SetTexture(ConquestLand());
        mapHighlightImage->SetTexture(ConquestMap::MakeEndless("squares", ConquestMap::DrawSquares));
    }
    const Engine::Vector2 size = mapImage->GetRect().Size();
    // The picture spans the width once, and its height follows the image's proportions so that it
    // isn't stretched: 1600 by 800 gives 0.5. The lower limit of 1 prevents a division by zero.
    const float width = std::max(size.x, 1.0f);
    mapUvRect = {0, 0, 1, size.y / width};
    mapImage->SetUvRect(mapUvRect);
    mapHighlightImage->SetUvRect(mapUvRect);
    // At a width of 1600, scrolling by 1600 units shifts the picture by 0.85 of its width, or 1360
    // units, so it lags 15% behind the territories.
    mapTranslationMultiplier = (1 - MapParallaxIntensity) / width;
}

void StratoConquestMapView::MoveToTerritory(int territoryIndex, std::string_view territoryType) {
    MoveMap(territoriesView->MovePointer(territoryIndex, territoryType));
}

void StratoConquestMapView::MoveMap(Engine::Vector2 position) {
    // The shift is computed from the scroll target itself and not added to the last one, so
    // repeated moves don't drift. At a width of 1600, x = -400 gives 0.2125; the larger coordinate
    // slides the picture left, as the territories do.
    mapUvRect.x = -position.x * mapTranslationMultiplier;
    mapUvRect.y = -position.y * mapTranslationMultiplier;
    for (auto& image : {mapImage, mapHighlightImage}) {
        Engine::RawImage& land = *image;
        // The start is read from the image because mapUvRect already holds the target. A new move
        // thus begins at what is currently shown.
        const Engine::Rect from = land.UvRect(), to = mapUvRect;
        Engine::Tween(&land, StratoConquestTerritoriesView::MoveAnimationDuration, {}, [&land, from, to](float share) {
            land.SetUvRect({Engine::Lerp(from.x, to.x, share), Engine::Lerp(from.y, to.y, share), to.width, to.height});
        });
    }
}

}  // namespace Stratolance
