#pragma once

#include "data/aircraft/AircraftAttributes.h"
#include "engine/ui/Control.h"
#include "screens/common/ClickCooldown.h"
#include "screens/common/StarTierView.h"
#include "ui/framework/widgets/Bubbles.h"

namespace Stratolance {

struct Aircraft;
struct PurchaseInfo;

/// One attribute: its value, and a bar that shows how it would change.
class AircraftAttribute final : public Engine::Component {
public:
    Engine::Ref<Engine::Text> nameText, baselineText;
    /// What it has at least, and from there to the higher value.
    Engine::Ref<Engine::Image> baselineImage, deltaImage;
    /// All over it, to ask what the attribute does.
    Engine::Ref<Engine::Button> infoButton;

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

/// An aircraft's four attributes, on the scale of the highest values that there are. Each is explained while it is held
/// down.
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

    /// Raised when the player presses or releases "At full upgrade". The button is hidden unless it is enabled.
    Engine::Event<> OnMaxLevelButton;
    /// True while the player holds "At full upgrade". Show the highest values then, whatever changes meanwhile.
    bool IsMaxLevelAsked() const { return isMaxLevelAsked; }
    void EnableMaxLevelButton(bool enabled) { seeAtMaxLevelButton->Owner().SetActive(enabled); }

    /// While the control is held down, a bubble beside the bars says the key's text and that of "<key>Description".
    void Explain(Engine::Control& control, const std::string& key);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { bubbleView->Hide(); }
    void OnFrame() override;

private:
    void ShowBubble(const std::string& key);

    Engine::Ref<AircraftAttribute> armor, firepower, mobility, speed;
    Engine::Ref<Engine::Button> seeAtMaxLevelButton;
    Engine::Ref<InfoBubbleView> bubbleView;
    std::vector<std::pair<Engine::Ref<Engine::Control>, std::string>> explained;
    bool isMaxLevelAsked = false;
};

/// What there is to know about an aircraft, and what can be done with it.
class AircraftAttributesPanel final : public Engine::Component {
public:
    /// Which of the buttons at its foot shows.
    enum class State : uint8_t { None, Locked, Interactable, Static };

    Engine::Ref<AircraftAttributeBars> attributes;
    Engine::Event<> OnPurchaseClicked, OnUseClicked, OnLockedClicked;

    void SetAircraft(const Aircraft& aircraft, int64_t power);
    /// Stands where the tier did, with the stars that it has risen to.
    void SetRarity(const std::string& localizedName, Engine::Color color, int starFragments);
    void SetState(State state);
    /// With the state Interactable: to buy it, or else to use it.
    void EnablePurchase(bool purchase);
    /// With the player's balance, if he collects for it.
    void SetPurchaseInfo(const PurchaseInfo& price, std::optional<int64_t> balance = {});
    /// What the player works towards. The picture stands before it.
    /// With explains a click on it asks for more.
    void SetLockedText(const std::string& picture, const std::string& text, bool explains = false);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicks.Clear(); }

private:
    Engine::Ref<Engine::Text> nameText, tierText, subtitleText, powerText;
    Engine::Ref<Engine::Image> rarityImage;
    Engine::Ref<StarTierView> starTierView;
    /// Explains the archetype.
    Engine::Ref<Engine::Button> archetypeButton;
    Engine::Ref<Engine::Button> purchaseButton, useButton, staticButton, lockedButton;
    Engine::Subscriptions clicks;
    ClickCooldown cooldown;
};

}  // namespace Stratolance
