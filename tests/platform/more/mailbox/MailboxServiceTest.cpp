/*
 * Tests the mailbox from the player's side, once against the local services and otherwise against
 * small listeners that play a failing or unusual service. A Player bundles the platform objects
 * that a mailbox needs and sends its id, and after LogIn also its token, as headers. Gifts are
 * added, listed and marked as claimed, and the tests follow them through restarts, lost answers
 * and repeated attempts. Failures are compared as text through FailureOf.
 */
#include "platform/more/mailbox/MailboxService.h"

#include <gmock/gmock.h>

#include <unordered_set>

#include "engine/base/Text.h"
#include "engine/net/HttpListener.h"
#include "platform/more/mailbox/MailboxException.h"
#include "standins/platform/more/LocalMailbox.h"
#include "standins/platform/more/LocalServices.h"
#include "support/Await.h"

using namespace Harrowen::Platform;

namespace {

/// A player whose mailbox is at the given address.
struct Player {
    // The world is only referenced and must outlive the player. The mailbox is the last member
    // because its constructor receives the network, logger, identification and device declared
    // before it.
    Engine::World& world;
    PlatformLogger logger{PlatformThreading(), {}, [] { return LogIdentity(); }};
    PlatformNetworking network;
    PlatformIdentification identification;
    PlatformApplicationEvents application{logger};
    PlatformDeviceInfo device{application};
    MailboxService mailbox;

    // The name selects the folder for the player's data inside the world's data folder, so players
    // with different names get separate identities there.
    Player(Engine::World& world, const std::string& url, const std::string& name, MailboxOptions options = {})
        : world(world),
          network(Hosts(url), logger, {.ExponentialBackoffMaxAttempts = 1}),
          identification({.ProjectId = "game"}, world.Options().data / name,
                         PlatformPlayer(world.Options().data / name)),
          mailbox(network, logger, identification, device, std::move(options)) {
        // This has to wait for the constructor's body, since the id is read from identification.
        network.SetPlatformHeader(PlatformHeaders::PlayerId, Id());
    }

    static PlatformServiceHosts Hosts(const std::string& url) {
        PlatformServiceHosts hosts;
        hosts.MailboxHost = url;
        return hosts;
    }
    const std::string& Id() const { return identification.Player().AccountId(); }
    /// Creates the account, as the first start of a game does.
    void LogIn(const std::string& url) {
        const auto made =
            network.Send({url + "/accounts", "POST", {}, Engine::JsonText({{"tenantId", "t"}, {"id", Id()}}), {}});
        const Engine::Json answer = Engine::ParseJson(Support::Await(world, made).RawData);
        // Later requests carry this token along with the id. The service compares the two, so an
        // id without its own token is refused.
        network.SetPlatformHeader(PlatformHeaders::PlayerToken, answer["account"]["securityToken"]);
    }
    std::vector<Claim> Claims() {
        const auto claims = mailbox.GetClaims();
        return Support::Await(world, claims).Value().Claims;
    }
};

// Gives "none" on success. Only a MailboxException is turned into text; an exception of another
// type leaves the function and fails the test.
template <class T>
std::string FailureOf(Engine::World& world, const Engine::Task<Result<T>>& task,
                      Support::Place place = Support::Place::current()) {
    const Result<T> result = Support::Await(world, task, place);
    if (result.IsSuccessful()) return "none";
    try {
        std::rethrow_exception(result.Exception());
    } catch (const MailboxException& error) {
        return error.ToString();
    }
}

}  // namespace

