#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/Time.h"
#include "ui/framework/Overlays.h"
#include "ui/framework/popups/GenericPopup.h"

namespace Dravo::Modules::CustomerSupportModule {
class CustomerSupport;
}
namespace Harrowen::MetagameBase {
class IMetagameClient;
}
namespace protos {
class ClanBadge;
}

namespace Stratolance {

class AccountBannedViewController;
class AccountSyncViewController;
class AdsLimiter;
class AircraftStoreViewController;
class ArenaChallengeLineupViewController;
class ArenaMatchViewController;
class ArenaRewardsPopupViewController;
class ArenaSquadViewController;
class ArenaSummaryViewController;
class ArenaViewController;
class BattlePassAircraftSelectorPopupViewController;
class BattlePassMissionsViewController;
class BattlePassPopupViewController;
class BattleHistoryViewController;
class BattlePassViewController;
class BattleRushPopupViewController;
class BattleViewController;
class ChangeFlagViewController;
class ChangeNameViewController;
class ChatClient;
class CheckboxPopupViewController;
class ClanBadgeViewController;
class ClanViewController;
class ClanWarsInfoPopupViewController;
class ClanWarsRewardProgressionViewController;
class ClanWarsRewardsViewController;
class ClanWarsViewController;
class CreateClanViewController;
enum class CustomizationNotAllowedReason;
class CustomizationViewController;
class DailyLoginRewardViewController;
class DivAduzPopupViewController;
class FirstPurchaseBonusPopupViewController;
class FuelConfirmationViewController;
class FuelDetailsViewController;
enum class DialogCharacterType : int32_t;
class DialogViewController;
class GameCollections;
class GameModeSelectionViewController;
struct GameplayServices;
class GdprViewController;
class HangarViewController;
struct Consumable;
class IAPPiggyBankFeatureInfoViewController;
class IAPPiggyBankViewController;
class IAdsMediation;
class IAppDelegate;
class InboxViewController;
class InventoryViewController;
class JetRushPopupViewController;
class JoinClanViewController;
class LeaderboardViewController;
enum class LeaderboardType;
class LoadoutViewController;
class LeagueChangeViewController;
class LeagueProgressionViewController;
class LobbyViewController;
class Lootbox;
class LootboxDropRatePopupViewController;
class LootboxInventoryViewController;
class LootboxOpeningViewController;
class LootboxPopupViewController;
class LootboxSlotsFullPopupViewController;
class MailboxWrapper;
class MatchViewController;
class MatchmakingViewController;
class MetaItemConfirmationPopupViewController;
class MetaItemShortcutPopupViewController;
class MetagameCacheCollection;
struct MetagameClan;
class MilitaryContractsMoreInfoViewController;
class MilitaryContractsPurchaseViewController;
class MilitaryContractsViewController;
class MetagameRequestorCollection;
class OnboardingInfoViewController;
struct PaintJobConfig;
class OfferPopupViewController;
class PartySetupViewController;
class PlayerProfileViewController;
class QuestsViewController;
class RanksViewController;
class ReportViewController;
class RankUpViewController;
class RatingViewController;
class RemoteConfigCollection;
struct ReportInfo;
struct Reward;
class RewardDetailsPopupViewController;
class RewardsSummaryViewController;
struct ScreenServices;
struct SimpleReward;
class ScreenshotViewController;
class SearchClanViewController;
class SettingsViewController;
class StarUpViewController;
class StoreViewController;
class StratoConquestAbortRunPopupViewController;
class StratoConquestContinueRunPopupViewController;
class StratoConquestFinishedRunPopupViewController;
class StratoConquestMoreInfoPopupViewController;
class StratoConquestTowerSelectionViewController;
class StratoConquestViewController;
class StratoCupEventDetailsPopupViewController;
class StratoCupViewController;
struct SummaryInfo;
class SupplyRushPopupViewController;
class TutorialViewController;
class UpgradeItemViewController;
class UpgradeStoreViewController;
class WorkshopViewController;

/// Makes every screen of the game and hands it its services, so that no screen looks any up by itself. A screen that
/// opens another does it through here:
///     PresentViewController(factory.CreateRanksViewController());
///
/// The application has one. Each start of the game injects its services; a screen keeps those of the moment at which it
/// was made. One row a screen below, one file a table in factory/.
class ViewControllerFactory final : public IBasicViewControllerFactory {
public:
    ViewControllerFactory(RemoteConfigCollection& configCollection, GameCollections& collections,
                          IAppDelegate& appDelegate);
    ~ViewControllerFactory() override;

