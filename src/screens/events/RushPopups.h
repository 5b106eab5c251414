#pragma once

#include "data/events/EventsData.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/RegularView.h"

/// Each rush event announces itself once every time it comes, and when the player clicks on it.
namespace Stratolance {

class RushPopupView : public RegularView {
public:
    Engine::Ref<Engine::Button> okButton, closeButton, backdrop;

    /// Tells how long it still lasts.
    void SetEventEnd(Engine::DateTime end);

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override {
        fields("okButton", okButton)("closeButton", closeButton)("backdrop", backdrop)("timeLeftText", timeLeftText);
    }
    void OnFixedStep() override;

private:
    Engine::Ref<Engine::Text> timeLeftText;
    Engine::DateTime eventEndTime;
};

class JetRushPopupView final : public RushPopupView {
public:
    // In percent; 0 hides it.
    void Setup(Engine::DateTime endTime, int costDiscount, int timeReduction);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> costPanel, timePanel;
    Engine::Ref<Engine::Text> costDiscountText, timeReductionText;
};

class BattleRushPopupView final : public RushPopupView {
public:
    // In percent; 0 hides it.
    void Setup(Engine::DateTime endTime, int xpPercentage, int softPercentage);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> xpBonus, softBonus, plusSign;
    Engine::Ref<Engine::Text> xpBonusText, softBonusText;
};

/// What boxes of one quality hold more. Hidden when it is nothing.
class SupplyRushPopupItem final : public Engine::Component {
public:
    void Setup(const LootboxBonuses& bonuses);
    void Describe(Engine::Fields& fields) override {
        fields("softBonusText", softBonusText)("hardBonusText", hardBonusText)("itemsBonusText", itemsBonusText);
        fields("boxImage", boxImage);
    }

private:
    Engine::Ref<Engine::Text> softBonusText, hardBonusText, itemsBonusText;
    Engine::Ref<Engine::Image> boxImage;
};

class SupplyRushPopupView final : public RushPopupView {
public:
    void Setup(Engine::DateTime endTime, const SupplyRushMetadata& rush);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<SupplyRushPopupItem> bronzeItem, silverItem, goldItem, platinumItem, diamondItem;
};

/// Upgrades are cheaper and faster: leads to them.
class JetRushPopupViewController final : public ViewControllerImplementation<JetRushPopupView>, private ScreenServices {
public:
    JetRushPopupViewController(const ScreenServices& services, JetRushConfig config)
        : ScreenServices(services), jetRushConfig(std::move(config)) {
        FadeOutSeconds = 0.4f;
    }

private:
    void Present() override;
    void Dismiss() override;

    JetRushConfig jetRushConfig;
};

/// Battles pay more.
class BattleRushPopupViewController final : public ViewControllerImplementation<BattleRushPopupView> {
public:
    explicit BattleRushPopupViewController(BattleRushConfig config) : battleRushConfig(std::move(config)) {}

private:
    void Present() override;
    void Dismiss() override;

    BattleRushConfig battleRushConfig;
};

/// Boxes hold more.
class SupplyRushPopupViewController final : public ViewControllerImplementation<SupplyRushPopupView> {
public:
    explicit SupplyRushPopupViewController(SupplyRushConfig config) : supplyRushConfig(std::move(config)) {}

private:
    void Present() override;
    void Dismiss() override;

    SupplyRushConfig supplyRushConfig;
};

}  // namespace Stratolance
