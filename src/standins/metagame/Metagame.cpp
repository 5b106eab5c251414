/*
 * Runs the metagame server's work as database transactions. Requests from games arrive in Answer,
 * those from match servers in AnswerRoom, and both go through Change to Store, which lends a
 * Request the database, the lobby and the accounts kept from the previous transaction. Pushes and
 * chat messages wait in that Request until the commit, so players hear only of what was stored.
 * The lobby lives in memory outside the transactions: what a method changes there directly stays
 * changed if a transaction fails.
 */
#include "standins/metagame/Metagame.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "standins/metagame/Features.h"

namespace Stratolance::Local {

Metagame::Metagame(const std::filesystem::path& database, std::string_view profile, const ServerLimits& limits,
                   const std::filesystem::path& shutOut, Database::Damage damage)
    : budget(limits, &SteadyUnixNow), shutOut(shutOut), content(profile), file(database), database(database, damage) {
    WarnOfUnknownBans();
    Store(NoteFirstStart);
}

void Metagame::Change(const std::function<void(Request& request)>& change) {
    try {
        Store(change);
    } catch (const DatabaseUnavailable& error) {
        // Only the first of several failures in a row is logged, but each one reaches the caller.
        // Store resets the flag after the next commit that had changes.
        if (!std::exchange(isStuck, true)) {
            Engine::Log(Engine::LogLevel::Error, file.string() + ": " + error.what() +
                                                     ". Until changes can be stored again, players have to wait.");
        }
        throw;
    }
}

void Metagame::Store(const std::function<void(Request& request)>& change) {
    Database::Transaction transaction(database);
    // Takes the kept accounts out of the member. If something below throws, lastAccounts stays
    // empty, so the next transaction can't get accounts with changes that were rolled back.
    Request request(content, database, lobby, budget, shutOut, std::exchange(lastAccounts, {}));
    const int64_t changesBefore = database.Changes();
    change(request);
    // Has to come before the second look at the counter, which would otherwise miss changes that
    // are still held in the accounts.
    request.Save();
    const bool hasChanges = database.Changes() != changesBefore;
    if (hasChanges) {
        for (const std::string& playerId : request.AccountsInUse()) TellPartyOfLooks(request, playerId);
    }
    transaction.Commit();
    // Without changes, a commit succeeds on a full disk, too.
    if (hasChanges && std::exchange(isStuck, false)) {
        Engine::Log(Engine::LogLevel::Info, file.string() + ": changes can be stored again");
    }
    // Nothing may go out before the commit: if it fails, this part is skipped, and players don't
    // get news of changes that were undone.
    request.Keep();
    request.SendPushes(push);
    request.SendChat(say, renameChatRoom);
    lastAccounts = request.TakeAccounts();
}

/// Counts the database's growth against the allowance of the player, and then against that of their address. Throws a
/// Refusal if both are used up. So nobody gets more space with many accounts, and friends who share an address still
/// have their own.
void Metagame::PayForStorage(Request& request, const std::string& playerId, int64_t sizeBefore) {
    const int64_t growth = database.Size() - sizeBefore;
    // If the size went from 40960 to 49152 bytes, 8192 are asked of the player's allowance, and of
    // the address only if that one refuses. A size that stayed equal or shrank costs nothing.
    if (growth <= 0 || request.budget.Allows(&ServerLimits::storage, playerId, double(growth))) return;
    const std::string& address = request.address;
    if (!address.empty() && request.budget.Allows(&ServerLimits::storageOfAddress, address, double(growth))) return;
    throw Refusal(Codes::BadRequest, "The player has used up their storage on the server");
}

Quenza::QuenzaServerReply Metagame::Answer(std::string& playerId, const Quenza::QuenzaServerRequest& sent,
                                           const std::string& address, const std::string& host) {
    constexpr size_t LongestKey = 64;
    try {
        if (sent.key.size() > LongestKey) throw Refusal(Codes::BadRequest, "The request's key is too long");
        // During a match against bots, games only ask for respawns. After any other request, the player has left it.
        const auto match = lobby.localMatches.find(playerId);
        if (match != lobby.localMatches.end() && !sent.route.ends_with(".instantRespawn")) match->second.overBy = 0;
        // A copy, because a login changes the player before it is certain that the transaction can
        // be stored.
        std::string body, player = playerId;
        Change([&](Request& request) {
            request.address = address;
            request.host = host;
            const int64_t sizeBefore = database.Size();
            if (!player.empty() && !sent.key.empty()) {
                auto rows = database.Run("SELECT body FROM reply WHERE player = ? AND key = ?", player, sent.key);
                // A repeated request ends here, before its route could apply the changes a second
                // time. The comma only lets the assignment share a line with the return from a
                // void function.
                if (rows.Next()) return body = rows.Text(0), void();
            }
            const int64_t changesBefore = database.Changes();
            if (Account* account = player.empty() ? nullptr : request.Find(player)) {
                account->CatchUp();
                request.LogIn(*account);
            }
            body = routes.Answer(request, sent);
            request.Save();
            if (request.HasPlayer()) player = request.Player().Id();
            // Without a login before, nobody pays for the storage. Games send their logins without a key.
            const bool mayComeAgain = !playerId.empty() && player == playerId && !sent.key.empty();
            // A reply without changes isn't stored, because a repetition can simply be answered
            // anew. The count began before CatchUp and LogIn, so their changes matter, too.
            if (mayComeAgain && !request.hasSecretReply && database.Changes() != changesBefore) {
                database.Run("INSERT INTO reply(player, key, body, at) VALUES(?, ?, ?, ?)", player, sent.key, body,
                             UnixNow());
            }
            // Charges the player from before the request. It follows the insertion of the reply,
            // so that this row is paid for, too.
            if (!playerId.empty()) PayForStorage(request, playerId, sizeBefore);
        });
        playerId = std::move(player);  // not before all changes are stored
        if (!playerId.empty()) {
            lobby.present[playerId] = address;
            lobby.hosts[playerId] = host;
        }
        return {std::move(body), {}};
    } catch (const Refusal& refusal) {
        return {{}, Quenza::QuenzaError{refusal.code, refusal.what(), refusal.facts}};
    } catch (const DatabaseReplaced& error) {
        return {{}, Quenza::QuenzaError{Codes::Maintenance, error.what(), {{"problem", "replaced"}}}};
    } catch (const DatabaseUnavailable& error) {
        return {{}, Quenza::QuenzaError{Codes::Maintenance, error.what(), {}}};
    }
}

void Metagame::Leave(const std::string& playerId) {
    lobby.present.erase(playerId);
    lobby.hosts.erase(playerId);
    lobby.chatPasswords.erase(playerId);
    lobby.StopSearch(playerId);
    lobby.localMatches.erase(playerId);
    if (!lobby.PartyOf(playerId)) return;
    // Written outside the transaction, so the absence is noted even if storing fails.
    lobby.missing[playerId] = SteadyUnixNow();
    Change([&](Request& request) { MissInParty(request, playerId); });
}

void Metagame::Return(const std::string& playerId) {
    Change([&](Request& request) {
        ReturnToParty(request, playerId);
        TellOfClan(request, playerId);
        CallToMatch(request, playerId);
    });
}

void Metagame::Update() {
    content.KeepCalendar();
    // These conditions look only at the lobby, so no transaction is opened while nothing is due.
    // Each step has its own transaction: if a later one fails, the earlier ones stay stored.
    if (HasMissedLongEnough(lobby)) Change(StopMissing);
    if (HasTakenOff(lobby)) Change(TakeFuelOfThoseInTheAir);
    if (HasWaitedLongEnough(lobby)) Change(StopWaiting);
}

void Metagame::LogAccounts() {
    auto rows = database.Run("SELECT COUNT(*) FROM account WHERE token IS NOT NULL");
    const int64_t count = rows.Next() ? rows.Number(0) : 0;
    Engine::Log(Engine::LogLevel::Info, count == 0   ? "There are no accounts yet"
                                        : count == 1 ? "One player has an account"
                                                     : std::to_string(count) + " players have an account");
}

bool Metagame::RefreshShutOut() {
    if (!shutOut.Refresh()) return false;
    WarnOfUnknownBans();
    return true;
}

bool Metagame::IsPlayer(const std::string& id) {
    // Compares only as many characters as were given: "a1b2" finds an account whose id begins with
    // a1b2. Only the given text is turned into lower case, so this relies on ids being stored that
    // way.
    return database.Run("SELECT 1 FROM account WHERE substr(id, 1, length(?1)) = ?1", Engine::ToLower(id)).Next();
}

void Metagame::WarnOfUnknownBans() {
    shutOut.WarnOfUnknownIds([this](const std::string& id) { return IsPlayer(id); });
}

bool Metagame::TakeNoteOfChatBan(const std::string& playerId, const std::string& address) {
    bool isOther = false;
    Change([&](Request& request) {
        request.address = address;
        Account* player = request.Find(playerId);
        isOther = player && Local::TakeNoteOfChatBan(request, *player);
    });
    return isOther;
}

void Metagame::EndRoom(const std::string& matchId) {
    if (lobby.matches.contains(matchId)) Change([&](Request& request) { CallOffMatch(request, matchId); });
}

std::string Metagame::AnswerRoom(const std::string& matchId, const std::string& method, const std::string& bytes) {
    std::string reply;
    try {
        // The reply is returned only after the commit, so a match server gets no answer for
        // changes that weren't kept.
        Change([&](Request& request) { reply = Local::AnswerRoom(request, matchId, method, bytes); });
    } catch (const DatabaseUnavailable&) {
        throw;  // Change has logged it
    } catch (const DatabaseError& error) {
        Engine::Log(Engine::LogLevel::Error,
                    "The match " + matchId + " gets no answer to " + method + " yet: " + error.what());
        throw;
    }
    return reply;
}

void Metagame::AddPurchase(const std::string& playerId, const std::string& sku, const std::string& transactionId) {
    Change([&](Request& request) { Local::AddPurchase(request, playerId, sku, transactionId); });
}

}  // namespace Stratolance::Local