    /// Those that a start without a server lacks are null.
    void Inject(Harrowen::MetagameBase::IMetagameClient* client, SceneWireframe& wireframe,
                MetagameCacheCollection& cacheCollection, MetagameRequestorCollection* requestorCollection);

    /// For videos, after the other services.
    void InjectAds(IAdsMediation& mediation, AdsLimiter& limiter);

    /// Without one there is no chat.
    void InjectChat(ChatClient* newChat) { chat = newChat; }
    void InjectNews(MailboxWrapper* mailbox) { newsMailbox = mailbox; }

    // The framework's own

    /// Null without a chat.
    std::unique_ptr<IChatViewController> CreateChatViewController() override;
    std::unique_ptr<ViewController> CreateCrosshairViewController(SceneWireframe& wireframe) override;
    std::unique_ptr<IToastViewController> CreateToastViewController() override;
    std::unique_ptr<ViewController> CreateArmsRaceToastViewController() override;
    std::unique_ptr<ILoadingViewController> CreateLoadingViewController() override;

    // Message popups, ready to be presented

    using Action = std::function<void()>;
    using Popup = std::unique_ptr<IGenericPopupViewController>;
    /// To be set up by the caller.
    Popup CreateGenericPopupViewController();
    /// Explains shards.
    Popup CreateShardInfoPopupViewController();

    Popup CreateNetworkFailPopup(Action onRetry);
    Popup CreateMaintenancePopup(Action onRetry);
    Popup CreateForceUpdatePopup(Action onUpdate);
    Popup CreateServerErrorPopup(Action onRetry);
    Popup CreateDisconnectedPopup(Action onReconnect);
    Popup CreateDisconnectedFromMatchPopup(Action onReconnect);
    Popup CreatePurchaseResultPopup(const std::string& message);
    Popup CreateConfirmPurchasePopup(const std::string& itemName, const std::string& currencyType,
                                     int64_t currencyAmount, Action onConfirm, Action onDecline);
    Popup CreateNotEnoughCurrencyPopup();
    /// Offers the way to the store.
    Popup CreateNotEnoughCurrencyPopup(const std::string& currencyType, int64_t currencyAmount, Action onConfirm,
                                       Action onDecline);
    Popup CreateConfirmLeaveClanPopup(const std::string& clanName, Action onConfirm, Action onDecline);
    Popup CreateConfirmKickMemberPopup(const std::string& playerName, Action onConfirm, Action onDecline);
    Popup CreateLeagueProcessingResultsPopup();
    Popup CreateRestorePurchasesSuccess(Action onClose);
    Popup CreateRestorePurchasesTimedOut(Action onClose);
    Popup CreateDivAduzAlreadyOwnedSubscriptionPopup(Action onClose);
    /// For one who wants to renew his pass too early.
    Popup CreateDivAduzInvalidRenewalPopup();
    Popup CreateIncompatibleControllerPopup();
    Popup CreateJoinPartyErrorPopup();
    /// Practice earns nothing.
    Popup CreatePracticeConfirmationPopup(Action onConfirm);
    Popup CreateInputInfoViewController();
    Popup CreateConfirmDecalActivationPopup(const std::string& aircraftName, const std::string& timeDuration,
                                            Action onConfirm);
    Popup CreateConfirmDecalSwapPopup(const std::string& previousAircraftName, const std::string& newAircraftName,
                                      Action onConfirm);
    Popup CreateConfirmDecalRemovalPopup(const std::string& removedDecalName, const std::string& currentAircraftName,
                                         Action onConfirm);
    Popup CreateCustomizationNotAllowedErrorPopup(CustomizationNotAllowedReason reason);
    Popup CreateConfirmItemActivationPopup(const std::string& itemNameLocalized, Action onConfirm, Action onDecline);
    Popup CreateItemActivationErrorPopup(const std::string& metaItemId);
    Popup CreateAdPlaybackErrorPopup(const std::string& errorId);
    Popup CreateArenaSeasonEndErrorPopup();
    Popup CreateArenaNoChallengersAvailablePopup();
    /// Sells another attempt at a price in diamonds, or says that the player lacks them.
    Popup CreateArenaPurchaseAttemptPopup(int cost);
    /// Its button can be pressed once all four statements are ticked.
    std::unique_ptr<CheckboxPopupViewController> CreateDeleteAccountPopup(Action deleteAccount,
                                                                          Action postDeleteAccount);
    /// Tells that the account is gone.
    Popup CreateAccountDeletedPopup(Action onStart);

