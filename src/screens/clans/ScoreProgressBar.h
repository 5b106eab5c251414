#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Image.h"

namespace Stratolance {

/// Shows how two clans share the points of their war. Marks show the shares with which the player's clan earns another
/// box.
class ScoreProgressBar final : public Engine::Component {
public:
    /// Places images at the shares that earn another box: a third, half and two thirds of all points.
    static void PlaceAtBoxes(const std::vector<Engine::Ref<Engine::Image>>& images);

    void SetProgressRatio(float ownShare);
    /// Fills the bar from 0 to the share, as an animation.
    void Run(float ownShare);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Slider> progressBar;
    std::vector<Engine::Ref<Engine::Image>> markImages;
};

}  // namespace Stratolance
