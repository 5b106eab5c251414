#pragma once

#include "engine/ui/Image.h"

namespace Stratolance {

/// A tank that fills to the right. Members of the ace club have extra slots beside it: a ratio of 1 is a full tank
/// without them, 1.5 one with all of them.
class FuelTank final : public Engine::Component {
public:
    void SetHasDivAduz(bool hasDivAduz) { divAduzAssets->SetActive(hasDivAduz); }
    void ZeroFill();
    void SetFillRatio(float ratio) { SetRatio(*fuelFillImage, *divAduzExtraSlotsFillImage, ratio); }
    /// What is about to come or go. It lies behind the fill and pulses.
    void SetBlinkingFillRatio(float ratio) {
        SetRatio(*fuelBlinkingFillImage, *divAduzExtraSlotsBlinkingFillImage, ratio);
    }
    void SetGlowFillRatio(float ratio) { fuelGlowFillImage->SetFillAmount(ratio); }

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    static void SetRatio(Engine::Image& tank, Engine::Image& extraSlots, float ratio);

    Engine::Ref<Engine::Image> fuelBlinkingFillImage, fuelGlowFillImage, fuelFillImage, divAduzExtraSlotsFillImage,
        divAduzExtraSlotsBlinkingFillImage;
    Engine::Ref<Engine::Entity> divAduzAssets;
};

/// The player's tank, or the one that never runs dry.
class FuelTankView final : public Engine::Component {
public:
    Engine::Ref<FuelTank> normalFuelTank;
    Engine::Ref<Engine::Entity> unlimitedFuelTank;

    void ShowNormalFuel() { ShowUnlimited(false); }
    void ShowUnlimitedFuel() { ShowUnlimited(true); }
    void SetupDivAduz(bool hasDivAduz) { normalFuelTank->SetHasDivAduz(hasDivAduz); }
    void ZeroFill() { normalFuelTank->ZeroFill(); }
    void SetFillRatio(float ratio) { normalFuelTank->SetFillRatio(ratio); }
    void SetBlinkingFillRatio(float ratio) { normalFuelTank->SetBlinkingFillRatio(ratio); }
    void SetGlowFillRatio(float ratio) { normalFuelTank->SetGlowFillRatio(ratio); }

    void Describe(Engine::Fields& fields) override;

private:
    void ShowUnlimited(bool unlimited);
};

/// The tank as the top bar shows it, on a ground that says how the player stands.
class PlayerFuelView final : public Engine::Component {
public:
    FuelTankView& FuelView() const { return *fuelTankView; }

    void SetNormalBackground() { SetBackground(normalBg, false); }
    void SetGreenBackground() { SetBackground(greenBg, true); }
    void SetYellowBackground() { SetBackground(yellowBg, true); }

    void Describe(Engine::Fields& fields) override;

private:
    void SetBackground(const Engine::Sprite& picture, bool inner);

    Engine::Ref<FuelTankView> fuelTankView;
    Engine::Ref<Engine::Image> background;
    Engine::Ref<Engine::Entity> internalBg;
    Engine::Sprite normalBg{"hud-panel"}, greenBg{"fuel-green"}, yellowBg{"fuel-yellow"};
};

}  // namespace Stratolance
