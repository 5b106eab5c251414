#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Image.h"

namespace Stratolance {

/// Shows what fraction of the points in a war each of the two clans has scored. Marks show the fractions with which the
/// player's clan earns another box.
class ScoreProgressBar final : public Engine::Component {
public:
    /// Places the images at the fractions that earn another box: a third, half and two thirds of all points.
    static void PlaceAtBoxes(const std::vector<Engine::Ref<Engine::Image>>& images);

    void SetProgressRatio(float ownShare);
    /// Fills the bar from 0 to ownShare, as an animation.
    void Run(float ownShare);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Slider> progressBar;
    std::vector<Engine::Ref<Engine::Image>> markImages;
};

}  // namespace Stratolance
