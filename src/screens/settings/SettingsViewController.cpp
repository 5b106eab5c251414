/*
 * Builds the settings screen from plain row data. Selecting a tab calls ShowTab, which lets the
 * method for that tab describe its rows: title, captions, a function that tells the selected
 * option and one that applies a choice. ShowTab wraps the latter so that saving and a refresh
 * follow, and the view then replaces its rows. The rows keep no copy of the selected option but
 * ask for it on each refresh. So a changed value needs just RefreshRows, while a change in
 * captions or in the set of rows needs ShowTab again.
 */
#include "screens/settings/SettingsViewController.h"

#include "core/IAppDelegate.h"
#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "core/preferences/Settings.h"
#include "core/quality/QualitySystem.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/RestorePurchasesData.h"
#include "data/game/ConstantsData.h"
#include "data/game/UpdateData.h"
#include "data/match/ControllerInputData.h"
#include "engine/base/EnumNames.h"
#include "engine/device/Device.h"
#include "engine/input/Haptics.h"
#include "engine/ui/Layout.h"
#include "libs/installation/BuildInfo.h"
#include "libs/installation/GDPRHelper.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/ui/LocalizationWrapper.h"
#include "metagame/matchmaking/MatchmakingRegion.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/player/MetagameTogglesCache.h"
#include "platform/services/support/CustomerSupport.h"
#include "screens/common/WebLinks.h"
#include "screens/settings/ControllerInputDetailsViewController.h"
#include "screens/settings/FullScreen.h"
#include "screens/settings/MutedPlayerListViewController.h"
#include "ui/framework/popups/ButtonOptionPopupViewController.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<SettingRow, SettingsView> registered;

std::string SettingText(std::string_view key) {
    return Dravo::LocalizationManager::GetLocalizedString(key);
}

// Returns the language's display name, or its plain id if the build doesn't list the language.
// Without a localization manager, the result is empty.
std::string LanguageOfPlayer() {
    const auto* texts = Dravo::LocalizationManager::Instance();
    if (!texts) return {};
    const auto* language = FindLocalizationLanguageById(texts->BuildTimeLanguages(), texts->SelectedLanguage());
    return language ? language->displayName : texts->SelectedLanguage();
}

/// Creates a row for a setting that is on or off.
SettingRowData Switch(const char* name, const Setting<bool>& setting, std::function<void(bool)> changed = {}) {
    // The options are ordered so that the index equals the value: 0 is off and 1 is on. The
    // setting is captured by reference, so it must outlive the row.
    return {name,
            {SettingText("settingsOff"), SettingText("settingsOn")},
            [&setting] { return int(setting.Get()); },
            [&setting, changed = std::move(changed)](int option) {
                // The setting is changed first, so the callback already finds the new value in it.
                setting = option == 1;
                if (changed) changed(option == 1);
            }};
}

/// Creates a row for a setting with several values. Each value comes with the localization key of its name.
template <class T>
SettingRowData Choice(const char* name, const Setting<T>& setting, std::vector<std::pair<T, const char*>> values) {
    // Options and values have the same order, so an option's index is also the index of its value.
    // The functions below rely on this.
    SettingRowData row{name, {}, {}, {}};
    for (auto& value : values) row.options.push_back(SettingText(value.second));
    row.selected = [&setting, values] {
        // With the values 30 and 60, a setting of 60 gives 1. A setting of 90 isn't in the list
        // and gives -1, which highlights no option.
        const auto found = std::ranges::find(values, setting.Get(), [](auto& value) { return value.first; });
        return found == values.end() ? -1 : int(found - values.begin());
    };
    row.choose = [&setting, values](int option) { setting = values[size_t(option)].first; };
    return row;
}

/// Creates a row whose single button runs an action instead of changing a setting.
SettingRowData Action(const char* name, std::string caption, std::function<void()> action) {
    // Because -1 matches no option, the button is never highlighted.
    return {name, {std::move(caption)}, [] { return -1; }, [action = std::move(action)](int) { action(); }};
}

}  // namespace

// The view

