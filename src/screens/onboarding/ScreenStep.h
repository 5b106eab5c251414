/*
 * Carries a step from the opening of its screen to its completion. ExecuteStep of a derived class
 * decides whether it is the step's turn and can call ShowSoon, which waits until nothing is open
 * on the screen and then calls Show. Show can speak through Say or Instruct, whose final callback
 * may lead to Completed. Closing the screen sets screen to null, so code that runs later, such as
 * the waiting routine, has to check it again.
 */
#pragma once

#include "engine/base/TypeName.h"
#include "engine/ui/Canvas.h"
#include "libs/logging/Logger.h"
#include "screens/ViewControllerFactory.h"
#include "screens/onboarding/DialogViewController.h"
#include "screens/onboarding/OnboardingController.h"
#include "screens/onboarding/OnboardingStep.h"
#include "ui/framework/Framework.h"
#include "ui/framework/SceneWireframe.h"

/// Definitions of ScreenStep's member functions. Only files that define steps include them.
namespace Stratolance {

// Closing a controller changes what is on top just as opening one does, so AfterDismiss of each
// opened controller is watched too. Release clears covering and thereby ends all of this.
template <class Screen>
void ScreenStep<Screen>::WatchCovering() {
    covering += Framework::Current().OnPresented.Subscribe([this](ViewController& opened) {
        OrderHighlights();
        covering += opened.AfterDismiss.Subscribe([this] { OrderHighlights(); });
    });
}

template <class Screen>
void ScreenStep<Screen>::OrderHighlights() {
    if (!screen || !screen->View()) return;
    ViewController& page = screen->ScreenAround();
    ViewController* top = &page.TopPresentedViewController();
    // A dialog doesn't count as a cover; the screen under it does. With a dialog on this page, top
    // becomes the page and the highlights are raised. With a dialog on a popup, top becomes the
    // popup and they are lowered.
    if (dynamic_cast<DialogViewController*>(top)) top = &top->ParentViewController()->ScreenAround();
    RaiseHighlights(*screen->View(), top == &page);
}

template <class Screen>
Engine::Routine ScreenStep<Screen>::WaitAndShow() {
    co_await Engine::EndOfFrame{};
    // A null screen ends the wait too, so the routine doesn't linger after the step has let go of
    // its screen. The check after the wait then skips Show.
    auto free = [this] { return !screen || !screen->ScreenAround().IsPresentingViewController(); };
    co_await Engine::Until{free};
    if (screen && screen->View()) Show();
}

template <class Screen>
void ScreenStep<Screen>::ShowSoon() {
    OnboardingController().StartRoutine(WaitAndShow());
}

template <class Screen>
void ScreenStep<Screen>::LightWayBack() {
    if (!screen || !screen->View()) return;
    ButtonHighlight& highlight = HighlightOf(screen->View()->topBar->BackButton());
    highlight.SetActive(true);
    // The highlight outlives the step, which would otherwise lower it when a popup opens, such as that of the reward.
    if (auto* canvas = highlight.Get<Engine::Canvas>()) canvas->SetOverridesSorting(false);
}

// Bypasses RegisterViewCallbacks and ExecuteStep: it sets screen itself and skips the step's
// conditions. The cast gives null if the current screen is of another class.
template <class Screen>
void ScreenStep<Screen>::ForceExecution() {
    screen = dynamic_cast<Screen*>(OnboardingController().Wireframe().CurrentViewController());
    if (screen) return ShowSoon();
    Logger::LogError("Current View Controller must be " + Engine::TypeName(typeid(Screen)));
}

template <class Screen>
void ScreenStep<Screen>::ListenFor(std::string prerequisite) {
    listening += OnboardingController().OnboardingStepCompleted.Subscribe(
        [this, prerequisite = std::move(prerequisite)](const std::string& name) {
            if (screen && name == prerequisite) ExecuteStep();
        });
}

template <class Screen>
void ScreenStep<Screen>::ListenForEnd(std::string lastStep) {
    listening += OnboardingController().OnboardingStepCompleted.Subscribe(
        [this, lastStep = std::move(lastStep)](const std::string& name) {
            if (name == lastStep) Completed();
        });
}

template <class Screen>
DialogViewController& ScreenStep<Screen>::Speak(std::vector<DialogCharacterType> speakers,
                                                std::vector<std::string> messages) {
    using Fade = DialogViewController::FadeBehaviour;
    // speakers must not be empty: its first entry creates the dialog, and the whole list then sets
    // the order of speakers.
    auto dialog =
        OnboardingController().ViewFactory().CreateDialogViewController(speakers.front(), std::move(messages));
    DialogViewController& box = *dialog;
    box.SetCharacterArrayOrder(std::move(speakers));
    screen->PresentViewController(std::move(dialog));
    box.SetOverlayFadeBehaviour(Fade::FadeAnimation, Fade::FadeAnimation);
    box.StartDialog(nullptr);
    return box;
}

template <class Screen>
void ScreenStep<Screen>::Say(std::vector<DialogCharacterType> speakers, std::vector<std::string> messages) {
    Speak(std::move(speakers), std::move(messages)).WhenClosed([this] { Completed(); });
}

template <class Screen>
void ScreenStep<Screen>::Instruct(DialogCharacterType speaker, std::vector<DialogInstruction> instructions,
                                  std::function<void()> afterwards) {
    // The step can be started twice, by the screen and by the end of another step.
    if (!speaking.expired()) return;
    auto controller = std::make_shared<InstructionsController>(*screen, OnboardingController().ViewFactory());
    speaking = controller;
    controller->SetupInstructions(speaker, std::move(instructions));
    // Subscribed before the start, so that the end can't be missed. Completed drops the
    // subscription along with the rest of listening.
    listening += controller->OnFinishedInstructions.Subscribe(std::move(afterwards));
    controller->StartInstructions();
}

template <class Screen>
void ScreenStep<Screen>::Instruct(DialogCharacterType speaker, const std::vector<std::string>& messages,
                                  ButtonHighlight& highlight) {
    // Three messages give instructions 0 to 2 with one message each, and only instruction 2 gets
    // the highlight. messages must not be empty, because back() needs an element.
    std::vector<DialogInstruction> instructions(messages.size());
    for (size_t i = 0; i < messages.size(); ++i) {
        instructions[i].dialogStrings = {messages[i]};
        instructions[i].dialogTransform = DialogPlace(i);
    }
    instructions.back().highlights = {&highlight};
    instructions.back().keepHighlightsAfterInstruction = true;
    Instruct(speaker, std::move(instructions), [this] { Completed(); });
}

}  // namespace Stratolance
