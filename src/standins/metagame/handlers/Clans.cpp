/*
 * Answers the game's clan requests: founding, editing, finding, joining, leaving and running
 * clans, plus the clan leaderboard. A handler loads a StoredClan by id, checks the request against
 * the configs and the caller's role, changes the entry in memory, saves it and then pushes the new
 * state to members. Changes that need a rank inside the clan share one template, which checks the
 * role and does the saving, so those handlers supply only the change itself. The player's own clan
 * id links an account to its clan, so an account must leave one clan before it is added to
 * another. The routes registered at the end connect request names to these handlers.
 */
#include "standins/metagame/Clans.h"

#include <functional>
#include <map>

#include "data/economy/PurchasableData.h"
#include "data/progress/LeaderboardData.h"
#include "data/progress/RankData.h"
#include "data/social/ClanData.h"
#include "data/social/TextLengths.h"
#include "engine/base/Text.h"
#include "engine/base/Uuid.h"
#include "engine/world/World.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/social/approve_clan_member_application.pb.h"
#include "protocol/social/cancel_join_clan.pb.h"
#include "protocol/social/clan_leaderboard.pb.h"
#include "protocol/social/create_clan.pb.h"
#include "protocol/social/demote_clan_member.pb.h"
#include "protocol/social/deny_clan_member_application.pb.h"
#include "protocol/social/get_clan.pb.h"
#include "protocol/social/join_clan.pb.h"
#include "protocol/social/kick_member.pb.h"
#include "protocol/social/promote_clan_member.pb.h"
#include "protocol/social/search_clan.pb.h"
#include "protocol/social/update_clan.pb.h"
#include "standins/metagame/Boards.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/NeighbourClans.h"
#include "standins/metagame/PlayerTexts.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

/// True if the game offers the language and the badge is valid. A clan may keep its own badge even if it isn't valid.
template <class Args>
bool IsValid(const Request& request, const Args& args, const protos::ClanBadge& own = {}) {
    // An empty language passes, so a clan doesn't have to name one.
    const auto& languages = request.content.configs.Clans().Languages();
    const bool speaks = args.language().empty() ||
                        std::ranges::find(languages, args.language(), &LanguageConfig::value) != languages.end();
    // Without a badge, the game makes one from the clan's id.
    const bool hasNewBadge = args.has_badge() && args.badge().ByteSizeLong() > 0 && !Protocol::Equal(args.badge(), own);
    // A badge message that is present but has no content counts as no badge and passes. An
    // unchanged badge passes too, so an update that sends the current one back isn't refused for
    // it.
    return speaks && (!hasNewBadge || IsBadge(args.badge()));
}

// The ids are copied out first, so the query is finished before callers load clans one by one, and
// they can reorder the list freely.
std::vector<std::string> AllClanIds(Request& request) {
    std::vector<std::string> ids;
    for (auto rows = request.database.Run("SELECT id FROM clan"); rows.Next();) ids.push_back(rows.Text(0));
    return ids;
}

/// Returns the id of another clan with this name. Empty if there is none.
std::string FindNamesake(Request& request, const std::string& name, const std::string& ownId = {}) {
    // Loads clans one after another until a name matches, so a search without a match costs a load
    // per clan.
    for (auto& id : AllClanIds(request)) {
        // Case doesn't count: "Wolves" and "WOLVES" are the same name. Passing the clan's own id
        // lets it keep its name or change only the case.
        if (id != ownId && Engine::ToLower(StoredClan(request, id).Clan().name()) == Engine::ToLower(name)) return id;
    }
    return {};
}

// Ends the wars while the clan still has its members, then empties it. The caller doesn't need to
// save afterwards.
void Dissolve(Request& request, StoredClan& clan) {
    EndClanWars(request, clan);
    while (!clan.Clan().members().empty()) clan.RemoveMember(std::string(clan.Clan().members(0).player_id()));
    // The loop above passes a copy of the id because removing the member would destroy the string
    // that the reference points to. It takes the first member each time until the list is empty.
    clan.Save();
}

