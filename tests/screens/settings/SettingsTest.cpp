/*
 * Works the settings screen as a player would: options are found by the localization keys of their
 * row and caption, clicked, and compared with Settings, the popups shown and the number of
 * restarts asked for. Settings::Load is called again after a change to prove that it was stored.
 * Linking accounts is tried twice, once against a served backend with a real login and once with a
 * client whose requests the test answers by hand, which makes single requests visible.
 */
#include <gmock/gmock.h>

#include "core/preferences/EnvPlayerPrefs.h"
#include "core/preferences/Settings.h"
#include "data/economy/RestorePurchasesData.h"
#include "data/game/UpdateData.h"
#include "engine/device/Device.h"
#include "libs/localization/ui/LocalizationWrapper.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/requests/AuthFile.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/platform/account_recovery/player_info_response.pb.h"
#include "screens/ScreenTest.h"
#include "screens/account/InboxViewController.h"
#include "screens/profile/PlayerProfileViewController.h"
#include "screens/settings/SettingsViewController.h"
#include "ui/framework/overlays/KeyNavigation.h"
#include "ui/framework/popups/ButtonOptionPopupViewController.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;

namespace {

struct SettingsScreenTest : ScreenTest {
    // Counts the restarts instead of performing them, so a test can go on and see that there was
    // exactly one or none.
    struct RestartedApp final : NullAppDelegate {
        void RestartGame() override { ++restarts; }
        int restarts = 0;
    };

    SettingsScreenTest() {
        // Loaded before the screen is built, so that its options start from the stored values.
        Settings::Load();
        auto screen = std::make_unique<SettingsViewController>(
            ScreenServices{wireframe, factory, caches, &requestors, configs, collections}, restarted);
        wireframe.PresentViewController(std::move(screen));
        Run(5);
    }
    /// Returns the option with this caption in the row with this name. Tests see localization keys instead of texts.
    Tab* Find(std::string_view row, std::string_view option) {
        for (SettingRow* one : world.FindAll<SettingRow>()) {
            // The first text in a row is taken as its name. Rows of tabs that aren't open are
            // inactive and skipped, so a row can be found only while its tab is shown.
            if (!one->IsActiveAndEnabled() || one->Owner().GetInChildren<Engine::Text>()->GetText() != row) continue;
            for (Tab* tab : one->Owner().GetAllInChildren<Tab>()) {
                if (tab->IsActiveAndEnabled() && tab->Caption() == option) return tab;
            }
        }
        return nullptr;
    }
    void Open(std::string_view tabId) {
        // Options and the tabs of the screen share the type Tab, so the id tells them apart.
        for (Tab* tab : world.FindAll<Tab>()) {
            if (tab->TabId() == tabId) tab->Click();
        }
        Run(3);
    }

