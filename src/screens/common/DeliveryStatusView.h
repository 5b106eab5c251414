#pragma once

#include "engine/ui/Control.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"

namespace Stratolance {

/// How long a delivery still takes, and how much of the whole time has passed.
class DeliveryStatusView final : public Engine::Component {
public:
    /// Once for each delivery that is shown.
    Engine::Event<> OnDeliveryClaimable;

    /// Again whenever the delivery has changed. The picture is that of the part or the box.
    void Setup(const MetagamePendingDelivery& shown, const std::string& picture);

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    void ShowProgress(float share);

    Engine::Ref<Engine::Image> deliveryIconImage;
    Engine::Ref<Engine::Text> timeRemainingText;
    Engine::Ref<Engine::Slider> progressBar;
    std::optional<MetagamePendingDelivery> delivery;
    /// Zero before the first frame.
    Engine::TimeSpan lastTimeRemaining;
    /// The bar is on its way to what a skip has brought.
    bool jumping = false;
};

}  // namespace Stratolance
