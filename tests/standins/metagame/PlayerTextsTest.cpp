/*
 * Checks which names, tags, descriptions, flags and badges are accepted. The first test calls the
 * check functions directly: an empty result means that the text is allowed, otherwise the result
 * is an error code. The second test sends requests through a client to the fixture's server. In
 * between it changes the stored clan without a request, to tell a badge that is new to the clan
 * from one that it already has.
 */
#include "protocol/account_match/change_flag.pb.h"
#include "protocol/account_match/change_name.pb.h"
#include "protocol/account_match/update_onboarding.pb.h"
#include "protocol/social/create_clan.pb.h"
#include "protocol/social/update_clan.pb.h"
#include "standins/metagame/Clans.h"
#include "standins/metagame/PlayerTexts.h"
#include "standins/metagame/Support.h"

namespace Stratolance::Local {
namespace {

TEST(PlayerTexts, ChecksNamesTagsAndDescriptions) {
    for (const char* name : {"Ann", "Red Aces", "a_b#c.d-e", "Жук 7", "Zoë", "नमस्ते"}) {
        EXPECT_STREQ(CheckName(name, 12), "") << name;
    }
    // None of these is refused for its length. Among them are invisible characters, a change of
    // writing direction, control characters, a leading space, a byte that isn't UTF-8, and accents
    // piled up on one letter or on none.
    for (const char* name : {"Ann\u200B", "\u202EnnA", "An\nn", "\x1B[2JAnn", "<b>Ann", " Ann", "Ann\u3164", "Ann\xFF",
                             "\u0301\u0301\u0301\u0301", "...", "ཀ\u0F90\u0F90\u0F90\u0F90\u0F90"}) {
        EXPECT_STREQ(CheckName(name, 12), Codes::NameNotAllowed) << name;
    }
    EXPECT_STREQ(CheckName("   ", 12), Codes::NameCantBeBlank);
    EXPECT_STREQ(CheckName("An", 12), Codes::NameSize);
    EXPECT_STREQ(CheckName("Ann of the North", 12), Codes::NameSize);
    EXPECT_STREQ(CheckTag(""), Codes::TagCantBeBlank);
    EXPECT_STREQ(CheckTag("ACE"), "");
    EXPECT_STREQ(CheckTag(std::string(600'000, 'A')), Codes::NameNotAllowed);
    EXPECT_STREQ(CheckDescription("We fly, \"always\" & everywhere! مرحبا 🛩"), "");
    EXPECT_STREQ(CheckDescription("two\nlines"), Codes::DescriptionNotAllowed);
    // The letters are all permitted, so the length alone causes this refusal.
    EXPECT_STREQ(CheckDescription(std::string(501, 'a')), Codes::DescriptionNotAllowed);
}

using PlayerTextsTest = MetagameTest;

TEST_F(PlayerTextsTest, RefusesUnknownFlagsAndInvalidBadges) {
    Client client = NewPlayer();
    protos::ChangeFlagArgs flag;
    flag.set_country_code(std::string(1000, 'x'));
    EXPECT_NE(client.ErrorOf("playerHandler.changeFlag", flag), "");
    flag.set_country_code("de");
    EXPECT_EQ(client.ErrorOf("playerHandler.changeFlag", flag), "");

    protos::CreateClanArgs clan;
    clan.set_name("Red Aces");
    clan.set_tag("ACE");
    clan.mutable_badge()->set_shape(std::string(1000, 'x'));
    EXPECT_EQ(client.Ask<protos::CreateClanResponse>("clanHandler.createClan", clan).error_code(), Codes::BadRequest);
    clan.mutable_badge()->set_shape("Wolf v2.1");
    clan.mutable_badge()->set_symbol("two swords");
    clan.mutable_badge()->set_shape_color("#ff00aa");
    PrepareFounder(client);
    EXPECT_EQ(client.Ask<protos::CreateClanResponse>("clanHandler.createClan", clan).error_code(), "")
        << "other games have other pictures";
    protos::UpdateClanArgs edited;
    edited.set_name("Red Aces");
    edited.mutable_badge()->set_shape("from earlier content");
    const auto edit = [&] { return client.Ask<protos::UpdateClanResponse>("clanHandler.updateClan", edited); };
    // The clan still has the badge with which it was founded, so this unknown shape counts as a
    // new choice and is refused.
    EXPECT_NE(edit().error_code(), "");
    metagame->Change([&](Request& request) {
        // Writes the shape directly into the record. The same edit then changes nothing about the
        // badge, and must pass.
        StoredClan own(request, request.Find(client.playerId)->player.clan_id());
        *own.Clan().mutable_badge() = edited.badge();
        own.Save();
    });
    EXPECT_EQ(edit().error_code(), "") << "a clan keeps its badge";

    protos::UpdateOnboardingArgs steps;
    for (int i = 0; i < 150; ++i) Protocol::Set(*steps.mutable_onboarding(), "Step" + std::to_string(i), 1);
    EXPECT_EQ(client.ErrorOf("playerHandler.updateOnboarding", steps), "");
    // New keys turn the same entries into 150 further steps. Both requests succeed, but of the 300
    // different keys only 200 are kept.
    for (int i = 0; i < 150; ++i) steps.mutable_onboarding(i)->set_key("Other" + std::to_string(i));
    EXPECT_EQ(client.ErrorOf("playerHandler.updateOnboarding", steps), "");
    EXPECT_EQ(client.LogIn().player_onboarding_size(), 200);
}

}  // namespace
}  // namespace Stratolance::Local
