#pragma once

#include "libs/pools/ObjectPool.h"
#include "match/hud/display/PlayerHudSubView.h"
#include "match/hud/targets/AimWidgets.h"
#include "match/jets/JetSystemsController.h"
#include "match/jets/state/TargetComponent.h"
#include "match/jets/weapons/AutoShootSystem.h"

namespace Engine {
class Camera;
}
namespace Stratolance {
class CloudsData;
class JetCameraData;
class RemoteConfigCollection;
}  // namespace Stratolance

namespace Stratolance::Match {

class ToastManager;

/// Settings of the arrows that point to targets.
struct OuterArrowConfig {
    /// True if distant targets get an arrow, too.
    bool ignoreDistance = true;
    bool showTargetsInSight = false;
    /// Canvas units.
    float distanceFromCenter = 330;
    float arrowScale = 1;
    /// Minimum angle in degrees between the jet's nose and targets that get an arrow.
    float targetAngleFromPlayer = 0;
    /// Stretches the circle of arrows to an ellipse.
    float horizontalDistanceScale = 1.85f;

    void Describe(Engine::Fields& fields);
};

/// Compass at the top of the screen: a strip that moves below a fixed mark.
class CompassStrip final : public Engine::Component {
public:
    /// Sets the heading in degrees, clockwise from north.
    void SetHeading(float degrees);
    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    float UnitsPerDegree() const;

    /// Contains marks and texts. The parent rectangle clips it.
    Engine::Ref<Engine::RectTransform> strip;
    float degreesShown = 120;
    struct Heading {
        Engine::Ref<Engine::Text> text;
        /// Distance from the middle of the strip.
        float place;
    };
    std::vector<Heading> headings;
};

/// Draws flight information over the world: the gun's reticle, speed and altitude, markers on targets, and arrows to
/// targets out of sight. Also decides when the player has locked on to a target.
class TargetScreen final : public PlayerHudSubView {
public:
    /// Number of targets whose texts are updated in each frame.
    static constexpr int TargetUpdateBatchSize = 3;
    /// Number of unused markers of each kind that are kept for reuse.
    static constexpr int DefaultPoolMaxSize = 10;

    /// Connects the screen to the match. The texts of markers don't cover `messages` or the HUD elements in `others`.
    /// Arrows don't cover `buttons`, the weapon buttons in the lower right corner.
    void Setup(RemoteConfigCollection& configs, PlayerJetComponent& playerJet, Engine::Camera& camera,
               const ToastManager& messages, const Engine::RectTransform& buttons,
               std::vector<Engine::Ref<const Engine::RectTransform>> others);
    /// Returns true once the jet's model and the camera exist.
    bool ReadyForUpdate() const;
    void SetOuterArrowConfig(const OuterArrowConfig& config) { currentOuterArrowConfig = config; }
    /// Sets the colour of the reticle, speed and altitude.
    void SetReticleColor(Engine::Color color);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;
    void OnDestroy() override;

private:
    template <class Widget>
    using Pool = Framework::Pool::ObjectPool<Engine::Ref<Widget>>;
    /// A target and its widgets. A widget is null while the target doesn't need it.
    struct Marked {
        TargetableComponent* target;
        /// Visible model of a jet or ship. Null for other targets, which are marked at their own position.
        Engine::Ref<Engine::Entity> shown;
        /// Position relative to the model.
        Engine::Vector3 place;
        const Ship* ship;
        AimFollowUI* follow = nullptr;
        AimLeadIndicator* lead = nullptr;
        AimOuterFollow* arrow = nullptr;
        bool onScreen = false;
    };
    /// Position of a point of the world on the screen.
    struct Seen {
        /// In screen pixels. inView includes a margin around the screen; inSight doesn't.
        Engine::Vector2 place;
        bool inView, inSight;
    };

    Seen See(Engine::Vector3 point) const;
    /// Returns the visible model of the player's jet.
    const Engine::Entity& OwnLook() const;
    Engine::Vector3 PositionOf(const Marked& marked) const;
    float DistanceTo(const Marked& marked) const;
    Marked& Mark(TargetableComponent& target);
    void Unmark(TargetableComponent& target);
    bool IsEnemy(const TargetableComponent& target) const;
    /// Null if there is no marker for the ship's id.
    AimFollowShipUI* MarkerOf(const Ship& ship) const;

