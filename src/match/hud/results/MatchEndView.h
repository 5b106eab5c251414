#pragma once

#include "data/economy/SimpleReward.h"
#include "match/control/records/MatchRewards.h"
#include "match/hud/results/CinematicPlayerTags.h"
#include "match/hud/results/MatchResultsView.h"
#include "match/hud/results/MatchRewardsPanel.h"
#include "ui/framework/RegularView.h"

namespace Stratolance::Match {

/// What follows a match: its best player, the three best, the results, and what the player has earned. It only shows;
/// whoever owns it credits the rewards.
class MatchEndView final : public RegularView {
public:
    /// The player is done.
    Engine::Event<> OnContinueClick;

    MatchEndView() { fadesIn = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    /// First, for every match.
    void SetupResultsViews(const ResultSources& sources, bool isOnline, std::string_view playerId,
                           const std::vector<Team>& winnerTeam, const MatchResult& matchResult);
    /// What the player gets to see of his rewards.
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
