/*
 * Sells a contract or its next level in a popup. The constructor copies the contract, and the
 * view, the price and the choice between buying and upgrading all rest on that copy. A click
 * passes the checks in OnPurchase and a confirmation before Purchase or Upgrade sends the request
 * with the button blocked. Because the cache can move on meanwhile, IsOutdated compares its level
 * with the copy, and the popup closes if they differ.
 */
#include "screens/contracts/MilitaryContractsPurchaseViewController.h"

#include "core/audio/AudioManager.h"
#include "core/utilities/FormatUtils.h"
#include "data/GameCollections.h"
#include "metagame/contracts/MetagameMilitaryContractsRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/contracts/MilitaryContractsViewController.h"
#include "screens/rewards/RewardsSummaryViewController.h"
#include "ui/framework/ScreenHold.h"

namespace Stratolance {

const Engine::RegisterComponents<MilitaryContractsPurchaseView> registered;

namespace MilitaryContractPurchaseSounds {
constexpr uint32_t Click = AudioEvents::ContractPrice, NotEnough = AudioEvents::ContractTooExpensive,
                   Purchased = AudioEvents::ContractSigned, Upgraded = AudioEvents::ContractUpgraded;
}

void MilitaryContractsPurchaseView::Describe(Engine::Fields& fields) {
    fields("closeButton", closeButton)("backdrop", backdrop)("purchaseButton", purchaseButton);
    fields("popupTitleText", popupTitleText)("rewardImage", rewardImage)("rewardText", rewardText);
    fields("rateText", rateText)("capacityText", capacityText)("timeToFillText", timeToFillText);
    fields("upgradeMessageText", upgradeMessageText);
}

void MilitaryContractsPurchaseView::Setup(const MilitaryContract& contract, const std::string& rewardName,
                                          const std::string& rewardSprite) {
    const bool upgrade = contract.IsPurchased();
    // An upgrade shows the present and the next value as a range, a first purchase only the next
    // one. Rates of 10 and 15 appear as a range from 10 to 15, or as just 15.
    const auto compare = [upgrade](const std::string& now, const std::string& next) {
        return upgrade ? FormatUtils::FormatRange(now, next) : next;
    };
    popupTitleText->SetText(contract.GetContractName(true));
    rewardImage->SetPicture(rewardSprite);
    rewardText->SetText(rewardName);
    rateText->SetText(compare(contract.GetRateInHoursText(false), contract.GetRateInHoursText(true)));
    capacityText->SetText(compare(contract.GetCapacityText(false), contract.GetCapacityText(true)));
    timeToFillText->SetText(compare(contract.GetTimeToFillText(false, true), contract.GetTimeToFillText(true, true)));
    upgradeMessageText->Owner().SetActive(upgrade);
    // The message names the level being bought, so a contract at level 2 announces level 3.
    upgradeMessageText->SetText(Dravo::LocalizationManager::GetLocalizedString("militaryContracts_upgrade_message",
                                                                               contract.currentLevelNumber + 1));
    // Falls back on an empty price, so a contract without a next level doesn't dereference null.
    // OnPurchase ignores clicks in that case.
    const Price price = contract.nextLevel ? contract.nextLevel->price : Price();
    purchaseButton->Setup({price.hard, price.soft}, [this](const std::string&) { PurchaseAction(); });
}

MilitaryContractsPurchaseViewController::MilitaryContractsPurchaseViewController(const ScreenServices& services,
                                                                                 std::string contractId)
    : ScreenServices(services), contractId(std::move(contractId)) {
    // this-> matters here: the parameter of the same name has been moved from and would no longer
    // hold the id. If nothing is found, the contract keeps its default value.
    if (const auto* found = caches.militaryContracts->Contracts().Find(this->contractId)) contract = *found;
}

void MilitaryContractsPurchaseViewController::Present() {
    view->Setup(contract, GetContractItemName(contract.item, collections.consumables),
                GetContractItemSprite(contract.item, collections.consumables));
    CloseOnClick({view->closeButton, view->backdrop});
    subscriptions += view->PurchaseAction.Subscribe([this] { OnPurchase(); });
}

// The order of the checks counts. The next level must exist before its price is read, and an
// outdated offer closes before the player is asked to confirm a price that may no longer apply.
void MilitaryContractsPurchaseViewController::OnPurchase() {
    if (!contract.nextLevel) return;
    if (IsOutdated()) return Close();
    AudioManager::SendAudioEvent(MilitaryContractPurchaseSounds::Click);
    const PurchaseInfo price(contract.nextLevel->price, caches.player->Tier());
    if (!caches.player->CanPurchase(price)) {
        AudioManager::SendAudioEvent(MilitaryContractPurchaseSounds::NotEnough);
        // Stops before the confirmation, so no request is sent for a price the player can't pay.
        return HandleNotEnoughCurrency(*this, *this, price);
    }
    HandleConfirmPurchase(*this, *this, contract.GetContractName(false), price,
                          [this] { contract.IsPurchased() ? Upgrade() : Purchase(); });
}

// The button is blocked before sending, so a second click can't order the contract twice. It is
// released if the request wasn't sent or fails; success closes the popup.
void MilitaryContractsPurchaseViewController::Purchase() {
    view->PurchaseButton().SetBlocked(true);
    const bool sent = requestors->militaryContracts->PurchaseContract(
        contractId, WhileAlive([this] { Close(); }), WhileAlive([this](const auto&...) { OnFailure(); }));
    if (!sent) return view->PurchaseButton().SetBlocked(false);
    AudioManager::SendAudioEvent(MilitaryContractPurchaseSounds::Purchased);
}

// Works like Purchase, except that the answer can carry a reward. An empty one closes the popup at
// once, otherwise the reward summary comes first.
void MilitaryContractsPurchaseViewController::Upgrade() {
    view->PurchaseButton().SetBlocked(true);
    const bool sent = requestors->militaryContracts->UpgradeContract(
        contractId, WhileAlive([this, hold = ScreenHold(*this)](const Reward& reward) {
            reward.IsEmpty() ? Close() : ShowRewards(reward);
        }),
        WhileAlive([this](const auto&...) { OnFailure(); }));
    if (!sent) view->PurchaseButton().SetBlocked(false);
}

// Releases the button for another try, unless the contract has changed in the meantime and the
// offer is out of date.
void MilitaryContractsPurchaseViewController::OnFailure() {
    view->PurchaseButton().SetBlocked(false);
    if (IsOutdated()) Close();
}

bool MilitaryContractsPurchaseViewController::IsOutdated() const {
    const MilitaryContract* now = caches.militaryContracts->Contracts().Find(contractId);
    // A contract that has vanished from the cache counts as outdated too. If the popup opened at
    // level 2 and the cache now says 3, the price and figures on screen belong to a level already
    // reached.
    return !now || now->currentLevelNumber != contract.currentLevelNumber;
}

void MilitaryContractsPurchaseViewController::ShowRewards(const Reward& reward) {
    // Another view, such as the confirmation, may still be open when the answer arrives. The
    // reward is captured by value because the routine can run after the callback has returned.
    view->StartRoutine(WaitUntilNoViewIsPresented([this, reward] {
        auto summary = factory.CreateRewardsSummaryViewController(true);
        summary->SetRewards(reward);
        // Subscribed before the summary is presented and moved away. This popup stays underneath
        // and closes once the summary is dismissed.
        subscriptions += summary->AfterDismiss.Subscribe([this] { Close(); });
        PresentViewController(std::move(summary));
        AudioManager::SendAudioEvent(MilitaryContractPurchaseSounds::Upgraded);
    }));
}

}  // namespace Stratolance
