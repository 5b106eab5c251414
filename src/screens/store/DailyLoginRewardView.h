#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "screens/rewards/CollectRewardSetColor.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/tabs/Tab.h"
#include "ui/framework/widgets/Bubbles.h"

namespace Stratolance {

struct Consumable;
class RemoteConfigCollection;

/// What the card of one calendar day shows.
struct DailyLoginRewardDay {
    enum class State { Locked, Ready, Collected };
    int day = 0;
    State state = State::Locked;
    /// True for the day that is collected next.
    bool selected = false;
    /// Without a picture, the day gets no card.
    std::string picture;
    int64_t amount = 0;
    int tier = 0;
    /// Picture behind the reward. Its frame shows how rare the reward is.
    std::string background;
    Engine::Color color = Engine::Color::White;
    /// Texts of the bubble that explains the reward.
    std::string name, description;

    // These set the reward of the day
    void ShowCurrency(std::string_view type, int64_t newAmount);
    void ShowConsumable(const Consumable& consumable, int newAmount, const RemoteConfigCollection& configs);
};

class DailyLoginRewardItemView final : public Engine::Component, public Engine::IPointerPress {
public:
    /// Raised with true when the player presses the card, and with false when they release it.
    Engine::Event<bool> OnAsked;

    void Setup(const DailyLoginRewardDay& newDay);
    const DailyLoginRewardDay& Day() const { return day; }
    /// Enlarges the picture, for cards that are taller than usual.
    void FillHighCard();
    /// Plays the animation of a reward that is being collected.
    void PlayCollectFeedback() { collectMotion->RollCollectFeedback(day.color, true); }

    /// Explains the reward in a bubble beside the card, or hides the bubble. Call it when OnAsked is raised.
    void ShowInfo(InfoBubbleView& bubble, bool asked) const;

    void Describe(Engine::Fields& fields) override;
    void OnPointerDown(const Engine::PointerData&) override { OnAsked(true); }
    void OnPointerUp(const Engine::PointerData&) override { OnAsked(false); }

private:
    Engine::Ref<Engine::CanvasGroup> contents;
    Engine::Ref<Engine::Image> background, itemImage, selection, checkMark, tierBadge;
    Engine::Ref<Engine::Text> dayLabel, amountLabel, tierText;
    Engine::Ref<CollectRewardSetColor> collectMotion;
    DailyLoginRewardDay day;
};

/// Popup with the calendars of daily rewards, each on a tab of its own.
class DailyLoginRewardView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, overlayButton;
    Engine::Event<> OnClaim;
    Engine::Event<const std::string&> OnTabClick;

    struct Cards {
        int columns;
        Engine::Vector2 size;
    };
    void AddTab(const std::string& id, const std::string& caption, size_t days);
    /// Shows a calendar. If days is empty, shows the text of SetTextWithoutRewards.
    void SetupCalendar(const std::string& tabId, const std::string& title,
                       const std::vector<DailyLoginRewardDay>& days);
    void SetTextWithoutRewards(const std::string& text) { noRewardAvailableLabel->SetText(text); }
    /// Shows a text that says how long the calendar lasts. Pass an empty text if it has no end.
    void SetDaysRemaining(const std::string& text) { daysRemainingLabel->SetText(text); }
    /// Shows a countdown to the next reward, or none if the time is empty.
    void SetupTimeToNextReward(std::optional<Engine::DateTime> nextClaimAfter);
    const std::vector<Engine::Ref<DailyLoginRewardItemView>>& Items() const { return itemViews; }
    void ExecuteCollectFeedback(int dayToCollect);
    Engine::Button& ClaimButton() const { return *claimButton; }

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFrame() override;

private:
    Engine::Ref<Engine::Button> claimButton;
    Engine::Ref<Engine::Text> titleLabel, daysRemainingLabel, nextRewardLabel, noRewardAvailableLabel;
    Engine::Ref<Engine::RectTransform> tabContainer, itemsGrid;
    Engine::Ref<Tab> tabPrefab;
    Engine::Ref<DailyLoginRewardItemView> itemsPrefab;
    Engine::Ref<InfoBubbleView> infoBubble;

    std::vector<Engine::Ref<Tab>> calendarTabs;
    std::vector<Engine::Ref<DailyLoginRewardItemView>> itemViews;
    std::optional<Engine::DateTime> nextRewardTime;
    Engine::Subscriptions tabClicks, itemPresses;
};

}  // namespace Stratolance
