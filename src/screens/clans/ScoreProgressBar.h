#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Image.h"

namespace Stratolance {

/// How two clans share the points of their war. Marks stand where the own one earns another box.
class ScoreProgressBar final : public Engine::Component {
public:
    /// Of a third, half and two thirds of all points. Images above the bar are placed like its marks.
    static void PlaceAtBoxes(const std::vector<Engine::Ref<Engine::Image>>& images);

    void SetProgressRatio(float ownShare);
    /// From nothing, so that the eye follows.
    void Run(float ownShare);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Slider> progressBar;
    std::vector<Engine::Ref<Engine::Image>> markImages;
};

}  // namespace Stratolance
