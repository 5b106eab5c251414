/*
 * Makes a data folder whose account and clan have values in nearly all their fields, so that later
 * tests can notice a lost one. MakeSave first lets a real server create two players and a clan,
 * then closes it and works on its database. FillUp finds the gaps in a record by reflection,
 * describes example values as JSON and merges them into the record. ChangeRecord stores the result
 * and also returns it as text for the readable files. Finally, rows that the save doesn't need are
 * deleted, in an order in which each step relies on the one before.
 */
#include "standins/metagame/SaveMaker.h"

#include <concepts>
#include <set>
#include <stdexcept>
#include <string>

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Uuid.h"
#include "engine/world/World.h"
#include "protocol/Reflection.h"
#include "protocol/platform/login/create_account_args.pb.h"
#include "protocol/platform/login/create_account_response.pb.h"
#include "protocol/social/create_clan.pb.h"
#include "protocol/social/join_clan.pb.h"
#include "standins/metagame/Metagame.h"

namespace Stratolance::Local {
namespace {

using Protocol::FieldDescriptor;

constexpr int64_t Now = 1'709'287'200;  // 2024-03-01, 10:00

/// Fields that accounts don't store, or with which the player couldn't play.
const std::set<std::string, std::less<>> LeftEmpty{
    "protos.AuthenticateResponse.clan",
    "protos.AuthenticateResponse.clan_war_info",
    "protos.AuthenticateResponse.feature_toggles",
    "protos.AuthenticateResponse.client_config",
    "protos.AuthenticateResponse.server_data",
    "protos.AuthenticateResponse.banned_from_chat_until_unix",
    "protos.StratoConquestTowerSummary.configs",
    "localserver.AccountRecord.disabled",
    "localserver.AccountRecord.arms_race_ahead",
};

/// Realistic values for fields in which an example would be refused or expire at once.
constexpr const char* Possessions = R"({
    "player": {
        "playerName": "Ann", "playerHardCurrency": 4321, "playerSoftCurrency": 987654, "playerXp": 100000,
        "wins": 12, "losses": 7, "playerCurrencies": {"shards": 55}, "divAduzPassUntil": 1709887200,
        "decals": [{"id": "bullseye", "effectTime": 864000, "createdAtUnix": 1709287000}],
        "pendingDeliveries": [{"itemId": "box", "deliverTime": 86400, "createdAtUnix": 1709287000, "itemType": "Lootbox"}]
    },
    "inbox": {"inboxes": [{
        "inboxId": "letter", "title": "inboxWelcomeTitle", "message": "inboxWelcomeText", "messageType": "personal",
        "createdAt": 1709287000, "expiresAt": 1710887000, "claimedAt": -62135596800, "rewards": {"soft": 77}
    }]},
    "paidMatches": ["MGY4ZmFkNWItZDljYi00NjlmLWExNjUtNzA4Njc3Mjg5NTBl"]
})";

// This and ExampleFor call each other to descend into nested messages.
Engine::Json ExamplesFor(const Protocol::Message& message);

/// Returns an example value by which the field can be recognised.
Engine::Json ExampleFor(const FieldDescriptor& field) {
    const std::string name(field.json_name());
    // Recognises times by the end of the name, as in "createdAtUnix". Only numbers use this; a
    // text field with such a name still gets its name as value.
    const bool isMoment = name.ends_with("At") || name.ends_with("Unix") || name.ends_with("een");
    switch (field.cpp_type()) {
        case FieldDescriptor::CPPTYPE_MESSAGE:
            if (field.message_type()->full_name() == "google.protobuf.Timestamp") return "2024-03-01T10:00:00Z";
            // The prototype is an empty message, so all its fields count as missing and get
            // examples, except those in LeftEmpty.
            return ExamplesFor(
                *google::protobuf::MessageFactory::generated_factory()->GetPrototype(field.message_type()));
        case FieldDescriptor::CPPTYPE_STRING:
            if (field.full_name() == "protos.Lootbox.quality") return "Silver";  // the server refuses unknown ones
            // Bytes are written as Base64 in JSON, so the field's name wouldn't do for them.
            return field.type() == FieldDescriptor::TYPE_BYTES ? "e30=" : name;
        case FieldDescriptor::CPPTYPE_BOOL:
            return true;
        case FieldDescriptor::CPPTYPE_ENUM:
            return 1;
        default:
            // One more than the field's number, so field 1 gets 2 and field 7 gets 8. The value is
            // never 0, which would look like an empty field, and neighbours differ.
            return isMoment ? Now : field.number() + 1;
    }
}

/// Returns example values for all fields that the message lacks.
Engine::Json ExamplesFor(const Protocol::Message& message) {
    Engine::Json examples = Engine::Json::object();
    const auto& type = *message.GetDescriptor();
    for (int f = 0; f < type.field_count(); ++f) {
        const FieldDescriptor& field = *type.field(f);
        if (LeftEmpty.contains(field.full_name())) continue;
        const bool isThere = Protocol::CountValues(message, field) > 0;
        // Existing lists and plain values stay as they are. A single message that exists is still
        // searched, because some of its own fields may be empty.
        if (isThere && (field.is_repeated() || !field.message_type())) continue;
        Engine::Json& example = examples[field.json_name()];
        if (Protocol::IsMap(field)) {
            // The key "1" can be read both as text and as a number, so it fits either kind of map.
            // Field 2 of a map's entry is its value.
            example["1"] = ExampleFor(*field.message_type()->FindFieldByNumber(2));
        } else if (field.is_repeated()) {
            example.push_back(ExampleFor(field));
        } else {
            example = isThere ? ExamplesFor(message.GetReflection()->GetMessage(message, &field)) : ExampleFor(field);
        }
    }
    return examples;
}

