#pragma once

#include "engine/world/Task.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

class DivAduzData;

/// Shows the benefits of the ace club for players of one tier, and whether the player is a member.
class DivAduzPopupView : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop;
    Engine::Event<> JoinAction, NextTierAction, PreviousTierAction, OnEULAClicked, OnPrivacyClicked;

    /// currentPlayerTier: true if tier is the player's own tier. weeklyPrice: price of the weekly membership, or empty.
    void Setup(const DivAduzData& divAduzData, int tier, Engine::DateTime divAduzPassUntil, bool currentPlayerTier,
               const std::string& weeklyPrice);

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFixedStep() override;

private:
    void ShowPerks(const DivAduzData& divAduzData, int tier);
    void ShowRenewal();

    Engine::Ref<Engine::Button> divAduzNextTierButton, divAduzPreviousTierButton, joinButton, eulaButton, privacyButton,
        endRenewalButton;
    Engine::Ref<Engine::Entity> divAduzTierSelectionPanel, membersPanel, nonMembersPanel;
    Engine::Ref<Engine::Text> divAduzTierText, divAduzTitleText, divAduzDescriptionText;
    Engine::Ref<Engine::Text> divAduzPerkSuperFuelText, divAduzPerkEnhancedPerformanceText,
        divAduzPerkImprovedWorkshopText, divAduzPerkSupplyMasteryText, divAduzPerkAceBonusText,
        divAduzPerkLargerInventoryText;
    Engine::Ref<Engine::Text> divAduzUnsubscribeDisclaimer, timeLeftText, divAduzNonMemberDisclaimer;
    Engine::DateTime membershipEndTime;
};

/// Variant for memberships that renew automatically, with the legal notes that these require.
class DivAduzPopupNewView final : public DivAduzPopupView {};

/// Popup about the ace club. It doesn't sell the membership itself: OnJoinClicked decides what joining does.
class DivAduzPopupViewController final : public ViewControllerImplementation<DivAduzPopupView>, private ScreenServices {
public:
    explicit DivAduzPopupViewController(const ScreenServices& services);

    /// Called after the popup is closed, if the player wants to join.
    std::function<void()> OnJoinClicked;

private:
    void Present() override;
    Engine::Task<> FetchWeeklyPrice();
    void ShowTier(int tier);
    void BrowseTiers(int step);

    /// Tier whose benefits are shown, starting at 1.
    int displayedTier = 1;
    std::string weeklyPrice;
    Engine::Subscription joining;
};

/// Presents the popup on a screen. Joining leads to the memberships in the shop.
void PresentDivAduzPopup(ViewController& screen, const ScreenServices& services);

}  // namespace Stratolance
