#pragma once

#include "engine/ui/Control.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"

namespace Stratolance {

/// Shows how long a delivery still takes and how far it has come. If the player shortens the wait, the bar moves to its
/// new position as an animation.
class DeliveryStatusView final : public Engine::Component {
public:
    /// Raised once after each Setup, as soon as the delivery can be claimed.
    Engine::Event<> OnDeliveryClaimable;

    /// Shows the delivery until it can be claimed. Null hides the view. `picture` shows the delivered part or box; it
    /// may be empty.
    void Setup(const MetagamePendingDelivery* newDelivery, const std::string& picture = "");

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    void ProgressBarAnimation(float fill);

    Engine::Ref<Engine::Image> deliveryIconImage;
    Engine::Ref<Engine::Text> timeRemainingText;
    Engine::Ref<Engine::Slider> progressBar;
    Engine::Ref<Engine::Image> progressionBarShine;
    std::optional<MetagamePendingDelivery> delivery;
    Engine::TimeSpan lastTimeRemaining;
    /// True while the animation of a shortened wait moves the bar.
    bool lockProgressBarAnchorUpdate = false;
};

}  // namespace Stratolance
