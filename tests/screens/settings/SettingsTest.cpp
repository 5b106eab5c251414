#include <gmock/gmock.h>

#include "core/preferences/Settings.h"
#include "engine/ui/InputScript.h"
#include "screens/ScreenTest.h"
#include "screens/settings/SettingsViewController.h"

using namespace Stratolance;

namespace {

struct SettingsScreenTest : ScreenTest {
    struct RestartedApp final : NullAppDelegate {
        void RestartGame() override { ++restarts; }
        int restarts = 0;
    };

    SettingsScreenTest() {
        Settings::Load();
        auto screen = std::make_unique<SettingsViewController>(
            ScreenServices{wireframe, factory, caches, &requestors, configs, collections}, restarted);
        wireframe.PresentViewController(std::move(screen));
        Run(5);
    }
    /// The one with this caption in the row of this name. Tests see keys instead of texts.
    Tab* Find(std::string_view row, std::string_view option) {
        for (SettingRow* one : world.FindAll<SettingRow>()) {
            if (!one->IsActiveAndEnabled() || one->Owner().GetInChildren<Engine::Text>()->GetText() != row) continue;
            for (Tab* tab : one->Owner().GetAllInChildren<Tab>()) {
                if (tab->IsActiveAndEnabled() && tab->Caption() == option) return tab;
            }
        }
        return nullptr;
    }
    void Open(std::string_view tabId) {
        for (Tab* tab : world.FindAll<Tab>()) {
            if (tab->TabId() == tabId) tab->Click();
        }
        Run(3);
    }

    RestartedApp restarted;
};

TEST_F(SettingsScreenTest, ShowsWhatIsSetAndStoresEachChange) {
    ASSERT_TRUE(Settings::MusicOn);
    Tab *on = Find("settingsMusic", "settingsOn"), *off = Find("settingsMusic", "settingsOff");
    ASSERT_TRUE(on && off);
    EXPECT_TRUE(on->IsSelected());
    off->Click();
    EXPECT_TRUE(off->IsSelected());
    EXPECT_FALSE(on->IsSelected());
    Settings::Load();
    EXPECT_FALSE(Settings::MusicOn);

    Open("Controls");
    EXPECT_FALSE(Find("settingsMusic", "settingsOn"));
    Tab* gamepad = Find("settingsGamepad", "settingsOff");
    ASSERT_TRUE(gamepad);
    gamepad->Click();
    Settings::Load();
    EXPECT_FALSE(Settings::ControllerSupportOn);
    EXPECT_EQ(restarted.restarts, 0);
}

TEST_F(SettingsScreenTest, BeginsTheGameAnewForAnotherQualityOnly) {
    Settings::GraphicsLevel = 1;
    Open("Graphics");
    Find("settingsQuality", "settingsMedium")->Click();
    EXPECT_EQ(restarted.restarts, 0);
    Find("settingsQuality", "settingsLow")->Click();
    EXPECT_EQ(restarted.restarts, 1);
    Settings::Load();
    EXPECT_EQ(Settings::GraphicsLevel, 0);
}

}  // namespace
