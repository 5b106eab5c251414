/*
 * Holds the hangar's widgets and switches them on and off, while the controller fills them with
 * data. It also names the onboarding steps and reminders that belong to this screen. The
 * onboarding methods work in pairs of calls: false hides what a step doesn't need, and true brings
 * the same widgets back. Several of them write to the same buttons, so the last call decides what
 * is visible.
 */
#include "screens/hangar/HangarView.h"

#include "screens/common/EventUtils.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<UpdateWidgetView, HangarView> registered;
}

// The base class adds the fields of the top bar. Every Ref in the header has an entry here; add
// one for each new member.
void HangarView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("aircraftNameText", aircraftNameText)("aircraftInfoText", aircraftInfoText);
    fields("nextRankButton", nextRankButton)("nextRankImage", nextRankImage)("nextRankText", nextRankText);
    fields("leagueButton", leagueButton)("leagueView", leagueView);
    fields("leftBarPanel", leftBarPanel)("storeButton", storeButton)("workshopButton", workshopButton);
    fields("inventoryButton", inventoryButton)("squadronButton", squadronButton);
    fields("storeBadge", storeBadge)("workshopBadge", workshopBadge)("squadronBadge", squadronBadge);
    fields("battlePassWidget", battlePassWidget);
    fields("workshopButtonEventOverlay", workshopButtonEventOverlay)("workshopButtonTagText", workshopButtonTagText);
    fields("leaderboardButton", leaderboardButton)("leaderboardOstrel", leaderboardOstrel);
    fields("communityShortcutsWidget", communityShortcutsWidget)("questsWidgetView", questsWidgetView);
    fields("rightEventsWidgetGroup", rightEventsWidgetGroup)("eventsWidget", eventsWidget);
    fields("updateWidget", updateWidget);
    fields("stratoCupWidget", stratoCupWidget)("stratoConquestWidget", stratoConquestWidget);
    fields("arenaWidgetView", arenaWidgetView)("armsRaceWidgetView", armsRaceWidgetView);
    fields("rightWidgetsContainer", rightWidgetsContainer)("offersWidget", offersWidget);
    fields("shopShortcuts", shopShortcuts);
    fields("clanWarsWidget", clanWarsWidget)("partyWidget", partyWidget);
    fields("screenshotButton", screenshotButton);
    fields("lootboxButton", lootboxButton)("battleButton", battleButton);
    fields("DialogTransformCenter", DialogTransformCenter)("DialogTransformTopRight", DialogTransformTopRight);
}

// Each instructions step stands directly before the step that highlights the same thing.
// HighlightSquadronStep has no instructions, and comes after the step that completes the
// onboarding. These are plain strings, so the compiler doesn't notice a misspelt name.
std::vector<std::string> HangarView::OnboardingSteps() const {
    return {"IntroductionStep",
            "ChangeNameStep",
            "HighlightLootboxInstructionsStep",
            "HighlightLootboxStep",
            "HighlightBattleInstructionsStep",
            "HighlightBattleStep",
            "HighlightWorkshopInstructionsStep",
            "HighlightWorkshopStep",
            "HighlightSecondBattleInstructionsStep",
            "HighlightSecondBattleStep",
            "HighlightQuestsInstructionsStep",
            "HighlightQuestsStep",
            "MetagameOnboardingCompletedStep",
            "HighlightSquadronStep"};
}

std::vector<std::string> HangarView::Reminders() const {
    return {"GdprReminder",
            "LeagueChangeReminder",
            "RatingReminder",
            "AccountSyncReminder",
            "FirstPurchaseBonusReminder",
            "OfferReminder",
            "DailyLoginRewardReminder",
            "EventJetRushReminder",
            "EventBattleRushReminder",
            "EventSupplyRushReminder",
            "DivAduzReminder",
            "NewNewsContentReminder"};
}

// An event that is configured but not running counts as no event. The old tag text then stays in
// place, unseen, because it is part of the tag that is only needed with the overlay.
void HangarView::SetEventTags(const std::optional<JetRushConfig>& jetRush) {
    const bool isOn = jetRush && jetRush->IsAvailable();
    workshopButtonEventOverlay->SetActive(isOn);
    if (isOn) workshopButtonTagText->SetText(EventUtils::GetCompactJetRushTagText(jetRush));
}

// Shared by six of the step methods below, so a widget added here disappears in all of those
// steps.
void HangarView::SetSideWidgetsVisible(bool visible) {
    leaderboardButton->Owner().SetActive(visible);
    rightWidgetsContainer->SetActive(visible);
    rightEventsWidgetGroup->SetActive(visible);
    questsWidgetView->Owner().SetActive(visible);
    communityShortcutsWidget->Owner().SetActive(visible);
    inventoryButton->Owner().SetActive(visible);
    squadronButton->Owner().SetActive(visible);
}

// The barest state: in addition to the side widgets, the four main buttons go too.
void HangarView::SetViewsForIntroductionStep(bool visible) {
    SetSideWidgetsVisible(visible);
    battleButton->Owner().SetActive(visible);
    storeButton->Owner().SetActive(visible);
    workshopButton->Owner().SetActive(visible);
    lootboxButton->Owner().SetActive(visible);
}

void HangarView::SetViewsForOpenChestMenuStep(bool visible) {
    SetSideWidgetsVisible(visible);
    // The party widget's own active flag tells whether there is a party, because
    // HangarPartyWidget::Setup sets it from HasParty(). So false hides the button without a party,
    // but leaves it visible with one.
    battleButton->Owner().SetActive(visible || partyWidget->Owner().ActiveSelf());
    storeButton->Owner().SetActive(visible);
    workshopButton->Owner().SetActive(visible);
}

void HangarView::SetViewsForOnboardingHighlightBattleStep(bool visible) {
    SetSideWidgetsVisible(visible);
    leftBarPanel->SetActive(visible);
    storeButton->Owner().SetActive(visible);
    workshopButton->Owner().SetActive(visible);
    // Doesn't depend on visible: this step is about the battle button, which an earlier step may
    // have hidden.
    battleButton->Owner().SetActive(true);
}

// Leaves the battle and workshop buttons as they are, so their state comes from whichever call set
// them last.
void HangarView::SetViewsForOnboardingHighlightSecondBattleStep(bool visible) {
    SetSideWidgetsVisible(visible);
    leftBarPanel->SetActive(visible);
    storeButton->Owner().SetActive(visible);
}

// The store button isn't touched, because it is the one that this step points to.
void HangarView::SetViewsForOnboardingHighlightStoreStep(bool visible) {
    SetSideWidgetsVisible(visible);
    battleButton->Owner().SetActive(visible);
}

// The workshop button is left alone for the same reason, and the battle button follows the party
// as in the lootbox step.
void HangarView::SetViewsForOnboardingHighlightWorkshopStep(bool visible) {
    SetSideWidgetsVisible(visible);
    battleButton->Owner().SetActive(visible || partyWidget->Owner().ActiveSelf());
    storeButton->Owner().SetActive(visible);
}

void HangarView::SetViewsForOnboardingHighlightSquadronStep(bool visible) {
    leaderboardButton->Owner().SetActive(visible);
}

}  // namespace Stratolance
