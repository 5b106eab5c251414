#pragma once

#include "engine/ui/RectTransform.h"
#include "engine/ui/Sprite.h"

namespace Engine {

/// Clips everything below its entity to its rectangle.
class Mask final : public Component {
public:
    /// Moves the border of the visible area inwards on each side; negative values move it outwards.
    void SetInsets(Edges value);
    /// Returns the visible area, in the units of the rectangle.
    Rect Area() const;

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Edges insets;
};

}  // namespace Engine
