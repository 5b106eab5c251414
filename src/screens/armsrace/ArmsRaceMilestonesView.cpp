/*
 * Shows milestones as cards with icons on a progress bar. The view's Setup matches the number of
 * cards and icons to the milestones, fills them, and collects target scores and bar positions.
 * SegmentedFill turns these into the final fill, and an animation passes the values on the way
 * there to ShowFill, which moves the bar and its indicator together. Click handlers look up the
 * stored progress by index, so cards and milestones must keep the same order.
 */
#include "screens/armsrace/ArmsRaceMilestonesView.h"

#include <cmath>

#include "core/utilities/FormatUtils.h"
#include "data/events/ArmsRaceData.h"
#include "engine/ui/text/ContentText.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<EventMilestoneCardView, ArmsRaceMilestoneIconView, ArmsRaceMilestonesView> registered;

// Example: with targets 100 and 300 at points 0.25 and 0.75, a score of 200 has passed the first
// target and is halfway to the second, so the result is 0.5. points needs at least as many
// elements as targets.
float SegmentedFill(int64_t score, std::span<const int64_t> targets, std::span<const float> points) {
    int64_t reached = 0;
    float fill = 0;
    for (size_t i = 0; i < targets.size(); ++i) {
        if (score < targets[i]) {
            // A negative score counts as the start of the segment: with a first target of 100, -5
            // gives a share of 0, not a negative fill.
            const double share = double(std::max(score, reached) - reached) / double(targets[i] - reached);
            return std::lerp(fill, points[i], float(share));
        }
        reached = targets[i];
        fill = points[i];
    }
    // At or beyond the last target, the fill stays at that milestone's point, which may be less
    // than 1. Without targets it is 0.
    return fill;
}

// EventMilestoneCardView

void EventMilestoneCardView::Describe(Engine::Fields& fields) {
    fields("button", button)("statusBackgroundImage", statusBackgroundImage)("lootboxImage", lootboxImage);
    fields("glowImage", glowImage)("unlockAtLabelContainer", unlockAtLabelContainer)("claimButton", claimButton);
    fields("requiredScoreAmount", requiredScoreAmount)("claimedLabelText", claimedLabelText);
    fields("claimLabelText", claimLabelText)("rewardItems", rewardItems);
    fields("outerEventScoreContainer", outerEventScoreContainer)("outerEventScoreAmount", outerEventScoreAmount);
    fields("canClaimSprite", canClaimSprite)("cannotClaimSprite", cannotClaimSprite);
    fields("lootboxImageByMilestoneIndex", lootboxImageByMilestoneIndex);
}

void EventMilestoneCardView::Setup(const ScreenServices& services, const ArmsRaceMilestone& milestone, int index,
                                   bool showRewardItems, bool hasClaimButton) {
    const bool claimable = milestone.CanBeClaimed();
    statusBackgroundImage->SetPicture(claimable ? canClaimSprite : cannotClaimSprite);
    claimedLabelText->Owner().SetActive(milestone.isClaimed);
    claimedLabelText->SetAlpha(FadedAlpha);
    unlockAtLabelContainer->SetActive(milestone.isLocked);
    // The label and the card's own button exclude each other through hasClaimButton. The label
    // follows CanBeClaimed, the button follows awaitsClaim.
    claimLabelText->Owner().SetActive(claimable && !hasClaimButton);
    claimButton->Owner().SetActive(hasClaimButton && milestone.awaitsClaim);
    requiredScoreAmount->SetText(FormatUtils::FormatInteger(milestone.targetScore));

    const int last = int(lootboxImageByMilestoneIndex.size()) - 1;
    // An index past the end uses the last picture: with five pictures, 7 becomes 4. The list must
    // not be empty.
    lootboxImage->SetPicture(lootboxImageByMilestoneIndex[size_t(std::clamp(index, 0, last))]);
    lootboxImage->SetAlpha(claimable ? 1 : FadedAlpha);
    // The button takes the place of the box.
    lootboxImage->Owner().SetActive(!hasClaimButton);
    glowImage->Owner().SetActive(claimable && !hasClaimButton);
    Wiggle(claimable);

    rewardItems->Owner().SetActive(showRewardItems);
    if (showRewardItems) rewardItems->SetupRewards(services, ArmsRaceUtils::ToSimpleRewards(milestone.rewards), true);

    const int64_t points = milestone.GetOuterEventScoreRewardsAmount();
    outerEventScoreContainer->SetActive(points >= 1 && !milestone.isClaimed);
    outerEventScoreAmount->SetText("x" + FormatUtils::FormatInteger(points));
}

