/*
 * Fills the card of one aircraft and passes a click on to its listeners together with the id that
 * Setup stored. While the card is enabled, a routine renews the countdown, so SetLockedUntil is
 * needed only when the date changes. The tier label is shared between several texts:
 * SetStarFragments and SetGenericCurrencyPurchaseInfo replace what Setup wrote there, so they must
 * come after it.
 */
#include "screens/workshop/AircraftItem.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/LocalizationManager.h"
#include "libs/localization/WithColon.h"

namespace Stratolance {

const Engine::RegisterComponents<AircraftItem> registered;

void AircraftItem::Describe(Engine::Fields& fields) {
    fields("nameLabel", nameLabel)("tierLabel", tierLabel)("aircraftImage", aircraftImage);
    fields("selectedImage", selectedImage)("ownedImage", ownedImage)("lockedPanel", lockedPanel);
    fields("badgeObject", badgeObject)("rarityImage", rarityImage)("lockedUntilText", lockedUntilText);
    fields("downloadingPanel", downloadingPanel)("starTierView", starTierView)("button", button);
}

void AircraftItem::OnEnable() {
    // OnDisable drops this subscription, so it is made anew at each enabling.
    clicked = button->OnClick.Subscribe([this] { ItemSelected(itemId); });
    // The card is passed as a parameter, not captured: the coroutine outlives the lambda, and
    // captures would be gone after its first suspension.
    StartRoutine([](AircraftItem* self) -> Engine::Routine {
        for (;;) {
            self->ShowLockedUntil();
            co_await Engine::RealSeconds{1};
        }
    }(this));
}

void AircraftItem::Setup(const std::string& id, const std::string& name, int tier) {
    itemId = id;
    nameLabel->SetText(name);
    tierLabel->SetText(Dravo::LocalizationManager::GetLocalizedString("tierX", tier));
}

void AircraftItem::SetupWithFlags(bool locked, bool selected, bool owned, bool badge) {
    lockedPanel->Owner().SetActive(locked);
    aircraftImage->SetAlpha(locked ? LockedOpacity : UnlockedOpacity);
    selectedImage->Owner().SetActive(selected);
    ownedImage->Owner().SetActive(owned);
    badgeObject->Owner().SetActive(badge);
}

void AircraftItem::SetLockedUntil(Engine::DateTime date) {
    lockedUntil = date;
    ShowLockedUntil();
}

void AircraftItem::ShowLockedUntil() {
    // A date that has been reached leaves zero or less and hides the text. With 90 seconds left it
    // is shown, and the pass that finds 0 hides it.
    const Engine::TimeSpan left = lockedUntil - AppDateTime::UtcNow();
    const bool waits = left > Engine::TimeSpan();
    lockedUntilText->Owner().SetActive(waits);
    if (!waits) return;
    lockedUntilText->SetText(Dravo::WithColon(Dravo::LocalizationManager::GetLocalizedString("unlockChest")) + "\n" +
                             TextUtils::GetIconMesh(TextUtils::IconClock) + " " + FormatUtils::TimeSpanShort(left));
}

void AircraftItem::SetRarityColor(Engine::Color color) {
    rarityImage->Owner().SetActive(true);
    rarityImage->SetColor(color);
}

void AircraftItem::SetStarFragments(int fragments) {
    tierLabel->SetText("");
    starTierView->Owner().SetActive(true);
    starTierView->SetupWithFragments(fragments);
}

// With 30 owned and 50 necessary the label reads "30/50". The stars give way to it.
void AircraftItem::SetGenericCurrencyPurchaseInfo(int64_t owned, int64_t necessary) {
    tierLabel->SetText(FormatUtils::FormatInteger(owned) + "/" + FormatUtils::FormatInteger(necessary));
    starTierView->Owner().SetActive(false);
}

}  // namespace Stratolance