void SettingRow::Setup(SettingRowData newData) {
    // The row takes over the data and keeps it, because the click handlers and Refresh call its
    // functions later. Setup is meant for one call per row, since it adds options without removing
    // earlier ones.
    data = std::move(newData);
    nameText->SetText(Dravo::LocalizationManager::GetLocalizedString(data.name, data.argument));
    for (size_t i = 0; i < data.options.size(); ++i) {
        Tab& option = AddRow(*optionTemplate, *optionHolder);
        option.SetCaption(data.options[i]);
        // Wide enough to lie below both options of the row above. Otherwise, the arrow keys would skip it. If it were
        // wider than this, they would skip it on the way from the first tab.
        constexpr float LeastActionWidth = 260;
        if (data.options.size() == 1) option.Owner().GetOrAdd<Engine::LayoutElement>().minWidth = LeastActionWidth;
        clicks += option.OnClick.Subscribe([this, i](Tab&) {
            // A row with a single option is an action, which can run again although it is selected.
            if (data.selected() != int(i) || data.options.size() == 1) data.choose(int(i));
        });
        options.emplace_back(&option);
    }
    // Clicks don't set the highlight themselves. It comes from the data, here and after each
    // choice.
    Refresh();
}

// Options that need at most half of the row give up their own width and share the free space, so
// 600 is stretched while 1000 keeps its natural width. The width is measured here, so the options
// must already exist.
void SettingRow::CenterOptions() {
    constexpr float HalfOfRow = 890;
    if (Engine::PreferredWidth(*optionHolder) > HalfOfRow) return;
    auto& size = optionHolder->GetOrAdd<Engine::LayoutElement>();
    size.preferredWidth = 0;
    size.flexibleWidth = 1;
}

void SettingRow::Refresh() {
    const int selected = data.selected();
    // If selected is -1, this clears the highlight of all options.
    for (size_t i = 0; i < options.size(); ++i) options[i]->SetIsSelected(int(i) == selected);
}

void SettingsView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    settingsTabSubscriber.Describe(fields);
    fields("rowHolder", rowHolder)("rowTemplate", rowTemplate)("gameInfoText", gameInfoText);
    fields("inputBlocker", inputBlocker);
}

void SettingsView::ShowRows(std::vector<SettingRowData> rows) {
    // Takes the old rows out of the member before destroying them, so that shownRows doesn't refer
    // to rows that are gone.
    for (auto& row : std::exchange(shownRows, {})) row->Owner().DestroyNow();
    for (SettingRowData& data : rows) {
        SettingRow& row = AddRow(*rowTemplate, *rowHolder);
        row.Setup(std::move(data));
        // Must follow Setup, because it measures the options that Setup creates.
        row.CenterOptions();
        shownRows.emplace_back(&row);
    }
}

// Reads the selected options again. Captions and the number of rows stay as they are.
void SettingsView::RefreshRows() {
    for (auto& row : shownRows) row->Refresh();
}

void SettingsView::SetupGameInfos() {
    const auto& build = Dravo::BuildInfo::Data();
    // Gives the name, the version and the build number in brackets, such as "Game 1.2.0 (345)".
    gameInfoText->SetText(build.productName + " " + build.appVersion + " (" + build.buildNumber + ")");
}

// The settings of each tab

SettingsViewController::Rows SettingsViewController::General() {
    // The callbacks of the sound switches pass a choice on to the AudioManager at once, so it
    // doesn't have to wait for a restart.
    Rows rows{Action("settingsLanguage", LanguageOfPlayer(), [this] { ChooseLanguage(); }),
              Switch("settingsMusic", Settings::MusicOn, AudioManager::SetMusicEnabled),
              Switch("settingsSounds", Settings::SoundsOn, AudioManager::SetSoundsEnabled),
              Switch("settingsVoice", Settings::VoiceOn, AudioManager::SetVoiceOverEnabled)};
    // Devices without haptics get no row, since the switch would have no effect there.
    if (Engine::Haptics::Current().Supported()) rows.push_back(Switch("settingsVibration", Settings::VibrationsOn));
    if (configs.AppUpdate().HasUpdateAvailable()) {
        // Inserted at the beginning, so that an available update stands above the language.
        rows.insert(rows.begin(), Action("forceUpdateTitle", SettingText("update"), [this] {
                        FeedbackManager::PlayGeneralButton();
                        Engine::Device::Current().OpenUrl(configs.AppUpdate().PlayStoreLink());
                    }));
    }
    return rows;
}

