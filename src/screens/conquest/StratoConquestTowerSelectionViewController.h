#pragma once

#include "data/economy/Reward.h"
#include "engine/base/Time.h"
#include "engine/ui/Image.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

struct Consumable;
struct StratoConquestTowerCache;
class StratoConquestLootItem;

/// Button that starts a run through a tower or continues one. Shows the price or the number of free runs, and a
/// countdown to the next free run or to the end of the tower's event.
class StratoConquestStartButton final : public Engine::Component {
public:
    Engine::Event<> OnClick;

    /// Conditions for entering a tower.
    struct Offer {
        /// Price of a run in hard currency. Empty if only free runs are offered.
        std::optional<int64_t> price;
        int freeRuns = 0;
        bool isPayOnlyEntry = false, hasOngoingRun = false;
        bool endsAfterNextFreeRun = true, endIsDefined = false;
        /// True if the tower's event has ended. A run that is already in progress can still be finished for a while.
        bool isOver = false;
    };

    void Setup(const Offer& offer);
    /// Returns true if the button shows a countdown, which UpdateTimeLeftValue must keep up to date.
    bool TimeLeftValueIsTime() const { return timeLeft->ActiveSelf() && timeLeftValueIsTime; }
    void UpdateTimeLeftValue(Engine::TimeSpan left);
    void Expire();

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    void UpdateTimeLeftUI(const Offer& offer);
    void UpdateButtonText(const Offer& offer);
    void ShowTimeLeft(const char* labelKey, bool isAvailable);

    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::Text> buttonText, timeLeftValue, timeLeftLabel;
    Engine::Ref<Engine::Entity> timeLeft;
    Engine::Ref<Engine::Image> timeLeftBackground;
    Engine::Sprite freeRunAvailableSprite{"conquest-free"}, freeRunUnavailableSprite{"inset"};
    Engine::Color freeRunAvailableTextColor = Engine::Color::Black, freeRunUnavailableTextColor = Engine::Color::White;
    bool timeLeftValueIsTime = false;
};

/// A tower that the player can enter, with the rewards that may be found there.
class StratoConquestTowerSelectionItem final : public Engine::Component {
public:
    static constexpr size_t MaxNumberOfRewardsInShowcase = 3;

    struct Args {
        std::string towerId, title, landscape;
        int priority = 0;
        StratoConquestStartButton::Offer offer;
        int maxFreeRunsAvailable = 0;
        Engine::DateTime waitTimeToNextFreeRun;
        /// Empty if the tower has no end.
        std::optional<Engine::DateTime> end;
        /// How long a run may continue after the tower's end.
        Engine::TimeSpan runTimeLimit;
        std::vector<const Consumable*> showcaseConsumables;
        RewardCurrency showcaseCurrency;
    };

    /// Raised with the tower's id.
    Engine::Event<const std::string&> OnClick;

    void Setup(const Args& args);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFrame() override;

private:
    void SetupRewards();
    void ShowWait(Engine::DateTime now);

    Engine::Ref<Engine::Image> landscape;
    Engine::Ref<Engine::Text> title, towerTimeLeftText;
    Engine::Ref<Engine::Entity> rewardsContainer, towerTimeLeft;
    Engine::Ref<StratoConquestLootItem> lootItemTemplate;
    Engine::Ref<StratoConquestStartButton> startButton;
    Engine::Sprite imageSoftCurrency{"icon-soft"}, imageHardCurrency{"icon-hard"};
    Args tower;
    bool towerExpired = false;
};

class StratoConquestTowerSelectionView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop, moreInfoButton;
    Engine::Event<const std::string&> OnTowerClick;

    void Setup(const std::vector<StratoConquestTowerSelectionItem::Args>& towers);

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> towersPanel, towerOptionsContainer;
    Engine::Ref<StratoConquestTowerSelectionItem> itemTemplate;
    Engine::Subscriptions clicks;
};

/// Lets the player choose a tower of the Strato Conquest, then starts or continues a run there.
class StratoConquestTowerSelectionViewController final
    : public ViewControllerImplementation<StratoConquestTowerSelectionView>,
      private ScreenServices {
public:
    explicit StratoConquestTowerSelectionViewController(const ScreenServices& services) : ScreenServices(services) {}

private:
    void Present() override;
    void ShowTowers();
    StratoConquestTowerSelectionItem::Args Prepare(const std::string& towerId,
                                                   const StratoConquestTowerCache& tower) const;
    void HandleOnTowerClick(const std::string& towerId);
    void StartRun(const std::string& towerId);
    void PresentStratoConquestView(const std::string& towerId, bool continuedRun);
};

}  // namespace Stratolance
