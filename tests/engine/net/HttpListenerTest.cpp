/*
 * Runs an HttpListener on a free loopback port and asks it both through WebRequest and through raw
 * TCP connections that send too slowly or too much. Ask runs world frames until the answer is
 * there, while the fixture's handler records each call and echoes its body. WhoGivesWay is checked
 * without a network.
 */
#include "engine/net/HttpListener.h"

#include <gtest/gtest.h>

#include "engine/net/TcpConnection.h"
#include "engine/world/World.h"
#include "support/Await.h"

#include <deque>

using namespace Engine;

namespace {

class HttpListenerTest : public testing::Test {
protected:
    WebResponse Ask(WebRequest request, const std::string& path) {
        request.url = "http://127.0.0.1:" + std::to_string(listener.Port()) + path;
        const auto task = request.Send();
        Support::RunUntil(world, [&] { return task.Done(); });
        return task.Result();
    }

    World world;
    std::vector<HttpCall> calls;
    // The handler uses calls, so the listener is declared after it and destroyed before it.
    HttpListener listener{"127.0.0.1", 0, [this](const HttpCall& call) {
                              calls.push_back(call);
                              if (call.path == "/broken") throw std::runtime_error("a bug");
                              return HttpAnswer{.status = call.body.empty() ? 404 : 200, .body = call.body};
                          }};
};

TEST_F(HttpListenerTest, PassesRequestsToTheHandlerAndReturnsItsAnswers) {
    const std::string body(300'000, 'x');
    // The query must be split before it is decoded, else the %26 would end the value at c.
    EXPECT_EQ(Ask({.method = "PUT", .headers = {{"X-Player", "ann"}}, .body = body}, "/a%20b?name=c%26d").body, body);
    ASSERT_EQ(calls.size(), 1u);
    EXPECT_EQ(calls[0].method, "PUT");
    EXPECT_EQ(calls[0].path, "/a b");
    EXPECT_EQ(calls[0].Query("name"), "c&d");
    EXPECT_EQ(calls[0].Header("x-player"), "ann");

    EXPECT_EQ(Ask({}, "/").status, 404);
    EXPECT_EQ(Ask({}, "/broken").status, 500);
    EXPECT_EQ(Ask({.method = "POST", .body = std::string(2 << 20, 'x')}, "/").status, 413);
}

TEST_F(HttpListenerTest, ServesOthersWhileAClientIsSlow) {
    // A deque doesn't move its elements when it grows at the end, so connections in use stay in
    // place.
    std::deque<TcpConnection> slow;
    for (int i = 0; i < 300; ++i) {
        slow.emplace_back(TcpOptions{.host = "127.0.0.1", .port = listener.Port()}, TcpHandlers());
        slow.back().Write("GET / HT");
    }
    EXPECT_EQ(Ask({.method = "POST", .body = "quick", .timeout = TimeSpan::FromSeconds(5)}, "/").body, "quick");
}

TEST_F(HttpListenerTest, AssemblesRequestsFromPiecesOfAnySize) {
    // Content-Length is 4, so the body ends after "body" and the rest must not reach the handler
    // with it.
    const std::string request = "POST /late HTTP/1.1\r\nContent-Length: 4\r\n\r\nbody and more";
    std::string answer, tooLong;
    const auto appendTo = [this](std::string& text) {  // called on the network thread
        return [this, &text](std::string_view bytes) {
            // The bytes are copied, as the view needn't outlive this callback, and are appended on
            // the world's thread, where the test reads the text.
            world.Post([&text, bytes = std::string(bytes)] { text += bytes; });
        };
    };
    TcpConnection slow({.host = "127.0.0.1", .port = listener.Port()}, {.received = appendTo(answer)});
    for (const char letter : request) {
        slow.Write(std::string(1, letter));
        world.RunFrame();
    }
    Support::RunUntil(world, [&] { return !answer.empty(); });
    ASSERT_EQ(calls.size(), 1u);
    EXPECT_EQ(calls[0].body, "body");

    TcpConnection endless({.host = "127.0.0.1", .port = listener.Port()}, {.received = appendTo(tooLong)});
    // This header has no end, so the refusal has to come before the request is complete.
    endless.Write("GET / HTTP/1.1\r\na: " + std::string(10'000, 'a'));
    Support::RunUntil(world, [&] { return !tooLong.empty(); });
    EXPECT_TRUE(tooLong.starts_with("HTTP/1.1 431"));
}

TEST(ListenTest, AFullServerDropsAClientOfTheAddressWithMost) {
    const std::vector<TakenPlace> places{
        {"10.0.0.1", false}, {"10.0.0.2", true}, {"10.0.0.2", false}, {"10.0.0.3", false}};
    EXPECT_EQ(WhoGivesWay(places), 2u);
    EXPECT_EQ(WhoGivesWay(std::span(places).first(2)), 0u) << "prefers a client that has sent no valid request yet";
}

}  // namespace
