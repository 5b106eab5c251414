#pragma once

#include <memory>
#include <vector>

#include "data/RemoteConfigurableData.h"

namespace protos {
class AuthenticateResponse;
class ClientConfig;
class CreateAccountResponse;
class NewEconomyConfig;
}  // namespace protos

namespace Stratolance {

class AccountSyncData;
class AdsData;
class AdvancedMoveData;
class AircraftData;
class AnalyticsEventsData;
class ArmsRaceData;
class BasicMoveData;
class BattlePassData;
class BotPowerCalculationData;
class BulletData;
class ChatData;
class ClanData;
class ClanWarsData;
class CloudsData;
class CommunityData;
class ConstantsData;
class ConsumablesData;
class ControllerInputData;
class CountermeasureData;
class CurrenciesData;
class DeathLogData;
class DecalData;
class DivAduzData;
class EnemyBehaviourData;
class EnergyData;
class EnhancementData;
class EnvironmentData;
class EventsData;
class ExplosionEffectData;
class GamemodesData;
class GyroData;
class IAPPiggyBankData;
class InstantRespawnData;
class JetCameraData;
class JetHealthData;
class JetMovementData;
class JetStoreOrderData;
class JetWeaponData;
class LeaderboardData;
class LeaguesData;
class LootboxData;
class MatchmakingData;
class MetaItemsData;
class MilitaryContractsData;
class MissileData;
class NetworkingData;
class NewEconomyConfiguration;
class OfferImpressionData;
class OnboardingConfigData;
class PaintJobData;
class PictureInPictureData;
class PlayerReportData;
class PurchasableData;
class QuestData;
class RankData;
class RatingData;
class RemoteNotificationsData;
class RestorePurchasesData;
class RewardsCalendarData;
class ScoreData;
class SeasonalEventsData;
class ShipData;
class SkipDeliveryCostData;
class StarTierData;
class StratoConquestData;
class StratoCupData;
class TessalConfigData;
class UpdateData;
class VoiceOverData;

class IRemoteConfigCollection {
public:
    virtual ~IRemoteConfigCollection() = default;
    virtual const std::vector<IRemoteConfigurable*>& RemoteConfigurables() const = 0;
};

/// The game's whole configuration, divided into sections. Filled at each login. Lives as long as the application.
class RemoteConfigCollection final : public IRemoteConfigCollection {
    enum Source { Document, Elsewhere };

    /// Creates the data of one section and returns it when called, as in `configs.Ranks().GetFirst()`.
    template <class Data>
    class Section {
    public:
        Section(RemoteConfigCollection* owner, const char* key, Source source = Document)
            : holder(MakeSection<Data>()) {
            owner->Add(*holder, key, source);
        }
        Data& operator()() const { return static_cast<Data&>(*holder); }

    private:
        SectionPointer holder;
    };

    void Add(RemoteConfigurableData<>& section, const char* key, Source source);

    std::vector<IRemoteConfigurable*> all;
    std::vector<RemoteConfigurableData<>*> inDocument;

public:
    RemoteConfigCollection();
    ~RemoteConfigCollection() override;
    RemoteConfigCollection(const RemoteConfigCollection&) = delete;
    RemoteConfigCollection& operator=(const RemoteConfigCollection&) = delete;

