/*
 * Plays a toast for each score gain that the race cache hands out, one after another. The
 * controller's endless routine polls the cache for the next log and waits until the view has
 * finished showing it. The view places the milestone labels, fades in, slides the bar from the old
 * score to the new one and fades out. maxScore scales both the bar and the labels, so it has to be
 * set before either is drawn.
 */
#include "screens/armsrace/ArmsRaceToastViewController.h"

#include "core/utilities/FormatUtils.h"
#include "engine/ui/Image.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

// Being const, this has internal linkage, so other files can use the same name in this namespace.
const Engine::RegisterComponents<ArmsRaceToastView> registered;

// The points are the gain, not the total: from 1200 to 1500 gives 300. The action's name is part
// of the text's key, so "match_kill" uses "arms_race_match_kill_toast". Missile and kill texts
// also receive the amount.
static std::string ArmsRaceToastText(const InnerEventScoreLog& log) {
    const std::string points = FormatUtils::FormatInteger(log.current - log.previous);
    const std::string key = "arms_race_" + log.action + "_toast";
    const bool tellsAmount =
        log.action.find("match_missile") != log.action.npos || log.action.find("match_kill") != log.action.npos;
    return tellsAmount
               ? Dravo::LocalizationManager::GetLocalizedString(key, points, FormatUtils::FormatInteger(log.amount))
               : Dravo::LocalizationManager::GetLocalizedString(key, points);
}

void ArmsRaceToastView::Describe(Engine::Fields& fields) {
    fields("toast", toast)("scoreText", scoreText)("slider", slider)("milestoneParent", milestoneParent);
    fields("milestoneTemplate", milestoneTemplate)("startTransitionDuration", startTransitionDuration);
    fields("endTransitionDuration", endTransitionDuration)("displayDuration", displayDuration);
    fields("delayToSlideAnim", delayToSlideAnim)("sliderAnimDuration", sliderAnimDuration);
}

// Starts in the same state in which DisplayToast leaves the toast, inactive and transparent, so
// the first fade also begins at 0.
void ArmsRaceToastView::OnCreate() {
    toast->Owner().SetActive(false);
    toast->SetAlpha(0);
    toast->SetBlocksRaycasts(false);  // the player can use what the toast covers
}

void ArmsRaceToastView::SetupMilestones(const InnerEventScoreLog& log) {
    while (milestoneParent->ChildCount() > 0) milestoneParent->Child(0).DestroyNow();
    // The old markers refer to labels that have just been destroyed.
    markers.clear();
    for (int64_t score : log.milestoneScores) {
        Engine::Text& label = AddRow(*milestoneTemplate, *milestoneParent);
        label.SetText(FormatUtils::FormatInteger(score));
        const float share = std::clamp(float(score) / maxScore, 0.0f, 1.0f);
        Engine::RectTransform& place = Engine::RectTransform::Of(label.Owner());
        // Equal minimum and maximum anchors pin the label to one point of the bar. A score of 500
        // with a maximum of 2000 sits at 0.25 of the width.
        place.SetAnchors({share, 0.5f}, {share, 0.5f});
        place.SetAnchoredPosition({});
        place.SetSizeDelta({80, 34});
        markers.push_back({score, &label, false});
    }
}

void ArmsRaceToastView::ShowScore(float score) {
    shownScore = score;
    slider->SetFillAmount(std::clamp(score / maxScore, 0.0f, 1.0f));
    for (Marker& marker : markers) {
        // isLit makes the highlight and the punch happen once per toast, although the animation
        // calls this repeatedly.
        if (marker.isLit || float(marker.score) > score || !marker.label) continue;
        marker.isLit = true;
        marker.label->SetStyle("hud-strong");
        Engine::PunchScale(marker.label->Owner(), {0.5f, 0.5f, 0}, 0.4f, 4);
    }
}

// Takes the log by value because the coroutine still reads it after it has been suspended. With
// the default durations it runs for 7 seconds: 0.5 + 1 before the slide, 2 + 2 for the slide and
// the rest, and 1.5 to fade out.
Engine::Routine ArmsRaceToastView::DisplayToast(InnerEventScoreLog log) {
    // At least 1, as scores are divided by it.
    maxScore = float(std::max<int64_t>(log.max, 1));
    SetupMilestones(log);
    ShowScore(float(log.previous));
    scoreText->SetText(ArmsRaceToastText(log));
    toast->Owner().SetActive(true);
    Engine::Fade(*toast, 1, startTransitionDuration);
    co_await Engine::Seconds{startTransitionDuration + delayToSlideAnim};
    Engine::Animate(
        *this, [this] { return shownScore; }, [this](float score) { ShowScore(score); }, float(log.current),
        sliderAnimDuration);
    co_await Engine::Seconds{sliderAnimDuration + displayDuration};
    Engine::Fade(*toast, 0, endTransitionDuration);
    co_await Engine::Seconds{endTransitionDuration};
    toast->Owner().SetActive(false);
}

Engine::Routine ArmsRaceToastViewController::ShowScoreLogs() {
    co_await Engine::Seconds{FirstDelay};
    while (true) {
        std::optional<InnerEventScoreLog> log;
        // The condition stores the log that it tests, so the cache is asked only once for each
        // toast.
        Engine::Until scored{[&] {
            log = race.GetNextEventScoreLog();
            return log.has_value();
        }};
        co_await scored;
        // Waiting here keeps toasts from overlapping. Later logs are fetched only after this one
        // has faded out.
        co_await view->DisplayToast(*log);
    }
}

}  // namespace Stratolance
