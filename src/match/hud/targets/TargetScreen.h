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

/// Which targets get an arrow, and where it stands.
struct OuterArrowConfig {
    /// Also for targets that are far away.
    bool ignoreDistance = false;
    bool showTargetsInSight = false;
    /// Canvas units.
    float distanceFromCenter = 330;
    float arrowScale = 1;
    /// Degrees off the nose below which there is none.
    float targetAngleFromPlayer = 0;
    /// Makes an ellipse of the arrows' circle.
    float horizontalDistanceScale = 1.85f;

    void Describe(Engine::Fields& fields);
};

/// The heading, as a strip that turns below a fixed mark.
class CompassStrip final : public Engine::Component {
public:
    /// Clockwise from north, in degrees.
    void SetHeading(float degrees);
    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    float UnitsPerDegree() const;

    /// Moves inside its own rectangle.
    Engine::Ref<Engine::RectTransform> strip;
    float degreesShown = 120;
    struct Heading {
        Engine::Ref<Engine::Text> text;
        /// From the strip's middle.
        float place;
    };
    std::vector<Heading> headings;
};

/// Lays over the world what a pilot looks for in it: the gun's reticle, speed and height, marks on all targets, and
/// arrows to those out of sight. It also decides when the player's missile has locked on its target.
class TargetScreen final : public PlayerHudSubView {
public:
    /// Targets whose marks say something new in each frame.
    static constexpr int TargetUpdateBatchSize = 3;
    /// Idle markers of each kind that are kept.
    static constexpr int DefaultPoolMaxSize = 10;

    /// Marks give way to the messages and the other instruments, arrows to the buttons in the lower right corner.
    void Setup(RemoteConfigCollection& configs, PlayerJetComponent& playerJet, Engine::Camera& camera,
               const ToastManager& messages, const Engine::RectTransform& buttons,
               std::vector<Engine::Ref<const Engine::RectTransform>> others);
    /// The jet can be seen.
    bool ReadyForUpdate() const;
    void SetOuterArrowConfig(const OuterArrowConfig& config) { currentOuterArrowConfig = config; }
    /// Of everything that doesn't tell friend from foe.
    void SetReticleColor(Engine::Color color);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;
    void OnDestroy() override;

private:
    template <class Widget>
    using Pool = Framework::Pool::ObjectPool<Engine::Ref<Widget>>;
    /// Widgets of one target; null while it has none.
    struct Marked {
        TargetableComponent* target;
        /// Where it is seen.
        Engine::Ref<Engine::Entity> shown;
        const Ship* ship;
        AimFollowUI* follow = nullptr;
        AimLeadIndicator* lead = nullptr;
        AimOuterFollow* arrow = nullptr;
        bool onScreen = false;
    };
    /// A point of the world as the pilot sees it.
    struct Seen {
        /// In pixels of the screen.
        Engine::Vector2 place;
        bool inView, inSight;
    };

    Seen See(Engine::Vector3 point) const;
    Engine::Vector3 PositionOf(const Marked& marked) const;
    float DistanceTo(const Marked& marked) const;
    Marked& Mark(TargetableComponent& target);
    void Unmark(TargetableComponent& target);
    bool IsEnemy(const TargetableComponent& target) const;
    /// Null for other ships' ids.
    AimFollowShipUI* MarkerOf(const Ship& ship) const;

    // In every frame
    void FindInstruments();
    void PlaceReticles();
    void PlaceMarker(Marked& marked);
    /// A jet's marker lies over no instrument, or matters more: beside the reticle, or because the pilot aims at it.
    bool HasRoom(const Marked& marked) const;
    /// Hides those of its texts that would lie over an instrument or the reticle.
    void MakeWay(AimFollowUI& marker) const;
    void PlaceLead(Marked& marked, bool inView);
    void PlaceArrow(Marked& marked);
    /// Around the middle of the display but beside the buttons, by the angle from the right in radians.
    Engine::Vector3 ArrowPlace(float angle, bool isShip) const;
    /// Another arrow stands there, and one of them is a ship's, which is large.
    bool IsTaken(const Marked& marked, Engine::Vector3 arrowPlace) const;
    void SpreadShipMarks();
    void ShowLock();
    // In turn
    void ShowNumbers();
    void ShowInformation();
    void Inform(Marked& marked);
    void InformShip(const Marked& marked, float distance, float visibility);
    /// Another ship's mark stands where this one's health would, or the health of one that matters more.
    bool IsCovered(const AimFollowShipUI& marker, const Marked& marked, float distance) const;
    void InformJet(const Marked& marked, float distance, float visibility);
    Engine::Color ReticleColorOf(const Marked& marked, float distance) const;
    /// Another arrow, a name or an instrument stands where this one's distance would.
    bool IsCrowded(const Marked& marked) const;
    bool LiesOnName(Engine::Vector2 middle, Engine::Vector2 size) const;
    /// Another jet's name and health, which matter more, stand where this one's would.
    bool IsHidden(const Marked& marked, float distance) const;
    /// Of several far away jets that are seen in one place, only the nearest has a marker.
    bool IsMerged(const Marked& marked, float distance) const;
    /// Neither an instrument nor a message stands there.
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
    /// By the ship's id less one.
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
    /// Where those stand that are shown, from the middle of the display.
    std::vector<Engine::Rect> taken;
    /// The upper left one, from the middle of the display.
    Engine::Vector2 buttonsCorner;
    const JetCameraData* cameraData = nullptr;
    const CloudsData* cloudsData = nullptr;

    std::vector<Marked> marks;
    Pool<AimFollowUI> targetFollowsPool{{}, 0, 0};
    Pool<AimLeadIndicator> leadIndicatorsPool{{}, 0, 0};
    Pool<AimOuterFollow> outerTargetFollowsPool{{}, 0, 0};
    size_t nextToInform = 0;
    int frame = 0;
    int shownSpeed = -1, shownAltitude = -1;
    Engine::Subscriptions subscriptions;
    Engine::Subscription bulletHits;
};

}  // namespace Stratolance::Match