    // Sections of the document "metagame", in the order in which they are loaded. Those marked as Elsewhere are filled
    // by the login's client configuration or by requests of their own.
    Section<Stratolance::BasicMoveData> BasicControls{this, "BasicControls"};
    Section<Stratolance::AdvancedMoveData> AdvancedControls{this, "AdvancedControls"};
    Section<Stratolance::GyroData> Gyro{this, "Gyro"};
    Section<Stratolance::ControllerInputData> ControllerInputData{this, "ControllerSupport"};
    Section<Stratolance::JetMovementData> PlayerMovementData{this, "JetMovement"};
    Section<Stratolance::JetCameraData> PlayerCamera{this, "PlayerCamera"};
    Section<Stratolance::JetHealthData> PlayerHealth{this, "HealthPlayer"};
    Section<Stratolance::JetWeaponData> PlayerWeapons{this, "WeaponsPlayer"};
    Section<Stratolance::CountermeasureData> PlayerCountermeasure{this, "Countermeasures"};
    Section<Stratolance::EnhancementData> Enhancements{this, "Enhancements"};
    Section<Stratolance::BulletData> BulletData{this, "Bullet"};
    Section<Stratolance::EnemyBehaviourData> BotBehaviour{this, "EnemyBehaviour"};
    Section<Stratolance::JetHealthData> BotHealth{this, "HealthBots"};
    Section<Stratolance::JetWeaponData> BotWeapons{this, "WeaponsBots"};
    Section<Stratolance::BotPowerCalculationData> BotPowerCalculationData{this, "BotPowerCalculation"};
    Section<Stratolance::ShipData> Convoys{this, "Ships"};
    Section<Stratolance::JetHealthData> ConvoyHealth{this, "HealthConvoy"};
    Section<Stratolance::NetworkingData> Networking{this, "Networking"};
    Section<Stratolance::DeathLogData> DeathLog{this, "DeathLog"};
    Section<Stratolance::ExplosionEffectData> Explosion{this, "Explosion"};
    Section<Stratolance::ConstantsData> Constants{this, "Constants"};
    Section<Stratolance::UpdateData> AppUpdate{this, "UpdateData"};
    Section<Stratolance::AircraftData> Aircrafts{this, "AircraftData"};
    Section<Stratolance::RankData> Ranks{this, "Ranks"};
    Section<Stratolance::ScoreData> Scores{this, "Scores"};
    Section<Stratolance::PurchasableData> Purchasables{this, "PurchasableItems"};
    Section<Stratolance::RatingData> Rating{this, "RatingData"};
    Section<Stratolance::AccountSyncData> AccountSync{this, "AccountSyncData"};
    Section<Stratolance::EnergyData> Energy{this, "Energy"};
    Section<Stratolance::SkipDeliveryCostData> SkipDeliveryCosts{this, "SkipDeliveryCosts"};
    Section<Stratolance::LeaderboardData> Leaderboard{this, "Leaderboard"};
    Section<Stratolance::MissileData> Missile{this, "Missile"};
    Section<Stratolance::LootboxData> Lootbox{this, "Lootbox"};
    Section<Stratolance::QuestData> Quests{this, "Quests"};
    Section<Stratolance::LeaguesData> Leagues{this, "Leagues"};
    Section<Stratolance::DecalData> Decals{this, "Decals"};
    Section<Stratolance::PaintJobData> PaintJobs{this, "PaintJobs"};
    Section<Stratolance::ClanData> Clans{this, "Clan"};
    Section<Stratolance::ClanWarsData> ClanWars{this, "ClanWars"};
    Section<Stratolance::JetStoreOrderData> JetStoreOrderData{this, "JetStoreOrder"};
    Section<Stratolance::ConsumablesData> Consumables{this, "Consumables", Elsewhere};
    Section<Stratolance::PictureInPictureData> PictureInPicture{this, "PictureInPicture"};
    Section<Stratolance::MatchmakingData> Matchmaking{this, "Matchmaking"};
    Section<Stratolance::GamemodesData> GamemodesData{this, "Gamemodes", Elsewhere};
    Section<Stratolance::EnvironmentData> EnvironmentData{this, "Environments"};
    Section<Stratolance::ChatData> ChatData{this, "Chat"};
    Section<Stratolance::CommunityData> Community{this, "Community"};
    Section<Stratolance::OnboardingConfigData> OnboardingConfigData{this, "Onboarding"};
    Section<Stratolance::IAPPiggyBankData> IAPPiggyBanks{this, "IAPPiggyBanks"};
    Section<Stratolance::MetaItemsData> MetaItems{this, "MetaItems"};
    Section<Stratolance::EventsData> Events{this, "Events"};
    Section<Stratolance::StratoCupData> StratoCup{this, "StratoCup"};
    Section<Stratolance::DivAduzData> DivAduz{this, "DivAduz"};
    Section<Stratolance::InstantRespawnData> InstantRespawn{this, "InstantRespawn"};
    Section<Stratolance::StratoConquestData> StratoConquest{this, "StratoConquest"};
    Section<Stratolance::OfferImpressionData> OfferImpression{this, "OfferImpression"};
    Section<Stratolance::MilitaryContractsData> MilitaryContractsData{this, "MilitaryContracts"};
    Section<Stratolance::RewardsCalendarData> RewardsCalendar{this, "RewardsCalendar"};
    Section<Stratolance::SeasonalEventsData> SeasonalEventsData{this, "SeasonalEvents"};
    Section<Stratolance::ArmsRaceData> ArmsRaceData{this, "ArmsRace", Elsewhere};
    Section<Stratolance::CloudsData> CloudsData{this, "Clouds"};
    Section<Stratolance::VoiceOverData> VoiceOver{this, "VoiceOver"};
    Section<Stratolance::TessalConfigData> Tessal{this, "Tessal"};
    Section<Stratolance::AnalyticsEventsData> AnalyticsEvents{this, "AnalyticsEvents"};
    Section<Stratolance::AdsData> AdsData{this, "Ads"};
    Section<Stratolance::PlayerReportData> PlayerReportData{this, "PlayerReport"};
    Section<Stratolance::RestorePurchasesData> RestorePurchasesData{this, "RestorePurchases"};
    Section<Stratolance::BattlePassData> BattlePassData{this, "BattlePass"};
    Section<Stratolance::RemoteNotificationsData> RemoteNotificationsData{this, "RemoteNotifications"};
    Section<Stratolance::StarTierData> StarTier{this, "StarTier", Elsewhere};

