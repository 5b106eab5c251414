#pragma once

#include "engine/ui/Image.h"

namespace Stratolance {

/// A fuel gauge that fills to the right. Members of the ace club (players with the DivAduz pass) have extra slots
/// beside it. A fill ratio of 1 is a full tank, 1.3 a full tank with all extra slots filled.
class FuelTank final : public Engine::Component {
public:
    void SetHasDivAduz(bool hasDivAduz) { divAduzAssets->SetActive(hasDivAduz); }
    void ZeroFill();
    void SetFillRatio(float ratio) { SetRatio(*fuelFillImage, *divAduzExtraSlotsFillImage, ratio); }
    /// Sets the pulsing bar behind the fill. It shows fuel that is about to be added or spent.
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

/// Shows either the player's fuel tank or the picture of unlimited fuel.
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

/// The fuel tank in the top bar. A green background means unlimited fuel.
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
