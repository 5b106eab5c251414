/*
 * Fills one row of the contract list and keeps its figures current. Setup stores a copy of the
 * contract and sets everything that depends on level or rank, while Tick refreshes just the
 * collected amount, the time left and the bar. A contract that isn't bought yet shows the figures
 * of its next level and a purchase button in place of the upgrade button. Clicks leave the row as
 * events that carry the contract's id.
 */
#include "screens/contracts/MilitaryContractItem.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/progress/RankData.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

using Dravo::LocalizationManager;

const Engine::RegisterComponents<MilitaryContractItem> registered;

/// Returns for example "Upgrade at Captain 2" with the rank's insignia. Empty if rank is null.
static std::string UnlocksAtRank(const char* key, const Rank* rank) {
    // A missing rank gives an empty caption, not an error.
    if (!rank) return {};
    return LocalizationManager::GetLocalizedString(key, TextUtils::GetIconMesh(rank->Sprite()), rank->FullName());
}

void MilitaryContractItem::Describe(Engine::Fields& fields) {
    fields("itemImage", itemImage)("purchasedBackground", purchasedBackground)("levelContainer", levelContainer);
    fields("upgradeButton", upgradeButton)("purchaseButton", purchaseButton)("collectButton", collectButton);
    fields("contractNameText", contractNameText)("levelText", levelText);
    fields("accumulatedAmountText", accumulatedAmountText)("capacitySizeText", capacitySizeText);
    fields("timeToFillText", timeToFillText)("rateText", rateText)("fillBar", fillBar);
}

void MilitaryContractItem::OnCreate() {
    // The handlers read contractId at the moment of the click, so they can be attached once,
    // before Setup has supplied an id.
    upgradeButton->OnClick.Add([this] { UpgradeAction(contractId); });
    purchaseButton->OnClick.Add([this] { PurchaseAction(contractId); });
    collectButton->OnClick.Add([this] { CollectAction(contractId); });
}

// The contract is copied because Tick reads it long after this call. The cache is needed only
// during the call, so a change in rank or level reaches the buttons through another Setup.
void MilitaryContractItem::Setup(const std::string& newContractId, const MilitaryContract& newContract,
                                 const MetagameMilitaryContractsCache& cache, const std::string& itemSprite) {
    contractId = newContractId;
    contract = newContract;
    // Passed on as the flag that selects the figures of the next level, since an offered contract
    // has no current level to describe.
    const bool offered = !contract.IsPurchased();
    itemImage->SetPicture(itemSprite);
    purchasedBackground->Owner().SetActive(!offered);
    contractNameText->SetText(contract.GetContractName(false));
    levelContainer->SetActive(!offered);
    levelText->SetText(LocalizationManager::GetLocalizedString("levelX", contract.currentLevelNumber));
    accumulatedAmountText->Owner().SetActive(!offered);
    // The slash joins the capacity to the collected amount beside it, as in "30 / 100". An offered
    // contract hides that amount and shows plain "100".
    capacitySizeText->SetText((offered ? "" : "/ ") + contract.GetCapacityText(offered));
    rateText->SetText(contract.GetRateInHoursText(offered));
    fillBar->Owner().SetActive(!offered);
    UpdateUpgradeButton(cache);
    UpdatePurchaseButton(cache);
    UpdateAccumulatedAndTime();
}

void MilitaryContractItem::Tick() {
    // The texts of an offered contract don't change with time, so Setup has already done all the
    // work for it.
    if (contract.IsPurchased()) UpdateAccumulatedAndTime();
}

void MilitaryContractItem::UpdateAccumulatedAndTime() {
    collectButton->Owner().SetActive(contract.IsPurchased());
    // Stops here for an offered contract, because the remaining controls describe a store that is
    // filling up.
    if (!contract.IsPurchased()) return timeToFillText->SetText(contract.GetTimeToFillText(true, false));
    accumulatedAmountText->SetText(contract.GetAccumulatedText());
    collectButton->SetInteractable(contract.CanCollect());
    timeToFillText->SetText(contract.IsFull() ? LocalizationManager::GetLocalizedString("fullContainer")
                                              : LocalizationManager::GetLocalizedString(
                                                    "xToFill", FormatUtils::TimeSpanShort(contract.TimeLeftToFill())));
    fillBar->SetValue(contract.FillShare());
}

void MilitaryContractItem::UpdateUpgradeButton(const MetagameMilitaryContractsCache& cache) {
    // No next level means the highest one is reached. At level 3 of 3 the button stays visible
    // with the "maxed" caption.
    const bool atTheTop = !contract.nextLevel;
    // Hides the button for a contract that has only one level, instead of showing it as "maxed".
    upgradeButton->Owner().SetActive(contract.IsPurchased() && !(atTheTop && contract.currentLevelNumber == 1));
    const bool possible = cache.CanUpgrade(contract);
    upgradeButton->SetInteractable(possible);
    // The top level is tested first, so a finished contract never shows a rank requirement. The
    // rank is looked up only if the upgrade isn't possible yet.
    upgradeButton->SetCaption(atTheTop   ? LocalizationManager::GetLocalizedString("maxed")
                              : possible ? LocalizationManager::GetLocalizedString("upgradeAvailable")
                                         : UnlocksAtRank("unlocksUpgradeAtRank", cache.RankToUpgrade(contract)));
}

void MilitaryContractItem::UpdatePurchaseButton(const MetagameMilitaryContractsCache& cache) {
    purchaseButton->Owner().SetActive(!contract.IsPurchased());
    // Buying goes through the same check as upgrading: it is the step to the contract's next
    // level.
    const bool possible = cache.CanUpgrade(contract);
    purchaseButton->SetInteractable(possible);
    purchaseButton->SetCaption(possible ? LocalizationManager::GetLocalizedString("purchaseAvailable")
                                        : UnlocksAtRank("unlocksPurchaseAtRank", cache.RankToUpgrade(contract)));
}

}  // namespace Stratolance
