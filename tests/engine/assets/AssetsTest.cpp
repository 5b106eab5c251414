/*
 * Checks how assets are found, shared, downloaded and cleaned up. The fixture writes a catalog
 * into a temporary folder and starts a world on it: the crate lies in the folder itself, while the
 * tower and the bridge are described by size and hash and must be downloaded first. Loads and
 * downloads finish while the world runs, so tests pass their results to Await before they read
 * values. Downloaded files lie in the world's data folder under the hash of their contents, which
 * several tests use to plant, damage or look for them.
 */
#include "engine/assets/Assets.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/render/PictureFile.h"
#include "engine/ui/Sprite.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/TemporaryFolder.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

/// Writes a small content folder with two downloadable assets.
class AssetsTest : public testing::Test {
protected:
    const std::filesystem::path& WriteContent() const {
        std::filesystem::create_directories(content / "assets");
        std::filesystem::create_directories(content / "props");
        ReplaceFile(content / "props/Crate.json", R"({"name": "Crate", "position": [1, 2, 3]})");
        // The label "empty" is known but has no assets, which is different from a label that is
        // missing here.
        Json catalog = {{"labels", {"empty"}},
                        {"assets",
                         {{"Box", {{"id", "b0c5"}, {"file", "props/Crate"}, {"labels", {"props"}}}},
                          {"Tower", Describe(tower)},
                          {"Bridge", Describe(bridge)}}}};
        ReplaceFile(content / "assets/Catalog.json", JsonText(catalog));
        return content;
    }

    // Downloaded files are named after the hash of their contents, both at the source and in the
    // data folder.
    static std::string Name(const std::string& file) { return Hex(Sha256(file)); }
    static Json Describe(const std::string& file) {
        return {{"size", file.size()}, {"sha256", Name(file)}, {"labels", {"sights"}}};
    }
    template <class Value>
    Value Await(const AssetResult<Value>& result, Support::Place place = Support::Place::current()) {
        return Support::Await(world, result.GetTask(), place);
    }
    // Returns the status instead of a value, since an operation has none, and does not treat a
    // failure as an error of the test.
    AssetStatus Await(const AssetOperation& operation, Support::Place place = Support::Place::current()) {
        Support::Await(world, operation.Finished(), place);
        return operation.Status();
    }

    // The order of these members matters. WriteContent runs while the world is being constructed,
    // and it needs both texts and the folder by then.
    const std::string tower = R"({"name": "Tower"})", bridge = R"({"name": "Bridge", "active": false})";
    const Support::TemporaryFolder content;
    World world{{.content = WriteContent()}};
    Assets& assets = Assets::Of(world);
};

}  // namespace

TEST_F(AssetsTest, LoadsTemplatesByAddressIdAndPath) {
    for (const char* key : {"Box", "b0c5", "props/Crate"}) {
        auto box = assets.Load<EntityTemplate>(key);
        // Loading has only begun here; it cannot finish before the world runs.
        EXPECT_FALSE(box.Done());
        Await(box);
        EXPECT_EQ(box.Error(), "");
        Entity& made = Await(box).Make();
        EXPECT_EQ(box.Status(), AssetStatus::Succeeded);
        EXPECT_EQ(made.Name(), "Crate");
        EXPECT_EQ(made.Position(), Vector3(1, 2, 3));
    }
}

TEST_F(AssetsTest, SharesAnAssetWhileItIsInUse) {
    // Three handles share one asset, because the address and the id lead to the same entry.
    // Releasing two of them leaves the third, so the asset must stay loaded.
    auto one = assets.Load<EntityTemplate>("Box"), copy = one, two = assets.Load<EntityTemplate>("b0c5");
    EXPECT_EQ(one, two);
    one.Release();
    copy.Release();
    EXPECT_FALSE(copy.IsValid());
    EXPECT_TRUE(two.IsValid());
    EXPECT_TRUE(Await(two));
}

TEST_F(AssetsTest, FailedLoadsReturnAnEmptyValue) {
    // Unknown names, paths that lead out of the content folder and an empty key all end the same
    // way: an empty value and an error that quotes the key, without an exception.
    for (const char* key : {"Nothing", "../secret", "/etc/passwd", ""}) {
        auto missing = assets.Load<EntityTemplate>(key);
        EXPECT_FALSE(Await(missing)) << key;
        EXPECT_EQ(missing.Status(), AssetStatus::Failed);
        EXPECT_THAT(missing.Error(), HasSubstr(key));
    }
    // An unknown label also has the size 0, so the status is needed to tell it from a label with
    // nothing to download.
    EXPECT_EQ(Await(assets.DownloadSize("nowhere")), 0);
    EXPECT_EQ(assets.DownloadSize("nowhere").Status(), AssetStatus::Failed);
}

