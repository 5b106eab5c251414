#pragma once

#include "metagame/conquest/MetagameStratoConquestCache.h"
#include "screens/common/TopBarViewController.h"
#include "screens/conquest/StratoConquestView.h"

namespace protos {
class TerritoryConfig;
}

namespace Stratolance {

/// A run through a tower of the Strato Conquest. The player draws a card in each territory; the server decides what is
/// on it.
class StratoConquestViewController final : public ViewControllerImplementation<StratoConquestView>,
                                           private ScreenServices {
public:
    /// continuedRun is false for a run that has just been started. Only then does the player get the reward for
    /// entering the first territory.
    StratoConquestViewController(const ScreenServices& services, IAppDelegate& appDelegate, const std::string& towerId,
                                 bool continuedRun)
        : ScreenServices(services), appDelegate(appDelegate), towerId(towerId), continuedRun(continuedRun) {}

    void Back() override;

private:
    void Present() override;
    void HandleOnCardClick(int card);
    /// Called when the server has sent what is on the card.
    void StartFlipCardSequence(int card);
    void SetupAllCardsFront(int selectedCard);
    void SetupCardFront(int card, const Reward& reward);

    void PresentContinueRunPopup(int mineIndex);
    void PresentFinishedRunPopup();
    void PresentAbortRunPopup();

    const StratoConquestTowerCache& TheTower() const;
    const protos::TerritoryConfig& CurrentTerritory() const;
    StratoConquestRewardDisplayInfo PrepareRewardDisplayInfo(const Reward& reward) const;
    /// Returns the reward for entering a territory. Empty if the territory has no reward.
    std::optional<StratoConquestRewardDisplayInfo> PrepareTerritoryReward(int territory) const;

    IAppDelegate& appDelegate;
    std::string towerId;
    /// Copy of the tower from when the screen opened. Used if the server removes the tower during the run.
    StratoConquestTowerCache towerAtFirst;
    bool continuedRun;
    /// The popup that asks whether to leave the run. Null if it isn't open.
    Engine::Ref<ViewController> abortQuestion;
};

}  // namespace Stratolance
