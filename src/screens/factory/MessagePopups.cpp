/*
 * Builds the popups that inform the player or ask for a decision, with localized texts. A method
 * picks texts, colours and actions and mostly leaves the wiring to Notice, Answer or Question,
 * which decide what closing the popup does; Inevitable extends that to the back key. Methods that
 * need another mix call the setup methods of the popup themselves. The popups are returned to the
 * caller, who owns them, and their effects happen later in callbacks. Some of those use the
 * wireframe, caches or requestors, so Inject must have been called.
 */
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/DivAduzData.h"
#include "engine/base/Text.h"
#include "engine/world/World.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "metagame/arena/MetagameArenaRequestor.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/ViewControllerFactory.h"
#include "screens/arena/ArenaLocalizer.h"
#include "screens/common/PurchaseUtils.h"
#include "screens/customization/CustomizationUtils.h"
#include "screens/hangar/HangarViewController.h"
#include "ui/framework/SceneWireframe.h"
#include "ui/framework/popups/CheckboxPopupViewController.h"
#include "ui/framework/popups/GenericPopupViewController.h"
#include "ui/framework/popups/ToggleOptionPopupViewController.h"

namespace Stratolance {
namespace {

using PopupColor = GenericPopupButtonColor;

// Holds a real, empty function, so it can be called and tests as set. An empty Action made with {}
// does neither, so the two are not interchangeable.
const ViewControllerFactory::Action DoNothing = [] {};

// The arguments fill the placeholders of the localized text in the order given, so a translation
// and its call must agree on that order.
template <class... Args>
std::string PopupText(std::string_view key, const Args&... arguments) {
    return Dravo::LocalizationManager::GetLocalizedString(key, arguments...);
}
// With no button, closing is the one thing left to do, and onClose runs then. Callers that have
// nothing to do afterwards can leave it out.
ViewControllerFactory::Popup Notice(const GenericPopupStyle& style, ViewControllerFactory::Action onClose = DoNothing) {
    auto popup = std::make_unique<GenericPopupViewController>();
    popup->SetupNoButton(style, std::move(onClose));
    return popup;
}

/// Returns a popup with one button. Closing the popup does the same as the button.
ViewControllerFactory::Popup Answer(const GenericPopupStyle& style, PopupColor color, std::string_view buttonKey,
                                    ViewControllerFactory::Action action, bool showGameplayControllerButtons = false) {
    auto popup = std::make_unique<GenericPopupViewController>();
    // The action is handed over twice, once for the button and once for closing, so it is copied.
    // Moving it into either place could leave the other without an action.
    popup->SetupSingleButton(style, {color, CapitalText(buttonKey), action}, action, showGameplayControllerButtons);
    return popup;
}

/// Lets the popup's close action happen however the player closes it, even with the back key.
ViewControllerFactory::Popup Inevitable(ViewControllerFactory::Popup popup) {
    // The cast is unchecked, so pass only popups whose object really is a
    // GenericPopupViewController, as those from Notice and Answer are.
    static_cast<GenericPopupViewController&>(*popup).LetBackAct();
    return popup;
}

/// Returns a popup with a white "cancel" button on the left. Closing the popup also calls onDecline.
ViewControllerFactory::Popup Question(const GenericPopupStyle& style, const GenericPopupButtonData& confirm,
                                      ViewControllerFactory::Action onDecline = DoNothing) {
    auto popup = std::make_unique<GenericPopupViewController>();
    // onDecline serves both the cancel button and closing, so it is copied rather than moved. The
    // confirm action is tied to its button alone, so closing can never count as consent.
    popup->SetupTwoButtons(style, {PopupColor::White, CapitalText("cancel"), onDecline}, confirm, onDecline);
    return popup;
}

// Only the exact type "hard" gets the first colour; any other string, even a misspelt one, gets
// the second. The localized text receives the icon, the colour and the formatted amount, in that
// order.
std::string CurrencyMessage(std::string_view key, const std::string& currencyType, int64_t amount) {
    const char* color = currencyType == "hard" ? "#67D3FF" : "#EBC732";
    return PopupText(key, TextUtils::GetCurrencyIcon(currencyType), color, FormatUtils::FormatInteger(amount));
}

}  // namespace

// The popup comes without texts, buttons or actions, so the caller has to set it up before showing
// it.
ViewControllerFactory::Popup ViewControllerFactory::CreateGenericPopupViewController() {
    return std::make_unique<GenericPopupViewController>();
}

// For texts that the caller has already localized. Neither the button nor closing has any effect
// beyond the popup.
ViewControllerFactory::Popup ViewControllerFactory::CreateNoticePopup(const GenericPopupStyle& style,
                                                                      GenericPopupButtonColor color) {
    return Answer(style, color, "ok", DoNothing);
}

// selectedOptionIndex refers to a position in optionTitles and is not checked against its size
// here. The titles and the callback come by value and are moved into the popup.
std::unique_ptr<ToggleOptionPopupViewController> ViewControllerFactory::CreateToggleOptionPopupViewController(
    std::string popupTitle, std::vector<std::string> optionTitles, int selectedOptionIndex,
    std::function<void(const ChooseOptionInfo&)> onChooseOption) {
    auto popup = std::make_unique<ToggleOptionPopupViewController>();
    popup->SetupView({std::move(popupTitle), std::move(optionTitles), selectedOptionIndex, std::move(onChooseOption)});
    return popup;
}

ViewControllerFactory::Popup ViewControllerFactory::CreateShardInfoPopupViewController() {
    // Passes its own view to the popup, in place of the one that the default constructor would
    // use. Title, message and closing still work as in other generic popups.
    auto popup = std::make_unique<GenericPopupViewController>(Engine::MakeView<ShardInfoPopupView>());
    popup->SetupNoButton({CapitalText("shards"), PopupText("shardInfoMessage")}, [] {});
    return popup;
}

// Connection

ViewControllerFactory::Popup ViewControllerFactory::CreateNetworkFailPopup(Action onRetry) {
    // Answer gives closing the same action as the button, so a player who closes this popup also
    // retries and is not left without a connection attempt.
    return Answer({CapitalText("failedToConnectTitle"), PopupText("failedToConnectMessage")}, PopupColor::Yellow,
                  "tryAgain", std::move(onRetry));
}

ViewControllerFactory::Popup ViewControllerFactory::CreatePlayingElsewherePopup(Action onPlayHere) {
    auto popup = std::make_unique<GenericPopupViewController>();
    // Not built with Answer, because closing must not do the same as the button: only pressing
    // "playHere" runs onPlayHere. The last argument, the close action, is empty.
    popup->SetupSingleButton({CapitalText("playingElsewhereTitle"), PopupText("playingElsewhereMessage")},
                             {PopupColor::Yellow, CapitalText("playHere"), std::move(onPlayHere)}, {});
    return popup;
}

// Closing also retries. If maintenance is still going on, the caller has to show a new popup.
ViewControllerFactory::Popup ViewControllerFactory::CreateMaintenancePopup(Action onRetry) {
    return Answer({CapitalText("maintenanceTitle"), PopupText("maintenanceMessage")}, PopupColor::Yellow, "tryAgain",
                  std::move(onRetry));
}

ViewControllerFactory::Popup ViewControllerFactory::CreateForceUpdatePopup(Action onUpdate) {
    if (!onUpdate) {  // if the new version can't be downloaded from here
        // An empty onUpdate selects this variant. Since Answer is used, both "ok" and closing the
        // popup quit the game, so the player can't go on with the old version.
        return Answer({CapitalText("forceUpdateTitle"), PopupText("forceUpdateMessage")}, PopupColor::Yellow, "ok",
                      [] { Engine::World::Current().Quit(); });
    }
    auto popup = std::make_unique<GenericPopupViewController>();
    // Here only the button starts the update. Closing has an empty action, so it neither updates
    // nor quits.
    popup->SetupSingleButton({CapitalText("forceUpdateTitle"), PopupText("forceUpdateMessage")},
                             {PopupColor::Green, CapitalText("update"), std::move(onUpdate)}, {});
    return popup;
}

ViewControllerFactory::Popup ViewControllerFactory::CreateServerErrorPopup(Action onRetry) {
    return Answer({CapitalText("serverErrorTitle"), PopupText("serverErrorMessage")}, PopupColor::Yellow, "tryAgain",
                  std::move(onRetry));
}

ViewControllerFactory::Popup ViewControllerFactory::CreateDiskFullPopup(const std::string& folder, Action onRetry) {
    // Tags are removed after the folder has been inserted, so that a folder name containing
    // something like a tag can't change how the message looks. This also removes tags from the
    // translated text itself.
    return Answer({CapitalText("diskFullTitle"), Engine::WithoutTags(PopupText("diskFullMessage", folder))},
                  PopupColor::Yellow, "tryAgain", std::move(onRetry));
}

// onStart also runs when the popup is closed, so the player moves on from the deleted account
// either way.
ViewControllerFactory::Popup ViewControllerFactory::CreateAccountDeletedPopup(Action onStart) {
    return Answer({CapitalText("deleteAccountConfirmationPopupTitle"), PopupText("deleteAccountConfirmationPopupText")},
                  PopupColor::Yellow, "start", std::move(onStart));
}

ViewControllerFactory::Popup ViewControllerFactory::CreateDisconnectedPopup(Action onReconnect) {
    return Answer({CapitalText("disconnectedTitle"), PopupText("disconnectedMessage")}, PopupColor::Yellow, "reconnect",
                  std::move(onReconnect));
}

ViewControllerFactory::Popup ViewControllerFactory::CreateDisconnectedFromMatchPopup(Action onReconnect) {
    // The final true asks for gameplay controller buttons, which Answer leaves off by default.
    // Inevitable is needed because the match connection is gone: leaving with the back key must
    // run onReconnect too.
    return Inevitable(Answer({CapitalText("disconnectedTitle"), PopupText("disconnectedMessage2")}, PopupColor::Yellow,
                             "ok", std::move(onReconnect), true));
}

// Purchases

ViewControllerFactory::Popup ViewControllerFactory::CreatePurchaseResultPopup(const std::string& message) {
    // The message is shown as it is, not looked up as a key, so the caller must pass a finished,
    // localized text.
    return Answer({CapitalText("store"), message}, PopupColor::Yellow, "ok", DoNothing);
}

ViewControllerFactory::Popup ViewControllerFactory::CreateConfirmPurchasePopup(const std::string& itemName,
                                                                               const std::string& currencyType,
                                                                               int64_t currencyAmount, Action onConfirm,
                                                                               Action onDecline) {
    // The item name goes into the title, and the price into the message. onDecline runs for the
    // cancel button and for closing, so a caller that waits for an answer hears of a refusal in
    // both cases.
    return Question({CapitalText("confirmPurchaseTitle", itemName),
                     CurrencyMessage("confirmPurchaseMessage", currencyType, currencyAmount)},
                    {PopupColor::Green, CapitalText("confirm"), std::move(onConfirm)}, std::move(onDecline));
}

ViewControllerFactory::Popup ViewControllerFactory::CreateConfirmFinishPopup(const FinishTexts& texts,
                                                                             const std::string& currencyType,
                                                                             int64_t currencyAmount, Action onConfirm) {
    // The texts hold localization keys, not finished texts. The message key must belong to a text
    // that takes an icon, a colour and an amount, as CurrencyMessage supplies them. A refusal is
    // not reported to the caller.
    return Question({CapitalText(texts.title), CurrencyMessage(texts.message, currencyType, currencyAmount)},
                    {PopupColor::Green, CapitalText("confirm"), std::move(onConfirm)}, DoNothing);
}

// This overload only informs and leads nowhere. Use the one with parameters to name the amount and
// offer a way to the store.
ViewControllerFactory::Popup ViewControllerFactory::CreateNotEnoughCurrencyPopup() {
    auto popup = std::make_unique<GenericPopupViewController>();
    popup->SetupSingleButton({PopupText("notEnoughCurrencyTitle"), PopupText("notEnoughCurrency")},
                             {PopupColor::Yellow, PopupText("ok"), {}}, DoNothing);
    return popup;
}

ViewControllerFactory::Popup ViewControllerFactory::CreateNotEnoughCurrencyPopup(const std::string& currencyType,
                                                                                 int64_t currencyAmount,
                                                                                 Action onConfirm, Action onDecline) {
    // The button takes one finished string, so the icon and the word are joined here with a space
    // between them.
    std::string store = TextUtils::GetIconMesh(TextUtils::IconStore) + " " + CapitalText("store");
    // Opening the store is up to onConfirm; this method does not navigate. Cancelling and closing
    // both run onDecline.
    return Question({CapitalText("notEnoughCurrencyTitle"),
                     CurrencyMessage("notEnoughCurrencyMessage", currencyType, currencyAmount)},
                    {PopupColor::Yellow, store, std::move(onConfirm)}, std::move(onDecline));
}

ViewControllerFactory::Popup ViewControllerFactory::CreateRestorePurchasesSuccess(Action onClose) {
    // Inevitable makes sure that onClose also runs after the back key, so the caller can rely on
    // it to continue after a successful restore.
    return Inevitable(Answer({CapitalText("restorePurchases"), PopupText("restorePurchasesSuccess")},
                             PopupColor::Yellow, "close", std::move(onClose)));
}

ViewControllerFactory::Popup ViewControllerFactory::CreateRestorePurchasesTimedOut(Action onClose) {
    // Closing runs onClose as the button does, but the back key is not given that role here, in
    // contrast to the popup for success.
    return Answer({CapitalText("restorePurchases"), PopupText("restorePurchasesTimedOut")}, PopupColor::Yellow, "close",
                  std::move(onClose));
}

ViewControllerFactory::Popup ViewControllerFactory::CreateDivAduzAlreadyOwnedSubscriptionPopup(Action onClose) {
    return Answer({CapitalText("divAduzPass"), PopupText("divAduzSubscriptionMoved")}, PopupColor::Yellow, "close",
                  std::move(onClose));
}

ViewControllerFactory::Popup ViewControllerFactory::CreateDivAduzInvalidRenewalPopup() {
    // The cast drops the fraction: 3.9 days left are shown as 3, and less than a day as 0. The end
    // of the pass must be in UTC like the current time, or the difference would be off by the time
    // zone.
    const int daysLeft = int((cacheCollection->player->DivAduzPassUntil() - AppDateTime::UtcNow()).TotalDays());
    // The message takes the days left first and then the number of days before the end at which
    // renewal opens. Swapping them would still compile, since both are plain values.
    return Answer({CapitalText("divAduzRenewal"),
                   PopupText("tooEarlyToRenewDivAduzPass", daysLeft, configCollection.DivAduz().DaysBeforeRenewal())},
                  PopupColor::Yellow, "close", DoNothing);
}

ViewControllerFactory::Popup ViewControllerFactory::CreateAdPlaybackErrorPopup(const std::string& errorId) {
    // The error id becomes part of the key: "timeout" would look up "adPlaybackErrorMsg_timeout".
    // Every id that can arrive here therefore needs its own localized text.
    return Answer({CapitalText("adPlaybackErrorTitle"), PopupText("adPlaybackErrorMsg_" + errorId)}, PopupColor::Yellow,
                  "ok", DoNothing);
}

// Clans, parties, leagues

ViewControllerFactory::Popup ViewControllerFactory::CreateConfirmLeaveClanPopup(const std::string& clanName,
                                                                                Action onConfirm, Action onDecline) {
    // Confirming is red here, while purchases use green. Cancelling and closing both report to
    // onDecline, and the clan is left only if onConfirm does it.
    return Question({CapitalText("confirmLeaveClanTitle"), PopupText("confirmLeaveClanMessage", clanName)},
                    {PopupColor::Red, CapitalText("confirm"), std::move(onConfirm)}, std::move(onDecline));
}

ViewControllerFactory::Popup ViewControllerFactory::CreateConfirmKickMemberPopup(const std::string& playerName,
                                                                                 Action onConfirm, Action onDecline) {
    // The player name is only shown. Which member is removed depends on what the caller captured
    // in onConfirm, so the two must match.
    return Question({CapitalText("confirmKickMemberTitle"), PopupText("confirmKickMemberMessage", playerName)},
                    {PopupColor::Red, CapitalText("confirm"), std::move(onConfirm)}, std::move(onDecline));
}

ViewControllerFactory::Popup ViewControllerFactory::CreateJoinPartyErrorPopup() {
    return Answer({CapitalText("partyDisplayName"), PopupText("partyJoinError")}, PopupColor::Yellow, "ok", DoNothing);
}

ViewControllerFactory::Popup ViewControllerFactory::CreatePracticeConfirmationPopup(Action onConfirm) {
    auto popup = std::make_unique<GenericPopupViewController>();
    // Question is not used because its left button always says "cancel", and this one has to say
    // "no". Only "yes" carries an action; refusing or closing starts nothing.
    popup->SetupTwoButtons({CapitalText("noRewardsFromPracticeTitle"), PopupText("noRewardsFromPracticeMessage")},
                           {PopupColor::White, CapitalText("no"), {}},
                           {PopupColor::Green, CapitalText("yes"), std::move(onConfirm)}, DoNothing);
    return popup;
}

ViewControllerFactory::Popup ViewControllerFactory::CreateLeagueProcessingResultsPopup() {
    // There is no button and no action, because the player can't do anything but wait for the
    // results.
    return Notice({CapitalText("leagueResults"), PopupText("leagueResultsDescription")});
}

// Gamepads

ViewControllerFactory::Popup ViewControllerFactory::CreateIncompatibleControllerPopup() {
    return Notice({CapitalText("inputDevicePopupTitle"), PopupText("inputDeviceNotSupportedByOsVersion")});
}

ViewControllerFactory::Popup ViewControllerFactory::CreateInputInfoViewController() {
    return Answer({CapitalText("inputDevicePopupTitle"), PopupText("inputDevicePopupMessage")}, PopupColor::Yellow,
                  "ok", DoNothing);
}

// Decals and items

ViewControllerFactory::Popup ViewControllerFactory::CreateConfirmDecalActivationPopup(const std::string& aircraftName,
                                                                                      const std::string& timeDuration,
                                                                                      Action onConfirm) {
    // Without onDecline, Question falls back to DoNothing, so the caller is not told about a
    // refusal and must not wait for one. The duration arrives as formatted text.
    return Question({CapitalText("decalConfirmationPopupActivationTitle"),
                     PopupText("decalConfirmationPopupActivationMessage", aircraftName, timeDuration)},
                    {PopupColor::Green, CapitalText("yes"), std::move(onConfirm)});
}

ViewControllerFactory::Popup ViewControllerFactory::CreateConfirmDecalSwapPopup(const std::string& previousAircraftName,
                                                                                const std::string& newAircraftName,
                                                                                Action onConfirm) {
    // The previous aircraft comes first and the new one second. Both are strings, so the compiler
    // won't notice if a caller mixes them up, and the message would describe the swap backwards.
    return Question({CapitalText("decalConfirmationPopupSwapTitle"),
                     PopupText("decalConfirmationPopupSwapMessage", previousAircraftName, newAircraftName)},
                    {PopupColor::Green, CapitalText("yes"), std::move(onConfirm)});
}

ViewControllerFactory::Popup ViewControllerFactory::CreateConfirmDecalRemovalPopup(
    const std::string& removedDecalName, const std::string& currentAircraftName, Action onConfirm) {
    // Takes the decal first and then the aircraft it is on; the order must match the placeholders
    // of the message.
    return Question({CapitalText("decalConfirmationPopupRemoveTitle"),
                     PopupText("decalConfirmationPopupRemoveMessage", removedDecalName, currentAircraftName)},
                    {PopupColor::Green, CapitalText("yes"), std::move(onConfirm)});
}

ViewControllerFactory::Popup ViewControllerFactory::CreateCustomizationNotAllowedErrorPopup(
    CustomizationNotAllowedReason reason) {
    // The reason is turned into text by GetReasonLocalizedMessage, so a new reason has to be given
    // a text there, not here.
    return Answer({PopupText("customizationSelectionFailed"), GetReasonLocalizedMessage(reason)}, PopupColor::Yellow,
                  "ok", DoNothing);
}

ViewControllerFactory::Popup ViewControllerFactory::CreateConfirmItemActivationPopup(
    const std::string& itemNameLocalized, Action onConfirm, Action onDecline) {
    // Unlike the decal popups, this one reports a refusal through onDecline, whether the player
    // cancels or closes it.
    return Question(
        {CapitalText("itemActivationPopupTitle"), PopupText("itemActivationPopupMessage", itemNameLocalized)},
        {PopupColor::Green, CapitalText("yes"), std::move(onConfirm)}, std::move(onDecline));
}

ViewControllerFactory::Popup ViewControllerFactory::CreateItemActivationErrorPopup(const std::string& metaItemId) {
    // Builds the key from the item id, so each item whose activation can fail needs a text under
    // "itemActivationErrorMsg_" plus its id.
    return Answer({CapitalText("itemActivationErrorTitle"), PopupText("itemActivationErrorMsg_" + metaItemId)},
                  PopupColor::Yellow, "ok", DoNothing);
}

// Arena

ViewControllerFactory::Popup ViewControllerFactory::CreateArenaNoChallengersAvailablePopup() {
    return Notice(
        {ArenaLocalizer::ArenaNoChallengersAvailableTitle(), ArenaLocalizer::ArenaNoChallengersAvailableText()});
}

ViewControllerFactory::Popup ViewControllerFactory::CreateArenaSeasonEndErrorPopup() {
    // The lambda runs when the popup closes, so the hangar is created only then and with the
    // wireframe set at that time. It captures this, so the factory must outlive the popup.
    // Inevitable keeps the back key from leaving the player in an arena whose season has ended.
    return Inevitable(Notice({ArenaLocalizer::ArenaSeasonEndErrorTitle(), ArenaLocalizer::ArenaSeasonEndErrorText()},
                             [this] { wireframe->PresentViewController(CreateHangarViewController()); }));
}

ViewControllerFactory::Popup ViewControllerFactory::CreateArenaPurchaseAttemptPopup(int cost) {
    // Having exactly the price is enough: with a cost of 50, a balance of 50 goes on and 49 gets
    // the notice. The cached balance is compared once, when the popup is created, and not again on
    // the click.
    if (cacheCollection->player->HardCurrency() < cost) {
        return Notice({CapitalText("notEnoughCurrencyTitle"), PopupText("notEnoughDiamonds")});
    }
    auto popup = std::make_unique<GenericPopupViewController>();
    // The price serves as the caption of the confirm button, so the player sees the cost right
    // where it is accepted.
    const std::string price = TextUtils::GetIconMesh(TextUtils::IconHard) + " " + FormatUtils::FormatInteger(cost);
    popup->SetupTwoButtons({ArenaLocalizer::ArenaNoMoreAttemptsTitle(), ArenaLocalizer::ArenaNoMoreAttemptsText()},
                           {PopupColor::Red, CapitalText("cancel"), DoNothing},
                           {PopupColor::Green, price,
                            [this, cost] {
                                // After midnight, the player has free attempts again.
                                const ArenaInfo* arena = cacheCollection->arena->ArenaInfo();
                                // Checked on the click and not on creation, since the popup may
                                // stay open past midnight. Without arena info the purchase goes
                                // ahead, because nothing shows that a free attempt exists.
                                if (arena && arena->GetDailyMatchCountData().CanPlay()) return;
                                // The cost was captured by value, so the amount sent is the one
                                // shown on the button, even if the price has changed since.
                                requestorCollection->arena->PurchaseArenaAttempt(cost);
                            }},
                           DoNothing);
    return popup;
}

// Account

std::unique_ptr<CheckboxPopupViewController> ViewControllerFactory::CreateDeleteAccountPopup(Action deleteAccount,
                                                                                             Action postDeleteAccount) {
    auto popup = std::make_unique<CheckboxPopupViewController>();
    // The callbacks below are stored in the popup itself, so they use a plain pointer; owning the
    // popup from inside it would keep it alive forever. Returning the unique_ptr does not move the
    // object, so the pointer stays valid.
    CheckboxPopupViewController* raw = popup.get();
    std::vector<OptionCheckbox> statements;
    // Looks up deleteAccountPopupQuestion1 to deleteAccountPopupQuestion4. Adding a statement
    // takes a new localized text and a higher limit here.
    for (int number = 1; number <= 4; ++number) {
        statements.push_back({PopupText("deleteAccountPopupQuestion" + std::to_string(number))});
    }
    // The order matters: the deletion is started first, then the popup is dismissed, and
    // postDeleteAccount comes last, so that what it shows does not compete with this popup.
    auto onClick = [raw, deleteAccount = std::move(deleteAccount), postDeleteAccount = std::move(postDeleteAccount)] {
        deleteAccount();
        raw->DismissViewController();
        postDeleteAccount();
    };
    // Designated initializers must follow the order in which the fields are declared, so don't
    // rearrange them.
    popup->Setup({.options = std::move(statements),
                  .popupTitle = CapitalText("deleteAccountPopupTitle"),
                  .button = ButtonConfig{CapitalText("confirm"), std::move(onClick), PopupColor::Red},
                  .onSelect = [raw](const std::vector<bool>& ticked) {
                      // Finding no false means that all are ticked: true, true, false, true keeps
                      // the button locked. It runs on each selection, so unticking a statement
                      // locks the button again.
                      bool all = std::find(ticked.begin(), ticked.end(), false) == ticked.end();
                      all ? raw->UnlockButton() : raw->LockButton();
                  }});
    return popup;
}

}  // namespace Stratolance
