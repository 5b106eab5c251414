#include "screens/workshop/AircraftItem.h"

#include "core/utilities/FormatUtils.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

static const Engine::RegisterComponents<AircraftItem> aircraftItemRegistered;

void AircraftItem::Describe(Engine::Fields& fields) {
    fields("nameLabel", nameLabel)("tierLabel", tierLabel)("aircraftImage", aircraftImage);
    fields("selectedImage", selectedImage)("ownedImage", ownedImage)("lockedPanel", lockedPanel);
    fields("badgeObject", badgeObject)("button", button);
}

void AircraftItem::OnEnable() {
    clicked = button->OnClick.Subscribe([this] { ItemSelected(itemId); });
}

void AircraftItem::Setup(const std::string& id, const std::string& name, int tier) {
    itemId = id;
    nameLabel->SetText(name);
    tierLabel->SetText(Dravo::LocalizationManager::GetLocalizedString("tierX", FormatUtils::DecimalToRoman(tier)));
}

void AircraftItem::SetupWithFlags(bool locked, bool selected, bool owned, bool badge) {
    lockedPanel->Owner().SetActive(locked);
    aircraftImage->SetAlpha(locked ? LockedOpacity : UnlockedOpacity);
    selectedImage->Owner().SetActive(selected);
    ownedImage->Owner().SetActive(owned);
    badgeObject->Owner().SetActive(badge);
}

}  // namespace Stratolance