// The first failed check decides the error, because later ones run only while the error is empty.
// Nothing is paid or stored until all have passed.
protos::CreateClanResponse CreateClan(Request& request, const protos::CreateClanArgs& args) {
    Account& player = request.Player();
    const RemoteConfigCollection& configs = request.content.configs;
    // May be null if the configs hold no such product. Founding a clan is free then.
    const Product* price = configs.Purchasables().GetProductById("clan.create");
    protos::CreateClanResponse reply;
    const char* error = CheckName(args.name(), TextLengths::MaxClanName);
    if (!*error) error = CheckTag(args.tag());
    if (!*error) error = CheckDescription(args.description());
    if (!*error && !IsValid(request, args)) error = Codes::BadRequest;
    // The minimum itself is enough: with a minimum index of 3, a player at index 3 may found a
    // clan and one at index 2 may not.
    if (!*error && configs.Ranks().GetIndexByXP(player.XP()) < configs.Clans().CreateClanConfig().minRankIndex) {
        error = Codes::NotEnoughRank;
    }
    if (!*error && price && !player.CanPay(price->price)) {
        error = Codes::NotEnoughCurrency;
    }
    // Reads all clans, so that comes last.
    StoredClan namesake(request, *error ? "" : FindNamesake(request, args.name()));
    // An abandoned namesake is no obstacle. It is dissolved further down, once the new clan is
    // certain to be founded.
    if (namesake && !namesake.IsAbandoned()) error = Codes::ClanDuplicateName;
    if (!*error && !player.player.clan_id().empty()) error = Codes::BadRequest;
    reply.set_error_code(error);
    if (*error) return reply;

    // Affordability was checked above, and no later step refuses the request, so the player
    // doesn't pay for a clan that isn't created.
    if (price) player.Pay(price->price);
    if (namesake) Dissolve(request, namesake);
    localserver::ClanRecord record;
    protos::Clan& clan = *record.mutable_clan();
    std::string id = Engine::NewUuid();
    // A UUID has 36 characters, four of them hyphens, which leaves 32.
    std::erase(id, '-');  // the game makes badges from 32 digits
    clan.set_id(id);
    clan.set_name(args.name());
    clan.set_tag(args.tag());
    clan.set_description(args.description());
    clan.set_auto_join(args.auto_join());
    clan.set_allow_application(args.allow_application());
    clan.set_language(args.language());
    clan.set_created_at(UnixNow());
    clan.set_league("bronze");
    if (args.has_badge()) *clan.mutable_badge() = args.badge();
    // The record moves into the entry here, so the clan reference above must not be used any more.
    // From now on, changes go through the entry.
    StoredClan entry(request, std::move(record));
    // The founder gets the owner's role at once. This has to come before the save, so that the
    // clan is stored with its owner.
    entry.AddMember(player, entry.OwnerRole());
    VisitClan(request, entry);
    entry.Save();
    *reply.mutable_clan() = entry.DescribeFor(player.Id());
    return reply;
}

/// Returns -1 if the player isn't a member.
int RoleOf(StoredClan& clan, const std::string& playerId) {
    // The -1 is below every real role index, so a comparison such as "role >= 1" also turns away
    // players who aren't members.
    const protos::ClanMember* member = clan.FindMember(playerId);
    return member ? member->role_index() : -1;
}

protos::UpdateClanResponse UpdateClan(Request& request, const protos::UpdateClanArgs& args) {
    StoredClan entry(request, request.Player().player.clan_id());
    // The entry is tested first, so a player without a clan is refused before any role is looked
    // up. Unlike a bad name or description, this ends the request with an exception instead of an
    // error code in the reply.
    if (!entry || RoleOf(entry, request.Player().Id()) < entry.OwnerRole()) {
        throw Refusal(Codes::BadRequest, "The player owns no clan");
    }
    protos::UpdateClanResponse reply;
    const char* error = CheckName(args.name(), TextLengths::MaxClanName);
    // Here an abandoned namesake blocks the name too, while founding a clan would replace it. The
    // clan's own id is left out of the search, or no clan could save its settings without renaming
    // itself.
    if (!*error && !FindNamesake(request, args.name(), entry.Clan().id()).empty()) error = Codes::NameNotAllowed;
    if (!*error) error = CheckDescription(args.description());
    if (!*error && !IsValid(request, args, entry.Clan().badge())) error = Codes::BadRequest;
    // The game takes other error codes for success.
    reply.set_error_code(*error && error != Codes::DescriptionNotAllowed ? Codes::NameNotAllowed : error);
    // After an error the entry stays untouched, so the reply below describes the clan as it is
    // stored.
    if (!*error) {
        request.PayForNews();
        protos::Clan& clan = entry.Clan();
        clan.set_name(args.name());
        clan.set_description(args.description());
        clan.set_auto_join(args.auto_join());
        clan.set_allow_application(args.allow_application());
        clan.set_language(args.language());
        // An update without a badge keeps the current one. An empty badge replaces it, which
        // brings back the one the game makes from the id.
        if (args.has_badge()) *clan.mutable_badge() = args.badge();
        entry.Save();
        entry.PushToMembers(request.Player().Id());
    }
    *reply.mutable_clan() = entry.DescribeFor(request.Player().Id());
    return reply;
}

