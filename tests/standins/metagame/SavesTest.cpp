/*
 * Opens saved data folders with the current server and checks that nothing in them is lost and
 * that their player can go on. SavesTest runs once for each folder in tests/saves, on a copy, with
 * the clock set relative to the moment of saving. One test compares the stored records with their
 * readable files; the others log in, restart the server and let time pass. AccountFields needs no
 * save: it compares the fields that records can hold now with a list in fields.txt, so that a
 * number never gets a second meaning.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <map>
#include <set>

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "protocol/Reflection.h"
#include "protocol/account_match/match_history.pb.h"
#include "protocol/economy/inbox.pb.h"
#include "protocol/platform/store/get_pending_orders_response.pb.h"
#include "standins/metagame/Clans.h"
#include "standins/metagame/SaveMaker.h"
#include "standins/metagame/Support.h"

namespace Stratolance::Local {
namespace {

const std::filesystem::path Saves = "tests/saves";

/// Opens the data folders of earlier versions with the current one.
class SavesTest : public MetagameTest, public testing::WithParamInterface<std::string> {
protected:
    // Runs after the members below are initialised, so `folder` is already known here.
    SavesTest() { Open(0); }

    /// Restores the folder, and sets the clock to so many days after it was saved.
    void Open(int64_t days) {
        // The server must let go of its database before the folder is deleted.
        metagame.reset();
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        std::filesystem::copy_file(Saves / GetParam() / "metagame_server.sqlite",
                                   database = folder / "accounts.sqlite");
        // Zero days means one hour after the time at which MakeSave stops the clock: 1'709'287'200
        // + 3600.
        now = 1'709'290'800 + days * 86'400;
        StartMetagame();
    }

    static Engine::Json Read(const char* file) {
        return Engine::ParseJson(Engine::ReadFile(Saves / GetParam() / file).value());
    }

    const std::filesystem::path folder = world.Options().data / "save";
    const Engine::Json login = Read("auth.json");
    // Must be declared after `login`, from which it takes its values.
    Client ann{*this, login["Id"], login["SecurityToken"]};
};

/// Lists the values of `before` that are missing or different in `now`.
void FindLost(const Engine::Json& before, const Engine::Json& now, const std::string& path,
              std::vector<std::string>& lost) {
    // Values may be added but not removed. With {"a": 1} before, {"a": 1, "b": 2} reports nothing,
    // while {"b": 2} reports "/a: 1 became null". If the type changed or there are fewer values,
    // the whole value is reported at once.
    if (before.is_structured() && before.type() == now.type() && before.size() <= now.size()) {
        for (auto& [key, value] : before.items()) {
            // For a list, items() gives the positions as keys. They exist in `now` as well,
            // because it isn't shorter.
            const bool isThere = before.is_array() || now.contains(key);
            const Engine::Json& same = !isThere ? Engine::Json() : before.is_array() ? now[std::stoul(key)] : now[key];
            FindLost(value, same, path + "/" + key, lost);
        }
    } else if (before != now) {
        lost.push_back(path + ": " + Engine::JsonText(before) + " became " + Engine::JsonText(now));
    }
}
std::vector<std::string> Lost(const Engine::Json& before, const Protocol::Message& now) {
    std::vector<std::string> lost;
    // Uses the same text form from which the readable files were made, so a difference comes from
    // the data and not from the notation.
    FindLost(before, Engine::ParseJson(Protocol::ToText(now)), "", lost);
    return lost;
}

TEST_P(SavesTest, EveryFieldKeepsItsValue) {
    // Reads the records before any login, which could change them.
    metagame->Change([&](Request& request) {
        const Account* player = request.Find(ann.playerId);
        ASSERT_TRUE(player);
        EXPECT_THAT(Lost(Read("account.json"), player->record), testing::IsEmpty());
        const StoredClan clan(request, player->player.clan_id());
        EXPECT_THAT(Lost(Read("clan.json"), clan.record), testing::IsEmpty());
    });
}

TEST_P(SavesTest, ThePlayerCanContinue) {
    // The second visit follows a restart, so it sees what the first one has stored and not only
    // what was in the save.
    for (int visit = 0; visit < 2; ++visit) {
        const protos::AuthenticateResponse player = ann.LogIn();
        EXPECT_EQ(player.player_name(), "Ann");
        EXPECT_EQ(player.player_hard_currency(), 4321);
        EXPECT_EQ(Protocol::ValueOf(player.player_currencies(), "shards"), 55);
        EXPECT_EQ(player.clan().tag(), "OLD");
        // Ann and Ben are members, but the server may have added others.
        EXPECT_GE(player.clan().members_size(), 2);
        ASSERT_GE(player.decals_size(), 1);
        EXPECT_EQ(player.decals(0).id(), "bullseye");
        const auto letters = ann.Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll").inboxes();
        EXPECT_TRUE(std::ranges::any_of(letters, [](auto& one) { return one.rewards().soft() == 77; }));
        const auto orders = ann.Ask<protos::v1::GetPendingOrdersResponse>("storeHandler.getPendingOrders");
        // Holds on both visits, because listing the orders doesn't claim them.
        EXPECT_EQ(orders.pending_orders_size(), 1) << "what was paid for";
        protos::GetMatchHistoryArgs who;
        who.set_player_id(ann.playerId);
        const auto history = ann.Ask<protos::MatchHistory>("matchHistory.getMatchHistory", who);
        EXPECT_EQ(size_t(history.entries_size()), Read("account.json")["matches"].size());
        StartMetagame();
        now += 3600;
    }
    ann.VisitTheHangar();
}

TEST_P(SavesTest, ThePlayerCanReturnAfterAnyTime) {
    for (const int days : {0, 1, 8, 40, 366, 3000}) {
        SCOPED_TRACE(days);
        // Starts from a fresh copy, so the days don't add up and no login from the previous round
        // remains.
        Open(days);
        EXPECT_EQ(ann.LogIn().player_name(), "Ann");
        ann.VisitTheHangar();
        // Returns once more: in the round for 40 days, this login is 48 days after the save.
        now += 8 * 86'400;
        // Rewards may have come in since, but nothing may be taken away.
        EXPECT_GE(ann.LogIn().player_hard_currency(), 4321);
        ann.VisitTheHangar();
    }
}

std::vector<std::string> AllSaves() {
    std::vector<std::string> names;
    for (auto& entry : std::filesystem::directory_iterator(Saves)) {
        if (entry.is_directory()) names.push_back(entry.path().filename());
    }
    // The file system lists folders in no particular order; sorting keeps the order of the tests
    // stable.
    std::ranges::sort(names);
    return names;
}
INSTANTIATE_TEST_SUITE_P(, SavesTest, testing::ValuesIn(AllSaves()), [](auto& save) {
    std::string name = save.param;
    // GoogleTest allows only letters, digits and underscores in these names.
    std::erase(name, '-');
    return name;
});

/// Not a test: saves a data folder of the current version in tests/saves/next. Rename the folder and commit it with
/// each release.
TEST(SaveOfThisVersion, DISABLED_IsMade) {
    // MakeSave works in the current world, and without a fixture there is none yet.
    Engine::World world{{.content = "content"}};
    MakeSave(Saves / "next");
}

/// Adds a line for each field and enum value that can be stored in messages of this type.
void ListFields(const google::protobuf::Descriptor& type, std::set<const void*>& seen, std::set<std::string>& lines) {
    // All players share these, so accounts don't contain them.
    const std::string name(type.full_name());
    // A type that was seen before is skipped. This also ends the recursion for messages that
    // contain themselves.
    if (name == "protos.ClientConfig" || name == "protos.FeatureToggles" || !seen.insert(&type).second) return;
    for (int f = 0; f < type.field_count(); ++f) {
        const Protocol::FieldDescriptor& field = *type.field(f);
        std::string holds(field.type_name());
        if (field.message_type()) holds = field.message_type()->full_name();
        if (field.enum_type()) holds = field.enum_type()->full_name();
        // A repeated string field `tags` with number 3 in pkg.Team becomes "pkg.Team 3 = list of
        // string tags". A change of the number, type or name therefore makes a different line.
        lines.insert(name + " " + std::to_string(field.number()) + " = " + (field.is_repeated() ? "list of " : "") +
                     holds + " " + std::string(field.name()));
        if (field.message_type()) ListFields(*field.message_type(), seen, lines);
        for (int v = 0; field.enum_type() && v < field.enum_type()->value_count(); ++v) {
            const auto& value = *field.enum_type()->value(v);
            lines.insert(holds + " " + std::to_string(value.number()) + " = " + std::string(value.name()));
        }
    }
}

TEST(AccountFields, KeepTheirNumbersForEver) {
    std::set<std::string> now, listed;
    std::set<const void*> seen;
    ListFields(*localserver::AccountRecord::descriptor(), seen, now);
    ListFields(*localserver::ClanRecord::descriptor(), seen, now);
    std::istringstream file(Engine::ReadFile(Saves / "fields.txt").value());
    for (std::string line; std::getline(file, line);) listed.insert(line);

    const auto* types = google::protobuf::DescriptorPool::generated_pool();
    for (const std::string& line : listed) {
        if (now.contains(line)) continue;
        // The line of a removed field stays in the file, and its number must be reserved.
        const auto* type = types->FindMessageTypeByName(line.substr(0, line.find(' ')));
        // Parses from the space after the type's name: atoi skips that space and stops before the
        // equals sign.
        const int number = std::atoi(line.c_str() + line.find(' '));
        // A field with a new name or type ends up here too, since its old line is gone but its
        // number is still in use. If the message type no longer exists, there is no number to
        // reserve.
        EXPECT_TRUE(!type || type->IsReservedNumber(number)) << "Accounts hold something else there: " << line;
    }
    std::string missing;
    // Collects all new lines before failing, so that they can be copied into the file together.
    for (const std::string& line : now) {
        if (!listed.contains(line)) missing += line + "\n";
    }
    EXPECT_EQ(missing, "") << "Add these lines to tests/saves/fields.txt. Does a field hold a time? Then see "
                              "KeptUpToDate in Features.h.";
}

}  // namespace
}  // namespace Stratolance::Local