void Add(const std::string& json, Protocol::Message& message) {
    // Merges into what the message already has. That is why ExamplesFor must leave out lists with
    // values: their entries would be added once more.
    if (!Protocol::FromJson(json, message, Protocol::UnknownMembers::Ignore)) {
        throw std::runtime_error("The record can't take " + json);
    }
}

/// Changes a record in the database, and returns it as JSON.
template <class Record, class Change>
std::string ChangeRecord(Database& database, const std::string& id, Change change) {
    constexpr bool isClan = std::same_as<Record, localserver::ClanRecord>;
    Record record;
    {
        // The braces end the query before the same row is written below.
        auto rows = database.Run(
            isClan ? "SELECT record FROM clan WHERE id = ?" : "SELECT record FROM account WHERE id = ?", id);
        // A missing row and one that can't be decoded are treated alike. Nothing has been written
        // by then.
        if (!rows.Next() || !Protocol::Decode(rows.Text(0), record)) throw std::runtime_error("There is no " + id);
    }
    change(record);
    database.Run(isClan ? "UPDATE clan SET record = ? WHERE id = ?" : "UPDATE account SET record = ? WHERE id = ?",
                 Protocol::Encode(record), id);
    return Engine::IndentedJsonText(Engine::ParseJson(Protocol::ToText(record))) + "\n";
}

template <class Reply, class Args>
Reply Ask(Metagame& metagame, std::string& playerId, const std::string& route, const Args& args) {
    // The server fills in `playerId` when an account is created. In later requests, it tells who
    // is asking.
    const auto reply = metagame.Answer(playerId, {"metagame." + route, Protocol::Encode(args), false, {}});
    if (reply.error) throw std::runtime_error(route + ": " + reply.error->msg);
    return Protocol::Decode<Reply>(reply.body).value();
}

}  // namespace

void FillUp(Protocol::Message& message) {
    Add(ExamplesFor(message).dump(), message);
}

void MakeSave(const std::filesystem::path& folder) {
    Engine::World& world = Engine::World::Current();
    // Stops the clock, so that times set by the server agree with those in Possessions and in the
    // examples.
    world.Time().SetWallClock([] { return Engine::DateTime::FromUnixSeconds(Now); });
    std::filesystem::create_directories(folder);
    const auto file = folder / "metagame_server.sqlite";
    std::string ann, ben, token;
    protos::Clan clan;
    {
        // The server lives only within this block. The example values are added after it has
        // closed, so it never acts on them.
        Metagame metagame(file);
        const protos::login::CreateAccountArgs newcomer;
        const char* create = "authenticationHandler.createAccount";
        token = Ask<protos::login::CreateAccountResponse>(metagame, ann, create, newcomer).security_token();
        Ask<protos::login::CreateAccountResponse>(metagame, ben, create, newcomer);
        Database database(file);
        ChangeRecord<localserver::AccountRecord>(database, ann, [](auto& record) { Add(Possessions, record); });
        protos::CreateClanArgs founded;
        founded.set_name("Old Eagles");
        founded.set_tag("OLD");
        // Lets Ben join with a single request, without Ann having to approve it.
        founded.set_auto_join(true);
        clan = Ask<protos::CreateClanResponse>(metagame, ann, "clanHandler.createClan", founded).clan();
        protos::JoinClanArgs join;
        join.set_clan_id(clan.id());
        Ask<protos::JoinClanResponse>(metagame, ben, "clanHandler.joinClan", join);
    }
    Database database(file);
    // The file gets the text of exactly the record that was stored, so the two can be compared
    // field by field later.
    Engine::ReplaceFile(folder / "account.json", ChangeRecord<localserver::AccountRecord>(database, ann, FillUp));
    Engine::ReplaceFile(folder / "clan.json", ChangeRecord<localserver::ClanRecord>(database, clan.id(), FillUp));
    Engine::ReplaceFile(folder / "auth.json",
                        Engine::JsonText(Engine::Json{{"Id", ann}, {"SecurityToken", token}}) + "\n");
    // An order that was paid for but not claimed, which the player must still find after loading
    // the save.
    database.Run("INSERT INTO purchase(id, player, sku, claimed) VALUES('order', ?, 'hardpack1', 0)", ann);
    database.Run("DELETE FROM reply");
    // The server creates its own clans again, and a few simulated players are enough.
    database.Run("DELETE FROM clan WHERE id != ?", clan.id());
    // Players without a login stay only if the clan's record mentions them. The subquery reads a
    // single record, so the other clans must be gone already.
    database.Run("DELETE FROM account WHERE token IS NULL AND NOT instr((SELECT record FROM clan), id)");
    // Scores whose id has the length of a UUID belong to accounts here, so this has to follow the
    // deletion of accounts. Other scores stay.
    database.Run("DELETE FROM score WHERE length(id) = 36 AND id NOT IN (SELECT id FROM account)");
    // Leaves everything in a single file, without a journal beside it.
    database.Run("PRAGMA journal_mode = DELETE").Next();
    // Deleted rows leave unused space in the file; this gives it back.
    database.Run("VACUUM");
}

}  // namespace Stratolance::Local
