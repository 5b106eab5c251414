/*
 * Plays a player who writes tickets in the help desk's window, with a local HTTP server as the
 * help desk. Each Player is one run of the game, so building another one on the same data folder
 * is a restart and shows what was kept. A ticket that gets status 503 is kept and sent again
 * later, while 400 or 422 hands it back to the player. Text that hasn't been sent is kept as well,
 * until it is delivered or cleared.
 */
#include <algorithm>
#include <thread>

#include <gmock/gmock.h>

#include "engine/ui/Pointer.h"
#include "libs/analytics/SentEvents.h"
#include "libs/installation/PlayerProfile.h"
#include "platform/services/support/CustomerSupport.h"
#include "platform/services/support/CustomerSupportConfiguration.h"
#include "platform/services/support/desk/HelpDeskWindow.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/TemporaryFolder.h"

using namespace Dravo::Modules::CustomerSupportModule;
using testing::IsEmpty;

namespace {

constexpr const char* Route = "/api/tickets";

/// A player in front of the help desk's window.
struct Player {
    explicit Player(const Support::HttpServer& server, std::filesystem::path data = {}, bool isOnOwnServer = false,
                    const std::string& gameServer = {})
        : world({.content = "content", .data = std::move(data)}) {
        // Url ends in a slash, with which Route already begins.
        std::string address = server.Url();
        address.pop_back();
        CustomerSupportConfiguration::SetService(address, isOnOwnServer, gameServer);
        support.Initialize();
    }

    template <class T>
    T& Find(const std::string& name) {
        // The first match is returned. Throwing if there is none ends the test with the name of
        // the missing element.
        for (T* found : world.FindAll<T>()) {
            if (found->Owner().Name() == name) return *found;
        }
        throw std::runtime_error("there is no " + name);
    }
    bool Sees(const std::string& name) {
        return std::ranges::any_of(world.FindAll<Engine::RectTransform>(),
                                   [&](auto* rect) { return rect->Owner().Name() == name; });
    }
    void Click(const std::string& name) { Find<Engine::Button>(name).Click(); }
    // The name belongs to the field as a whole, so the text input is looked up from there down.
    Engine::InputField& Input(const std::string& field) {
        return *Find<TicketField>(field).Owner().GetInChildren<Engine::InputField>();
    }
    std::vector<Engine::Dropdown*> Choices() { return world.FindAll<Engine::Dropdown>(); }
    void PressBack() {
        Engine::InterfaceInput::Of(world).Push({Engine::KeyEvent::Key::Back, {}});
        world.RunFrame(0.02);
    }
    void Introduce() {
        Input("nameField").SetText("Max");
        Input("emailField").SetText("max@example.org");
    }

    // Declared before support, so the world exists when the module is built and outlives it.
    Engine::World world;
    CustomerSupport support;
};

std::vector<Engine::Json> Tickets(const Support::HttpServer& server) {
    std::vector<Engine::Json> tickets;
    // Requests that were turned down are included, so the first one can be a failed attempt.
    for (auto& request : server.Requests()) tickets.push_back(Engine::ParseJson(request.body));
    return tickets;
}

/// Writes a message while the help desk doesn't accept any, and ends the game.
void SendInVain(const Support::HttpServer& server, const std::filesystem::path& data, bool isOnOwnServer = false,
                const std::string& gameServer = {}) {
    // The caller must let the server answer 503 first, as the wait below depends on
    // helpTicketKept. The ticket is written by ann on gameServer, and it stays in data when player
    // goes out of scope.
    Player player(server, data, isOnOwnServer, gameServer);
    Dravo::PlayerProfile::SetPlayerId("ann");
    player.support.CreateAndShowTicket({"player_debt"});
    player.Introduce();
    player.Input("messageField").SetText("Help!");
    player.Click("sendButton");
    const auto& answer = player.Find<Engine::Text>("answerText");
    Support::RunUntil(player.world, [&] { return answer.Key() == "helpTicketKept"; });
}

}  // namespace

