#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

struct Rank;

/// Shows the insignia of a rank, and how close the player is to the next one.
class PlayerRankView final : public Engine::Component {
public:
    /// fill goes from 0 at the beginning of the rank to 1 at its end.
    void Setup(const Rank& rank, float fill);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> icon, xpFill;
    Engine::Ref<Engine::Text> text;
};

}  // namespace Stratolance
