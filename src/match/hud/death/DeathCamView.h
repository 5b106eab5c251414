#pragma once

#include <string>
#include <vector>

#include "data/items/ConsumableCollection.h"
#include "engine/ui/Canvas.h"
#include "libs/assets/AddressableAssetHandle.h"
#include "libs/pools/UIObjectPool.h"
#include "match/jets/JetSystemsController.h"
#include "match/jets/player/Cameras.h"
#include "match/jets/state/Damage.h"
#include "match/jets/state/Identity.h"
#include "match/jets/weapons/JetEnhancementSystem.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"
#include "ui/framework/widgets/PlayerNameView.h"

namespace Stratolance::Match {

/// Name and pictures of a weapon that isn't in the catalogue, such as the machine gun.
struct GameplayItemUiData final : IGameplayItemUiData {
    std::string icon, background, localizationKey;

    std::string DisplayName() const override;
    std::string Icon() const override { return icon; }
    std::string Background() const override { return background; }
    void Describe(Engine::Fields& fields);
};

class DeathCamItemIcon final : public Engine::Component {
public:
    void Setup(const IGameplayItemUiData& item);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> itemIconBackground, itemIcon;
};

/// The aircraft of the player who destroyed the jet.
class DeathCamAircraft final : public Engine::Component {
public:
    void Setup(const GameplayJetData& data);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> aircraftName, aircraftTier, aircraftPower;
    Engine::Ref<Engine::Image> aircraftThumbnail;
};

/// The weapon that destroyed the jet.
class DeathCamWeapon final : public Engine::Component {
public:
    /// Shows the weapon with its tier. Tier 0 isn't shown.
    void Setup(const IGameplayItemUiData& item, int tier);
    void Describe(Engine::Fields& fields) override { fields("weaponIcon", weaponIcon)("itemName", itemName); }

private:
    Engine::Ref<DeathCamItemIcon> weaponIcon;
    Engine::Ref<Engine::Text> itemName;
};

/// Enhancements that are active on the killer's jet.
class DeathCamEnhancements final : public Engine::Component {
public:
    void Setup(const std::vector<const IGameplayItemUiData*>& items);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> container;
    Engine::Ref<DeathCamItemIcon> enhancementPrefab;
    Engine::Ref<Engine::Text> noEnhancementText;
    std::optional<Utils::UIObjectPool<DeathCamItemIcon>> enhancementPool;
};

/// Shows who destroyed the player's jet, seen through the killer's camera.
class DeathCamView final : public RegularView {
public:
    DeathCamView() { fadesIn = touchable = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    Engine::Ref<Engine::CanvasGroup> overlay;
    Engine::Ref<PlayerNameView> killerProfile;
    Engine::Ref<DeathCamAircraft> killerAircraft;
    Engine::Ref<DeathCamWeapon> killerWeapon;
    Engine::Ref<DeathCamEnhancements> killerEnhancements;
    GameplayItemUiData machineGunUiData;
    /// Area in which the score table is placed.
    Engine::Ref<Engine::RectTransform> scoreTableRect;

    void Show() { overlay->Owner().SetActive(true); }
    void Hide() { overlay->Owner().SetActive(false); }
    Engine::RectTransform& ScoreTableRect() const { return *scoreTableRect; }
    void Describe(Engine::Fields& fields) override;
};

class DeathCamViewController final : public ViewControllerImplementation<DeathCamView> {
public:
    DeathCamViewController(const ConsumableCollection& consumables, MainCameraComponent& mainCamera);

    /// Prepares the view for a jet that another player destroyed. camera and the components belong to the killer's jet.
    void Setup(DeathCameraComponent& camera, const NameComponent& name, const JetDataComponent& jetData,
               EnhancementComponent& enhancements, const DamageSource& source);
    /// Switches to the killer's camera and shows the view.
    void Show();
    void Hide();

private:
    void LookThroughTarget(bool value);
    void SetupWeapon(const DamageSource& source);
    void SetupEnhancements(EnhancementComponent& enhancements);

    const ConsumableCollection& consumableCollection;
    Engine::Ref<MainCameraComponent> mainCameraComponent;
    Engine::Ref<DeathCameraComponent> targetDeathCam;
    std::vector<const IGameplayItemUiData*> consumableBuffer;
};

}  // namespace Stratolance::Match
