#include "screens/store/DailyLoginRewardView.h"

#include "core/utilities/FormatUtils.h"
#include "engine/ui/Layout.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

static const Engine::RegisterComponents<DailyLoginRewardItemView, DailyLoginRewardView> dailyLoginViewsRegistered;

void DailyLoginRewardItemView::Describe(Engine::Fields& fields) {
    fields("canvasGroup", canvasGroup)("itemImage", itemImage)("selection", selection)("checkMark", checkMark);
    fields("tierBadge", tierBadge)("dayLabel", dayLabel)("amountLabel", amountLabel)("tierText", tierText);
}

void DailyLoginRewardItemView::Setup(const DailyLoginRewardDay& newDay) {
    using State = DailyLoginRewardDay::State;
    day = newDay;
    canvasGroup->SetAlpha(day.state == State::Ready ? 1.0f : day.state == State::Locked ? 0.3f : 0.17f);
    itemImage->SetPicture(day.picture);
    dayLabel->SetText(Dravo::LocalizationManager::GetLocalizedStringWithPreprocessing(
        "dailyRewardsDay", Dravo::LocalizationPreprocess::AllUpperCase, day.day));
    amountLabel->SetText("+" + FormatUtils::FormatInteger(day.amount));
    selection->Owner().SetActive(day.selected);
    checkMark->Owner().SetActive(day.state == State::Collected);
    tierBadge->Owner().SetActive(day.tier > 0);
    tierText->SetText(FormatUtils::DecimalToRoman(day.tier));
}

void DailyLoginRewardView::Describe(Engine::Fields& fields) {
    fields("closeButton", closeButton)("backdrop", overlayButton)("claimButton", claimButton);
    fields("titleLabel", titleLabel)("daysRemainingLabel", daysRemainingLabel)("nextRewardLabel", nextRewardLabel);
    fields("noRewardAvailableLabel", noRewardAvailableLabel)("tabContainer", tabContainer)("itemsGrid", itemsGrid);
    fields("tabPrefab", tabPrefab)("itemsPrefab", itemsPrefab);
}

void DailyLoginRewardView::OnEnable() {
    RegularView::OnEnable();
    clicks += closeButton->OnClick.Subscribe([this] { OnClose(); });
    clicks += overlayButton->OnClick.Subscribe([this] { OnClose(); });
    clicks += claimButton->OnClick.Subscribe([this] { OnClaim(); });
}

void DailyLoginRewardView::OnDisable() {
    RegularView::OnDisable();
    clicks.Clear();
}

void DailyLoginRewardView::AddTab(const std::string& id, const std::string& caption) {
    Engine::Entity& copy = tabPrefab->Owner().Clone(&tabContainer->Owner());
    copy.SetActive(true);
    Tab& tab = *copy.Get<Tab>();
    tab.SetTabId(id);
    tab.SetCaption(caption);
    tabClicks += tab.OnClick.Subscribe([this](Tab& clicked) { OnTabClick(clicked.TabId()); });
    calendarTabs.push_back(&tab);
}

void DailyLoginRewardView::SetupCalendar(const std::string& tabId, const std::string& title,
                                         const std::vector<DailyLoginRewardDay>& days) {
    for (auto& tab : calendarTabs) tab->SetIsSelected(tab->TabId() == tabId);
    titleLabel->SetText(title);
    noRewardAvailableLabel->Owner().SetActive(days.empty());
    claimButton->Owner().SetActive(!days.empty());
    claimButton->SetInteractable(
        std::ranges::any_of(days, [](auto& day) { return day.state == DailyLoginRewardDay::State::Ready; }));

    // A week stands in one row of large cards.
    Engine::GridLayout& grid = *itemsGrid->Owner().Get<Engine::GridLayout>();
    grid.count = days.size() > 28 ? 8 : 7;
    grid.cellSize = {days.size() > 28 ? 176.0f : 204.0f, days.size() > 7 ? 156.0f : 320.0f};
    grid.Changed();
    for (auto& item : itemViews) item->Owner().Destroy();
    itemViews.clear();
    for (const DailyLoginRewardDay& day : days) {
        Engine::Entity& copy = itemsPrefab->Owner().Clone(&itemsGrid->Owner());
        copy.SetActive(true);
        itemViews.push_back(copy.Get<DailyLoginRewardItemView>());
        itemViews.back()->Setup(day);
    }
}

void DailyLoginRewardView::SetupTimeToNextReward(std::optional<Engine::DateTime> nextClaimAfter) {
    nextRewardTime = nextClaimAfter;
    nextRewardLabel->Owner().SetActive(nextRewardTime.has_value());
    OnFrame();
}

void DailyLoginRewardView::OnFrame() {
    if (!nextRewardTime) return;
    const Engine::TimeSpan left = std::max(*nextRewardTime - AppDateTime::UtcNow(), Engine::TimeSpan());
    nextRewardLabel->SetText(
        Dravo::LocalizationManager::GetLocalizedString("dailyRewardsNextReward", FormatUtils::TimeSpanShort(left)));
}

}  // namespace Stratolance
