#include "engine/net/WebRequest.h"

#include <fstream>

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "support/Await.h"
#include "support/HttpServer.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class WebRequestTest : public testing::Test {
protected:
    WebResponse Send(const WebRequest& request) { return Support::Await(world, request.Send()); }
    std::filesystem::path File(const char* name) { return world.Options().data / name; }
    std::vector<std::string> FilesInFolder() {
        std::vector<std::string> names;
        for (auto& entry : std::filesystem::directory_iterator(world.Options().data))
            names.push_back(entry.path().filename());
        return names;
    }

    World world;
    Support::HttpServer server;
};

TEST_F(WebRequestTest, SendsMethodHeadersAndBody) {
    server.Answer("/echo", {.status = 201, .body = "made", .headers = {{"X-Answer", "yes"}}});
    WebRequest request{.url = server.Url("/echo?a=1"),
                       .method = "POST",
                       .headers = {{"Accept", "first"}, {"X-Empty", ""}, {"accept", "second"}},
                       .body = std::string("a\0b", 3)};
    WebResponse response = Send(request);
    EXPECT_TRUE(response.Ok());
    EXPECT_EQ(response.status, 201);
    EXPECT_EQ(response.body, "made");
    EXPECT_EQ(response.Header("x-answer"), "yes");

    auto seen = server.Requests().at(0);
    EXPECT_EQ(seen.method, "POST");
    EXPECT_EQ(seen.target, "/echo?a=1");
    EXPECT_EQ(seen.Header("Accept"), "second");
    EXPECT_EQ(seen.body, request.body);
}

TEST_F(WebRequestTest, KeepsTheMethodWithAndWithoutABody) {
    server.Answer("/", {});
    std::vector<std::string> sent;
    for (const char* method : {"GET", "HEAD", "POST", "PUT", "DELETE", "PATCH"}) {
        EXPECT_TRUE(Send({.url = server.Url(), .method = method}).Ok()) << method;
        if (method != std::string("HEAD")) Send({.url = server.Url(), .method = method, .body = "x"});
    }
    for (auto& request : server.Requests()) sent.push_back(request.method + request.body);
    EXPECT_THAT(sent, ElementsAre("GET", "GETx", "HEAD", "POST", "POSTx", "PUT", "PUTx", "DELETE", "DELETEx", "PATCH",
                                  "PATCHx"));
}

TEST_F(WebRequestTest, DeliversAnEndlessAnswerPieceByPiece) {
    std::atomic<bool> seen = false;
    Support::TcpServer endless([&](Support::ServerConnection& connection) {
        while (!connection.ReadLine().empty()) {
        }
        connection.Write("HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n3\r\none\r\n");
        while (!seen && !connection.ServerEnding()) std::this_thread::yield();
        connection.Write("3\r\ntwo\r\n");
        connection.ReadLine();
    });
    std::string text;
    CancelSource cancel;
    auto task = WebRequest{
        .url = "http://localhost:" + std::to_string(endless.Port()),
        .cancel = cancel.Token(),
        .received = [&](std::string_view piece) {
            text += piece;
        }}.Send();
    Support::RunUntil(world, [&] { return text == "one"; });
    seen = true;
    Support::RunUntil(world, [&] { return text == "onetwo"; });
    cancel.Cancel();
    EXPECT_THROW(Support::Await(world, task), TaskCancelled);
}

TEST_F(WebRequestTest, DistinguishesKindsOfFailures) {
    server.Answer("/broken", {.body = "0123456789", .send = Support::HttpAnswer::Cut});
    server.Answer("/silent", {.send = Support::HttpAnswer::NoAnswer});
    server.Answer("/slow", {.delay = std::chrono::seconds(5)});
    server.Answer("/garbled", {.body = "not zipped", .headers = {{"Content-Encoding", "gzip"}}});
    server.Answer("/failing", {.status = 503, .body = "later"});
    server.Answer("/endless", {.body = std::string(65 << 20, 'x')});

    WebResponse failing = Send({.url = server.Url("/failing"), .file = File("out")});
    EXPECT_EQ(failing.result, WebResult::ProtocolError);
    EXPECT_EQ(failing.status, 503);
    EXPECT_EQ(failing.body, "later");
    EXPECT_THAT(failing.error, HasSubstr("503"));

    WebResponse slow = Send({.url = server.Url("/slow"), .timeout = TimeSpan::FromMilliseconds(50)});
    EXPECT_EQ(slow.result, WebResult::ConnectionError);
    EXPECT_TRUE(slow.timedOut);

    EXPECT_EQ(Send({.url = server.Url("/garbled")}).result, WebResult::DataProcessingError);
    EXPECT_EQ(Send({.url = server.Url("/endless")}).result, WebResult::DataProcessingError);
    for (std::string url : {server.Url("/broken"), server.Url("/silent"), std::string("http://localhost:1/"),
                            std::string("http://no-such-host.invalid/"), std::string("gopher://localhost/"),
                            std::string("no address"), "file://" + File("missing").string()}) {
        WebResponse response = Send({.url = url});
        EXPECT_EQ(response.result, WebResult::ConnectionError) << url;
        EXPECT_FALSE(response.timedOut) << url;
        EXPECT_FALSE(response.error.empty()) << url;
    }
    EXPECT_THAT(FilesInFolder(), ElementsAre());
}