    RestartedApp restarted;
};

TEST_F(SettingsScreenTest, ShowsTheSettingsAndStoresEachChange) {
    ASSERT_TRUE(Settings::MusicOn);
    Tab *on = Find("settingsMusic", "settingsOn"), *off = Find("settingsMusic", "settingsOff");
    ASSERT_TRUE(on && off);
    EXPECT_TRUE(on->IsSelected());
    off->Click();
    EXPECT_TRUE(off->IsSelected());
    EXPECT_FALSE(on->IsSelected());
    // Loading replaces the values in memory, so a click that had changed only those would show up
    // here as music being on again.
    Settings::Load();
    EXPECT_FALSE(Settings::MusicOn);

    Open("Controls");
    // The music row belongs to the tab that was just left.
    EXPECT_FALSE(Find("settingsMusic", "settingsOn"));
    Tab* gamepad = Find("settingsGamepad", "settingsOff");
    ASSERT_TRUE(gamepad);
    gamepad->Click();
    Settings::Load();
    EXPECT_FALSE(Settings::ControllerSupportOn);
    EXPECT_EQ(restarted.restarts, 0);
}

TEST_F(SettingsScreenTest, TellsThatPurchasesWereRestoredAfterOtherScreens) {
    Open("Account");
    Find("restorePurchases", "settingsRestore")->Click();
    // Another screen now covers the settings, and the purchases arrive while it is open. The
    // notice has to wait until the player returns.
    wireframe.CurrentViewController()->PresentViewController(factory.CreatePlayerProfileViewController("somebody"));
    Run(40);
    requestors.purchase->OnRestorePurchasesFinish();
    Run(5);
    EXPECT_FALSE(world.FindFirst<GenericPopupView>());
    // Goes back from the profile to the settings, where the waiting notice may appear.
    wireframe.TopMostViewController()->OnAppBackKeyPressed();
    Run(60);
    auto* notice = world.FindFirst<GenericPopupView>();
    ASSERT_TRUE(notice);
    // Clicks whatever buttons the notice has, so the test doesn't depend on their names; the
    // restart must still come just once.
    for (auto* button : notice->Owner().GetAllInChildren<Engine::Button>()) button->Click();
    Run(5);
    EXPECT_EQ(restarted.restarts, 1) << "the restart brings the purchases";
}

TEST_F(SettingsScreenTest, PurchasesMayArriveAfterTheTimeoutIfTheServerWasSlow) {
    Open("Account");
    // In both rounds the purchases come after the timeout message. If the server had answered in
    // time, the late purchases are no news and no popup follows; if its answer was late too, the
    // player must be told. The slow round has to be last because it ends with a popup open.
    for (const bool isSlow : {false, true}) {
        Find("restorePurchases", "settingsRestore")->Click();
        Run(5);
        if (!isSlow) client.Answer(protos::Response());
        // One second past the timeout, so the message about it must be there in both rounds.
        world.RunFor(configs.RestorePurchasesData().Timeout() + 1);
        ASSERT_TRUE(world.FindFirst<GenericPopupView>());
        wireframe.TopMostViewController()->OnAppBackKeyPressed();
        Run(60);
        if (isSlow) client.Answer(protos::Response());
        requestors.purchase->OnRestorePurchasesFinish();
        Run(5);
        EXPECT_EQ(world.FindFirst<GenericPopupView>() != nullptr, isSlow);
    }
}

TEST_F(SettingsScreenTest, OpensThePageOfANewVersion) {
    EXPECT_FALSE(Find("forceUpdateTitle", "update"));
    // Set while the screen is already open. Leaving the General tab and returning lets it pick up
    // the new configuration.
    configs.AppUpdate().SetDefault(Engine::ParseJson(
        R"({"Enabled": true, "LatestVersion": "999.0.0", "PlayStoreLink": "https://example.org/new"})"));
    std::string opened;
    // The comma operator stores the address and then makes the lambda return true.
    Engine::Device::Current().SetBrowser([&](const std::string& address) { return opened = address, true; });
    Open("Controls");
    Open("General");
    Find("forceUpdateTitle", "update")->Click();
    EXPECT_EQ(opened, "https://example.org/new");
}

TEST_F(SettingsScreenTest, ArrowKeysLeadFromATabToItsFirstRowsAndBack) {
    // A control inside a row goes by the name of the row. Anything else is taken to be a tab, so
    // the cast holds only while the navigation stays on rows and tabs.
    const auto nameOf = [](const Engine::Control* control) {
        const auto* row = control->Owner().GetInParents<SettingRow>();
        return row ? row->Owner().GetInChildren<Engine::Text>()->GetText() : static_cast<const Tab*>(control)->TabId();
    };
    using Names = std::vector<std::string>;
    // The two sizes differ in shape, about 1.78 and 2.22 times as wide as high, and the way
    // through the rows must be the same in both.
    for (const Engine::Vector2 size : {Engine::Vector2{1280, 720}, {2400, 1080}}) {
        Engine::Screen::Of(world).SetSize(size);
        for (const auto& [tab, first, second] : {std::tuple("General", "settingsLanguage", "settingsMusic"),
                                                 std::tuple("Controls", "inputDevice", "settingsGamepad")}) {
            Open(tab);
            const auto tabs = world.FindAll<Tab>();
            const Engine::Control* at = *std::ranges::find(tabs, std::string(tab), &Tab::TabId);
            Names passed;
            // Two steps down and two up, as y grows upwards. From General they pass
            // settingsLanguage, settingsMusic, settingsLanguage and General again.
            for (const float way : {-1, -1, 1, 1}) {
                at = KeyNavigation::FindNext(world, KeyNavigation::CenterOf(*at), {0, way}, at);
                ASSERT_TRUE(at);
                passed.push_back(nameOf(at));
            }
            EXPECT_EQ(passed, (Names{first, second, first, tab})) << size.x;
        }
    }
}

/// Otherwise the game would follow the language of the desktop.
TEST_F(SettingsScreenTest, KeepsTheLanguageIfThePlayerChoosesItAgain) {
    auto& texts = Engine::Entity::Create("Texts").Add<Dravo::LocalizationManager>();
    LocalizationWrapper::Initialize({});
    Run(5);
    ASSERT_FALSE(LocalizationWrapper::HasPlayerChangedLanguage());
    Find("settingsLanguage", "")->Click();
    Run(5);
    auto* languages = world.FindFirst<ButtonOptionPopupView>();
    ASSERT_TRUE(languages);
    for (auto* button : languages->Owner().GetAllInChildren<Engine::Button>()) {
        // Picks the language that is selected already. The choice must count as one made by the
        // player and restart the game although the language stays the same.
        if (button->Caption() == texts.SelectedLocalizationLanguage()->displayName) button->Click();
    }
    Run(60);
    EXPECT_TRUE(LocalizationWrapper::HasPlayerChangedLanguage());
    EXPECT_EQ(restarted.restarts, 1);
}

TEST_F(SettingsScreenTest, RestartsTheGameOnlyForAnotherGraphicsQuality) {
    // Level 1 is medium and 0 is low, so the first click below changes nothing and must not
    // restart the game.
    Settings::GraphicsLevel = 1;
    Open("Graphics");
    Find("settingsQuality", "settingsMedium")->Click();
    EXPECT_EQ(restarted.restarts, 0);
    Find("settingsQuality", "settingsLow")->Click();
    EXPECT_EQ(restarted.restarts, 1);
    Settings::Load();
    EXPECT_EQ(Settings::GraphicsLevel, 0);
}

/// A device on which the social network knows the player as "ada".
struct DeviceOfAda {
    DeviceOfAda() {
        // Whatever is called on this class, the listener gets the token at once, within the call.
        // A login therefore succeeds without any dialog.
        Engine::Device::Current().SetClass("FacebookSdk", [](auto, auto&, const Engine::DeviceListener& listener) {
            const Engine::Json token{{"userId", "ada"}, {"tokenString", "secret"}};
            if (listener) listener("onResult", {Engine::Json::object({{"accessToken", token}})});
            return Engine::Json();
        });
    }
};

struct AccountLinkTest : ServedScreenTest {
    AccountLinkTest() { Settings::Load(); }
    Tab* Find(std::string_view caption) {
        for (Tab* tab : world.FindAll<Tab>()) {
            if (tab->IsActiveAndEnabled() && tab->Caption() == caption) return tab;
        }
        return nullptr;
    }
    // Opens a new settings screen right on the account tab and starts the link. It doesn't wait
    // for the result, and a failed ASSERT here leaves just this helper, not the test.
    void Connect() {
        auto screen = std::make_unique<SettingsViewController>(
            ScreenServices{wireframe, factory, caches, &linking, configs, collections}, restarted);
        screen->SetupInitialTab(SettingsView::TabType::Account);
        wireframe.PresentViewController(std::move(screen));
        Run(5);
        Tab* connect = Find("accountConnect");
        ASSERT_TRUE(connect);
        connect->Click();
    }

    DeviceOfAda device;
    MetagameRequestorCollection linking{client, requestHandler, caches, configs, collections, ticks};
    SettingsScreenTest::RestartedApp restarted;
};

TEST_F(AccountLinkTest, LinksTheAccountAndLoadsItOnAnotherDevice) {
    LogIn();
    const std::string first = caches.player->PlayerId();
    Connect();
    Support::RunUntil(world, [&] { return Find("accountConnected"); });
    Settings::Load();
    EXPECT_TRUE(Settings::FacebookIsConnected);

    // Another installation starts with an account and settings of its own.
    Settings::FacebookIsConnected = false;
    Settings::GoogleIsConnected = true;
    EnvPlayerPrefs::SessionCount = 9;
    const auto second = Support::Await(world, requestors.authentication->Create());
    ASSERT_NE(second->id, first);
    // The same social account is already linked to the first player, so this time the game must
    // ask before it switches.
    Connect();
    Support::RunUntil(world, [&] { return world.FindFirst<GenericPopupView>(); });
    // Asking alone must not change accounts or restart.
    EXPECT_EQ(restarted.restarts, 0);
    Run(40);
    Click(*world.FindFirst<GenericPopupView>(), "rightButtonComponent");
    EXPECT_EQ(restarted.restarts, 1);
    // The file for the login now names the first player. The second must not be lost, so its data
    // is expected in a file next to it.
    EXPECT_EQ(AuthFile::GetPlayerIdFromAuthFile(), first);
    const Harrowen::FilePersistency aside(AuthFile::GetAuthFilePath() + ".other-1");
    EXPECT_EQ(aside.Read<Harrowen::Authentication::Player>()->id, second->id) << "the second account is kept in a file";
    EXPECT_TRUE(Settings::FacebookIsConnected);
    EXPECT_FALSE(Settings::GoogleIsConnected) << "this link belonged to the second account";
    EXPECT_EQ(EnvPlayerPrefs::SessionCount, 0);
}

TEST_F(ScreenTest, RestoredPurchasesRestartTheGameHoweverTheMessageIsClosed) {
    int restarts = 0;
    // Shows the message above a fresh inbox, so each call starts from the same state.
    const auto tell = [&] {
        wireframe.PresentViewController(factory.CreateInboxViewController());
        wireframe.CurrentViewController()->PresentViewController(
            factory.CreateRestorePurchasesSuccess([&] { ++restarts; }));
        Run(40);
    };
    tell();
    // The back key closes the message without its button and must restart the game all the same.
    wireframe.TopMostViewController()->OnAppBackKeyPressed();
    Run(60);
    EXPECT_EQ(restarts, 1);
    tell();
    // Here another screen replaces the message, which isn't the player's doing, so the count stays
    // at 1.
    wireframe.PresentViewController(factory.CreateInboxViewController());
    Run(60);
    EXPECT_EQ(restarts, 1) << "the player hasn't closed the message";
}

TEST_F(ScreenTest, SettingsLinkAnAccountOnceDespiteSeveralClicks) {
    Settings::Load();
    const DeviceOfAda device;
    MetagameRequestorCollection linking{client, requestHandler, caches, configs, collections, ticks};
    NullAppDelegate delegate;
    auto screen = std::make_unique<SettingsViewController>(
        ScreenServices{wireframe, factory, caches, &linking, configs, collections}, delegate);
    screen->SetupInitialTab(SettingsView::TabType::Account);
    wireframe.PresentViewController(std::move(screen));
    Run(5);
    // Later clicks may find the option gone or still there; in either case they must not send a
    // second request.
    for (int click = 0; click < 3; ++click) {
        for (Tab* tab : world.FindAll<Tab>()) {
            if (tab->IsActiveAndEnabled() && tab->Caption() == "accountConnect") tab->Click();
        }
        Run(5);
    }
    EXPECT_EQ(client.Routes(), std::vector<std::string>{"metagame.accountRecoveryHandler.getPlayerByProvider"});
    // An empty answer names no player for this social account, so it is free and the link may go
    // ahead. The route list then holds just the new request.
    client.Answer(protos::PlayerInfoResponse());
    Run(5);
    EXPECT_EQ(client.Routes(), std::vector<std::string>{"metagame.accountRecoveryHandler.associateAccountToPlayer"});
}

TEST_F(ScreenTest, SettingsOfferOnlyAccountsThatCanLogIn) {
    Settings::Load();
    const DeviceOfAda device;
    MetagameRequestorCollection linking{client, requestHandler, caches, configs, collections, ticks};
    NullAppDelegate delegate;
    auto screen = std::make_unique<SettingsViewController>(
        ScreenServices{wireframe, factory, caches, &linking, configs, collections}, delegate);
    screen->SetupInitialTab(SettingsView::TabType::Account);
    wireframe.PresentViewController(std::move(screen));
    Run(5);
    for (Tab* tab : world.FindAll<Tab>()) {
        if (tab->IsActiveAndEnabled() && tab->Caption() == "accountConnect") tab->Click();
    }
    Run(5);
    protos::PlayerInfoResponse other;
    // The account belongs to another player, but the answer has nothing besides the id to log in
    // with. The game may therefore tell the player about it but not offer to switch.
    other.set_player_id("somebody else");
    client.Answer(other);
    Run(40);
    std::vector<std::string> captions;
    for (auto* button : world.FindAll<Engine::Button>()) captions.push_back(button->Caption());
    EXPECT_THAT(captions, testing::Contains("ok"));
    EXPECT_THAT(captions, testing::Not(testing::Contains("yes")));
}

}  // namespace