protos::GetClanResponse GetClan(Request& request, const protos::GetClanArgs& args) {
    // An unknown id isn't an error: the entry is false and the reply keeps its empty clan.
    const StoredClan clan(request, args.clan_id());
    protos::GetClanResponse reply;
    reply.mutable_clan();  // games expect a clan, even if it is empty
    if (clan) *reply.mutable_clan() = clan.DescribeFor(request.Player().Id());
    return reply;
}

/// Returns when the clan was founded or began its last war, in Unix seconds. Clans without active members fight no
/// wars.
int64_t LastActive(const localserver::ClanRecord& clan) {
    // A clan founded at 1000 whose war began at 5000 gives 5000. Without wars, the second value is
    // 0 and the founding time wins.
    return std::max(clan.clan().created_at(), clan.wars().empty() ? 0 : clan.wars(0).start());
}

/// Returns the clans whose name or tag contains the text. If there are too many, prefers those in the wanted language,
/// then active ones. Games filter the found clans by language themselves: the player may choose another one later.
protos::SearchClanResponse SearchClan(Request& request, const protos::SearchClanArgs& args) {
    constexpr int Most = 50;
    // Empty input fits every clan, because an empty text is found at the start of any name.
    const std::string wanted = Engine::ToLower(args.input());
    const std::string& language = args.language_filter();
    const bool anyLanguage = language.empty() || language == "any";
    std::vector<std::string> ids = AllClanIds(request);
    // Many clans begin their wars at the same time. So that all of them are found, each search has another order.
    Engine::World::Current().Randoms().Shuffle(ids);
    // The greatest key comes first: (true, 100) goes before (false, 900), so language outweighs
    // activity, and among equals the later time wins. It must be a multimap, as clans with the
    // same key would otherwise push each other out. Those keep the order in which they were added,
    // which is the shuffled one.
    std::multimap<std::pair<bool, int64_t>, std::string, std::greater<>> found;
    for (auto& id : ids) {
        const StoredClan entry(request, id);
        const protos::Clan& clan = entry.record.clan();
        const bool fits = Engine::ToLower(clan.name()).find(wanted) != std::string::npos ||
                          Engine::ToLower(clan.tag()).find(wanted) != std::string::npos;
        const bool speaks = anyLanguage || clan.language() == language;
        if (fits) found.emplace(std::pair(speaks, LastActive(entry.record)), id);
    }
    protos::SearchClanResponse reply;
    // Only the ids were kept, so just the clans that make it into the reply are loaded again and
    // described for the player.
    for (auto& [priority, id] : found) {
        if (reply.clans_size() == Most) break;
        *reply.add_clans() = StoredClan(request, id).DescribeFor(request.Player().Id());
    }
    return reply;
}

// Default arguments have neither text nor language, so this returns the most recently active
// clans.
protos::SearchClanResponse SuggestClans(Request& request, const protos::Response&) {
    return SearchClan(request, {});
}

