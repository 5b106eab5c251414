/*
 * Builds the scores of a cup step by step and checks the English texts that EventUtils makes of
 * them. The texts come from a real LocalizationManager, which needs a few frames to load its
 * strings before the first description is asked for.
 */
#include "screens/common/EventUtils.h"

#include <gmock/gmock.h>

#include "libs/localization/LocalizationManager.h"
#include "screens/ScreenTest.h"

using namespace Stratolance;
using testing::HasSubstr;

class EventUtilsTest : public ScreenTest {};

TEST_F(EventUtilsTest, DescribeWhatEarnsPointsInTheCup) {
    auto& texts = Engine::Entity::Create("Texts").Add<Dravo::LocalizationManager>();
    texts.Initialize("en-US");
    texts.StartLoadLanguageStrings([] {});
    Run(5);
    Cup cup;
    EXPECT_EQ(EventUtils::GetStratoCupMainDescription(cup), "");
    Cup::Score& score = cup.scores["payload"];
    score.missilesFired["any"] = 2;
    score.missilesFired["missile_long_range_2"] = 4;
    // Only missiles earn points so far, so the sentence speaks of nothing else. Kills add the
    // shooting down of jets to it later.
    EXPECT_EQ(EventUtils::GetStratoCupMainDescription(cup), "Fire missiles to earn points.");

    // Something that earns 0 points deserves no line.
    score.generic["Assists"] = 0;
    score.generic["Kills"] = 5;
    score.killByMissiles["missile_fast_2"] = 3;
    // An item that the collections don't know must not break the list. The six entries lead to
    // four line breaks.
    score.wonWithCondition["no such item"] = 4;
    EXPECT_THAT(EventUtils::GetStratoCupMainDescription(cup), HasSubstr("down"));
    const std::string lines = EventUtils::GetStratoCupBulletPointsDescription(cup, collections);
    EXPECT_EQ(std::ranges::count(lines, '\n'), 4) << lines;
    EXPECT_THAT(lines, HasSubstr("<color=#fff>5</color> for a jet shot down"));
    EXPECT_THAT(lines, HasSubstr("<color=#fff>2</color> for a missile fired"));
    EXPECT_THAT(lines, HasSubstr("Long Range"));
    EXPECT_THAT(lines, HasSubstr("<color=#fff>3</color> for a kill with "));
    // The scores are for "payload" only, so another mode has nothing to list.
    EXPECT_EQ(EventUtils::GetGameModeStratoCupBulletPointsDescription(cup, "ffa", collections), "");
}