    // Matches

    /// For the one whose scene is there.
    std::unique_ptr<MatchViewController> CreateGameplayViewController();
    /// For the flying lesson, whose scene is there.
    std::unique_ptr<TutorialViewController> CreateTutorialViewController();

    // First steps

    /// The messages are keys.
    std::unique_ptr<DialogViewController> CreateDialogViewController(DialogCharacterType characterType,
                                                                     std::vector<std::string> messages);
    /// With the seconds after which it can be left.
    std::unique_ptr<OnboardingInfoViewController> CreateOnboardingInfoViewController(const std::string& title,
                                                                                     std::vector<std::string> messages,
                                                                                     float delay);

    // Hangar and workshop

    std::unique_ptr<HangarViewController> CreateHangarViewController();
    /// Instead of the hangar; it leads back there.
    std::unique_ptr<ScreenshotViewController> CreateScreenshotViewController();
    /// With the tabs below. Name one with SetInitialTab.
    std::unique_ptr<WorkshopViewController> CreateWorkshopViewController();
    std::unique_ptr<AircraftStoreViewController> CreateAircraftStoreViewController(
        const std::string& initialAircraftId = "");
    std::unique_ptr<UpgradeStoreViewController> CreateUpgradeStoreViewController();
    /// For the selected aircraft.
    std::unique_ptr<CustomizationViewController> CreateCustomizationViewController();

    /// A tab of the workshop, for the selected aircraft.
    std::unique_ptr<StarUpViewController> CreateStarUpViewController();

    // Inventory

    std::unique_ptr<InventoryViewController> CreateInventoryViewController();
    std::unique_ptr<LoadoutViewController> CreateLoadoutViewController();
    /// For one that has a next tier.
    std::unique_ptr<UpgradeItemViewController> CreateUpgradeItemViewController(const Consumable& consumable);
    std::unique_ptr<MetaItemShortcutPopupViewController> CreateMetaItemShortcutPopupViewController();
    std::unique_ptr<MetaItemConfirmationPopupViewController> CreateMetaItemConfirmationPopupViewController();

    // Rewards

    std::unique_ptr<LootboxInventoryViewController> CreateLootboxInventoryViewController();
    std::unique_ptr<LootboxPopupViewController> CreateLootboxPopupViewController();
    std::unique_ptr<LootboxDropRatePopupViewController> CreateLootboxDropRatePopupViewController();
    std::unique_ptr<LootboxSlotsFullPopupViewController> CreateLootboxSlotsFullPopupViewController();
    /// box may be null: then only its rewards are seen. Give it those with SetupWithRewards.
    std::unique_ptr<LootboxOpeningViewController> CreateLootboxOpeningViewController(
        const Lootbox* box, bool displaySkipToSummary, bool displaySkipAll, int currentLootboxIndex,
        int totalLootboxAmount, bool speedUpAnimation);
    std::unique_ptr<RewardsSummaryViewController> CreateRewardsSummaryViewController(bool speedUpAnimation);
    std::unique_ptr<RewardsSummaryViewController> CreateStratoConquestRewardsSummaryViewController();

    // Shop

    std::unique_ptr<StoreViewController> CreateStoreViewController();
    std::unique_ptr<DailyLoginRewardViewController> CreateDailyLoginRewardViewController();
    /// Set it up with an offer before it is presented.
    std::unique_ptr<OfferPopupViewController> CreateOfferPopupViewController();
    std::unique_ptr<FirstPurchaseBonusPopupViewController> CreateFirstPurchaseBonusPopupViewController();
    std::unique_ptr<IAPPiggyBankViewController> CreateIAPPiggyBankViewController();
    std::unique_ptr<IAPPiggyBankFeatureInfoViewController> CreateIAPPiggyBankFeatureInfoViewController();
    std::unique_ptr<DivAduzPopupViewController> CreateDivAduzPopupViewController();

