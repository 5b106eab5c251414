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

/// The player's settings. Each change counts and is stored at once; language and graphics begin the game anew.
class SettingsViewController final : public TopBarViewControllerImplementation<SettingsView> {
public:
    SettingsViewController(const ScreenServices& services, IAppDelegate& appDelegate)
        : TopBarViewControllerImplementation(services, "settingsTitle"), appDelegate(appDelegate) {}

    /// Before it is presented.
    void SetupInitialTab(SettingsView::TabType tab) { initialTab = tab; }
    /// Leaves out what would end the match, or only counts for the next one. Before it is presented.
    void SetupForMatch() { duringMatch = true; }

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

    // Accounts elsewhere

    using ProviderType = Harrowen::AccountRecovery::ProviderType;
    void AddLinkableAccounts(Rows& rows);
    Engine::Task<> HandleAccountLogin(ProviderType provider);
    Engine::Task<> LinkAccount(ProviderType provider);
    void HandleAccountLogout(ProviderType provider);
    void UpdateAccountButton(ProviderType provider, bool connected);
    void ShowAccountSyncError(ProviderType provider, const Quenza::QuenzaError& error, const char* messageKey);
    /// The player has another account there: he can go on with it here.
    void OfferAccount(ProviderType provider, const Harrowen::Authentication::Player& bound);
    void AskToLoadAccount(ProviderType provider, const Harrowen::Authentication::Player& bound,
                          const std::string& boundName);
    void LoadAccount(ProviderType provider, const Harrowen::Authentication::Player& bound);

    // Purchases of earlier days

    void HandleRestorePurchases();
    Engine::Task<> GiveUpRestoring(int restoringNumber);
    void EndRestoring(std::unique_ptr<ViewController> popup);

    SettingsView::TabType shownTab = SettingsView::TabType::General;
    std::set<ProviderType> linking;
    /// While the store is looked through.
    Engine::Subscription restoring;
    int restorings = 0;
    bool duringMatch = false;

    IAppDelegate& appDelegate;
    SettingsView::TabType initialTab = SettingsView::TabType::General;
};

}  // namespace Stratolance
