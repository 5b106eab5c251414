#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/ui/Control.h"
#include "screens/onboarding/InstructionsController.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {

class DialogViewController;
class OnboardingController;

/// One thing that a newcomer learns between matches. It waits on a kind of screen until it is its turn, shows something
/// and reports when the player has done it; that counts for good. Named after its class.
class OnboardingStep : public Engine::Object {
public:
    using CompletedCallback = std::function<void(OnboardingStep&, bool)>;

    const std::string& Name() const { return name; }
    bool Initialized() const { return initialized; }
    void Setup(Stratolance::OnboardingController& onboardingController, CompletedCallback completedCallback);
    void SetStepCompletedCallback(CompletedCallback value) { stepCompleted = std::move(value); }

    /// A screen that lists the step is about to be shown, or was taken away.
    virtual void RegisterViewCallbacks(ViewController& viewController) { (void)viewController; }
    virtual void UnregisterViewCallbacks(ViewController& viewController) { (void)viewController; }
    /// Undoes what it shows, and reports.
    virtual void Completed();
    virtual void Clear() {}
    /// Shows it at once, whatever the player has done before. For developers.
    virtual void ForceExecution() {}
    /// Undoes what it has changed, without a word.
    virtual void Skip() {}

    /// A new one of the class of that name; null when there is none.
    static std::unique_ptr<OnboardingStep> Make(const std::string& name);
    using Maker = std::unique_ptr<OnboardingStep> (*)();
    static void Register(const std::type_info& type, Maker make);

protected:
    Stratolance::OnboardingController& OnboardingController() const { return *onboardingController; }
    bool HasCompleted(std::string_view step) const;
    /// Against others: practice doesn't count.
    bool HasBattled() const;
    /// Around a button or another part of a screen, on until it is switched off.
    static ButtonHighlight& HighlightOf(Engine::Component& part);
    /// Seen also while somebody speaks of it and all else is dark.
    static void RaiseAboveDialogs(Engine::Entity& entity);
    /// All highlights of a screen.
    static void RaiseHighlights(const View& view, bool raised);

private:
    std::string name;
    Stratolance::OnboardingController* onboardingController = nullptr;
    CompletedCallback stepCompleted;
    bool initialized = false;
};

/// Base of those that wait on one class of screen.
template <class Screen>
class ScreenStep : public OnboardingStep {
public:
    void RegisterViewCallbacks(ViewController& viewController) override {
        Release();
        screen = dynamic_cast<Screen*>(&viewController);
        if (!screen) return;
        auto& event = beforePresent ? screen->BeforePresent : screen->AfterPresent;
        presentation = event.Subscribe([this] { ExecuteStep(); });
        WatchCovering();
        listening.Clear();
        Listen();
    }
    void UnregisterViewCallbacks(ViewController&) override { Release(); }
    void Completed() override {
        Release();
        listening.Clear();
        OnboardingStep::Completed();
    }
    void ForceExecution() override;

protected:
    /// Whether it is asked before the screen is filled.
    explicit ScreenStep(bool beforePresent = false) : beforePresent(beforePresent) {}

    /// The screen is there: is it the step's turn?
    virtual void ExecuteStep() = 0;
    /// To what else it waits for, also while the screen is away.
    virtual void Listen() {}
    /// The end of another step makes it this one's turn, if its screen is there.
    void ListenFor(std::string prerequisite);
    /// The end of another step is this one's too.
    void ListenForEnd(std::string lastStep);
    /// Runs when the present frame is over and nothing stands on the screen.
    virtual void Show() = 0;
    void ShowSoon();
    /// Out of a screen with a top bar, where nothing is left to do.
    void LightWayBack();
    /// Says something in front of the screen.
    DialogViewController& Speak(std::vector<DialogCharacterType> speakers, std::vector<std::string> messages);
    /// The same; the step is over when it was said.
    void Say(std::vector<DialogCharacterType> speakers, std::vector<std::string> messages);
    /// One box after another, then the action.
    void Instruct(DialogCharacterType speaker, std::vector<DialogInstruction> instructions,
                  std::function<void()> afterwards);
    /// One box each, while something is highlighted. It keeps that, and the step is over.
    void Instruct(DialogCharacterType speaker, const std::vector<std::string>& messages, ButtonHighlight& highlight);
    /// Where the box of such a message stands; null for its usual place.
    virtual Engine::Entity* DialogPlace(size_t message) const { return (void)message, nullptr; }

    Engine::Ref<Screen> screen;
    Engine::Subscriptions listening;

private:
    void Release() {
        presentation.Reset();
        covering.Clear();
        speaking.reset();
        screen = nullptr;
    }
    Engine::Routine WaitAndShow();

    /// Highlights stand above dialogues, but mustn't show through another screen.
    void WatchCovering();

    /// While its boxes are on the screen.
    std::weak_ptr<InstructionsController> speaking;
    bool beforePresent;
    Engine::Subscription presentation;
    Engine::Subscriptions covering;
};

/// Enters step classes under their names:
///     static const RegisterSteps<IntroductionStep, HighlightBattleStep> registeredSteps;
template <class... Steps>
struct RegisterSteps {
    RegisterSteps() {
        (OnboardingStep::Register(typeid(Steps),
                                  []() -> std::unique_ptr<OnboardingStep> { return std::make_unique<Steps>(); }),
         ...);
    }
};

}  // namespace Stratolance
