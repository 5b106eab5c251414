#pragma once

#include "screens/lobby/LobbyPartyPreview.h"
#include "screens/lobby/MatchmakingViewController.h"

namespace Stratolance {

/// What the player takes along of one kind.
class LobbyLoadout final : public Engine::Component {
public:
    std::vector<Engine::Ref<ConsumableSlotView>> slots;
    Engine::Ref<Engine::Text> titleText;

    void Setup(const char* titleKey, const std::vector<std::string>& ids, const ConsumableCollection& consumables);
    void Describe(Engine::Fields& fields) override { fields("titleText", titleText)("slots", slots); }
};

class LobbyView final : public TopBarView {
public:
    Engine::Ref<LobbyPartyPreview> partyPreview;
    Engine::Ref<LobbyLoadout> missileLoadout, enhancementLoadout, countermeasureLoadout;
    Engine::Ref<Engine::Button> gameModeButton, startButton, cancelButton, shareButton, leaveButton;
    Engine::Ref<Engine::Text> gameModeText, gameModeHintText, partyIdText;
    /// The party's code, for others to join by.
    Engine::Ref<Engine::Entity> partyToast;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    std::vector<std::string> OnboardingSteps() const override;
    void Describe(Engine::Fields& fields) override;
};

/// Between the hangar and a match: the player and his party choose what they fly and take along, and start.
class LobbyViewController final : public TopBarViewControllerImplementation<LobbyView> {
public:
    LobbyViewController(const ScreenServices& services, GameplayInitializer& gameplayInitializer);

    /// By its code, or by an invitation's link.
    void JoinParty(const std::string& partyId);

    Engine::Event<> OnStartMatchOffline, OnStartMatchOnline;

private:
    void Present() override;
    void HandleBackClick() override;
    void HandleStartClicked();
    void HandleCancelClicked();
    void ChooseGameMode();
    void StartMatchOffline();
    void StartMatchOnline();
    void HandlePartyCacheUpdated(const MetagamePartyCache& party);
    void ShowGameMode();
    void ShowLoadouts();
    template <class Push>
    void ShowSearch(const Push& push);
    void ShowMessage(std::string_view key);

    GameplayInitializer& gameplayInitializer;
    LobbyPartyPreviewController& partyPreview;
    Engine::Ref<MatchmakingViewController> search;
    /// Of the search for a match.
    std::string region;
    /// A match is on its way, or the player's party waits for the others.
    bool starting = false;
};

}  // namespace Stratolance
