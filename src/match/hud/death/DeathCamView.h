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

/// What a weapon without a place in the catalogue looks like.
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

/// What the destroyer flies.
class DeathCamAircraft final : public Engine::Component {
public:
    void Setup(const GameplayJetData& data);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> aircraftName, aircraftTier, aircraftPower;
    Engine::Ref<Engine::Image> aircraftThumbnail;
};

/// What he has used.
class DeathCamWeapon final : public Engine::Component {
public:
    /// Tier 0 isn't shown.
    void Setup(const IGameplayItemUiData& item, int tier);
    void Describe(Engine::Fields& fields) override { fields("weaponIcon", weaponIcon)("itemName", itemName); }

private:
    Engine::Ref<DeathCamItemIcon> weaponIcon;
    Engine::Ref<Engine::Text> itemName;
};

/// The enhancements that help him now.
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

/// Tells the player who has shot him down, while he looks at him, or what else has destroyed his jet.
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
    /// Where the score table fits in.
    Engine::Ref<Engine::RectTransform> scoreTableRect;
    Engine::Ref<Engine::Entity> crashCard;
    Engine::Ref<Engine::Text> crashText;

    void Show() { overlay->Owner().SetActive(true); }
    void Hide() {
        overlay->Owner().SetActive(false);
        crashCard->SetActive(false);
    }
    Engine::RectTransform& ScoreTableRect() const { return *scoreTableRect; }
    void Describe(Engine::Fields& fields) override;
};

class DeathCamViewController final : public ViewControllerImplementation<DeathCamView> {
public:
    DeathCamViewController(const ConsumableCollection& consumables, MainCameraComponent& mainCamera);

    /// Of the jet that has destroyed the player's.
    void Setup(DeathCameraComponent& camera, const NameComponent& name, const JetDataComponent& jetData,
               EnhancementComponent& enhancements, const DamageSource& source);
    /// Looks through its camera.
    void Show();
    /// Of a jet that nobody else has destroyed.
    void SetupCrash(DamageType cause, Engine::Vector3 place);
    void ShowCrash() { view->crashCard->SetActive(true); }
    void Hide();

    /// Looks through the camera of any jet, without a word; null for the match's own camera.
    void Watch(const JetSystemsController* jet);
    bool Watches(const JetSystemsController* jet) const;

private:
    bool IsAtShip(Engine::Vector3 place) const;
    bool IsInSea(Engine::Vector3 place) const;
    void LookThroughTarget(bool value);
    void SetupWeapon(const DamageSource& source);
    void SetupEnhancements(EnhancementComponent& enhancements);

    const ConsumableCollection& consumableCollection;
    Engine::Ref<MainCameraComponent> mainCameraComponent;
    Engine::Ref<DeathCameraComponent> targetDeathCam;
    std::vector<const IGameplayItemUiData*> consumableBuffer;
};

}  // namespace Stratolance::Match
