/*
 * Translates a clan's badge data into sprites and colours for a Badge. Setup looks up the pictures
 * in the collection and passes them to the setters, which also record the ids and the colour as
 * text for the getters. The setters can be called one by one to change a single part.
 */
#include "ui/framework/widgets/ClanBadgeView.h"

#include <algorithm>

#include "core/utilities/ColorUtils.h"

namespace Stratolance {

const Engine::RegisterComponents<ClanBadgeView> registered;

void ClanBadgeView::Describe(Engine::Fields& fields) {
    fields("badgeImage", badgeImage)("unknownBadgeSprite", unknownBadgeSprite);
}

void ClanBadgeView::Setup(std::string_view clanId, const protos::ClanBadge& badge,
                          const ClanBadgeCollection& badgeCollection) {
    if (badge.shape().empty() && badge.symbol().empty() && badge.shape_color().empty()) {
        const protos::ClanBadge made = ClanUtils::GenerateBadgeFromClanId(clanId, badgeCollection);
        // The shape must be set before calling Setup again: it makes the test above fail, so the
        // recursion ends after one level. If no shape could be generated, the badge stays as it
        // was.
        if (!made.shape().empty()) Setup(clanId, made, badgeCollection);
        return;
    }
    SetShape(badge.shape(), Engine::Sprite(badgeCollection.GetShape(badge.shape())));
    SetShapeColor(ColorUtils::ToColor(badge.shape_color()));
    SetSymbol(badge.symbol(), Engine::Sprite(badgeCollection.GetSymbol(badge.symbol())));
}

void ClanBadgeView::SetShape(const std::string& shape, const Engine::Sprite& shapeSprite) {
    shownShape = shape;
    badgeImage->SetShapeSprite(shapeSprite);
}

void ClanBadgeView::SetShapeColor(Engine::Color shapeColor) {
    shownColor = ColorUtils::ToHex(shapeColor);
    badgeImage->SetShapeColor(shapeColor);
    // White would hardly be visible on bright colours.
    const bool isBright = 0.21f * shapeColor.r + 0.72f * shapeColor.g + 0.07f * shapeColor.b > 0.75f;
    badgeImage->SetSymbolColor(isBright ? Engine::Color::Rgb(0x1B2C47) : Engine::Color());
}

void ClanBadgeView::SetSymbol(const std::string& symbol, const Engine::Sprite& symbolSprite) {
    shownSymbol = symbol;
    badgeImage->SetSymbolSprite(symbolSprite);
}

void ClanBadgeView::SetUnknown() {
    badgeImage->SetSymbolSprite({});
    badgeImage->SetShapeSprite(unknownBadgeSprite);
}

}  // namespace Stratolance
