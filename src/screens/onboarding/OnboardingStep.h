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

/// One thing that a new player learns between matches. A step waits for its kind of screen, shows something there when
/// its turn has come, and is completed for good once the player has done it. Its name is the name of its class.
class OnboardingStep : public Engine::Object {
public:
    using CompletedCallback = std::function<void(OnboardingStep&, bool)>;

    const std::string& Name() const { return name; }
    bool Initialized() const { return initialized; }
    void Setup(Stratolance::OnboardingController& onboardingController, CompletedCallback completedCallback);
    void SetStepCompletedCallback(CompletedCallback value) { stepCompleted = std::move(value); }

    /// Called before a screen that lists the step is shown, and when that screen is dismissed.
    virtual void RegisterViewCallbacks(ViewController& viewController) { (void)viewController; }
    virtual void UnregisterViewCallbacks(ViewController& viewController) { (void)viewController; }
    /// Removes what the step shows and reports that it is completed.
    virtual void Completed();
    virtual void Clear() {}
    /// For developers: shows the step at once, whatever the player has done before.
    virtual void ForceExecution() {}
    /// Undoes what the step has changed, without completing it.
    virtual void Skip() {}

    /// Creates a step of the class with that name. Null if there is no such class.
    static std::unique_ptr<OnboardingStep> Make(const std::string& name);
    using Maker = std::unique_ptr<OnboardingStep> (*)();
    static void Register(const std::type_info& type, Maker make);

protected:
    Stratolance::OnboardingController& OnboardingController() const { return *onboardingController; }
    bool HasCompleted(std::string_view step) const;
    /// True if the player has played a match against others. Practice doesn't count.
    bool HasBattled() const;
    /// Returns the highlight around a button or another part of a screen. It stays on until it is switched off.
    static ButtonHighlight& HighlightOf(Engine::Component& part);
    /// Draws an entity above dialogs and their dark overlay.
    static void RaiseAboveDialogs(Engine::Entity& entity);
    /// Draws all highlights of a screen above dialogs, or puts them back to their normal place.
    static void RaiseHighlights(const View& view, bool raised);

private:
    std::string name;
    Stratolance::OnboardingController* onboardingController = nullptr;
    CompletedCallback stepCompleted;
    bool initialized = false;
};

/// When a step begins: before its screen is filled, or afterwards.
enum class StepStart { BeforePresent, AfterPresent };

/// Base of the steps that wait for one class of screen.
template <class Screen>
class ScreenStep : public OnboardingStep {
public:
    void RegisterViewCallbacks(ViewController& viewController) override {
        Release();
        screen = dynamic_cast<Screen*>(&viewController);
        if (!screen) return;
        auto& event = start == StepStart::BeforePresent ? screen->BeforePresent : screen->AfterPresent;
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
    explicit ScreenStep(StepStart start = StepStart::AfterPresent) : start(start) {}

    /// Called when the screen is shown. Overrides call ShowSoon if it is the step's turn.
    virtual void ExecuteStep() = 0;
    /// Subscribes to other events that matter to the step, even while its screen is closed. Keep the subscriptions in
    /// listening.
    virtual void Listen() {}
    /// Calls ExecuteStep when the given step is completed, if this step's screen is open.
    void ListenFor(std::string prerequisite);
    /// Completes this step when the given step is completed.
    void ListenForEnd(std::string lastStep);
    /// Shows what the step teaches. ShowSoon calls it at the end of the frame, once no popup is open on the screen or,
    /// if it is a tab, on the screen that holds it.
    virtual void Show() = 0;
    void ShowSoon();
    /// Highlights the back button of a screen with a top bar, because the player has nothing left to do there.
    void LightWayBack();
    /// Opens a dialog on the screen. Each speaker says one line; the last speaker also says all further lines.
    DialogViewController& Speak(std::vector<DialogCharacterType> speakers, std::vector<std::string> messages);
    /// Opens a dialog and completes the step when it is closed.
    void Say(std::vector<DialogCharacterType> speakers, std::vector<std::string> messages);
    /// Shows the instructions one after another, then runs the action.
    void Instruct(DialogCharacterType speaker, std::vector<DialogInstruction> instructions,
                  std::function<void()> afterwards);
    /// Shows each message in a box of its own, then completes the step. The highlight appears with the last message and
    /// stays on.
    void Instruct(DialogCharacterType speaker, const std::vector<std::string>& messages, ButtonHighlight& highlight);
    /// Entity at whose position the box for a message of Instruct appears. Null for the usual position.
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

    /// Keeps the highlights in the right order whenever a screen or popup opens or closes.
    void WatchCovering();
    /// Draws the highlights above a dialog on this screen, but below any other screen or popup that covers it. A popup
    /// may have been opened by this tab, by another one or by the screen that holds them.
    void OrderHighlights();

    /// The instructions that are being shown, if any.
    std::weak_ptr<InstructionsController> speaking;
    StepStart start;
    Engine::Subscription presentation;
    Engine::Subscriptions covering;
};

/// Registers step classes, so that OnboardingStep::Make finds them by their names:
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
