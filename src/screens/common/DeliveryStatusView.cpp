/*
 * Counts down a copy of a pending delivery in each frame, and raises the event once when the
 * delivery is claimable or its time is up. Setup only stores the delivery and resets state, while
 * OnFrame sets the text and the bar. Both share the last remaining time, which reveals a shortened
 * wait.
 */
#include "screens/common/DeliveryStatusView.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "engine/ui/Tween.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<DeliveryStatusView> registered;
}

void DeliveryStatusView::Setup(const MetagamePendingDelivery* newDelivery, const std::string& picture) {
    Owner().SetActive(newDelivery != nullptr);
    deliveryIconImage->Owner().SetActive(!picture.empty());
    deliveryIconImage->SetPicture(picture);
    // For the same item the last remaining time is kept, so that the next frame can notice that
    // the wait became shorter.
    if (!newDelivery || !delivery || delivery->itemId != newDelivery->itemId) {
        lastTimeRemaining = {};
        lockProgressBarAnchorUpdate = false;
        progressionBarShine->SetAlpha(0);
    }
    delivery = newDelivery ? std::optional(*newDelivery) : std::nullopt;
}

void DeliveryStatusView::OnFrame() {
    if (!delivery) return;
    const Engine::TimeSpan left = delivery->TimeRemaining();
    timeRemainingText->SetText(TextUtils::GetIconMesh(TextUtils::IconClock) + " " + FormatUtils::TimeSpanNumeric(left));
    const double total = (delivery->readyAt - delivery->createdAt).TotalSeconds();
    // With 600 seconds in total and 150 left, the bar is at 0.75. A delivery without duration
    // counts as full.
    const float fill = total > 0 ? float(1 - left.TotalSeconds() / total) : 1;
    // Normal frames take off far less than a minute. A drop from 30 to 10 minutes counts as a
    // jump, a drop to zero doesn't.
    const bool jumped = lastTimeRemaining - left > Engine::TimeSpan::FromMinutes(1) && left > Engine::TimeSpan();
    if (jumped && lastTimeRemaining != Engine::TimeSpan()) ProgressBarAnimation(fill);
    // During the animation the slide moves the bar, and setting the value here would fight it.
    if (!lockProgressBarAnchorUpdate) progressBar->SetValueWithoutNotice(fill);
    lastTimeRemaining = left;
    if (!delivery->isClaimable && left > Engine::TimeSpan()) return;
    // Cleared before the event, so that it is raised once and a handler may call Setup with
    // another delivery without losing it.
    delivery.reset();
    OnDeliveryClaimable();
}

void DeliveryStatusView::ProgressBarAnimation(float fill) {
    constexpr float RiseSeconds = 0.5f, FallSeconds = 1;
    lockProgressBarAnchorUpdate = true;
    Engine::Sequence()
        .Append(Engine::Fade(*progressionBarShine, 1, RiseSeconds))
        .Append(Engine::Slide(*progressBar, fill, RiseSeconds))
        .Wait(RiseSeconds)
        .Append(Engine::Fade(*progressionBarShine, 0, FallSeconds))
        .Call([this] { lockProgressBarAnchorUpdate = false; });
}

void DeliveryStatusView::Describe(Engine::Fields& fields) {
    fields("deliveryIconImage", deliveryIconImage)("timeRemainingText", timeRemainingText)("progressBar", progressBar);
    fields("progressionBarShine", progressionBarShine);
}

}  // namespace Stratolance
