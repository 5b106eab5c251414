#pragma once

#include "screens/clans/JoinClanViewController.h"
#include "screens/hangar/HangarViewController.h"
#include "screens/onboarding/ScreenStep.h"

namespace Stratolance {

/// Base of the steps that take everything else away, so that newcomers see the one button that matters.
class HangarStep : public ScreenStep<HangarViewController> {
protected:
    using ScreenStep::ScreenStep;
    virtual Engine::Button& Target() const { return *screen->View()->battleButton->button; }
    Engine::Entity* DialogPlace(size_t) const override { return screen->View()->DialogTransformCenter.Get(); }
    /// Hides what isn't needed yet, or brings it back.
    virtual void SetViews(bool visible) { screen->View()->SetViewsForOnboardingHighlightBattleStep(visible); }
    void Focus() {
        if (screen && screen->View()) SetViews(false);
    }
    /// Boxes are explained after the first battle.
    static void ClearShelf();
    void Skip() override;
};

/// The first words in the hangar.
class IntroductionStep final : public HangarStep {
public:
    IntroductionStep() : HangarStep(true) {}

private:
    void SetViews(bool visible) override { screen->View()->SetViewsForIntroductionStep(visible); }
    void ExecuteStep() override;
    void Show() override;
};

/// Asks who has just come for his name.
class ChangeNameStep final : public HangarStep {
    void SetViews(bool visible) override { screen->View()->SetViewsForIntroductionStep(visible); }
    void Listen() override { ListenFor("IntroductionStep"); }
    void ExecuteStep() override;
    void Show() override;
    void Skip() override;
};

/// Says where battles begin.
class HighlightBattleInstructionsStep final : public HangarStep {
    void Listen() override { ListenFor("IntroductionStep"); }
    void ExecuteStep() override;
    void Show() override;
};

/// Points there until the player has begun his first one.
class HighlightBattleStep final : public HangarStep {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
};

/// Says where aircraft are improved, once the first box was opened.
class HighlightWorkshopInstructionsStep final : public HangarStep {
    Engine::Button& Target() const override { return *screen->View()->workshopButton; }
    void SetViews(bool visible) override { screen->View()->SetViewsForOnboardingHighlightWorkshopStep(visible); }
    void ExecuteStep() override;
    void Show() override;
};

/// Points there until the first improvement has arrived.
class HighlightWorkshopStep final : public HangarStep {
    Engine::Button& Target() const override { return *screen->View()->workshopButton; }
    void SetViews(bool visible) override { screen->View()->SetViewsForOnboardingHighlightWorkshopStep(visible); }
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
};

/// The second battle, once the aircraft is better.
class HighlightSecondBattleInstructionsStep final : public HangarStep {
    void SetViews(bool visible) override { screen->View()->SetViewsForOnboardingHighlightSecondBattleStep(visible); }
    void Listen() override { ListenFor("HighlightStoreStep"); }
    void ExecuteStep() override;
    void Show() override;
};
class HighlightSecondBattleStep final : public HangarStep {
    void SetViews(bool visible) override { screen->View()->SetViewsForOnboardingHighlightSecondBattleStep(visible); }
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
};

/// Once the player knows where his rank brings him more: squadrons. It comes back until he has been there.
class HighlightSquadronStep final : public HangarStep {
public:
    HighlightSquadronStep() : HangarStep(true) {}

private:
    Engine::Button& Target() const override { return *screen->View()->squadronButton; }
    void SetViews(bool visible) override { screen->View()->SetViewsForOnboardingHighlightSquadronStep(visible); }
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;

    /// It waits for its turn, or somebody speaks.
    bool showing = false;
};

/// What they are, at the first visit of the screen that leads into one.
class SquadronIntroductionStep final : public ScreenStep<JoinClanViewController> {
    void ExecuteStep() override;
    void Show() override;
};

/// Nothing more to learn.
class MetagameOnboardingCompletedStep final : public HangarStep {
public:
    MetagameOnboardingCompletedStep() : HangarStep(true) {}

private:
    void ExecuteStep() override;
    void Show() override;
};

}  // namespace Stratolance