TEST(MailboxTest, PlayersCanClaimEachGiftOnce) {
    Engine::World world;
    const auto file = world.Options().data / "services.json";
    auto services = std::make_unique<Stratolance::LocalServices>(file);
    const std::string url = services->Url();
    // Takes the number after the last colon, so a URL ending in :8080 gives 8080. The restarted
    // service needs the same port because the players keep the old URL.
    const auto port = uint16_t(std::stoi(url.substr(url.rfind(':') + 1)));
    Player ace(world, url, "ace"), other(world, url, "other");
    ace.LogIn(url);
    other.LogIn(url);

    const auto added = ace.mailbox.AddClaim("Well flown", {{"gold", 5}}, "cup", "c/7");
    EXPECT_EQ(Support::Await(world, added).Value().Claims.size(), 1u);
    // The old service is destroyed first, which frees its port and leaves the file to the new one.
    // The players don't log in again, so their accounts have to survive in that file as well as
    // the gift.
    services.reset();
    services = std::make_unique<Stratolance::LocalServices>(file, port);
    ASSERT_EQ(ace.Claims().size(), 1u);
    const Claim claim = ace.Claims()[0];
    EXPECT_EQ(claim.Message, "Well flown");
    EXPECT_EQ(*claim.Resources.Find("gold"), 5);
    EXPECT_FALSE(claim.Claimed);

    // Another player's attempt is answered as if the gift didn't exist, and it must not use the
    // gift up: the next line still succeeds for its owner.
    EXPECT_THAT(FailureOf(world, other.mailbox.MarkAsClaimed(claim.Id)), testing::EndsWith("HTTP Status: 404"));
    EXPECT_EQ(FailureOf(world, ace.mailbox.MarkAsClaimed(claim.Id)), "none");
    // A repeated claim is reported with its own message and not as an HTTP status.
    EXPECT_EQ(FailureOf(world, ace.mailbox.MarkAsClaimed(claim.Id)), "MailboxException: It was claimed before");
    EXPECT_TRUE(ace.Claims()[0].Claimed);
    EXPECT_TRUE(other.Claims().empty());

    // A player who sends another player's id is refused.
    ace.network.SetPlatformHeader(PlatformHeaders::PlayerId, other.Id());
    // Only the id header was changed. The token still belongs to ace, so the two don't match.
    EXPECT_THAT(FailureOf(world, ace.mailbox.GetClaims()), testing::EndsWith("HTTP Status: 401"));
}

TEST(MailboxTest, AGiftWhoseAnswerWasLostCanStillBeClaimedOnce) {
    Engine::World world;
    Stratolance::LocalMailbox mailboxes(world.Options().data);
    // With 0 the mailbox's own answer is returned. 429 is sent before the mailbox sees the
    // request, while with other values the request is carried out and its answer is replaced.
    int failure = 0;
    std::vector<std::string> keys;
    Engine::HttpListener service("127.0.0.1", 0, [&](const Engine::HttpCall& call) {
        keys.emplace_back(call.Header("Idempotency-Key"));
        if (failure == 429) return Engine::HttpAnswer{.status = failure};
        // Requests without a body get an empty object, because empty text can't be parsed as JSON.
        const Engine::Json body = call.body.empty() ? Engine::Json::object() : Engine::ParseJson(call.body);
        const std::string player(call.Header(PlatformHeaders::PlayerId));
        // Dropping the leading slash keeps an empty part from appearing in front: /a/b is split as
        // a/b into a and b.
        const auto answer = mailboxes.Answer({call, body, Engine::Split(call.path.substr(1), "/"), player});
        return failure ? Engine::HttpAnswer{.status = failure} : answer.value();
    });
    Player ace(world, "http://127.0.0.1:" + std::to_string(service.Port()), "ace");
    const auto added = ace.mailbox.AddClaim("Well flown", {{"gold", 5}}, "cup", "c/7");
    const std::string id = Support::Await(world, added).Value().Claims.at(0).Id;

    // The attempt with 500 reaches the mailbox, so the gift is marked there although the player
    // hears of a failure. The one with 429 changes nothing.
    for (int status : {500, 429}) {
        failure = status;
        EXPECT_THAT(FailureOf(world, ace.mailbox.MarkAsClaimed(id)),
                    testing::EndsWith("HTTP Status: " + std::to_string(status)));
    }
    failure = 0;
    // Both calls start before either is awaited. The first continues the attempt whose answer was
    // lost and succeeds, and the second must not claim the gift again.
    const auto first = ace.mailbox.MarkAsClaimed(id), second = ace.mailbox.MarkAsClaimed(id);
    EXPECT_EQ(FailureOf(world, first), "none");
    EXPECT_EQ(FailureOf(world, second), "MailboxException: It was claimed before");

    // A service that remembers keys would repeat its refusal.
    keys.clear();
    for (int status : {404, 0}) {
        failure = status;
        FailureOf(world, ace.mailbox.MarkAsClaimed("another"));
    }
    // A 404 settles the first attempt, so the next one needs a new key. With the old key it could
    // receive the stored refusal again.
    EXPECT_NE(keys.at(0), keys.at(1));
}

