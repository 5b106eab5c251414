#pragma once

#include <string>
#include <vector>

#include "engine/ui/Control.h"

namespace Stratolance {

/// A progress bar with milestones. Every step from one milestone to the next takes the same number of points, even if
/// the milestones aren't evenly spaced on the bar.
class SegmentedProgressSlider final : public Engine::Component {
public:
    /// Reads the milestones' positions, so call it when the layout is complete. maxScore is the score of the last
    /// milestone.
    void Setup(float currentScore, float maxScore);
    void SetScore(float currentScore, float maxScore);

    void Describe(Engine::Fields& fields) override;

private:
    std::vector<Engine::Ref<Engine::RectTransform>> milestonePoints;
    /// Name of the view that is created at each milestone. Empty if there is none.
    std::string milestonePrefab;
    Engine::Ref<Engine::Slider> progressSlider;
    /// Positions of the milestones, from 0 for the first to 1 for the last.
    std::vector<float> normalizedXPositions;
};

}  // namespace Stratolance