SettingsViewController::Rows SettingsViewController::Game() {
    // These values are read from the settings by the code that uses them, so the rows need no
    // callback. The region row comes last, and just if the server allows the choice.
    Rows rows{Choice<DistanceUnit>("settingsUnits", Settings::DistanceUnit,
                                   {{DistanceUnit::Metric, "settingsMetric"},
                                    {DistanceUnit::Imperial, "settingsImperial"},
                                    {DistanceUnit::Aviation, "settingsAviation"}}),
              Choice<RadarType>("settingsRadar", Settings::RadarType,
                                {{RadarType::DynamicOrientation, "settingsRadarTurns"},
                                 {RadarType::FixedOrientation, "settingsRadarFixed"}}),
              Choice<BankingIntensity>("settingsBanking", Settings::BankingIntensity,
                                       {{BankingIntensity::None, "settingsNone"},
                                        {BankingIntensity::Low, "settingsLow"},
                                        {BankingIntensity::Medium, "settingsMedium"},
                                        {BankingIntensity::High, "settingsHigh"}})};
    AddServerRegions(rows);
    return rows;
}

/// Adds the choice between the server regions that the server offers. Automatic uses the fastest one.
void SettingsViewController::AddServerRegions(Rows& rows) {
    const MetagameFeatureToggles& toggles = caches.featureToggles->Toggles();
    if (!toggles.regionSelectionEnabled) {
        // Without the row, the player couldn't take back an earlier choice, so it is reset to
        // automatic.
        Settings::GameplayRegion = GameplayRegion::Automatic;
        return;
    }
    // Automatic comes first and doesn't depend on the server's list, so the row has at least one
    // option.
    std::vector<std::pair<GameplayRegion, const char*>> regions{{GameplayRegion::Automatic, "settingsAutomatic"}};
    for (auto [region, name] : {std::pair(GameplayRegion::NorthAmerica, "regionNorthAmerica"),
                                std::pair(GameplayRegion::AsiaPacific, "regionAsiaPacific"),
                                std::pair(GameplayRegion::Europe, "regionEurope"),
                                std::pair(GameplayRegion::SouthAmerica, "regionSouthAmerica")}) {
        const auto& offered = toggles.regionsAvailable;
        // The server lists regions by name, so the enum value is turned into its name for the
        // comparison. If it offers just Europe, the row has two options: automatic and Europe.
        if (std::ranges::find(offered, MatchmakingRegion::GetRegionName(region)) != offered.end()) {
            regions.emplace_back(region, name);
        }
    }
    rows.push_back(Choice<GameplayRegion>("settingsRegion", Settings::GameplayRegion, regions));
}

