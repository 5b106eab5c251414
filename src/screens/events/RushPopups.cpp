/*
 * Shows the popups for three kinds of rush event. The controllers read the end time and the
 * bonuses from their configuration and pass them to the view's Setup in Present. Each Setup first
 * calls SetEventEnd, which the views share through RushPopupView, and then shows just the bonuses
 * that the event really has. From then on OnFixedStep keeps the remaining time up to date. The
 * controllers use liveOpsInfo without a check, so it has to be set before Present and until
 * Dismiss.
 */
#include "screens/events/RushPopups.h"

#include "core/preferences/EnvPlayerPrefs.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "screens/common/EventUtils.h"
#include "screens/workshop/WorkshopViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<JetRushPopupView, BattleRushPopupView, SupplyRushPopupItem, SupplyRushPopupView>
    registered;

// Views

void RushPopupView::SetEventEnd(Engine::DateTime end) {
    eventEndTime = end;
    // Updates the text at once, so the popup doesn't show an old text until the next step.
    OnFixedStep();
}

void RushPopupView::OnFixedStep() {
    const Engine::TimeSpan left = eventEndTime - AppDateTime::UtcNow();
    // The exact end already counts as expired, so no countdown of zero appears.
    timeLeftText->SetText(left <= Engine::TimeSpan()
                              ? CapitalText("expired")
                              : TextUtils::GetIconMesh(TextUtils::IconClock) + " " + TimeText(left));
}

void JetRushPopupView::Describe(Engine::Fields& fields) {
    // The fields of the base class have to be described too, or its time text would be left out.
    RushPopupView::Describe(fields);
    fields("costPanel", costPanel)("timePanel", timePanel)("costDiscountText", costDiscountText);
    fields("timeReductionText", timeReductionText);
}

void JetRushPopupView::Setup(Engine::DateTime endTime, int costDiscount, int timeReduction) {
    SetEventEnd(endTime);
    // A panel is hidden below 1 percent. With a discount of 30 and a time reduction of 0 only the
    // cost panel shows; the text in the hidden panel is set all the same.
    costPanel->SetActive(costDiscount >= 1);
    timePanel->SetActive(timeReduction >= 1);
    const auto show = [](Engine::Text& text, const char* icon, int percentage) {
        constexpr int OffTextSize = 28;
        text.SetText(TextUtils::GetIconMesh(icon) + " " + EventUtils::DiscountText(percentage, OffTextSize));
    };
    show(*costDiscountText, TextUtils::IconSoft, costDiscount);
    show(*timeReductionText, TextUtils::IconTimeBoost, timeReduction);
}

void BattleRushPopupView::Describe(Engine::Fields& fields) {
    RushPopupView::Describe(fields);
    fields("xpBonus", xpBonus)("softBonus", softBonus)("plusSign", plusSign);
    fields("xpBonusText", xpBonusText)("softBonusText", softBonusText);
}

void BattleRushPopupView::Setup(Engine::DateTime endTime, int xpPercentage, int softPercentage) {
    SetEventEnd(endTime);
    xpBonusText->SetText(Engine::Format("{0}%", xpPercentage));
    softBonusText->SetText(Engine::Format("{0}%", softPercentage));
    xpBonus->SetActive(xpPercentage > 0);
    softBonus->SetActive(softPercentage > 0);
    // The plus sign joins two bonuses, so it needs both. With 50 percent XP and 0 percent coins,
    // "50%" stands alone.
    plusSign->SetActive(xpPercentage > 0 && softPercentage > 0);
}

