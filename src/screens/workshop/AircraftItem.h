#pragma once

#include "engine/base/Time.h"
#include "engine/ui/Control.h"
#include "screens/common/StarTierView.h"

namespace Stratolance {

/// Card of an aircraft.
class AircraftItem final : public Engine::Component {
public:
    static constexpr float LockedOpacity = 0.5f, UnlockedOpacity = 1;

    /// Raised with the aircraft's id.
    Engine::Event<const std::string&> ItemSelected;

    void Setup(const std::string& id, const std::string& name, int tier);
    void SetupWithFlags(bool locked, bool selected, bool owned, bool badge);
    /// Shows that the aircraft's model is still being downloaded.
    void SetDownloadingPanelVisibility(bool downloading) { downloadingPanel->Owner().SetActive(downloading); }
    void SetPicture(const std::string& picture) { aircraftImage->SetPicture(picture); }
    /// Shows a countdown to the date. Hidden if the date has passed.
    void SetLockedUntil(Engine::DateTime date);

    // Only used in the new economy; see RemoteConfigCollection::IsNewEconomyOn

    void SetRarityColor(Engine::Color color);
    /// Shows the stars of an aircraft that the player owns, in place of its tier.
    void SetStarFragments(int fragments);
    /// Shows how much the player has collected to buy the aircraft, in place of its tier.
    void SetGenericCurrencyPurchaseInfo(int64_t owned, int64_t necessary);

    const std::string& ItemId() const { return itemId; }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicked = {}; }

private:
    void ShowLockedUntil();

    Engine::Ref<Engine::Text> nameLabel, tierLabel, lockedUntilText;
    Engine::Ref<Engine::Image> aircraftImage, selectedImage, ownedImage, lockedPanel, badgeObject, rarityImage;
    Engine::Ref<Engine::Text> downloadingPanel;
    Engine::Ref<StarTierView> starTierView;
    Engine::Ref<Engine::Button> button;
    std::string itemId;
    Engine::DateTime lockedUntil;
    Engine::Subscription clicked;
};

}  // namespace Stratolance
