/*
 * Draws a card of the shop from a StoreCellContent and passes clicks on its buttons to the card's
 * events. Setup keeps a copy of the content and can be called again whenever it changes, while
 * purchase feedback is an animation played on top, independent of the content.
 */
#include "screens/store/StoreCell.h"

#include "engine/base/Humanizer.h"
#include "engine/ui/Tween.h"
#include "ui/framework/overlays/KeyNavigation.h"

namespace Stratolance {

// Registers the three card classes with the engine when the program starts.
const Engine::RegisterComponents<StoreCell, SupplyStoreCell, LargeStoreCell> registered;

void StoreCell::Describe(Engine::Fields& fields) {
    fields("picture", picture)("tagPanel", tagPanel)("successFeedback", successFeedback);
    fields("errorFeedback", errorFeedback)("titleText", titleText)("detailText", detailText)("tagText", tagText);
    fields("background", background)("glow", glow)("tierBadge", tierBadge)("tierText", tierText);
    fields("descriptionText", descriptionText)("noteText", noteText)("buyButton", buyButton)("infoButton", infoButton);
}

void StoreCell::OnCreate() {
    buyButton->OnClick.Add([this] { OnPurchaseClick(); });
    infoButton->OnClick.Add([this] { OnInfoClicked(); });
}

void StoreCell::OnEnable() {
    // If the card was deactivated during a flash, the flash would still be visible.
    successFeedback->Owner().SetActive(false);
    errorFeedback->Owner().SetActive(false);
}

void StoreCell::Setup(const StoreCellContent& newContent) {
    content = newContent;
    background->SetPicture(content.background);
    background->Owner().SetActive(!content.background.empty());
    glow->SetColor(content.glow);
    tierBadge->Owner().SetActive(content.tier > 0);
    tierText->SetText(Engine::ToRoman(content.tier));
    picture->SetPicture(content.picture);
    constexpr float WithinFrame = 60;
    // Other pictures keep the rectangle they already have.
    if (content.flat) picture->GetRect().Fill(WithinFrame);
    titleText->SetText(content.title);
    detailText->SetText(content.detail);
    descriptionText->SetText(content.description);
    noteText->SetText(content.note);
    tagText->SetText(content.tag);
    tagPanel->Owner().SetActive(!content.tag.empty());
    buyButton->SetCaption(content.price);
    // Tells paid buttons from free ones, so it has to follow the content when a card is filled
    // again.
    TakesPayment::Set(*buyButton, !content.isFree);
    buyButton->SetInteractable(content.available);
    picture->SetAlpha(content.available ? 1.0f : 0.5f);
}

void StoreCell::SetInfoVisible(bool visible) {
    infoButton->Owner().SetActive(visible);
}

void StoreCell::ShowPurchaseFeedback(bool success) {
    Engine::Image& flash = *(success ? successFeedback : errorFeedback);
    // Stops a flash that is still running, so that two animations don't change the same image.
    Engine::KillTweens(flash);
    flash.SetAlpha(0);
    flash.Owner().SetActive(true);
    // The flash takes 3 seconds: half a second in, 2 seconds visible, half a second out. The image
    // is then deactivated.
    Engine::Sequence().Append(Engine::Fade(flash, 1, 0.5f)).Wait(2).Append(Engine::Fade(flash, 0, 0.5f)).Call([&flash] {
        flash.Owner().SetActive(false);
    });
    // Runs alongside the flash and ends at the normal scale.
    Engine::Sequence()
        .Append(Engine::Scale(picture->Owner(), 1.1f, 0.5f))
        .Append(Engine::Scale(picture->Owner(), 1, 0.2f));
}

}  // namespace Stratolance
