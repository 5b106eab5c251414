#pragma once

#include "screens/clans/JoinClanViewController.h"
#include "screens/hangar/HangarViewController.h"
#include "screens/onboarding/ScreenStep.h"

namespace Stratolance {

/// Base of the steps that hide most of the hangar's widgets, so that new players see the one button that matters.
class HangarStep : public ScreenStep<HangarViewController> {
protected:
    using ScreenStep::ScreenStep;
    virtual Engine::Button& Target() const { return *screen->View()->battleButton->button; }
    Engine::Entity* DialogPlace(size_t) const override { return screen->View()->DialogTransformCenter.Get(); }
    /// Hides the widgets that the player doesn't need yet, or shows them again.
    virtual void SetViews(bool visible) { screen->View()->SetViewsForOnboardingHighlightBattleStep(visible); }
    void Focus() {
        if (screen && screen->View()) SetViews(false);
    }
    /// Removes the lootboxes from the hangar's shelf, because they are explained after the first battle.
    static void ClearShelf();
    void Skip() override;
};

/// Greets the player in the hangar.
class IntroductionStep final : public HangarStep {
public:
    IntroductionStep() : HangarStep(StepStart::BeforePresent) {}

private:
    void SetViews(bool visible) override { screen->View()->SetViewsForIntroductionStep(visible); }
    void ExecuteStep() override;
    void Show() override;
    /// Moves the dialog's dark overlay to the hangar and fades it out there. Meanwhile the popup for the player's name
    /// fades in with its own dark background, so that the screen doesn't turn bright in between.
    void LeaveDark(Engine::CanvasGroup& overlay) const;
};

/// Asks new players for their name.
class ChangeNameStep final : public HangarStep {
    void SetViews(bool visible) override { screen->View()->SetViewsForIntroductionStep(visible); }
    void Listen() override { ListenFor("IntroductionStep"); }
    void ExecuteStep() override;
    void Show() override;
    void Skip() override;
};

/// Explains where battles begin.
class HighlightBattleInstructionsStep final : public HangarStep {
    void Listen() override { ListenFor("IntroductionStep"); }
    void ExecuteStep() override;
    void Show() override;
};

/// Highlights the battle button until the player has begun their first battle.
class HighlightBattleStep final : public HangarStep {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
};

/// Explains where aircraft are upgraded, once the player has opened their first lootbox.
class HighlightWorkshopInstructionsStep final : public HangarStep {
    Engine::Button& Target() const override { return *screen->View()->workshopButton; }
    void SetViews(bool visible) override { screen->View()->SetViewsForOnboardingHighlightWorkshopStep(visible); }
    void ExecuteStep() override;
    void Show() override;
};

/// Highlights the workshop button until the player has claimed their first upgrade.
class HighlightWorkshopStep final : public HangarStep {
    Engine::Button& Target() const override { return *screen->View()->workshopButton; }
    void SetViews(bool visible) override { screen->View()->SetViewsForOnboardingHighlightWorkshopStep(visible); }
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
};

/// Sends the player into their second battle, once their aircraft is upgraded.
class HighlightSecondBattleInstructionsStep final : public HangarStep {
    void SetViews(bool visible) override { screen->View()->SetViewsForOnboardingHighlightSecondBattleStep(visible); }
    void Listen() override { ListenFor("HighlightClaimUpgradeStep"); }
    void ExecuteStep() override;
    void Show() override;
};
class HighlightSecondBattleStep final : public HangarStep {
    void SetViews(bool visible) override { screen->View()->SetViewsForOnboardingHighlightSecondBattleStep(visible); }
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
};

/// Highlights the squadron button once the player's rank is high enough to join a squadron and they have opened their
/// first lootbox and claimed their first upgrade. Shown on every visit to the hangar until the player has seen the
/// screen for joining. Until then, no reminders are shown.
class HighlightSquadronStep final : public HangarStep {
public:
    HighlightSquadronStep() : HangarStep(StepStart::BeforePresent) {}

private:
    Engine::Button& Target() const override { return *screen->View()->squadronButton; }
    void SetViews(bool visible) override { screen->View()->SetViewsForOnboardingHighlightSquadronStep(visible); }
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;

    /// True if the step has begun on this visit to the hangar, so that it doesn't begin twice.
    bool showing = false;
};

/// Explains squadrons at the first visit to the screen for joining one.
class SquadronIntroductionStep final : public ScreenStep<JoinClanViewController> {
    void ExecuteStep() override;
    void Show() override;
};

/// Tells the player that the onboarding between matches is complete.
class MetagameOnboardingCompletedStep final : public HangarStep {
public:
    MetagameOnboardingCompletedStep() : HangarStep(StepStart::BeforePresent) {}

private:
    void ExecuteStep() override;
    void Show() override;
};

}  // namespace Stratolance
