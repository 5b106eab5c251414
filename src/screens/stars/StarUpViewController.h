#pragma once

#include "screens/common/ClickCooldown.h"
#include "screens/common/StarTierView.h"
#include "screens/common/TopBarViewController.h"
#include "screens/workshop/AircraftAttributesPanel.h"
#include "ui/framework/AttachableViewController.h"
#include "ui/framework/scroll/ScrollViewSelection.h"

namespace Stratolance {

struct Aircraft;

/// One of the stars that an aircraft can reach.
class StarTierCardItem final : public Engine::Component {
public:
    /// cardStars: from 1.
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
    /// For the aircraft's own shards alone, and for those of its rarity too.
    Engine::Ref<Engine::Button> specificShardButton, genericShardButton;
    Engine::Ref<Engine::Button> infoButton;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    std::vector<std::string> OnboardingSteps() const override {
        return {"IntroduceDecalsStep", "IntroducePaintJobsStep"};
    }
    void Describe(Engine::Fields& fields) override;
};

/// The workshop's tab in which the selected aircraft rises in stars, fragment by fragment, for shards.
class StarUpViewController final : public AttachableViewControllerImplementation<StarUpView>, private ScreenServices {
public:
    static constexpr int TotalStarTiers = 5;

    explicit StarUpViewController(const ScreenServices& services);

private:
    void Present() override;
    void SetupStarCardsList();
    void SetupAttributesPanel();
    /// Of the next fragment, on the buttons. Negative for none.
    void ShowCosts(int cost);
    void HandlePurchaseClick(bool withGenericShards);
    int64_t SpecificShards() const;
    int64_t GenericShards() const;
    /// Of the next fragment. Negative when there is none.
    int NextCost() const;

    /// The one that was selected when the tab was made; null before the login.
    const Aircraft* currentAircraft;
    std::vector<StarTierCardItem*> cards;
    ClickCooldown cooldown;
};

}  // namespace Stratolance
