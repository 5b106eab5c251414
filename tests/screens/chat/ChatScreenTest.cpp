/*
 * Tests the chat against a local server, first with one player's screen and then with several
 * players in one process. A test opens the view, connects the client, types or submits text, waits
 * until the message has arrived in the client's list and checks which widgets are visible. Talker
 * gives each player a world, a client and a view of their own, and each world moves on only when
 * its own frames run. The collapsible widget at the end is tested without a server or a client.
 */
#include <set>

#include <gmock/gmock.h>

#include "core/preferences/EnvPlayerPrefs.h"
#include "data/social/ChatData.h"
#include "engine/input/Input.h"
#include "metagame/chat/ChatClient.h"
#include "metagame/party/MetagamePartyCache.h"
#include "metagame/party/MetagamePartyRequestor.h"
#include "protocol/social/create_party.pb.h"
#include "screens/ScreenTest.h"
#include "screens/chat/ChatView.h"
#include "screens/chat/ChatWidgetView.h"
#include "screens/profile/PlayerProfileViewController.h"

using namespace Stratolance;

namespace {

class ChatScreenTest : public ServedScreenTest {
protected:
    // Gives the client to the factory before a view is created, but doesn't connect it, so that
    // tests can also see the chat offline.
    ChatScreenTest() {
        LogIn();
        factory.InjectChat(&chat);
    }
    // The view has to go first, because the client is destroyed right after this body.
    ~ChatScreenTest() override { wireframe.DismissChat(); }

    // Can be called before or after Connect. Without a connection the view offers to reconnect.
    ChatView& Open() {
        wireframe.PresentChatView();
        Run(40);
        return *world.FindFirst<ChatView>();
    }
    void Connect() {
        chat.Connect();
        Support::RunUntil(world, [&] { return chat.IsConnected(); });
    }
    // A widget also counts as hidden if one of its parents is inactive.
    static bool IsShown(const Engine::Component& widget) { return widget.Owner().ActiveInHierarchy(); }

