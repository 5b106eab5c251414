#include <gmock/gmock.h>

#include "core/preferences/EnvPlayerPrefs.h"
#include "data/social/ChatData.h"
#include "metagame/chat/ChatClient.h"
#include "screens/ScreenTest.h"
#include "screens/chat/ChatView.h"
#include "screens/chat/ChatWidgetView.h"

using namespace Stratolance;

namespace {

class ChatScreenTest : public ServedScreenTest {
protected:
    ChatScreenTest() {
        LogIn();
        factory.InjectChat(&chat);
    }
    ~ChatScreenTest() override { wireframe.DismissChat(); }

    ChatView& Open() {
        wireframe.PresentChatView();
        Run(40);
        return *world.FindFirst<ChatView>();
    }
    void Connect() {
        chat.Connect();
        Support::RunUntil(world, [&] { return !chat.GetMessages(ChatTopic::Global).empty(); });
    }
    static bool IsShown(const Engine::Component& widget) { return widget.Owner().ActiveInHierarchy(); }

    ChatClient chat{caches, configs};
};

TEST_F(ChatScreenTest, PlayersAgreeToTheRulesAndWrite) {
    ChatView& view = Open();
    EXPECT_TRUE(IsShown(*view.reconnectButton));
    Connect();
    Run(5);
    ASSERT_TRUE(IsShown(*view.disclaimerButton));
    EXPECT_FALSE(IsShown(*view.messageList));
    view.disclaimerButton->Click();
    Run(20);
    ASSERT_TRUE(IsShown(*view.messageList));
    EXPECT_FALSE(IsShown(*view.partyTopicButton));

    const size_t before = chat.GetMessages(ChatTopic::Global).size();
    view.inputField->SetText("   ");
    view.submitButton->Click();
    EXPECT_EQ(view.inputField->GetText(), "");
    view.inputField->SetText("<b>hello</b>");
    view.submitButton->Click();
    EXPECT_EQ(view.inputField->GetText(), "");
    Support::RunUntil(world, [&] { return chat.GetMessages(ChatTopic::Global).size() > before; });

    view.clanTopicButton->Click();
    Run(5);
    EXPECT_TRUE(IsShown(*view.joinClanButton) || IsShown(*view.minRankToClanChatDisclaimer));

    view.OnClose();
    Run(60);
    EXPECT_FALSE(IsShown(view));
}

TEST_F(ChatScreenTest, NobodyWritesWhereNoRankMay) {
    ChatConfig rules = configs.ChatData().RemoteConfig();
    rules.rankIndexToUnlockChat = 1000;
    configs.ChatData().Load(rules);
    EnvPlayerPrefs::ChatDisclaimerSeen = true;
    ChatView& view = Open();
    Connect();
    Run(5);
    EXPECT_TRUE(IsShown(*view.messageList));
    EXPECT_FALSE(IsShown(*view.inputField));

    rules.enabled = false;
    configs.ChatData().Load(rules);
    EXPECT_FALSE(chat.CanConnect());
}

TEST_F(ChatScreenTest, ALostConnectionLeavesNoMessagesBehind) {
    Connect();
    ChatView& view = Open();
    view.disclaimerButton->Click();
    Run(20);
    ASSERT_GE(view.messageList->LastVisible(), 0);
    // The window is minimised, and comes back without a network.
    chat.OnPause(true);
    view.messageList->SetScrollPosition(0);
    Run(5);
    EXPECT_FALSE(IsShown(*view.messageList));
    EXPECT_TRUE(IsShown(*view.reconnectButton));
    Connect();
    Run(5);
    EXPECT_TRUE(IsShown(*view.messageList));
    EXPECT_GE(view.messageList->LastVisible(), 0);
}

TEST(ChatWidgetViewTest, FoldsOnce) {
    Engine::World world{{.content = "content"}};
    auto& widget = Engine::MakeView<ChatWidgetView>();
    widget.Owner().SetActive(true);
    widget.Setup(true);
    widget.SetAmountNewMessages(0);
    widget.SetEmptyPreview();
    Engine::Button& toggle = *widget.Owner().GetAllInChildren<Engine::Button>(true).back();
    for (int i = 0; i < 2; ++i) toggle.Click();
    for (int i = 0; i < 30; ++i) world.RunFrame(0.02);
    EXPECT_NEAR(Engine::RectTransform::Of(*toggle.Owner().Parent()).Width(), 150, 1);
    EXPECT_TRUE(toggle.Owner().ActiveInHierarchy());
}

}  // namespace
