#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Tween.h"
#include "screens/armsrace/ArmsRaceUtils.h"
#include "screens/offers/GenericOfferItem.h"

namespace Stratolance {

/// Returns the fill of a progress bar, from 0 to 1, for a score. The milestones can be anywhere on the bar; between two
/// of them, the bar grows evenly. targets are the milestones' scores, ascending; points are their positions on the bar,
/// from 0 to 1.
float SegmentedFill(int64_t score, std::span<const int64_t> targets, std::span<const float> points);

/// Card of one milestone. Shows the required score, or whether the rewards have been claimed.
class EventMilestoneCardView final : public Engine::Component {
public:
    static constexpr float FadedAlpha = 0.11f;
    Engine::Ref<Engine::Button> button, claimButton;

    /// index selects the picture of the box: later milestones show more valuable boxes. With hasClaimButton, the card
    /// has a button of its own for claiming, which is visible while the server holds unclaimed rewards.
    void Setup(const ScreenServices& services, const ArmsRaceMilestone& milestone, int index, bool showRewardItems,
               bool hasClaimButton);
    void Describe(Engine::Fields& fields) override;

private:
    void Wiggle(bool wiggles);

    Engine::Ref<Engine::Image> statusBackgroundImage, lootboxImage, glowImage;
    Engine::Ref<Engine::Entity> unlockAtLabelContainer, outerEventScoreContainer;
    Engine::Ref<Engine::Text> requiredScoreAmount, claimedLabelText, claimLabelText, outerEventScoreAmount;
    Engine::Ref<SimpleRewardsListView> rewardItems;
    Engine::Sprite canClaimSprite{"offer-light"}, cannotClaimSprite{"hud-panel"};
    std::vector<Engine::Sprite> lootboxImageByMilestoneIndex{
        "icon-chest-bronze", "icon-chest-silver", "icon-chest-gold", "icon-chest-platinum", "icon-chest-diamond"};
};

/// Mark on the progress bar, above the card of its milestone.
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

/// Shows all milestones of an event side by side, below a progress bar.
class ArmsRaceMilestonesView final : public Engine::Component {
public:
    Engine::Event<const ArmsRaceMilestone&> OnMilestoneClicked, OnClaimClicked;

    void Setup(const ScreenServices& services, const ArmsRaceProgress& newProgress, bool showRewardItems,
               bool hasClaimButtons = false);
    void Describe(Engine::Fields& fields) override;

private:
    void ShowFill(float value);
    /// Converts a position on the bar, from 0 to 1, to a horizontal anchor. The bar is mirrored in languages that are
    /// read from right to left.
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
