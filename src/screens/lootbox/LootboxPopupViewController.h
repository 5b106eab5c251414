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
    /// What fits where the box stands: buy, unlock or open it; and open it at once, for a price.
    Engine::Ref<Engine::Button> actionButton, openNowButton;
    /// To the items that shorten the wait, and to what can be in the box.
    Engine::Ref<Engine::Button> speedUpButton, dropRateInfoButton;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    std::vector<std::string> OnboardingSteps() const override { return {"HighlightUnlockTutorialLootboxStep"}; }
    void Describe(Engine::Fields& fields) override;
    /// While the server is asked, also for the way out: what it gives has to be shown.
    void SetBlocked(bool value);
    bool Blocked() const { return blocked; }

private:
    bool blocked = false;
};

/// Shows what a box can hold, and buys, unlocks or opens it. Opening leads to the rewards; then the popup closes.
class LootboxPopupViewController final : public ViewControllerImplementation<LootboxPopupView>, private ScreenServices {
public:
    explicit LootboxPopupViewController(const ScreenServices& services) : ScreenServices(services) {
        UseAutomaticSounds = false;
        FadeOutSeconds = UsualFadeOut;
    }

    // One of them, before it is presented
    void SetupPurchase(LootboxQuality quality) { currentQuality = quality; }
    void Setup(const OwnedLootbox& lootbox);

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
    /// Asks first when it is expensive, and leads to the store when the player can't pay.
    void Pay(CurrentPrice price, std::function<void(const PurchaseInfo&)> buy);
    /// What the supply rush adds now; null when nothing.
    std::optional<LootboxBonuses> Bonuses() const;
    Engine::Routine KeepTime();
    void HandleRewards(const protos::Rewards& rewards);
    void HandleFailure(const MetagameError& error);

    LootboxQuality currentQuality = LootboxQuality::Bronze;
    /// Empty for one that is for sale.
    std::string lootboxId;
    /// As shown.
    bool hasBonuses = false;
};

}  // namespace Stratolance
