#pragma once

#include "data/economy/Reward.h"
#include "data/items/ConsumablesData.h"
#include "engine/ui/Image.h"
#include "metagame/conquest/MetagameStratoConquestCache.h"
#include "screens/common/TopBarViewController.h"
#include "screens/offers/GenericOfferItem.h"
#include "ui/framework/RegularView.h"

/// Popups that end a run of the Strato Conquest, or continue it after the player has drawn a mine.
namespace Stratolance {

struct StratoConquestRewardDisplayInfo;

/// Switches music and reverb between the hangar and the conquest.
namespace ConquestSounds {
void PlayEntry();
/// Plays the sound event `first`, which depends on why the player leaves, then returns to the hangar's music.
void PlayLeaving(uint32_t first);
/// Returns to the hangar's music if the conquest's music is still playing.
void EndMusic();
}  // namespace ConquestSounds

/// Shows a card for each reward of a run, or a text if there are none.
class StratoConquestRunRewards final : public Engine::Component {
public:
    void Setup(const StratoConquestRewardDisplayInfo& rewards);
    void Describe(Engine::Fields& fields) override {
        fields("rewardsContainer", rewardsContainer)("noRewardsText", noRewardsText)("itemTemplate", itemTemplate);
    }

private:
    Engine::Ref<Engine::Entity> rewardsContainer;
    Engine::Ref<Engine::Text> noRewardsText;
    Engine::Ref<GenericOfferItem> itemTemplate;
};

// After the player has drawn a mine

class StratoConquestContinueRunPopupView final : public RegularView {
public:
    Engine::Ref<Engine::Button> abandonButton, continueButton, confirmAbandonButton, backDownAbandonButton;
    Engine::Ref<StratoConquestRunRewards> runRewards;

    /// The cost is empty if the run can't be continued.
    void Setup(std::optional<int64_t> cost);
    void PresentContent() { ShowConfirmation(false); }
    void PresentConfirmationContainer() { ShowConfirmation(true); }

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;

private:
    void ShowConfirmation(bool shown);

    Engine::Ref<Engine::Text> continueButtonText;
    Engine::Ref<Engine::Entity> contentContainer, abandonConfirmationContainer;
};

/// Offers to continue the run for diamonds after the player has drawn a mine. If the player declines, they lose the
/// run's rewards.
class StratoConquestContinueRunPopupViewController final
    : public ViewControllerImplementation<StratoConquestContinueRunPopupView>,
      private ScreenServices {
public:
    /// continueCallback is called after the player has paid and the popup has closed.
    StratoConquestContinueRunPopupViewController(const ScreenServices& services, const std::string& towerId,
                                                 std::function<void()> continueCallback)
        : ScreenServices(services), towerId(towerId), continueCallback(std::move(continueCallback)) {}

private:
    void Present() override;
    /// Asks for confirmation before leaving the run. If the question is already visible, closes it.
    void Back() override {
        const bool isAsked = view->backDownAbandonButton->Owner().ActiveInHierarchy();
        (isAsked ? view->backDownAbandonButton : view->abandonButton)->Click();
    }
    void HandleOnConfirmedAbandonClick();
    void HandleOnContinueClick();

    std::string towerId;
    std::function<void()> continueCallback;
};

// Claiming the rewards

/// Ends the run and shows its rewards, then returns to the hangar.
class StratoConquestClaim {
public:
    StratoConquestClaim(const ScreenServices& services, const std::string& towerId)
        : services(services), towerId(towerId) {}
    /// Hides the popup's content while the rewards are shown.
    void Run(ViewController& popup, Engine::Entity& content);

private:
    ScreenServices services;
    std::string towerId;
};

class StratoConquestAbortRunPopupView final : public RegularView {
public:
    Engine::Ref<Engine::Button> claimButton, continueButton;
    Engine::Ref<StratoConquestRunRewards> runRewards;
    Engine::Ref<Engine::Entity> contentContainer;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
};

/// Asks whether the player wants to end the run early and keep the rewards collected so far.
class StratoConquestAbortRunPopupViewController final
    : public ViewControllerImplementation<StratoConquestAbortRunPopupView>,
      private ScreenServices {
public:
    StratoConquestAbortRunPopupViewController(const ScreenServices& services, const std::string& towerId,
                                              const Reward& rewards)
        : ScreenServices(services), claim(services, towerId), rewards(rewards) {}

private:
    void Present() override;
    void Back() override { view->continueButton->Click(); }

    StratoConquestClaim claim;
    Reward rewards;
};

/// Shows how much of one kind of reward the player has collected in a finished run.
class StratoConquestFinishedRunRewardItem final : public Engine::Component {
public:
    void SetupConsumable(ConsumableType type, int64_t amount);
    void SetupPaintJob(int64_t amount) { Show(imagePaintJob, amount); }
    void SetupSoftCurrency(int64_t amount) { Show(imageSoftCurrency, amount); }
    void SetupHardCurrency(int64_t amount) { Show(imageHardCurrency, amount); }
    void Describe(Engine::Fields& fields) override;

private:
    void Show(const Engine::Sprite& sprite, int64_t amount);

    Engine::Ref<Engine::Image> itemImage;
    Engine::Ref<Engine::Text> itemAmount;
    Engine::Sprite imageSoftCurrency{"icon-soft"}, imageHardCurrency{"icon-hard"}, imageMissile{"icon-missile-round"},
        imageCountermeasure{"icon-countermeasure"}, imageDecal{"icon-decal"}, imageMetaItem{"icon-meta-item"},
        imageEnhancement{"icon-enhancement"}, imagePaintJob{"icon-custom"};
};

class StratoConquestFinishedRunPopupView final : public RegularView {
public:
    Engine::Ref<Engine::Button> claimButton;
    Engine::Ref<Engine::Entity> contentContainer;

    using AmountsByType = Engine::OrderedMap<ConsumableType, int64_t>;
    void Setup(const AmountsByType& consumables, int paintJobs, int64_t hard, int64_t soft);

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;

private:
    StratoConquestFinishedRunRewardItem& AddRewardItem();

    Engine::Ref<Engine::Entity> rewardsContainer;
    Engine::Ref<StratoConquestFinishedRunRewardItem> itemTemplate;
};

/// Shown when the player has conquered the last territory of a tower. Lists the rewards of the run.
class StratoConquestFinishedRunPopupViewController final
    : public ViewControllerImplementation<StratoConquestFinishedRunPopupView>,
      private ScreenServices {
public:
    StratoConquestFinishedRunPopupViewController(const ScreenServices& services, const std::string& towerId,
                                                 const Reward& rewards)
        : ScreenServices(services), claim(services, towerId), rewards(rewards) {}

private:
    void Present() override;
    void Back() override { view->claimButton->Click(); }

    StratoConquestClaim claim;
    Reward rewards;
};

}  // namespace Stratolance
