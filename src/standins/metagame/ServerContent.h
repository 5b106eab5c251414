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

namespace Stratolance::Local {

/// Of players who share an economy, where it counts its days from.
constexpr int ServerId = 1;

/// A configuration as clients fetch it.
struct ConfigDocument {
    std::string name, data;
    /// By which clients know whether they have it.
    std::string hash;
};

/// The rules by which the server judges, which are those that it sends: the world's content/configuration.
class ServerContent {
public:
    /// With the profile "new-economy" aircraft cost shards and rise in stars; otherwise upgrades take their time.
    explicit ServerContent(std::string_view profile);

    /// "metagame" and "dailyLoginRewards".
    std::vector<ConfigDocument> documents;
    protos::ClientConfig clientConfig;
    /// What every account begins with.
    protos::AuthenticateResponse newPlayer;
    protos::FeatureToggles featureToggles;
    protos::v1::StoreContent store;
    /// One after the other, day by day.
    std::vector<FreeItemOffer> freeItems;
    std::vector<BattlePassOffer> battlePasses;
    std::vector<ContractOffer> contracts;
    QuestOffer quests;
    ArenaOffer arena;
    CardOffer conquestCards;
    /// The lowest first.
    std::vector<ClanLeagueOffer> clanLeagues;
    protos::ArmsRaceConfig armsRace;
    protos::StratoConquestSummaryResult conquest;
    /// Other rules for matches of one player against bots, by his experience, the lowest first.
    protos::BotPowerCalculationClientConfig botGamemodes;
    /// What is said in the chat when nobody says anything, by language; "" for all.
    std::map<std::string, std::vector<std::string>> smallTalk;
    /// Those that the game can be played in, like "pt-BR".
    std::vector<std::string> languages;
    /// The daily rewards, as clients have them.
    Engine::Json rewardTracks;

    /// What every match counts on, whatever becomes of the files while the server runs.
    std::shared_ptr<const ConfigurationSnapshot> forMatches;
    /// Of the table of aircraft.
    std::string aircraftHash;

    /// Players may do more than the game lets them.
    bool forTesters = false;

    /// Adds to a section of the configuration "metagame".
    void Tell(const char* section, const Engine::Json& values);
    /// Games know the next time only of events that come every year. Once one is over, this tells its next one.
    void KeepCalendar();
    void PointToChat(const std::string& host, uint16_t port, const std::string& historyUrl, bool useSsl);

    RemoteConfigCollection configs;
    GameCollections collections{configs};

private:
    Engine::DateTime seasonEnds;
};

}  // namespace Stratolance::Local
