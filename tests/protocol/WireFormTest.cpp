/*
 * Compares messages with bytes written by hand, which catches a wrong field number or type that a
 * round trip would miss, since both directions would share the mistake. Each row of the table
 * names a type and gives the same message as JSON and as bytes. The test goes from JSON to bytes,
 * then from the bytes back to text.
 */
#include <gtest/gtest.h>

#include "protocol/Message.h"

namespace {

using Bytes = std::vector<unsigned char>;
using google::protobuf::DescriptorPool;
using google::protobuf::MessageFactory;

// The JSON is both input and expected output, so it must be exactly what ToText writes, including
// the order of its members.
struct WireForm {
    const char* type;
    const char* json;
    Bytes bytes;
};

// A tag is the field number times 8 plus the wire type: 34 is field 4 with a length. Numbers hold
// 7 bits per byte, lowest first, so 172, 2 is 44 + 2 * 128 = 300. Tags from field 16 on need two
// bytes, such as 128, 1.
const WireForm wireForms[] = {
    // Economy. Prices number hard currency before soft currency; rewards do the opposite.
    {"protos.Rewards", R"({"soft":"5","hard":"7"})", {8, 5, 16, 7}},
    {"protos.ContractLevelConfig", R"({"capacity":"12","price":{"hard":"7","soft":"5"}})", {8, 12, 34, 4, 8, 7, 16, 5}},
    {"protos.NewEconomyConfig", R"({"upgradeCosts":["1","300"]})", {50, 3, 1, 172, 2}},
    {"protos.LeagueProgressResult", R"({"previousLeagueIndex":3,"rewards":{}})", {16, 3, 34, 0}},
    {"protos.ClaimMultipleMilestonesArgs",
     R"({"battlePassID":"9","milestoneMap":{"2":{"milestones":[0,1]}}})",
     {24, 9, 34, 8, 8, 2, 18, 4, 10, 2, 0, 1}},

    // Social. A message that is present is written even if it is empty, and so is an entry whose value is false.
    {"protos.SetReadyDataArgs", R"({"readyData":{}})", {10, 0}},
    {"protos.OuterEventInfo", R"({"milestonesClaimStatus":{"100":false}})", {50, 2, 8, 100}},
    {"protos.LiveOpsInfo", R"({"endDateUnix":"0"})", {18, 0}},
    {"protos.ClanWarInfo", R"({"claimed":true,"warId":"w"})", {128, 1, 1, 138, 1, 1, 'w'}},
    {"protos.GetPlayerPerfomanceResponse", R"({"achievedRewards":[true,false]})", {34, 2, 1, 0}},
    {"protos.BattleStatistics", R"({"MatchDuration":1.5})", {25, 0, 0, 0, 0, 0, 0, 248, 63}},
    {"protos.ArmsRaceInnerEventConfig", R"({"scoreActions":{"a":0.5}})", {10, 8, 10, 1, 'a', 21, 0, 0, 0, 63}},

    // Account and match.
    {"protos.AuthenticateResponse", R"({"combatTrialSave":{"p":2}})", {186, 2, 5, 10, 1, 'p', 16, 2}},
    {"protos.MatchPlayer", R"({"upgrades":{"turbo":0}})", {58, 7, 10, 5, 't', 'u', 'r', 'b', 'o'}},
    {"protos.DumbBotSetup", R"({"canShoot":true})", {16, 1}},
    {"protos.FindMatchArgs", R"({"trialIndex":-1})", {56, 255, 255, 255, 255, 255, 255, 255, 255, 255, 1}},
    {"protos.BotOverrideGamemode", R"({"override":{"overrideEnabled":true}})", {18, 3, 168, 1, 1}},
    {"protos.CreateReportArgs", R"({"EntityType":"ClanEntity","Reason":"Spam"})", {16, 1, 32, 7}},

    // Daily login rewards.
    {"protos.v1.daily.DailyReward", R"({"rewards":{},"status":"CLAIMED"})", {16, 2, 26, 0}},
};

TEST(WireForm, MatchesTheFormatOfPeers) {
    for (const auto& [type, json, bytes] : wireForms) {
        SCOPED_TRACE(type);
        const auto* descriptor = DescriptorPool::generated_pool()->FindMessageTypeByName(type);
        // An unknown type name ends the whole test, so the rows after it aren't checked.
        ASSERT_TRUE(descriptor);
        const std::unique_ptr<Protocol::Message> message(
            MessageFactory::generated_factory()->GetPrototype(descriptor)->New());
        EXPECT_TRUE(Protocol::FromJson(json, *message));
        const std::string encoded = Protocol::Encode(*message);
        // Compared as unsigned bytes, because char may be signed and values above 127 would then
        // differ.
        EXPECT_EQ(Bytes(encoded.begin(), encoded.end()), bytes);

        // Empties the message so that the text below can come from the bytes alone.
        message->Clear();
        EXPECT_TRUE(Protocol::Decode(std::string(bytes.begin(), bytes.end()), *message));
        EXPECT_EQ(Protocol::ToText(*message), json);
    }
}

}  // namespace
