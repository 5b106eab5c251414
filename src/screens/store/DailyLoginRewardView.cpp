/*
 * Draws the calendars of daily rewards: a row of tabs, a grid of cards and a countdown. The
 * controller fills plain DailyLoginRewardDay values and passes them to SetupCalendar, which
 * destroys the old cards and builds new ones from them. Tabs are added once through AddTab and
 * stay, and SetupCalendar only changes which one is selected. Presses on a card come back through
 * OnAsked and move the one info bubble that all cards share. Clicks on tabs and on the claim
 * button leave the view as events.
 */
#include "screens/store/DailyLoginRewardView.h"

#include "core/utilities/FormatUtils.h"
#include "data/items/ConsumableCollection.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Tween.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"
#include "screens/customization/CustomizationUtils.h"
#include "ui/framework/widgets/BadgeView.h"

namespace Stratolance {

const Engine::RegisterComponents<DailyLoginRewardItemView, DailyLoginRewardView> registered;

// Any type other than "hard" is shown as coins, so callers must filter out other currencies first.
// The tier stays 0, which keeps the tier badge hidden.
void DailyLoginRewardDay::ShowCurrency(std::string_view type, int64_t newAmount) {
    const bool hard = type == "hard";
    picture = hard ? "icon-hard" : "icon-soft";
    background = hard ? "frame-diamonds" : "frame-coins";
    color = Engine::Color::Rgb(hard ? 0x3F8CFF : 0xFFB52E);
    name = CapitalText(hard ? "diamonds" : "coins");
    description = Dravo::LocalizationManager::GetLocalizedString(hard ? "diamondsDescription" : "coinsDescription");
    amount = newAmount;
}

void DailyLoginRewardDay::ShowConsumable(const Consumable& consumable, int newAmount,
                                         const RemoteConfigCollection& configs) {
    // The display info is dereferenced without a check, so the consumable must have one.
    const ConsumableDisplayInfo& info = *consumable.consumableDisplayInfo;
    picture = info.Icon();
    background = info.Background();
    color = info.RarityColor();
    name = info.GetNameLocalized();
    description = "[" + info.ConsumableTypeLocalized(Dravo::LocalizationPreprocess::None) + "] " +
                  CustomizationUtils::GetConsumableDescription(info, configs);
    tier = consumable.tier;
    amount = newAmount;
}

void DailyLoginRewardItemView::Describe(Engine::Fields& fields) {
    fields("contents", contents)("background", background)("itemImage", itemImage)("selection", selection)("checkMark",
                                                                                                           checkMark);
    fields("tierBadge", tierBadge)("dayLabel", dayLabel)("amountLabel", amountLabel)("tierText", tierText);
    fields("collectMotion", collectMotion);
}

void DailyLoginRewardItemView::Setup(const DailyLoginRewardDay& newDay) {
    using State = DailyLoginRewardDay::State;
    day = newDay;
    // Only a ready day is fully opaque. Locked days are drawn at 0.3 and collected ones at 0.17,
    // so the collected ones are the faintest.
    contents->SetAlpha(day.state == State::Ready ? 1.0f : day.state == State::Locked ? 0.3f : 0.17f);
    background->SetPicture(day.background);
    // A day without a background picture, such as an unknown item with the gift icon, hides the
    // image instead of drawing an empty one.
    background->Owner().SetActive(!day.background.empty());
    itemImage->SetPicture(day.picture);
    dayLabel->SetText(CapitalText("dailyRewardsDay", day.day));
    amountLabel->SetText("+" + FormatUtils::FormatInteger(day.amount));
    selection->Owner().SetActive(day.selected);
    checkMark->Owner().SetActive(day.state == State::Collected);
    // Tier 0 means that the reward has no tier, so its badge is hidden.
    tierBadge->Owner().SetActive(day.tier > 0);
    tierText->SetText(FormatUtils::DecimalToRoman(day.tier));
}

// The labels are shifted relative to where they are now, so call this once for a new card. A
// second call would move them by another 16 units, while the picture's scale would stay at 1.7.
void DailyLoginRewardItemView::FillHighCard() {
    constexpr float PictureScale = 1.7f, FrameGrowth = 16;
    itemImage->Owner().SetLocalScale({PictureScale, PictureScale, 1});
    // High cards have a thicker frame, so the labels must move.
    const std::pair<Engine::Text&, float> labels[] = {{*dayLabel, -FrameGrowth}, {*amountLabel, FrameGrowth}};
    for (auto& [label, shift] : labels) {
        label.GetRect().SetAnchoredPosition(label.GetRect().AnchoredPosition() + Engine::Vector2{0, shift});
    }
}

void DailyLoginRewardItemView::ShowInfo(InfoBubbleView& bubble, bool asked) const {
    // Releasing the card hides the bubble. So does a reward without a name, because there is
    // nothing to explain.
    if (!asked || day.name.empty()) return bubble.Hide();
    bubble.SetTitle(day.name);
    bubble.SetMessage(day.description);
    // The bubble is above the lower cards and below the upper ones, where it would leave the screen otherwise.
    const bool low = Owner().Position().y < Owner().Parent()->Position().y;
    // The offset is in the card's own units, so it is multiplied by the world scale. At a scale of
    // 0.5, a card below the middle of its parent puts the bubble 105 world units above itself.
    const float distance = (low ? 210.0f : -210.0f) * Owner().LossyScale().y;
    bubble.Owner().SetPosition(Owner().Position() + Engine::Vector3{0, distance, 0});
    bubble.Show();
}

// DailyLoginRewardView

void DailyLoginRewardView::Describe(Engine::Fields& fields) {
    fields("closeButton", closeButton)("backdrop", overlayButton)("claimButton", claimButton);
    fields("titleLabel", titleLabel)("daysRemainingLabel", daysRemainingLabel)("nextRewardLabel", nextRewardLabel);
    fields("noRewardAvailableLabel", noRewardAvailableLabel)("tabContainer", tabContainer)("itemsGrid", itemsGrid);
    fields("tabPrefab", tabPrefab)("itemsPrefab", itemsPrefab)("infoBubble", infoBubble);
}

void DailyLoginRewardView::OnCreate() {
    claimButton->OnClick.Add([this] { OnClaim(); });
}

/// Returns the layout of a calendar's cards. A calendar of up to seven days has a single row of large cards.
static DailyLoginRewardView::Cards CardsOf(size_t days) {
    return {days > 28 ? 8 : 7, {days > 28 ? 176.0f : 204.0f, days > 7 ? 156.0f : 320.0f}};
}

void DailyLoginRewardView::AddTab(const std::string& id, const std::string& caption, size_t days) {
    // All calendars have the height of the highest one. Otherwise the buttons would move when the player changes tabs.
    Engine::GridLayout& grid = *itemsGrid->Owner().Get<Engine::GridLayout>();
    const Cards cards = CardsOf(days);
    const float rows = std::ceil(float(days) / float(cards.columns));
    auto& room = itemsGrid->Owner().GetOrAdd<Engine::LayoutElement>();
    // The last row has no gap after it, hence the subtraction. A calendar of 30 days has 8 columns
    // and 4 rows, so it needs 4 * 156 plus 3 gaps. The maximum keeps the height of earlier tabs,
    // so the order in which tabs are added doesn't matter.
    room.minHeight = std::max(room.minHeight.value_or(0), rows * (cards.size.y + grid.spacing) - grid.spacing);
    room.Changed();

    Tab& tab = AddRow(*tabPrefab, tabContainer->Owner());
    tab.SetTabId(id);
    tab.SetCaption(caption);
    const BadgeType waiting = id == "monthly" ? BadgeType::MonthlyRewardClaimable
                              : id == "event" ? BadgeType::EventRewardClaimable
                                              : BadgeType::PremiumRewardClaimable;
    // The tab prefab carries badges of several types. Only the one that matches this calendar may
    // stay, or the tab would also signal rewards of other calendars. Any id besides "monthly" and
    // "event" counts as premium.
    for (BadgeView* badge : tab.Owner().GetAllInChildren<BadgeView>(true)) {
        if (badge->Type() != waiting) badge->Owner().Destroy();
    }
    tabClicks += tab.OnClick.Subscribe([this](Tab& clicked) { OnTabClick(clicked.TabId()); });
    calendarTabs.push_back(&tab);
}

/// The gaps between the cards don't allow more.
static constexpr float HighlightScale = 1.13f;

void DailyLoginRewardView::SetupCalendar(const std::string& tabId, const std::string& title,
                                         const std::vector<DailyLoginRewardDay>& days) {
    for (auto& tab : calendarTabs) tab->SetIsSelected(tab->TabId() == tabId);
    titleLabel->SetText(title);
    noRewardAvailableLabel->Owner().SetActive(days.empty());
    claimButton->Owner().SetActive(!days.empty());
    claimButton->SetInteractable(
        std::ranges::any_of(days, [](auto& day) { return day.state == DailyLoginRewardDay::State::Ready; }));

    Engine::GridLayout& grid = *itemsGrid->Owner().Get<Engine::GridLayout>();
    const Cards cards = CardsOf(days.size());
    grid.count = cards.columns;
    grid.cellSize = cards.size;
    grid.Changed();
    // The old cards go at once, so that they don't share the grid with the new ones. Their
    // subscriptions are cleared too, and the bubble is hidden because the card it explained no
    // longer exists.
    for (auto& item : itemViews) item->Owner().DestroyNow();
    itemViews.clear();
    itemPresses.Clear();
    infoBubble->Hide();
    for (const DailyLoginRewardDay& day : days) {
        // Skipped days still count in days.size(), so the layout is that of the whole calendar,
        // and a position in itemViews need not match the day's number.
        if (day.picture.empty()) continue;
        DailyLoginRewardItemView& item = AddRow(*itemsPrefab, itemsGrid->Owner());
        itemViews.push_back(&item);
        item.Setup(day);
        if (days.size() <= 7) item.FillHighCard();
        // Enlarge the last day of a week, because it has the best reward.
        if (days.size() == 7 && day.day == 7) item.Owner().SetLocalScale({HighlightScale, HighlightScale, 1});
        itemPresses += item.OnAsked.Subscribe([this, &item](bool asked) { item.ShowInfo(*infoBubble, asked); });
    }
}

void DailyLoginRewardView::ExecuteCollectFeedback(int dayToCollect) {
    // Cards are found by the day's number and not by position, because days without a picture have
    // no card. If the day has none, nothing is played.
    const auto item = std::ranges::find_if(itemViews, [&](auto& one) { return one->Day().day == dayToCollect; });
    if (item != itemViews.end()) (*item)->PlayCollectFeedback();
}

void DailyLoginRewardView::SetupTimeToNextReward(std::optional<Engine::DateTime> nextClaimAfter) {
    nextRewardTime = nextClaimAfter;
    nextRewardLabel->Owner().SetActive(nextRewardTime.has_value());
    // Fills in the label right away, so that it doesn't show an old time until the next frame.
    OnFrame();
}

void DailyLoginRewardView::OnFrame() {
    if (!nextRewardTime) return;
    // Once the time has passed, the countdown stays at zero instead of turning negative.
    const Engine::TimeSpan left = std::max(*nextRewardTime - AppDateTime::UtcNow(), Engine::TimeSpan());
    nextRewardLabel->SetText(
        Dravo::LocalizationManager::GetLocalizedString("dailyRewardsNextReward", FormatUtils::TimeSpanShort(left)));
}

}  // namespace Stratolance