TEST(Tickets, RequireTheFieldsOfTheirCategory) {
    Support::HttpServer server;
    server.Answer(Route, {.body = "{}"});
    Player player(server);
    player.support.ShowSupport();
    EXPECT_TRUE(player.Sees("problemText")) << "a category is required";
    player.Introduce();
    player.Input("messageField").SetText("Where is my plane?");
    player.Click("sendButton");
    EXPECT_FALSE(player.Sees("answerPanel"));
    ASSERT_THAT(player.Choices(), testing::SizeIs(1));  // No category is selected yet.
    // Value 0 means that nothing is selected. Choosing a category removes the hint and adds the
    // dropdown of its form, but sending stays blocked until that one is answered, too.
    player.Choices()[0]->SetValue(1);
    EXPECT_FALSE(player.Sees("problemText"));
    ASSERT_THAT(player.Choices(), testing::SizeIs(2));
    player.Click("sendButton");
    player.world.RunFrame(0.02);
    EXPECT_FALSE(player.Sees("answerPanel"));

    player.Choices()[1]->SetValue(3);
    player.Click("sendButton");
    EXPECT_TRUE(player.Sees("answerPanel"));
    Support::RunUntil(player.world, [&] { return !server.Requests().empty(); });
    const Engine::Json ticket = Tickets(server).at(0);
    EXPECT_EQ(ticket["formId"], AccountForm().Id);
    EXPECT_EQ(ticket["email"], "max@example.org");
    // The dropdown holds the index 3, but the ticket carries the tag of that option, filed under
    // the field's id as text.
    EXPECT_EQ(ticket["fields"][std::to_string(AccountForm().Fields[0].Id)], "acc_ban");
    EXPECT_EQ(ticket["fields"][std::to_string(MetadataConfig::SDK_VERSION_CUSTOM_FIELD_KEY)], "1.2.5");

    // The next ticket starts empty, except for the player's name and email address.
    player.Click("answerButton");
    player.support.ShowSupport();
    EXPECT_THAT(player.Choices(), testing::SizeIs(1));
    EXPECT_EQ(player.Choices()[0]->Value(), 0);
    EXPECT_TRUE(player.Sees("identityPanel"));
    EXPECT_EQ(player.Input("messageField").GetText(), "");
}

TEST(Tickets, DoNotRequireACategoryIfTheyHaveTags) {
    Support::HttpServer server;
    server.Answer(Route, {.body = "{}"});
    Player player(server);
    // The required fields of the first form must not block the next one.
    player.support.CreateAndShowTicket(AccountRestoreForm(), {});
    // The caller has chosen the form, so the category is shown but can't be changed.
    EXPECT_FALSE(player.Choices().at(0)->CanInteract());
    EXPECT_THAT(player.Choices(), testing::SizeIs(5));
    player.support.CreateAndShowTicket({"ban_appeal", "urgent"});
    // Tags replace the category: its dropdown is gone, and the ticket uses the default form.
    EXPECT_THAT(player.Choices(), IsEmpty());
    player.Introduce();
    player.Input("messageField").SetText("It was my brother.");
    player.Click("sendButton");
    Support::RunUntil(player.world, [&] { return !server.Requests().empty(); });
    const Engine::Json ticket = Tickets(server).at(0);
    EXPECT_EQ(ticket["formId"], DefaultForm().Id);
    EXPECT_EQ(ticket["tags"], Engine::Json({"ban_appeal", "urgent"}));
}

TEST(Tickets, AreCountedByTheirOwnCategory) {
    Support::HttpServer server;
    server.Answer(Route, {.body = "{}"});
    Player player(server);
    const Support::SentEvents events;
    ZendeskForm form;
    form.Id = 77;
    player.support.CreateAndShowTicket(form, {});
    player.Introduce();
    player.Input("messageField").SetText("Hello");
    player.Click("sendButton");
    player.support.ShowSupport();  // The next ticket is opened before the answer arrives.
    Support::RunUntil(player.world,
                      [&] { return events.all.back().id == "DRAVO_CUSTOMER_SUPPORT_SUBMIT_TICKET_SUCCESS"; });
    // The window already shows another ticket by now, so the number has to be remembered with the
    // one that was sent.
    EXPECT_EQ(events.all.back().parameters.at("form"), "77");
}

