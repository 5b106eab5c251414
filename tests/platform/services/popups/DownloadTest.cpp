/*
 * Checks how popups are fetched from the service, stored in a folder and reported, and how the
 * stock of limited offers is kept in files. A test describes popups and pictures on the service
 * side, calls Restart to get a ResourceManager, and then asks it for ids with Download. The
 * manager's two events fill the lists done and failed, which the tests compare along with the
 * files on disk and the analytics. The folder stays as it is across Restart, so a second manager
 * finds what the first one stored.
 */
#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "platform/services/popups/PopupServices.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::Popups;
using testing::ElementsAre;

namespace {

struct PopupDownloadTest : testing::Test, PopupServices {
    AnalyticsController events{PopupOffersAnalyticsHandler(analytics)};
    PopupAPI api{network, logger, {42, "me"}};
    std::unique_ptr<ResourceManager> resources;
    std::vector<std::string> done, failed;

    PopupDownloadTest() { std::filesystem::create_directories(Folder()); }
    /// Creates the resource manager again, as a new start of the game does.
    void Restart() {
        // The lists done and failed aren't cleared here, so they hold the results of the whole
        // test. The handlers belong to the new manager and have to be added each time.
        resources = std::make_unique<ResourceManager>(ResourceManager::Services{api, events, logger, "de", Folder()});
        resources->OnResourceDownloaded.Add([this](auto& args) { done.push_back(args.Id); });
        resources->OnResourceErrorDownload.Add([this](auto& args) { failed.push_back(args.Id); });
    }
    void Download(const std::vector<std::string>& ids) {
        // Waits for exactly one result per id, counted from here. With three earlier results and
        // two ids, it waits for a total of five. A test whose answer brings popups that weren't
        // asked for therefore calls UpdatePopupsToDownload itself.
        const size_t before = done.size() + failed.size();
        resources->UpdatePopupsToDownload({"rules", ids});
        Support::RunUntil(world, [&] { return done.size() + failed.size() == before + ids.size(); });
    }
    std::string File(const std::string& name) const { return Engine::ReadFile(Folder() / name).value_or("none"); }
};

}  // namespace

TEST_F(PopupDownloadTest, DownloadsPicturesAgainOnlyIfThePopupChanged) {
    AddPopup("news");
    AddPopup("old");
    Restart();
    Download({"news", "old"});
    EXPECT_THAT(done, ElementsAre("news", "old"));
    EXPECT_EQ(File("news/back.png"), pictures["/news.png"]);
    EXPECT_EQ(File("news/index.html"), "<img src=\"back.png\">\n");

    Restart();
    Download({"news"});
    // The second manager finds the stored popup, so the picture was requested only in the first
    // round. The folder of \"old\" is gone because the new list no longer names it.
    EXPECT_EQ(CallsOf("/news.png"), 1);
    EXPECT_FALSE(std::filesystem::exists(Folder() / "old"));

    // A new hash is enough to fetch the picture again, even though its address and name are the
    // same.
    popups["news"]["hashHtml"] = "2";
    Restart();
    Download({"news"});
    EXPECT_EQ(CallsOf("/news.png"), 2);

    // The hash stays at \"2\" here, so the changed key alone has to rename the picture and rewrite
    // the page. The file name is the key without \"resources/\".
    popups["news"]["images"][0]["key"] = "resources/new.png";
    Restart();
    Download({"news"});
    EXPECT_EQ(File("news/index.html"), "<img src=\"new.png\">\n");
    EXPECT_EQ(File("news/new.png"), pictures["/news.png"]) << "the page still shows the picture that belongs to it";
}

TEST_F(PopupDownloadTest, RetriesAPopupWhosePictureWasMissing) {
    AddPopup("news");
    pictures.clear();
    Restart();
    Download({"news"});
    EXPECT_THAT(failed, ElementsAre("news"));
    EXPECT_FALSE(resources->IsResourcesAvailable("news"));
    EXPECT_EQ(analytics->Count("image-download-failed", "NotFound"), 1);

    // Puts the picture back on the service. There is no Restart, so the same manager has to try a
    // popup again after it has failed.
    AddPopup("news");
    Download({"news"});
    EXPECT_THAT(done, ElementsAre("news"));
}

TEST_F(PopupDownloadTest, StoresAllPopupsOfAnAnswer) {
    for (const char* id : {"news", "more", "odd", "last"}) AddPopup(id);
    pictures.erase("/news.png");
    popups["odd"]["category"] = "CATEGORY_QUIZ";
    // The request names only \"news\", but the answer also carries these three. The missing
    // picture fails \"news\" alone and \"more\" is still stored, while the category of \"odd\"
    // stops the work before \"last\" is reached.
    extraPopups = {"more", "odd", "last"};
    Restart();
    resources->UpdatePopupsToDownload({"rules", {"news"}});
    Support::RunUntil(world, [&] { return analytics->Count("popup-download-request-failed") == 1; });
    // Leaves time for a late result of \"last\", which would show up in one of the lists.
    world.RunFor(1);
    EXPECT_THAT(failed, ElementsAre("news")) << "its picture is missing";
    EXPECT_THAT(done, ElementsAre("more")) << "the unknown kind of popup ends the answer";
    EXPECT_THAT(analytics->Last("popup-download-request-failed", "status_code"), testing::Pointee(std::string("500")));
}