    // Updated in every frame
    void FindInstruments();
    void PlaceReticles();
    void PlaceMarker(Marked& marked);
    /// Hides texts of the marker that would cover an instrument or the reticle.
    void HideCoveredTexts(AimFollowUI& marker) const;
    void PlaceLead(Marked& marked, bool inView);
    void PlaceArrow(Marked& marked);
    /// Returns an arrow's position around the middle of the screen, moved aside from the buttons. angle is in radians,
    /// counter-clockwise from the right.
    Engine::Vector3 ArrowPlace(float angle, bool isShip) const;
    /// Returns true if another arrow is too close. Arrows of jets may overlap; only those of ships, which are large,
    /// need the room.
    bool IsTaken(const Marked& marked, Engine::Vector3 arrowPlace) const;
    void ShowLock();
    // Updated less often, a few targets per frame
    void ShowNumbers();
    void ShowInformation();
    void UpdateTexts(Marked& marked);
    void UpdateShipTexts(const Marked& marked, float distance, float visibility);
    /// Returns true if the ship's health would cover another ship's marker, or the health of a more important ship.
    bool IsCovered(const AimFollowShipUI& marker, const Marked& marked, float distance) const;
    void UpdateJetTexts(const Marked& marked, float distance, float visibility);
    Engine::Color ReticleColorOf(const Marked& marked, float distance) const;
    /// Returns true if an arrow's distance text would cover another arrow, a name or an instrument.
    bool IsCrowded(const Marked& marked) const;
    bool LiesOnName(Engine::Vector2 middle, Engine::Vector2 size) const;
    /// Returns true if a jet's name and health would cover those of a more important jet.
    bool IsHidden(const Marked& marked, float distance) const;
    /// Returns true if neither an instrument nor a message is in this area.
    bool IsFree(Engine::Vector2 middle, Engine::Vector2 size) const;
    bool TouchesReticle(Engine::Vector2 middle, Engine::Vector2 size) const;
    bool CloudsHide(const TargetableComponent& target) const;
    void HandleBulletHit();

    // Widgets
    Engine::Ref<Engine::Image> jetAimReticle, jetInnerReticle, aimCharge;
    Engine::Ref<Engine::RectTransform> jetAimReticleHorizonTransform, outerTargetsRect;
    Engine::Sprite aimHit, aimDefault;
    Engine::Ref<Engine::Entity> targetFollowContainer, outerFollowContainer;
    Engine::Ref<AimFollowUI> targetFollowTemplate;
    Engine::Ref<AimLeadIndicator> leadIndicatorTemplate;
    Engine::Ref<AimOuterFollow> outerFollowTemplate;
    Engine::Ref<Engine::CanvasGroup> aimChargeContainer;
    Engine::Ref<Engine::Text> speedLabel, speedAbrLabel, altitudeLabel, altitudeAbrLabel;
    Engine::Ref<CompassStrip> compass;
    /// Indexed by the ship's id minus 1.
    std::vector<Engine::Ref<AimFollowShipUI>> aimFollowShipUis;

    Engine::Color inSightColor{1, 1, 1, 1}, allyColor{0.5f, 0.8f, 0.9f, 1}, chargingColor{1, 0.69f, 0.4f, 1},
        chargedColor{1, 0.349f, 0.4666f, 1}, reticleColor{1, 1, 1, 1};
    OuterArrowConfig defaultOuterArrowConfig, currentOuterArrowConfig;

    // The player's jet
    Engine::Ref<JetSystemsController> jet;
    Engine::Ref<TargetableComponent> ownTarget;
    Engine::Ref<TargetComponent> aim;
    Engine::Ref<AutoShootSystem> autoShootSystem;
    Engine::Ref<Engine::Camera> mainCamera;
    Engine::Ref<const ToastManager> toasts;
    Engine::Ref<const Engine::RectTransform> weaponButtons;
    std::vector<Engine::Ref<const Engine::RectTransform>> instruments;
    /// Areas of the visible instruments, relative to the middle of the screen.
    std::vector<Engine::Rect> taken;
    /// Upper left corner of the weapon buttons, relative to the middle of the screen.
    Engine::Vector2 buttonsCorner;
    const JetCameraData* cameraData = nullptr;
    const CloudsData* cloudsData = nullptr;

    std::vector<Marked> marks;
    Pool<AimFollowUI> targetFollowsPool{{}, 0, 0};
    Pool<AimLeadIndicator> leadIndicatorsPool{{}, 0, 0};
    Pool<AimOuterFollow> outerTargetFollowsPool{{}, 0, 0};
    size_t nextToUpdate = 0;
    int frame = 0;
    Engine::Subscriptions subscriptions;
    Engine::Subscription bulletHits;
};

}  // namespace Stratolance::Match
