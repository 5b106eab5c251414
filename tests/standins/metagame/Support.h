#pragma once

#include <gtest/gtest.h>

#include "engine/base/Crypto.h"
#include "engine/base/Uuid.h"
#include "libs/logging/EngineLogger.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/platform/login/HookContainer.h"
#include "protocol/platform/login/authenticate_args.pb.h"
#include "protocol/platform/login/authenticate_response.pb.h"
#include "protocol/platform/login/create_account_args.pb.h"
#include "protocol/platform/login/create_account_response.pb.h"
#include "standins/metagame/Metagame.h"
#include "support/LogLines.h"

namespace Stratolance::Local {

/// Base of tests with a metagame server (without its network) and a clock that the test sets.
class MetagameTest : public testing::Test {
protected:
    explicit MetagameTest(const std::filesystem::path& content = "content") : world({.content = content}) {
        Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
        world.Time().SetWallClock([this] { return Engine::DateTime::FromUnixSeconds(now); });
        StartMetagame();
    }
    /// Starts the server, or restarts it as after a crash. Accounts survive a restart only if `database` was set before
    /// they were created.
    void StartMetagame() {
        metagame.emplace(database);
        metagame->push = [this](const std::string& player, const std::string& route, const Protocol::Message& message) {
            pushes.push_back({player, route, Protocol::Encode(message)});
        };
    }

    /// A game with a connection to the server.
    struct Client {
        MetagameTest& test;
        std::string playerId, token, address = {};

        template <class Reply, class Args>
        Reply Ask(const std::string& route, const Args& args, const std::string& key = Engine::NewUuid()) {
            const auto reply =
                test.metagame->Answer(playerId, {"metagame." + route, Protocol::Encode(args), false, key}, address);
            if (reply.error) throw Refusal(reply.error->code, reply.error->msg);
            return Protocol::Decode<Reply>(reply.body).value();
        }
        template <class Reply = protos::Response>
        Reply Ask(const std::string& route) {
            return Ask<Reply>(route, protos::Response());
        }
        /// Returns the error code of a refused request. Empty if it succeeds.
        template <class Args>
        std::string ErrorOf(const std::string& route, const Args& args) {
            const auto reply =
                test.metagame->Answer(playerId, {"metagame." + route, Protocol::Encode(args), false, {}}, address);
            return reply.error ? reply.error->code : "";
        }

        void CreateAccount() {
            auto reply = Ask<protos::login::CreateAccountResponse>("authenticationHandler.createAccount",
                                                                   protos::login::CreateAccountArgs());
            token = reply.security_token();
        }
        /// Returns everything that the game receives at login.
        protos::AuthenticateResponse LogIn() {
            protos::login::AuthenticateArgs args;
            args.set_id(playerId);
            args.set_security_token(token);
            const auto reply = Ask<protos::login::AuthenticateResponse>("authenticationHandler.authenticate", args);
            return Protocol::Unmarshal<protos::AuthenticateResponse>(reply.additional_payload()).value();
        }
        /// Sends the requests that a game sends when it starts, and expects answers.
        void VisitTheHangar() {
            for (const char* route :
                 {"questsHandler.getQuests", "dailyLoginRewardsHandler.getAllPlayerRewardTracks",
                  "battlePassHandler.getActiveBattlePasses", "militaryContractsHandler.getSummary",
                  "armsRaceHandler.getArmsRaceEvents", "leaderboardHandler.getGlobalPlayerLeaderboard",
                  "leaguesHandler.getLeagueInfo", "leaderboardHandler.getLeagueLeaderboard", "inboxHandler.getAll",
                  "arenaHandler.getArena", "clanWarsHandler.getInfo", "consumableHandler.getConsumables",
                  "freeItemHandler.get", "iapPiggyBankHandler.get", "lootboxHandler.getLootboxes",
                  "storeHandler.getStoreContent", "stratoConquestHandler.getSummary"}) {
                EXPECT_EQ(ErrorOf(route, protos::Response()), "") << route;
            }
        }
    };

    /// Gives the player the experience and the coins that founding a clan takes.
    void PrepareFounder(const Client& founder);

    Client NewPlayer() {
        Client client{*this, {}, {}};
        client.CreateAccount();
        return client;
    }

    template <class Push>
    std::optional<Push> LastPush(const std::string& playerId, const std::string& route) const {
        for (auto push = pushes.rbegin(); push != pushes.rend(); ++push) {
            if (push->player == playerId && push->route == route) return Protocol::Decode<Push>(push->body);
        }
        return std::nullopt;
    }

    struct SentPush {
        std::string player, route, body;
    };

    int64_t now = 1'709'251'200;  // 2024-03-01
    Engine::World world;
    Support::LogLines& log = Support::LogLines::Of(world);
    std::filesystem::path database;
    std::optional<Metagame> metagame;
    std::vector<SentPush> pushes;
};

}  // namespace Stratolance::Local
