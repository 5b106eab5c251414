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

/// One part of the aircraft: how far it is improved, and what the next step takes.
class UpgradePartRow final : public Engine::Component {
public:
    Engine::Ref<Engine::Image> partImage, selectedImage;
    /// Something can be done with it now.
    Engine::Ref<Engine::Image> badgeObject;
    Engine::Ref<Engine::Text> partNameText, levelText;
    Engine::Ref<Engine::Slider> levelBar;
    Engine::Ref<Engine::Button> selectButton, actionButton;

    void Describe(Engine::Fields& fields) override;
};

class UpgradeStoreView final : public AttachableView {
public:
    Engine::Ref<Engine::Text> aircraftNameText, subtitleText, powerText, partNameText;
    /// Of the next level.
    Engine::Ref<DivAduzTimeView> deliverTime;
    /// What the jet rush takes off.
    Engine::Ref<Engine::Entity> discountBanner;
    Engine::Ref<Engine::Text> discountText;
    /// With what the next level of the selected part adds.
    Engine::Ref<AircraftAttributeBars> attributes;
    /// To the items that shorten the delivery.
    Engine::Ref<Engine::Button> speedUpButton;
    /// Of the part that the workshop is busy with.
    Engine::Ref<DeliveryStatusView> deliveryStatus;
    /// In the order of the aircraft's parts.
    std::vector<Engine::Ref<UpgradePartRow>> parts;
    /// Dark, and in the way of every touch, while newcomers are shown the parts.
    Engine::Ref<Engine::CanvasGroup> storeOverlay;

    std::vector<std::string> OnboardingSteps() const override;
    void Describe(Engine::Fields& fields) override;
};

/// Improves the parts of the selected aircraft, one at a time: what was bought is delivered after a while, or at once
/// for hard currency. A tab of the workshop.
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
    /// By the player.
    void HandleItemClicked(const std::string& part);
    void ShowSelectedPart(const Aircraft& aircraft, const MetagameAircraft& owned);
    void Act(const std::string& part);
    void Buy(const std::string& upgradeId, const PurchaseInfo& fullPrice);
    /// Without a delivery: the level is there at once.
    void BuyInNewEconomy(const std::string& upgradeId);
    /// Whether there is something to claim, or money for the next level.
    bool ShouldNotifyPart(const std::string& part, const AircraftPartUpgrade* next) const;
    void ShowDeliverTime(const AircraftPartUpgrade* next);
    /// Only one part can be improved at a time.
    void ShowInProgressPopup();
    void Receive(const MetagamePendingDelivery& delivery);
    void Install(const std::string& upgradeId);
    auto WaitForAnswer();
    /// Of the selected aircraft.
    const MetagamePendingDelivery* Delivery() const;

    std::string selectedPart;
    bool waiting = false;
    ClickCooldown cooldown;
};

}  // namespace Stratolance
