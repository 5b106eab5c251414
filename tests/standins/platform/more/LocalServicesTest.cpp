/*
 * Runs the local services and talks to them with plain web requests, about accounts, sign-ins,
 * documents, configuration, metrics, claims, invites and clans. Requests go through Send(), which
 * returns the parsed body and leaves the HTTP status in `status`, so a check of `status` is about
 * the latest request. Start() replaces the services by new ones on the same `services.json`; what
 * a test finds after that has come from the file.
 */
#include "standins/platform/more/LocalServices.h"

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "support/Await.h"

using Engine::Json;

namespace {

struct LocalServicesTest : testing::Test {
    Engine::World world;
    std::unique_ptr<Stratolance::LocalServices> services;
    int status = 0;

    LocalServicesTest() { Start(); }
    void Start() {
        // Ends the old services first. The assignment alone would build the new ones before it
        // destroys the old, and both would have the same file open to them.
        services.reset();
        services = std::make_unique<Stratolance::LocalServices>(world.Options().data / "services.json");
    }
    /// Sends a request, with the account's credentials if there is an account.
    Json Send(const std::string& method, const std::string& path, const Json& body = {}, const Json& account = {},
              const std::string& key = "") {
        Engine::WebRequest request{.url = services->Url() + path, .method = method};
        if (!body.is_null()) request.body = Engine::JsonText(body);
        // Expects the object that Create() returns under `account`, with its id and its token.
        if (!account.is_null()) {
            request.headers = {{"Harrowen-Platform-Player-Id", account["id"]},
                               {"Harrowen-Platform-Player-Token", account["securityToken"]}};
        }
        // The key marks a request, so that sending it again with the same key counts as a repeat.
        if (!key.empty()) request.headers.emplace_back("Idempotency-Key", key);
        const auto sent = request.Send();
        const Engine::WebResponse response = Support::Await(world, sent);
        status = response.status;
        return Engine::ParseJson(response.body);
    }
    Json Create(const std::string& id, const std::string& device) {
        return Send("POST", "/accounts", {{"tenantId", "t"}, {"id", id}, {"accountData", {{"fiu", device}}}});
    }
    int Authenticate(const std::string& id, const std::string& token) {
        Send("POST", "/accounts:authenticate", {{"tenantId", "t"}, {"accountId", id}, {"securityToken", token}});
        return status;
    }
};

}  // namespace

TEST_F(LocalServicesTest, GivesAnAccountToItsDeviceOnly) {
    const Json account = Create("a", "phone")["account"];
    // The same id from the same device gives the same account, token included. Another device, or
    // none, gets 409 instead.
    EXPECT_EQ(Create("a", "phone")["account"], account);
    Create("a", "other");
    EXPECT_EQ(status, 409);
    Create("a", "");
    EXPECT_EQ(status, 409);

    // The token has to work after the restart too, so the account must have been saved.
    Start();
    EXPECT_EQ(Authenticate("a", account["securityToken"]), 200);
    EXPECT_EQ(Authenticate("a", "guess"), 401);
    EXPECT_EQ(Authenticate("a", ""), 401);
    // An unknown account gets 404, which sets it apart from the 401 for a wrong token.
    EXPECT_EQ(Authenticate("b", ""), 404);
}

TEST_F(LocalServicesTest, FindsAnAccountByItsSignIn) {
    const Json a = Create("a", "phone")["account"], b = Create("b", "tablet")["account"];
    // `me%2Bme` is `me+me` in encoded form, as a bare plus can be read as a space. The link below
    // has the plain form, so the search succeeds only if the server decodes the address.
    const std::string route = "/providers/dummyemail/accounts", user = "?providerUserId=me%2Bme&providerUserToken=";
    Send("GET", route + user + "t");
    EXPECT_EQ(status, 404);

    Json link{{"accountId", "a"}, {"providerUserId", "me+me"}, {"providerUserToken", "t"}};
    // The credentials are those of `b` but the link is for `a`: a player can't link a sign-in to
    // another's account.
    Send("POST", route, link, b);
    EXPECT_EQ(status, 401);
    EXPECT_EQ(Send("POST", route, link, a)["providers"][0]["providerUserId"], "me+me");
    // Now `b` links its own account, but the sign-in already belongs to `a`, hence 409.
    link["accountId"] = "b";
    Send("POST", route, link, b);
    EXPECT_EQ(status, 409);

    EXPECT_EQ(Send("GET", route + user + "t")["account"]["securityToken"], a["securityToken"]);
    Send("GET", route + user + "guess");
    EXPECT_EQ(status, 401);
    // A PUT that names the account and no sign-in removes the link, so the search ends with 404 as
    // it did at first.
    Send("PUT", route, {{"accountId", "a"}}, a);
    Send("GET", route + user + "t");
    EXPECT_EQ(status, 404);
}

