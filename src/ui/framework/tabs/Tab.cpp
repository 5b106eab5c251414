/*
 * Turns button clicks into tab selection. A Tab passes itself on through its own OnClick, and
 * either TabView or SettingsTabSubscriber answers by updating the selected state of its whole row
 * and raising an event with the tab's id. TabView also switches the panels.
 */
#include "ui/framework/tabs/Tab.h"

#include "core/audio/FeedbackManager.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<Tab, TabView> registered;
}

Tab::Tab() {
    style = "tab";
    Button::OnClick.Add([this] {
        FeedbackManager::PlayGeneralToggleSwitch();
        OnClick(*this);
    });
}

void Tab::SetIsSelected(bool value) {
    isSelected = value;
    ShowState();
}

void Tab::ShowState() {
    Button::ShowState();
    // Has to follow the base call, whose shading would otherwise replace the white.
    if (isSelected && background && LooksUsable()) Shade(*background, Engine::Color::White);
}

void Tab::Describe(Engine::Fields& fields) {
    Button::Describe(fields);
    fields("tabId", tabId)("isSelected", isSelected);
}

void TabView::OnCreate() {
    for (const TabData& data : Tabs) data.Tab->OnClick.Add([this](Tab& tab) { ChangeTab(tab); });
}

// An initial tab that isn't in Tabs is ignored. Otherwise OnTabChanged is raised here, so
// listeners must be added earlier.
void TabView::Setup() {
    for (const TabData& data : Tabs) {
        if (data.Tab && data.Tab == InitialTab) return ChangeTab(*InitialTab);
    }
}

void TabView::ChangeTab(Tab& tab) {
    // The loop runs over a copy, so listeners may change Tabs. They are called in mid-loop: if the
    // second of three tabs is chosen, the third panel hasn't been hidden yet.
    for (const TabData& data : std::vector(Tabs)) {
        bool selected = data.Tab == &tab;
        data.Tab->SetIsSelected(selected);
        data.ContentContainer->SetActive(selected);
        if (selected) OnTabChanged(tab.TabId());
    }
}

void SettingsTabSubscriber::SubscribeToTabsSelection(int initialTabIndex) {
    // Each call adds handlers, so unsubscribe before calling it again, or one click raises
    // OnTabSelected twice.
    for (const auto& tab : settingsTabs) clicks += tab->OnClick.Subscribe([this](Tab& clicked) { SelectTab(clicked); });
    // A negative index becomes a huge size_t and selects nothing.
    if (size_t(initialTabIndex) < settingsTabs.size()) SelectTab(*settingsTabs[size_t(initialTabIndex)]);
}

void SettingsTabSubscriber::SelectTab(Tab& clicked) {
    for (const auto& tab : settingsTabs) tab->SetIsSelected(tab == &clicked);
    OnTabSelected(clicked.TabId());
}

void TabView::TabData::Describe(Engine::Fields& fields) {
    fields("Tab", Tab)("ContentContainer", ContentContainer);
}
void TabView::Describe(Engine::Fields& fields) {
    fields("Tabs", Tabs)("InitialTab", InitialTab);
}
void SettingsTabSubscriber::Describe(Engine::Fields& fields) {
    fields("settingsTabs", settingsTabs);
}

}  // namespace Stratolance
