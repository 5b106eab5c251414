/*
 * Loads an arms race configuration from a protocol message and reads it back through the outer
 * event, its rewards and its inner event. The message is written as JSON and converted first, so
 * field names follow the protocol. A second, empty message then shows which parts of the loaded
 * data survive.
 */
#include <gmock/gmock.h>

#include "data/Support.h"
#include "data/events/ArmsRaceData.h"
#include "protocol/Message.h"
#include "protocol/social/arms_race.pb.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

using ArmsRaceTest = DataTest;

TEST_F(ArmsRaceTest, KeepsItsEventsIfAReplyHasNone) {
    protos::ArmsRaceConfig message;
    ASSERT_TRUE(Protocol::FromJson(R"({"enable": true, "armsRaceOuterEvents": [{
        "eventId": "season", "actionScoreDivider": {"fly": 3, "idle": 0},
        "ostrelRewards": {"0": {"rewards": [{"id": "camo", "type": "paintJob", "amount": 1}]}},
        "outerEventMilestoneRewards": [{"score": 4294967297, "rewards": [{"type": "milestoneScore"}]}],
        "armsRaceInnerEvents": [{"eventNameLocalization": "arms_race_treasure_surge",
            "scoreActions": {"fly": 1.1, "kill": 0.25, "win": 1, "open": 12.5, "spend": 12500000}}]}]})",
                                   message));
    ArmsRaceData data;
    data.ArmsRaceConfig().LoadFromProto(message);
    EXPECT_FALSE(data.Loaded());
    // The divider 0 of idle is reported while loading, and the rest of the event is still read.
    EXPECT_THAT(Errors(), ElementsAre("The points of idle can't be divided by 0"));

    const OuterEvent& season = *data.ArmsRaceConfig().armsRaceOuterEvents.at(0);
    EXPECT_EQ(season.actionScoreDivider.at("fly"), 3);
    // Positions start at 1 but the keys of the message at 0, so position 1 finds key "0" and
    // position 0 finds nothing.
    EXPECT_EQ(season.GetRewardsForPosition(1).at(0).id, "camo");
    EXPECT_THAT(season.GetRewardsForPosition(0), IsEmpty());
    // The message holds 2^32 + 1, of which the low 32 bits are 1.
    EXPECT_EQ(season.outerEventMilestoneRewards.at(0).score, 1);
    EXPECT_TRUE(season.outerEventMilestoneRewards[0].rewards.at(0).IsOuterEventScore());
    EXPECT_FALSE(season.filterInfo);

    const InnerEvent& inner = season.armsRaceInnerEvents.at(0);
    // The category comes from the name of the event, which contains "treasure". An event without a
    // name counts as Arsenal.
    EXPECT_EQ(inner.EventCategory(), EventCategoryEnum::Treasure);
    EXPECT_EQ(InnerEvent().EventCategory(), EventCategoryEnum::Arsenal);
    EXPECT_EQ(inner.GetScoreActionUnit("fly"), "arms_race_fly_action_unit");
    // Points are text for display: no trailing zeros, and no exponent such as 1.25e+07 for large
    // numbers. An unknown action gives 0. The divider 3 of fly doesn't change its 1.1.
    for (auto [action, points] : {std::pair("fly", "1.1"),
                                  {"kill", "0.25"},
                                  {"win", "1"},
                                  {"open", "12.5"},
                                  {"spend", "12500000"},
                                  {"sleep", "0"}}) {
        EXPECT_EQ(inner.GetScorePerActionUnit(action), points) << action;
    }

    message.Clear();
    // The flag follows the new message, but an empty list of events leaves the earlier ones in
    // place.
    data.ArmsRaceConfig().LoadFromProto(message);
    EXPECT_FALSE(data.ArmsRaceConfig().enable);
    EXPECT_EQ(data.ArmsRaceConfig().armsRaceOuterEvents.size(), 1u);
}
