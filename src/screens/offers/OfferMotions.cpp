/*
 * Plays the entrance animations of offers: each component puts its parts into a starting look,
 * then runs overlapping tweens towards the final one. PopupMotionOffer keeps its tween, so a new
 * start can kill the running one and a hidden card can jump to the end. The components derived
 * from AwaitedMotion wait for their delay in a routine instead, and a start requested before
 * OnStart is kept until then. The starting look has to be set before the tweens run, since they
 * continue from the values they find.
 */
#include "screens/offers/OfferMotions.h"

#include <cmath>

namespace Stratolance {
namespace {

const Engine::RegisterComponents<PopupMotionOffer, OfferCardsMotion, OfferArrowButtonMotion> registered;

// Reads the other axis back on each step, so ScaleX and ScaleY can run on one entity at the same
// time, with different lengths and curves, without undoing each other.
Engine::Tween ScaleX(Engine::Entity& entity, float to, float seconds) {
    return Engine::Animate(
        entity, [&entity] { return entity.LocalScale().x; },
        [&entity](float x) { entity.SetLocalScale({x, entity.LocalScale().y, 1}); }, to, seconds);
}
Engine::Tween ScaleY(Engine::Entity& entity, float to, float seconds) {
    return Engine::Animate(
        entity, [&entity] { return entity.LocalScale().y; },
        [&entity](float y) { entity.SetLocalScale({entity.LocalScale().x, y, 1}); }, to, seconds);
}

/// Rounds the size to whole units, so that edges stay sharp during the animation.
Engine::Tween ResizeInWholeUnits(Engine::RectTransform& rect, Engine::Vector2 size, float seconds) {
    // Shared by both callbacks: the first stores the size to start from, the second blends from
    // it. A quarter of the way from a width of 150 to 440 gives 222.5, which is rounded to 223.
    auto from = std::make_shared<Engine::Vector2>();
    return Engine::Tween(
        &rect, seconds, [&rect, from] { *from = rect.SizeDelta(); },
        [&rect, from, size](float share) {
            const Engine::Vector2 now = *from + (size - *from) * share;
            rect.SetSizeDelta({std::round(now.x), std::round(now.y)});
        });
}

}  // namespace

// PopupMotionOffer

void PopupMotionOffer::Describe(Engine::Fields& fields) {
    fields("popupOffer", popupOffer)("popupScaleX", popupScaleX)("popupScaleY", popupScaleY);
    fields("topTip", topTip)("topTipScaleX", topTipScaleX)("topTipScaleY", topTipScaleY);
    fields("blueImage", blueImage)("blueImageOpacity", blueImageOpacity);
    fields("offerContent", offerContent)("offerContentOpacity", offerContentOpacity);
    fields("offerButton", offerButton)("offerButtonScaleX", offerButtonScaleX);
}

void PopupMotionOffer::OnStart() {
    // If StartWithDelay came first, the values are already set and its tween may be under way, so
    // they mustn't be reset again.
    if (!std::exchange(prepared, true)) ResetAnimationValues();
}

void PopupMotionOffer::StartWithDelay(float delaySeconds) {
    prepared = true;
    // The old tween has to end before the reset, or it would go on writing over the starting
    // values.
    motion.Kill();
    ResetAnimationValues();
    motion = Motion().SetDelay(delaySeconds);
    // Completing applies the end values, so a card that is activated later doesn't stay at a scale
    // of zero.
    if (!Owner().ActiveInHierarchy()) motion.Complete();
}

void PopupMotionOffer::ResetAnimationValues() {
    popupOffer->SetAlpha(0);
    popupOffer->Owner().SetLocalScale({0, 0, 1});
    blueImage->SetAlpha(0.3f);
    topTip->SetLocalScale({2, 60, 1});
    offerContent->SetAlpha(0.25f);
    if (offerButton) offerButton->SetLocalScale({0, 1, 1});
}

void PopupMotionOffer::PopupOfferMotionIn() {
    StartWithDelay(0);
}

// Times given to Insert count from the start of the sequence. The fade of blueImage ends last, at
// 0.47 seconds; the card has its full scale at 0.28, and the optional button at 0.18 + 0.16 =
// 0.34.
Engine::Sequence PopupMotionOffer::Motion() {
    Engine::Entity& card = popupOffer->Owner();
    Engine::Sequence sequence;
    sequence.Append(Engine::Fade(*popupOffer, 1, 0.1f))
        .Join(Engine::Fade(*blueImage, 0, 0.47f).SetEase(blueImageOpacity))
        .Insert(0.03f, ScaleX(card, 1, 0.25f).SetEase(popupScaleX))
        .Insert(0.03f, ScaleY(card, 1, 0.25f).SetEase(popupScaleY))
        .Insert(0.05f, ScaleX(*topTip, 1, 0.28f).SetEase(topTipScaleX))
        .Insert(0.05f, ScaleY(*topTip, 1, 0.13f).SetEase(topTipScaleY))
        .Insert(0.1f, Engine::Fade(*offerContent, 1, 0.23f).SetEase(offerContentOpacity));
    if (offerButton) sequence.Insert(0.18f, ScaleX(*offerButton, 1, 0.16f).SetEase(offerButtonScaleX));
    return sequence;
}

// AwaitedMotion

void AwaitedMotion::OnStart() {
    // Comes before any wait, so that the parts keep their starting look during the delay and a
    // derived class can note the final values it animates to.
    Prepare();
    prepared = true;
    if (delayToStart) StartRoutine(WaitAndPlay(*delayToStart));
}

void AwaitedMotion::StartWithDelay(float delaySeconds) {
    if (prepared && Owner().ActiveInHierarchy()) {
        StartRoutine(WaitAndPlay(delaySeconds));
    } else {
        delayToStart = delaySeconds;
    }
}

Engine::Routine AwaitedMotion::WaitAndPlay(float delaySeconds) {
    co_await Engine::Seconds(delaySeconds);
    OfferCardMotionIn();
}

// OfferCardsMotion

void OfferCardsMotion::Describe(Engine::Fields& fields) {
    fields("cardBase", cardBase)("offerContainer", offerContainer)("topTip", topTip)("offerContent", offerContent);
    fields("blueImage", blueImage)("price", price)("cardBaseFinalSizeX", cardBaseFinalSizeX);
    fields("cardBaseFinalSizeY", cardBaseFinalSizeY)("blinkIn", blinkIn)("blueImageBlinkIn", blueImageBlinkIn);
    fields("valuePanel", valuePanel)("timeRemaining", timeRemaining)("supplyText", supplyText);
    fields("purchaseButton", purchaseButton);
}

void OfferCardsMotion::Prepare() {
    for (auto& part : {offerContainer, valuePanel, timeRemaining, supplyText}) part->SetActive(false);
    blueImage->Owner().SetActive(false);
    topTip->SetSizeDelta({-100, 16});
    offerContent->SetAlpha(0);
    price->SetAlpha(0);
    if (purchaseButton) {
        purchaseButton->SetAlpha(0);
        purchaseButton->Owner().SetActive(false);
    }
}

void OfferCardsMotion::OfferCardMotionIn() {
    cardBase->SetSizeDelta({150, 60});
    offerContainer->SetActive(true);
    const auto showParts = [this] {
        for (auto& part : {valuePanel, supplyText, timeRemaining}) part->SetActive(true);
    };
    Engine::Sequence sequence;
    // With the default sizes, the base grows from 150 x 60 to 440 x 60 by 0.16 seconds, then to
    // 440 x 816 by 0.56. The height for the first step is read while the sequence is built, so the
    // starting size must be set before. On the default blinkIn curve, a fade of 0.26 seconds
    // reaches 0.8 after 0.052, drops to 0.3 at 0.104 and ends at 1.
    sequence
        .Append(
            ResizeInWholeUnits(*cardBase, {cardBaseFinalSizeX, cardBase->SizeDelta().y}, 0.16f).OnComplete(showParts))
        .Append(ResizeInWholeUnits(*cardBase, {cardBaseFinalSizeX, cardBaseFinalSizeY}, 0.4f))
        .Insert(0.25f, Engine::Resize(*topTip, {-600, 16}, 0.3f))
        .Insert(0.5f, Engine::Fade(*offerContent, 1, 0.26f).SetEase(blinkIn))
        .Join(Engine::Fade(*blueImage, 0, 0.85f).SetEase(blueImageBlinkIn).OnStart([this] {
            blueImage->Owner().SetActive(true);
        }))
        .Insert(0.8f, Engine::Fade(*price, 1, 0.26f).SetEase(blinkIn));
    if (!purchaseButton) return;
    sequence.Join(Engine::Fade(*purchaseButton, 1, 0.26f).SetEase(blinkIn).OnStart([this] {
        purchaseButton->Owner().SetActive(true);
    }));
}

// OfferArrowButtonMotion

void OfferArrowButtonMotion::Describe(Engine::Fields& fields) {
    fields("buttonTransform", buttonTransform)("arrow", arrow);
}

// The size and colour set up in the layout are the goal of the animation, so they are saved before
// the arrow is made transparent and the width set to zero.
void OfferArrowButtonMotion::Prepare() {
    finalSize = buttonTransform->SizeDelta();
    finalArrowColor = arrow->GetColor();
    arrow->SetColor(Engine::Color::Clear);
    buttonTransform->SetSizeDelta({0, finalSize.y});
}

void OfferArrowButtonMotion::OfferCardMotionIn() {
    buttonTransform->Owner().SetActive(true);
    arrow->Owner().SetActive(true);
    Engine::Sequence()
        .Append(ResizeInWholeUnits(*buttonTransform, finalSize, 0.2f))
        .Append(Engine::Tint(*arrow, finalArrowColor, 0.1f));
}

}  // namespace Stratolance
