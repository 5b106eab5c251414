/*
 * Creates the onboarding steps named in a JSON list and connects them to the screens that ask for
 * them. Setup stores the services, builds the steps and then raises OnOnboardingControllerSetup.
 * When a screen is presented or dismissed, ProcessSteps passes over completed steps, sets up the
 * others on first use and registers or unregisters their callbacks. A finished step reports to
 * OnStepCompleted, which records it in the player cache. The skipping methods write to the same
 * cache, so it decides everywhere whether a step is still open.
 */
#include "screens/onboarding/OnboardingController.h"

#include <stdexcept>

#include "analytics/AnalyticsEvent.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "core/utilities/DataAssetWrapper.h"
#include "engine/world/EntityLoader.h"
#include "libs/logging/Logger.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/player/MetagamePlayerCache.h"

namespace Stratolance {

const Engine::RegisterComponents<OnboardingController> registered;
static const Engine::WorldLocal<Engine::Ref<OnboardingController>> onboardingInstance;

OnboardingController* OnboardingController::Instance() {
    return onboardingInstance->Get();
}

void OnboardingController::OnCreate() {
    *onboardingInstance = this;
}

void OnboardingController::Setup(const Services& given) {
    services.emplace(given);
    LoadOnboardingSteps();
    OnOnboardingControllerSetup();
}

void OnboardingController::LoadOnboardingSteps() {
    OnboardingData data;
    Engine::ReadJson(Engine::ContentJson("collections/onboarding"), data);
    for (const std::string& name : data.onboardingSteps) {
        // A name that is listed twice, or a second Setup, keeps the existing step and its state.
        if (GetOnboardingStep(name)) continue;
        auto step = OnboardingStep::Make(name);
        if (!step) {
            Logger::LogFatal("[OnboardingController] Registered step '" + name + "' has no corresponding type!");
            throw std::invalid_argument("Invalid onboarding step: type Stratolance.Onboarding.Steps." + name +
                                        " not found");
        }
        onboardingSteps.push_back(std::move(step));
    }
}

OnboardingStep* OnboardingController::GetOnboardingStep(std::string_view stepName) const {
    for (auto& step : onboardingSteps) {
        if (step->Name() == stepName) return step.get();
    }
    return nullptr;
}

// Screens

template <class Action>
void OnboardingController::ProcessSteps(ViewController& vc, Action action) {
    if (!services || !vc.View()) return;
    for (const std::string& name : vc.View()->OnboardingSteps()) {
        // This holds on dismissal too: a step completed while its screen was open gets no
        // UnregisterViewCallbacks from here.
        if (Caches().player->HasCompletedOnboardingStep(name)) continue;
        OnboardingStep* step = GetOnboardingStep(name);
        if (!step) {
            Logger::LogError("OnboardingController - Onboarding Step " + name + " not found");
            continue;
        }
        EnsureSetup(*step);
        action(*step);
    }
}

void OnboardingController::PresentSteps(ViewController& vc) {
    ProcessSteps(vc, [&vc](OnboardingStep& step) { step.RegisterViewCallbacks(vc); });
}

void OnboardingController::DismissSteps(ViewController& vc) {
    ProcessSteps(vc, [&vc](OnboardingStep& step) { step.UnregisterViewCallbacks(vc); });
}

// Steps are set up on first use, so code that calls a step must come through here first. Setup
// also installs the completion callback.
void OnboardingController::EnsureSetup(OnboardingStep& step) {
    if (step.Initialized()) return;
    step.Setup(*this, [this](OnboardingStep& done, bool invoke) { OnStepCompleted(done, invoke); });
}

void OnboardingController::OnStepCompleted(OnboardingStep& step, bool invokeStepCompleted) {
    const std::string& name = step.Name();
    // Analytics depends on the cache's answer, but the event below depends on the step's flag
    // alone.
    if (Caches().player->AddOnboardingStepCompleted(name)) {
        AnalyticsEvent("OnboardingStep-" + name)("StepName", name)("OnboardingType", "metagame").Send();
    }
    if (invokeStepCompleted) OnboardingStepCompleted(name);
}

// Skipping the onboarding

void OnboardingController::UpdateOnboardingVersion(bool oldUser) {
    // Must run before Setup, whose event triggers the skipping once the steps exist. An old
    // account with "2.1.0" or nothing stored skips, one with "2.2.0" doesn't, and a new account
    // just gets the version stored.
    if (oldUser) {
        oldOnboardingVersion = EnvPlayerPrefs::PlayerOnboardingVersion;
        if (oldOnboardingVersion != OnboardingVersion) {
            skipping = OnOnboardingControllerSetup.Subscribe([this] { SkipOnboarding(); });
        }
    }
    // Has to follow the comparison, which needs the previously stored value.
    EnvPlayerPrefs::PlayerOnboardingVersion = std::string(OnboardingVersion);
}

void OnboardingController::ResetOnboardingVersion() {
    EnvPlayerPrefs::PlayerOnboardingVersion = std::string();
}

bool OnboardingController::HasCompleted(const OnboardingStep& step) const {
    return Caches().player->HasCompletedOnboardingStep(step.Name());
}

// Calls Skip on all open steps before the first of them is marked as completed.
void OnboardingController::SkipOnboarding() {
    for (auto& step : onboardingSteps) {
        if (HasCompleted(*step)) continue;
        EnsureSetup(*step);
        step->Skip();
    }
    ForceCompleteOnboarding();
    StopAllRoutines();
}

void OnboardingController::ForceCompleteOnboarding() {
    for (auto& step : onboardingSteps) {
        if (!HasCompleted(*step)) {
            EnsureSetup(*step);
            // Without the callback, Completed doesn't reach OnStepCompleted, so neither analytics
            // nor OnboardingStepCompleted follows. It must be cleared after EnsureSetup, which
            // would install it again. The name is therefore recorded directly below.
            step->SetStepCompletedCallback({});
            step->Completed();
        }
        Caches().player->AddOnboardingStepCompleted(step->Name());
    }
    Caches().player->AddOnboardingStepCompleted("ForceFinishedOnboarding");
}

void OnboardingController::SkipOnboardingUntilCompletedStep() {
    for (auto& step : onboardingSteps) {
        if (!HasCompleted(*step)) {
            EnsureSetup(*step);
            step->Skip();
            step->SetStepCompletedCallback({});
            step->Completed();
        }
        Caches().player->AddOnboardingStepCompleted(step->Name());
        // The named step is itself completed before the loop ends. Later steps in the JSON order
        // stay open, so that order matters.
        if (step->Name() == "MetagameOnboardingCompletedStep") break;
    }
    StopAllRoutines();
}

void OnboardingController::Clear() {
    for (auto& step : onboardingSteps) step->Clear();
}

}  // namespace Stratolance
