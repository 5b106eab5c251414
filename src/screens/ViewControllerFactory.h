#pragma once

#include <concepts>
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

namespace Match {
class AircraftVisualCollection;
class PlayerExperienceSelectionViewController;
}  // namespace Match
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
struct ChooseOptionInfo;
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
struct FinishTexts;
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
struct LootboxOpeningOptions;
class LootboxPopupViewController;
class LootboxSlotsFullPopupViewController;
class MailboxWrapper;
class MatchViewController;
class MatchmakingViewController;
class MetaItemConfirmationPopupViewController;
class MetaItemShortcutPopupViewController;
class MetagameCacheCollection;
struct MetagameClan;
struct MetagameClanWar;
class MilitaryContractsMoreInfoViewController;
class MilitaryContractsPurchaseViewController;
class MilitaryContractsViewController;
class MetagameRequestorCollection;
class MutedPlayerListViewController;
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
class ToggleOptionPopupViewController;
class TutorialViewController;
class UpgradeItemViewController;
class UpgradeStoreViewController;
class ViewControllerFactory;
class WorkshopViewController;

/// The services that most screens outside of matches need.
struct ScreenServices {
    SceneWireframe& wireframe;
    ViewControllerFactory& factory;
    MetagameCacheCollection& caches;
    /// Null only in the debug console and in matches without a server, such as the flying lesson. All other screens
    /// open after the login, so they use it without a check.
    MetagameRequestorCollection* requestors;
    RemoteConfigCollection& configs;
    const GameCollections& collections;
    // Rewarded video ads, and the limit on how many the player can watch. Both are null without a server.
    IAdsMediation* ads = nullptr;
    AdsLimiter* adsLimiter = nullptr;
    /// Null only in the debug console.
    Dravo::Modules::CustomerSupportModule::CustomerSupport* customerSupport = nullptr;
    /// Null without a server.
    ChatClient* chat = nullptr;
    /// Null without a server.
    MailboxWrapper* newsMailbox = nullptr;
};

/// Creates all screens of the game and passes them the services that they need. A screen opens another one like this:
///     PresentViewController(factory.CreateRanksViewController());
///
/// The application has one factory. Inject replaces the services whenever the game starts or restarts; a screen keeps
/// the services with which it was created. The functions are implemented in factory/.
class ViewControllerFactory final : public IBasicViewControllerFactory {
public:
    ViewControllerFactory(RemoteConfigCollection& configCollection, GameCollections& collections,
                          IAppDelegate& appDelegate);
    ~ViewControllerFactory() override;

    /// client and requestorCollection are null if the game starts without a server.
    void Inject(Harrowen::MetagameBase::IMetagameClient* client, SceneWireframe& wireframe,
                MetagameCacheCollection& cacheCollection, MetagameRequestorCollection* requestorCollection);

    /// Enables rewarded video ads. Call it after Inject.
    void InjectAds(IAdsMediation& mediation, AdsLimiter& limiter);

    /// Creates any screen that needs no other services than ScreenServices. Its constructor receives these, if it takes
    /// them, and then the arguments. Include the screen's header:
    ///     PresentViewController(factory.Make<RatingViewController>());
    template <class S, class... Arguments>
    std::unique_ptr<S> Make(Arguments&&... arguments) {
        // Tried in this order, so that the compiler's message about a wrong argument shows the services, too.
        if constexpr (std::constructible_from<S, Arguments...>) {
            return std::make_unique<S>(std::forward<Arguments>(arguments)...);
        } else {
            return std::make_unique<S>(Services(), std::forward<Arguments>(arguments)...);
        }
    }

    /// Lets callers write factory.CreateRatingViewController() instead of factory.Make<RatingViewController>(). Don't
    /// add members of this type for new screens, because each change of this header recompiles all screens. Call Make
    /// instead.
    template <class S>
    struct Maker {
        ViewControllerFactory& factory;
        std::unique_ptr<S> operator()() const { return factory.Make<S>(); }
    };