protos::JoinClanResponse JoinClan(Request& request, const protos::JoinClanArgs& args) {
    Account& player = request.Player();
    StoredClan entry(request, args.clan_id());
    protos::JoinClanResponse reply;
    const ClanData& rules = request.content.configs.Clans();
    // Refuses if the clan doesn't exist, the player already has one or it is full. The success
    // flag stays unset then, and that tells the refusal apart from the answers below.
    if (!entry || !player.player.clan_id().empty() || entry.Clan().members_size() >= rules.MaxMembers()) {
        *reply.mutable_clan() = ClanOf(request, player);  // games take this clan for the player's own
        return reply;
    }
    request.PayForNews();
    if (entry.Clan().auto_join()) {
        // Newcomers start with role 0, the lowest.
        entry.AddMember(player, 0);
        // Has to follow AddMember, so that the newcomer is already in the list when the owner is
        // determined.
        entry.AppointOwner();
        request.SayInChat("clan/" + args.clan_id(), ChatMessageType::ClanMemberJoined, player);
        reply.set_approved(true);
    } else {
        // Removes an earlier application first, so that applying twice leaves one entry instead of
        // two.
        entry.Withdraw(player.Id());
        entry.Clan().add_members_applications()->set_player_id(player.Id());
    }
    entry.Save();
    entry.PushToMembers(player.Id());
    // Success covers both outcomes, a completed join and a filed application. Only the approved
    // flag tells them apart.
    reply.set_success(true);
    *reply.mutable_clan() = entry.DescribeFor(player.Id());
    return reply;
}

protos::JoinClanResponse CancelJoinClan(Request& request, const protos::CancelJoinClanArgs& args) {
    const std::string& playerId = request.Player().Id();
    StoredClan entry(request, args.clan_id());
    protos::JoinClanResponse reply;
    if (!entry) return reply;
    // Without an application there is nothing to save or announce, yet the answer is still a
    // success, so repeating the request does no harm.
    if (entry.Withdraw(playerId)) {
        request.PayForNews();
        entry.Save();
        entry.PushToMembers(playerId);
    }
    reply.set_success(true);
    *reply.mutable_clan() = entry.DescribeFor(playerId);
    return reply;
}

/// Posts in the clan's chat what the player did to another one.
void TellClan(Request& request, StoredClan& clan, ChatMessageType news, const std::string& otherId) {
    // Looks up the member as they are now, so call this after the change: a promotion from 1 to 2
    // then reports role 2.
    const protos::ClanMember* member = clan.FindMember(otherId);
    const auto& roles = request.content.configs.Clans().Roles();
    // Someone who was just removed has no role. The number of roles serves as an index out of
    // range, which turns into an empty key below.
    const size_t role = member ? size_t(member->role_index()) : roles.size();
    request.SayInChat("clan/" + clan.Clan().id(), news, request.Player(), request.Find(otherId),
                      role < roles.size() ? roles[role].key : "");
}

/// Lets the player change their clan if they have at least this role. Changes nothing if they have lost the role
/// meanwhile. Returns the clan's current state, or an empty clan if the player has none.
template <class Reply, class Change>
Reply ChangeClan(Request& request, int role, Change change) {
    const std::string& playerId = request.Player().Id();
    StoredClan clan(request, request.Player().player.clan_id());
    Reply reply;
    reply.mutable_clan();  // games expect a clan, even if it is empty
    // The changes passed in rely on this check and don't repeat it. They may assume that the
    // caller is a member with at least the given role.
    if (clan && RoleOf(clan, playerId) >= role) {
        request.PayForNews();
        // A change that returns early just leaves the clan as it is. Saving, pushing and replying
        // happen in any case.
        change(clan);
        clan.Save();
        clan.PushToMembers(playerId);
    }
    if (clan) *reply.mutable_clan() = clan.DescribeFor(playerId);
    // Games don't read most of these answers, so they would go on showing a change that wasn't made.
    TellOfClan(request, playerId);
    return reply;
}

protos::ApproveClanMemberApplicationResponse ApproveMember(Request& request,
                                                           const protos::ApproveClanMemberApplicationArgs& args) {
    return ChangeClan<protos::ApproveClanMemberApplicationResponse>(request, 1, [&](StoredClan& clan) {
        Account* player = request.Find(args.applicant_player_id());
        // The application may have been withdrawn or denied since the officer's game showed it.
        // Without this check, a player who no longer wants to join could be added.
        if (!player || !clan.HasApplied(player->Id())) return;
        const StoredClan home(request, player->player.clan_id());
        // Another clan accepted the player first, or simulated players stay in theirs because a player has joined it.
        if (home && !home.HasOnlyNeighbours()) {
            // The application can't succeed any more, so it is removed instead of staying in the
            // list. The surrounding template saves that.
            clan.Withdraw(player->Id());
            return;
        }
        const bool isFull = clan.Clan().members_size() >= request.content.configs.Clans().MaxMembers();
        // The application stays in the list, so it can still be approved once there is room.
        if (isFull) return;
        // Must come before AddMember, because it finds the clan to leave through the player's
        // current clan id.
        if (home) LeaveClanAndTell(request, *player);
        clan.AddMember(*player, 0);
        clan.WriteTo(*player, "clanWelcome");
        TellClan(request, clan, ChatMessageType::ClanMemberApproved, player->Id());
    });
}

