#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

#include "standins/metagame/Routes.h"

namespace Stratolance::Local {

/// The metagame server without its network: answers requests, and keeps accounts and matches up to date. Use it on the
/// thread of the Engine::World in which it was created.
class Metagame {
public:
    /// An empty path keeps the database in memory. The profile selects the economy, see LocalServerOptions.
    explicit Metagame(const std::filesystem::path& database, std::string_view profile = {},
                      const ServerLimits& limits = {}, const std::filesystem::path& shutOut = {},
                      Database::Damage damage = Database::Damage::StartAnew);

    /// Answers one request. `playerId` is the player who is logged in on the connection. It is empty until a login
    /// request sets it. Changes are stored before this returns. A repeated request, which has the same key, gets the
    /// first reply again. If changes can't be stored for the moment, for example because the disk is full, the error is
    /// Codes::Maintenance. Throws if the database is damaged. `address` is the client's, `host` the name or address by
    /// which it reaches this server.
    Quenza::QuenzaServerReply Answer(std::string& playerId, const Quenza::QuenzaServerRequest& sent,
                                     const std::string& address = {}, const std::string& host = "127.0.0.1");
    /// Call it when the player's connection has ended.
    void Leave(const std::string& playerId);
    /// Call it when the player has logged in on a new connection: sends them what they may have missed.
    void Return(const std::string& playerId);
    /// Copies the player's chat ban from the ban list into their account. Returns true if the ban has changed since
    /// their last login, so that their game doesn't know about it.
    bool TakeNoteOfChatBan(const std::string& playerId, const std::string& address);
    /// Logs how many players have an account.
    void LogAccounts();
    /// Reads the list of banned players again if it has changed, and returns true then. Call it regularly.
    bool RefreshShutOut();
    /// Does everything that is due by now, such as starting matches. Call it regularly.
    void Update();

    /// Answers a request from a match server about its match. Throws if the match or the player is unknown.
    std::string AnswerRoom(const std::string& matchId, const std::string& method, const std::string& bytes);
    /// Call it when a match server has stopped. If the match has no result, the players get their energy back.
    void EndRoom(const std::string& matchId);
    /// Records a payment that a store reported. Throws a Refusal for an unknown player or product.
    void AddPurchase(const std::string& playerId, const std::string& sku, const std::string& transactionId);

    /// Sets how long a request waits if another program has locked the database.
    void SetPatience(std::chrono::milliseconds value) { database.SetPatience(value); }
    /// Lets new players start with the onboarding. By default they have already completed it.
    void IntroduceNewPlayers() { content.newPlayer.clear_player_onboarding(); }

    /// Lets every player change their own account, and log in as any other player.
    void ServeTesters() {
        content.forTesters = true;
        AddTesterRoutes(routes);
    }

    /// Runs changes in one database transaction. If the function throws, none of them is kept. Throws
    /// DatabaseUnavailable if nothing can be stored for the moment. The log says so once, and again when that is over.
    void Change(const std::function<void(Request& request)>& change);

    const ServerContent& Content() const { return content; }
    // In these addresses, ThisServer stands for the one by which the client reaches the server.

    /// Sets the port of the chat that clients receive, in place of the address from the configuration.
    void PointToChat(uint16_t port, const std::string& historyUrl, bool useSsl) {
        content.PointToChat(port, historyUrl, useSsl);
    }
    /// Sets the address at which clients find help and news.
    void PointToHelp(const std::string& url) {
        shutOut.helpUrl = url;
        content.Tell("Community", {{"HelpURL", url}});
    }
    /// Sets the address to which clients report purchases, if the server takes no money.
    void PointToCashier(const std::string& url) { content.Tell("Community", {{"CashierURL", url}}); }

    PushToPlayer push = [](auto&, auto&, auto&) {};
    /// Writes news into a chat room.
    SayInChat say = [](auto&, auto&) {};
    RenameChatRoom renameChatRoom = [](auto&, auto&) {};
    Lobby lobby;
    Budget budget;
    ShutOut shutOut;

private:
    /// Does the work of Change, but doesn't log that nothing can be stored: in the constructor, this error ends the
    /// server.
    void Store(const std::function<void(Request& request)>& change);
    /// Expects the beginning of an id.
    bool IsPlayer(const std::string& id);
    void WarnOfUnknownBans();
    void PayForStorage(Request& request, const std::string& playerId, int64_t sizeBefore);

    ServerContent content;
    const std::filesystem::path file;
    Database database;
    /// True if changes couldn't be stored, and none have been stored since.
    bool isStuck = false;
    Routes routes;
    LoadedAccounts lastAccounts;
};

}  // namespace Stratolance::Local
