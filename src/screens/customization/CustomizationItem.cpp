/*
 * Shows one card and counts down its two optional end times. Setup fills in what stays fixed,
 * Refresh replaces what changes, and both Refresh and a routine that wakes every second call
 * ShowTime to redraw the times.
 */
#include "screens/customization/CustomizationItem.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

// A const at namespace scope is local to its source file, so other files can use the same name for
// theirs.
const Engine::RegisterComponents<CustomizationItem> registered;

void CustomizationItem::Describe(Engine::Fields& fields) {
    fields("nameLabel", nameLabel)("amountText", amountText)("bonusLabelText", bonusLabelText);
    fields("remainingTimeText", remainingTimeText)("liveOpsRemainingTimeText", liveOpsRemainingTimeText);
    fields("remainingTimeRegion", remainingTimeRegion)("liveOpsPanel", liveOpsPanel)("itemImage", itemImage);
    fields("selectedImage", selectedImage)("appliedImage", appliedImage)("button", button);
    fields("starTierView", starTierView);
}

void CustomizationItem::OnEnable() {
    // Reads itemId at the time of the click, so Setup may also run after the card is enabled.
    // OnDisable drops the subscription.
    clicked = button->OnClick.Subscribe([this] { ItemSelected(itemId); });
    StartRoutine(CountDown());
}

void CustomizationItem::Setup(const std::string& id, const std::string& name, const std::string& picture,
                              const std::string& bonus) {
    itemId = id;
    nameLabel->SetText(name);
    itemImage->SetPicture(picture);
    bonusLabelText->SetText(bonus);
    SetStarFragments(0);
}

void CustomizationItem::SetStarFragments(int fragments) {
    starTierView->Owner().SetActive(fragments > 0);
    starTierView->SetupWithFragments(fragments);
}

void CustomizationItem::Refresh(const State& state) {
    selectedImage->Owner().SetActive(state.isSelected);
    appliedImage->Owner().SetActive(state.isApplied);
    // Must be set before ShowTime, which takes an empty text to mean that there is no stock.
    amountText->SetText(state.amount);
    expirationTime = state.expirationTime;
    liveOpsEnd = state.liveOpsEnd;
    remainingTimeRegion->SetActive(expirationTime.has_value());
    liveOpsPanel->SetActive(liveOpsEnd.has_value());
    ShowTime();
}

void CustomizationItem::ShowTime() {
    const Engine::DateTime now = AppDateTime::UtcNow();
    const auto left = [&](Engine::DateTime end) {
        return TextUtils::GetIconMesh(TextUtils::IconClock) + " " +
               FormatUtils::TimeSpanShort(std::max(end - now, Engine::TimeSpan()));
    };
    if (expirationTime) remainingTimeText->SetText(left(*expirationTime));
    if (!liveOpsEnd) return;
    liveOpsRemainingTimeText->SetText(Dravo::LocalizationManager::GetLocalizedString("offerEndsIn", left(*liveOpsEnd)));
    if (*liveOpsEnd > now) return;
    // Cleared before the event, so that the next tick doesn't announce the same end again.
    liveOpsEnd.reset();
    liveOpsPanel->SetActive(false);
    // Otherwise the player could no longer put on the ones that they have in stock.
    const bool isInStock = !amountText->GetText().empty();
    // Raised after the stock is read, because a handler may refresh this card and replace the
    // amount text.
    LiveOpsExpired(itemId);
    if (!isInStock) Owner().SetActive(false);
}

Engine::Routine CustomizationItem::CountDown() {
    for (;;) {
        // Waits first, since Refresh has already drawn the current time.
        co_await Engine::RealSeconds{1};
        ShowTime();
    }
}

}  // namespace Stratolance
