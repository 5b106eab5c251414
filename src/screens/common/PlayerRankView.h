#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

struct Rank;

/// A rank's insignia, and how far the player is on his way to the next one.
class PlayerRankView final : public Engine::Component {
public:
    /// fill: 0 at the beginning of the rank, 1 at its end.
    void Setup(const Rank& rank, float fill);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> icon, xpFill;
    Engine::Ref<Engine::Text> text;
};

}  // namespace Stratolance
