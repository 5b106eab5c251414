#pragma once

#include <string>
#include <vector>

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/text/Text.h"
#include "match/control/ships/Ship.h"
#include "ui/framework/widgets/PlayerNameView.h"

namespace Stratolance::Match {

// Widgets that mark objects in the world. TargetScreen positions them.

/// Marker of a target. Shows its name, health and distance while it is near.
class AimFollowUI final : public Engine::Component {
public:
    // Offsets of the texts from the target, and their approximate sizes
    static constexpr float NameAbove = 104, HealthAbove = 80, DistanceBelow = 84;
    static constexpr Engine::Vector2 NameSize{200, 26}, HealthSize{92, 8}, DistanceSize{80, 24};

    /// Fills the marker. Shows defaultName if name is null.
    void Initialize(bool isEnemy, const NameComponent* name, const std::string& defaultName);
    void SetInfoVisibility(float alpha);
    void SetHpFillColor(bool isEnemy);
    void SetHpFill(float fraction);
    void SetTargetColor(Engine::Color color);
    /// Sets the size of the brackets around the target.
    void SetReticleScale(float scale);
    void EnableLockImmune(bool value);
    void EnableRevenge(bool value);
    void SetDistanceToPlayer(float meters);
    /// TargetScreen hides parts that would cover something more important.
    void SetNameVisible(bool visible) { enemyName->Owner().SetActive(visible); }
    void SetHealthVisible(bool visible) { hpBarFillImage->Owner().Parent()->SetActive(visible); }
    void SetDistanceVisible(bool visible) { distanceToPlayer->SetEnabled(visible); }
    void SetName(const std::string& name, const std::string& clanTag, bool hasDivAduz);
    void SetFlag(const Engine::Sprite& sprite) { enemyName->SetupFlag(sprite); }

    /// Group that contains the whole marker.
    Engine::CanvasGroup& Canvas() const { return *canvas; }
    bool IsInfoShown() const { return isActive; }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::CanvasGroup> canvas, enemyInfoContainer;
    Engine::Ref<Engine::Image> reticleImage, lockImmuneImage, revengeImage, hpBarFillImage;
    Engine::Ref<PlayerNameView> enemyName;
    Engine::Ref<Engine::Text> distanceToPlayer;
    Engine::Color enemyBarColor, friendBarColor;
    bool isActive = true;
};

/// Marker of a ship. Shows the health of its parts and its label.
class AimFollowShipUI final : public Engine::Component {
public:
    void Initialize(bool isEnemy, const std::string& shipLabel);
    bool Initialized() const { return initialized; }
    void SetHpFillColor(bool isEnemy);
    void SetShipLabel(const std::string& label);
    void SetShipIcon(const std::string& sprite);
    void SetDynamicInfoVisibility(float alpha);
    void SetHpFill(const std::vector<Engine::Ref<ShipPart>>& parts);
    void SetNumberOfHpBars(int count);
    void SetDistanceToPlayer(float meters);

    Engine::CanvasGroup& Canvas() const { return *canvas; }
    bool IsInfoShown() const { return isActive; }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::CanvasGroup> canvas, dynamicInfoCanvasGroup;
    Engine::Ref<Engine::RectTransform> hpBars;
    std::vector<Engine::Ref<Engine::Image>> hpBarFillImage;
    Engine::Ref<Engine::Text> distanceToPlayer, shipIdentifier;
    Engine::Ref<Engine::Image> shipIcon, shipIdentifierImage;
    /// Widths of a health bar: if the ship has several, and if it has only one.
    float hpBarDefaultWidth = 24, hpBarSingleWidth = 120;
    Engine::Color enemyBarColor, friendBarColor;
    bool isActive = true, initialized = false;
    int numberOfHpBars = -1;
};

/// Shows where to aim the gun to hit a moving target.
class AimLeadIndicator final : public Engine::Component {
public:
    Engine::CanvasGroup& Canvas() const { return *canvas; }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::CanvasGroup> canvas;
};

/// Arrow that points to a target out of sight.
class AimOuterFollow final : public Engine::Component {
public:
    /// Offsets of the distance text below the arrow. It is lower for ships, whose arrow is outside a ring with their
    /// label or icon.
    static constexpr float DistanceBelow = 34, ShipDistanceBelow = 66;
    static constexpr Engine::Vector2 DistanceSize{80, 22};

    void SetColor(bool isAlly);
    /// Shows the ship's label or icon. Pass null if the target isn't a ship.
    void SetShip(const Ship* ship, bool isAlly);
    /// Sets the arrow's direction in degrees, counter-clockwise from the right.
    void SetRotation(float degrees);
    void SetDistance(float meters);
    void SetDistanceVisible(bool visible) { distanceText->SetEnabled(visible); }

    Engine::CanvasGroup& Canvas() const { return *canvas; }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::CanvasGroup> canvas;
    Engine::Color allyColor, enemyColor;
    Engine::Ref<Engine::Image> innerImage, shipBg, shipIcon;
    Engine::Ref<Engine::RectTransform> rotatePanel;
    Engine::Ref<Engine::Text> shipText, distanceText;
};

}  // namespace Stratolance::Match