    ChatClient chat{caches, configs};
};

// Walks through the states in the order in which a new player meets them: offline, rules, empty
// room, messages and clan.
TEST_F(ChatScreenTest, PlayersAcceptTheRulesBeforeWriting) {
    ChatView& view = Open();
    EXPECT_TRUE(IsShown(*view.reconnectButton));
    Connect();
    Run(5);
    ASSERT_TRUE(IsShown(*view.disclaimerButton));
    EXPECT_FALSE(IsShown(*view.messageList));
    view.disclaimerButton->Click();
    Run(20);
    ASSERT_TRUE(IsShown(*view.emptyRoomText));
    EXPECT_FALSE(IsShown(*view.partyTopicButton));

    // The field is empty right after each submit, before a frame has run. The message itself
    // appears only later, so the test waits until there are more than this number.
    const size_t before = chat.GetMessages(ChatTopic::Global).size();
    view.inputField->SetText("   ");
    view.submitButton->Click();
    EXPECT_EQ(view.inputField->GetText(), "");
    view.inputField->SetText("<b>hello</b>");
    view.submitButton->Click();
    EXPECT_EQ(view.inputField->GetText(), "");
    Support::RunUntil(world, [&] { return chat.GetMessages(ChatTopic::Global).size() > before; });
    Run(5);
    ASSERT_TRUE(IsShown(*view.messageList));

    view.emptyRoomText->Owner().SetActive(true);  // Simulates the state after an empty room.
    view.clanTopicButton->Click();
    Run(5);
    EXPECT_FALSE(IsShown(*view.emptyRoomText));
    // Either widget is accepted, since the test doesn't fix whether the player's rank is high
    // enough for the clan chat.
    EXPECT_TRUE(IsShown(*view.joinClanButton) || IsShown(*view.minRankToClanChatDisclaimer));

    view.OnClose();
    Run(60);
    EXPECT_FALSE(IsShown(view));
}

TEST_F(ChatScreenTest, AcceptsTypedTextImmediately) {
    // Skips the rules, which would otherwise stand between the player and the input field.
    EnvPlayerPrefs::ChatDisclaimerSeen = true;
    Connect();
    ChatView& view = Open();
    // The text enters the input queue without a click on the field, so it arrives only if the
    // field already has the focus. Changing the topic below must keep both the focus and the text.
    Engine::Input::Of(world).Queue().Push(Engine::TypedText{"hello"});
    Run(2);
    EXPECT_EQ(view.inputField->GetText(), "hello");
    view.regionalTopicButton->Click();
    Engine::Input::Of(world).Queue().Push(Engine::TypedText{" there"});
    Run(2);
    EXPECT_EQ(view.inputField->GetText(), "hello there");
    // Pressing Enter twice sends one message, and the player can go on.
    for (int i = 0; i < 2; ++i) {
        // A key press consists of down and up. The second Enter meets an empty field and must not
        // take the focus away, or "bye" would be lost.
        Engine::Input::Of(world).Queue().Push(Engine::KeyChange{Engine::Key::Enter, true});
        Engine::Input::Of(world).Queue().Push(Engine::KeyChange{Engine::Key::Enter, false});
        Run(10);
    }
    Engine::Input::Of(world).Queue().Push(Engine::TypedText{"bye"});
    Run(2);
    EXPECT_EQ(view.inputField->GetText(), "bye");
}

TEST_F(ChatScreenTest, ShowsMessagesThatArrivedWhileItWasCovered) {
    EnvPlayerPrefs::ChatDisclaimerSeen = true;
    Connect();
    const ChatView& view = Open();
    // Taken before the profile is presented, because the profile is the topmost controller
    // afterwards.
    ViewController& screen = *wireframe.TopMostViewController();
    screen.PresentViewController(factory.CreatePlayerProfileViewController(caches.player->PlayerId()));
    Run(40);
    ASSERT_FALSE(IsShown(*view.messageList));
    const size_t before = chat.GetMessages(ChatTopic::Global).size();
    chat.SendMessage("are you there", ChatTopic::Global);
    Support::RunUntil(world, [&] { return chat.GetMessages(ChatTopic::Global).size() > before; });
    Run(60);
    screen.DismissPresentedViewController();
    Run(60);
    // LastVisible is an index from zero: with 3 messages it has to be 2. The list has therefore
    // moved to the newest message, which also counts as read.
    EXPECT_EQ(view.messageList->LastVisible() + 1, int(chat.GetMessages(ChatTopic::Global).size()));
    EXPECT_EQ(chat.GetUnreadMessagesCountByTopic(ChatTopic::Global), 0);
    Engine::Input::Of(world).Queue().Push(Engine::TypedText{"yes"});
    Run(2);
    EXPECT_EQ(view.inputField->GetText(), "yes");
}

TEST_F(ChatScreenTest, RemembersWhatWasBeingWrittenWhenAMatchBegan) {
    // The text is never submitted. It has to outlive the dismissed chat and return with the next
    // Open.
    Open().inputField->SetText("Wait for");
    wireframe.DismissChat();
    Run(2);
    EXPECT_EQ(Open().inputField->GetText(), "Wait for");
}

/// One of several players, each with a screen.
struct Talker final : ServedScreens {
    // A Talker is ready as soon as it exists: logged in, connected, past the rules and with its
    // view open. Players share the server but not the world or the client.
    explicit Talker(const LocalServer& server) : ServedScreens(server) {
        LogIn();
        factory.InjectChat(&chat);
        chat.Connect();
        EnvPlayerPrefs::ChatDisclaimerSeen = true;
        Support::RunUntil(world, [&] { return chat.IsConnected(); });
        wireframe.PresentChatView();
        Run(60);
        view = world.FindFirst<ChatView>();
    }
    ~Talker() override {
        // Several worlds can exist at once, so this scope first enters the one that belongs to
        // this player.
        const Engine::World::Use use(world);
        wireframe.DismissChat();
    }
    // TestBody is pure virtual in GoogleTest's Test class. The empty override makes it possible to
    // create players as ordinary objects.
    void TestBody() override {}
    using ServedScreens::caches;
    void InviteToParty() {
        const Engine::World::Use use(world);
        // The invitation is sent from the callback, so it goes out only after the reply about the
        // party. The callback uses this object, which must live until then.
        requestors.party->CreateParty("payload", "eu", [this](const auto&) {
            chat.SendMessage("", ChatTopic::Global, ChatMessageType::PartyInvite);
        });
    }
    /// Accepts an invitation in the chat.
    void Join() {
        const Engine::World::Use use(world);
        caches.player->AddOnboardingStepCompleted("SecondBattleStep");  // New players can't join yet.
        Run(1);
        Click(*view, "joinButton");
    }
    void Write(const std::string& text) {
        // Hands the text straight to the view and leaves the input field alone, unlike Type.
        const Engine::World::Use use(world);
        view->OnSubmit(text);
    }
    /// Types and sends a message, and begins the next one in the same frame.
    void Type(const std::string& text, const std::string& next) {
        // Nothing is processed before the next Frame, which then finds the text, the Enter key and
        // the following text together.
        Engine::InputQueue& queue = Engine::Input::Of(world).Queue();
        queue.Push(Engine::TypedText{text});
        queue.Push(Engine::KeyChange{Engine::Key::Enter, true});
        queue.Push(Engine::KeyChange{Engine::Key::Enter, false});
        queue.Push(Engine::TypedText{next});
    }
    void Frame() {
        const Engine::World::Use use(world);
        world.RunFrame(0.05);
    }
    /// Returns true if these messages are fully visible at the end of the list. Other players may have written after
    /// them.
    bool Reads(const std::set<std::string>& lines) const {
        const Engine::World::Use use(const_cast<Engine::World&>(world));
        const auto messages = chat.GetMessages(ChatTopic::Global);
        const Engine::RecyclingList& list = *view->messageList;
        std::set<std::string> read;
        // The list and the messages share their indices, and a message without a cell isn't on the
        // screen.
        for (size_t i = 0; i < messages.size(); ++i) {
            if (list.CellAt(int(i))) read.insert(messages[i].message.value_or(""));
        }
        // std::ranges::includes needs sorted ranges, which std::set provides, and it accepts
        // additional messages. The list must also be at rest and less than 1 from its end: a size
        // of 480 passes with the position 479.5, but not with 478.
        return std::ranges::includes(read, lines) && !list.IsScrolling() &&
               list.ScrollSize() - list.ScrollPosition() < 1;
    }

