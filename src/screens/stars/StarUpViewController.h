#pragma once

#include "screens/common/ClickCooldown.h"
#include "screens/common/StarTierView.h"
#include "screens/common/TopBarViewController.h"
#include "screens/workshop/AircraftAttributesPanel.h"
#include "ui/framework/AttachableViewController.h"
#include "ui/framework/scroll/ScrollViewSelection.h"

namespace Stratolance {

struct Aircraft;

/// Card of one of the stars that an aircraft can reach.
class StarTierCardItem final : public Engine::Component {
public:
    /// cardStars is the number of stars on the card, starting at 1.
    void Setup(int ownedFragments, int cardStars, float statIncrement);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::CanvasGroup> canvasGroup;
    Engine::Ref<StarTierView> starTierView;
    Engine::Ref<Engine::Image> checkmark;
    Engine::Ref<Engine::Text> starsText, unlockText;
};

class StarUpView final : public AttachableView {
public:
    Engine::Ref<ScrollViewSelection> scrollView;
    Engine::Ref<StarTierCardItem> starTierCardPrefab;
    Engine::Ref<Engine::Text> aircraftNameText, powerText;
    Engine::Ref<StarTierView> starTierView;
    Engine::Ref<AircraftAttributeBars> attributes;
    /// specificShardButton pays only with the aircraft's own shards, genericShardButton also with generic shards of its
    /// rarity.
    Engine::Ref<Engine::Button> specificShardButton, genericShardButton;
    Engine::Ref<Engine::Button> infoButton;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    std::vector<std::string> OnboardingSteps() const override {
        return {"IntroduceDecalsStep", "IntroducePaintJobsStep"};
    }
    void Describe(Engine::Fields& fields) override;
};

/// Workshop tab in which the player buys stars for the selected aircraft, fragment by fragment, with shards.
class StarUpViewController final : public AttachableViewControllerImplementation<StarUpView>, private ScreenServices {
public:
    static constexpr int TotalStarTiers = 5;

    explicit StarUpViewController(const ScreenServices& services);

private:
    void Present() override;
    void SetupStarCardsList();
    void SetupAttributesPanel();
    /// Shows the cost of the next fragment on the buttons. Pass a negative cost if there is no next fragment.
    void ShowCosts(int cost);
    void HandlePurchaseClick(bool withGenericShards);
    int64_t SpecificShards() const;
    int64_t GenericShards() const;
    /// Returns the number of shards that the next fragment costs. Negative if there is no next fragment.
    int NextCost() const;

    /// The aircraft that was selected when the tab was created. Null before the login.
    const Aircraft* currentAircraft;
    std::vector<StarTierCardItem*> cards;
    ClickCooldown cooldown;
};

}  // namespace Stratolance
