#include "screens/onboarding/steps/StoreSteps.h"

#include "metagame/store/MetagameStoreCache.h"

namespace Stratolance {

static const RegisterSteps<HighlightStoreStep, ClickFreeItemStep> registered;

void HighlightStoreStep::Listen() {
    listening += OnboardingController().OnboardingStepCompleted.Subscribe([this](const std::string&) {
        if (screen) ExecuteStep();
    });
    listening += OnboardingController().Caches().store->OnFreeItemClaimed.Subscribe([this] { Completed(); });
}

void HighlightStoreStep::ExecuteStep() {
    if (!HasCompleted("HighlightClaimUpgradeStep")) return;
    HasBattled() ? Completed() : ShowSoon();
}

void HighlightStoreStep::Show() {
    Focus();
    HighlightOf(Target()).SetActive(true);
}

void HighlightStoreStep::Completed() {
    Skip();
    HangarStep::Completed();
}

void ClickFreeItemStep::Listen() {
    listening += OnboardingController().Caches().store->OnFreeItemClaimed.Subscribe([this] { Completed(); });
}

void ClickFreeItemStep::ExecuteStep() {
    const auto& item = OnboardingController().Caches().store->FreeItem();
    if (HasCompleted("HighlightStoreStep") || HasBattled() || (item && item->claimed)) return Completed();
    if (item) ShowSoon();
}

}  // namespace Stratolance