    ChatClient chat{caches, configs};
    Engine::Ref<ChatView> view;
};

TEST(ChatOfFriendsTest, MessagesSentAtTheSameTimeReachEveryone) {
    ServerLimits limits;
    // The loop below sends 200 messages in quick succession, 100 from each player, so the limits
    // are raised well above that.
    limits.chatMessages = limits.publicMessagesOfAddress = {1000, 1000};
    const LocalServer server({.content = "content", .limits = limits});
    Talker ann(server), ben(server);
    // Both players write before a frame runs, so their messages cross on the way. The next round
    // begins only when both have read both lines, and a failure names its round.
    for (int i = 0; i < 100; ++i) {
        const std::string one = "ann " + std::to_string(i), other = "ben " + std::to_string(i);
        ann.Write(one);
        ben.Write(other);
        const auto frames = [&] {
            ann.Frame();
            ben.Frame();
        };
        ASSERT_TRUE(Support::StepUntil(frames, [&] { return ann.Reads({one, other}) && ben.Reads({one, other}); }))
            << i;
    }
}

TEST(ChatOfFriendsTest, NeitherTheNextMessageNorOneThatFailsIsLost) {
    // Optional, so that the server can be shut down in the middle of the test while the player
    // goes on.
    std::optional<LocalServer> server;
    server.emplace(LocalServerOptions{.content = "content"});
    Talker ann(*server);
    ann.Type("hello", "are");
    ann.Frame();
    // A single frame has used up all the queued input. Sending "hello" must clear only that text,
    // not what was typed after it.
    EXPECT_EQ(ann.view->inputField->GetText(), "are");
    ASSERT_TRUE(Support::StepUntil([&] { ann.Frame(); }, [&] { return ann.Reads({"hello"}); }));

    server.reset();
    ASSERT_TRUE(Support::StepUntil([&] { ann.Frame(); }, [&] { return !ann.chat.IsConnected(); }));
    // Without a connection this can't be sent, so the text has to remain in the field.
    ann.Write("are");
    EXPECT_EQ(ann.view->inputField->GetText(), "are");
}

TEST(ChatOfFriendsTest, AnInvitationLeadsIntoTheParty) {
    const LocalServer server({.content = "content"});
    Talker ann(server), ben(server);
    // Both players create a party and wait alone in it. The chat then shows two invitations, of which Ben can only
    // accept Ann's.
    ben.InviteToParty();
    ann.InviteToParty();
    const auto frames = [&] {
        ann.Frame();
        ben.Frame();
    };
    const auto isInvited = [&] {
        return std::ranges::count(ben.chat.GetMessages(ChatTopic::Global), ChatMessageType::PartyInvite,
                                  &ChatMessage::type) == 2;
    };
    ASSERT_TRUE(Support::StepUntil(frames, isInvited));
    // Gives Ben's list time to show the invitations, since Join clicks a button in it.
    for (int i = 0; i < 20; ++i) ben.Frame();
    ben.Join();
    // Ben was alone in his own party, so a size of 2 means that he's now in Ann's.
    EXPECT_TRUE(Support::StepUntil(frames, [&] { return ben.caches.party->PartySize() == 2; }));
}

TEST_F(ChatScreenTest, PlayersBelowTheRequiredRankCanOnlyRead) {
    // Changes a copy of the present rules and loads it back, so the other settings keep their
    // values. A new player is far below rank 1000.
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

TEST_F(ChatScreenTest, ALostConnectionHidesTheMessages) {
    Connect();
    ChatView& view = Open();
    view.disclaimerButton->Click();
    Run(20);
    chat.SendMessage("hello", ChatTopic::Global);
    // Waits for a visible message, because hiding an empty list would prove nothing.
    Support::RunUntil(world, [&] { return view.messageList->LastVisible() >= 0; });
    // The window is minimised and restored without a network connection.
    chat.OnPause(true);
    // Moving the list while offline must not bring it back.
    view.messageList->SetScrollPosition(0);
    Run(5);
    EXPECT_FALSE(IsShown(*view.messageList));
    EXPECT_TRUE(IsShown(*view.reconnectButton));
    Connect();
    Run(5);
    // After the new connection the messages return without a click in the view.
    Support::RunUntil(world, [&] { return IsShown(*view.messageList) && view.messageList->LastVisible() >= 0; });
}

TEST(ChatWidgetViewTest, ADoubleClickCollapsesItOnce) {
    Engine::World world{{.content = "content"}};
    auto& widget = Engine::MakeView<ChatWidgetView>();
    widget.Owner().SetActive(true);
    widget.Setup(true);
    widget.SetAmountNewMessages(0);
    widget.SetEmptyPreview();
    // Takes the last button in the hierarchy, so the test depends on the order of the widget's
    // buttons.
    Engine::Button& toggle = *widget.Owner().GetAllInChildren<Engine::Button>(true).back();
    // No frame runs between the clicks. If both counted, the widget would expand again and miss
    // the width of 150 below.
    for (int i = 0; i < 2; ++i) toggle.Click();
    for (int i = 0; i < 30; ++i) world.RunFrame(0.02);
    EXPECT_NEAR(Engine::RectTransform::Of(*toggle.Owner().Parent()).Width(), 150, 1);
    EXPECT_TRUE(toggle.Owner().ActiveInHierarchy());
    // Compares whole texts, so a longer one that merely contains the words doesn't count.
    const auto says = [&](const std::string& text) {
        return std::ranges::any_of(widget.Owner().GetAllInChildren<Engine::Text>(),
                                   [&](const Engine::Text* one) { return one->GetText() == text; });
    };
    // The message arrives while the widget is collapsed and isn't set again later, so the widget
    // has to remember it until it's expanded.
    widget.SetPreviewMessage("Ann", "hello", {}, {}, "Global");
    EXPECT_FALSE(says("hello")) << "the collapsed widget has no room for it";
    toggle.Click();
    for (int i = 0; i < 30; ++i) world.RunFrame(0.02);
    EXPECT_TRUE(says("hello"));
}

}  // namespace
