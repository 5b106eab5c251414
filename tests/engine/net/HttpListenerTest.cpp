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
    HttpListener listener{"127.0.0.1", 0, [this](const HttpCall& call) {
                              calls.push_back(call);
                              if (call.path == "/broken") throw std::runtime_error("a bug");
                              return HttpAnswer{.status = call.body.empty() ? 404 : 200, .body = call.body};
                          }};
};

TEST_F(HttpListenerTest, TellsWhatIsAskedAndAnswered) {
    const std::string body(300'000, 'x');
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

TEST_F(HttpListenerTest, ServesOthersBesideSlowClients) {
    std::deque<TcpConnection> slow;
    for (int i = 0; i < 300; ++i) {
        slow.emplace_back(TcpOptions{.host = "127.0.0.1", .port = listener.Port()}, TcpHandlers());
        slow.back().Write("GET / HT");
    }
    EXPECT_EQ(Ask({.method = "POST", .body = "quick", .timeout = TimeSpan::FromSeconds(5)}, "/").body, "quick");
}

}  // namespace
