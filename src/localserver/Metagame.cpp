/*
 * Answers a request inside one database transaction: it looks for a stored reply, runs the route,
 * saves the changed accounts, commits, and only then sends the pushes. A Refusal skips both the
 * commit and the pushes and becomes an error reply.
 */
#include "localserver/Metagame.h"

namespace Stratolance::Local {

Quenza::QuenzaServerReply Metagame::Answer(std::string& playerId, const Quenza::QuenzaServerRequest& sent) {
    try {
        Database::Transaction transaction(database);
        if (!playerId.empty() && !sent.key.empty()) {
            auto rows = database.Run("SELECT body FROM reply WHERE player = ? AND key = ?", playerId, sent.key);
            if (rows.Next()) return {rows.Text(0), {}};
        }
        const int64_t changesBefore = database.Changes();
        Request request(content, database);
        if (Account* player = playerId.empty() ? nullptr : request.Find(playerId)) {
            player->CatchUp();
            request.LogIn(*player);
        }
        std::string body = routes.Answer(request, sent);
        if (request.HasPlayer()) playerId = request.Player().Id();
        request.Save();
        // Compared after Save, so that writes of accounts count too. A request that wrote nothing
        // isn't stored and simply runs again when it is repeated.
        if (database.Changes() != changesBefore && !playerId.empty() && !sent.key.empty()) {
            database.Run("INSERT INTO reply VALUES(?, ?, ?, ?)", playerId, sent.key, body, UnixNow());
        }
        transaction.Commit();
        request.SendPushes(push);
        return {std::move(body), {}};
    } catch (const Refusal& refusal) {
        return {{}, Quenza::QuenzaError{refusal.code, refusal.what(), {}}};
    }
}

}  // namespace Stratolance::Local
