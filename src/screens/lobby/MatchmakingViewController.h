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

/// Stands on the lobby while the server looks for a match, and leads into the one that it finds.
class MatchmakingViewController final : public ViewControllerImplementation<MatchmakingView>, ScreenServices {
public:
    MatchmakingViewController(const ScreenServices& services, TipsCollection& tips,
                              GameplayInitializer& gameplayInitializer, std::string gameMode, std::string region);

    /// It searches for opponents.
    void Setup(const protos::MatchAwaitPush& push);
    /// The match runs on this machine, and begins after a while. May follow a search.
    void Setup(const protos::MatchLocalPush& push);
    /// The match waits for him already.
    void Setup(const protos::MatchFoundPush& push) { HandleMatchFound(push); }

    /// For those who don't see it: how long it has lasted and will last, or that it has failed.
    std::string Progress() const;
    /// Gives the search up.
    void Back() override;

private:
    void Present() override;
    void Dismiss() override;
    void HandleMatchFound(const protos::MatchFoundPush& push);
    void Fail();
    void GiveUp();
    /// It fails here, but the server may have found a match, and taken his fuel for it.
    void Abandon();
    void Report(bool online, const protos::MatchAwaitPush* push, Engine::TimeSpan timeEstimate) const;
    Engine::TimeSpan Elapsed() const;
    Engine::Routine BeginLater(protos::MatchLocalPush push, float seconds);

    TipsCollection& tips;
    GameplayInitializer& gameplayInitializer;
    const std::string gameMode, region;
    /// Whether the match costs energy.
    const bool consumeEnergy;
    const std::string analyticsInteractionId;
    const double startedAt;
    Engine::RoutineHandle waiting;
    bool failed = false, found = false, givenUp = false;
};

}  // namespace Stratolance