TEST(HelpDesk, ReportsItsEndOnce) {
    Engine::World world({.content = "content"});
    const Support::SentEvents events;
    const auto ends = [&] {
        return std::ranges::count(events.all, "DRAVO_CUSTOMER_SUPPORT_TERMINATE_SUCCESS",
                                  &Support::SentEvents::Event::id);
    };
    std::optional<CustomerSupport> support(std::in_place);
    support->Initialize();
    support.reset();
    EXPECT_EQ(ends(), 1) << "before the game ends";
    support.emplace();
    support->Initialize();
    // Just one of Quit and the reset after it may report the end; with both, the total would be 3.
    world.Quit();
    support.reset();
    EXPECT_EQ(ends(), 2) << "with the game";
}

TEST(Tickets, WaitForTheHelpDesk) {
    Support::HttpServer server;
    server.Answer(Route, {.status = 503});
    const Support::TemporaryFolder data;
    SendInVain(server, data);
    server.Answer(Route, {.body = "{}"});
    const auto sent = [&] { return server.Requests().size(); };
    {
        Player player(server, data);
        // The player does nothing here; the kept ticket is sent by itself as time passes. The
        // first request was the failed attempt, so 2 means that it was sent again once.
        ASSERT_TRUE(Support::StepUntil([&] { player.world.RunFrame(1); }, [&] { return sent() == 2; }));
        EXPECT_EQ(Tickets(server)[1], Tickets(server)[0]);
        // A delivered ticket isn't sent again.
        for (int i = 0; i < 100; ++i) player.world.RunFrame(1);
    }
    // Another run shows that the delivered ticket has also left the data folder, not just the
    // memory of the run that sent it.
    Player player(server, data);
    for (int i = 0; i < 100; ++i) player.world.RunFrame(1);
    EXPECT_EQ(sent(), 2u);
}

