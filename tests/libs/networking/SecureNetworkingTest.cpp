/*
 * Tests HTTP requests against a local server: how addresses, headers and credentials are put
 * together, and what the callback receives. An answer with an error status still brings a
 * response, while a request that fails or breaks off brings null. The callback comes while the
 * world runs, so each test waits for it with RunUntil().
 */
#include "libs/networking/SecureNetworking.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Crypto.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/LogLines.h"

using namespace Harrowen;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Keeps the result of one request. The callback captures this, so the object has to stay in place
// until the answer has arrived. "arrived" without a response means that the request failed.
struct Answer {
    bool arrived = false;
    std::optional<SecureNetworking::Response> response;
    SecureNetworking::Callback Callback() {
        return [this](const SecureNetworking::Response* value) {
            arrived = true;
            if (value) response = *value;
        };
    }
};

}  // namespace

TEST(SecureNetworking, BuildsAddressesHeadersAndCredentials) {
    Engine::World world;
    Support::HttpServer server;
    server.Answer("/base/public/x/news", {.status = 404, .body = "gone"});
    struct Case {
        const char* path;
        std::optional<SecureNetworking::Values> query;
        const char* target;
    };
    // Slashes between base and path are merged, and one at the end is dropped before a query but
    // kept without it. Empty values such as "empty" are left out, repeated names stay in order,
    // and text is encoded as UTF-8: "ä&" becomes "%C3%A4%26".
    const Case cases[] = {
        {"/public/x/news/", {{{"player", "7"}}}, "/base/public/x/news?player=7"},
        {"news/", std::nullopt, "/base/news/"},
        {"news", SecureNetworking::Values{}, "/base/news"},
        {"news", {{{"a b", "ä&"}, {"empty", ""}, {"a", "1"}, {"a", "2"}}}, "/base/news?a%20b=%C3%A4%26&a=1&a=2"},
    };
    for (auto& [path, query, target] : cases) {
        Answer answer;
        SecureNetworking::Get(server.Url("/base"), path, "me", "secret", answer.Callback(), query,
                              {{"Accept", "a"}, {"Accept", "b"}});
        Support::RunUntil(world, [&] { return answer.arrived; });
        // Just one of these paths has a prepared answer. The others rely on the server's own 404.
        EXPECT_EQ(answer.response->statusCode, 404);
        EXPECT_FALSE(answer.response->IsSuccess());
        auto request = server.Requests().back();
        if (request.target.ends_with('?')) request.target.pop_back();  // newer versions of curl never send it
        EXPECT_EQ(request.target, target);
        EXPECT_EQ(request.Header("Authorization"), "Basic " + Engine::Base64("me:secret"));
        // The header was given twice, and the last value wins.
        EXPECT_EQ(request.Header("Accept"), "b");
        EXPECT_EQ(request.Header("Content-Type"), "application/json; charset=UTF-8");
    }
}

TEST(SecureNetworking, SendsPostRequests) {
    Engine::World world;
    Support::HttpServer server;
    server.Answer("/news", {.status = 201, .body = "h\xffi"});
    Answer answer;
    SecureNetworking::Post(server.Url(), "news", "me", "", "{}", answer.Callback());
    Support::RunUntil(world, [&] { return answer.arrived; });
    EXPECT_EQ(server.Requests()[0].body, "{}");
    // A name without a password sends no credentials.
    EXPECT_EQ(server.Requests()[0].Header("Authorization"), "");
    EXPECT_TRUE(answer.response->IsSuccess());
    // The byte 0xFF isn't valid UTF-8 and is replaced by U+FFFD, which takes three bytes.
    EXPECT_EQ(answer.response->DataAsText(), "h\xEF\xBF\xBDi");
}

TEST(SecureNetworking, SendsToAddressesWithAUserName) {
    Engine::World world;
    Support::HttpServer server;
    Answer answer;
    // Puts the credentials into the address itself. They have to arrive as the same header that
    // separate arguments would produce.
    const std::string url = "http://me:secret@" + server.Url().substr(std::string("http://").size());
    SecureNetworking::Get(url, "news", "", "", answer.Callback());
    Support::RunUntil(world, [&] { return answer.arrived; });
    ASSERT_EQ(server.Requests().size(), 1u);
    EXPECT_EQ(server.Requests()[0].Header("Authorization"), "Basic " + Engine::Base64("me:secret"));
}

TEST(SecureNetworking, AlwaysCallsBackAndSendsCredentialsOnlyEncrypted) {
    Engine::World world;
    auto& log = Support::LogLines::Of(world);
    for (const char* url : {"no address", "https://", "http://example.com", "http://localhost@example.com:80/x",
                            "http://localhost\\@example.com", "file:///etc"}) {
        Answer answer;
        SecureNetworking::Get(url, "/config", "me", "secret", answer.Callback());
        // Even an immediate refusal isn't reported within Get(), so callers can finish their own
        // setup first.
        EXPECT_FALSE(answer.arrived);
        Support::RunUntil(world, [&] { return answer.arrived; });
        EXPECT_FALSE(answer.response);
        auto lines = log.Take();
        EXPECT_THAT(lines, ElementsAre(HasSubstr("error: Error trying to create request: "))) << url;
        // The error line may describe the request but must not reveal the password.
        EXPECT_THAT(lines, Not(Contains(HasSubstr("secret"))));
    }
    Support::HttpServer server;
    server.Answer("/x", {.body = "[1, 2, 3]", .send = Support::HttpAnswer::Cut});
    // Covers a port without a server and an answer that is cut off. A partial body must not be
    // passed on as a response.
    for (const std::string& url : {std::string("http://127.0.0.1:1"), server.Url()}) {
        Answer incomplete;
        SecureNetworking::Get(url, "x", "", "", incomplete.Callback());
        Support::RunUntil(world, [&] { return incomplete.arrived; });
        EXPECT_FALSE(incomplete.response) << url;
    }
}
