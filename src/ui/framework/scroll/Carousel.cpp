/*
 * Arranges cards side by side at the carousel's own width and steps through them. Adding or
 * clearing cards only sets needsUpdate; OnFrame does the layout then, or when the width has
 * changed.
 */
#include "ui/framework/scroll/Carousel.h"

#include "engine/ui/Layout.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<Carousel> registered;
}

void Carousel::OnCreate() {
    scrollRect->horizontal = true;
    scrollRect->vertical = false;
    if (advanceButton) advancing = advanceButton->OnClick.Subscribe([this] { Advance(); });
}

void Carousel::Clear() {
    Engine::Entity& cards = scrollRect->Content()->Owner();
    while (cards.ChildCount() > 0) cards.Child(0).DestroyNow();
    needsUpdate = true;
}

void Carousel::Advance() {
    int count = CardCount();
    // With one card, last would be 0 and the division below would fail.
    if (count < 2) return;
    float last = float(count - 1);
    // With four cards, position 0.7 gives 2.1, so card 2, and the next position is 3 / 3 = 1. From
    // there, 4 % 4 leads back to 0.
    int current = int(Engine::RoundHalfEven(Engine::Clamp01(scrollRect->HorizontalPosition()) * last));
    scrollRect->SetHorizontalPosition(float((current + 1) % count) / last);
}

void Carousel::OnFrame() {
    float width = Engine::RectTransform::Of(Owner()).Width();
    if (!needsUpdate && width == shownWidth) return;
    needsUpdate = false;
    Resize(width);
}

void Carousel::Resize(float cardWidth) {
    Engine::RectTransform& content = *scrollRect->Content();
    int count = CardCount();
    Engine::Vector2 corner = content.OffsetMin();
    // If the width goes from 300 to 600, an offset of -300 becomes -600, still the second card.
    if (shownWidth > 0) corner.x *= cardWidth / shownWidth;  // keep the same card in view
    shownWidth = cardWidth;
    content.SetAnchors({0, 0}, {0, 1});
    content.SetOffsetMin(corner);
    content.SetOffsetMax({corner.x + cardWidth * float(count), corner.y});
    for (int i = 0; i < count; ++i) {
        auto& card = Engine::RectTransform::Of(content.Owner().Child(i));
        // Each card spans its share of the content: the second of four runs from 0.25 to 0.5.
        card.SetAnchors({float(i) / float(count), 0}, {float(i + 1) / float(count), 1});
        card.SetOffsetMin({});
        card.SetOffsetMax({});
    }
}

}  // namespace Stratolance
