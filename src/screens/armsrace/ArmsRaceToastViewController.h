#pragma once

#include "engine/ui/text/Text.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {

/// Shows the points that the player has just earned in the arms race, on top of any screen.
class ArmsRaceToastView final : public RegularView {
public:
    ArmsRaceToastView() {
        fadesIn = touchable = false;
        sortingOrder = OverlayOrder::Toast;
    }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    /// Runs from the toast's appearance until it has faded out.
    Engine::Routine DisplayToast(InnerEventScoreLog log);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    void SetupMilestones(const InnerEventScoreLog& log);
    /// Moves the bar to the score and highlights the milestones that it passes.
    void ShowScore(float score);

    Engine::Ref<Engine::CanvasGroup> toast;
    Engine::Ref<Engine::Text> scoreText, milestoneTemplate;
    Engine::Ref<Engine::Image> slider;
    Engine::Ref<Engine::Entity> milestoneParent;
    float startTransitionDuration = 0.5f, endTransitionDuration = 1.5f, displayDuration = 2, delayToSlideAnim = 1,
          sliderAnimDuration = 2;

    struct Marker {
        int64_t score;
        Engine::Ref<Engine::Text> label;
        bool isLit;
    };
    std::vector<Marker> markers;
    float shownScore = 0, maxScore = 1;
};

class ArmsRaceToastViewController final : public ViewControllerImplementation<ArmsRaceToastView> {
public:
    /// Seconds to wait before the first toast.
    static constexpr float FirstDelay = 6;

    explicit ArmsRaceToastViewController(MetagameArmsRaceCache& race) : race(race) {}

private:
    void Present() override { view->StartRoutine(ShowScoreLogs()); }
    Engine::Routine ShowScoreLogs();

    MetagameArmsRaceCache& race;
};

}  // namespace Stratolance
