#include "data/RemoteConfigCollection.h"

#include "data/RemoteConfigurableData.h"
#include "data/aircraft/AircraftData.h"
#include "data/aircraft/EnhancementData.h"
#include "data/aircraft/JetStoreOrderData.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/economy/EnergyData.h"
#include "data/economy/InstantRespawnData.h"
#include "data/economy/MetaItemsData.h"
#include "data/economy/NewEconomyConfiguration.h"
#include "data/economy/OfferImpressionData.h"
#include "data/economy/PurchasableData.h"
#include "data/economy/RestorePurchasesData.h"
#include "data/economy/RewardsCalendarData.h"
#include "data/economy/SkipDeliveryCostData.h"
#include "data/events/ArmsRaceData.h"
#include "data/events/EventsData.h"
#include "data/events/SeasonalEventsData.h"
#include "data/events/StratoConquestData.h"
#include "data/events/StratoCupData.h"
#include "data/game/AccountSyncData.h"
#include "data/game/AnalyticsEventsData.h"
#include "data/game/ConstantsData.h"
#include "data/game/DivAduzData.h"
#include "data/game/IAPPiggyBankData.h"
#include "data/game/OnboardingConfigData.h"
#include "data/game/PlayerReportData.h"
#include "data/game/RemoteNotificationsData.h"
#include "data/game/TessalConfigData.h"
#include "data/game/UpdateData.h"
#include "data/items/ConsumablesData.h"
#include "data/items/LootboxData.h"
#include "data/match/AdvancedMoveData.h"
#include "data/match/BasicMoveData.h"
#include "data/match/BotPowerCalculationData.h"
#include "data/match/BulletData.h"
#include "data/match/CloudsData.h"
#include "data/match/ControllerInputData.h"
#include "data/match/CountermeasureData.h"
#include "data/match/DeathLogData.h"
#include "data/match/EnemyBehaviourData.h"
#include "data/match/EnvironmentData.h"
#include "data/match/ExplosionEffectData.h"
#include "data/match/GamemodesData.h"
#include "data/match/GyroData.h"
#include "data/match/JetCameraData.h"
#include "data/match/JetHealthData.h"
#include "data/match/JetMovementData.h"
#include "data/match/JetWeaponData.h"
#include "data/match/MatchmakingData.h"
#include "data/match/MissileData.h"
#include "data/match/NetworkingData.h"
#include "data/match/PictureInPictureData.h"
#include "data/match/ShipData.h"
#include "data/match/VoiceOverData.h"
#include "data/progress/BattlePassData.h"
#include "data/progress/LeaderboardData.h"
#include "data/progress/LeaguesData.h"
#include "data/progress/MilitaryContractsData.h"
#include "data/progress/QuestData.h"
#include "data/progress/RankData.h"
#include "data/progress/RatingData.h"
#include "data/progress/ScoreData.h"
#include "data/social/ChatData.h"
#include "data/social/ClanData.h"
#include "data/social/ClanWarsData.h"
#include "data/social/CommunityData.h"
#include "data/store/AdsData.h"
#include "engine/base/Text.h"
#include "libs/logging/Logger.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/account_match/client_config.pb.h"
#include "protocol/account_match/create_account.pb.h"

namespace Stratolance {

template <class Data>
RemoteConfigCollection::Section<Data>::Section(RemoteConfigCollection* owner, const char* key, Source source)
    : holder(std::make_unique<Data>()) {
    holder->key = key;
    owner->all.push_back(holder.get());
    if (source == Document) owner->inDocument.push_back(holder.get());
}

RemoteConfigCollection::RemoteConfigCollection() : currencies(std::make_unique<CurrenciesData>()) {}
RemoteConfigCollection::~RemoteConfigCollection() = default;

RemoteConfigurableData<>* RemoteConfigCollection::Find(std::string_view key) const {
    for (IRemoteConfigurable* section : all) {
        auto holder = static_cast<RemoteConfigurableData<>*>(section);
        if (Engine::EqualIgnoringCase(holder->Key(), key)) return holder;
    }
    return nullptr;
}

void RemoteConfigCollection::HookPlayerCreated(int64_t, const protos::CreateAccountResponse& reply) {
    SetupAuthenticationConfigs(reply.client_config());
}
void RemoteConfigCollection::HookPlayerData(int64_t, const protos::AuthenticateResponse& reply) {
    SetupAuthenticationConfigs(reply.client_config());
}

void RemoteConfigCollection::SetupAuthenticationConfigs(const protos::ClientConfig& clientConfig) {
    if (clientConfig.has_new_economy()) {
        const protos::NewEconomyConfig& economy = clientConfig.new_economy();
        if (economy.has_currencies_config()) {
            currencies->SetCurrenciesConfig(economy.currencies_config());
        } else {
            Logger::LogError("The client configuration has no currencies");
        }
        newEconomy = std::make_shared<Stratolance::NewEconomyConfiguration>(economy);
    } else {
        Logger::LogError("The client configuration has no new economy");
    }
    Consumables().LoadFromProto(clientConfig.has_consumables() ? &clientConfig.consumables() : nullptr);
    StarTier().LoadFromProto(clientConfig.has_star_tier() ? &clientConfig.star_tier() : nullptr);
    GamemodesData().LoadFromProto(clientConfig.has_gamemodes() ? &clientConfig.gamemodes() : nullptr);
}

void RemoteConfigCollection::UpdateNewEconomyConfig(const protos::NewEconomyConfig& newEconomyConfig) {
    newEconomy = std::make_shared<Stratolance::NewEconomyConfiguration>(newEconomyConfig);
    SetupNewEconomyParameters();
}

void RemoteConfigCollection::SetupNewEconomyParameters() {
    if (!newEconomy || !newEconomy->enabled) return;
    Aircrafts().SetupNewEconomyParameters(*newEconomy, *currencies);
    PaintJobs().SetupNewEconomyParameters(*newEconomy);
    Decals().SetupNewEconomyParameters(*newEconomy);
    Lootbox().SetupNewEconomyParameters(*newEconomy, *currencies);
}

}  // namespace Stratolance