    /// Null switches the chat off.
    void InjectChat(ChatClient* newChat) { chat = newChat; }
    void InjectNews(MailboxWrapper* mailbox) { newsMailbox = mailbox; }
    /// Closes the help centre. Call it before showing something important, because the help centre covers all screens.
    void CloseHelp();

    // Screens that the UI framework requests

    /// Returns null without a server.
    std::unique_ptr<IChatViewController> CreateChatViewController() override;
    std::unique_ptr<ViewController> CreateCrosshairViewController(SceneWireframe& wireframe) override;
    std::unique_ptr<IToastViewController> CreateToastViewController() override;
    std::unique_ptr<ViewController> CreateArmsRaceToastViewController() override;
    std::unique_ptr<ILoadingViewController> CreateLoadingViewController() override;

    // Popups with a message, ready to be presented

    using Action = std::function<void()>;
    using Popup = std::unique_ptr<IGenericPopupViewController>;
    /// Returns an empty popup, which the caller must set up.
    Popup CreateGenericPopupViewController();
    /// Lets the player choose one of several options. `onChooseOption` is called when the popup has closed: first for
    /// the option that went off, then for the one that went on.
    static std::unique_ptr<ToggleOptionPopupViewController> CreateToggleOptionPopupViewController(
        std::string popupTitle, std::vector<std::string> optionTitles, int selectedOptionIndex,
        std::function<void(const ChooseOptionInfo&)> onChooseOption);
    /// Shows a message with an "OK" button that closes it.
    static Popup CreateNoticePopup(const GenericPopupStyle& style,
                                   GenericPopupButtonColor color = GenericPopupButtonColor::Yellow);
    /// Explains what shards are.
    Popup CreateShardInfoPopupViewController();

    Popup CreateNetworkFailPopup(Action onRetry);
    /// Tells the player that their account is in use on another device. The popup has only one button, which continues
    /// the game on this device.
    Popup CreatePlayingElsewherePopup(Action onPlayHere);
    Popup CreateMaintenancePopup(Action onRetry);
    Popup CreateForceUpdatePopup(Action onUpdate);
    Popup CreateServerErrorPopup(Action onRetry);
    Popup CreateDiskFullPopup(const std::string& folder, Action onRetry);
    Popup CreateDisconnectedPopup(Action onReconnect);
    Popup CreateDisconnectedFromMatchPopup(Action onReconnect);
    Popup CreatePurchaseResultPopup(const std::string& message);
    Popup CreateConfirmPurchasePopup(const std::string& itemName, const std::string& currencyType,
                                     int64_t currencyAmount, Action onConfirm, Action onDecline);
    Popup CreateConfirmFinishPopup(const FinishTexts& texts, const std::string& currencyType, int64_t currencyAmount,
                                   Action onConfirm);
    Popup CreateNotEnoughCurrencyPopup();
    /// Says how much currency the player lacks. onConfirm is called when the player presses the button that leads to
    /// the store.
    Popup CreateNotEnoughCurrencyPopup(const std::string& currencyType, int64_t currencyAmount, Action onConfirm,
                                       Action onDecline);
    Popup CreateConfirmLeaveClanPopup(const std::string& clanName, Action onConfirm, Action onDecline);
    Popup CreateConfirmKickMemberPopup(const std::string& playerName, Action onConfirm, Action onDecline);
    Popup CreateLeagueProcessingResultsPopup();
    Popup CreateRestorePurchasesSuccess(Action onClose);
    Popup CreateRestorePurchasesTimedOut(Action onClose);
    Popup CreateDivAduzAlreadyOwnedSubscriptionPopup(Action onClose);
    /// Tells the player that it is too early to renew their DivAduz pass.
    Popup CreateDivAduzInvalidRenewalPopup();
    Popup CreateIncompatibleControllerPopup();
    Popup CreateJoinPartyErrorPopup();
    /// Asks whether to start a practice match, which earns no rewards.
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
    /// Offers another attempt at the arena for `cost` diamonds, or says that the player has too few.
    Popup CreateArenaPurchaseAttemptPopup(int cost);
    /// Asks the player to confirm that they want to delete their account. The button for that is disabled until the
    /// player has ticked all four statements.
    std::unique_ptr<CheckboxPopupViewController> CreateDeleteAccountPopup(Action deleteAccount,
                                                                          Action postDeleteAccount);
    /// Tells the player that their account has been deleted.
    Popup CreateAccountDeletedPopup(Action onStart);

