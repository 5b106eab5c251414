/*
 * Downloads tables of texts from a local server and checks when they replace those of the build. A
 * download takes two requests: the first gets a description with version and address, the second
 * the table itself, and Offer registers the answers to both. Download starts it and runs frames
 * until the outcome arrives. Tests call Load first, because the result depends on the current
 * language, and Restart to see what was kept on disk.
 */
#include "libs/localization/Support.h"
#include "support/HttpServer.h"

using namespace Dravo;
using Status = RemoteAssetsClient::LocalizationStatus;

namespace {

struct DownloadTest : LocalizationTest {
    Support::HttpServer server;
    // The project name contains spaces and an ampersand, which have to be escaped in the request.
    RemoteAssetsClient client{server.Url("/assets"), "jets & co", 77};
    std::filesystem::path folder = data / "RemoteLocalization";

    /// Lets the server offer a table of texts for the language.
    void Offer(std::string language, int version, std::string tableVersion = "1.3",
               std::string table = R"({"dravo_i18n_version": "1.3", "hello": "Moin {0}", "new": "Neu"})") {
        // The size is taken here, before the table is moved into the server's answer at the end.
        Engine::Json info{{"url", server.Url("/table")},
                          {"language", std::move(language)},
                          {"version", version},
                          {"assetSize", table.size()},
                          {"metadata", {{"dravo_i18n_version", std::move(tableVersion)}}}};
        server.Answer("/assets/api/url/localization", {.body = info.dump()});
        server.Answer("/table", {.body = std::move(table)});
    }
    RemoteAssetsClient::Outcome Download() {
        // The callback may run in a later frame, so the outcome stays empty until then and ends
        // the wait once it is set.
        std::optional<RemoteAssetsClient::Outcome> outcome;
        Manager().DownloadStrings(client, [&](auto& end) { outcome = end; }, Engine::TimeSpan::FromSeconds(5));
        Support::RunUntil(*world, [&] { return outcome.has_value(); });
        return *outcome;
    }
    std::string Get(std::string_view key) { return LocalizationManager::GetLocalizedString(key, "Max"); }
};

}  // namespace

TEST_F(DownloadTest, NewerDownloadedTextsOverrideTheBuilds) {
    Load("de");
    Offer("de", 5);
    EXPECT_EQ(Download().status, Status::SameLanguageDownloaded);
    EXPECT_EQ(server.Requests().at(0).target,
              "/assets/api/url/localization?language=de&platform=android&buildNumber=77&projectName=jets%20%26%20co");
    EXPECT_EQ(Get("hello"), "Moin Max");
    // The downloaded table has no "title", so the build's text still applies: tables are combined,
    // not exchanged.
    EXPECT_EQ(Get("title"), "karte");
    // Version 5 is stored by now and the server still offers 5, so nothing is downloaded.
    EXPECT_EQ(Download().status, Status::Latest);

    Restart();
    Load("de");
    EXPECT_EQ(Get("new"), "Neu");
    // A build with newer texts ignores the downloaded ones.
    Write(content / "localization/localization_metadata.json",
          R"({"build_time_languages": ["en-US", "de"], "dravo_i18n_version": "1.3", "using_keep_file": 0})");
    Restart();
    Load("de");
    // The build has risen from 1.2 to 1.3 and now equals the downloaded table. A download wins
    // only with a higher version.
    EXPECT_EQ(Get("hello"), "Hallo Max");
}

TEST_F(DownloadTest, RefusesInvalidDownloads) {
    Load("de");
    EXPECT_EQ(Download().status, Status::NotFound);
    struct Case {
        const char *language, *tableVersion;
        Status status;
    };
    for (const Case& c : {
             // The build has 1.2, so 1.2 is not newer, 1.1.9 is older despite its extra part, and
             // "new" is no version. The next two languages are not valid ids, and the last one is
             // valid but not the selected one.
             Case{"de", "1.2", Status::UserCancel},
             Case{"de", "1.1.9", Status::UserCancel},
             Case{"de", "new", Status::UserCancel},
             Case{"../de", "1.3", Status::ServerError},
             Case{"de\n", "1.3", Status::ServerError},
             Case{"fr", "1.3", Status::DifferentLanguageDownloaded},
         }) {
        Offer(c.language, 5, c.tableVersion);
        EXPECT_EQ(Download().status, c.status) << c.language << c.tableVersion;
    }
    EXPECT_EQ(Get("hello"), "Hallo Max");
    server.Answer("/assets/api/url/localization", {.body = R"({"url": "file:///etc/passwd", "language": "de"})"});
    EXPECT_EQ(Download().status, Status::ServerError);
    server.Answer("/assets/api/url/localization", {.status = 500});
    EXPECT_EQ(Download().status, Status::ServerError);
    // None of the refused answers has left a German table behind.
    EXPECT_FALSE(std::filesystem::exists(folder / "de.json"));
}

TEST_F(DownloadTest, KeepsTheOldTableIfADownloadIsInterrupted) {
    Load("de");
    Offer("de", 5);
    Download();
    Offer("de", 6);
    // Replaces the answer that Offer has just registered for the table, so version 6 is announced
    // but its transfer breaks off.
    server.Answer("/table", {.body = "{\"hello\": \"x\"}", .send = Support::HttpAnswer::Cut});
    EXPECT_EQ(Download().status, Status::DownloadS3Error);
    Restart();
    Load("de");
    // The table of version 5 is still complete, since the broken transfer has not touched it.
    EXPECT_EQ(Get("hello"), "Moin Max");

    // The damaged file is deleted, and the next attempt downloads the table again.
    Write(folder / "de_meta.json", "{");
    Offer("de", 6);
    EXPECT_EQ(Download().status, Status::Latest);
    EXPECT_EQ(Download().status, Status::SameLanguageDownloaded);
}

TEST_F(DownloadTest, ChoosingAnotherLanguageCancelsItSilently) {
    Load("de");
    Offer("de", 5);
    // A cancelled download doesn't call back, so the log is the one sign that it has ended.
    Support::LogLines& lines = Support::LogLines::Of(*world);
    bool called = false;
    Manager().DownloadStrings(client, [&](auto&) { called = true; }, Engine::TimeSpan::FromSeconds(5));
    Select("tr");
    // Waits for the message about the change of language. Checking the flag right away would prove
    // little, as the download might still be running.
    Support::RunUntil(*world, [&] {
        auto log = lines.Take();
        return std::any_of(log.begin(), log.end(), [](auto& line) { return line.find("was changed") != line.npos; });
    });
    EXPECT_FALSE(called);
    // Turkish has no "hello", so the English text appears. The German download has not slipped in,
    // and the raw text keeps its placeholder.
    EXPECT_EQ(LocalizationManager::GetRawString("hello"), "Hello {0}");
}
