#pragma once

#include "engine/world/Task.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

class DivAduzData;

/// What the ace club does for players of one tier, and whether the player is a member.
class DivAduzPopupView : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop;
    Engine::Event<> JoinAction, NextTierAction, PreviousTierAction, OnEULAClicked, OnPrivacyClicked;

    /// The price is that of a week.
    void Setup(const DivAduzData& divAduzData, int tier, Engine::DateTime divAduzPassUntil, bool currentPlayerTier,
               const std::string& weeklyPrice);

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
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
    Engine::Subscriptions clicks;
};

/// For a membership that goes on by itself, which has to say so.
class DivAduzPopupNewView final : public DivAduzPopupView {};

/// Tells of the ace club. It sells nothing itself: whoever opens it decides what joining does.
class DivAduzPopupViewController final : public ViewControllerImplementation<DivAduzPopupView>, private ScreenServices {
public:
    explicit DivAduzPopupViewController(const ScreenServices& services);

    /// Called once the popup is gone.
    std::function<void()> OnJoinClicked;

private:
    void Present() override;
    Engine::Task<> FetchWeeklyPrice();
    void ShowTier(int tier);
    void BrowseTiers(int step);

    /// From 1.
    int displayedTier = 1;
    std::string weeklyPrice;
    Engine::Subscription joining;
};

/// Opens it on a screen; joining leads to the membership in the shop.
void PresentDivAduzPopup(ViewController& screen, const ScreenServices& services);

}  // namespace Stratolance