    // Matches

    /// Creates the screen of the match whose scene is loaded.
    std::unique_ptr<MatchViewController> CreateGameplayViewController();
    /// Creates the screen of the flying tutorial. The tutorial's scene must be loaded.
    std::unique_ptr<TutorialViewController> CreateTutorialViewController();
    std::unique_ptr<Match::PlayerExperienceSelectionViewController> CreatePlayerExperienceSelectionViewController();

    // Onboarding of new players

    /// The messages are localization keys.
    std::unique_ptr<DialogViewController> CreateDialogViewController(DialogCharacterType characterType,
                                                                     std::vector<std::string> messages);
    /// delay is the number of seconds until the player can close the screen.
    std::unique_ptr<OnboardingInfoViewController> CreateOnboardingInfoViewController(const std::string& title,
                                                                                     std::vector<std::string> messages,
                                                                                     float delay);

    // Hangar and workshop

    std::unique_ptr<HangarViewController> CreateHangarViewController();
    /// Present it in place of the hangar. Its close button returns to the hangar.
    const Maker<ScreenshotViewController> CreateScreenshotViewController{*this};
    /// The workshop with all its tabs. SetInitialTab chooses the tab that is open at first.
    const Maker<WorkshopViewController> CreateWorkshopViewController{*this};
    std::unique_ptr<AircraftStoreViewController> CreateAircraftStoreViewController(
        const std::string& initialAircraftId = "");
    const Maker<UpgradeStoreViewController> CreateUpgradeStoreViewController{*this};
    /// A tab of the workshop, for the selected aircraft.
    const Maker<CustomizationViewController> CreateCustomizationViewController{*this};

    /// A tab of the workshop, for the selected aircraft.
    const Maker<StarUpViewController> CreateStarUpViewController{*this};

    // Inventory

    const Maker<InventoryViewController> CreateInventoryViewController{*this};
    const Maker<LoadoutViewController> CreateLoadoutViewController{*this};
    /// The consumable must have a next tier.
    std::unique_ptr<UpgradeItemViewController> CreateUpgradeItemViewController(const Consumable& consumable);
    const Maker<MetaItemShortcutPopupViewController> CreateMetaItemShortcutPopupViewController{*this};
    const Maker<MetaItemConfirmationPopupViewController> CreateMetaItemConfirmationPopupViewController{*this};

    // Rewards

    const Maker<LootboxInventoryViewController> CreateLootboxInventoryViewController{*this};
    const Maker<LootboxPopupViewController> CreateLootboxPopupViewController{*this};
    const Maker<LootboxDropRatePopupViewController> CreateLootboxDropRatePopupViewController{*this};
    const Maker<LootboxSlotsFullPopupViewController> CreateLootboxSlotsFullPopupViewController{*this};
    /// Call SetupWithRewards on the result once the contents of the lootbox are known.
    std::unique_ptr<LootboxOpeningViewController> CreateLootboxOpeningViewController(
        const LootboxOpeningOptions& options);
    std::unique_ptr<RewardsSummaryViewController> CreateRewardsSummaryViewController(bool speedUpAnimation);
    std::unique_ptr<RewardsSummaryViewController> CreateStratoConquestRewardsSummaryViewController();

    // Shop

    const Maker<StoreViewController> CreateStoreViewController{*this};
    const Maker<DailyLoginRewardViewController> CreateDailyLoginRewardViewController{*this};
    /// Call Setup with an offer before you present it.
    const Maker<OfferPopupViewController> CreateOfferPopupViewController{*this};
    const Maker<FirstPurchaseBonusPopupViewController> CreateFirstPurchaseBonusPopupViewController{*this};
    const Maker<IAPPiggyBankViewController> CreateIAPPiggyBankViewController{*this};
    const Maker<IAPPiggyBankFeatureInfoViewController> CreateIAPPiggyBankFeatureInfoViewController{*this};
    const Maker<DivAduzPopupViewController> CreateDivAduzPopupViewController{*this};

