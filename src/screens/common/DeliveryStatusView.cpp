#include "screens/common/DeliveryStatusView.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "engine/ui/Tween.h"

namespace Stratolance {

static const Engine::RegisterComponents<DeliveryStatusView> deliveryStatusRegistered;

void DeliveryStatusView::Describe(Engine::Fields& fields) {
    fields("deliveryIconImage", deliveryIconImage)("timeRemainingText", timeRemainingText)("progressBar", progressBar);
}

void DeliveryStatusView::Setup(const MetagamePendingDelivery& shown, const std::string& picture) {
    if (delivery && delivery->itemId != shown.itemId) lastTimeRemaining = {};
    delivery = shown;
    deliveryIconImage->SetPicture(picture);
}

void DeliveryStatusView::OnFrame() {
    if (!delivery) return;
    const Engine::TimeSpan remaining = delivery->TimeRemaining();
    timeRemainingText->SetText(TextUtils::GetIconMesh(TextUtils::IconClock) + " " + FormatUtils::TimeSpanNumeric(remaining));
    const double total = (delivery->readyAt - delivery->createdAt).TotalSeconds();
    ShowProgress(total > 0 ? float(1 - remaining.TotalSeconds() / total) : 1);
    lastTimeRemaining = remaining;
    if (!delivery->isClaimable && remaining > Engine::TimeSpan()) return;
    delivery.reset();
    OnDeliveryClaimable();
}

void DeliveryStatusView::ShowProgress(float share) {
    // Not by itself, but by an item or a video: the player shall see what it was good for.
    const bool skipped = lastTimeRemaining - delivery->TimeRemaining() > Engine::TimeSpan::FromSeconds(60);
    if (skipped && delivery->TimeRemaining() > Engine::TimeSpan()) {
        jumping = true;
        Engine::KillTweens(*progressBar);
        Engine::Animate(
            *progressBar, [this] { return progressBar->Value(); }, [this](float value) { progressBar->SetValue(value); },
            share, 0.5f)
            .OnComplete([this] { jumping = false; });
        Engine::Sequence()
            .Append(Engine::Scale(timeRemainingText->Owner(), 1.25f, 0.2f))
            .Append(Engine::Scale(timeRemainingText->Owner(), 1, 0.4f));
    } else if (!jumping) {
        progressBar->SetValue(share);
    }
}

}  // namespace Stratolance
