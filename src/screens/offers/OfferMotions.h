#pragma once

#include <optional>

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Tween.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

/// Entrance animation of an offer: the card grows out of a point while a blue flash fades.
class PopupMotionOffer final : public Engine::Component {
public:
    /// If the card isn't visible, the animation is skipped.
    void StartWithDelay(float delaySeconds);
    void ResetAnimationValues();
    void PopupOfferMotionIn();

    void Describe(Engine::Fields& fields) override;
    void OnStart() override;

private:
    Engine::Sequence Motion();

    Engine::Ref<Engine::CanvasGroup> popupOffer, blueImage, offerContent;
    Engine::Ref<Engine::Entity> topTip, offerButton;
    static Engine::Curve Overshoot() { return Engine::Curve::Through({{0, 0}, {0.7f, 1.06f}, {1, 1}}); }
    Engine::Curve popupScaleX = Overshoot(), popupScaleY = Overshoot(), offerButtonScaleX = Overshoot();
    Engine::Curve topTipScaleX = Engine::Curve::EaseInOut(), topTipScaleY = topTipScaleX,
                  blueImageOpacity = topTipScaleX, offerContentOpacity = topTipScaleX;
    Engine::Tween motion;
    bool prepared = false;
};

/// Base of entrance animations that begin only once their entity has become active.
class AwaitedMotion : public Engine::Component {
public:
    void StartWithDelay(float delaySeconds);
    virtual void OfferCardMotionIn() = 0;

    void OnStart() override;

protected:
    /// Sets how everything looks before the animation.
    virtual void Prepare() = 0;

private:
    Engine::Routine WaitAndPlay(float delaySeconds);

    std::optional<float> delayToStart;
    bool prepared = false;
};

/// Another entrance animation of an offer's card: its base unfolds, then its parts blink in.
class OfferCardsMotion final : public AwaitedMotion {
public:
    void OfferCardMotionIn() override;
    void Describe(Engine::Fields& fields) override;

private:
    void Prepare() override;

    Engine::Ref<Engine::RectTransform> cardBase, topTip;
    Engine::Ref<Engine::Entity> offerContainer, valuePanel, timeRemaining, supplyText;
    Engine::Ref<Engine::CanvasGroup> offerContent, blueImage, purchaseButton;
    Engine::Ref<Engine::Text> price;
    float cardBaseFinalSizeX = 440, cardBaseFinalSizeY = 816;
    Engine::Curve blinkIn = Engine::Curve::Through({{0, 0}, {0.2f, 0.8f}, {0.4f, 0.3f}, {1, 1}});
    Engine::Curve blueImageBlinkIn = Engine::Curve::EaseInOut();
};

/// Entrance animation of an arrow button beside an offer: the button grows in width, then the arrow fades in.
class OfferArrowButtonMotion final : public AwaitedMotion {
public:
    void OfferCardMotionIn() override;
    void Describe(Engine::Fields& fields) override;

private:
    void Prepare() override;

    Engine::Ref<Engine::RectTransform> buttonTransform;
    Engine::Ref<Engine::Image> arrow;
    Engine::Vector2 finalSize;
    Engine::Color finalArrowColor;
};

}  // namespace Stratolance