    // Quests

    const Maker<QuestsViewController> CreateQuestsViewController{*this};

    // Events. Functions for the three rushes throw if their event isn't configured

    std::unique_ptr<JetRushPopupViewController> CreateJetRushViewController();
    std::unique_ptr<BattleRushPopupViewController> CreateBattleRushPopupViewController();
    std::unique_ptr<SupplyRushPopupViewController> CreateSupplyRushPopupViewController();
    const Maker<StratoCupViewController> CreateStratoCupViewController{*this};
    /// Explains what scores points for the cup in one game mode.
    std::unique_ptr<StratoCupEventDetailsPopupViewController> CreateStratoCupEventDetailsPopupViewController(
        const std::string& gameModeKey);
    std::unique_ptr<RewardDetailsPopupViewController> CreateRewardDetailsPopupViewController(
        const std::vector<SimpleReward>& rewards);
    std::unique_ptr<ViewController> CreateArmsRaceViewController();

    // The conquest

    const Maker<StratoConquestTowerSelectionViewController> CreateStratoConquestTowerSelectionViewController{*this};
    const Maker<StratoConquestMoreInfoPopupViewController> CreateStratoConquestMoreInfoPopupViewController{*this};
    /// continuedRun is false for a run that has just been started.
    std::unique_ptr<StratoConquestViewController> CreateStratoConquestViewController(const std::string& towerId,
                                                                                     bool continuedRun);
    // Popups at the end of a run. The first one offers to continue a run that was ended by a mine
    std::unique_ptr<StratoConquestContinueRunPopupViewController> CreateStratoConquestContinueRunPopupViewController(
        const std::string& towerId, std::function<void()> continueCallback);
    std::unique_ptr<StratoConquestAbortRunPopupViewController> CreateStratoConquestAbortRunPopupViewController(
        const std::string& towerId, const Reward& rewards);
    std::unique_ptr<StratoConquestFinishedRunPopupViewController> CreateStratoConquestFinishedRunPopupViewController(
        const std::string& towerId, const Reward& rewards);

    // The arena

    const Maker<ArenaViewController> CreateArenaViewController{*this};
    const Maker<ArenaSquadViewController> CreateArenaSquadViewController{*this};
    const Maker<ArenaChallengeLineupViewController> CreateArenaChallengeLineupViewController{*this};
    /// Replays the player's last arena fight.
    const Maker<ArenaMatchViewController> CreateArenaMatchViewController{*this};
    std::unique_ptr<ArenaSummaryViewController> CreateArenaSummaryViewController(SummaryInfo winner, SummaryInfo loser);
    const Maker<ArenaRewardsPopupViewController> CreateArenaRewardsPopupViewController{*this};
    const Maker<BattleHistoryViewController> CreateBattleHistoryViewController{*this};

    // Battle pass

    const Maker<BattlePassViewController> CreateBattlePassViewController{*this};
    /// Sells the premium lane of a battle pass.
    std::unique_ptr<BattlePassPopupViewController> CreateBattlePassPopupViewController(int64_t battlePassId);
    std::unique_ptr<BattlePassAircraftSelectorPopupViewController> CreateBattlePassAircraftSelectorPopupViewController(
        const PaintJobConfig& paintJob, std::function<void(const std::string& aircraftId)> onConfirm);
    std::unique_ptr<BattlePassMissionsViewController> CreateBattlePassMissionsViewController(int64_t battlePassId);

    // Military contracts

    const Maker<MilitaryContractsViewController> CreateMilitaryContractsViewController{*this};
    /// Sells the contract, or its next level if the player has it.
    std::unique_ptr<MilitaryContractsPurchaseViewController> CreateMilitaryContractsPurchaseViewController(
        const std::string& contractId);
    const Maker<MilitaryContractsMoreInfoViewController> CreateMilitaryContractsMoreInfoViewController{*this};

    // From the lobby into a match

