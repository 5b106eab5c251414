/*
 * Checks the popups in which players change their name or their flag: what can be typed, when a
 * request goes out and when the cached player changes. Text goes in through the input field,
 * buttons are clicked, and client.Routes() tells what was sent. A player without an earlier name
 * sends the new one directly, while after two updates of the name it has to be bought. A name is
 * taken over only when the server accepts it, but a flag at once.
 */
#include <gmock/gmock.h>

#include "core/preferences/EnvPlayerPrefs.h"
#include "data/economy/PurchasableData.h"
#include "protocol/account_match/change_flag.pb.h"
#include "protocol/account_match/change_name.pb.h"
#include "screens/ScreenTest.h"
#include "screens/profile/ChangeFlagViewController.h"
#include "screens/profile/ChangeNameViewController.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class ProfileChangesTest : public ScreenTest {
protected:
    ChangeNameView& OpenNames() {
        wireframe.PresentViewController(factory.CreateChangeNameViewController());
        Run(40);
        return *world.FindFirst<ChangeNameView>();
    }
};

TEST_F(ProfileChangesTest, InvalidCharactersAreRemovedWhileTyping) {
    caches.player->UpdatePlayerName("Falcon");
    ChangeNameView& view = OpenNames();
    // Each row holds the typed text, what the field keeps of it and whether it can be submitted.
    // "Falcon" is refused because it is the current name. "  ab  " keeps one space at the end,
    // which makes three characters, but is still as short as "ab". The last row is cut from 20
    // letters to 12.
    const struct {
        const char *typed, *shown;
        bool accepted;
    } cases[] = {{"ab", "ab", false},
                 {"abc", "abc", true},
                 {"Falcon", "Falcon", false},
                 {"Red ", "Red ", true},
                 {"R!e?d_#1", "Red_#1", true},
                 {"  ab  ", "ab ", false},
                 {"abcdefghijklmnopqrst", "abcdefghijkl", true}};
    for (auto& one : cases) {
        view.inputField->SetText(one.typed);
        EXPECT_EQ(view.inputField->GetText(), one.shown);
        EXPECT_EQ(view.submitButton->Interactable(), one.accepted) << one.typed;
    }
    view.inputField->SetText("ab");
    // Enter takes the focus away before it submits. As "ab" is too short to be sent, the field has
    // to take the focus back.
    Engine::InterfaceInput::Of(world).Select(nullptr);  // as Enter does
    view.inputField->OnSubmit("ab");
    EXPECT_TRUE(view.inputField->IsFocused()) << "the player goes on typing";
}

TEST_F(ProfileChangesTest, TheFirstNameIsSentAtOnceAndCanBeCorrectedIfRefused) {
    ChangeNameView& view = OpenNames();
    view.inputField->SetText("Rude");
    view.submitButton->Click();
    Run(2);
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.playerHandler.changeName"));
    // The player could order the name twice if the popup closed before the answer.
    wireframe.TopMostViewController()->OnAppBackKeyPressed();
    Run(40);
    // The back key has left the popup open, but nothing can be sent until the answer arrives.
    EXPECT_FALSE(view.submitButton->CanInteract());
    protos::ChangeNameResponse refusal;
    refusal.set_error_code("QV-MOD-000");
    client.Answer(refusal);
    Run(40);
    EXPECT_TRUE(world.FindFirst<GenericPopupView>());
    // After the refusal the same popup can be used again, with the cached name unchanged.
    EXPECT_TRUE(view.submitButton->Interactable());
    EXPECT_NE(caches.player->Name(), "Rude");
}

TEST_F(ProfileChangesTest, LaterNamesCostMoneyAndNeedConfirmation) {
    EnvPlayerPrefs::HasShownChangeName = true;
    for (const char* name : {"First", "Second"}) caches.player->UpdatePlayerName(name);
    // Exactly the price and 50 more, so the 50 left at the end show that the price was taken once.
    caches.player->UpdatePlayerHardCurrency(configs.Purchasables().GetProductById("name.change")->price.hard + 50);
    ChangeNameView& view = OpenNames();
    view.inputField->SetText("Third");
    view.submitButton->Click();
    Run(40);
    // Nothing may be sent before the player confirms the price in the popup.
    EXPECT_THAT(client.Routes(), IsEmpty());
    ASSERT_TRUE(world.FindFirst<GenericPopupView>());
    Click(*world.FindFirst<GenericPopupView>(), "rightButtonComponent");
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.purchaseHandler.purchaseNameChange"));
    // A response without an error code means that the name was accepted.
    client.Answer(protos::ChangeNameResponse());
    Run(80);
    EXPECT_EQ(caches.player->Name(), "Third");
    EXPECT_EQ(caches.player->HardCurrency(), 50);
    EXPECT_FALSE(world.FindFirst<ChangeNameView>());
}

TEST_F(ProfileChangesTest, ANameThatIsNotForSaleCannotBeOrdered) {
    for (const char* name : {"First", "Second"}) caches.player->UpdatePlayerName(name);
    // Replaces the catalogue, so that "name.change" has no price any more.
    configs.Purchasables().Load(PurchasableItems());
    ChangeNameView& view = OpenNames();
    view.inputField->SetText("Third");
    EXPECT_FALSE(view.submitButton->Interactable());
    // A missing price must not appear as a price of zero on the button.
    EXPECT_EQ(view.submitButton->Caption().find('0'), std::string::npos);
}

TEST_F(ProfileChangesTest, AFlagIsChosenInTheRegionThatWasOpenedLast) {
    wireframe.PresentViewController(factory.CreateChangeFlagViewController());
    Run(40);
    ChangeFlagView& view = *world.FindFirst<ChangeFlagView>();
    // Europe is opened and left first, so that its flags would still be in the list if the second
    // region didn't clear them. The comparison of the counts below would notice.
    view.europe->Click();
    Run(2);
    view.backButton->Click();
    view.unitedStatesCanadaPuertoRico->Click();
    Run(2);
    const auto flags = collections.flags.OfContinent(Continent::UnitedStatesCanadaAndPuertoRico);
    const auto buttons = view.scrollRect->Content()->Owner().GetAllInChildren<FlagButton>();
    ASSERT_EQ(buttons.size(), flags.size());
    buttons.back()->button->Click();
    // The buttons follow the order of the flags, so the last button belongs to the last flag. The
    // cache changes with the click, before any answer.
    EXPECT_EQ(caches.player->CountryCode(), flags.back()->CountryCode());
    Run(60);
    EXPECT_THAT(client.Routes(), ElementsAre("metagame.playerHandler.changeFlag"));
    EXPECT_FALSE(world.FindFirst<ChangeFlagView>());
}

}  // namespace
