#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/requests/MetagameRequestor.h"
#include "screens/common/PurchaseUtils.h"
#include "screens/common/TopBarViewController.h"
#include "screens/lootbox/LootboxContentsView.h"
#include "ui/framework/RegularView.h"

namespace protos {
class Rewards;
}

namespace Stratolance {

class LootboxPopupView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop;
    Engine::Ref<Engine::Text> title, timeText;
    Engine::Ref<LootboxContentsView> contents;
    Engine::Ref<Engine::Image> boxImage;
    /// actionButton buys, unlocks or opens the box, depending on its state. openNowButton opens it at once for a price.
    Engine::Ref<Engine::Button> actionButton, openNowButton;
    /// These buttons open other popups: speedUpButton the items that shorten the wait, dropRateInfoButton the possible
    /// contents.
    Engine::Ref<Engine::Button> speedUpButton, dropRateInfoButton;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    std::vector<std::string> OnboardingSteps() const override { return {"HighlightUnlockTutorialLootboxStep"}; }
    void Describe(Engine::Fields& fields) override;
    /// Disables the buttons, including those that close the popup, during a request whose result must be shown.
    void SetBlocked(bool value);
    bool Blocked() const { return blocked; }

private:
    bool blocked = false;
};

/// Popup that shows what a lootbox can contain, and buys, unlocks or opens it. Closes after showing the rewards.
class LootboxPopupViewController final : public ViewControllerImplementation<LootboxPopupView>, private ScreenServices {
public:
    explicit LootboxPopupViewController(const ScreenServices& services) : ScreenServices(services) {
        SoundsAtClick = true;
        FadeOutSeconds = UsualFadeOut;
    }

    // Call one of these before presenting the popup
    void SetupPurchase(LootboxQuality quality) { currentQuality = quality; }
    void Setup(const OwnedLootbox& lootbox);

    /// Returns the button that unlocks or opens the box without costing anything. Null if there is none.
    Engine::Button* FreeButton() const;

private:
    enum class State { Purchase, Locked, PendingDelivery, Unlocked };

    void Present() override;
    void Back() override;
    State CurrentState() const;
    void ShowContents();
    void ShowState();
    void Act();
    void OpenNow();
    void HandleSpeedUpOpening();
    void ShowDropRatePopup();
    /// Asks the player to confirm a high price, then calls buy. If they can't pay, closes the popup and offers the
    /// store.
    void Pay(CurrentPrice price, std::function<void(const PurchaseInfo&)> buy);
    /// Returns the bonuses that a running supply rush adds to this box. Empty if there are none.
    std::optional<LootboxBonuses> Bonuses() const;
    Engine::Routine KeepTime();
    void HandleRewards(const protos::Rewards& rewards);
    void HandleFailure(const MetagameError& error);

    LootboxQuality currentQuality = LootboxQuality::Bronze;
    /// Id of the player's box. Empty if the box is for sale.
    std::string lootboxId;
    /// True if the contents are currently shown with bonuses.
    bool hasBonuses = false;
};

}  // namespace Stratolance
