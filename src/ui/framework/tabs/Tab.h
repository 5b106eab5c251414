#pragma once

#include "engine/ui/Control.h"

namespace Stratolance {

/// A button that stays highlighted while it is selected. In a layout file:
///     {"field": "settingsTabs", "items": [
///         {"text": "@clanInfo", "components": [{"type": "Tab", "tabId": "InfoTab"}]}, …]}
class Tab final : public Engine::Button {
public:
    Tab();

    /// Raised with the tab when it is clicked. Replaces Button::OnClick, which has no argument.
    Engine::Event<Tab&> OnClick;

    const std::string& TabId() const { return tabId; }
    void SetTabId(std::string newTabId) { tabId = std::move(newTabId); }
    bool IsSelected() const { return isSelected; }
    void SetIsSelected(bool value);

    void Describe(Engine::Fields& fields) override;

protected:
    /// The tab looks selected while it is pressed, too.
    bool ShowsSelected() const override { return isSelected || pressed; }
    void ShowState() override;

private:
    std::string tabId;
    bool isSelected = false;
};

/// Shows one of several parts of a view, chosen by a row of tabs. In a layout file:
///     {"type": "TabView", "InitialTab": "dailyTab", "Tabs": [
///         {"Tab": "dailyTab", "ContentContainer": "dailyPanel"}, {"Tab": "seasonTab", "ContentContainer":
///         "seasonPanel"}]}
class TabView final : public Engine::Component {
public:
    struct TabData {
        Engine::Ref<Stratolance::Tab> Tab;
        Engine::Ref<Engine::Entity> ContentContainer;
        void Describe(Engine::Fields& fields);
    };
    std::vector<TabData> Tabs;
    Engine::Ref<Tab> InitialTab;
    /// Raised with the id of the tab that is now shown.
    Engine::Event<const std::string&> OnTabChanged;

    /// Shows the initial tab. Call it once.
    void Setup();
    void ChangeTab(Tab& tab);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
};

/// A row of tabs in a view, one of which is selected. The view must describe it together with its own fields:
///     void Describe(Engine::Fields& fields) override { settingsTabSubscriber.Describe(fields); }
class SettingsTabSubscriber {
public:
    Engine::Event<const std::string&> OnTabSelected;

    /// From now on, touching a tab selects it. Also selects the tab with this index.
    void SubscribeToTabsSelection(int initialTabIndex);
    void UnsubscribeTabsSelection() { clicks.Clear(); }
    void SelectTab(Tab& clicked);

    void Describe(Engine::Fields& fields);

private:
    std::vector<Engine::Ref<Tab>> settingsTabs;
    Engine::Subscriptions clicks;
};

}  // namespace Stratolance
