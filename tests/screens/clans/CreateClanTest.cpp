/*
 * Checks the form for creating or editing a clan: what its fields let through, when its button may
 * send a request and how the badge editor returns its choice. Open() presents the form, and
 * whatever a test puts into the caches beforehand decides how it starts, such as with the
 * description of the player's clan. Input is cleaned as it is entered, the badge reaches the form
 * on confirmation only, and the request is read back with client.Argument.
 */
#include <gmock/gmock.h>

#include "metagame/clans/MetagameClanCache.h"
#include "protocol/social/create_clan.pb.h"
#include "protocol/social/update_clan.pb.h"
#include "screens/ScreenTest.h"
#include "screens/clans/ClanBadgeViewController.h"
#include "screens/clans/CreateClanViewController.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class CreateClanTest : public ScreenTest {
protected:
    CreateClanView& Open() {
        wireframe.PresentViewController(factory.CreateCreateClanViewController());
        Run(40);
        return *world.FindFirst<CreateClanView>();
    }
};

TEST_F(CreateClanTest, InvalidCharactersAreRemovedWhileTyping) {
    CreateClanView& view = Open();
    // Each text goes into both fields. Forbidden characters are removed before the length is cut
    // to 15 for names and 3 for tags: "[Ace]!" gives the tag "Ace", while cutting first would
    // leave "Ac". The wide space becomes a plain one.
    const struct {
        const char *typed, *name, *tag;
    } cases[] = {{"Red ", "Red ", "Red"},
                 {"空\u3000", "空 ", "空 "},  // the space of Japanese keyboards
                 {"[Ace]!", "Ace", "Ace"},
                 {"R_#.", "R_#.", "R_#"},
                 {"abcdefghijklmnopqrst", "abcdefghijklmno", "abc"}};
    for (auto& one : cases) {
        view.nameInput->SetText(one.typed);
        view.tagInput->SetText(one.typed);
        EXPECT_EQ(view.nameInput->GetText(), one.name);
        EXPECT_EQ(view.tagInput->GetText(), one.tag);
    }
    // A name of spaces passes the filter but is no name, so the button must not send anything.
    view.nameInput->SetText("  ");
    view.createButton->Click();
    EXPECT_THAT(client.Routes(), IsEmpty());
}

TEST_F(CreateClanTest, TheDescriptionLosesOnlyWhatServersRefuse) {
    protos::Clan clan;
    clan.set_id("aces");
    clan.set_has_clan(true);
    clan.set_description("We \u202Efly <3");  // from an earlier version
    caches.clan->UpdateCache(clan);
    Engine::InputField& description = *Open().descriptionInput;
    // The invisible character that reverses the direction of writing and the "<" are gone as soon
    // as the form opens, not just when the player types.
    EXPECT_EQ(description.GetText(), "We fly 3");

    using Key = Engine::KeyEvent::Key;
    description.Focus();
    Run(5);
    // Moves the caret from the end to the place before the "3", so that the typed pieces land in
    // the middle. "-> " loses its ">", and the direction mark U+200F adds nothing, but "&" is
    // kept.
    description.OnKey({Key::Left});
    for (const char* typed : {"at ", "-> ", "\u200F", "5 & "}) description.OnKey({Key::Text, typed});
    EXPECT_EQ(description.GetText(), "We fly at - 5 & 3");
}

TEST_F(CreateClanTest, APlayerWhoJoinsAClanMeanwhileCannotCreateOne) {
    CreateClanView& view = Open();
    view.nameInput->SetText("Red Aces");
    view.tagInput->SetText("ACE");
    protos::Clan clan;
    clan.set_id("aces");
    clan.set_has_clan(true);
    caches.clan->UpdateCache(clan);
    // No frame has run since the cache changed, so the form is still open. The click itself has to
    // notice the new clan, and closing the form follows within the next frames.
    view.createButton->Click();
    EXPECT_THAT(client.Routes(), IsEmpty()) << "the request would change the player's new clan";
    Run(5);
    EXPECT_FALSE(world.FindFirst<CreateClanView>());
}

TEST_F(CreateClanTest, CreatesItWithTheConfirmedBadgeAndCanTryAgain) {
    caches.player->UpdatePlayerSoftCurrency(1'000'000);
    caches.player->UpdatePlayerXP(100'000'000);
    CreateClanView& view = Open();
    view.nameInput->SetText("Red Aces");
    view.tagInput->SetText("ACE");

    const std::string before = view.ClanBadge().shape_color();
    view.editClanBadgeButton->Click();
    Run(40);
    auto* editor = world.FindFirst<ClanBadgeCreationView>();
    ASSERT_TRUE(editor);
    const std::vector<std::string>& colors = collections.clanBadges.Colors();
    const auto items = world.FindAll<ClanBadgeColorItem>();
    ASSERT_EQ(items.size(), colors.size());
    // Picks a colour that differs from the current one, whichever that is. Otherwise the checks
    // below could pass without any change.
    const size_t other = before == colors[3] ? 4 : 3;
    items[other]->button->Click();
    EXPECT_EQ(editor->badgeView->ShapeColor(), colors[other]);
    // The choice shows in the editor's preview only. The form keeps its badge until the editor is
    // confirmed, so that the choice can still be dropped.
    EXPECT_EQ(view.ClanBadge().shape_color(), before);
    // Turns the editor from the colours to the symbols, whose items are looked up only afterwards.
    Click(*editor->spriteTypeWidget, "nextButton");
    const std::vector<std::string>& symbols = collections.clanBadges.SymbolsArray();
    const size_t symbol = view.ClanBadge().symbol() == symbols[1] ? 2 : 1;
    world.FindAll<ClanBadgeSpriteItem>().at(symbol)->button->Click();
    editor->confirmButton->Click();
    Run(60);

    view.createButton->Click();
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.clanHandler.createClan"));
    EXPECT_EQ(client.Argument<protos::CreateClanArgs>().name(), "Red Aces");
    EXPECT_EQ(client.Argument<protos::CreateClanArgs>().badge().shape_color(), colors[other]);
    EXPECT_EQ(client.Argument<protos::CreateClanArgs>().badge().symbol(), symbols[symbol]);
    EXPECT_FALSE(view.createButton->CanInteract()) << "the clan could be ordered twice";
    protos::CreateClanResponse refusal;
    // After a refusal the player must see a message and get the button back, with the form still
    // open for another attempt.
    refusal.set_error_code("QV-CLAN-000");
    client.Answer(refusal);
    Run(40);
    EXPECT_TRUE(world.FindFirst<GenericPopupView>());
    EXPECT_TRUE(view.createButton->CanInteract());
}

}  // namespace
