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
    /// The text tells the gain too.
    void SetBaseline(float value, float delta, float max);
    /// The text gives the value that it can reach.
    void SetMaxLevel(float current, float maxLevel, float max);

    void Describe(Engine::Fields& fields) override;

private:
    void SetFill(float baseline, float comparison, float max);
};

/// An aircraft's four attributes, on the scale of the highest values that there are.
class AircraftAttributeBars final : public Engine::Component {
public:
    void CompareAttributes(const AircraftAttributes& baseline, const AircraftAttributes& comparison,
                           const AircraftAttributes& max);
    /// With what would be gained.
    void SetAttributes(const AircraftAttributes& baseline, const AircraftAttributes& delta,
                       const AircraftAttributes& max);
    /// What it can become.
    void ShowAttributesAtMaxLevel(const AircraftAttributes& current, const AircraftAttributes& maxLevel,
                                  const AircraftAttributes& max);

    /// With whether it is held down. The button is hidden unless it is enabled.
    Engine::Event<bool> OnMaxLevelButton;
    void EnableMaxLevelButton(bool enabled) { seeAtMaxLevelButton->Owner().SetActive(enabled); }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnFrame() override;

private:
    Engine::Ref<AircraftAttribute> armor, firepower, mobility, speed;
    Engine::Ref<Engine::Button> seeAtMaxLevelButton;
    bool maxLevelShown = false;
};

/// What there is to know about an aircraft, and what can be done with it.
class AircraftAttributesPanel final : public Engine::Component {
public:
    /// Which of the buttons at its foot shows.
    enum class State : uint8_t { None, Locked, Interactable, Static };

    Engine::Ref<AircraftAttributeBars> attributes;
    Engine::Event<> OnPurchaseClicked, OnUseClicked;

    void SetAircraft(const Aircraft& aircraft, int64_t power);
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
    Engine::Ref<Engine::Button> purchaseButton, useButton, staticButton, lockedButton;
    Engine::Subscriptions clicks;
};

}  // namespace Stratolance
