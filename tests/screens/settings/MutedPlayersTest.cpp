/*
 * Tries the list of muted players by clicking its buttons and comparing the rows with what
 * ChatUtils reports. Two players are muted before the list is presented, so both have a row when a
 * test starts.
 */
#include <gmock/gmock.h>

#include "metagame/chat/ChatMessage.h"
#include "screens/ScreenTest.h"
#include "screens/settings/MutedPlayerListViewController.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct MutedPlayersTest : ScreenTest {
    MutedPlayersTest() {
        ChatUtils::MutePlayer("1", "Anna");
        ChatUtils::MutePlayer("2", "Ben");
        wireframe.PresentViewController(factory.CreateMutedPlayerListViewController());
        Run(40);
        view = world.FindFirst<MutedPlayerListView>();
    }
    std::vector<std::string> Names() {
        std::vector<std::string> names;
        for (auto* row : world.FindAll<MutedPlayerListItemView>()) {
            names.push_back(row->Owner().GetInChildren<Engine::Text>()->GetText());
        }
        return names;
    }
    // Several rows can have a button with the same caption; the first active one found is
    // returned, or null if there is none.
    Engine::Button* Find(const std::string& caption) {
        for (auto* button : world.FindAll<Engine::Button>()) {
            if (button->Caption() == caption && button->Owner().ActiveInHierarchy()) return button;
        }
        return nullptr;
    }

    MutedPlayerListView* view = nullptr;
};

TEST_F(MutedPlayersTest, UnmutingCanBeUndone) {
    EXPECT_THAT(Names(), ElementsAre("Anna", "Ben"));
    Find("unmute")->Click();
    EXPECT_FALSE(ChatUtils::IsMuted("1"));
    // An unmuted player keeps the row, whose button now offers to mute again. Without the row a
    // wrong click couldn't be undone here.
    EXPECT_THAT(Names(), ElementsAre("Anna", "Ben"));
    Find("mute")->Click();
    EXPECT_TRUE(ChatUtils::IsMuted("1"));

    // The search ignores case, so "bE" finds Ben.
    view->searchInput->SetText("bE");
    view->submitSearchButton->Click();
    Run(1);
    EXPECT_THAT(Names(), ElementsAre("Ben"));
    view->searchInput->SetText("Carl");
    view->submitSearchButton->Click();
    EXPECT_EQ(view->emptyText->Key(), "noMutedPlayerFound");
}

TEST_F(MutedPlayersTest, UnmutesAllPlayersAfterConfirmation) {
    view->unmuteAllButton->Click();
    Run(40);
    // The first click only opens the question; nobody is unmuted before "yes".
    EXPECT_TRUE(ChatUtils::IsMuted("1"));
    ASSERT_TRUE(Find("yes"));
    Find("yes")->Click();
    Run(40);
    EXPECT_FALSE(ChatUtils::IsMuted("1") || ChatUtils::IsMuted("2"));
    EXPECT_THAT(Names(), IsEmpty());
}

}  // namespace