protos::DenyClanMemberApplicationResponse DenyMember(Request& request,
                                                     const protos::DenyClanMemberApplicationArgs& args) {
    // If the player hasn't applied, there is nothing to withdraw and the clan stays as it was.
    return ChangeClan<protos::DenyClanMemberApplicationResponse>(
        request, 1, [&](StoredClan& clan) { clan.Withdraw(args.applicant_player_id()); });
}

protos::KickMemberResponse KickMember(Request& request, const protos::KickMemberArgs& args) {
    return ChangeClan<protos::KickMemberResponse>(request, 1, [&](StoredClan& clan) {
        const int own = RoleOf(clan, request.Player().Id()), other = RoleOf(clan, args.kicked_player_id());
        // Rejects non-members first, since their -1 is no role that the rules could compare.
        if (other < 0 || !request.content.configs.Clans().CanRoleBanOther(own, other)) return;
        // The account may be missing. The member is removed all the same, only without settling
        // wars or writing to them.
        Account* player = request.Find(args.kicked_player_id());
        // Runs while the player is still a member, in the same order as when someone leaves by
        // choice.
        if (player) SettleClanWarsOfLeaver(request, clan, *player);
        clan.RemoveMember(args.kicked_player_id());
        if (player) clan.WriteTo(*player, "clanKickToast");
        TellClan(request, clan, ChatMessageType::ClanMemberKicked, args.kicked_player_id());
        // The removed player's game gets the clan without the player among its members. That tells it what happened.
        protos::GetClanResponse push;
        *push.mutable_clan() = clan.DescribeFor(args.kicked_player_id());
        request.Push(args.kicked_player_id(), "client.clanHandler.clanStatusUpdate", push);
    });
}

protos::PromoteClanMemberResponse PromoteMember(Request& request, const protos::PromoteClanMemberArgs& args) {
    return ChangeClan<protos::PromoteClanMemberResponse>(request, 1, [&](StoredClan& clan) {
        const ClanData& rules = request.content.configs.Clans();
        const int own = RoleOf(clan, request.Player().Id()), other = RoleOf(clan, args.member_player_id());
        // Promotion stops below the owner: if role 3 is the owner's, 1 can become 2, but 2 can't
        // become 3. This way no clan gets a second owner here.
        if (other < 0 || rules.IsNextRoleOwner(other) || !rules.CanRolePromoteOther(own, other)) return;
        // The member is certain to be found, because a role of at least 0 was read above.
        clan.FindMember(args.member_player_id())->set_role_index(other + 1);
        TellClan(request, clan, ChatMessageType::ClanMemberPromoted, args.member_player_id());
    });
}

protos::DemoteClanMemberResponse DemoteMember(Request& request, const protos::DemoteClanMemberArgs& args) {
    return ChangeClan<protos::DemoteClanMemberResponse>(request, 1, [&](StoredClan& clan) {
        const int own = RoleOf(clan, request.Player().Id()), other = RoleOf(clan, args.member_player_id());
        // Below 1 are both non-members (-1) and the lowest role (0), so the new index can't become
        // negative. A member with role 2 gets role 1.
        if (other < 1 || !request.content.configs.Clans().CanRoleDemoteOther(own, other)) return;
        clan.FindMember(args.member_player_id())->set_role_index(other - 1);
        TellClan(request, clan, ChatMessageType::ClanMemberDemoted, args.member_player_id());
    });
}

protos::Response LeaveClan(Request& request, const protos::Response&) {
    LeaveClanAndTell(request, request.Player());
    return {};
}