SettingsViewController::Rows SettingsViewController::Graphics() {
    SettingRowData quality = Choice<int>("settingsQuality", Settings::GraphicsLevel,
                                         {{int(QualityLevel::Low), "settingsLow"},
                                          {int(QualityLevel::Medium), "settingsMedium"},
                                          {int(QualityLevel::High), "settingsHigh"}});
    // Wraps the function made by Choice: the old one is moved into the capture before the new one
    // is assigned, so it can still be called inside.
    quality.choose = [this, choose = std::move(quality.choose)](int option) {
        choose(option);
        // Saves here because the game is restarted below, before the wrapper from ShowTab gets its
        // turn to save.
        Settings::Save();
        QualitySystem::SetLevel(QualityLevel(Settings::GraphicsLevel.Get()));
        appDelegate.RestartGame();
    };
    std::vector<std::pair<int, const char*>> rates{{30, "30"}, {60, "60"}};
    if (QualitySystem::SupportsHighRefreshRate()) rates.emplace_back(120, "120");
    SettingRowData frameRate = Choice<int>("settingsFrameRate", Settings::TargetFramerate, rates);
    // Choice has passed the captions through the localization. Numbers need no translation, so
    // they are put back as plain text. Both lists have the same order and length.
    for (size_t i = 0; i < rates.size(); ++i) frameRate.options[i] = rates[i].second;
    frameRate.choose = [choose = std::move(frameRate.choose)](int option) {
        choose(option);
        // Sets the context to the one that is already in use, after the new rate was stored.
        // Unlike a change of quality, this row doesn't request a restart.
        QualitySystem::SetContext(QualitySystem::GetContext());
    };
    Rows rows{std::move(quality), std::move(frameRate),
              Action("oneTwentyFpsPopupTitle", SettingText("settingsOpen"), [this] {
                  PresentViewController(ViewControllerFactory::CreateNoticePopup(
                      {CapitalText("oneTwentyFpsPopupTitle"), SettingText("oneTwentyFpsPopupMessage")}));
              })};
    if (FullScreen::Supported()) {
        // Full screen is a state of the window and not a Setting, so Switch can't be used and the
        // row is written out. FullScreen stores the choice itself.
        rows.push_back({"settingsFullScreen",
                        {SettingText("settingsOff"), SettingText("settingsOn")},
                        [] { return int(FullScreen::IsOn()); },
                        [](int option) { FullScreen::Set(option == 1); }});
    }
    // Depends on the stored quality when the tab is built. The row needn't appear or vanish while
    // the tab is open, because a change of quality restarts the game.
    if (Settings::GraphicsLevel == int(QualityLevel::High)) {
        rows.push_back(Switch("settingsRadialBlur", Settings::RadialBlurOn));
    }
    return rows;
}

/// Switches the support of gamepads on or off. Asks first if one is connected, because the player couldn't use it to
/// switch the support on again.
SettingRowData SettingsViewController::GamepadSwitch() {
    ControllerInputManager* gamepads = ControllerInputManager::Instance();
    SettingRowData row = Switch("settingsGamepad", Settings::ControllerSupportOn,
                                [gamepads](bool on) { gamepads->ChangeControllerSupportSetting(on); });
    row.choose = [this, gamepads, choose = std::move(row.choose)](int option) {
        // Switching on needs no question, and neither does switching off while no gamepad is
        // connected.
        if (option == 1 || !gamepads->HasControllerConnected()) return choose(option);
        auto question = factory.CreateGenericPopupViewController();
        question->SetupTwoButtons({CapitalText("settingsGamepad"), SettingText("settingsGamepadOff")},
                                  {GenericPopupButtonColor::White, CapitalText("cancel"), {}},
                                  {GenericPopupButtonColor::Red, CapitalText("settingsOff"),
                                   [this, choose, option] {
                                       // The wrapper from ShowTab has saved and refreshed when the
                                       // question was opened, at which time nothing had changed.
                                       // So the answer must do both itself. Until then, the
                                       // highlight stays on the old value.
                                       choose(option);
                                       Settings::Save();
                                       view->RefreshRows();
                                   }},
                                  [] {});
        PresentViewController(std::move(question));
    };
    return row;
}