    std::unique_ptr<LobbyViewController> CreateLobbyViewController();
    std::unique_ptr<BattleViewController> CreateBattleViewController();
    const Maker<GameModeSelectionViewController> CreateGameModeSelectionViewController{*this};
    std::unique_ptr<MatchmakingViewController> CreateMatchmakingViewController(const std::string& gameMode,
                                                                               const std::string& region);
    /// Sets up a new party for this game mode.
    std::unique_ptr<PartySetupViewController> CreatePartySetupViewController(const std::string& gameMode);
    const Maker<FuelDetailsViewController> CreateFuelDetailsViewController{*this};
    /// Call SetupView before you present it.
    const Maker<FuelConfirmationViewController> CreateFuelConfirmationViewController{*this};

    // Ranks, leagues and leaderboards

    const Maker<RanksViewController> CreateRanksViewController{*this};
    /// Call Show with the old and the new rank before you present it.
    const Maker<RankUpViewController> CreateRankUpViewController{*this};
    /// Tells the player that their league has changed.
    const Maker<LeagueChangeViewController> CreateLeagueChangeViewController{*this};
    const Maker<LeagueProgressionViewController> CreateLeagueProgressionViewController{*this};
    /// initial is the leaderboard that is shown first.
    std::unique_ptr<LeaderboardViewController> CreateLeaderboardViewController(LeaderboardType initial);

    // Settings, inbox and reminders

    std::unique_ptr<SettingsViewController> CreateSettingsViewController();
    const Maker<MutedPlayerListViewController> CreateMutedPlayerListViewController{*this};
    const Maker<InboxViewController> CreateInboxViewController{*this};
    const Maker<RatingViewController> CreateRatingViewController{*this};

    // Player profiles

    std::unique_ptr<PlayerProfileViewController> CreatePlayerProfileViewController(const std::string& playerId);
    std::unique_ptr<ReportViewController> CreateReportViewController(const ReportInfo& reportInfo);
    const Maker<ChangeNameViewController> CreateChangeNameViewController{*this};
    const Maker<ChangeFlagViewController> CreateChangeFlagViewController{*this};

    // Clans

    /// Creates a clan, or edits the player's clan if they have one.
    const Maker<Stratolance::CreateClanViewController> CreateCreateClanViewController{*this};
    /// Shows the page of the player's own clan.
    std::unique_ptr<ClanViewController> CreatePlayerClanViewController();
    /// Shows the page of another clan.
    std::unique_ptr<ClanViewController> CreateClanViewController(const MetagameClan& clan);
    /// Lets players without a clan search for one or create their own.
    const Maker<JoinClanViewController> CreateJoinClanViewController{*this};
    const Maker<SearchClanViewController> CreateSearchClanViewController{*this};
    /// Shows the current war if warId is empty.
    std::unique_ptr<ClanWarsViewController> CreateClanWarsViewController(const std::string& warId);
    const Maker<ClanWarsInfoPopupViewController> CreateClanWarsInfoPopupViewController{*this};
    std::unique_ptr<ClanWarsRewardProgressionViewController> CreateClanWarsRewardProgressionViewController(
        const MetagameClanWar& war);
    const Maker<ClanWarsRewardsViewController> CreateClanWarsRewardsViewController{*this};
    /// Lets the player design a clan's badge, beginning with the given one.
    std::unique_ptr<ClanBadgeViewController> CreateClanBadgeCreationViewController(const protos::ClanBadge& clanBadge);

    // The account

    const Maker<AccountSyncViewController> CreateAccountSyncViewController{*this};
    std::unique_ptr<GdprViewController> CreateGdprViewController();
    std::unique_ptr<AccountBannedViewController> CreateAccountBannedView(Engine::DateTime bannedUntil,
                                                                         const std::string& abuseTypeKey,
                                                                         const std::string& playerId);

private:
    /// Returns the current services. Call it only after Inject.
    ScreenServices Services();
    GameplayServices MatchServices();
    bool OpenHelp(const std::string& address);

    RemoteConfigCollection& configCollection;
    GameCollections& collections;
    IAppDelegate& appDelegate;
    const std::unique_ptr<Dravo::Modules::CustomerSupportModule::CustomerSupport> customerSupport;
    const std::unique_ptr<Match::AircraftVisualCollection> aircraftVisuals;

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
