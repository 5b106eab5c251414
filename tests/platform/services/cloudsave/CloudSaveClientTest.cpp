#include "platform/services/cloudsave/CloudSaveClient.h"

#include <gmock/gmock.h>

#include "standins/platform/more/LocalServices.h"
#include "support/Await.h"
#include "support/HttpServer.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::CloudSave;

namespace {

struct SavedGame {
    int level = 0;
    void Describe(Engine::Fields& fields) { fields("level", level); }
};

// Members are built in the order of declaration, and this one relies on it: Hosts() reads the
// address of services while network is being built, and network and cloud each take objects
// declared above them.
struct CloudSaveTest : testing::Test {
    Engine::World world;
    Stratolance::LocalServices services;
    PlatformLogger logger{PlatformThreading(), {}, [] { return LogIdentity(); }};
    PlatformNetworking network{Hosts(), logger};
    bool authenticated = true;
    // The id "a" and the device "phone" are the ones that LogIn() registers, so they have to
    // change together.
    CloudSaveClient cloud{network, {"t", "phone", [] { return "a"; }, [this] { return authenticated; }}};

    PlatformServiceHosts Hosts() const {
        PlatformServiceHosts hosts;
        hosts.CloudSaveHost = hosts.AuthenticationHost = services.Url();
        return hosts;
    }
    void LogIn() {
        const auto sent = network.Send({ServiceUrl(services.Url(), {"accounts"}),
                                        "POST",
                                        {},
                                        R"({"id": "a", "accountData": {"fiu": "phone"}})",
                                        {}});
        const Engine::Json account = Engine::ParseJson(Support::Await(world, sent).RawData)["account"];
        network.SetPlatformHeader(PlatformHeaders::PlayerId, "a");
        network.SetPlatformHeader(PlatformHeaders::PlayerToken, account["securityToken"]);
    }
    // Gives 0 for success and otherwise the code of the CloudSaveError. An exception of another
    // type leaves the function and fails the test. No test publishes under this key, so a
    // logged-in player gets 404.
    int FetchFailure() {
        const auto sent = cloud.FetchDocument<SavedGame>("save/1");
        const auto result = Support::Await(world, sent);
        if (result.IsSuccessful()) return 0;
        try {
            std::rethrow_exception(result.Exception());
        } catch (const CloudSaveError& error) {
            return error.ErrorCode;
        }
    }
};

}  // namespace

TEST_F(CloudSaveTest, LoadsWhatWasSaved) {
    LogIn();
    EXPECT_EQ(FetchFailure(), 404);
    const auto published = cloud.PublishDocument("save", SavedGame{3});
    const auto receipt = Support::Await(world, published);
    ASSERT_TRUE(receipt.IsSuccessful());
    EXPECT_GT(receipt.Value().TimestampInMilliseconds, 0);
    const auto fetched = cloud.FetchDocument<SavedGame>("save");
    const auto document = Support::Await(world, fetched);
    ASSERT_TRUE(document.IsSuccessful());
    EXPECT_EQ(document.Value().Data.level, 3);

    const auto shown = cloud.PublishPublicDocument("profile", SavedGame{5});
    ASSERT_TRUE(Support::Await(world, shown).IsSuccessful());
    // The account "stranger" has published nothing. It must be left out of the result, without an
    // error or an empty entry, so one document remains.
    const auto asked = cloud.FetchPublicDocuments<SavedGame>("profile", {"stranger", "a"});
    const auto documents = Support::Await(world, asked);
    ASSERT_EQ(documents.Value().size(), 1u);
    EXPECT_EQ(documents.Value()[0].AccountId, "a");
    EXPECT_EQ(documents.Value()[0].Data.level, 5);
}

TEST_F(CloudSaveTest, FindsNoDocumentsIfTheServiceLeavesOutTheList) {
    Support::HttpServer service;
    PlatformServiceHosts hosts;
    hosts.CloudSaveHost = service.Url("");
    const PlatformNetworking other(hosts, logger);
    const CloudSaveClient client(other, {"t", "phone", [] { return "a"; }, [] { return true; }});
    // A missing list and a null list both mean that there are no documents, and neither may turn
    // the request into a failure.
    for (const char* body : {"{}", R"({"documents": null})"}) {
        service.Answer("/get-public-documents/profile", {.body = body});
        const auto asked = client.FetchPublicDocuments<SavedGame>("profile", {"a"});
        const auto documents = Support::Await(world, asked);
        ASSERT_TRUE(documents.IsSuccessful()) << body;
        EXPECT_TRUE(documents.Value().empty());
    }
}

TEST_F(CloudSaveTest, CanBeCalledOnThreadsOfTheGame) {
    LogIn();
    Engine::Task<Result<PublishDocumentResponse>> published;
    Engine::Task<Result<Document<SavedGame>>> fetched;
    Engine::Task<Result<std::vector<PublicDocument<SavedGame>>>> asked;
    // Joins at once, so the thread has ended before its task is awaited. The request starts on
    // that thread and has to finish while the world runs on this one.
    const auto onOtherThread = [](auto call) { std::thread(call).join(); };
    onOtherThread([&] { published = cloud.PublishDocument("save", SavedGame{3}); });
    EXPECT_TRUE(Support::Await(world, published).IsSuccessful());
    onOtherThread([&] { fetched = cloud.FetchDocument<SavedGame>("save"); });
    EXPECT_EQ(Support::Await(world, fetched).Value().Data.level, 3);
    onOtherThread([&] { asked = cloud.FetchPublicDocuments<SavedGame>("profile", {"a"}); });
    EXPECT_TRUE(Support::Await(world, asked).IsSuccessful());
}

// Neither request follows a login, and the codes tell the two reasons apart: 400 comes from the
// flag, 401 from the missing player headers once the flag is on.
TEST_F(CloudSaveTest, SendsNothingBeforeTheLogin) {
    authenticated = false;
    EXPECT_EQ(FetchFailure(), 400);
    authenticated = true;
    EXPECT_EQ(FetchFailure(), 401);
}
