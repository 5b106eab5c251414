#pragma once

#include <memory>

#include "match/hud/display/PlayerHudSubView.h"
#include "match/hud/targets/AimWidgets.h"
#include "match/jets/JetSystemsController.h"
#include "match/jets/state/TargetComponent.h"
#include "match/jets/weapons/AutoShootSystem.h"

namespace Engine {
class Camera;
}
namespace Stratolance {
class JetCameraData;
class RemoteConfigCollection;
}

namespace Stratolance::Match {

/// Which targets get an arrow, and where it stands.
struct OuterArrowConfig {
    /// Also for targets that are far away.
    bool ignoreDistance = false;
    bool showTargetsInSight = false;
    /// Canvas units.
    float distanceFromCenter = 380;
    float arrowScale = 1;
    /// Degrees off the nose below which there is none.
    float targetAngleFromPlayer = 0;
    /// Makes an ellipse of the arrows' circle.
    float horizontalDistanceScale = 1.6f;

    void Describe(Engine::Fields& fields);
};

/// Lays over the world what a pilot looks for in it: the gun's reticle, speed and height, marks on all targets, and
/// arrows to those out of sight. It also decides when the player's missile has locked on its target.
class TargetScreen final : public PlayerHudSubView {
public:
    /// Targets whose marks say something new in each frame.
    static constexpr int TargetUpdateBatchSize = 3;
    /// Markers of each kind that are kept.
    static constexpr int DefaultPoolMaxSize = 10;

    void Setup(RemoteConfigCollection& configs, PlayerJetComponent& playerJet, Engine::Camera& mainCamera);
    /// The jet can be seen.
    bool ReadyForUpdate() const;
    void SetOuterArrowConfig(const OuterArrowConfig& config) { currentOuterArrowConfig = config; }
    const OuterArrowConfig& CurrentOuterArrowConfig() const { return currentOuterArrowConfig; }
    /// Of everything that doesn't tell friend from foe.
    void SetReticleColor(Engine::Color color);

    TargetScreen();
    ~TargetScreen() override;
    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;

private:
    class Markers;

    OuterArrowConfig currentOuterArrowConfig;
    std::unique_ptr<Markers> markers;
};

}  // namespace Stratolance::Match
