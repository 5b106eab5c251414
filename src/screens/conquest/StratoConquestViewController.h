#pragma once

#include "metagame/conquest/MetagameStratoConquestCache.h"
#include "screens/common/TopBarViewController.h"
#include "screens/conquest/StratoConquestView.h"

namespace protos {
class TerritoryConfig;
}

namespace Stratolance {

/// The player's way through a tower of the conquest: he draws a card in each territory, and the server knows what it
/// is.
class StratoConquestViewController final : public ViewControllerImplementation<StratoConquestView>,
                                           private ScreenServices {
public:
    /// continuedRun is for one that was begun earlier.
    StratoConquestViewController(const ScreenServices& services, IAppDelegate& appDelegate, const std::string& towerId,
                                 bool continuedRun)
        : ScreenServices(services), appDelegate(appDelegate), towerId(towerId), continuedRun(continuedRun) {}

    void Back() override;

private:
    void Present() override;
    void HandleOnCardClick(int card);
    /// The server has answered.
    void StartFlipCardSequence(int card);
    void SetupAllCardsFront(int selectedCard);
    void SetupCardFront(int card, const Reward& reward);

    void PresentContinueRunPopup(int mineIndex);
    void PresentFinishedRunPopup();
    void PresentAbortRunPopup();

    const StratoConquestTowerCache& TheTower() const;
    const protos::TerritoryConfig& CurrentTerritory() const;
    StratoConquestRewardDisplayInfo PrepareRewardDisplayInfo(const Reward& reward) const;
    /// None for nothing.
    std::optional<StratoConquestRewardDisplayInfo> PrepareTerritoryReward(int territory) const;

    IAppDelegate& appDelegate;
    std::string towerId;
    /// As it was at first, for when the server takes it away.
    StratoConquestTowerCache towerAtFirst;
    bool continuedRun;
    /// Whether to leave the run, as long as it is open.
    Engine::Ref<ViewController> abortQuestion;
};

}  // namespace Stratolance
