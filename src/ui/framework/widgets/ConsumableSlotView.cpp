/*
 * Puts an item's icon and background into a slot. An empty icon hides the entity and returns
 * early, which leaves both pictures as they were.
 */
#include "ui/framework/widgets/ConsumableSlotView.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<ConsumableSlotView> registered;
}

void ConsumableSlotView::Setup(const Engine::Sprite& iconSprite, const Engine::Sprite& backgroundSprite) {
    if (!iconSprite) return SetActiveStatus(false);
    icon->SetPicture(iconSprite);
    if (backgroundSprite) background->SetPicture(backgroundSprite);
}

void ConsumableSlotView::Describe(Engine::Fields& fields) {
    fields("background", background)("icon", icon);
}

}  // namespace Stratolance