void EventMilestoneCardView::Wiggle(bool wiggles) {
    Engine::Entity& box = lootboxImage->Owner();
    // Cards are reused, so a loop from an earlier Setup may still be running. It is stopped, and
    // the rotation reset, because it can end at any angle.
    Engine::KillTweens(box);
    box.SetLocalRotation({});
    if (!wiggles) return;
    Engine::RotateLocal(box, {0, 0, 8}, 0.3f).SetEase(Engine::Ease::InOutSine).SetLoops(-1, Engine::LoopType::Yoyo);
}

// ArmsRaceMilestonesView

void ArmsRaceMilestonesView::Describe(Engine::Fields& fields) {
    fields("cardsParent", cardsParent)("cardTemplate", cardTemplate)("slideParent", slideParent)("slide", slide);
    fields("indicatorContainer", indicatorContainer)("sliderValueText", sliderValueText)("iconTemplate", iconTemplate);
}

void ArmsRaceMilestonesView::Setup(const ScreenServices& services, const ArmsRaceProgress& newProgress,
                                   bool showRewardItems, bool hasClaimButtons) {
    // Keeps a copy, because the click handlers read the milestones long after this call.
    progress = newProgress;
    const size_t count = progress.milestones.size();
    // Reuses the cards, so that the selection of a player who moves between them with keys or a gamepad isn't lost.
    for (; cards.size() > count; cards.pop_back(), icons.pop_back()) {
        // Cards and icons are removed in pairs, so one index fits both lists.
        cards.back()->Owner().DestroyNow();
        icons.back()->Owner().DestroyNow();
    }
    while (cards.size() < count) {
        cards.push_back(&AddRow(*cardTemplate, *cardsParent));
        icons.push_back(&AddRow(*iconTemplate, slideParent->Owner()));
    }
    std::vector<int64_t> targets;
    std::vector<float> points;
    // Reused cards keep their buttons. Without this, every Setup would add another handler, and
    // one press would raise the event several times.
    clicks.Clear();
    for (size_t i = 0; i < count; ++i) {
        const ArmsRaceMilestone& milestone = progress.milestones[i];
        cards[i]->Setup(services, milestone, int(i), showRewardItems, hasClaimButtons);
        clicks += cards[i]->button->OnClick.Subscribe([this, i] { OnMilestoneClicked(progress.milestones[i]); });
        clicks += cards[i]->claimButton->OnClick.Subscribe([this, i] {
            // Hidden before the event is raised, so that a second press can't claim again. The
            // next Setup shows the button again if the milestone still awaits its claim.
            cards[i]->claimButton->Owner().SetActive(false);
            OnClaimClicked(progress.milestones[i]);
        });
        icons[i]->Setup(milestone.isClaimed);
        targets.push_back(milestone.targetScore);
        // The cards share the width evenly.
        points.push_back((float(i) + 0.5f) / float(count));
        Engine::RectTransform& place = Engine::RectTransform::Of(icons[i]->Owner());
        const float x = AlongBar(points[i]);
        // With both anchors at the same point, the icon doesn't stretch with the bar, and the size
        // delta is its full size.
        place.SetAnchors({x, 0.5f}, {x, 0.5f});
        place.SetSizeDelta(ArmsRaceMilestoneIconView::Size);
        place.SetAnchoredPosition({});
    }
    sliderValueText->SetText(FormatUtils::FormatInteger(progress.currentScore));
    // Ends a running animation first, so that two of them don't write fill in turn.
    Engine::KillTweens(*this);
    // Starts from the fill now shown, so a new score continues from there. The first Setup starts
    // from 0.
    Engine::Animate(
        *this, [this] { return fill; }, [this](float value) { ShowFill(value); },
        SegmentedFill(progress.currentScore, targets, points), 0.6f)
        .SetEase(Engine::Ease::OutCubic);
}

float ArmsRaceMilestonesView::AlongBar(float share) const {
    // Mirroring turns 0.25 into 0.75.
    return Engine::ReadsFromRight(GetWorld()) ? 1 - share : share;
}

void ArmsRaceMilestonesView::ShowFill(float value) {
    fill = value;
    // The image gets the unmirrored value. AlongBar applies to the indicator's anchor and pivot.
    slide->SetFillAmount(value);
    // Moves the pivot along with the anchor, so that the indicator stays within the bar at both ends.
    const float x = AlongBar(value);
    indicatorContainer->SetAnchors({x, 1}, {x, 1});
    indicatorContainer->SetPivot({x, indicatorContainer->Pivot().y});
    indicatorContainer->SetAnchoredPosition({0, indicatorContainer->AnchoredPosition().y});
}

}  // namespace Stratolance
