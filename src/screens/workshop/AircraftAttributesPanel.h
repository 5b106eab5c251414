#pragma once

#include "data/aircraft/AircraftAttributes.h"
#include "engine/ui/Control.h"

namespace Stratolance {

struct Aircraft;
struct PurchaseInfo;

/// One attribute: its value, and a bar that shows how it would change.
class AircraftAttribute final : public Engine::Component {
public:
    Engine::Ref<Engine::Text> nameText, baselineText;
    /// What it has at least, and from there to the higher value.
    Engine::Ref<Engine::Image> baselineImage, deltaImage;

    /// The text gives the comparison's value.
    void SetComparison(float baseline, float comparison, float max);

    void Describe(Engine::Fields& fields) override;
};

/// What there is to know about an aircraft, and what can be done with it.
class AircraftAttributesPanel final : public Engine::Component {
public:
    /// Which of the buttons at its foot shows.
    enum class State : uint8_t { None, Locked, Interactable, Static };

    Engine::Event<> OnPurchaseClicked, OnUseClicked;

    void SetAircraft(const Aircraft& aircraft, int64_t power);
    /// All on the scale of the highest values that there are.
    void CompareAttributes(const AircraftAttributes& baseline, const AircraftAttributes& comparison,
                           const AircraftAttributes& max);
    void SetState(State state);
    /// With the state Interactable: to buy it, or else to use it.
    void EnablePurchase(bool purchase);
    void SetPurchaseInfo(const PurchaseInfo& price);
    /// What the player waits for or works towards.
    void SetLockedText(const std::string& text);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicks.Clear(); }

private:
    Engine::Ref<Engine::Text> nameText, tierText, powerText, archetypeText;
    Engine::Ref<AircraftAttribute> armor, firepower, mobility, speed;
    Engine::Ref<Engine::Button> purchaseButton, useButton, staticButton, lockedButton;
    Engine::Subscriptions clicks;
};

}  // namespace Stratolance