TEST_F(AssetsTest, MakesPicturesByName) {
    EXPECT_EQ(Await(assets.Load<Sprite>("icon-soft")).Name(), "icon-soft");
    EXPECT_EQ(Await(assets.Load<Texture>("white")), Texture::White());
    // The widths 7, 3 and 1 show where a picture came from: this source, the file saved below, or
    // the substitute for a name that nobody knows.
    SetSpriteSource([](std::string_view name, int height) -> std::optional<DrawnSprite> {
        return name == "drawn" ? std::optional(DrawnSprite{Picture(7, height), {}}) : std::nullopt;
    });
    EXPECT_EQ(Await(assets.Load<Texture>("drawn"))->Width(), 7);
    EXPECT_EQ(Await(assets.Load<Texture>("that nobody draws"))->Width(), 1);
    SavePicture(Picture(3, 2, 0xff0000ff), content / "props/Label.png");
    EXPECT_EQ(Await(assets.Load<Sprite>("props/Label")).GetTexture()->Width(), 3);
}

TEST_F(AssetsTest, DownloadsTheAssetsOfALabel) {
    Support::HttpServer server;
    assets.SetSource(server.Url("/files"));
    int64_t size = int64_t(tower.size() + bridge.size());
    EXPECT_EQ(Await(assets.DownloadSize("sights")), size);
    EXPECT_EQ(Await(assets.DownloadSize("empty")), 0);

    server.Answer("/files/" + Name(tower), {.body = tower});
    // The bridge gets a different answer each time it is requested: a server error, then wrong
    // contents, and finally the right file. That makes two failing downloads and one that
    // succeeds.
    server.Answers("/files/" + Name(bridge), {{.status = 503}, {.body = "something else"}, {.body = bridge}});
    for (const char* problem : {"503", "not what the catalog says"}) {
        AssetOperation failing = assets.Download("sights");
        // Compared with the current download size and not with the sum above, since an earlier
        // attempt may already have stored the tower.
        EXPECT_EQ(failing.TotalBytes(), Await(assets.DownloadSize("sights")));
        EXPECT_EQ(Await(failing), AssetStatus::Failed);
        EXPECT_THAT(failing.Error(), HasSubstr(problem));
    }
    // Loading does not download by itself, so an asset that is not there yet fails.
    EXPECT_FALSE(Await(assets.Load<EntityTemplate>("Bridge")));
    AssetOperation download = assets.Download("sights");
    EXPECT_EQ(Await(download), AssetStatus::Succeeded);
    EXPECT_EQ(download.DownloadedBytes(), download.TotalBytes());
    EXPECT_EQ(Await(assets.DownloadSize("sights")), 0);
    // With nothing left to fetch, the operation is finished at once, without running the world.
    EXPECT_TRUE(assets.Download("sights").Done());
    EXPECT_EQ(Await(assets.Load<EntityTemplate>("Bridge")).Make().Name(), "Bridge");
}

TEST_F(AssetsTest, DeletesOnlyItsOwnFiles) {
    const std::filesystem::path folder = world.Options().data / "assets";
    std::filesystem::create_directories(folder);
    // The three files have the same contents, so the name alone decides. A hash from the catalog
    // stays, a hash that the catalog lacks is deleted, and a name that is no hash is left alone.
    for (const std::string& name : {Name(tower), Name("an older tower"), std::string("photo.jpg")}) {
        ReplaceFile(folder / name, tower);
    }
    // A second world on the same data folder stands for the next start of the game, when old files
    // are cleared.
    World next{{.content = content, .data = world.Options().data}};
    Assets::Of(next);
    EXPECT_TRUE(std::filesystem::exists(folder / Name(tower)));
    EXPECT_FALSE(std::filesystem::exists(folder / Name("an older tower")));
    EXPECT_TRUE(std::filesystem::exists(folder / "photo.jpg"));
}

TEST_F(AssetsTest, DownloadsFromAFolderAndDetectsDamagedFiles) {
    ReplaceFile(content / Name(tower), tower);
    // The source may be a folder instead of a web address; its files are also named by their hash.
    assets.SetSource(content.path.string());
    EXPECT_EQ(Await(assets.Download("Tower")), AssetStatus::Succeeded);
    std::filesystem::path file = world.Options().data / "assets" / Name(tower);
    // The zeros have the right length, so comparing sizes would not reveal the damage.
    ReplaceFile(file, std::string(tower.size(), '\0'));  // A crash during writing can leave a file full of zeros.
    auto damaged = assets.Load<EntityTemplate>("Tower");
    EXPECT_FALSE(Await(damaged));
    EXPECT_THAT(damaged.Error(), HasSubstr("damaged"));
    // After the failed load, the file counts as missing again. Otherwise the player could not
    // repair it by downloading.
    EXPECT_EQ(Await(assets.DownloadSize("Tower")), int64_t(tower.size()));
    EXPECT_EQ(Await(assets.Download("Tower")), AssetStatus::Succeeded);
    EXPECT_TRUE(Await(assets.Load<EntityTemplate>("Tower")));
}
