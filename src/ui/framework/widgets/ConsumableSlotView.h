#pragma once

#include "engine/ui/Image.h"

namespace Stratolance {

/// The picture of one item that a player has equipped. Without one it hides, until it is switched on again.
class ConsumableSlotView final : public Engine::Component {
public:
    /// Without a background it keeps the one that it has.
    void Setup(const Engine::Sprite& iconSprite, const Engine::Sprite& backgroundSprite);
    void SetActiveStatus(bool status) { Owner().SetActive(status); }
    bool IsSet() const { return bool(icon->GetPicture()); }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> background, icon;
};

}  // namespace Stratolance
