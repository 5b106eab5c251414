#pragma once

#include "core/utilities/FormatUtils.h"
#include "data/events/EventsData.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/RegularView.h"

/// Popups that announce rush events, which lower prices or raise rewards for a limited time. Each opens by itself once
/// per event, and whenever the player presses the event's widget.
namespace Stratolance {

class RushPopupView : public RegularView {
public:
    Engine::Ref<Engine::Button> okButton, closeButton, backdrop;

    /// Sets the end of the event, to which the popup counts down.
    void SetEventEnd(Engine::DateTime end);

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override {
        fields("okButton", okButton)("closeButton", closeButton)("backdrop", backdrop)("timeLeftText", timeLeftText);
    }
    void OnFixedStep() override;

protected:
    virtual std::string TimeText(Engine::TimeSpan left) const { return FormatUtils::TimeSpanShort(left); }

private:
    Engine::Ref<Engine::Text> timeLeftText;
    Engine::DateTime eventEndTime;
};

class JetRushPopupView final : public RushPopupView {
public:
    // The reductions are in percent. A reduction of 0 is hidden.
    void Setup(Engine::DateTime endTime, int costDiscount, int timeReduction);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> costPanel, timePanel;
    Engine::Ref<Engine::Text> costDiscountText, timeReductionText;
};

class BattleRushPopupView final : public RushPopupView {
public:
    // The bonuses are in percent. A bonus of 0 is hidden.
    void Setup(Engine::DateTime endTime, int xpPercentage, int softPercentage);
    void Describe(Engine::Fields& fields) override;

private:
    std::string TimeText(Engine::TimeSpan left) const override { return FormatUtils::TimeSpanShortest(left); }

    Engine::Ref<Engine::Entity> xpBonus, softBonus, plusSign;
    Engine::Ref<Engine::Text> xpBonusText, softBonusText;
};

/// Shows how much more lootboxes of one quality contain. Hidden if they contain no more than usual.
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

/// Announces that upgrades are cheaper and faster. Leads to the workshop.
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

/// Announces that matches pay more.
class BattleRushPopupViewController final : public ViewControllerImplementation<BattleRushPopupView> {
public:
    explicit BattleRushPopupViewController(BattleRushConfig config) : battleRushConfig(std::move(config)) {}

private:
    void Present() override;
    void Dismiss() override;

    BattleRushConfig battleRushConfig;
};

/// Announces that lootboxes contain more.
class SupplyRushPopupViewController final : public ViewControllerImplementation<SupplyRushPopupView> {
public:
    explicit SupplyRushPopupViewController(SupplyRushConfig config) : supplyRushConfig(std::move(config)) {}

private:
    void Present() override;
    void Dismiss() override;

    SupplyRushConfig supplyRushConfig;
};

}  // namespace Stratolance