TEST_F(WebRequestTest, RefusesLineBreaksInHeaders) {
    server.Answer("/", {});
    EXPECT_FALSE(Send({.url = server.Url(), .headers = {{"X-Name", "a\r\nX-Admin: yes"}}}).Ok());
    EXPECT_FALSE(Send({.url = server.Url(), .method = "GET / HTTP/1.1\r\nX: "}).Ok());
    EXPECT_TRUE(server.Requests().empty());
}

TEST_F(WebRequestTest, ReplacesTheFileOnlyAfterACompleteDownload) {
    std::string large(3'000'000, 'x');
    server.Answer("/cut", {.body = large, .send = Support::HttpAnswer::Cut});
    server.Answer("/whole", {.body = large});
    server.Answer("/empty", {});
    ReplaceFile(File("out"), "old");

    auto progress = std::make_shared<WebProgress>();
    EXPECT_FALSE(Send({.url = server.Url("/cut"), .file = File("out"), .progress = progress}).Ok());
    EXPECT_EQ(ReadFile(File("out")), "old");
    EXPECT_GT(progress->received, 0);
    EXPECT_EQ(progress->expected, 3'000'000);

    WebResponse whole = Send({.url = server.Url("/whole"), .file = File("out")});
    EXPECT_TRUE(whole.Ok()) << whole.error;
    EXPECT_TRUE(whole.body.empty());
    EXPECT_TRUE(ReadFile(File("out")) == large);

    EXPECT_TRUE(Send({.url = server.Url("/empty"), .file = File("out")}).Ok());
    EXPECT_EQ(ReadFile(File("out")), "");
    EXPECT_THAT(FilesInFolder(), ElementsAre("out"));
    EXPECT_EQ(Send({.url = server.Url("/whole"), .file = File("none/out")}).result, WebResult::DataProcessingError);
}

TEST_F(WebRequestTest, ReadsLocalFilesButFollowsNoRedirectToThem) {
    ReplaceFile(File("secret"), "local");
    std::string url = "file://" + File("secret").string();
    EXPECT_EQ(Send({.url = url}).body, "local");

    server.Answer("/there", {.status = 302, .headers = {{"Location", "/here"}}});
    server.Answer("/here", {.body = "moved"});
    server.Answer("/trap", {.status = 302, .headers = {{"Location", url}}});
    EXPECT_EQ(Send({.url = server.Url("/there")}).body, "moved");
    EXPECT_EQ(Send({.url = server.Url("/trap")}).result, WebResult::ConnectionError);
}

TEST_F(WebRequestTest, UsesTheProxyOnlyForOtherMachines) {
    Support::HttpServer proxy;
    const auto seenByProxy = [&](const std::string& host) {
        const size_t before = proxy.Requests().size();
        Send({.url = "http://" + host + ":" + std::to_string(server.Port())});
        return proxy.Requests().size() > before;
    };
    setenv("http_proxy", proxy.Url().c_str(), true);
    for (const char* exceptions : {"", "friends.invalid", "*"}) {
        setenv("no_proxy", exceptions, true);
        for (const char* host : {"localhost", "LOCALHOST", "game.localhost", "127.0.0.1", "127.1.2.3", "[::1]"}) {
            EXPECT_FALSE(seenByProxy(host)) << host;
        }
        EXPECT_EQ(seenByProxy("elsewhere.invalid"), exceptions != std::string("*")) << exceptions;
        EXPECT_EQ(seenByProxy("friends.invalid"), exceptions == std::string()) << exceptions;
    }
    setenv("no_proxy", "", true);
    setenv("NO_PROXY", "friends.invalid", true);
    EXPECT_FALSE(seenByProxy("friends.invalid")) << "an empty variable doesn't hide the other one";
    unsetenv("NO_PROXY");
    unsetenv("no_proxy");
    unsetenv("http_proxy");
}

TEST_F(WebRequestTest, KeepsTheContentOfAPostThatIsRedirected) {
    for (int status : {301, 302, 307, 308}) {
        server.Answer("/old", {.status = status, .headers = {{"Location", "/new"}}});
        server.Answer("/new", {.body = "taken"});
        EXPECT_EQ(Send({.url = server.Url("/old"), .method = "POST", .body = "a letter"}).body, "taken");
        const Support::HttpRequest last = server.Requests().back();
        EXPECT_EQ(last.method + " " + last.target + " " + last.body, "POST /new a letter") << status;
    }
}

