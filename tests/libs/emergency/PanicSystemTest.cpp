#include "libs/emergency/PanicSystem.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "libs/remoteconfig/RemoteConfig.h"

using namespace Dravo;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class PanicSystemTest : public testing::Test {
protected:
    PanicSystemTest() {
        std::filesystem::create_directories(world.Options().data / "settings");
        Engine::ReplaceFile(world.Options().data / "settings/RemoteConfigData.json",
                            R"({"access": {"productionUrl": "https://config"}})");
        RemoteConfig::Initialize([](const auto&, const auto&) {});  // The service never answers.
        Engine::Device& device = Engine::Device::Of(world);
        device.SetDialogs([this](const Engine::Device::Dialog& dialog, auto& answer) {
            shown.push_back(dialog.title + ": " + Engine::Join(dialog.buttons, ", "));
            answer(pressed);
        });
        device.SetBrowser([this](const std::string& url) {
            opened.push_back(url);
            return true;
        });
    }
    void Start(const char* document) {
        world.GetPreferences().SetString("RemoteConfig.CacheData", document);
        PanicSystem::Initialize(seen);
        for (int i = 0; i < 4; ++i) world.RunFrame(0.01);
    }

    Engine::World world;
    std::string seen;
    int pressed = 0;
    std::vector<std::string> shown, opened;
};

}  // namespace

TEST_F(PanicSystemTest, ShowsAMessageAtEveryStartAndChange) {
    Start(R"({"DravoPanicMessage": {"Enabled": true, "Title": "Sorry", "PositiveButton": "Fine"}})");
    EXPECT_THAT(shown, ElementsAre("Sorry: Fine"));
    RemoteConfig::Changed().Raise();
    world.RunFrame(0.01);
    EXPECT_THAT(shown, ElementsAre("Sorry: Fine", "Sorry: Fine"));
    EXPECT_THAT(opened, IsEmpty());
}

TEST_F(PanicSystemTest, IsNotRepeatedWhenTheGameRestarts) {
    const char* document = R"({"DravoPanicMessage": {"Enabled": true, "Title": "Sorry", "PositiveButton": "Fine"}})";
    Start(document);
    PanicSystem::Reset();
    Start(document);
    EXPECT_THAT(shown, ElementsAre("Sorry: Fine"));
    RemoteConfig::Changed().Raise();
    world.RunFrame(0.01);
    EXPECT_THAT(shown, ElementsAre("Sorry: Fine", "Sorry: Fine"));

    PanicSystem::Reset();
    seen = "Another message";
    Start(document);
    EXPECT_EQ(shown.size(), 3u);
}

TEST_F(PanicSystemTest, OpensAWebAddressWhenThePlayerAgrees) {
    Start(R"({"DravoPanicMessage": {"Enabled": true, "Title": "Sorry", "PositiveButton": "Help",
              "NegativeButton": "No", "RedirectToUrl": "https://help"}})");
    EXPECT_THAT(shown, ElementsAre("Sorry: Help, No"));
    EXPECT_THAT(opened, ElementsAre("https://help"));
    pressed = 1;
    RemoteConfig::Changed().Raise();
    for (int i = 0; i < 3; ++i) world.RunFrame(0.01);
    EXPECT_EQ(opened.size(), 1u);
}

TEST_F(PanicSystemTest, OpensOnlyWebAddresses) {
    Start(R"({"DravoPanicMessage": {"Enabled": true, "RedirectToUrl": "file:///bin/sh"}})");
    EXPECT_THAT(shown, ElementsAre(": ok, cancel"));  // the buttons have texts, even if the operators wrote none
    EXPECT_THAT(opened, IsEmpty());
}

TEST_F(PanicSystemTest, ShowsNothingUnlessEnabled) {
    Start(R"({"DravoPanicMessage": {"Title": "Sorry"}})");
    EXPECT_THAT(shown, IsEmpty());
}
