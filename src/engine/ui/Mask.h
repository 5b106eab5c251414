#pragma once

#include "engine/ui/RectTransform.h"
#include "engine/ui/Sprite.h"

namespace Engine {

/// Shows its children only inside its rectangle.
class Mask final : public Component {
public:
    /// Moves the border inwards on each side; negative values move it outwards.
    void SetInsets(Edges value);
    /// What is shown, in the units of its rectangle.
    Rect Area() const;

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Edges insets;
};

}  // namespace Engine