SettingsViewController::Rows SettingsViewController::Controls() {
    ControllerInputManager* gamepads = ControllerInputManager::Instance();
    Rows rows;
    SettingRowData devices = Action("inputDevice", SettingText("settingsOpen"),
                                    [this] { PresentViewController(factory.CreateInputInfoViewController()); });
    // The argument is inserted into the row's title by SettingRow::Setup, so the title names the
    // device in use.
    devices.argument = SettingText(gamepads->HasControllerConnected() ? "inputDeviceController" : "inputDeviceDefault");
    rows.push_back(std::move(devices));
    if (configs.ControllerInputData().Enabled()) rows.push_back(GamepadSwitch());
    // With a gamepad, the player chooses which button pictures to see; without one, the control
    // scheme. Present builds this tab again when a gamepad is connected or disconnected, so that
    // the right row is shown.
    if (gamepads->HasControllerConnected()) {
        rows.push_back(Choice<ControllerType>("settingsGamepadButtons", Settings::PreferredControllerType,
                                              {{ControllerType::Xbox, "settingsButtonsXbox"},
                                               {ControllerType::Playstation, "settingsButtonsPlaystation"},
                                               {ControllerType::Switch, "settingsButtonsSwitch"},
                                               {ControllerType::Generic, "settingsButtonsGeneric"}}));
    } else {
        rows.push_back(Choice<ControlScheme>(
            "settingsControlScheme", Settings::DefaultControlScheme,
            {{ControlScheme::Basic, "settingsBasic"}, {ControlScheme::Advanced, "settingsAdvanced"}}));
    }
    rows.push_back(Action("settingsAllControls", SettingText("settingsOpen"), [this] {
        // The type is read when the button is clicked, so a choice made in the row above already
        // counts.
        PresentViewController(factory.Make<ControllerInputDetailsViewController>(Settings::PreferredControllerType));
    }));
    rows.push_back(Switch("settingsInvertY", Settings::InvertYAxis));
    rows.push_back(Switch("settingsAutoFire", Settings::MachineGunFiresAutomatically));
    rows.push_back(Switch("settingsInvertedMissileButton", Settings::InvertedMissileButton));
    rows.push_back(Switch("settingsSpringThrust", Settings::SpringThrustLever));
    rows.push_back(Switch("settingsButtonHints", Settings::DisplayButtonsDuringGameplay));
    return rows;
}

SettingsViewController::Rows SettingsViewController::Account() {
    const std::string id = caches.player->PlayerId();
    // Show the beginning of the id, but copy all of it, because customer support needs that.
    Rows rows{Action("playerId", id.substr(0, 8),
                     [this, id] {
                         Engine::Device::Current().CopyText(id);
                         wireframe.DisplayToast(SettingText("copiedToClipboard"));
                     }),
              Action("mutedPlayers", SettingText("settingsOpen"), [this] {
                  FeedbackManager::PlayGeneralButton();
                  PresentViewController(factory.CreateMutedPlayerListViewController());
              })};
    // Checked when the tab is built. If the support becomes ready later, its row appears the next
    // time the tab is shown.
    if (customerSupport && customerSupport->Initialized()) {
        rows.push_back(Action("support", SettingText("settingsOpen"), [this] { customerSupport->ShowHelpCenter(); }));
    }
    // Adds a row for each linkable service that is enabled.
    AddLinkableAccounts(rows);
    if (configs.RestorePurchasesData().Enabled()) {
        rows.push_back(
            Action("restorePurchases", SettingText("settingsRestore"), [this] { HandleRestorePurchases(); }));
    }
    const ConstantsData& constants = configs.Constants();
    for (auto& [name, address] : {std::pair("gdprTerms", constants.TermsOfService()),
                                  std::pair("accountBannedPrivacy", constants.PrivacyPolicy())}) {
        // Pages without a configured address get no row. For the others, the action keeps its own
        // copy of the address, because the pairs exist just during the loop.
        if (address.empty()) continue;
        rows.push_back(Action(name, SettingText("settingsOpen"), [this, address = address] { OpenPage(address); }));
    }
    using Dravo::ConsentStatus, Dravo::GDPRHelper;
    // The row is left out where consent doesn't apply. Otherwise, granted counts as on and any
    // other state as off, so a player who hasn't answered yet sees off.
    if (GDPRHelper::GetCurrentConsentStatus() != ConsentStatus::ConsentNotApplicable) {
        rows.push_back({"settingsDataCollection",
                        {SettingText("settingsOff"), SettingText("settingsOn")},
                        [] { return int(GDPRHelper::GetCurrentConsentStatus() == ConsentStatus::ConsentGranted); },
                        [](int option) { option == 1 ? GDPRHelper::GrantConsent() : GDPRHelper::RevokeConsent(); }});
    }
    return rows;
}

void SettingsViewController::OpenPage(const std::string& address) {
    FeedbackManager::PlayGeneralButton();
    Engine::Device::Current().OpenUrl(InPlayersLanguage(address));
}

