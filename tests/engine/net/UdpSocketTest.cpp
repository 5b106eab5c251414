#include "engine/net/UdpSocket.h"

#include <system_error>

#include <gmock/gmock.h>

#include "support/Await.h"

using namespace Engine;
using Support::Await;
using testing::AnyOf;
using testing::Contains;
using testing::HasSubstr;

namespace {

TEST(UdpSocket, ExchangesDatagrams) {
    World world;
    UdpSocket server, client;
    client.Send("127.0.0.1", server.Port(), "ping");
    auto question = Await(world, server.Receive(TimeSpan::FromSeconds(5)));
    ASSERT_TRUE(question);
    EXPECT_EQ(question->bytes, "ping");
    EXPECT_EQ(question->address, "127.0.0.1");
    EXPECT_EQ(question->port, client.Port());

    auto answer = client.Receive(TimeSpan::FromSeconds(5));
    world.RunFrame();
    EXPECT_FALSE(answer.Done());
    server.Send(question->address, question->port, "pong");
    EXPECT_EQ(Await(world, answer)->bytes, "pong");

    EXPECT_FALSE(Await(world, client.Receive(TimeSpan::FromMilliseconds(20))));
    EXPECT_THROW(client.Send("no address", 1, "x"), std::system_error);
    EXPECT_THROW(UdpSocket(server.Port()), std::system_error);
}

TEST(UdpSocket, ReceivesNothingAfterItsDestruction) {
    World world;
    auto socket = std::make_unique<UdpSocket>();
    auto task = socket->Receive(TimeSpan::FromSeconds(60));
    socket.reset();
    EXPECT_FALSE(Await(world, task));
}

TEST(Resolve, FindsAddressesOrReportsFailure) {
    World world;
    EXPECT_THAT(Await(world, Resolve("localhost")), Contains(AnyOf("127.0.0.1", "::1")));
    EXPECT_THROW(Await(world, Resolve("no-such-host.invalid")), std::runtime_error);
}

TEST(Ping, MeasuresTheRoundTripOrReportsWhyNot) {
    World world;
    PingReply reply = Await(world, Ping("127.0.0.1"));
    if (reply.time) {
        EXPECT_LT(*reply.time, TimeSpan::FromSeconds(1));
        EXPECT_FALSE(Await(world, Ping("192.0.2.1", TimeSpan::FromMilliseconds(50))).time);
    } else {
        EXPECT_THAT(reply.error, HasSubstr("permit"));
    }
    EXPECT_THAT(Await(world, Ping("nonsense")).error, HasSubstr("nonsense"));
}

}  // namespace