    // Quests

    std::unique_ptr<QuestsViewController> CreateQuestsViewController();

    // Events, for those that are configured

    std::unique_ptr<JetRushPopupViewController> CreateJetRushViewController();
    std::unique_ptr<BattleRushPopupViewController> CreateBattleRushPopupViewController();
    std::unique_ptr<SupplyRushPopupViewController> CreateSupplyRushPopupViewController();
    std::unique_ptr<StratoCupViewController> CreateStratoCupViewController();
    /// What counts for the cup in one game mode.
    std::unique_ptr<StratoCupEventDetailsPopupViewController> CreateStratoCupEventDetailsPopupViewController(
        const std::string& gameModeKey);
    std::unique_ptr<RewardDetailsPopupViewController> CreateRewardDetailsPopupViewController(
        const std::vector<SimpleReward>& rewards);
    std::unique_ptr<ViewController> CreateArmsRaceViewController();

    // The conquest

    std::unique_ptr<StratoConquestTowerSelectionViewController> CreateStratoConquestTowerSelectionViewController();
    std::unique_ptr<StratoConquestMoreInfoPopupViewController> CreateStratoConquestMoreInfoPopupViewController();
    /// continuedRun is for one that was begun earlier.
    std::unique_ptr<StratoConquestViewController> CreateStratoConquestViewController(const std::string& towerId,
                                                                                     bool continuedRun);
    // These end a run, with what it has brought, or go on after a mine.
    std::unique_ptr<StratoConquestContinueRunPopupViewController> CreateStratoConquestContinueRunPopupViewController(
        const std::string& towerId, std::function<void()> continueCallback);
    std::unique_ptr<StratoConquestAbortRunPopupViewController> CreateStratoConquestAbortRunPopupViewController(
        const std::string& towerId, const Reward& rewards);
    std::unique_ptr<StratoConquestFinishedRunPopupViewController> CreateStratoConquestFinishedRunPopupViewController(
        const std::string& towerId, const Reward& rewards);

    // The arena

    std::unique_ptr<ArenaViewController> CreateArenaViewController();
    std::unique_ptr<ArenaSquadViewController> CreateArenaSquadViewController();
    std::unique_ptr<ArenaChallengeLineupViewController> CreateArenaChallengeLineupViewController();
    /// Replays the last fight.
    std::unique_ptr<ArenaMatchViewController> CreateArenaMatchViewController();
    std::unique_ptr<ArenaSummaryViewController> CreateArenaSummaryViewController(SummaryInfo winner, SummaryInfo loser);
    std::unique_ptr<ArenaRewardsPopupViewController> CreateArenaRewardsPopupViewController();
    std::unique_ptr<BattleHistoryViewController> CreateBattleHistoryViewController();

    // Battle pass

    std::unique_ptr<BattlePassViewController> CreateBattlePassViewController();
    /// Sells a pass's premium lane.
    std::unique_ptr<BattlePassPopupViewController> CreateBattlePassPopupViewController(int64_t battlePassId);
    std::unique_ptr<BattlePassAircraftSelectorPopupViewController> CreateBattlePassAircraftSelectorPopupViewController(
        const PaintJobConfig& paintJob, std::function<void(const std::string& aircraftId)> onConfirm);
    std::unique_ptr<BattlePassMissionsViewController> CreateBattlePassMissionsViewController(int64_t battlePassId);

    // Military contracts

    std::unique_ptr<MilitaryContractsViewController> CreateMilitaryContractsViewController();
    /// Sells the contract, or its next level if the player has it.
    std::unique_ptr<MilitaryContractsPurchaseViewController> CreateMilitaryContractsPurchaseViewController(
        const std::string& contractId);
    std::unique_ptr<MilitaryContractsMoreInfoViewController> CreateMilitaryContractsMoreInfoViewController();

    // The road into a match

