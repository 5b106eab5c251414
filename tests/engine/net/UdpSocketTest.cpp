#include "engine/net/UdpSocket.h"

#include <system_error>
#include <thread>

#include <gmock/gmock.h>

#include "support/Await.h"

using namespace Engine;
using Support::Await;
using testing::AnyOf;
using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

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

TEST(Resolve, FindsTheAddressesThatANameHas) {
    World world;
    EXPECT_THAT(Await(world, Resolve("localhost")), Contains(AnyOf("127.0.0.1", "::1")));
    // No name server is asked for names with blanks, so the result doesn't depend on the network.
    EXPECT_THAT(Await(world, Resolve("no such host")), IsEmpty());
}

TEST(Ping, MeasuresTheRoundTripOrReportsWhyNot) {
    World world;
    Task<PingReply> ping = Ping("127.0.0.1");
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    const PingReply reply = Await(world, std::move(ping));
    ASSERT_TRUE(reply.time) << reply.error;
    EXPECT_LT(*reply.time, TimeSpan::FromMilliseconds(150)) << "slow frames don't count";
    EXPECT_FALSE(Await(world, Ping("198.51.100.7", TimeSpan::FromMilliseconds(50))).time) << "nobody has this address";
    EXPECT_THAT(Await(world, Ping("nonsense")).error, HasSubstr("nonsense"));
}

}  // namespace
