/*
 * Checks which peers a sync filter selects, the exact bytes of filters and packets, and the named
 * values of a connection. A filter reads a peer's id, groups and position from such values, so the
 * first test assigns them by hand. The format tests compare with literal bytes and then read them
 * back, which reveals a change that affects writing and reading alike.
 */
#include <gtest/gtest.h>

#include "engine/world/World.h"
#include "match/net/sync/SyncManager.h"

using namespace SyncKit;
using namespace std::string_literals;

TEST(SyncFilter, SelectsTheRightPeers) {
    constexpr float NaN = std::numeric_limits<float>::quiet_NaN();
    // The second connection gets neither an id nor a position, to show how a filter treats missing
    // values.
    Connection peer(std::make_shared<Engine::ReliablePeer>()), lost(std::make_shared<Engine::ReliablePeer>());
    peer.Assign("PeerId", uint64_t(3));
    peer.Assign("Bitmask", uint64_t(0b100));
    peer.Assign("Position", Engine::Vector3{10, 0, 0});
    lost.Assign("Bitmask", SyncFilter::AllGroups);

    const Engine::Vector3 here{}, farther{-0.5f, 0, 0};
    // One common group is enough: 110 and 100 share a bit. An included peer passes without one,
    // but exclusion wins over inclusion. The peer is exactly 10 away from the first point, which
    // still counts as inside, and 10.5 from the second. A negative radius selects the peers
    // outside instead. A peer without a position counts as inside, and a radius of NaN selects
    // nobody.
    const std::tuple<SyncFilter, bool, bool> cases[] = {
        {{.bitmask = 0b110}, true, true},
        {{.bitmask = 0b010}, false, true},
        {{.bitmask = 0b010, .includePeers = {3}}, true, true},
        {{.bitmask = 0b100, .includePeers = {3}, .excludePeers = {3}}, false, true},
        {SyncFilter::Around(here, 10), true, true},
        {SyncFilter::Around(farther, 10), false, true},
        {SyncFilter::Around(here, -10), false, false},
        {SyncFilter::Around(farther, -10), true, false},
        {SyncFilter::Around(here, NaN), false, false},
    };
    for (size_t i = 0; i < std::size(cases); ++i) {
        auto& [filter, passes, lostPasses] = cases[i];
        EXPECT_EQ(filter.Passes(peer), passes) << i;
        EXPECT_EQ(filter.Passes(lost), lostPasses) << i;
    }
    EXPECT_TRUE(SyncFilter::ServerOnly().IsServerOnly());
    EXPECT_FALSE((SyncFilter{.includePeers = {1}}.IsServerOnly()));
}

TEST(SyncFilter, IsWrittenInTheExpectedFormat) {
    // The first byte tells which parts differ from their defaults, and just those follow: 1 for
    // the groups, 2 for point and radius, 4 and 8 for the two lists of peers. The last case has
    // both lists, so it starts with 0C, followed by one entry, 300 as AC 02, and then two entries.
    const std::pair<SyncFilter, std::string> cases[] = {
        {{.bitmask = SyncFilter::AllGroups}, "\0"s},
        {{.bitmask = 0}, "\x01\0"s},
        {SyncFilter::Around({0, 0, 1}, 2), "\x02\0\0\0\0\0\0\0\0\0\0\x80\x3F\0\0\0\x40"s},
        {{SyncFilter::AllGroups, {}, 0, {300}, {1, 2}}, "\x0C\x01\xAC\x02\x02\x01\x02"s},
    };
    for (auto& [filter, bytes] : cases) {
        SchemeWriter writer;
        writer.Write(filter);
        EXPECT_EQ(writer.Bytes(), bytes);
        const auto back = SchemeReader(bytes).Read<SyncFilter>();
        EXPECT_EQ(std::tie(back.bitmask, back.point, back.radius, back.includePeers, back.excludePeers),
                  std::tie(filter.bitmask, filter.point, filter.radius, filter.includePeers, filter.excludePeers));
    }
}

/// If you change a format on purpose, also raise the second number of AppVersion in content/BuildInfo.txt: games of the
/// last version would misread the packets, and are refused by it.
TEST(SyncPackets, HaveTheExpectedNumbersAndFormats) {
    Engine::World world;
    SyncManager& manager = SyncManager::Current();
    SyncPacket_Handshake handshake;
    handshake.peerId = 7;
    handshake.remoteTimestamp = 258;
    // The packet's number comes first. These integers have a fixed width with the low byte first,
    // so 258 is 02 01 00 00.
    EXPECT_EQ(manager.Protocol().Serialize(&handshake), "\x01\0\0\0\0\x07\0\0\0\0\0\0\0\x02\x01\0\0"s);

    SyncPacket_Sync sync;
    sync.timestamp = 1;
    sync.uid = {2, 300};
    sync.reliable = true;
    sync.index = 5;
    sync.data = "ab";
    // The text is a separate literal because a and b are hex digits and would otherwise become
    // part of the last escape. Unlike the fields of the handshake, the 300 in the uid is
    // compressed.
    const std::string bytes = "\x04\x01\0\0\0\x02\xAC\x02\x01\x05\x02"s + "ab";
    EXPECT_EQ(manager.Protocol().Serialize(&sync), bytes);
    EXPECT_EQ(dynamic_cast<SyncPacket_Sync&>(*manager.ReadPacket(bytes)).data, "ab");
    // The byte array reader alone would fill the missing byte with a zero, so ReadPacket has to
    // refuse the packet itself.
    EXPECT_THROW(manager.ReadPacket(bytes.substr(0, bytes.size() - 1)), SchemeSerialization::SchemeError);
    EXPECT_THROW(manager.ReadPacket("\x09"), SchemeSerialization::SchemeError);

    SyncPacket_Timestamp time;
    time.remoteTimestamp = std::numeric_limits<int32_t>::max();
    const auto back = manager.ReadPacket(manager.Protocol().Serialize(&time));
    EXPECT_LT(dynamic_cast<SyncPacket_Timestamp&>(*back).remoteTimestamp, time.remoteTimestamp)
        << "the timestamp may be advanced, so the largest value must be reduced";
}

TEST(Connection, StoresValuesByName) {
    Connection connection(std::make_shared<Engine::ReliablePeer>());
    EXPECT_EQ(connection.Get("Timestamp", 5), 5);
    connection.Assign("Timestamp", 6);
    EXPECT_EQ(connection.Get("Timestamp", 5), 6);
    // The type must match the assigned one exactly. The default is for missing names and doesn't
    // hide a wrong type, which is why ids and bitmasks are assigned as uint64_t.
    EXPECT_THROW(connection.Get<uint64_t>("Timestamp", 0), std::bad_any_cast);
    EXPECT_TRUE(connection.Delete("Timestamp"));
    EXPECT_FALSE(connection.Delete("Timestamp"));
}
