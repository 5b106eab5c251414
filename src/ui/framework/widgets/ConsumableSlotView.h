#pragma once

#include "engine/ui/Image.h"

namespace Stratolance {

/// Picture of an item that a player has equipped.
class ConsumableSlotView final : public Engine::Component {
public:
    /// Shows the item, or hides the slot if iconSprite is empty. If backgroundSprite is empty, the background doesn't
    /// change.
    void Setup(const Engine::Sprite& iconSprite, const Engine::Sprite& backgroundSprite);
    void SetActiveStatus(bool status) { Owner().SetActive(status); }
    bool IsSet() const { return bool(icon->GetPicture()); }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> background, icon;
};

}  // namespace Stratolance