    CurrenciesData& Currencies() const { return *currencies; }
    /// Null before the first login. Replaced by every refresh, and by logins that bring another client configuration.
    std::shared_ptr<const Stratolance::NewEconomyConfiguration> NewEconomyConfiguration() const { return newEconomy; }
    void SetNewEconomyConfiguration(std::shared_ptr<const Stratolance::NewEconomyConfiguration> value) {
        newEconomy = std::move(value);
    }
    /// Returns whether the new economy is enabled. In it, aircraft cost shards, are improved with stars, and get their
    /// upgrades without a delivery time.
    bool IsNewEconomyOn() const;

    const std::vector<IRemoteConfigurable*>& RemoteConfigurables() const override { return all; }
    /// Returns the sections that the document "metagame" fills, in the order of the document.
    const std::vector<RemoteConfigurableData<>*>& DocumentSections() const { return inDocument; }
    /// Finds a section by its key in any letter case. Null if there is none.
    RemoteConfigurableData<>* Find(std::string_view key) const;

    // The login calls these functions before the document "metagame" is loaded.
    void HookPlayerCreated(int64_t timestamp, const protos::CreateAccountResponse& reply);
    void HookPlayerData(int64_t timestamp, const protos::AuthenticateResponse& reply);

    /// Loads the sections that come with the login. If the server leaves one out, logs an error and keeps the previous
    /// values.
    void SetupAuthenticationConfigs(const protos::ClientConfig& clientConfig);
    void UpdateNewEconomyConfig(const protos::NewEconomyConfig& newEconomyConfig);
    /// Applies the new economy's changes to aircraft, paint jobs, decals and lootboxes. Does nothing if the new economy
    /// is disabled.
    void SetupNewEconomyParameters();

private:
    std::unique_ptr<CurrenciesData> currencies;
    std::shared_ptr<const Stratolance::NewEconomyConfiguration> newEconomy;
    /// Client configuration of the last login, encoded.
    std::string lastLogin;
};

}  // namespace Stratolance