TEST(MailboxTest, FetchesNewMailsAndSkipsGaps) {
    Engine::World world;
    std::string asked;
    // The null is skipped and leaves no empty mail behind, so three elements give two mails.
    Engine::HttpAnswer answer{.body = R"([{"id": "a", "title": "New", "values": {"k": "v"}}, null, {"id": "b"}])"};
    Engine::HttpListener service("127.0.0.1", 0, [&](const Engine::HttpCall& call) {
        asked = call.path + "?" + std::string(call.Query("player")) + " " + std::string(call.Query("platform"));
        return answer;
    });
    Player player(world, "http://127.0.0.1:" + std::to_string(service.Port()), "ace");
    const auto ask = [&] {
        const auto mails = player.mailbox.GetMails();
        return Support::Await(world, mails).Value().Items;
    };
    const std::vector<Mail> mails = ask();
    // The word game comes from the ProjectId that Player passes to its identification.
    EXPECT_EQ(asked, "/public/game:production/news?" + player.Id() + " ios");
    ASSERT_EQ(mails.size(), 2u);
    EXPECT_EQ(mails[0].Title, "New");
    EXPECT_EQ(*mails[0].Values.Find("k"), "v");
    EXPECT_EQ(mails[1].Id, "b");
    // An empty body with status 200 means that there are no mails and isn't an error.
    answer.body.clear();
    EXPECT_TRUE(ask().empty());
}

TEST(MailboxTest, RecognisesAMail) {
    const Mail first{.Id = "1", .Type = "news", .ReleaseEpoch = 5, .Title = "Hello"};
    Mail later = first;
    later.Claimed = true;
    later.Title = "Hello again";
    // Title and Claimed don't take part in the comparison, so first and later are one mail. The
    // third differs in Type and counts separately, which makes two.
    const std::unordered_set<Mail> read{first, later, {.Id = "1", .Type = "gift", .ReleaseEpoch = 5}};
    EXPECT_EQ(read.size(), 2u);
    EXPECT_TRUE(read.contains(later));
}

TEST(MailboxTest, ReportsErrors) {
    Engine::World world;
    std::string asked;
    Engine::HttpAnswer answer{.status = 204};
    Engine::HttpListener service("127.0.0.1", 0, [&](const Engine::HttpCall& call) {
        asked += call.path;
        return answer;
    });
    const std::string url = "http://127.0.0.1:" + std::to_string(service.Port());
    // The second player gets a blank option. It is accepted here and reported only when a request
    // is about to be made.
    Player player(world, url, "ace"), nowhere(world, url, "ace", {"  "});
    const MailboxService& mailbox = player.mailbox;
    // Blank text counts as empty. These calls are refused on the device, so the listener hears
    // nothing until the expectation on asked.
    EXPECT_EQ(FailureOf(world, mailbox.MarkAsClaimed(" ")), "MailboxException: Claim ID cannot be null or empty");
    EXPECT_EQ(FailureOf(world, mailbox.AddClaim("", {}, "", "x")), "MailboxException: Message is required");
    EXPECT_EQ(FailureOf(world, mailbox.AddClaim("m", {}, "n", " ")), "MailboxException: Source ID is required");
    EXPECT_THAT(FailureOf(world, nowhere.mailbox.MarkAsClaimed("c")), testing::HasSubstr("Override is required"));
    EXPECT_EQ(asked, "");
    // The same answer without a body is an error for a claim, which needs a confirmation, but a
    // success when claims are listed.
    EXPECT_EQ(FailureOf(world, mailbox.MarkAsClaimed("c")), "MailboxException: Claim response data is null");
    EXPECT_EQ(FailureOf(world, mailbox.GetClaims()), "none");
    // Status 200 isn't enough for a claim: the success flag in the body decides.
    answer = {.status = 200, .body = R"({"success": false})"};
    EXPECT_EQ(FailureOf(world, mailbox.MarkAsClaimed("c")), "MailboxException: Claim was not successful");
    answer.status = 404;
    // The status appears in the first line and again in the last. The text between them isn't
    // compared.
    EXPECT_THAT(FailureOf(world, mailbox.GetMails()),
                testing::AllOf(testing::StartsWith("MailboxException: HTTP 404, Error: "),
                               testing::EndsWith("\nHTTP Status: 404")));
}
