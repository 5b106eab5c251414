/*
 * Tests CustomerSupport with its default provider, which opens the configured help site in a
 * browser, and with a provider supplied by the test. The default one depends on
 * settings/HelpSite.json, so the file is written before the object is created. A supplied provider
 * belongs to CustomerSupport and is told who the player is before each request.
 */
#include "libs/support/CustomerSupport.h"

#include <fstream>

#include <gmock/gmock.h>

#include "engine/device/Device.h"
#include "engine/world/World.h"
#include "libs/modules/PlayerProfile.h"

using namespace Dravo::Modules::CustomerSupportModule;
using testing::ElementsAre;

TEST(CustomerSupport, LeadsToTheHelpSiteOfTheInstallation) {
    Engine::World world;
    // This world has no help site, so there is nothing to show.
    EXPECT_FALSE(CustomerSupport().Initialized());

    Engine::World supported;
    std::filesystem::create_directories(supported.Options().data / "settings");
    std::ofstream(supported.Options().data / "settings/HelpSite.json") << R"({"address": "https://help.example"})";
    std::vector<std::string> opened;
    // Records each address instead of opening it; true reports success.
    Engine::Device::Of(supported).SetBrowser([&](const std::string& url) {
        opened.push_back(url);
        return true;
    });
    CustomerSupport support;
    ASSERT_TRUE(support.Initialized());
    support.ShowHelpCenter();
    // With the default provider a ticket leads to the same page as the help center, and its tag
    // doesn't alter the address.
    support.CreateAndShowTicket({"ban_appeal"});
    EXPECT_THAT(opened, ElementsAre("https://help.example", "https://help.example"));
}

TEST(CustomerSupport, TellsEachTimeWhoAsks) {
    struct HelpDesk final : ICustomerSupportProvider {
        explicit HelpDesk(std::vector<std::string>& players) : players(players) {}
        bool Initialized() const override { return true; }
        // Keeps the value of the first entry, so the metadata must not be empty.
        void SetMetadata(const Metadata& metadata) override { players.push_back(metadata.begin()->second); }
        void ShowHelpCenter() override {}
        void ShowHelpCenterSection(int64_t) override {}
        void ShowHelpCenterArticle(int64_t) override {}
        void ShowSupport() override {}
        void CreateAndShowTicket(const std::vector<std::string>&) override {}
        std::vector<std::string>& players;
    };
    Engine::World world;
    std::vector<std::string> players;
    CustomerSupport support(std::make_unique<HelpDesk>(players));
    // The metadata is set for each request and not just once, so the player id that is set in
    // between shows up in the second: first "", then "ace".
    support.ShowHelpCenter();
    Dravo::PlayerProfile::SetPlayerId("ace");
    support.ShowSupport();
    EXPECT_THAT(players, ElementsAre("", "ace"));
}
