/*
 * Fills one reward card and moves it between its locked, claimable, claimed and failed looks.
 * Setup clears the card first; SetupClaimedOverlay and then SetupLockState should follow, because
 * the highlight is derived from both of their flags. A click marks a claimable card as claimed at
 * once, before any reply, and ShowClaimResultOverlay or RestoreClaim later confirms or undoes
 * that.
 */
#include "screens/battlepass/BattlePassOfferItem.h"

#include "core/utilities/FormatUtils.h"
#include "engine/ui/Tween.h"

namespace Stratolance {

const Engine::RegisterComponents<BattlePassOfferItem> registered;

void BattlePassOfferItem::Describe(Engine::Fields& fields) {
    fields("clickableArea", clickableArea)("background", background)("itemImage", itemImage);
    fields("raritySprite", raritySprite)("lockIcon", lockIcon)("claimableHighlight", claimableHighlight);
    fields("tierBadge", tierBadge)("tierText", tierText)("itemAmount", itemAmount)("infoBubbleView", infoBubbleView);
    fields("claimedOverlayFeedback", claimedOverlayFeedback)("claimedMark", claimedMark);
    fields("failedToClaimOverlayFeedback", failedToClaimOverlayFeedback)("failedMark", failedMark);
}

void BattlePassOfferItem::OnCreate() {
    clickableArea->OnClick.Add([this] { HandleClick(); });
}

void BattlePassOfferItem::OnDisable() {
    infoBubbleView->Hide();
}

void BattlePassOfferItem::OnFrame() {
    const bool wanted = hasBubble && clickableArea->Pressed();
    // Compares first, so that SetActive is called only on a change and not on every frame.
    if (wanted != infoBubbleView->Owner().ActiveSelf()) infoBubbleView->Owner().SetActive(wanted);
}

void BattlePassOfferItem::Setup(const BattlePassOfferContent& content) {
    itemImage->SetPicture(content.picture);
    background->SetColor(content.background);
    itemAmount->SetText(FormatUtils::FormatInteger(content.amount));
    raritySprite->Owner().SetActive(!content.raritySprite.empty());
    raritySprite->SetPicture(content.raritySprite);
    tierBadge->Owner().SetActive(content.tier > 0);
    tierText->SetText(FormatUtils::DecimalToRoman(content.tier));
    hasBubble = !content.title.empty();
    infoBubbleView->SetTitle(content.title);
    infoBubbleView->SetMessage(content.message);
    if (content.message.empty()) infoBubbleView->ExpandTitle();
    // The card may still show the result of an earlier claim, so both overlays are reset. isLocked
    // keeps its old value until SetupLockState is called.
    failedToClaimOverlayFeedback->Owner().SetActive(false);
    SetupClaimedOverlay(false);
    lockIcon->Owner().SetActive(false);
    ShowHighlight(false);
}

void BattlePassOfferItem::SetupClaimedOverlay(bool claimed) {
    isClaimed = claimed;
    claimedOverlayFeedback->Owner().SetActive(claimed);
    // Starts the mark of an unclaimed card at zero, so that ShowClaimResultOverlay can grow it
    // from nothing. A card that is claimed already gets the full size without animation.
    claimedMark->Owner().SetLocalScale(claimed ? Engine::Vector3::One : Engine::Vector3::Zero);
}

void BattlePassOfferItem::SetupLockState(bool locked) {
    isLocked = locked;
    lockIcon->Owner().SetActive(locked);
    ShowHighlight(!isLocked && !isClaimed);
}

void BattlePassOfferItem::ShowHighlight(bool visible) {
    // The fade below loops forever, so it must be stopped before the card is hidden or a new fade
    // starts. It can stop anywhere between 0.35 and 1, hence the reset of alpha.
    Engine::KillTweens(*claimableHighlight);
    claimableHighlight->Owner().SetActive(visible);
    claimableHighlight->SetAlpha(1);
    if (visible) Engine::Fade(*claimableHighlight, 0.35f, 0.8f).SetLoops(-1, Engine::LoopType::Yoyo);
}

void BattlePassOfferItem::HandleClick() {
    const bool claimable = !isLocked && !isClaimed;
    if (claimable) {
        // Set before OnClick is raised, so that RestoreClaim or a result that arrives during the
        // event has the last word.
        isClaimed = true;
        ShowHighlight(false);
    }
    // Comes last, because the handler may change this card.
    OnClick();
}

void BattlePassOfferItem::RestoreClaim() {
    isClaimed = false;
    ShowHighlight(!isLocked);
}

void BattlePassOfferItem::ShowClaimResultOverlay(bool success) {
    // A failure clears the flag that HandleClick has set, which lets the next click count as a
    // claim again.
    isClaimed = success;
    ShowHighlight(false);
    Engine::CanvasGroup& overlay = success ? *claimedOverlayFeedback : *failedToClaimOverlayFeedback;
    Engine::KillTweens(overlay);
    overlay.SetAlpha(0);
    overlay.Owner().SetActive(true);
    Engine::Sequence fade;
    fade.Append(Engine::Fade(overlay, 1, 0.5f));
    if (!success) {
        // The failure overlay removes itself after about 3 seconds: 0.5 to appear, 2 to stay and
        // 0.5 to fade. The success overlay stays.
        fade.Wait(2).Append(Engine::Fade(overlay, 0, 0.5f)).Call([&overlay] { overlay.Owner().SetActive(false); });
    }
    Engine::Entity& mark = success ? claimedMark->Owner() : failedMark->Owner();
    // A separate sequence, so the mark grows to 1.1 and settles at 1 while the overlay is still
    // fading in.
    Engine::Sequence().Append(Engine::Scale(mark, 1.1f, 0.5f)).Append(Engine::Scale(mark, 1, 0.2f));
}

}  // namespace Stratolance