TEST_F(LocalServicesTest, ServesDocumentsToTheirOwners) {
    const Json a = Create("a", "phone")["account"], b = Create("b", "tablet")["account"];
    Send("POST", "/documents/save", {{"document", {{"level", 3}}}});
    EXPECT_EQ(status, 401);
    EXPECT_EQ(Send("POST", "/documents/save", {{"document", {{"level", 3}}}}, a)["documentId"], "save");
    Send("POST", "/public-documents/profile", {{"document", {{"Name", "A"}}}}, a);

    Start();
    EXPECT_EQ(Send("GET", "/documents/save", {}, a)["document"]["data"]["level"], 3);
    // Documents are kept per account: `b` has none called `save` and learns nothing of the one
    // that `a` has.
    Send("GET", "/documents/save", {}, b);
    EXPECT_EQ(status, 404);
    // Public documents can be read by others. `b` asks for both accounts but has no profile
    // itself, so it is left out of the list instead of appearing empty.
    const Json found = Send("POST", "/get-public-documents/profile", {{"public_account_ids", {"b", "a"}}}, b);
    EXPECT_EQ(Engine::JsonText(found), R"({"documents":[{"accountId":"a","data":{"Name":"A"}}]})");
}

TEST_F(LocalServicesTest, AnswersWithTheVersionsOfRefusedTests) {
    const std::filesystem::path folder = world.Options().data / "configuration";
    std::filesystem::create_directories(folder);
    Engine::ReplaceFile(folder / "remote-config.json",
                        R"({"DravoABTests": {"tests": [{"name": "a", "version": 3}, {"name": "b", "version": 2}]}})");
    // Decoded, the query is `abt[a]=-3&abt[b]=1`, where a negative number is a refused version.
    // Test `a` is at version 3, the refused one, and comes back as -3. Test `b` is at 2 by now and
    // comes back as 2, whatever the game has sent.
    const Json answer = Send("GET", "/config?abt%5Ba%5D=-3&abt%5Bb%5D=1");
    EXPECT_EQ(Engine::JsonText(answer["DravoABTests"]["tests"]),
              R"([{"name":"a","version":-3},{"name":"b","version":2}])");
}

TEST_F(LocalServicesTest, StoresMetrics) {
    Send("POST", "/v1/metrics", {{"resourceMetrics", Json::array()}});
    EXPECT_EQ(status, 200);
    // Each request becomes a line of its own, with the JSON as it was sent.
    EXPECT_EQ(Engine::ReadFile(world.Options().data / "metrics.txt"), "{\"resourceMetrics\":[]}\n");
}

/// Games send a request again if its answer was lost.
TEST_F(LocalServicesTest, ARepeatedRequestChangesNothingAndGetsTheSameAnswer) {
    const Json a = Create("a", "phone")["account"], b = Create("b", "tablet")["account"];
    const auto twice = [&](const std::string& path, const Json& body, const Json& account) {
        const Json first = Send("POST", path, body, account, "key");
        EXPECT_EQ(status, 200) << path;
        EXPECT_EQ(Send("POST", path, body, account, "key"), first) << path;
        EXPECT_EQ(status, 200) << path;
    };
    twice("/v2/games/g/players/a/claims", {{"claim", {{"message", "gift"}}}}, a);
    EXPECT_EQ(Send("GET", "/games/g/players/a/claims", {}, a)["claims"].size(), 1u);
    // The body is the same as before and only the key differs, yet this is a second claim: the key
    // tells repeats from new requests, not the content.
    Send("POST", "/v2/games/g/players/a/claims", {{"claim", {{"message", "gift"}}}}, a, "other key");
    EXPECT_EQ(Send("GET", "/games/g/players/a/claims", {}, a)["claims"].size(), 2u);
    twice("/api/v1/invites/create", {{"destinationAccountId", "b"}}, a);
    // Answers the invite from the line above: `b` accepts and names `a`, who has sent it.
    twice("/api/v1/invites/accept", {{"destinationAccountId", "a"}}, b);
    twice("/games/g/clans", {{"publicID", "aces"}, {"name", "Aces"}}, a);
}

TEST_F(LocalServicesTest, RefusesAMalformedClaim) {
    const Json a = Create("a", "phone")["account"];
    // All three are valid JSON, but a claim has to be an object.
    for (const Json& claim : {Json("gold"), Json(7), Json::array({1})}) {
        Send("POST", "/v2/games/g/players/a/claims", {{"claim", claim}}, a);
        EXPECT_EQ(status, 400) << claim;
    }
    // The refused claims must leave nothing behind that a later request would find.
    EXPECT_TRUE(Send("GET", "/games/g/players/a/claims", {}, a)["claims"].empty());
}
