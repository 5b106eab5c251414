#pragma once

#include "core/input/ControllerInputManager.h"
#include "engine/ui/Image.h"
#include "engine/world/Task.h"
#include "libs/quenza/QuenzaError.h"
#include "platform/services/metagameconnection/recovery/LoginProvider.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/tabs/Tab.h"

namespace Harrowen::Authentication {
struct Player;
}

namespace Stratolance {

/// A setting and its options, shown as one row.
struct SettingRowData {
    /// Localization key of the setting's name.
    std::string name;
    std::vector<std::string> options;
    /// Returns the index of the current option, or -1 if none is selected.
    std::function<int()> selected;
    std::function<void(int option)> choose;
    /// Replaces {0} in the setting's name.
    std::string argument = {};
};

/// Row with the name of a setting and a button for each of its options.
class SettingRow final : public Engine::Component {
public:
    void Setup(SettingRowData newData);
    /// Lets the options begin in the middle of a row that is as wide as the page, where the arrow keys find them from
    /// every tab. If they need more than half of the row, they stay at its end.
    void CenterOptions();
    /// Highlights the option that is selected now.
    void Refresh();

    void Describe(Engine::Fields& fields) override;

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
    void SetInputBlockerVisible(bool visible) { inputBlocker->Owner().SetActive(visible); }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> rowHolder;
    Engine::Ref<SettingRow> rowTemplate;
    Engine::Ref<Engine::Text> gameInfoText;
    Engine::Ref<Engine::Image> inputBlocker;
    std::vector<Engine::Ref<SettingRow>> shownRows;
};

/// Screen with the player's settings. Each change takes effect and is saved at once. Changes of the language or the
/// graphics quality restart the game.
class SettingsViewController final : public TopBarViewControllerImplementation<SettingsView> {
public:
    SettingsViewController(const ScreenServices& services, IAppDelegate& appDelegate)
        : TopBarViewControllerImplementation(services, "settingsTitle"), appDelegate(appDelegate) {}

    /// Call it before presenting the screen.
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
    SettingRowData GamepadSwitch();
    Rows Account();
    void ChooseLanguage();
    void OpenPage(const std::string& address);

    // Linking the account to other services

    using ProviderType = Harrowen::AccountRecovery::ProviderType;
    void AddLinkableAccounts(Rows& rows);
    Engine::Task<> HandleAccountLogin(ProviderType provider);
    Engine::Task<> LinkAccount(ProviderType provider);
    void HandleAccountLogout(ProviderType provider);
    void UpdateAccountButton(ProviderType provider, bool connected);
    void ShowAccountSyncError(ProviderType provider, const Quenza::QuenzaError& error, const char* messageKey);
    /// Called if the player already has another account that is linked to this service. Offers to continue with that
    /// account.
    void OfferAccount(ProviderType provider, const Harrowen::Authentication::Player& bound);
    void AskToLoadAccount(ProviderType provider, const Harrowen::Authentication::Player& bound,
                          const std::string& boundName);
    void LoadAccount(ProviderType provider, const Harrowen::Authentication::Player& bound);

    // Restoring purchases

    void HandleRestorePurchases();
    Engine::Task<> GiveUpRestoring(int restoringNumber);
    void EndRestoring(std::unique_ptr<ViewController> notice);

    SettingsView::TabType shownTab = SettingsView::TabType::General;
    std::set<ProviderType> linking;
    /// Set while earlier purchases may still arrive.
    Engine::Subscription restoring;
    /// Number of times the player has asked for earlier purchases, and the last of them that the server has answered.
    int restorings = 0, answeredRestoring = 0;

    IAppDelegate& appDelegate;
    SettingsView::TabType initialTab = SettingsView::TabType::General;
};

}  // namespace Stratolance
