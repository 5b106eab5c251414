/*
 * Checks small stateless helpers by feeding them literal values and comparing the exact result.
 * Tests whose helpers need the engine create a World first and keep it alive until they end, and
 * the badge test also loads the game's own content. Random helpers are called a few hundred times
 * and the distinct results are gathered in a set.
 */
#include <set>

#include <gtest/gtest.h>

#include "core/utilities/ClanUtils.h"
#include "core/utilities/EnvSceneUtils.h"
#include "core/utilities/InputUtils.h"
#include "core/utilities/LocalizationUtils.h"
#include "core/utilities/MathUtils.h"
#include "core/utilities/ShareSheetUtils.h"
#include "engine/device/Device.h"
#include "engine/ui/text/Text.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"

using namespace Stratolance;
using Engine::Vector3;

TEST(ClanUtils, ShowsPlayerNamesWithTheirClanTags) {
    Engine::World world;
    auto& text = Engine::Entity::Create("name").Add<Engine::Text>();
    // Lays the string out as rich text and counts what is drawn, so markup that is applied adds
    // nothing to the number.
    auto letters = [&](const std::string& shown) {
        text.SetText(shown);
        return text.Layout().LetterCount();
    };
    EXPECT_EQ(ClanUtils::FormatTag(""), "");
    EXPECT_EQ(ClanUtils::FormatTag("ACE"), "[ACE]");
    EXPECT_EQ(ClanUtils::GetNameTagWithDefaultColor("Bob", "", true), "Bob");
    // The icon and colour in the next result are expected only after this call.
    ClanUtils::InitializeUtils(true);
    std::string member = ClanUtils::GetNameTagWithDefaultColor("Bob", "[ACE]", true);
    EXPECT_EQ(member, "<sprite name=\"icon-ace-club-gold\"><color=#FFF6A7>[ACE]</color> Bob");
    // "[ACE] Bob" has 5 + 1 + 3 = 9 letters. The sprite and the colour tags add none.
    EXPECT_EQ(letters(member), 9);
    // Markup in a player's name is shown as text, not applied.
    EXPECT_GT(letters(ClanUtils::GetNameTagWithDefaultColor("<b>Bob</b>", "", false)), 9);
}

TEST(ClanUtils, MakesBadgesFromTheirIds) {
    Engine::World world({.content = "content"});
    ClanBadgeCollection badges;
    Engine::ReadJson(Engine::ContentJson("collections/clanbadges"), badges);
    auto badge = [&](const char* id) {
        protos::ClanBadge made = ClanUtils::GenerateBadgeFromClanId(id, badges);
        return made.shape() + " " + made.symbol() + " " + made.shape_color();
    };
    // The hexadecimal groups are 13, 25 and 2, in the order shape, symbol, colour.
    EXPECT_EQ(badge("0000000d-00000019--00000002"), "shape-2 symbol-2 40BEFF");
    EXPECT_EQ(badge("ffffffff-ffffffff--ffffffff"), "shape-4 symbol-16 40FFDD");  // 2^32 - 1
    // Too short, not hexadecimal, or with minus signs where digits belong: each falls back to the
    // first shape, the first symbol and grey.
    for (const char* unusable : {"", "0000000", "zzzzzzzz-0000 001--x0000001", "-0000001--0000001-0--0000001"}) {
        EXPECT_EQ(badge(unusable), "shape-1 symbol-1 727272") << unusable;
    }
    std::set<std::string> shapes;
    // With four equally likely shapes, 300 draws would miss one with a chance of about 4 *
    // 0.75^300, so a failure is no bad luck.
    for (int i = 0; i < 300; ++i) shapes.insert(ClanUtils::RandomizeBadge(badges).shape());
    EXPECT_EQ(shapes.size(), badges.ShapesArray().size());
}

TEST(EnvSceneUtils, ReturnsNamesAndPicturesOfMaps) {
    Engine::World world;
    // The mode is passed first, but the map comes first in the key.
    EXPECT_EQ(EnvSceneUtils::GetMapTextureKey("payload", "desert"), "MapTexture_desert_payload");
    std::set<std::string> maps;
    for (int i = 0; i < 200; ++i) maps.insert(EnvSceneUtils::GetRandomMapKey());
    EXPECT_EQ(maps, (std::set<std::string>{"archipelago", "desert", "volcano"}));
}

