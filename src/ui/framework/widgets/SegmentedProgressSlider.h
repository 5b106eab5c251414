#pragma once

#include <string>
#include <vector>

#include "engine/ui/Control.h"

namespace Stratolance {

/// A bar whose milestones are equally many points apart, however far apart they stand on it.
class SegmentedProgressSlider final : public Engine::Component {
public:
    /// Once the layout stands. The highest score is the last milestone.
    void Setup(float currentScore, float maxScore);
    void SetScore(float currentScore, float maxScore);

    void Describe(Engine::Fields& fields) override;

private:
    std::vector<Engine::Ref<Engine::RectTransform>> milestonePoints;
    /// Name of the view that marks them; may be empty.
    std::string milestonePrefab;
    Engine::Ref<Engine::Slider> progressSlider;
    /// Of the milestones, from 0 at the first to 1 at the last.
    std::vector<float> normalizedXPositions;
};

}  // namespace Stratolance
