#pragma once

#include "screens/hangar/BattleButton.h"
#include "screens/lobby/CombatTrialView.h"
#include "screens/lobby/LobbyPartyPreview.h"
#include "screens/lobby/LobbyReminders.h"
#include "screens/lobby/MatchPreparation.h"
#include "screens/lobby/MatchmakingViewController.h"
#include "screens/lobby/StratoCupLobbyTag.h"
#include "ui/framework/widgets/Bubbles.h"

namespace Stratolance {

class LobbyView final : public TopBarView {
public:
    Engine::Ref<LobbyPartyPreview> partyPreview;
    Engine::Ref<Engine::Entity> loadoutsPanel;
    Engine::Ref<LoadoutView> missileLoadout, enhancementLoadout, countermeasureLoadout;
    Engine::Ref<Engine::Button> gameModeButton, cancelButton, shareButton, leaveButton, chatButton;
    Engine::Ref<BattleButton> startButton;
    /// Shows the fuel tank, in which the fuel for the next match blinks. Opens the fuel details.
    Engine::Ref<Engine::Button> energyButton;
    Engine::Ref<FuelTankView> fuelTankView;
    /// Notes next to the fuel tank: that matches need fuel, or that matches with fuel earn more.
    Engine::Ref<Engine::Entity> requiredEnergyGroup, rewardedEnergyGroup;
    Engine::Ref<Engine::Text> energyRewardText;
    /// Hints beside the loadouts. Only the hint for the loadout that the player should fill next is visible.
    Engine::Ref<OnboardingBubble> missilesBubble, enhancementsBubble, countermeasuresBubble;
    Engine::Ref<Engine::Text> gameModeText, gameModeHintText, partyIdText;
    Engine::Ref<Engine::Image> gameModeImage;
    /// Visible if the player can change the mode. In a party, only the leader can.
    Engine::Ref<Engine::Entity> swapIcon;
    Engine::Ref<StratoCupLobbyTag> stratoCupTag;
    /// Shown in place of the party's right slot.
    Engine::Ref<CombatTrialView> combatTrialView;
    /// Shows the party's code, with which other players can join.
    Engine::Ref<Engine::Entity> partyToast;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    std::vector<std::string> OnboardingSteps() const override;
    void ShowLoadouts(bool visible) { loadoutsPanel->SetActive(visible); }
    void Describe(Engine::Fields& fields) override;
};

/// Screen between the hangar and a match. The player and their party choose the game mode and their equipment, and
/// start.
class LobbyViewController final : public TopBarViewControllerImplementation<LobbyView> {
public:
    LobbyViewController(const ScreenServices& services, GameplayInitializer& gameplayInitializer);

    /// Joins a party by its code. The source is for analytics: "deeplink" if the player opened an invitation link.
    void JoinParty(const std::string& partyId, const std::string& source);
    /// Does the same as a click on the start button.
    void HandleStartClicked();

    Engine::Event<> OnStartMatchOffline, OnStartMatchOnline;

private:
    void Present() override;
    void Dismiss() override;
    void HandleBackClick() override;
    void HandleCancelClicked();
    void GiveUpSearch();
    void HandleGameModeButtonClicked();
    /// Selects another mode if the chosen one is disabled on the server or needs a higher rank than the player has.
    void LeaveClosedMode();
    void TriggerMatchOffline();
    void TriggerMatchOnline();
    void StartMatchOffline();
    void StartMatchOnline();
    /// Cancels the search if the server accepted the request but sends nothing about a match for a while.
    Engine::Task<> GiveUpSilentSearch();
    void HandlePartyCacheUpdated(const MetagamePartyCache& party);
    void HandleMatchParamsCacheUpdated();
    /// Disables the start button while the maps or aircraft for online matches are still being downloaded.
    Engine::Task<> UpdateBattleButtonAsync();
    void ShowStratoCupTag();
    /// True until the player has completed the first two battles of the onboarding.
    bool IsPlayingTutorial() const;
    /// True if the chosen mode has combat trials and the player has finished the tutorial.
    bool HasCombatTrials() const;
    void UpdateCombatTrialVisibility();
    void ShowLoadouts();
    void HandleEnergyCacheUpdated();
    void HandlePlayerCacheUpdated();
    LoadoutRows Loadouts() const;
    template <class Push>
    void ShowSearch(const Push& push);
    void ShowMessage(std::string_view key);

    GameplayInitializer& gameplayInitializer;
    LobbyPartyPreviewController& partyPreview;
    Engine::Ref<MatchmakingViewController> search;
    LobbyReminders reminders{*this, *this, [this] { TriggerMatchOnline(); }};
    /// Matchmaking region in which to search.
    std::string region;
    /// Index of the selected combat trial, starting at 0.
    int combatTrialIndex = 0;
    /// True while a match is being requested, or while the player waits for their party to get ready.
    bool starting = false;
    /// The party's game mode and number of members when the connection was lost. Empty if the player wasn't ready then,
    /// or has cancelled or left the party since.
    std::optional<std::pair<std::string, int>> wasReadyFor;
    /// Number of searches started. GiveUpSilentSearch uses it to detect that a newer search has replaced its own.
    int searches = 0;
    /// True while the start button is disabled because of downloads.
    bool waitsForAssets = false;
};

}  // namespace Stratolance