TEST_F(PopupDownloadTest, AcceptsOnlyPicturesThatCanBeShown) {
    AddPopup("news");
    // The request itself succeeds, so the popup can fail only if the content is checked.
    pictures["/news.png"] = "<html>Come back later</html>";
    Restart();
    Download({"news"});
    EXPECT_THAT(failed, ElementsAre("news"));
    EXPECT_EQ(analytics->Count("image-download-failed"), 1);
    AddPopup("news");
    Download({"news"});
    EXPECT_THAT(done, ElementsAre("news"));
}

TEST_F(PopupDownloadTest, ReportsThatAPictureIsTooLarge) {
    AddPopup("news");
    // The limit is 32 * 1,048,576 = 33,554,432 bytes, and this is one byte more. The picture keeps
    // its real beginning, so the size is what has to be reported.
    pictures["/news.png"].resize((32 << 20) + 1);
    Restart();
    Download({"news"});
    EXPECT_THAT(failed, ElementsAre("news"));
    EXPECT_EQ(analytics->Count("image-download-failed", "the picture is larger than 32 MB"), 1);
}

TEST_F(PopupDownloadTest, ReportsWhyAPageCouldNotBeSaved) {
    AddPopup("news");
    // Puts a folder that isn't empty where the page should go, so that no file can be written or
    // moved there. It happens during the request for the picture, which comes before the page is
    // saved.
    onCall = [this](const Engine::HttpCall& call) {
        if (call.path == "/news.png") std::filesystem::create_directories(Folder() / "news/index.html/in the way");
    };
    Restart();
    Download({"news"});
    EXPECT_THAT(failed, ElementsAre("news"));
    EXPECT_EQ(analytics->Count("html-save-failed"), 1);
    EXPECT_EQ(analytics->Count("download-requested-failed", "Error while saving html file of popupId: news"), 1);
}

TEST_F(PopupDownloadTest, NamesCannotLeadOutsideOfTheFolder) {
    // Stands for a file of the game that lies outside of the popup folder. It has to be unchanged
    // at the end.
    Engine::ReplaceFile(world.Options().data / "save", "precious");
    const auto withPicture = [&](const std::string& id, const char* key) { AddPopup(id)["images"][0]["key"] = key; };
    AddPopup("..");
    AddPopup("../save");
    withPicture("a", "resources/../../../save");
    // Taking \"resources/\" out of the middle leaves \"resources/..\", and taking it out once more
    // leaves \"..\". A single pass over the key would miss that.
    withPicture("b", "resoresources/urces/..");
    withPicture("c", "done.bin");
    // The page is stored under this name, so a picture with the same name would collide with it.
    withPicture("d", "index.html");
    // Only the address is unusual here. If it were followed, the saved game would be copied into
    // the popup as its picture.
    AddPopup("e")["images"][0]["url"] = "file://" + (world.Options().data / "save").string();
    Restart();
    Download({"..", "../save", "a", "b", "c", "d", "e"});
    EXPECT_EQ(failed.size(), 7u);
    EXPECT_EQ(Engine::ReadFile(world.Options().data / "save"), "precious");
    EXPECT_EQ(File("e/back.png"), "none");
}

/// The popups may come from someone who also prepared the data folder, for example with links to other folders.
TEST_F(PopupDownloadTest, NeverChangesThePlayersFiles) {
    // The letter lies at the path that the picture of \"news\" gets once the popup folder is a
    // link to home.
    const std::filesystem::path home = world.Options().data / "home", letter = home / "news" / "back.png";
    for (const auto& file : {letter, Folder() / "holiday" / "photo.jpg"}) {
        std::filesystem::create_directories(file.parent_path());
        Engine::ReplaceFile(file, "precious");
    }
    AddPopup("news");
    Restart();
    Download({"news"});
    // Unlike \"old\" in the first test, this folder wasn't made by a download, so it stays
    // although no list names it.
    EXPECT_EQ(File("holiday/photo.jpg"), "precious");

    std::filesystem::remove_all(Folder());
    std::filesystem::create_directory_symlink(home, Folder());
    Restart();
    Download({"news"});
    EXPECT_THAT(failed, ElementsAre("news"));
    EXPECT_EQ(Engine::ReadFile(letter), "precious");
}

