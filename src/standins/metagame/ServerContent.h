#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "data/ContentConfiguration.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "engine/base/Json.h"
#include "protocol/Message.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/account_match/bot.pb.h"
#include "protocol/platform/store/store_content.pb.h"
#include "protocol/social/arms_race.pb.h"
#include "protocol/social/strato_conquest.pb.h"
#include "standins/metagame/Offers.h"
#include "store/daily-login-rewards/DailyLoginRewardsConfig.h"

namespace Stratolance::Local {

/// Id of the group of players that share an economy and its calendar. This server has only one group.
constexpr int ServerId = 1;

/// Stands for the address by which a game reaches this server, in texts that are sent to games.
inline constexpr const char* ThisServer = "{this server}";

/// A configuration document that clients download.
struct ConfigDocument {
    std::string name, data;
    /// Clients send the hash of their copy and get the document only if it has changed.
    std::string hash;

    /// Returns the document for a game that reaches this server by the given address.
    ConfigDocument For(const std::string& host) const;
};

/// The configuration of the server, read from content/configuration/. Clients get the same configuration, so that both
/// sides agree.
class ServerContent {
public:
    /// With the profile "new-economy", aircraft are bought with shards and upgraded with stars, and upgrades arrive at
    /// once. In the classic economy, upgrades take time.
    explicit ServerContent(std::string_view profile);

    /// The documents "metagame" and "dailyLoginRewards".
    std::vector<ConfigDocument> documents;
    protos::ClientConfig clientConfig;
    /// Currencies, aircraft and items of a new account.
    protos::AuthenticateResponse newPlayer;
    protos::FeatureToggles featureToggles;
    protos::v1::StoreContent store;
    /// The free gifts, one for each day. The list repeats.
    std::vector<FreeItemOffer> freeItems;
    std::vector<BattlePassOffer> battlePasses;
    std::vector<ContractOffer> contracts;
    QuestOffer quests;
    ArenaOffer arena;
    CardOffer conquestCards;
    /// The lowest league first.
    std::vector<ClanLeagueOffer> clanLeagues;
    protos::ArmsRaceConfig armsRace;
    protos::StratoConquestSummaryResult conquest;
    /// Special rules for matches of one player against bots. Each entry applies from a certain experience on, the
    /// lowest first.
    protos::BotPowerCalculationClientConfig botGamemodes;
    /// Languages in which the game can be played, such as "pt-BR".
    std::vector<std::string> languages;
    std::vector<Harrowen::DailyLoginRewards::DailyLoginRewardsConfig> rewardTracks;

    /// The configuration for matches. It stays the same if somebody edits the files while the server runs.
    std::shared_ptr<const ConfigurationSnapshot> forMatches;
    /// Hash of aircraftdata.json. Games with another version of that file can't log in.
    std::string aircraftHash;

    /// True if players can change their own accounts and log in as anybody.
    bool forTesters = false;

    /// Sets values in a section of the "metagame" document.
    void Tell(const char* section, const Engine::Json& values);
    /// Moves yearly events that are over to next year. Call it regularly: the document tells clients only the next date
    /// of each event.
    void KeepCalendar();
    void PointToChat(uint16_t port, const std::string& historyUrl, bool useSsl);
    /// Returns the duration of the longest match that the configuration allows, in seconds without overtime.
    float LongestMatch() const;

    RemoteConfigCollection configs;
    GameCollections collections{configs};

private:
    Engine::DateTime seasonEnds;
};

}  // namespace Stratolance::Local