void SupplyRushPopupItem::Setup(const LootboxBonuses& bonuses) {
    // The whole box disappears if the event improves nothing in it.
    Owner().SetActive(bonuses.soft > 0 || bonuses.hard > 0 || bonuses.items > 0);
    // The picture's name is made from the quality in lower case, so "Gold" gives
    // "icon-chest-gold".
    boxImage->SetPicture("icon-chest-" + Engine::ToLower(bonuses.quality));
    const auto show = [](Engine::Text& text, const std::string& icon, double share) {
        // Hides each bonus by itself, so a box with just one bonus shows one text.
        text.Owner().SetActive(share > 0);
        text.SetText(icon + "\n+" + FormatUtils::DecimalToPercentage(share) + "%");
    };
    show(*softBonusText, TextUtils::GetCurrencyIcon("soft"), bonuses.soft);
    show(*hardBonusText, TextUtils::GetCurrencyIcon("hard"), bonuses.hard);
    show(*itemsBonusText, TextUtils::GetIconMesh(TextUtils::IconItemsBonus), bonuses.items);
}

void SupplyRushPopupView::Describe(Engine::Fields& fields) {
    RushPopupView::Describe(fields);
    fields("bronzeItem", bronzeItem)("silverItem", silverItem)("goldItem", goldItem);
    fields("platinumItem", platinumItem)("diamondItem", diamondItem);
}

void SupplyRushPopupView::Setup(Engine::DateTime endTime, const SupplyRushMetadata& rush) {
    SetEventEnd(endTime);
    // Every box gets its bonuses, even if they are zero, because its own Setup decides whether it
    // is visible.
    bronzeItem->Setup(rush.Bronze());
    silverItem->Setup(rush.Silver());
    goldItem->Setup(rush.Gold());
    platinumItem->Setup(rush.Platinum());
    diamondItem->Setup(rush.Diamond());
}

// Controllers. Dismiss stores which event the player has seen, so that its popup doesn't open by itself again.

void JetRushPopupViewController::Present() {
    view->Setup(jetRushConfig.liveOpsInfo->GetExpiredAt(), jetRushConfig.metadata.CostDiscountPercentage(),
                jetRushConfig.metadata.TimeReductionPercentage());
    subscriptions += view->okButton->OnClick.Subscribe([this] {
        // The tab has to be set before the controller is presented, since the move leaves workshop
        // empty.
        auto workshop = factory.CreateWorkshopViewController();
        workshop->SetInitialTab(WorkshopView::TabUpgrades);
        wireframe.PresentViewController(std::move(workshop));
    });
    // Unlike in the other two popups, okButton isn't in this list, because it opens the workshop.
    CloseOnClick({view->closeButton, view->backdrop});
}

void JetRushPopupViewController::Dismiss() {
    // The start time serves as the mark of the event: a later rush with another start differs from
    // the stored value.
    EnvPlayerPrefs::JetRushPopupLastEventStartTimeDisplayed = jetRushConfig.liveOpsInfo->GetStartsAt().ToUnixSeconds();
}

void BattleRushPopupViewController::Present() {
    view->Setup(battleRushConfig.liveOpsInfo->GetExpiredAt(), battleRushConfig.metadata.XpPercentage(),
                battleRushConfig.metadata.SoftPercentage());
    CloseOnClick({view->okButton, view->closeButton, view->backdrop});
}

void BattleRushPopupViewController::Dismiss() {
    // Has a preference of its own, so dismissing this popup doesn't affect what is stored for the
    // other kinds of rush.
    EnvPlayerPrefs::BattleRushPopupLastEventStartTimeDisplayed =
        battleRushConfig.liveOpsInfo->GetStartsAt().ToUnixSeconds();
}

void SupplyRushPopupViewController::Present() {
    view->Setup(supplyRushConfig.liveOpsInfo->GetExpiredAt(), supplyRushConfig.metadata);
    CloseOnClick({view->okButton, view->closeButton, view->backdrop});
}

void SupplyRushPopupViewController::Dismiss() {
    EnvPlayerPrefs::SupplyRushPopupLastEventStartTimeDisplayed =
        supplyRushConfig.liveOpsInfo->GetStartsAt().ToUnixSeconds();
}

}  // namespace Stratolance