    std::unique_ptr<LobbyViewController> CreateLobbyViewController();
    std::unique_ptr<BattleViewController> CreateBattleViewController();
    std::unique_ptr<GameModeSelectionViewController> CreateGameModeSelectionViewController();
    std::unique_ptr<MatchmakingViewController> CreateMatchmakingViewController(const std::string& gameMode,
                                                                               const std::string& region);
    /// For the mode that a new party flies.
    std::unique_ptr<PartySetupViewController> CreatePartySetupViewController(const std::string& gameMode);
    std::unique_ptr<FuelDetailsViewController> CreateFuelDetailsViewController();
    /// To be set up before it is presented.
    std::unique_ptr<FuelConfirmationViewController> CreateFuelConfirmationViewController();

    // Standings

    std::unique_ptr<RanksViewController> CreateRanksViewController();
    /// Tell it the two ranks.
    std::unique_ptr<RankUpViewController> CreateRankUpViewController();
    /// For a player whose league has changed.
    std::unique_ptr<LeagueChangeViewController> CreateLeagueChangeViewController();
    std::unique_ptr<LeagueProgressionViewController> CreateLeagueProgressionViewController();
    /// With the board to open first.
    std::unique_ptr<LeaderboardViewController> CreateLeaderboardViewController(LeaderboardType initial);

    // Settings, inbox and reminders

    std::unique_ptr<SettingsViewController> CreateSettingsViewController();
    std::unique_ptr<InboxViewController> CreateInboxViewController();
    std::unique_ptr<RatingViewController> CreateRatingViewController();

    // Who players are

    std::unique_ptr<PlayerProfileViewController> CreatePlayerProfileViewController(const std::string& playerId);
    std::unique_ptr<ReportViewController> CreateReportViewController(const ReportInfo& reportInfo);
    std::unique_ptr<ChangeNameViewController> CreateChangeNameViewController();
    std::unique_ptr<ChangeFlagViewController> CreateChangeFlagViewController();

    // Clans

    /// Founds one; a player who has a clan edits that.
    std::unique_ptr<Stratolance::CreateClanViewController> CreateCreateClanViewController();
    /// The page of the player's own clan.
    std::unique_ptr<ClanViewController> CreatePlayerClanViewController();
    /// Of another one.
    std::unique_ptr<ClanViewController> CreateClanViewController(const MetagameClan& clan);
    /// For players without a clan.
    std::unique_ptr<JoinClanViewController> CreateJoinClanViewController();
    std::unique_ptr<SearchClanViewController> CreateSearchClanViewController();
    /// For the current war, if the id is empty.
    std::unique_ptr<ClanWarsViewController> CreateClanWarsViewController(const std::string& warId);
    std::unique_ptr<ClanWarsInfoPopupViewController> CreateClanWarsInfoPopupViewController();
    std::unique_ptr<ClanWarsRewardProgressionViewController> CreateClanWarsRewardProgressionViewController();
    std::unique_ptr<ClanWarsRewardsViewController> CreateClanWarsRewardsViewController();
    /// With the badge to begin with.
    std::unique_ptr<ClanBadgeViewController> CreateClanBadgeCreationViewController(const protos::ClanBadge& clanBadge);

    // The account

    std::unique_ptr<AccountSyncViewController> CreateAccountSyncViewController();
    std::unique_ptr<GdprViewController> CreateGdprViewController();
    std::unique_ptr<AccountBannedViewController> CreateAccountBannedView(Engine::DateTime bannedUntil,
                                                                         const std::string& abuseTypeKey,
                                                                         const std::string& playerId);

private:
    /// As they are now.
    ScreenServices Services();
    GameplayServices MatchServices();

    RemoteConfigCollection& configCollection;
    GameCollections& collections;
    IAppDelegate& appDelegate;
    const std::unique_ptr<Dravo::Modules::CustomerSupportModule::CustomerSupport> customerSupport;

    Harrowen::MetagameBase::IMetagameClient* client = nullptr;
    SceneWireframe* wireframe = nullptr;
    MetagameCacheCollection* cacheCollection = nullptr;
    MetagameRequestorCollection* requestorCollection = nullptr;
    IAdsMediation* ads = nullptr;
    AdsLimiter* adsLimiter = nullptr;
    ChatClient* chat = nullptr;
    MailboxWrapper* newsMailbox = nullptr;
};

}  // namespace Stratolance
