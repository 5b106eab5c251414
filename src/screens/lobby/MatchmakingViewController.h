#pragma once

#include "engine/base/Time.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/widgets/TipsView.h"

namespace protos {
class MatchAwaitPush;
class MatchFoundPush;
class MatchLocalPush;
}  // namespace protos

namespace Stratolance {

class GameplayInitializer;
class TipsCollection;

class MatchmakingView final : public RegularView {
public:
    Engine::Ref<Engine::Entity> waitingView, errorView;
    Engine::Ref<TipsView> tipsView;
    Engine::Ref<Engine::Text> estimatedTimeText, timerText;
    Engine::Ref<Engine::Button> cancelButton, backButton;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void SetError(bool error);
    void SetEstimatedTime(Engine::TimeSpan time);

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    float timer = 0;
};

/// Covers the lobby while the server searches for a match, and loads the match once it is found.
class MatchmakingViewController final : public ViewControllerImplementation<MatchmakingView>, ScreenServices {
public:
    MatchmakingViewController(const ScreenServices& services, TipsCollection& tips,
                              GameplayInitializer& gameplayInitializer, std::string gameMode, std::string region);

    /// Shows how long the search for opponents will probably take.
    void Setup(const protos::MatchAwaitPush& push);
    /// Starts a match that runs locally, after a short wait. Also called if a search ends with such a match.
    void Setup(const protos::MatchLocalPush& push);
    /// Joins a match that the server has found.
    void Setup(const protos::MatchFoundPush& push) { HandleMatchFound(push); }

    /// Cancels the search and closes the screen. Does nothing if a match was found.
    void Back() override;

private:
    void Present() override;
    void Dismiss() override;
    void HandleMatchFound(const protos::MatchFoundPush& push);
    void Fail();
    void GiveUp();
    /// Shows an error and cancels the search on the server, which might otherwise find a match and take the player's
    /// fuel.
    void Abandon();
    /// Sends the request to the analytics. Does nothing if the search continues with another kind of match.
    void Report(bool online, const protos::MatchAwaitPush* push, Engine::TimeSpan timeEstimate);
    Engine::TimeSpan Elapsed() const;
    Engine::Routine BeginLater(protos::MatchLocalPush push, float seconds);

    TipsCollection& tips;
    GameplayInitializer& gameplayInitializer;
    const std::string gameMode, region;
    /// True if the match takes fuel.
    const bool consumeEnergy;
    const std::string analyticsInteractionId;
    const double startedAt;
    Engine::RoutineHandle waiting;
    bool failed = false, found = false, givenUp = false;
};

}  // namespace Stratolance
