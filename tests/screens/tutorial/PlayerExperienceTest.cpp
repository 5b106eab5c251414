/*
 * Checks that the selection screen reports each choice of experience in order and removes its
 * toggles when it is hidden.
 */
#include <gmock/gmock.h>

#include "match/tutorial/views/ControlSelectionViews.h"
#include "screens/ScreenTest.h"

using namespace Stratolance;
using Match::TutorialPlayerType;

TEST_F(ScreenTest, PlayersCanSelectHowExperiencedTheyAre) {
    auto owned = factory.CreatePlayerExperienceSelectionViewController();
    // Taken before the pointer is moved away, because the wireframe owns the screen afterwards.
    Match::PlayerExperienceSelectionViewController& screen = *owned;
    wireframe.PresentViewController(std::move(owned));
    std::vector<TutorialPlayerType> told;
    const Engine::Subscription answers =
        screen.OnSelectedPlayerType.Subscribe([&](TutorialPlayerType type) { told.push_back(type); });
    screen.Show();
    Run(2);
    const auto toggles = world.FindAll<Engine::Toggle>();
    ASSERT_EQ(toggles.size(), 2u);
    // Switching a toggle on only marks the choice. A button then confirms it, so each round
    // reports one type.
    for (Engine::Toggle* choice : toggles) {
        choice->SetIsOn(true);
        for (auto* button : world.FindAll<Engine::Button>()) button->Click();
    }
    EXPECT_THAT(told, testing::ElementsAre(TutorialPlayerType::Beginner, TutorialPlayerType::Experienced));
    screen.Hide();
    EXPECT_TRUE(world.FindAll<Engine::Toggle>().empty());
}