TEST(InputUtils, RemovesInvalidCharactersFromTypedNames) {
    const std::pair<const char*, const char*> names[] = {
        {"  Ace!! Pilot_1 ", "Ace Pilot_1"},
        {"Zoë 雷電 नमस्ते #7.-", "Zoë 雷電 नमस्ते #7.-"},
        {"<b>x</b>", "bxb"},
        {"空\u3000の\u00A0鳥\u3000", "空 の 鳥"},  // the spaces of Japanese and some French keyboards
    };
    for (auto& [typed, clean] : names) EXPECT_EQ(InputUtils::RemoveInvalidCharacters(typed), clean);
    // Unlike RemoveInvalidCharacters, this keeps a space at the end, since the player may still be
    // typing the next word.
    EXPECT_EQ(InputUtils::CleanUnfinishedName("空\u3000", 20), "空 ");
    // The limit counts characters: 空 takes three bytes in UTF-8 and still fits into 1.
    EXPECT_EQ(InputUtils::CleanUnfinishedName("空\u3000", 1), "空");
    // Removes joined emojis, skin tones, flags and keycaps. Other symbols stay.
    EXPECT_EQ(
        InputUtils::WithoutEmojis("a👩🏽‍🚀b🇧🇷c1️⃣d❤️e🏴󠁧󠁢󠁥󠁮󠁧󠁿f1#*+€"),
        "abcdef1#*+€");
    EXPECT_EQ(InputUtils::RemoveAfterMaxSize("abcdef", 4), "abcd");
    EXPECT_EQ(InputUtils::RemoveAfterMaxSize("abc", 4), "abc");
}

TEST(LocalizationUtils, ChoosesSingularOrPlural) {
    EXPECT_EQ(LocalizationUtils::GetKeyPluralized("item", 1), "item_singular");
    EXPECT_EQ(LocalizationUtils::GetKeyPluralized("item", 0), "item");
}

TEST(MathUtils, ProjectsPointsAndScrollsStrips) {
    // The last two points span a line, here y = 1, and the first point drops onto it.
    EXPECT_EQ(GeometryUtils::Project(Vector3(3, 5, 0), Vector3(10, 1, 0), Vector3(0, 1, 0)), Vector3(3, 1, 0));
    // Two equal points span no line, so that point itself is the result instead of a division by
    // zero.
    EXPECT_EQ(GeometryUtils::Project(Vector3(3, 5, 0), Vector3(1, 1, 1), Vector3(1, 1, 1)), Vector3(1, 1, 1));
    // The line goes on beyond its two points, and even a tiny distance between them gives a
    // direction.
    EXPECT_NEAR(GeometryUtils::Project(Vector3(3, 5, 0), Vector3(1e-6f, 0, 0), Vector3()).x, 3, 1e-5f);
    EXPECT_EQ(AnimationUtils::GetContainerScrollPosition(0, 10, 100, 500), 10);
    // 10 - 1000 = -990 would scroll too far, so the result stops at 500 - 1000 - 10 = -510. A
    // position of 200 stays within the limit: 10 - 200 = -190.
    EXPECT_EQ(AnimationUtils::GetContainerScrollPosition(1000, 10, 1000, 500), -510);
    EXPECT_EQ(AnimationUtils::GetContainerScrollPosition(200, 10, 1000, 500), -190);
    // 1e-50 is too small for a float and would round to zero there, while 1e-40f is still a
    // subnormal float other than zero.
    EXPECT_TRUE(MathUtils::IsZero(1e-50));
    EXPECT_FALSE(MathUtils::IsZero(1e-40f));
}

TEST(ShareSheetUtils, SharesAnInvitationToTheParty) {
    Engine::World world;
    std::string link;
    Engine::Device::Current().SetShareSheet([&](const Engine::Device::Invitation& shared) { link = shared.link; });
    ShareSheetUtils::ShareParty("abc123");
    EXPECT_EQ(link, "stratolance://play?team=abc123");
    // Players may paste the bare id, the whole message, the link or a mixture, also with a
    // full-width colon or further link parameters.
    for (const char* pasted :
         {"abc123", " abc123 ", "Join my party! Party: abc123", "パーティー：abc123",
          "Party: abc123 stratolance://play?team=abc123", "stratolance://play?team=abc123&from=chat"}) {
        EXPECT_EQ(ShareSheetUtils::FindPartyId(pasted), "abc123") << pasted;
    }
    EXPECT_EQ(ShareSheetUtils::FindPartyId(" - "), "");
}
