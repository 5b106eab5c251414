#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Tween.h"
#include "screens/armsrace/ArmsRaceUtils.h"
#include "screens/offers/GenericOfferItem.h"

namespace Stratolance {

/// How full a bar is whose milestones aren't spaced by their scores: at each it reaches that one's point, between them
/// it grows evenly. Targets are the ascending scores, points their shares of the bar.
float SegmentedFill(int64_t score, std::span<const int64_t> targets, std::span<const float> points);

/// A milestone: what it takes or that it waits to be claimed.
class EventMilestoneCardView final : public Engine::Component {
public:
    static constexpr float FadedAlpha = 0.11f;
    Engine::Ref<Engine::Button> button;

    /// The index chooses the box that stands for its worth.
    void Setup(const ScreenServices& services, const ArmsRaceMilestone& milestone, int index, bool showRewardItems);
    void Describe(Engine::Fields& fields) override;

private:
    void Wiggle(bool wiggles);

    Engine::Ref<Engine::Image> statusBackgroundImage, lootboxImage, glowImage;
    /// The same box in full colour: what can still be won should tempt.
    Engine::Ref<Engine::Image> lockedImage;
    Engine::Ref<Engine::Entity> unlockAtLabelContainer, outerEventScoreContainer;
    Engine::Ref<Engine::Text> requiredScoreAmount, claimedLabelText, claimLabelText, outerEventScoreAmount;
    Engine::Ref<SimpleRewardsListView> rewardItems;
    Engine::Sprite canClaimSprite{"offer-light"}, cannotClaimSprite{"hud-panel"};
    std::vector<Engine::Sprite> lootboxImageByMilestoneIndex{
        "icon-chest-bronze", "icon-chest-silver", "icon-chest-gold", "icon-chest-platinum", "icon-chest-diamond"};
};

/// On the bar, above the card of its milestone.
class ArmsRaceMilestoneIconView final : public Engine::Component {
public:
    static constexpr Engine::Vector2 Size{44, 44};

    void Setup(bool claimed) { iconImage->SetPicture(claimed ? claimedSprite : idleSprite); }
    void Describe(Engine::Fields& fields) override {
        fields("iconImage", iconImage)("claimedSprite", claimedSprite)("idleSprite", idleSprite);
    }

private:
    Engine::Ref<Engine::Image> iconImage;
    Engine::Sprite claimedSprite{"check"}, idleSprite{"none"};
};

/// All milestones of an event side by side, below a bar that fills from one to the next.
class ArmsRaceMilestonesView final : public Engine::Component {
public:
    Engine::Event<const ArmsRaceMilestone&> OnMilestoneClicked;

    void Setup(const ScreenServices& services, const ArmsRaceProgress& newProgress, bool showRewardItems);
    void Describe(Engine::Fields& fields) override;

private:
    void ShowFill(float value);
    /// From where the player begins to read.
    float AlongBar(float share) const;

    Engine::Ref<Engine::Entity> cardsParent;
    Engine::Ref<EventMilestoneCardView> cardTemplate;
    Engine::Ref<Engine::RectTransform> slideParent, indicatorContainer;
    Engine::Ref<ArmsRaceMilestoneIconView> iconTemplate;
    Engine::Ref<Engine::Image> slide;
    Engine::Ref<Engine::Text> sliderValueText;
    ArmsRaceProgress progress;
    std::vector<Engine::Ref<EventMilestoneCardView>> cards;
    std::vector<Engine::Ref<ArmsRaceMilestoneIconView>> icons;
    Engine::Subscriptions clicks;
    float fill = 0;
};

}  // namespace Stratolance
