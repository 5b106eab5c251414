#pragma once

#include <optional>

#include "engine/base/Time.h"
#include "engine/ui/Control.h"
#include "screens/common/StarTierView.h"

namespace Stratolance {

/// Card of a decal or a paint job.
class CustomizationItem final : public Engine::Component {
public:
    // Raised with the item's id
    Engine::Event<const std::string&> ItemSelected;
    /// Raised with the item's id when a limited offer for it has ended.
    Engine::Event<const std::string&> LiveOpsExpired;

    struct State {
        bool isSelected = false, isApplied = false;
        /// How many decals of this kind the player has in stock. Empty if there are none.
        std::string amount;
        /// When the decal that is in use expires.
        std::optional<Engine::DateTime> expirationTime;
        /// End of a limited offer. Empty if the player owns the item.
        std::optional<Engine::DateTime> liveOpsEnd;
    };
    void Setup(const std::string& id, const std::string& name, const std::string& picture, const std::string& bonus);
    void Refresh(const State& state);
    /// Shows how many star fragments the aircraft needs to wear the item. 0 hides them.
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