// Position and score come from the board, the rest from the stored clan. A missing badge stays
// unset, so the game can make its own from the id.
protos::ClanEntry DescribeClanPlace(Request& request, const BoardPlace& place) {
    const StoredClan entry(request, place.id);
    const protos::Clan& clan = entry.record.clan();
    protos::ClanEntry described;
    described.set_position(place.position);
    described.set_score(place.score);
    described.set_clan_id(place.id);
    described.set_name(clan.name());
    described.set_tag(clan.tag());
    described.set_league(clan.league());
    if (clan.has_badge()) *described.mutable_badge() = clan.badge();
    return described;
}

protos::ClanLeaderboard GetClansLeaderboard(Request& request, const protos::Response&) {
    protos::ClanLeaderboard reply;
    const std::string& own = request.Player().player.clan_id();
    reply.mutable_clan();
    // The player's clan is looked up separately, so its place is shown even if it is too low for
    // the list of leaders. Without a clan, the field is present but empty.
    if (!own.empty()) *reply.mutable_clan() = DescribeClanPlace(request, Boards::PlaceOf(request, Boards::Honor, own));
    for (auto& place : Boards::Top(request, Boards::Honor, request.content.configs.Leaderboard().LeaderboardSize())) {
        *reply.add_leaders() = DescribeClanPlace(request, place);
    }
    return reply;
}

}  // namespace

std::string ClanTagOf(Request& request, const Account& player) {
    // Returns a copy, which is necessary because the loaded clan lives only until the end of this
    // statement.
    return player.player.clan_id().empty() ? "" : StoredClan(request, player.player.clan_id()).Clan().tag();
}

void LeaveClanAndTell(Request& request, Account& player) {
    StoredClan clan(request, player.player.clan_id());
    if (!clan || RoleOf(clan, player.Id()) < 0) return;  // the player was removed a moment earlier
    // The last member takes the clan along. Dissolving ends its wars and saves, and no one is left
    // to read a chat message or get a push.
    if (clan.Clan().members_size() == 1) return Dissolve(request, clan);
    // Wars are settled before the removal, while the clan still lists the player.
    SettleClanWarsOfLeaver(request, clan, player);
    clan.RemoveMember(player.Id());
    request.SayInChat("clan/" + clan.Clan().id(), ChatMessageType::ClanMemberLeft, player);
    clan.Save();
    // The leaver is no longer in the clan, so there is no acting member to name here.
    clan.PushToMembers({});
}

void KeepClanLed(Request& request, const Account& player) {
    StoredClan clan(request, player.player.clan_id());
    // If no owner had to be appointed, nothing has changed, so saving and pushing are skipped.
    if (!clan || !clan.AppointOwner()) return;
    clan.Save();
    clan.PushToMembers(player.Id());
}

void TellOfClan(Request& request, const std::string& playerId) {
    const Account* player = request.Find(playerId);
    // Without an account there is no clan to look up, so nothing is sent.
    if (!player) return;
    protos::GetClanResponse push;
    *push.mutable_clan() = ClanOf(request, *player);
    request.Push(playerId, "client.clanHandler.clanStatusUpdate", push);
}

// The names are what the game sends, so renaming a handler is harmless but changing a string
// breaks its request. Each handler's own argument type fits the message of its route.
void AddClanRoutes(Routes& routes) {
    routes.Add("clanHandler.createClan", CreateClan);
    routes.Add("clanHandler.updateClan", UpdateClan);
    routes.Add("clanHandler.getClan", GetClan);
    routes.Add("clanHandler.searchClan", SearchClan);
    routes.Add("clanHandler.getClanSuggestions", SuggestClans);
    routes.Add("clanHandler.joinClan", JoinClan);
    routes.Add("clanHandler.cancelJoinClan", CancelJoinClan);
    routes.Add("clanHandler.approveClanMemberApplication", ApproveMember);
    routes.Add("clanHandler.denyClanMemberApplication", DenyMember);
    routes.Add("clanHandler.kickMember", KickMember);
    routes.Add("clanHandler.promoteMember", PromoteMember);
    routes.Add("clanHandler.demoteMember", DemoteMember);
    routes.Add("clanHandler.leaveClan", LeaveClan);
    routes.Add("leaderboardHandler.getClansLeaderboard", GetClansLeaderboard);
}

}  // namespace Stratolance::Local
