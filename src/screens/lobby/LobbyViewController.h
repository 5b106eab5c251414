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
    /// With the tank, in which what the next match takes blinks.
    Engine::Ref<Engine::Button> energyButton;
    Engine::Ref<FuelTankView> fuelTankView;
    /// Beside the tank: a match needs fuel, or it pays more with it.
    Engine::Ref<Engine::Entity> requiredEnergyGroup, rewardedEnergyGroup;
    Engine::Ref<Engine::Text> energyRewardText;
    /// Beside the loadout that the player should fill.
    Engine::Ref<OnboardingBubble> missilesBubble, enhancementsBubble, countermeasuresBubble;
    Engine::Ref<Engine::Text> gameModeText, gameModeHintText, partyIdText;
    Engine::Ref<Engine::Image> gameModeImage;
    /// Only whoever leads his party chooses.
    Engine::Ref<Engine::Entity> swapIcon;
    Engine::Ref<StratoCupLobbyTag> stratoCupTag;
    /// In the place of the party's right slot.
    Engine::Ref<CombatTrialView> combatTrialView;
    /// The party's code, for others to join by.
    Engine::Ref<Engine::Entity> partyToast;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    std::vector<std::string> OnboardingSteps() const override;
    void ShowLoadouts(bool visible) { loadoutsPanel->SetActive(visible); }
    void Describe(Engine::Fields& fields) override;
};

/// Between the hangar and a match: the player and his party choose what they fly and take along, and start.
class LobbyViewController final : public TopBarViewControllerImplementation<LobbyView> {
public:
    LobbyViewController(const ScreenServices& services, GameplayInitializer& gameplayInitializer);

    /// By its code, or by an invitation's link: then the source is "deeplink".
    void JoinParty(const std::string& partyId, const std::string& source);
    /// What the start button does.
    void HandleStartClicked();

    Engine::Event<> OnStartMatchOffline, OnStartMatchOnline;

private:
    void Present() override;
    void Dismiss() override;
    void HandleBackClick() override;
    void HandleCancelClicked();
    void GiveUpSearch();
    void HandleGameModeButtonClicked();
    /// The server may have switched off what he flew last, or want another rank for it.
    void LeaveClosedMode();
    void TriggerMatchOffline();
    void TriggerMatchOnline();
    void StartMatchOffline();
    void StartMatchOnline();
    /// When the server has taken it on, but says nothing of it.
    Engine::Task<> GiveUpSilentSearch();
    void HandlePartyCacheUpdated(const MetagamePartyCache& party);
    void HandleMatchParamsCacheUpdated();
    /// Nobody flies into a match whose land or jets are still being downloaded.
    Engine::Task<> UpdateBattleButtonAsync();
    void ShowStratoCupTag();
    /// He hasn't flown his first two battles.
    bool IsPlayingTutorial() const;
    /// In the chosen mode, for him.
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
    /// Of the search for a match.
    std::string region;
    /// Of the trial in the panel.
    int combatTrialIndex = 0;
    /// A match is on its way, or the player's party waits for the others.
    bool starting = false;
    /// How often a match was looked for.
    int searches = 0;
    /// The start button does, for maps and aircraft that are still being downloaded.
    bool waitsForAssets = false;
};

}  // namespace Stratolance
