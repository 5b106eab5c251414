#include "screens/onboarding/steps/HangarSteps.h"

#include "core/badges/BadgeSystem.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "data/RemoteConfigCollection.h"
#include "data/social/ClanData.h"
#include "engine/ui/Layout.h"
#include "libs/installation/GDPRHelper.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "screens/hangar/scene/HangarController.h"
#include "screens/profile/ChangeNameViewController.h"
#include "screens/reminders/ReminderController.h"

namespace Stratolance {

const RegisterSteps<IntroductionStep, ChangeNameStep, HighlightBattleInstructionsStep, HighlightBattleStep,
                    HighlightWorkshopInstructionsStep, HighlightWorkshopStep, HighlightSecondBattleInstructionsStep,
                    HighlightSecondBattleStep, HighlightSquadronStep, SquadronIntroductionStep,
                    MetagameOnboardingCompletedStep>
    registered;

// HangarStep

void HangarStep::ClearShelf() {
    HangarController* hangar = HangarController::Find();
    if (!hangar || !hangar->LootboxInventory) return;
    hangar->LootboxInventory->ClearLootboxSlots();
    hangar->LootboxInventory->UnsubscribeFromSlots();
}

void HangarStep::Skip() {
    if (!screen || !screen->View()) return;
    HighlightOf(Target()).SetActive(false);
    SetViews(true);
}

// IntroductionStep

void IntroductionStep::ExecuteStep() {
    // What this hides comes back on the way into the first battle, so don't do it after that. On a server of friends,
    // new players count as having fought.
    if (!HasCompleted("FirstBattleStep")) Focus();
    ShowSoon();
}

void IntroductionStep::Show() {
    if (!HasCompleted("FirstBattleStep")) ClearShelf();
    // Wait until the player was asked for their consent.
    if (Dravo::GDPRHelper::ShouldAskForConsent()) return ShowSoon();
    DialogViewController& dialog = Speak({DialogCharacterType::ViperUnknown}, {"tutorialIntroductionStepDialog1"});
    using Fade = DialogViewController::FadeBehaviour;
    dialog.SetOverlayFadeBehaviour(Fade::FadeAnimation, Fade::NoFade);
    dialog.WhenClosed([this, &dialog] {
        if (screen && screen->Canvas()) LeaveDark(dialog.View()->OverlayCanvasGroup());
        Completed();
    });
}

void IntroductionStep::LeaveDark(Engine::CanvasGroup& overlay) const {
    constexpr float PopupFadeIn = 0.45f;
    Engine::Entity& dark = overlay.Owner();
    dark.SetParent(&screen->Canvas()->Owner());
    dark.GetOrAdd<Engine::LayoutElement>().ignoreLayout = true;
    Engine::Fade(overlay, 0, PopupFadeIn).SetEase(Engine::Ease::InQuad).OnComplete([&dark] { dark.Destroy(); });
}

// ChangeNameStep

void ChangeNameStep::ExecuteStep() {
    if (OnboardingController().Caches().player->NameChanges() > 0) return Completed();
    if (!HasCompleted("IntroductionStep")) return;
    // What this hides comes back on the way into the first battle, so don't do it after that.
    if (!HasCompleted("FirstBattleStep")) Focus();
    ShowSoon();
}

void ChangeNameStep::Show() {
    if (!HasCompleted("FirstBattleStep")) ClearShelf();
    auto popup = OnboardingController().ViewFactory().CreateChangeNameViewController();
    listening += popup->AfterDismiss.Subscribe([this] {
        // If another screen has replaced the hangar, such as for an invitation, the game asks again.
        if (!screen->Dismissed()) Completed();
    });
    screen->PresentViewController(std::move(popup));
}

void ChangeNameStep::Skip() {
    EnvPlayerPrefs::HasShownChangeName = true;
}

// The way into the first battle

void HighlightBattleInstructionsStep::ExecuteStep() {
    if (HasCompleted("FirstBattleStep")) return Completed();
    if (!HasCompleted("IntroductionStep")) return;
    // Until the player has chosen a name, ChangeNameStep hides the battle button, too.
    if (HasCompleted("ChangeNameStep")) Focus();
    ShowSoon();
}

void HighlightBattleInstructionsStep::Show() {
    Focus();
    ClearShelf();
    Instruct(DialogCharacterType::ViperKnownWithoutHelmet, {"tutorialHighlightBattleInstructionsStepDialog1"},
             HighlightOf(Target()));
}

void HighlightBattleStep::Listen() {
    ListenFor("HighlightBattleInstructionsStep");
    // FirstBattleStep is completed in the lobby, when the hangar is closed.
    ListenForEnd("FirstBattleStep");
}

void HighlightBattleStep::ExecuteStep() {
    if (HasCompleted("FirstBattleStep")) return Completed();
    if (!HasCompleted("HighlightBattleInstructionsStep")) return;
    Focus();
    ShowSoon();
}

void HighlightBattleStep::Show() {
    ClearShelf();
    HighlightOf(Target()).SetActive(true);
}

// The way into the workshop

static constexpr const char* UpgradeClaimed = "HighlightClaimUpgradeStep";

void HighlightWorkshopInstructionsStep::ExecuteStep() {
    if (HasCompleted(UpgradeClaimed)) return Completed();
    // The player can open the box before their first battle. Until then, they need the battle button, which this hides.
    if (!HasCompleted("FirstBattleStep")) return;
    // If the player left right after opening the box, its step may not have been completed.
    const bool boxOpened = HasCompleted("HighlightUnlockTutorialLootboxStep") ||
                           !OnboardingController().Caches().lootboxes->PlayerHasTutorialLootbox();
    if (boxOpened) ShowSoon();
}

void HighlightWorkshopInstructionsStep::Show() {
    Focus();
    Instruct(DialogCharacterType::AdmiralX, {"tutorialHighlightWorkshopInstructionsStepDialog1"},
             HighlightOf(Target()));
}

void HighlightWorkshopStep::Listen() {
    ListenFor("HighlightWorkshopInstructionsStep");
    listening += OnboardingController().Caches().pendingDeliveries->OnDeliveryClaimed.Subscribe(
        [this](const std::string& itemType) {
            if (itemType == "AircraftUpgrade") Completed();
        });
}

void HighlightWorkshopStep::ExecuteStep() {
    if (HasCompleted(UpgradeClaimed)) return Completed();
    if (HasCompleted("FirstBattleStep") && HasCompleted("HighlightWorkshopInstructionsStep")) ShowSoon();
}

void HighlightWorkshopStep::Show() {
    const MetagameCacheCollection& caches = OnboardingController().Caches();
    const MetagamePendingDelivery* delivery =
        caches.pendingDeliveries->GetAircraftPendingDelivery(caches.aircrafts->SelectedAircraftId());
    // The player needs the other widgets, above all the battle button, if their upgrade takes long, if they have bought
    // one for another aircraft, or if they have to earn coins first.
    const bool needsOthers = delivery ? delivery->TimeRemaining() > Engine::TimeSpan::FromMinutes(1)
                                      : HasCompleted("HighlightPurchaseUpgradeStep") ||
                                            BadgeSystem::Instance()->GetBadgeNumber(BadgeType::UpgradeAvailable) == 0;
    SetViews(needsOthers);
    HighlightOf(Target()).SetActive(true);
}

void HighlightWorkshopStep::Completed() {
    Skip();
    HangarStep::Completed();
}

// The second battle

void HighlightSecondBattleInstructionsStep::ExecuteStep() {
    if (!HasCompleted(UpgradeClaimed)) return;
    if (HasBattled() || HasCompleted("SecondBattleStep")) return Completed();
    Focus();
    ShowSoon();
}

void HighlightSecondBattleInstructionsStep::Show() {
    Instruct(DialogCharacterType::AdmiralX, {"tutorialHighlightSecondBattleInstructionsStepDialog1"},
             HighlightOf(Target()));
}

void HighlightSecondBattleStep::Listen() {
    ListenFor("HighlightSecondBattleInstructionsStep");
    ListenForEnd("SecondBattleStep");
}

void HighlightSecondBattleStep::ExecuteStep() {
    if (!HasCompleted("HighlightSecondBattleInstructionsStep")) return;
    if (HasBattled() || HasCompleted("SecondBattleStep")) return Completed();
    Focus();
    ShowSoon();
}

void HighlightSecondBattleStep::Show() {
    HighlightOf(Target()).SetActive(true);
}

// Squadrons

static bool MayJoinSquadron(const OnboardingController& onboarding) {
    return onboarding.Caches().player->HasEnoughRank(
        onboarding.ConfigCollection().Clans().JoinClanConfig().minRankIndex);
}

void HighlightSquadronStep::Listen() {
    showing = false;
    // Any completed step may make it this one's turn.
    listening +=
        OnboardingController().OnboardingStepCompleted.Subscribe([this](const std::string&) { ExecuteStep(); });
}

void HighlightSquadronStep::ExecuteStep() {
    if (OnboardingController().Caches().player->HasClan() || HasCompleted("SquadronIntroductionStep")) {
        return Completed();
    }
    // Before that, the steps that lead to the lootboxes and to the workshop hide the squadron button.
    if (!HasCompleted("HighlightLootboxStep") || !HasCompleted(UpgradeClaimed)) return;
    if (!screen || !MayJoinSquadron(OnboardingController()) || std::exchange(showing, true)) return;
    OnboardingController().Reminders().PauseReminders();
    ShowSoon();
}

void HighlightSquadronStep::Show() {
    Focus();
    HighlightOf(Target()).SetActive(true);
    Speak({DialogCharacterType::AdmiralX}, {"tutorialHighlightSquadronStepDialog1"});
}

void HighlightSquadronStep::Completed() {
    Skip();
    HangarStep::Completed();
    OnboardingController().Reminders().UnPauseReminders();
}

void SquadronIntroductionStep::ExecuteStep() {
    if (OnboardingController().Caches().player->HasClan()) return Completed();
    if (MayJoinSquadron(OnboardingController())) ShowSoon();
}

void SquadronIntroductionStep::Show() {
    Say({DialogCharacterType::AdmiralX},
        {"tutorialSquadronIntroductionStepDialog1", "tutorialSquadronIntroductionStepDialog2",
         "tutorialSquadronIntroductionStepDialog3"});
}

// MetagameOnboardingCompletedStep

void MetagameOnboardingCompletedStep::ExecuteStep() {
    if (HasBattled()) return Completed();
    if (HasCompleted("HighlightQuestsStep")) ShowSoon();
}

void MetagameOnboardingCompletedStep::Show() {
    Speak({DialogCharacterType::AdmiralX},
          {"tutorialOnboardingCompletedStepDialog1", "tutorialOnboardingCompletedStepDialog2"})
        .WhenClosed([this] {
            if (screen && screen->View()) HighlightOf(Target()).SetActive(true);
            Completed();
        });
}

}  // namespace Stratolance
