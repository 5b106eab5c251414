/*
 * Checks which help site the customer support module opens, which details of the player and device
 * it passes on, and how reports about other players reach the help desk by HTTP. The settings come
 * from a file in the world's data folder, so tests write it with Configure before they use the
 * module. The last test checks the help articles themselves.
 */
#include "platform/services/support/CustomerSupport.h"

#include <fstream>

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "engine/world/World.h"
#include "libs/installation/PlayerProfile.h"
#include "support/Await.h"
#include "support/HttpServer.h"

using namespace Dravo::Modules::CustomerSupportModule;
using testing::ElementsAre;

static void Configure(const Engine::World& world, const Engine::Json& settings) {
    std::filesystem::create_directories(world.Options().data / "settings");
    // The stream is a temporary, so the file is closed and complete when this statement ends.
    std::ofstream(world.Options().data / "settings/CustomerSupportConfiguration.json") << settings;
}

TEST(CustomerSupport, OpensTheHelpSiteOfTheInstallation) {
    Engine::World world;
    Configure(world, {{"helpSite", "https://help.example"}});
    std::vector<std::string> opened;
    Engine::Device::Of(world).SetBrowser([&](const std::string& url) {
        opened.push_back(url);
        return true;
    });
    CustomerSupport support;
    ASSERT_TRUE(support.Initialized());
    support.ShowHelpCenter();
    // With a help site configured, a ticket opens that same site, and its tags don't change the
    // address.
    support.CreateAndShowTicket({"ban_appeal"});
    EXPECT_THAT(opened, ElementsAre("https://help.example", "https://help.example"));
}

TEST(CustomerSupport, SendsTheCurrentPlayerEachTime) {
    struct Provider final : NullSupportProvider {
        explicit Provider(std::vector<std::string>& players) : players(players) {}
        // This id must not reach SetMetadata: the current player replaces it each time, also if
        // the player changes between two calls.
        Metadata GetMetadata() const override { return {{MetadataConfig::PLAYER_ID_CUSTOM_FIELD_KEY, "nobody"}}; }
        void SetMetadata(const Metadata& metadata) override {
            players.push_back(metadata.at(MetadataConfig::PLAYER_ID_CUSTOM_FIELD_KEY));
        }
        // A reference, because the module owns the provider while the test still has to read the
        // list.
        std::vector<std::string>& players;
    };
    Engine::World world;
    std::vector<std::string> players;
    CustomerSupport support(std::make_unique<Provider>(players));
    support.ShowHelpCenter();
    Dravo::PlayerProfile::SetPlayerId("ace");
    support.ShowSupport();
    EXPECT_THAT(players, ElementsAre("", "ace"));
}

TEST(CustomerSupport, NamesOnlyRealModels) {
    Engine::World world;
    std::string model;
    Engine::Device::Current().SetClass("DeviceInfo", [&](std::string_view method, auto&, auto&) {
        return method == "getDeviceModel" ? Engine::Json(model) : Engine::Json();
    });
    // Some computers report such a placeholder instead of a model, with or without the
    // manufacturer in brackets. The first entry spells out std::pair, which gives the braced ones
    // their type.
    for (const auto& [name, sent] : {std::pair("ThinkPad X1", "ThinkPad X1"),
                                     {"", "n/a"},
                                     {"System Product Name", "n/a"},
                                     {"System Product Name (System manufacturer)", "n/a"}}) {
        model = name;
        EXPECT_EQ(GetMetadata({}).at(MetadataConfig::DEVICE_MODEL_CUSTOM_FIELD_KEY), sent) << name;
    }
}

TEST(CustomerSupport, SendsReportsToTheHelpDesk) {
    Engine::World world;
    Support::HttpServer server;
    // The answers are used in order, so the first submission is accepted and the second, with
    // status 500, is not.
    server.Answers("/api/reports/chat", {{.status = 200}, {.status = 500}});
    std::string address = server.Url();
    address.pop_back();
    Configure(world, {{"reportsAddress", address}, {"reportsApiKey", "key"}});

    ChatReport report;
    report.ClaimantPlayerID = "p-1";
    report.DefendantPlayerID = "p-2";
    report.ReportCategory = ChatReportCategory::THREAT_TO_A_CHILD;
    report.ReportedAt = Engine::DateTime(2024, 3, 5, 14, 7, 9);
    report.MessageText = "rude";
    std::vector<bool> answers;
    for (size_t i = 0; i < 2; ++i) {
        CustomerSupport::SubmitReport(report, [&](bool accepted) { answers.push_back(accepted); });
        // Waits for each answer before the next submission, so that answers can't arrive in
        // another order.
        Support::RunUntil(world, [&] { return answers.size() > i; });
    }
    EXPECT_THAT(answers, ElementsAre(true, false));

    const Support::HttpRequest sent = server.Requests().at(0);
    EXPECT_EQ(sent.Header("Authorization"), "Basic a2V5Og==");
    const Engine::Json body = Engine::ParseJson(sent.body);
    EXPECT_EQ(body["defendant"], Engine::ParseJson(R"({"support_id": "p-2", "name": ""})"));
    EXPECT_EQ(body["report_details"]["category"], "threat_to_a_child");
    // The time is written with milliseconds and an offset of zero, so 14:07:09 stays as it is.
    EXPECT_EQ(body["report_details"]["reported_at"], "2024-03-05T14:07:09.000+00:00");
    EXPECT_EQ(body["comment"]["message_text"], "rude");
    // Submitting a report again gives the same body, so nothing in it may depend on the moment of
    // sending.
    EXPECT_EQ(server.Requests().at(1).body, sent.body);

    ClanReport clan;
    clan.DefendantDescription = "loud";
    EXPECT_EQ(clan.GetModel()["defendant"]["description"], "loud");
    EXPECT_NE(clan.Id, report.Id);
}

/// Links refer to articles by number, also in the game's settings.
TEST(HelpArticles, HaveUniqueNumbers) {
    // One set serves sections and articles, so an article can't have the number of a section
    // either. insert returns false in second if the number is already there.
    std::set<int64_t> numbers;
    for (const Engine::Json& section : Engine::ParseJson(*Engine::ReadFile("content/help/articles.json"))) {
        EXPECT_TRUE(numbers.insert(section["id"].get<int64_t>()).second) << section["title"];
        for (const Engine::Json& article : section["articles"]) {
            EXPECT_TRUE(numbers.insert(article["id"].get<int64_t>()).second) << article["title"];
        }
    }
}
