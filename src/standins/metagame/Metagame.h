#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

#include "standins/metagame/Routes.h"

namespace Stratolance::Local {

/// The metagame of everybody who plays on this machine, without the network. It belongs to one world.
class Metagame {
public:
    /// An empty path keeps nothing beyond the end.
    /// The profile is that of its content.
    explicit Metagame(const std::filesystem::path& database, std::string_view profile = {},
                      const ServerLimits& limits = {}, const std::filesystem::path& shutOut = {})
        : budget(limits, &SteadyUnixNow), shutOut(shutOut), content(profile), database(database) {}

    /// For one connection, of whom playerId tells who has logged in on it. What changed is kept before this returns,
    /// and a request that comes again with its key gets the reply of the first time.
    /// The address is the client's.
    Quenza::QuenzaServerReply Answer(std::string& playerId, const Quenza::QuenzaServerRequest& sent,
                                     const std::string& address = {});
    /// The player's connection has ended.
    void Leave(const std::string& playerId);
    /// He has another one: tells him what he may have missed.
    void Return(const std::string& playerId);
    /// Than at his last login: his game doesn't know yet.
    bool HasOtherChatBan(const std::string& playerId, const std::string& address);
    /// From time to time, for what happens by itself.
    void Update();

    /// What a match server asks about its match. Throws when it can't be told.
    std::string AnswerRoom(const std::string& matchId, const std::string& method, const std::string& bytes);
    /// It answers no more. Whoever paid for a match that has no result gets his energy back.
    void EndRoom(const std::string& matchId);
    /// The billing was paid. Throws for purchases that make no sense.
    void AddPurchase(const std::string& playerId, const std::string& sku, const std::string& transactionId);

    /// For another program that keeps the database.
    void SetPatience(std::chrono::milliseconds value) { database.SetPatience(value); }
    /// New accounts begin the introduction instead of having it behind them.
    void IntroduceNewPlayers() { content.newPlayer.clear_player_onboarding(); }

    /// Everybody may change his account as he likes, and play as anybody else.
    void ServeTesters() {
        content.forTesters = true;
        AddTesterRoutes(routes);
    }

    /// All or nothing of it is kept.
    void Change(const std::function<void(Request& request)>& change);

    const ServerContent& Content() const { return content; }
    /// Where clients find the chat, instead of where the configuration says.
    void PointToChat(const std::string& host, uint16_t port, const std::string& historyUrl, bool useSsl) {
        content.PointToChat(host, port, historyUrl, useSsl);
    }

    /// And where they get help and the news.
    void PointToHelp(const std::string& url) {
        shutOut.helpUrl = url;
        content.Tell("Community", {{"HelpURL", url}});
    }
    /// And where they "pay", if the server takes no money.
    void PointToCashier(const std::string& url) { content.Tell("Community", {{"CashierURL", url}}); }

    PushToPlayer push = [](auto&, auto&, auto&) {};
    /// Something that its members read in a room of the chat.
    SayInChat say = [](auto&, auto&) {};
    RenameChatRoom renameChatRoom = [](auto&, auto&) {};
    Lobby lobby;
    Budget budget;
    ShutOut shutOut;

private:
    void PayForStorage(const std::string& playerId, const std::string& address, int64_t sizeBefore);

    ServerContent content;
    Database database;
    Routes routes;
    LoadedAccounts lastAccounts;
};

}  // namespace Stratolance::Local
