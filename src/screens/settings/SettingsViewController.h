#pragma once

#include "core/input/ControllerInputManager.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/tabs/Tab.h"

namespace Stratolance {

/// Something that the player can choose, as the screen shows it.
struct SettingRowData {
    /// The key of its name.
    std::string name;
    std::vector<std::string> options;
    /// Which one is on now; -1 for none.
    std::function<int()> selected;
    std::function<void(int option)> choose;
};

/// A name, and beside it what can be chosen.
class SettingRow final : public Engine::Component {
public:
    void Setup(SettingRowData newData);
    /// Shows what is on now.
    void Refresh();

    void Describe(Engine::Fields& fields) override {
        fields("nameText", nameText)("optionHolder", optionHolder)("optionTemplate", optionTemplate);
    }

private:
    Engine::Ref<Engine::Text> nameText;
    Engine::Ref<Engine::Entity> optionHolder;
    Engine::Ref<Tab> optionTemplate;
    std::vector<Engine::Ref<Tab>> options;
    SettingRowData data;
    Engine::Subscriptions clicks;
};

class SettingsView final : public TopBarView {
public:
    enum class TabType { General, Game, Graphics, Controls, Account };

    SettingsTabSubscriber settingsTabSubscriber;

    void ShowRows(std::vector<SettingRowData> rows);
    void RefreshRows();
    void SetupGameInfos();

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> rowHolder;
    Engine::Ref<SettingRow> rowTemplate;
    Engine::Ref<Engine::Text> gameInfoText;
    std::vector<Engine::Ref<SettingRow>> shownRows;
};

/// The player's settings. Each change counts and is stored at once; language and graphics begin the game anew.
class SettingsViewController final : public TopBarViewControllerImplementation<SettingsView> {
public:
    SettingsViewController(const ScreenServices& services, IAppDelegate& appDelegate)
        : TopBarViewControllerImplementation(services, "settingsTitle"), appDelegate(appDelegate) {}

    /// Before it is presented.
    void SetupInitialTab(SettingsView::TabType tab) { initialTab = tab; }

private:
    using Rows = std::vector<SettingRowData>;

    void Present() override;
    void HandleTopBar(const std::string& button) override;
    void ShowTab(const std::string& tabId);
    Rows General();
    Rows Game();
    void AddServerRegions(Rows& rows);
    Rows Graphics();
    Rows Controls();
    Rows Account();
    void ChooseLanguage();
    void OpenPage(const std::string& address);

    IAppDelegate& appDelegate;
    SettingsView::TabType initialTab = SettingsView::TabType::General;
};

}  // namespace Stratolance