TEST_F(WebRequestTest, CancelsARunningRequest) {
    server.Answer("/slow", {.delay = std::chrono::minutes(5)});
    CancelSource cancel;
    auto task = WebRequest{.url = server.Url("/slow"), .cancel = cancel.Token()}.Send();
    Support::RunUntil(world, [&] { return server.Requests().size() == 1; });
    EXPECT_FALSE(task.Done());
    cancel.Cancel();
    EXPECT_THROW(Support::Await(world, task), TaskCancelled);
    EXPECT_THROW(Send({.url = server.Url("/slow"), .cancel = cancel.Token()}), TaskCancelled);
}

TEST_F(WebRequestTest, CancelsARequestWhoseAnswerWaitsToBeRead) {
    server.Answer("/", {.body = "history"});
    CancelSource cancel;
    const auto sent = WebRequest{.url = server.Url("/"), .cancel = cancel.Token()}.Send();
    auto read = [&]() -> Task<std::string> { co_return (co_await sent).body; };
    const auto reading = read();
    while (!sent.Done()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    cancel.Cancel();
    EXPECT_THROW(Support::Await(world, reading), TaskCancelled);
}

TEST_F(WebRequestTest, HandlesManyRequestsAtOnce) {
    constexpr int Count = 30;
    std::atomic<int> asked = 0;
    Support::TcpServer patient([&](Support::ServerConnection& connection) {
        while (!connection.ReadLine().empty()) {
        }
        ++asked;
        while (asked < Count && !connection.ServerEnding()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        connection.Write("HTTP/1.1 200 OK\r\nContent-Length: 1\r\n\r\nx");
    });
    std::vector<Task<WebResponse>> tasks;
    for (int i = 0; i < Count; ++i) {
        tasks.push_back(WebRequest{.url = "http://localhost:" + std::to_string(patient.Port())}.Send());
    }
    for (auto& task : tasks) EXPECT_EQ(Support::Await(world, task).body, "x");
}

TEST(WebRequestTls, TrustsOnlyServersWithAValidCertificate) {
    World world;
    auto certificate = std::make_shared<Support::TestCertificate>();
    auto wrongName = std::make_shared<Support::TestCertificate>("elsewhere.test");
    auto expired = std::make_shared<Support::TestCertificate>("localhost", true);
    auto ask = [&](std::shared_ptr<Support::TestCertificate> own, TlsOptions options) {
        Support::HttpServer server(own);
        server.Answer("/", {.body = "x"});
        return Support::Await(world, WebRequest{.url = server.Url(), .tls = options}.Send()).result;
    };
    EXPECT_EQ(PublicKeyHash(certificate->ChainFile()), certificate->KeyHash());
    EXPECT_THROW(PublicKeyHash(certificate->KeyFile()), std::runtime_error);
    EXPECT_EQ(ask(certificate, {.caFile = certificate->CaFile()}), WebResult::Success);
    EXPECT_EQ(
        ask(certificate, {.caFile = certificate->CaFile(), .pinnedKeys = {expired->KeyHash(), certificate->KeyHash()}}),
        WebResult::Success);
    EXPECT_EQ(ask(certificate, {.caFile = certificate->CaFile(), .pinnedKeys = {expired->KeyHash()}}),
              WebResult::ConnectionError);
    EXPECT_EQ(ask(certificate, {}), WebResult::ConnectionError);
    EXPECT_EQ(ask(certificate, {.caFile = wrongName->CaFile()}), WebResult::ConnectionError);
    EXPECT_EQ(ask(wrongName, {.caFile = wrongName->CaFile()}), WebResult::ConnectionError);
    EXPECT_EQ(ask(expired, {.caFile = expired->CaFile()}), WebResult::ConnectionError);
}

TEST(WebRequestWorld, EndsWhileRequestsAreRunning) {
    Support::HttpServer server;
    server.Answer("/slow", {.delay = std::chrono::minutes(5)});
    auto start = std::chrono::steady_clock::now();
    {
        World world;
        auto first = WebRequest{.url = server.Url("/slow")}.Send();
        auto second = WebRequest{.url = "http://no-such-host.invalid/"}.Send();
        Support::RunUntil(world, [&] { return server.Requests().size() == 1; });
    }
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::minutes(2));
}

TEST(EscapeUrl, EscapesAllButUnreservedCharacters) {
    EXPECT_EQ(EscapeUrl("aZ09-._~ /?&ü"), "aZ09-._~%20%2F%3F%26%C3%BC");
}

}  // namespace
