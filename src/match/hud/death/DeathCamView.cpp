/*
 * Fills and shows the panel about the player who destroyed the jet, and switches the picture to
 * that player's camera. The controller's Setup takes the data from the killer's components and
 * passes it to the small widgets for profile, aircraft, weapon and enhancements. It also remembers
 * the camera, which Show and Hide then turn on and off in exchange with the main camera. Setup
 * therefore has to come before Show.
 */
#include "match/hud/death/DeathCamView.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/game/GameUtils.h"
#include "data/progress/RankData.h"
#include "engine/base/Text.h"
#include "libs/localization/CapitalText.h"

namespace Stratolance::Match {
namespace {
const Engine::RegisterComponents<DeathCamItemIcon, DeathCamAircraft, DeathCamWeapon, DeathCamEnhancements, DeathCamView>
    registered;
}  // namespace

// Weapon and enhancements

std::string GameplayItemUiData::DisplayName() const {
    return CapitalText(localizationKey);
}

void GameplayItemUiData::Describe(Engine::Fields& fields) {
    fields("icon", icon)("background", background)("localizationKey", localizationKey);
}

void DeathCamItemIcon::Describe(Engine::Fields& fields) {
    fields("itemIconBackground", itemIconBackground)("itemIcon", itemIcon);
}

void DeathCamItemIcon::Setup(const IGameplayItemUiData& item) {
    itemIconBackground->SetPicture(item.Background());
    itemIcon->SetPicture(item.Icon());
}

// Tier 3 adds " III" to the name. Tier 0 leaves the name alone, which the machine gun relies on.
void DeathCamWeapon::Setup(const IGameplayItemUiData& item, int tier) {
    weaponIcon->Setup(item);
    itemName->SetText(item.DisplayName() + (tier >= 1 ? " " + FormatUtils::DecimalToRoman(tier) : ""));
}

void DeathCamEnhancements::Describe(Engine::Fields& fields) {
    fields("container", container)("enhancementPrefab", enhancementPrefab)("noEnhancementText", noEnhancementText);
}

// The first call creates the pool and later calls reuse it. The number of active icons must be set
// before the loop, which takes one icon from the pool for every item. The pointers are
// dereferenced unchecked, so none may be null.
void DeathCamEnhancements::Setup(const std::vector<const IGameplayItemUiData*>& items) {
    if (!enhancementPool) enhancementPool.emplace(enhancementPrefab->Owner(), *container);
    enhancementPool->SetNumberOfActiveComponents(int(items.size()));
    for (size_t i = 0; i < items.size(); ++i) enhancementPool->GetComponents()[i]->Setup(*items[i]);
    noEnhancementText->Owner().SetActive(items.empty());
}

// Aircraft

void DeathCamAircraft::Describe(Engine::Fields& fields) {
    fields("aircraftName", aircraftName)("aircraftTier", aircraftTier)("aircraftPower", aircraftPower);
    fields("aircraftThumbnail", aircraftThumbnail);
}

void DeathCamAircraft::Setup(const GameplayJetData& data) {
    aircraftName->SetText(TextUtils::GetFirstWord(LocalizationManager::GetLocalizedString(data.aircraftNameKey)));
    aircraftTier->SetText(data.GetLocalizedAircraftTierOrRarity());
    aircraftPower->SetText(CapitalText("powerX", data.GetFormattedPower()));
    // The picture's name derives from the visual's id: an id of "Jet1" gives "Jet1_Thumbnail".
    if (data.aircraftVisual) aircraftThumbnail->SetPicture(data.aircraftVisual->Id() + "_Thumbnail");
}

// DeathCamView

void DeathCamView::Describe(Engine::Fields& fields) {
    fields("overlay", overlay)("killerProfile", killerProfile)("killerAircraft", killerAircraft);
    fields("killerWeapon", killerWeapon)("killerEnhancements", killerEnhancements)("scoreTableRect", scoreTableRect);
    fields("machineGunUiData", machineGunUiData);
}

// The collection is kept by reference and must outlive the controller.
DeathCamViewController::DeathCamViewController(const ConsumableCollection& consumables, MainCameraComponent& mainCamera)
    : consumableCollection(consumables), mainCameraComponent(&mainCamera) {
    view->Hide();
}

void DeathCamViewController::Setup(DeathCameraComponent& camera, const NameComponent& name,
                                   const JetDataComponent& jetData, EnhancementComponent& enhancements,
                                   const DamageSource& source) {
    // If the player is already looking through an earlier killer's camera, the view moves straight
    // to the new one. Otherwise the camera is just stored until Show. The test needs the old
    // targetDeathCam, so it has to precede the assignment.
    if (targetDeathCam && targetDeathCam->CameraEnabled()) {
        targetDeathCam->SetCameraEnabled(false);
        camera.SetCameraEnabled(true);
    }
    targetDeathCam = &camera;
    view->killerProfile->Setup(name.playerName, name.hasDivAduzPass, name.clanTag, name.flag,
                               name.rank ? Engine::Sprite(name.rank->Sprite()) : Engine::Sprite());
    view->killerProfile->SetupRankName(
        name.rank ? Engine::ToUpper(name.rank->FullName(), FormatUtils::LocalCultureInfo()) : "");
    view->killerAircraft->Setup(jetData.gameplayJetData);
    SetupWeapon(source);
    SetupEnhancements(enhancements);
}

// The weapon is hidden for other types of damage, and also for a missile whose id the collection
// doesn't find. The gun has no entry there, so its name and pictures come from the view.
void DeathCamViewController::SetupWeapon(const DamageSource& source) {
    const Consumable* missile =
        source.damageType == DamageType::Missile ? consumableCollection.GetById(source.missileConsumableId) : nullptr;
    const bool gun = source.damageType == DamageType::MachineGun;
    view->killerWeapon->Owner().SetActive(missile || gun);
    if (missile) view->killerWeapon->Setup(*missile->consumableDisplayInfo, missile->tier);
    if (gun) view->killerWeapon->Setup(view->machineGunUiData, 0);
}

// Collects pointers to display data that the consumables own, skipping slots that aren't active
// and ids that the collection doesn't find. The buffer is a member, so its memory is reused by the
// next call.
void DeathCamViewController::SetupEnhancements(EnhancementComponent& enhancements) {
    consumableBuffer.clear();
    for (auto& slot : enhancements.Slots()) {
        if (slot.state != EnhancementComponent::State::Active) continue;
        if (auto item = consumableCollection.GetById(slot.enhancement.id)) {
            consumableBuffer.push_back(item->consumableDisplayInfo.get());
        }
    }
    view->killerEnhancements->Setup(consumableBuffer);
}

// Keeps the two cameras opposite: true turns the main camera off and the killer's on, false does
// the reverse. Before the first Setup there is no killer's camera, and the main one is left alone.
void DeathCamViewController::LookThroughTarget(bool value) {
    if (!targetDeathCam) return;
    if (mainCameraComponent) mainCameraComponent->SetCameraEnabled(!value);
    targetDeathCam->SetCameraEnabled(value);
}

void DeathCamViewController::Show() {
    LookThroughTarget(true);
    view->Show();
}

// targetDeathCam stays set afterwards, which is why Setup asks whether that camera is enabled and
// not just whether there is one.
void DeathCamViewController::Hide() {
    LookThroughTarget(false);
    view->Hide();
}

}  // namespace Stratolance::Match
