/*
 * Draws the piggy bank for the popup where it is opened and for the widget that leads to it, and
 * fills the popup that explains the rates. The first two turn the bank's state and filling into
 * icons, colours and visible parts, and store a full bank's deadline in expiresAt, from which
 * OnFixedStep renews the countdown. Everything but the countdown stays as it was last set, so
 * SetupView and Setup have to run again whenever the bank changes. Clicks are only passed on as
 * events; what they lead to is decided by the listeners.
 */
#include "screens/store/IAPPiggyBankView.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/LocalizationUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/game/IAPPiggyBankData.h"
#include "engine/base/Humanizer.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/TakesPayment.h"
#include "engine/ui/text/ContentText.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"
#include "metagame/piggybank/MetagameIAPPiggyBankCache.h"

namespace Stratolance {
namespace {

using Dravo::LocalizationManager;

const Engine::RegisterComponents<IAPPiggyBankView, IAPPiggyBankWidget, IAPPiggyBankFeatureInfoView> registered;

std::string WithPiggyIcon(const std::string& icon, int64_t amount) {
    return icon + " " + FormatUtils::FormatInteger(amount);
}

// Stops at zero once the end has passed: a deadline 5 seconds ago gives no time left rather than
// minus 5 seconds.
Engine::TimeSpan LeftUntil(Engine::DateTime end) {
    return std::max(end - AppDateTime::UtcNow(), Engine::TimeSpan());
}

/// Moves a mark along the progress bar. share is measured from the bar's start, which is on the right in languages that
/// are read from right to left.
void MoveAlongBar(Engine::RectTransform& mark, float share, float width) {
    // Only x changes; the mark keeps its own y and z. With a width of 400 and a share of 0.25, x
    // becomes 100, or 400 * (1 - 0.25) = 300 if the language is read from the right.
    const Engine::Vector3 place = mark.Owner().LocalPosition();
    mark.Owner().SetLocalPosition(
        {width * (Engine::ReadsFromRight(mark.GetWorld()) ? 1 - share : share), place.y, place.z});
}

}  // namespace

// IAPPiggyBankView

void IAPPiggyBankView::Describe(Engine::Fields& fields) {
    RegularView::Describe(fields);
    fields("iconEmpty", iconEmpty)("iconPartiallyEmpty", iconPartiallyEmpty)("iconPartiallyFull", iconPartiallyFull);
    fields("iconFull", iconFull)("inputBlocker", inputBlocker)("closeButton", closeButton)("backdrop", backdrop);
    fields("level", level)("piggyRenderIcon", piggyRenderIcon)("hardCurrencyBubble", hardCurrencyBubble);
    fields("hardCurrencyBubbleText", hardCurrencyBubbleText)("pointsMinObject", pointsMinObject);
    fields("pointsMinReachedObject", pointsMinReachedObject)("pointsMinText", pointsMinText);
    fields("pointsMaxObject", pointsMaxObject)("pointsMaxReachedObject", pointsMaxReachedObject);
    fields("pointsMaxText", pointsMaxText)("progressBarBgRect", progressBarBgRect)("progressBarFill", progressBarFill);
    fields("infoPanelButton", infoPanelButton)("emptyPiggyBottomPanel", emptyPiggyBottomPanel);
    fields("partiallyFullPiggyBottomPanel", partiallyFullPiggyBottomPanel);
    fields("partiallyFullPiggyCountdownText", partiallyFullPiggyCountdownText);
    fields("fullPiggyBottomPanel", fullPiggyBottomPanel)("fullPiggyCountdownText", fullPiggyCountdownText);
    fields("fullPiggyLastChanceBottomPanel", fullPiggyLastChanceBottomPanel);
    fields("fullPiggyLastChanceRejectButton", fullPiggyLastChanceRejectButton)("purchaseButtons", purchaseButtons);
}

void IAPPiggyBankView::OnCreate() {
    infoPanelButton->OnClick.Add([this] { OnInfoButton(); });
    // The purchase buttons all raise the same event, so a listener can't tell which of them was
    // pressed.
    for (auto& button : purchaseButtons) button->OnClick.Add([this] { OnPurchase(); });
}

void IAPPiggyBankView::SetupView(const MetagameIAPPiggyBank& bank, const IAPPiggyBankConfig& bankConfig,
                                 int expirationSeconds, const std::string& bankPrice) {
    using State = IAPPiggyBankState;
    // The states must keep the values 0 to 3 in the order Empty, PartiallyEmpty, PartiallyFull,
    // Full, because they serve as an index into icons and are compared with >= below.
    const State state = bank.GetState(bankConfig);
    const float filling = bank.GetBankFilling(bankConfig), width = progressBarBgRect->Width();
    level->SetText(CapitalText("levelX", bank.level));
    const std::string dogTag = TextUtils::GetIconMesh(TextUtils::IconDogTag);
    pointsMinText->SetText(WithPiggyIcon(dogTag, bankConfig.pointsMinAmount));
    pointsMaxText->SetText(WithPiggyIcon(dogTag, bankConfig.pointsMaxAmount));
    hardCurrencyBubbleText->SetText(
        WithPiggyIcon(TextUtils::GetCurrencyIcon("hard"), bank.GetCurrentPrize(bankConfig)));

    // The fill has to grow from the same side as the marks, which MoveAlongBar mirrors for these
    // languages.
    if (Engine::ReadsFromRight(GetWorld())) progressBarFill->SetFill(Engine::Image::Fill::Left);
    progressBarFill->SetFillAmount(filling);
    MoveAlongBar(*hardCurrencyBubble, filling, width);
    // The mark sits at the minimum's share of the maximum: 250 of 1000 points gives 0.25. The
    // casts keep the fraction that integer division would drop, and a maximum of 0 counts as 1,
    // which avoids a division by zero.
    MoveAlongBar(*pointsMinObject, float(bankConfig.pointsMinAmount) / float(std::max(bankConfig.pointsMaxAmount, 1)),
                 width);
    MoveAlongBar(*pointsMaxObject, 1, width);

    const Engine::Sprite icons[] = {iconEmpty, iconPartiallyEmpty, iconPartiallyFull, iconFull};
    piggyRenderIcon->SetPicture(icons[int(state)]);
    // The same view is set up again when the bank changes. Without this reset, a bank that isn't
    // full would go on counting down to the deadline of the one before it.
    expiresAt.reset();
    // With 3600 seconds allowed, a bank that was full at 12:00 gets the deadline 13:00, so at
    // 13:01 it is expired. If fullAt is missing, there is no deadline and the bank isn't treated
    // as expired.
    if (state == State::Full && bank.fullAt) expiresAt = bank.fullAt->AddSeconds(expirationSeconds);
    const bool expired = expiresAt && *expiresAt < AppDateTime::UtcNow();
    // Exactly one of the four panels is active. Only a full bank can be expired, so that flag
    // merely chooses between the last two.
    emptyPiggyBottomPanel->SetActive(state == State::Empty || state == State::PartiallyEmpty);
    partiallyFullPiggyBottomPanel->SetActive(state == State::PartiallyFull);
    fullPiggyBottomPanel->SetActive(state == State::Full && !expired);
    fullPiggyLastChanceBottomPanel->SetActive(state == State::Full && expired);
    // An empty sku means that the bank is free, which has its own wording.
    partiallyFullPiggyCountdownText->SetText(LocalizationManager::GetLocalizedString(
        bankConfig.sku.empty() ? "iapPiggyBankPartiallyFullTipFree" : "iapPiggyBankPartiallyFullTip",
        bankConfig.hardCurrencyPrizeMax, bankPrice));

    constexpr float Faint = 0.25f;
    pointsMinReachedObject->SetActive(state >= State::PartiallyFull);
    pointsMaxReachedObject->SetActive(state == State::Full);
    // An amount stays at a quarter of its opacity until the bank's state shows that it has been
    // reached.
    pointsMinText->SetColor(Engine::Color::White.WithAlpha(state >= State::PartiallyFull ? 1 : Faint));
    pointsMaxText->SetColor(Engine::Color::White.WithAlpha(state == State::Full ? 1 : Faint));
    for (auto& button : purchaseButtons) {
        button->SetCaption(bankPrice);
        button->Owner().SetActive(state >= State::PartiallyFull);
        // Set at each refresh in both directions, since a free bank may be followed by one that
        // costs money.
        Engine::TakesPayment::Set(*button, !bankConfig.sku.empty());
    }
    fullPiggyLastChanceRejectButton->Owner().SetActive(expired);
    // Closing the popup empties an expired bank. Players don't expect that from the cross or a click beside the popup,
    // so both are disabled. The popup also opens by itself, so it ignores input for a moment: players may still be
    // pressing a key to close the page before it.
    if (expired && closeButton->Owner().ActiveSelf()) Engine::InterfaceInput::Of(GetWorld()).LetSettle(Owner());
    // The condition above reads the cross's visibility to notice that the bank has only now been
    // shown as expired, so the cross must be hidden after it. Later refreshes find it hidden and
    // don't hold up input again.
    closeButton->Owner().SetActive(!expired);
    backdrop->SetInteractable(!expired);
    // Fills in the countdown at once, so that the panel doesn't show an old text until the next
    // step.
    UpdateTimeLeft();
}

void IAPPiggyBankView::OnFixedStep() {
    UpdateTimeLeft();
}

void IAPPiggyBankView::UpdateTimeLeft() {
    if (!expiresAt) return;
    fullPiggyCountdownText->SetText(LocalizationManager::GetLocalizedString(
        "offerEndsIn",
        TextUtils::GetIconMesh(TextUtils::IconClock) + " " + FormatUtils::TimeSpanShort(LeftUntil(*expiresAt))));
}

// IAPPiggyBankWidget

void IAPPiggyBankWidget::Describe(Engine::Fields& fields) {
    fields("iconEmpty", iconEmpty)("iconPartiallyEmpty", iconPartiallyEmpty)("iconPartiallyFull", iconPartiallyFull);
    fields("iconFull", iconFull)("colorBlue", colorBlue)("colorGold", colorGold)("button", button)("icon", icon);
    fields("borderGlow", borderGlow)("progressBar", progressBar)("progressBarFill", progressBarFill);
    fields("amountText", amountText)("getNowText", getNowText)("timerCountdownText", timerCountdownText);
}

void IAPPiggyBankWidget::OnCreate() {
    button->OnClick.Add([this] { OnClick(); });
}

void IAPPiggyBankWidget::Setup(const MetagameIAPPiggyBank& bank, const IAPPiggyBankConfig& bankConfig,
                               int expirationSeconds) {
    using State = IAPPiggyBankState;
    const State state = bank.GetState(bankConfig);
    // A bank can be opened from PartiallyFull on. The glow and the call to open it appear at that
    // point in blue, and turn gold when the bank is full.
    const bool full = state == State::Full, enough = state >= State::PartiallyFull;
    progressBarFill->SetFillAmount(bank.GetBankFilling(bankConfig));
    amountText->SetText(WithPiggyIcon(TextUtils::GetCurrencyIcon("hard"), bank.GetCurrentPrize(bankConfig)));
    const Engine::Sprite icons[] = {iconEmpty, iconPartiallyEmpty, iconPartiallyFull, iconFull};
    icon->SetPicture(icons[int(state)]);
    borderGlow->Owner().SetActive(enough);
    borderGlow->SetColor(full ? colorGold : colorBlue);
    progressBar->SetActive(!full);
    getNowText->Owner().SetActive(enough);
    getNowText->SetColor(full ? colorGold : colorBlue);
    // Stops the countdown of an earlier bank, as OnFixedStep runs for as long as a deadline is
    // stored.
    expiresAt.reset();
    if (full && bank.fullAt) expiresAt = bank.fullAt->AddSeconds(expirationSeconds);
    timerCountdownText->Owner().SetActive(full);
    // Comes last, so that a widget hidden by ShopShortcuts appears with its new content.
    Owner().SetActive(true);
}

void IAPPiggyBankWidget::OnFixedStep() {
    // Two units at most are shown: with 1 day, 3 hours and 20 minutes left, the minutes are
    // dropped.
    if (!expiresAt) return;
    // The button is too narrow for whole words.
    timerCountdownText->SetText(
        Engine::Humanize(LeftUntil(*expiresAt), FormatUtils::LocalCultureInfo(),
                         {.precision = 2, .largest = Engine::TimeUnit::Day, .separator = " ", .abbreviated = true}));
}

// IAPPiggyBankFeatureInfoView

void IAPPiggyBankFeatureInfoView::Describe(Engine::Fields& fields) {
    RegularView::Describe(fields);
    fields("closeButton", closeButton)("backdrop", backdrop)("explanation1Text", explanation1Text);
    fields("explanation2Text", explanation2Text)("explanation3Text", explanation3Text);
}

void IAPPiggyBankFeatureInfoView::Setup(int xpRate, int diamondRate) {
    explanation1Text->SetText(LocalizationManager::GetLocalizedString("iapPiggyBankFeatureExplain1", xpRate));
    // The rate is needed twice: to pick the key with the right plural form and as the number
    // within the text.
    explanation2Text->SetText(LocalizationManager::GetLocalizedString(
        LocalizationUtils::GetKeyPluralized("iapPiggyBankFeatureExplain2", diamondRate), diamondRate));
    explanation3Text->SetText(LocalizationManager::GetLocalizedString("iapPiggyBankFeatureExplain3"));
}

}  // namespace Stratolance