// Offers the languages of this build in a popup. The titles and the ids are filled in the same
// order, so the index of the chosen title also finds the id.
void SettingsViewController::ChooseLanguage() {
    const auto* texts = Dravo::LocalizationManager::Instance();
    if (!texts) return;
    ButtonOptionPopupData data;
    data.popupTitle = CapitalText("languageSettings");
    std::vector<std::string> ids;
    for (const auto& language : texts->BuildTimeLanguages()) {
        // The number of ids collected so far is the index that this language is about to get: 2
        // for the third one.
        if (language.id == texts->SelectedLanguage()) data.selectedOptionIndex = int(ids.size());
        data.optionTitles.push_back(language.displayName);
        ids.push_back(language.id);
    }
    // Also records the choice of the current language. Otherwise the game would follow the desktop's language if that
    // changes.
    data.onChooseOption = [app = &appDelegate, ids](const ChooseOptionInfo& chosen) {
        // The restart waits for the callback, so that the new language is set before the game
        // starts again. The functions capture the app delegate and not this controller, so they
        // don't depend on the screen.
        LocalizationWrapper::SetSelectedLanguage(ids[size_t(chosen.optionIndex)], [app] {
            FeedbackManager::PlayConfirmButton();
            app->RestartGame();
        });
    };
    auto popup = std::make_unique<ButtonOptionPopupViewController>();
    popup->SetupView(std::move(data));
    PresentViewController(std::move(popup));
}

// The screen

void SettingsViewController::Present() {
    TopBarViewControllerImplementation::Present();
    view->SetupGameInfos();
    // Subscribed before the initial tab is passed on in the next statement, so that its selection
    // isn't missed. The handler is what fills the screen with rows.
    subscriptions +=
        view->settingsTabSubscriber.OnTabSelected.Subscribe([this](const std::string& id) { ShowTab(id); });
    view->settingsTabSubscriber.SubscribeToTabsSelection(int(initialTab));
    // F11 can change the mode while the screen is open, and the row must then show the new state.
    subscriptions += FullScreen::OnChanged().Subscribe([this] { view->RefreshRows(); });
    ControllerInputManager* gamepads = ControllerInputManager::Instance();
    // Connecting and disconnecting change which rows the Controls tab has, so a refresh isn't
    // enough. Other tabs are left alone, because ShowTab would switch away from them.
    for (auto* changed : {&gamepads->OnControllerConnected, &gamepads->OnControllerDisconnected}) {
        subscriptions += changed->Subscribe([this](auto&&...) {
            if (shownTab == SettingsView::TabType::Controls) ShowTab("Controls");
        });
    }
}

void SettingsViewController::HandleTopBar(const std::string& button) {
    // The settings are already open, so their own button does nothing here. Other buttons work as
    // usual.
    if (button != "settings") TopBarViewControllerImplementation::HandleTopBar(button);
}

void SettingsViewController::ShowTab(const std::string& tabId) {
    const auto tab = Engine::EnumFromName<SettingsView::TabType>(tabId);
    // A name that isn't in the enum falls back to General. The tab is remembered so that later
    // events know whether the rows on screen concern them.
    shownTab = tab.value_or(SettingsView::TabType::General);
    Rows rows;
    switch (shownTab) {
        case SettingsView::TabType::General:
            rows = General();
            break;
        case SettingsView::TabType::Game:
            rows = Game();
            break;
        case SettingsView::TabType::Graphics:
            rows = Graphics();
            break;
        case SettingsView::TabType::Controls:
            rows = Controls();
            break;
        case SettingsView::TabType::Account:
            rows = Account();
            caches.player->UpdateVisitedAccountSettings(true);
            break;
    }
    for (SettingRowData& row : rows) {
        // Wrapped in one place so that the tabs needn't save or refresh for ordinary choices. The
        // order matters: the choice has to be in the settings before they are saved and read back.
        // A row that finishes its work later, such as the question about gamepads, has to do both
        // again.
        row.choose = [this, choose = std::move(row.choose)](int option) {
            choose(option);
            Settings::Save();
            view->RefreshRows();
        };
    }
    view->ShowRows(std::move(rows));
}

void SettingRow::Describe(Engine::Fields& fields) {
    fields("nameText", nameText)("optionHolder", optionHolder)("optionTemplate", optionTemplate);
}

}  // namespace Stratolance
