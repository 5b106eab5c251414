/*
 * Draws fuel ratios as fill images, split between the main tank and the extra slots, and lets the
 * blinking layer pulse in each frame. The views around the tank switch between normal and
 * unlimited fuel and change the background.
 */
#include "screens/common/FuelTankView.h"

#include <algorithm>
#include <cmath>

#include "engine/world/World.h"

namespace Stratolance {

const Engine::RegisterComponents<FuelTank, FuelTankView, PlayerFuelView> registered;

void FuelTank::Describe(Engine::Fields& fields) {
    fields("fuelBlinkingFillImage", fuelBlinkingFillImage)("fuelGlowFillImage", fuelGlowFillImage);
    fields("fuelFillImage", fuelFillImage)("divAduzExtraSlotsFillImage", divAduzExtraSlotsFillImage);
    fields("divAduzExtraSlotsBlinkingFillImage", divAduzExtraSlotsBlinkingFillImage)("divAduzAssets", divAduzAssets);
}

void FuelTank::ZeroFill() {
    SetFillRatio(0);
    SetBlinkingFillRatio(0);
    SetGlowFillRatio(0);
}

// A ratio of 1.15 fills the tank and half of the extra slots, as 0.15 * 3.33 is about 0.5. Below 1
// the clamp keeps the slots empty.
void FuelTank::SetRatio(Engine::Image& tank, Engine::Image& extraSlots, float ratio) {
    tank.SetFillAmount(std::min(ratio, 1.0f));
    // The tank holds ten charges, and the extra slots three.
    extraSlots.SetFillAmount(std::clamp((ratio - 1) * 3.333333f, 0.0f, 1.0f));
}

void FuelTank::OnFrame() {
    // Swings between 0.15 and 0.75 about every 1.6 seconds. Both images get the same value, so
    // they pulse as one bar.
    const float alpha = 0.45f + 0.3f * float(std::sin(GetWorld().Time().Now() * 4));
    fuelBlinkingFillImage->SetAlpha(alpha);
    divAduzExtraSlotsBlinkingFillImage->SetAlpha(alpha);
}

void FuelTankView::ShowUnlimited(bool unlimited) {
    // Exactly one of the two is active after each call.
    normalFuelTank->Owner().SetActive(!unlimited);
    unlimitedFuelTank->SetActive(unlimited);
}

void PlayerFuelView::SetBackground(const Engine::Sprite& picture, bool inner) {
    background->SetPicture(picture);
    internalBg->SetActive(inner);
}

void PlayerFuelView::Describe(Engine::Fields& fields) {
    fields("background", background)("internalBg", internalBg)("fuelTankView", fuelTankView);
    fields("normalBg", normalBg)("greenBg", greenBg)("yellowBg", yellowBg);
}

void FuelTankView::Describe(Engine::Fields& fields) {
    fields("normalFuelTank", normalFuelTank)("unlimitedFuelTank", unlimitedFuelTank);
}

}  // namespace Stratolance
