/*
 * Checks the news service over HTTP, behind a server that holds no other service. The first test
 * reads the real `content` folder, so its expected texts depend on what is in there. The other two
 * write a small folder of their own, to control which translations exist and where a mistake is.
 */
#include "standins/platform/LocalNews.h"

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "standins/platform/GameServices.h"
#include "support/Await.h"
#include "support/LogLines.h"
#include "support/TemporaryFolder.h"

namespace {

TEST(LocalNewsTest, ServesPagesInThePlayersLanguage) {
    Engine::World world;
    std::vector<std::unique_ptr<Stratolance::LocalService>> services;
    // The function gives a picture by its name, or an empty string for a name it doesn't know.
    // `none` therefore ends as 404, while `MapTexture_archipelago.jpg` is served although the
    // function doesn't know it.
    services.push_back(std::make_unique<Stratolance::LocalNews>(
        "content", [](const std::string& name) { return name == "jet" ? "picture" : ""; }));
    const Stratolance::GameServices server(std::move(services));
    // Path, status and a part of the body. An empty part is found in any body, so those cases
    // check the status alone. `DE-de` shows that capitals don't matter; `xx` and `..` get the
    // English page rather than an error.
    const std::tuple<const char*, int, const char*> cases[] = {
        {"/public/stratolance/news", 200, "\"weeks\""},
        {"/public/stratolance/html?language=DE-de", 200, "<h2>Clankriege</h2>"},
        {"/public/stratolance/html?language=zh-TW", 200, "lang=\"zh-TW\""},
        {"/public/stratolance/html?language=xx", 200, "lang=\"en-US\""},
        {"/public/stratolance/html/index?language=ar", 200, "dir=\"rtl\""},
        {"/public/stratolance/html/..%2F..%2Fsettings", 404, ""},
        {"/public/stratolance/html?language=..", 200, "lang=\"en-US\""},
        {"/public/stratolance/pictures/jet", 200, "picture"},
        {"/public/stratolance/pictures/MapTexture_archipelago.jpg", 200, "JFIF"},
        {"/public/stratolance/pictures/none", 404, ""},
    };
    for (auto [path, status, part] : cases) {
        const auto sent = Engine::WebRequest{.url = server.Url() + path}.Send();
        const Engine::WebResponse& answer = Support::Await(world, sent);
        EXPECT_EQ(answer.status, status) << path;
        EXPECT_NE(answer.body.find(part), std::string::npos) << path;
    }
}

TEST(LocalNewsTest, EnglishStandsInForMissingTranslations) {
    const Support::TemporaryFolder content;
    const auto write = [&](const char* name, const char* text) {
        std::filesystem::create_directories((content / name).parent_path());
        Engine::ReplaceFile(content / name, text);
    };
    // `sale` is missing in Spanish and comes from the English file; `end` is in both and stays
    // Spanish. The request asks for `es` only, which has to find `es-ES`.
    write("news/index.html", "{{sale}}, {{end}}");
    write("localization/en-US.json", R"({"sale": "Sale", "end": "until Sunday"})");
    write("localization/es-ES.json", R"({"end": "hasta el domingo"})");
    Engine::World world;
    std::vector<std::unique_ptr<Stratolance::LocalService>> services;
    services.push_back(std::make_unique<Stratolance::LocalNews>(content));
    const Stratolance::GameServices server(std::move(services));
    const auto sent = Engine::WebRequest{.url = server.Url() + "/public/stratolance/html?language=es"}.Send();
    EXPECT_EQ(Support::Await(world, sent).body, "Sale, hasta el domingo");
}

TEST(LocalNewsTest, LogsTheLineOfAMistakeInTheList) {
    const Support::TemporaryFolder content;
    std::filesystem::create_directories(content / "news");
    Engine::ReplaceFile(content / "news/news.json", "[\n{\"id\": \"weeks\"},\n]");
    Engine::World world;
    Support::LogLines& log = Support::LogLines::Of(world);
    std::vector<std::unique_ptr<Stratolance::LocalService>> services;
    services.push_back(std::make_unique<Stratolance::LocalNews>(content));
    const Stratolance::GameServices server(std::move(services));
    const auto sent = Engine::WebRequest{.url = server.Url() + "/public/stratolance/news"}.Send();
    EXPECT_EQ(Support::Await(world, sent).status, 500);
    EXPECT_THAT(log.Take(), testing::Contains(testing::HasSubstr("news.json:3: ")));
}

}  // namespace
