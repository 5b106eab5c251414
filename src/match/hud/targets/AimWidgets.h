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

// What the target screen lays over the world. It decides where they stand.

/// Marks a target: its name, health and distance while it is near.
class AimFollowUI final : public Engine::Component {
public:
    // Where its texts stand, and about how much room they take
    static constexpr float NameAbove = 104, HealthAbove = 80, DistanceBelow = 84;
    static constexpr Engine::Vector2 NameSize{200, 26}, HealthSize{92, 8}, DistanceSize{80, 24};

    /// Without a name component, the default name is shown.
    void Initialize(bool isEnemy, const NameComponent* name, const std::string& defaultName);
    void SetInfoVisibility(float alpha);
    void SetHpFillColor(bool isEnemy);
    void SetHpFill(float fraction);
    void SetTargetColor(Engine::Color color);
    /// Of the marks around the target.
    void SetReticleScale(float scale);
    void EnableLockImmune(bool value);
    void EnableRevenge(bool value);
    void SetDistanceToPlayer(float meters);
    /// Not where something stands that matters more.
    void SetNameVisible(bool visible) { enemyName->Owner().SetActive(visible); }
    void SetHealthVisible(bool visible) { hpBarFillImage->Owner().Parent()->SetActive(visible); }
    void SetDistanceVisible(bool visible) { distanceToPlayer->SetEnabled(visible); }
    void SetName(const std::string& name, const std::string& clanTag, bool hasDivAduz);
    void SetFlag(const Engine::Sprite& sprite) { enemyName->SetupFlag(sprite); }

    /// The whole marker.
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

/// Marks a ship: the health of its parts, and which one it is.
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
    /// Where there are several, and where there is one.
    float hpBarDefaultWidth = 24, hpBarSingleWidth = 120;
    Engine::Color enemyBarColor, friendBarColor;
    bool isActive = true, initialized = false;
    int numberOfHpBars = -1;
};

/// Where to aim the gun to hit a target.
class AimLeadIndicator final : public Engine::Component {
public:
    Engine::CanvasGroup& Canvas() const { return *canvas; }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::CanvasGroup> canvas;
};

/// Points to a target that is out of sight.
class AimOuterFollow final : public Engine::Component {
public:
    /// Where the distance stands. A ship has a ring with the arrow outside.
    static constexpr float DistanceBelow = 34, ShipDistanceBelow = 66;
    static constexpr Engine::Vector2 DistanceSize{80, 22};

    void SetColor(bool isAlly);
    /// Null when the target is no ship.
    void SetShip(const Ship* ship, bool isAlly);
    /// Counter-clockwise from the right, in degrees.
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