TEST_F(PopupDownloadTest, FillsInPicturesAndPrices) {
    Engine::Json& sale = AddPopup("sale");
    sale["html"] = "{{background-image}} {{a}} {{a}} {{offer-price-1}}";
    // A picture without a templateKey takes the place of {{background-image}}.
    sale["images"][0].erase("templateKey");
    // Two pictures share the key \"a\". The last argument of TransformPopup picks between them: 0
    // gives a1.png, which the download also uses, and 1 gives a2.png.
    for (const char* name : {"a1.png", "a2.png"}) {
        sale["images"].push_back({{"key", name}, {"url", Url() + "/sale.png"}, {"templateKey", "a"}});
    }
    Restart();
    EXPECT_FALSE(resources->TransformPopup(SimplePopupData({.Identifier = "sale"}), {}, 0));
    Download({"sale"});
    EXPECT_EQ(File("sale/index.html"), "back.png a1.png a1.png {{offer-price-1}}\n");
    const auto popup = resources->GetPopupDataById("sale");
    // The saved page no longer contains {{a}}, so a2.png can appear only if the popup is filled in
    // from its template again.
    EXPECT_TRUE(resources->TransformPopup(*popup, {{"{{offer-price-1}}", "1,99 €"}}, 1));
    EXPECT_EQ(File("sale/index.html"), "back.png a2.png a2.png 1,99 €\n");
}

TEST_F(PopupDownloadTest, NotifiesEachSourceOnlyOfItsOwnPopups) {
    AddPopup("news");
    Restart();
    std::vector<std::string> heard;
    for (const char* source : {"rules", "journey"}) {
        // The source is captured by value, because the loop variable is gone when the callbacks
        // run.
        resources->RegistryOnDownloadCallbacks(
            {source, [&heard, source](auto& id) { heard.push_back(source + (" got " + id)); },
             [&heard, source](auto& id, auto&) { heard.push_back(source + (" missed " + id)); }});
    }
    // The repeated \"news\" is listed and reported once. The service doesn't know \"lost\", which
    // makes it a miss for \"journey\" alone.
    resources->UpdatePopupsToDownload({"journey", {"news", "lost", "news"}});
    EXPECT_THAT(*resources->GetPopupListBySource("journey"), ElementsAre("news", "lost"));
    Download({"news"});
    Support::RunUntil(world, [&] { return heard.size() == 3; });
    EXPECT_THAT(heard, testing::UnorderedElementsAre("rules got news", "journey got news", "journey missed lost"));
    resources->RemovePopupsToDownload({"journey", {"news", "lost"}});
    // A source without popups has no list at all, rather than an empty one.
    EXPECT_EQ(resources->GetPopupListBySource("journey"), nullptr);
}

TEST_F(PopupDownloadTest, ContinuesAfterAPause) {
    AddPopup("news");
    Restart();
    resources->PauseDownload();
    resources->UpdatePopupsToDownload({"rules", {"news"}});
    world.RunFor(1);
    EXPECT_TRUE(calls.empty());
    // A direct request is answered with 403 during the pause. The list given above is kept, so
    // ResumeDownload needs no second update.
    EXPECT_EQ(Support::Await(world, api.GetPopupsById({"news"}, "de")).Error.StatusCode, 403);
    resources->ResumeDownload();
    Support::RunUntil(world, [&] { return !done.empty(); });
}

TEST_F(PopupDownloadTest, KeepsStockFiles) {
    const OffersDataSynchronizer stocks(logger);
    stocks.SaveSharedOfferDataResource({"p1", "sku.a", "", 3, 2});
    const auto file = world.Options().data / "offers" / "product_data" / "p1.txt";
    // Compares the exact text, so a change of the stored format is noticed here.
    EXPECT_EQ(Engine::ReadFile(file), "eyJza3UiOiJza3UuYSIsImluaXRpYWxfc3VwcGx5IjoiMyIsInN1cHBseSI6IjIifQ==");
    EXPECT_EQ(stocks.LoadSharedOfferDataResource("p1"), (OffersDataSynchronizer::Stock{"sku.a", 3, 2}));
    for (const char* damaged : {"", "!", "e30="}) {
        Engine::ReplaceFile(file, damaged);
        // A damaged file counts as no record, not as a stock of zero, which would mean sold out.
        EXPECT_EQ(stocks.LoadSharedOfferDataResource("p1"), std::nullopt) << damaged;
    }
    // The first pair is the saved initial supply and supply, the second pair comes from the
    // service. An initial supply of 0 means unlimited. If both are limited, both supplies have to
    // be above 0: {3, 2, 3, 3} is in stock, but {3, 0, 3, 3} isn't. In {0, 0, 3, 3} the saved 0
    // doesn't count, because the offer had no limit when it was saved.
    const std::tuple<int, int, int, int, bool, const char*> cases[] = {
        {3, 2, 3, 3, true, "the player has bought one"}, {3, 0, 3, 3, false, "the player has bought all"},
        {3, 2, 3, 0, false, "the service has sold all"}, {0, 0, 3, 3, true, "was unlimited until now"},
        {3, 0, 0, 0, true, "is unlimited now"},
    };
    for (auto [initialBefore, supplyBefore, initial, supply, isInStock, what] : cases) {
        stocks.SaveSharedOfferDataResource({"p1", "sku.a", "", initialBefore, supplyBefore});
        EXPECT_EQ(stocks.IsInStock({"p1", "sku.a", "", initial, supply}), isInStock) << what;
    }
    stocks.SaveSharedOfferDataResource({"../p1", "sku.a", "", 3, 2});
    // This is where the file would land if \"../\" in the id were followed.
    EXPECT_FALSE(std::filesystem::exists(file.parent_path().parent_path() / "p1.txt"));
}