/// The help desk of another server belongs to somebody else.
TEST(Tickets, WaitWhileThePlayerIsOnAnotherServer) {
    struct Case {
        const char* what;
        bool wasOnOwnServer, isOnOwnServer;
        const char *gameServer, *account;
        bool isSent;
    };
    // The kept ticket was written by ann, either on the server first or on the player's own.
    // Between servers of others, it goes out if the server or the account is the same: ben on
    // first and ann on second pass, but ben on second waits. Between the player's own server and
    // another one, even ann has to wait. On the own server again, it goes out although the name of
    // the game server differs.
    const Case cases[] = {
        {"another server", false, false, "second", "ben", false},
        {"the same server with a new account", false, false, "first", "ben", true},
        {"the accounts have moved to another server", false, false, "second", "ann", true},
        {"the player's own server before the login", false, true, "", "ann", false},
        {"from the player's own server to another", true, false, "own", "ann", false},
        {"the player's own server again", true, true, "", "ann", true},
    };
    for (const Case& now : cases) {
        SCOPED_TRACE(now.what);
        Support::HttpServer before, current;
        before.Answer(Route, {.status = 503});
        current.Answer(Route, {.body = "{}"});
        const Support::TemporaryFolder data;
        SendInVain(before, data, now.wasOnOwnServer, "first");
        Player player(current, data, now.isOnOwnServer, now.gameServer);
        // The account is set after the start, as by a login, so the ticket must not be judged
        // before the player is known.
        Dravo::PlayerProfile::SetPlayerId(now.account);
        // At least 100 frames pass, which is the whole wait if nothing may be sent. If a ticket is
        // expected, the loop goes on until it arrives, for at most 5000 frames. The short sleep
        // gives the connection real time besides that of the game.
        for (int i = 0; i < 100 || (now.isSent && i < 5000 && current.Requests().empty()); ++i) {
            player.world.RunFrame(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ASSERT_EQ(!current.Requests().empty(), now.isSent);
        if (!now.isSent) continue;
        EXPECT_EQ(Tickets(current)[0], Tickets(before)[0]);
        // The game server decides whether a ticket goes out, but the help desk isn't told about
        // it.
        EXPECT_FALSE(Tickets(current)[0].contains("gameServer"));
    }
}

TEST(Tickets, CanBeCorrectedIfTheHelpDeskRefusesThem) {
    Support::HttpServer server;
    // Unlike 503, status 400 is a refusal: the player gets the ticket back and can send it again.
    server.Answers(Route, {{.status = 400}, {.body = "{}"}});
    Player player(server);
    player.support.CreateAndShowTicket({"player_debt"});
    player.Introduce();
    player.Input("messageField").SetText("x");
    for (const char* outcome : {"helpTicketRefused", "helpTicketSent"}) {
        player.Click("sendButton");
        const auto& answer = player.Find<Engine::Text>("answerText");
        Support::RunUntil(player.world, [&] { return answer.Key() == outcome; });
        player.PressBack();
        // The back key leaves the answer. After a refusal the page with the ticket is still there,
        // and after success it is gone.
        EXPECT_EQ(player.Sees("sendButton"), std::string(outcome) == "helpTicketRefused");
    }
}

TEST(Tickets, TellPlayersOnTheirOwnServerThatNobodyElseReadsThem) {
    Support::HttpServer server;
    server.Answer(Route, {.body = "{}"});
    Player player(server, {}, true);
    player.support.CreateAndShowTicket({"player_debt"});
    player.Introduce();
    player.Input("messageField").SetText("x");
    player.Click("sendButton");
    const auto& answer = player.Find<Engine::Text>("answerText");
    // The help desk accepts the ticket as usual; the third argument of Player is what changes the
    // text.
    Support::RunUntil(player.world, [&] { return answer.Key() == "helpTicketSentOwnServer"; });
}

/// The player has read that the message is kept, so they must learn that it was refused later.
TEST(Tickets, ReturnToThePlayerIfTheyAreRefusedLater) {
    Support::HttpServer server;
    server.Answer(Route, {.status = 503});
    const Support::TemporaryFolder data;
    SendInVain(server, data);
    // From here on the kept ticket is refused when it is sent again, in a run in which the player
    // didn't send it.
    server.Answer(Route, {.status = 422});
    {
        Player player(server, data);
        player.support.CreateAndShowTicket({"player_debt"});  // the page is open when the refusal arrives
        player.Input("messageField").SetText("Are you there?");
        ASSERT_TRUE(Support::StepUntil([&] { player.world.RunFrame(1); }, [&] { return player.Sees("answerPanel"); }));
        EXPECT_EQ(player.Find<Engine::Text>("answerText").Key(), "helpTicketRefused");
        // The returned text comes first, then a blank line and what the player was just writing,
        // so neither is lost.
        EXPECT_EQ(player.Input("messageField").GetText(), "Help!\n\nAre you there?");
        player.world.Quit();
    }
    // The joined text must also survive the end of the game.
    Player player(server, data);
    player.support.CreateAndShowTicket({"player_debt"});
    EXPECT_EQ(player.Input("messageField").GetText(), "Help!\n\nAre you there?");
}

TEST(HelpDeskWindow, UsesTheBackKeyItself) {
    const Support::HttpServer server;
    Player player(server);
    // Counts the keys that the window leaves alone. It takes three presses for itself, to end the
    // input, to return to the article and to close it, so just the fourth may be counted.
    int unused = 0;
    const auto keys =
        Engine::InterfaceInput::Of(player.world).OnUnusedKey.Subscribe([&](const Engine::KeyEvent&) { ++unused; });
    player.support.ShowHelpCenterArticle(202);
    EXPECT_EQ(player.Find<Engine::Text>("articleTitle").Key(), "helpDebt");
    player.Click("contactButton");
    EXPECT_TRUE(player.Sees("sendButton"));
    player.Input("messageField").SetText("x");
    player.Input("messageField").Focus();
    player.PressBack();  // The first press only ends the text input.
    EXPECT_TRUE(player.Sees("sendButton"));
    player.PressBack();
    EXPECT_TRUE(player.Sees("articleTitle"));
    player.PressBack();
    EXPECT_FALSE(player.Sees("articleTitle"));
    EXPECT_EQ(unused, 0);
    player.PressBack();
    EXPECT_EQ(unused, 1);
}

TEST(Tickets, KeepTheirTextForTheNextRun) {
    Support::HttpServer server;
    server.Answer(Route, {.body = "{}"});
    const Support::TemporaryFolder data;
    {
        Player player(server, data);
        player.support.ShowSupport();
        player.Choices()[0]->SetValue(1);
        player.Choices()[1]->SetValue(2);
        player.Introduce();
        player.Input("messageField").SetText("My account is gone");
        player.world.Quit();  // The game ends while the page is open.
    }
    {
        Player player(server, data);
        player.support.CreateAndShowTicket({"ban_appeal"});
        EXPECT_EQ(player.Input("messageField").GetText(), "") << "this ticket is about something else";
        player.Introduce();
        // Name and email belong to the player, not to one ticket. The new name therefore also
        // replaces Max on the page kept from the first run.
        player.Input("nameField").SetText("Moritz");
        player.Input("messageField").SetText("It was my brother.");
        player.Click("sendButton");
        Support::RunUntil(player.world, [&] { return !server.Requests().empty(); });
        player.support.Close();
        player.support.ShowSupport();
        // Sending the other ticket must leave the unfinished one as it was, choices included.
        EXPECT_EQ(player.Choices()[1]->Value(), 2);
        EXPECT_EQ(player.Input("messageField").GetText(), "My account is gone");
        player.Click("sendButton");
        Support::RunUntil(player.world, [&] { return server.Requests().size() == 2; });
        EXPECT_EQ(Tickets(server)[1]["name"], "Moritz") << "the page shows the name of the last ticket";
    }
    // Text that was delivered must not come back in a later run.
    Player player(server, data);
    player.support.ShowSupport();
    EXPECT_EQ(player.Input("messageField").GetText(), "");
}

/// A form for a lost account has twelve questions, and players have to quit the game to find some of the answers.
TEST(Tickets, KeepTheirAnswersForTheNextRunWithoutAMessage) {
    const Support::HttpServer server;
    const Support::TemporaryFolder data;
    // The first run answers, the second finds the answers and clears them, and the third begins anew.
    for (const int before : {0, 2, 0}) {
        Player player(server, data);
        player.support.ShowSupport();
        EXPECT_EQ(player.Choices()[0]->Value(), before);
        if (before != 0) EXPECT_EQ(player.Choices()[1]->Value(), 1);
        // The first run finds 0 and selects category 2 with answer 1, the second finds both and
        // goes back to 0, and the third must find 0 again. Clearing the category therefore has to
        // be saved like a choice; if it were skipped as empty, the old 2 would return.
        player.Choices()[0]->SetValue(before == 0 ? 2 : 0);
        if (before == 0) player.Choices()[1]->SetValue(1);
        player.world.Quit();
    }
}

TEST(Tickets, KeepTheirTextUntilTheyAreSent) {
    const Support::HttpServer server;
    Player player(server);
    player.support.ShowSupport();
    player.Choices()[0]->SetValue(1);
    player.Input("messageField").SetText("My account is gone");
    player.PressBack();
    // Within one run the text has to survive both ways of leaving the page, by the back key here
    // and by Close below.
    player.support.ShowSupport();
    EXPECT_EQ(player.Choices()[0]->Value(), 1);
    EXPECT_EQ(player.Input("messageField").GetText(), "My account is gone");
    player.support.Close();  // A match begins, which closes the window.
    EXPECT_FALSE(player.Sees("sendButton"));
    player.support.ShowSupport();
    EXPECT_EQ(player.Input("messageField").GetText(), "My account is gone");
    player.support.CreateAndShowTicket({"ban_appeal"});
    EXPECT_EQ(player.Input("messageField").GetText(), "") << "this ticket is about something else";
}

TEST(Tickets, ResettingTheIdentityDeletesNameAndEmail) {
    const Support::HttpServer server;
    Player player(server);
    player.support.ShowSupport();
    player.Introduce();
    player.Input("messageField").SetText("My account is gone");
    player.support.Close();
    player.support.CreateAndShowTicket({"ban_appeal"});
    // Another ticket is open during the reset, so it must also reach the name and email kept with
    // the closed one. The message there isn't part of the identity and stays.
    player.world.FindFirst<HelpDesk>()->ResetAnonymousIdentity();
    player.support.Close();
    player.support.ShowSupport();
    EXPECT_EQ(player.Input("messageField").GetText(), "My account is gone");
    EXPECT_EQ(player.Input("nameField").GetText(), "");
    EXPECT_EQ(player.Input("emailField").GetText(), "");
}
