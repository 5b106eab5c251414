#pragma once

#include <optional>

#include "engine/base/Time.h"
#include "engine/ui/Control.h"
#include "screens/common/StarTierView.h"

namespace Stratolance {

/// The card of a decal or a paint job.
class CustomizationItem final : public Engine::Component {
public:
    // With the item's id
    Engine::Event<const std::string&> ItemSelected;
    /// It was on offer for a while, which is over.
    Engine::Event<const std::string&> LiveOpsExpired;

    struct State {
        bool isSelected = false, isApplied = false;
        /// How many there are, or the grade.
        std::string amount;
        /// Of one in use.
        std::optional<Engine::DateTime> expirationTime;
        /// Of one that the player doesn't own.
        std::optional<Engine::DateTime> liveOpsEnd;
    };
    void Setup(const std::string& id, const std::string& name, const std::string& picture, const std::string& bonus);
    void Refresh(const State& state);
    /// That the aircraft needs. None are shown for 0.
    void SetStarFragments(int fragments);

    const std::string& ItemId() const { return itemId; }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicked = {}; }

private:
    Engine::Routine CountDown();
    void ShowTime();

    Engine::Ref<Engine::Text> nameLabel, amountText, bonusLabelText, remainingTimeText, liveOpsRemainingTimeText;
    Engine::Ref<Engine::Entity> remainingTimeRegion, liveOpsPanel;
    Engine::Ref<Engine::Image> itemImage, selectedImage, appliedImage;
    Engine::Ref<Engine::Button> button;
    Engine::Ref<StarTierView> starTierView;
    std::string itemId;
    std::optional<Engine::DateTime> expirationTime, liveOpsEnd;
    Engine::Subscription clicked;
};

}  // namespace Stratolance
