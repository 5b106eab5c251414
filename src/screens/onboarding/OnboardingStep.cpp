/*
 * Provides what the onboarding steps have in common: creation by class name, the report of
 * completion, and highlights around parts of a screen. RegisterSteps objects fill the table of
 * makers; Make later looks a name up there and stores it in the new step. Setup has to run before
 * HasCompleted or HasBattled, because both reach the player's cache through the controller that it
 * stores. HighlightOf gives a new highlight a canvas of its own, whose sorting RaiseHighlights
 * then switches on and off.
 */
#include "screens/onboarding/OnboardingStep.h"

#include <map>

#include "engine/base/TypeName.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ViewMaker.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "screens/onboarding/OnboardingController.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

/// Functions that create steps, by class name. Filled before main runs.
static std::map<std::string, OnboardingStep::Maker, std::less<>>& StepClasses() {
    // Built on the first call, so a RegisterSteps object in any source file can add to it during
    // static initialization, whatever the order of the files.
    static std::map<std::string, OnboardingStep::Maker, std::less<>> classes;
    return classes;
}

void OnboardingStep::Register(const std::type_info& type, Maker make) {
    StepClasses()[Engine::TypeName(type)] = make;
}

std::unique_ptr<OnboardingStep> OnboardingStep::Make(const std::string& name) {
    auto found = StepClasses().find(name);
    if (found == StepClasses().end()) return nullptr;
    auto step = found->second();
    step->name = name;
    return step;
}

void OnboardingStep::Setup(Stratolance::OnboardingController& controller, CompletedCallback completed) {
    initialized = true;
    onboardingController = &controller;
    stepCompleted = std::move(completed);
}

void OnboardingStep::Completed() {
    if (stepCompleted) stepCompleted(*this, true);
}

bool OnboardingStep::HasCompleted(std::string_view step) const {
    return onboardingController->Caches().player->HasCompletedOnboardingStep(step);
}

bool OnboardingStep::HasBattled() const {
    return onboardingController->Caches().player->TotalBattles() > 0;
}

ButtonHighlight& OnboardingStep::HighlightOf(Engine::Component& part) {
    // A highlight that already exists below the part is reused, so repeated calls don't stack
    // several around one button.
    if (auto known = part.Owner().GetInChildren<ButtonHighlight>(true)) {
        known->Setup("");
        return *known;
    }
    Engine::Entity& entity = Engine::Entity::Create("Highlight", &part.Owner());
    entity.SetActive(false);
    entity.GetOrAdd<Engine::LayoutElement>().ignoreLayout = true;
    Engine::RectTransform& place = Engine::RectTransform::Of(entity);
    place.Fill(-10);
    auto& highlight = entity.Add<ButtonHighlight>();
    Engine::ViewMaker(highlight, place).Make();
    highlight.Setup("");
    RaiseAboveDialogs(entity);
    return highlight;
}

// The order is relative to the outermost canvas around the parent: 10 there gives 14 here, and no
// canvas at all gives 4. The entity must have a parent.
void OnboardingStep::RaiseAboveDialogs(Engine::Entity& entity) {
    constexpr int AboveDialog = 4;
    const Engine::Canvas* below = Engine::RectTransform::Of(*entity.Parent()).GetCanvas();
    auto& canvas = entity.GetOrAdd<Engine::Canvas>();
    canvas.SetReceivesPointers(false);
    canvas.SetOverridesSorting(true);
    canvas.SetSortingOrder((below ? below->Outermost().SortingOrder() : 0) + AboveDialog);
}

void OnboardingStep::RaiseHighlights(const View& view, bool raised) {
    // The widgets of a tab belong to the layout of the screen that holds it.
    const auto* tab = dynamic_cast<const AttachableView*>(&view);
    const Engine::Entity& widgets = tab && tab->BaseObject() ? *tab->BaseObject() : view.Owner();
    for (ButtonHighlight* highlight : widgets.GetAllInChildren<ButtonHighlight>(true)) {
        // Only the override is switched. The sorting order from RaiseAboveDialogs isn't touched
        // here.
        if (auto* canvas = highlight->Get<Engine::Canvas>()) canvas->SetOverridesSorting(raised);
    }
}

}  // namespace Stratolance
