#pragma once

#include "data/economy/Price.h"
#include "screens/common/ClickCooldown.h"
#include "screens/common/DeliveryStatusView.h"
#include "screens/common/DivAduzTimeView.h"
#include "screens/common/TopBarViewController.h"
#include "screens/workshop/AircraftAttributesPanel.h"
#include "ui/framework/AttachableViewController.h"

namespace Stratolance {

struct Aircraft;
struct AircraftPartUpgrade;
struct MetagameAircraft;
struct MetagamePendingDelivery;

/// Row of an aircraft part, with its level and the button for its next upgrade.
class UpgradePartRow final : public Engine::Component {
public:
    Engine::Ref<Engine::Image> partImage, selectedImage;
    /// Visible if the player can claim or buy an upgrade of the part.
    Engine::Ref<Engine::Image> badgeObject;
    Engine::Ref<Engine::Text> partNameText, levelText;
    Engine::Ref<Engine::Slider> levelBar;
    Engine::Ref<Engine::Button> selectButton, actionButton;

    void Describe(Engine::Fields& fields) override;
};

class UpgradeStoreView final : public AttachableView {
public:
    Engine::Ref<Engine::Text> aircraftNameText, subtitleText, powerText, partNameText;
    /// Delivery time of the next level.
    Engine::Ref<DivAduzTimeView> deliverTime;
    /// Discount on upgrades while a jet rush event is running.
    Engine::Ref<Engine::Entity> discountBanner;
    Engine::Ref<Engine::Text> discountText;
    /// The aircraft's attributes, and what the next level of the selected part adds to them.
    Engine::Ref<AircraftAttributeBars> attributes;
    /// Opens the popup with the items that shorten the delivery.
    Engine::Ref<Engine::Button> speedUpButton;
    /// The upgrade that is being delivered.
    Engine::Ref<DeliveryStatusView> deliveryStatus;
    /// One row for each part, in the order of ConstantsData::AircraftParts.
    std::vector<Engine::Ref<UpgradePartRow>> parts;
    /// Dark overlay that blocks touches while the onboarding shows the parts.
    Engine::Ref<Engine::CanvasGroup> storeOverlay;

    std::vector<std::string> OnboardingSteps() const override;
    void Describe(Engine::Fields& fields) override;
};

/// Workshop tab that upgrades the parts of the selected aircraft, one at a time. An upgrade is delivered after some
/// time, or at once for hard currency.
class UpgradeStoreViewController final : public AttachableViewControllerImplementation<UpgradeStoreView>,
                                         private ScreenServices {
public:
    explicit UpgradeStoreViewController(const ScreenServices& services) : ScreenServices(services) {}

private:
    void Present() override;
    void HandleShown();

    void Refresh();
    void ShowPart(UpgradePartRow& row, const Aircraft& aircraft, const MetagameAircraft& owned,
                  const std::string& part);
    void SelectPart(const std::string& part);
    /// Selects the part that the player clicked, with a sound.
    void HandleItemClicked(const std::string& part);
    void ShowSelectedPart(const Aircraft& aircraft, const MetagameAircraft& owned);
    void Act(const std::string& part);
    void Buy(const std::string& upgradeId, const PurchaseInfo& fullPrice);
    /// Buys an upgrade in the new economy (see RemoteConfigCollection::IsNewEconomyOn). It is installed at once,
    /// without a delivery.
    void BuyInNewEconomy(const std::string& upgradeId);
    /// True if the player can claim the part's upgrade or pay for its next level.
    bool ShouldNotifyPart(const std::string& part, const AircraftPartUpgrade* next) const;
    void ShowDeliverTime(const AircraftPartUpgrade* next);
    /// Tells the player that only one part can be upgraded at a time.
    void ShowInProgressPopup();
    void Receive(const MetagamePendingDelivery& delivery);
    void Install(const std::string& upgradeId);
    auto WaitForAnswer();
    /// Returns the selected aircraft's delivery. Null if there is none.
    const MetagamePendingDelivery* Delivery() const;

    std::string selectedPart;
    /// True once the tab has opened with the part that is being delivered. From then on, it keeps the player's choice.
    bool showedPendingDelivery = false;
    bool waiting = false;
    ClickCooldown cooldown;
};

}  // namespace Stratolance
