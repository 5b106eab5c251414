#pragma once

#include "core/utilities/ClanUtils.h"
#include "ui/framework/widgets/Badge.h"

namespace Stratolance {

/// A clan's badge: a symbol on a coloured shape.
class ClanBadgeView final : public Engine::Component {
public:
    /// Shows the badge. If the clan has never chosen one, shows a badge generated from its id.
    void Setup(std::string_view clanId, const protos::ClanBadge& badge, const ClanBadgeCollection& badgeCollection);
    void SetShape(const std::string& shape, const Engine::Sprite& shapeSprite);
    void SetShapeColor(Engine::Color shapeColor);
    void SetSymbol(const std::string& symbol, const Engine::Sprite& symbolSprite);
    /// Shows the picture for players without a clan.
    void SetUnknown();

    // What the badge shows now

    const std::string& Shape() const { return shownShape; }
    const std::string& ShapeColor() const { return shownColor; }
    const std::string& Symbol() const { return shownSymbol; }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Badge> badgeImage;
    Engine::Sprite unknownBadgeSprite = "icon-members";
    std::string shownShape, shownColor, shownSymbol;
};

}  // namespace Stratolance
