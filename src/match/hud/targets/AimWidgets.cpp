/*
 * Updates the on-screen markers for targets, ships and objects out of sight from values that the
 * caller passes in. Both follow markers remember whether their details are visible and ignore
 * health and distance while they aren't, so visibility has to be set before those values. Texts
 * and pictures are compared with what is already shown, which spares widgets needless changes when
 * the same values arrive repeatedly.
 */
#include "match/hud/targets/AimWidgets.h"

#include <algorithm>

#include "core/preferences/Settings.h"
#include "match/hud/units/UnitUtils.h"

namespace Stratolance::Match {

using Engine::Color;

namespace {
const Engine::RegisterComponents<AimFollowUI, AimFollowShipUI, AimLeadIndicator, AimOuterFollow> registered;
/// Alpha below which a marker counts as invisible.
constexpr float Visible = 0.01f;

// Compares the formatted text, not the meters, so small movements that round to the same text
// cause no update.
void WriteDistance(Engine::Text& text, float meters) {
    std::string distance = UnitUtils::FormatDistance(Settings::DistanceUnit, meters);
    if (text.GetText() != distance) text.SetText(std::move(distance));
}
}  // namespace

// AimFollowUI

void AimFollowUI::Describe(Engine::Fields& fields) {
    fields("canvasGroup", canvas)("enemyInfoContainer", enemyInfoContainer)("reticleImage", reticleImage);
    fields("lockImmuneImage", lockImmuneImage)("revengeImage", revengeImage)("hpBarFillImage", hpBarFillImage);
    fields("enemyName", enemyName)("distanceToPlayer", distanceToPlayer);
    fields("enemyBarColor", enemyBarColor)("friendBarColor", friendBarColor);
}

void AimFollowUI::Initialize(bool isEnemy, const NameComponent* name, const std::string& defaultName) {
    if (name) {
        SetName(name->playerName, name->clanTag, name->hasDivAduzPass);
        SetFlag(name->flag);
    } else {
        // Empty values replace the clan tag and the flag that an earlier target may have left on
        // this marker.
        SetName(defaultName, "", false);
        SetFlag({});
    }
    // Starts with the details hidden. Until SetInfoVisibility gets a higher alpha, SetHpFill and
    // SetDistanceToPlayer do nothing.
    SetInfoVisibility(0);
    SetHpFillColor(isEnemy);
    SetReticleScale(1);
    EnableLockImmune(false);
    EnableRevenge(false);
}

void AimFollowUI::SetName(const std::string& name, const std::string& clanTag, bool hasDivAduz) {
    enemyName->KeepSize("sky-strong");
    // The name widget can show a rank as well, which this marker leaves out.
    enemyName->SetRankObjectVisibility(false);
    enemyName->SetupPlayerName(name, hasDivAduz, clanTag);
}

void AimFollowUI::SetInfoVisibility(float alpha) {
    enemyInfoContainer->SetAlpha(alpha);
    // The comparison is strict: an alpha of exactly Visible still counts as hidden, and the health
    // and distance keep their last values.
    isActive = alpha > Visible;
}

void AimFollowUI::SetHpFillColor(bool isEnemy) {
    hpBarFillImage->SetColor(isEnemy ? enemyBarColor : friendBarColor);
}

void AimFollowUI::SetHpFill(float fraction) {
    if (isActive) hpBarFillImage->SetFillAmount(fraction);
}

void AimFollowUI::SetTargetColor(Color color) {
    // Snaps a nearly transparent color to fully transparent: an alpha of 0.005 becomes 0, while
    // 0.5 stays as it is.
    reticleImage->SetColor(color.a < Visible ? color.WithAlpha(0) : color);
}

void AimFollowUI::SetReticleScale(float scale) {
    reticleImage->Owner().SetLocalScale({scale, scale, 1});
}

void AimFollowUI::EnableLockImmune(bool value) {
    // Changes the alpha and leaves the entity active.
    lockImmuneImage->SetAlpha(value ? 1 : 0);
}

void AimFollowUI::EnableRevenge(bool value) {
    revengeImage->SetAlpha(value ? 1 : 0);
}

void AimFollowUI::SetDistanceToPlayer(float meters) {
    if (isActive) WriteDistance(*distanceToPlayer, meters);
}

// AimFollowShipUI

void AimFollowShipUI::Describe(Engine::Fields& fields) {
    fields("canvasGroup", canvas)("dynamicInfoCanvasGroup", dynamicInfoCanvasGroup)("hpBars", hpBars);
    fields("hpBarFillImage", hpBarFillImage)("distanceToPlayer", distanceToPlayer)("shipIcon", shipIcon);
    fields("shipIdentifier", shipIdentifier)("shipIdentifierImage", shipIdentifierImage);
    fields("hpBarDefaultWidth", hpBarDefaultWidth)("hpBarSingleWidth", hpBarSingleWidth);
    fields("enemyBarColor", enemyBarColor)("friendBarColor", friendBarColor);
}

// Sets the team color and the label and marks the widget as initialized, which nothing here takes
// back. Visibility is left alone, so the caller sets it separately.
void AimFollowShipUI::Initialize(bool isEnemy, const std::string& shipLabel) {
    SetHpFillColor(isEnemy);
    SetShipLabel(shipLabel);
    initialized = true;
}

void AimFollowShipUI::SetHpFillColor(bool isEnemy) {
    const Color color = isEnemy ? enemyBarColor : friendBarColor;
    // The identifier shares the color of the health bars, so a change of side has to reach all of
    // them.
    shipIdentifier->SetColor(color);
    shipIdentifierImage->SetColor(color);
    for (auto& image : hpBarFillImage) image->SetColor(color);
}

void AimFollowShipUI::SetShipLabel(const std::string& label) {
    shipIdentifier->SetText(label);
    // Label and icon exclude each other: a ship with a label shows the text, and one with an empty
    // label shows the icon.
    shipIdentifier->Owner().SetActive(!label.empty());
    shipIcon->Owner().SetActive(label.empty());
}

void AimFollowShipUI::SetShipIcon(const std::string& sprite) {
    // Compares by sprite name, so the picture is replaced just when another one is requested.
    if (shipIcon->GetPicture().Name() != sprite) shipIcon->SetPicture(sprite);
}

void AimFollowShipUI::SetDynamicInfoVisibility(float alpha) {
    dynamicInfoCanvasGroup->SetAlpha(alpha);
    isActive = alpha > Visible;
}

void AimFollowShipUI::SetHpFill(const std::vector<Engine::Ref<ShipPart>>& parts) {
    if (!isActive) return;
    // Ships can have parts that don't take part in this match.
    SetNumberOfHpBars(int(std::ranges::count_if(parts, [](auto& part) { return part && part->Owner().ActiveSelf(); })));
    // The two lists can differ in length, so the shorter one sets the limit.
    for (size_t i = 0; i < std::min(parts.size(), hpBarFillImage.size()); ++i) {
        const HealthComponent* part = parts[i] ? parts[i]->healthComponent.Get() : nullptr;
        // A null part, a missing health component or a maximum of 0 gives an empty bar. The check
        // also prevents a division by zero.
        hpBarFillImage[i]->SetFillAmount(part && part->maxHealth > 0 ? part->health / part->maxHealth : 0);
    }
}

void AimFollowShipUI::SetNumberOfHpBars(int count) {
    // The layout is touched just when the number changes. numberOfHpBars starts at -1, so the
    // first call gets through even with a count of 0.
    if (std::exchange(numberOfHpBars, count) == count) return;
    // A single bar is wider to make use of the space. With the default widths, 3 parts give three
    // bars of 24, and 1 part gives one bar of 120.
    const float width = count == 1 ? hpBarSingleWidth : hpBarDefaultWidth;
    for (size_t i = 0; i < hpBarFillImage.size(); ++i) {
        Engine::Entity& bar = hpBarFillImage[i]->Owner();
        // Bars from index count onwards are switched off, so a count of 2 leaves bars 0 and 1.
        bar.SetActive(int(i) < count);
        auto& wish = bar.GetOrAdd<Engine::LayoutElement>();
        wish.minWidth = wish.preferredWidth = width;
        // The widths are plain fields, so the element has to be told once they are written.
        wish.Changed();
    }
}

void AimFollowShipUI::SetDistanceToPlayer(float meters) {
    if (isActive) WriteDistance(*distanceToPlayer, meters);
}

// AimOuterFollow

void AimOuterFollow::Describe(Engine::Fields& fields) {
    fields("canvasGroup", canvas)("allyColor", allyColor)("enemyColor", enemyColor)("rotatePanel", rotatePanel);
    fields("innerImage", innerImage)("shipBg", shipBg)("shipIcon", shipIcon)("shipText", shipText);
    fields("distanceText", distanceText);
}

void AimOuterFollow::SetColor(bool isAlly) {
    const Color color = isAlly ? allyColor : enemyColor;
    innerImage->SetColor(color);
    shipBg->SetColor(color);
    shipText->SetColor(color);
}

void AimOuterFollow::SetShip(const Ship* ship, bool isAlly) {
    // Stays false for a null ship, which protects the uses of ship below that depend on it.
    const bool hasLabel = ship && !ship->ShipLabel().empty();
    constexpr float Outside = 40;
    // A ship's arrow moves 40 units out to make room for the ring, and the distance text drops
    // from 34 to 66 units below. Both are reset to the smaller offsets for other targets, so the
    // widget can switch between kinds.
    innerImage->GetRect().SetAnchoredPosition({ship ? Outside : 0, 0});
    distanceText->GetRect().SetAnchoredPosition({0, ship ? -ShipDistanceBelow : -DistanceBelow});
    shipBg->Owner().SetActive(ship != nullptr);
    shipIcon->Owner().SetActive(ship && !hasLabel);
    shipText->Owner().SetActive(hasLabel);
    if (hasLabel && shipText->GetText() != ship->ShipLabel()) shipText->SetText(ship->ShipLabel());
    // The icon is looked up just for ships without a label, and it depends on the side the ship is
    // on.
    if (ship && !hasLabel && shipIcon->GetPicture().Name() != ship->GetShipIcon(isAlly)) {
        shipIcon->SetPicture(ship->GetShipIcon(isAlly));
    }
}

void AimOuterFollow::SetRotation(float degrees) {
    // Turns the panel around the axis that points into the screen, which keeps it flat. The angle
    // is absolute, so repeated calls don't add up.
    rotatePanel->Owner().SetLocalRotation(Engine::Quaternion::AngleAxis(degrees, Engine::Vector3::Forward));
}

void AimOuterFollow::SetDistance(float meters) {
    // This marker has no separate details to hide, so the distance is written regardless of
    // visibility.
    WriteDistance(*distanceText, meters);
}

void AimLeadIndicator::Describe(Engine::Fields& fields) {
    fields("canvasGroup", canvas);
}

}  // namespace Stratolance::Match
