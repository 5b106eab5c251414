/*
 * Moves the slider so that it reaches a milestone exactly when the score does. Setup turns the
 * milestones' x positions into fractions of the bar and SetScore interpolates between them, so
 * SetScore does nothing until a Setup has succeeded.
 */
#include "ui/framework/widgets/SegmentedProgressSlider.h"

#include "engine/ui/MakeView.h"
#include "libs/logging/Logger.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<SegmentedProgressSlider> registered;
}

void SegmentedProgressSlider::Describe(Engine::Fields& fields) {
    fields("milestonePoints", milestonePoints)("milestonePrefab", milestonePrefab)("progressSlider", progressSlider);
}

void SegmentedProgressSlider::Setup(float currentScore, float maxScore) {
    if (milestonePoints.size() < 2) return Logger::LogError("You need at least two milestone points!");
    const float first = milestonePoints.front()->AnchoredPosition().x,
                way = milestonePoints.back()->AnchoredPosition().x - first;
    normalizedXPositions.clear();
    for (auto& point : milestonePoints) {
        if (!milestonePrefab.empty()) {
            Engine::MakeView(milestonePrefab, &Owner()).Owner().SetPosition(point->Owner().Position());
        }
        // If the first and last points share an x, dividing by way would fail, so every position
        // becomes 0.
        normalizedXPositions.push_back(way == 0 ? 0 : Engine::Clamp01((point->AnchoredPosition().x - first) / way));
    }
    SetScore(currentScore, maxScore);
}

void SegmentedProgressSlider::SetScore(float currentScore, float maxScore) {
    if (!progressSlider || normalizedXPositions.size() < 2) return;
    const size_t last = normalizedXPositions.size() - 1;
    // With positions 0, 0.2 and 1 and a score of 75 out of 100, steps is 1.5, so the slider stands
    // halfway between 0.2 and 1, at 0.6.
    const float steps = (maxScore > 0 ? Engine::Clamp01(currentScore / maxScore) : 0) * float(last);
    const auto step = size_t(steps);
    // At the full score, step equals last, and step + 1 would be past the end.
    progressSlider->SetNormalizedValue(
        step < last ? Engine::Lerp(normalizedXPositions[step], normalizedXPositions[step + 1], steps - float(step))
                    : 1);
}

}  // namespace Stratolance
