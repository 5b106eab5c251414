#pragma once

#include "engine/ui/Control.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"

namespace Stratolance {

/// How long a delivery still takes, and how far it is. Time that the player saves at once is seen to pass.
class DeliveryStatusView final : public Engine::Component {
public:
    /// Once for each delivery, as soon as it can be claimed.
    Engine::Event<> OnDeliveryClaimable;

    /// Follows a delivery until it is ready. Null for none: then it is hidden. The picture, if any, is that of the part
    /// or the box.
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
    /// The bar is on its way by itself.
    bool lockProgressBarAnchorUpdate = false;
};

}  // namespace Stratolance
