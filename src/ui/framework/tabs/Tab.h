#pragma once

#include "engine/ui/Control.h"

namespace Stratolance {

/// A button that stays lit while what it stands for is shown. In view files:
///     {"field": "settingsTabs", "items": [
///         {"text": "@clanInfo", "components": [{"type": "Tab", "tabId": "InfoTab"}]}, …]}
class Tab final : public Engine::Button {
public:
    Tab();

    /// Instead of the button's own, which tells nothing of the tab.
    Engine::Event<Tab&> OnClick;

    const std::string& TabId() const { return tabId; }
    void SetTabId(std::string newTabId) { tabId = std::move(newTabId); }
    bool IsSelected() const { return isSelected; }
    void SetIsSelected(bool value);

    void Describe(Engine::Fields& fields) override;

protected:
    /// While it is pressed, too.
    bool ShowsSelected() const override { return isSelected || pressed; }
    void ShowState() override;

private:
    std::string tabId;
    bool isSelected = false;
};

/// Switches parts of one view by a row of tabs. In view files:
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
    /// The id of the tab that is shown now.
    Engine::Event<const std::string&> OnTabChanged;

    /// Shows the initial tab.
    void Setup();
    void ChangeTab(Tab& tab);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicks.Clear(); }

private:
    Engine::Subscriptions clicks;
};

/// A view's row of tabs, of which one is selected. The view describes its fields among its own:
///     void Describe(Engine::Fields& fields) override { settingsTabSubscriber.Describe(fields); }
class SettingsTabSubscriber {
public:
    Engine::Event<const std::string&> OnTabSelected;

    /// From here on touches select tabs, beginning with that one.
    void SubscribeToTabsSelection(int initialTabIndex);
    void UnsubscribeTabsSelection() { clicks.Clear(); }
    void SelectTab(Tab& clicked);
    void HideTab(std::string_view tabId);

    void Describe(Engine::Fields& fields);

private:
    std::vector<Engine::Ref<Tab>> settingsTabs;
    Engine::Subscriptions clicks;
};

}  // namespace Stratolance
