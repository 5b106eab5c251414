#pragma once

#include <optional>

#include "engine/base/Time.h"
#include "engine/ui/Control.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

struct IAPPiggyBankConfig;
struct MetagameIAPPiggyBank;

/// Shows how full the piggy bank is and how many diamonds it would pay now, with buttons to open it. The bank fills as
/// the player earns experience.
class IAPPiggyBankView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop, fullPiggyLastChanceRejectButton;
    Engine::Event<> OnInfoButton, OnPurchase;

    void SetInputBlockerVisible(bool isBlocking) { inputBlocker->Owner().SetActive(isBlocking); }
    void SetupView(const MetagameIAPPiggyBank& bank, const IAPPiggyBankConfig& bankConfig, int expirationSeconds,
                   const std::string& bankPrice);

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFixedStep() override;

private:
    void UpdateTimeLeft();

    Engine::Sprite iconEmpty{"bank-empty"}, iconPartiallyEmpty{"bank-low"}, iconPartiallyFull{"bank-half"},
        iconFull{"bank-full"};
    Engine::Ref<Engine::Image> inputBlocker, piggyRenderIcon, progressBarFill;
    Engine::Ref<Engine::Button> infoPanelButton;
    Engine::Ref<Engine::Text> level, hardCurrencyBubbleText, pointsMinText, pointsMaxText,
        partiallyFullPiggyCountdownText, fullPiggyCountdownText;
    Engine::Ref<Engine::RectTransform> progressBarBgRect, hardCurrencyBubble, pointsMinObject, pointsMaxObject;
    Engine::Ref<Engine::Entity> pointsMinReachedObject, pointsMaxReachedObject;
    // One panel for each state
    Engine::Ref<Engine::Entity> emptyPiggyBottomPanel, partiallyFullPiggyBottomPanel, fullPiggyBottomPanel,
        fullPiggyLastChanceBottomPanel;
    /// Buttons that open the bank. Their captions show the price.
    std::vector<Engine::Ref<Engine::Button>> purchaseButtons;

    std::optional<Engine::DateTime> expiresAt;
};

/// Button in the hangar that shows the piggy bank.
class IAPPiggyBankWidget final : public Engine::Component {
public:
    Engine::Event<> OnClick;

    /// Updates the button and makes it visible.
    void Setup(const MetagameIAPPiggyBank& bank, const IAPPiggyBankConfig& bankConfig, int expirationSeconds);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFixedStep() override;

private:
    Engine::Sprite iconEmpty{"bank-empty"}, iconPartiallyEmpty{"bank-low"}, iconPartiallyFull{"bank-half"},
        iconFull{"bank-full"};
    Engine::Color colorBlue = Engine::Color::Rgb(0x67D3FF), colorGold = Engine::Color::Rgb(0xFFC23D);
    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::Image> icon, borderGlow, progressBarFill;
    Engine::Ref<Engine::Entity> progressBar;
    Engine::Ref<Engine::Text> amountText, getNowText, timerCountdownText;

    std::optional<Engine::DateTime> expiresAt;
};

/// Popup that explains how the piggy bank works.
class IAPPiggyBankFeatureInfoView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop;

    /// xpRate: experience needed for one point. diamondRate: diamonds that one point is worth.
    void Setup(int xpRate, int diamondRate);

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> explanation1Text, explanation2Text, explanation3Text;
};

}  // namespace Stratolance
