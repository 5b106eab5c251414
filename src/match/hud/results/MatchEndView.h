#pragma once

#include "data/economy/SimpleReward.h"
#include "match/control/records/MatchRewards.h"
#include "match/hud/results/CinematicPlayerTags.h"
#include "match/hud/results/MatchResultsView.h"
#include "match/hud/results/MatchRewardsPanel.h"
#include "ui/framework/RegularView.h"

namespace Stratolance::Match {

/// The screens after a match: its best player, the top three, the results, and the player's rewards. The view only
/// displays them; its owner credits the rewards.
class MatchEndView final : public RegularView {
public:
    /// Raised when the player leaves the last screen.
    Engine::Event<> OnContinueClick;

    MatchEndView() { fadesIn = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    /// Prepares all screens for the result of a match. Call it before the other functions.
    void SetupResultsViews(const ResultSources& sources, bool isOnline, std::string_view playerId,
                           const std::vector<Team>& winnerTeam, const MatchResult& matchResult);
    /// Panel with the player's rewards. The view's owner fills it.
    MatchRewardsPanel& Rewards() const { return *rewardsContainer; }
    void ShowMvpView();
    void ShowOstrelView();

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    static constexpr float TagInterval = 0.5f;

    void Continue();
    void SwitchFace();
    Engine::Routine ShowTopThree();

    Engine::Ref<CinematicPlayerTagsView> mvpView;
    Engine::Ref<OstrelView> ostrelView;
    Engine::Ref<MatchResultsView> matchResultsView;
    Engine::Ref<MatchRewardsPanel> rewardsContainer;
    bool isOnlineMatch = false;
    Engine::Subscriptions inputs;
};

}  // namespace Stratolance::Match
