#pragma once

#include "data/aircraft/AircraftAttributes.h"
#include "engine/ui/Control.h"
#include "screens/common/ClickCooldown.h"
#include "screens/common/StarTierView.h"
#include "ui/framework/widgets/Bubbles.h"

namespace Stratolance {

struct Aircraft;
struct PurchaseInfo;

/// Returns the caption of an aircraft's power in capitals, such as "POWER 1.23K".
std::string PowerCaption(int64_t power);

/// One attribute of an aircraft: its value, and a bar that also shows how it would change.
class AircraftAttribute final : public Engine::Component {
public:
    Engine::Ref<Engine::Text> nameText, baselineText;
    /// baselineImage fills the bar up to the lower of two values, deltaImage from there up to the higher one.
    Engine::Ref<Engine::Image> baselineImage, deltaImage;
    /// Covers the attribute. While the player holds it down, the attribute is explained.
    Engine::Ref<Engine::Button> infoButton;

    /// Shows the comparison's value, and on the bar how it differs from the baseline. max is the value of a full bar.
    void SetComparison(float baseline, float comparison, float max);
    /// Shows a value and how much an upgrade would change it.
    void SetBaseline(float value, float delta, float max);
    /// Shows the value that the attribute can reach.
    void SetMaxLevel(float current, float maxLevel, float max);

    void Describe(Engine::Fields& fields) override;

private:
    void SetFill(float baseline, float comparison, float max);
};

/// The four attributes of an aircraft, each on a scale up to the highest value of all aircraft. While the player holds
/// an attribute down, it is explained.
class AircraftAttributeBars final : public Engine::Component {
public:
    void CompareAttributes(const AircraftAttributes& baseline, const AircraftAttributes& comparison,
                           const AircraftAttributes& max);
    /// delta is what an upgrade would add.
    void SetAttributes(const AircraftAttributes& baseline, const AircraftAttributes& delta,
                       const AircraftAttributes& max);
    /// Shows the values that the aircraft can reach with all upgrades.
    void ShowAttributesAtMaxLevel(const AircraftAttributes& current, const AircraftAttributes& maxLevel,
                                  const AircraftAttributes& max);

    /// Raised when the player presses or releases "At full upgrade". The button is hidden unless it is enabled.
    Engine::Event<> OnMaxLevelButton;
    /// True while the player holds "At full upgrade". If the attributes are updated meanwhile, call
    /// ShowAttributesAtMaxLevel.
    bool IsMaxLevelAsked() const { return isMaxLevelAsked; }
    void EnableMaxLevelButton(bool enabled) { seeAtMaxLevelButton->Owner().SetActive(enabled); }

    /// While the player holds the control down, shows a bubble beside the bars with the localized texts of key and
    /// "<key>Description".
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

/// Panel with the data of an aircraft and the button to buy or use it.
class AircraftAttributesPanel final : public Engine::Component {
public:
    /// Which button is visible at the bottom of the panel.
    enum class State : uint8_t { None, Locked, Interactable, Static };

    Engine::Ref<AircraftAttributeBars> attributes;
    Engine::Event<> OnPurchaseClicked, OnUseClicked, OnLockedClicked;

    /// Shows the aircraft's power, or up to which level it can be upgraded if there is none.
    void SetAircraft(const Aircraft& aircraft, std::optional<int64_t> power);
    void HideTier() { tierText->SetText(""); }
    /// Shows the rarity in place of the tier, and the stars that the aircraft has reached.
    void SetRarity(const std::string& localizedName, Engine::Color color, int starFragments);
    void SetState(State state);
    /// Shows the button to buy the aircraft or, if purchase is false, to use it. Only for the state Interactable.
    void EnablePurchase(bool purchase);
    /// If the player collects a currency for this aircraft, balance is how much of it they have.
    void SetPurchaseInfo(const PurchaseInfo& price, std::optional<int64_t> balance = {});
    /// Shows what the player needs to unlock the aircraft, with a picture before the text. If explains is true, a click
    /// raises OnLockedClicked.
    void SetLockedText(const std::string& picture, const std::string& text, bool explains = false);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    Engine::Ref<Engine::Text> nameText, tierText, subtitleText, powerText;
    Engine::Ref<Engine::Image> rarityImage;
    Engine::Ref<StarTierView> starTierView;
    /// While the player holds it down, the aircraft's archetype is explained.
    Engine::Ref<Engine::Button> archetypeButton;
    Engine::Ref<Engine::Button> purchaseButton, useButton, staticButton, lockedButton;
    ClickCooldown cooldown;
};

}  // namespace Stratolance
