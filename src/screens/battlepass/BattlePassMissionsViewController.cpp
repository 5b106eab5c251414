/*
 * Lists the missions of a battle pass with their progress and counts down to the next refresh.
 * Present registers a cache callback, and each call finds the pass again and has the view rebuild
 * its rows from scratch. Between those calls the fixed step changes nothing but the countdown
 * text. The controller remembers the id and type of the last pass it found, which lets it move on
 * to the next season.
 */
#include "screens/battlepass/BattlePassMissionsViewController.h"

#include "core/utilities/FormatUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"

namespace Stratolance {

const Engine::RegisterComponents<BattlePassMissionItem, BattlePassMissionsView> registered;

void BattlePassMissionItem::Describe(Engine::Fields& fields) {
    fields("questPanel", questPanel)("premiumPanel", premiumPanel)("questNameText", questNameText);
    fields("questProgressText", questProgressText)("questRewardsText", questRewardsText);
    fields("questProgressBar", questProgressBar);
}

void BattlePassMissionItem::SetupItem(const BattlePassMission& mission, const std::string& aircraftName,
                                      bool hasPremiumPass) {
    // Locking only swaps the two panels. The texts and the bar are filled in either way.
    const bool locked = mission.IsPremium() && !hasPremiumPass;
    questPanel->SetActive(!locked);
    premiumPanel->SetActive(locked);
    questNameText->SetText(BuildLocalizedName(mission, aircraftName));
    questProgressText->SetText(Engine::Format("({0}/{1})", mission.score, mission.targetScore));
    questRewardsText->SetText(Engine::Format("{0} SP", mission.xpReward));
    // The divisor is at least 1, so a target of 0 can't divide by zero. A score of 150 out of 100
    // fills the bar completely, while the text still reads (150/100).
    const float share = float(mission.score) / float(std::max(mission.targetScore, 1));
    questProgressBar->SetValue(std::clamp(share, 0.0f, 1.0f));
}

std::string BattlePassMissionItem::BuildLocalizedName(const BattlePassMission& mission,
                                                      const std::string& aircraftName) {
    using Dravo::LocalizationManager;
    // An aircraft that is required but has no known name also gets the general sentence, rather
    // than one with a gap in it.
    if (mission.requiredAircraft.empty() || aircraftName.empty()) {
        return LocalizationManager::GetLocalizedString(mission.missionType, mission.targetScore);
    }
    // The sentence that names an aircraft has its own key: the mission type followed by
    // "WithAircraft".
    return LocalizationManager::GetLocalizedString(mission.missionType + "WithAircraft", mission.targetScore,
                                                   aircraftName);
}

void BattlePassMissionsView::Describe(Engine::Fields& fields) {
    fields("closeButton", closeButton)("backdrop", backdrop)("refreshesInText", refreshesInText);
    fields("missionsCompleted", missionsCompleted)("itemsContainer", itemsContainer);
    fields("battlePassMissionItemPrefab", battlePassMissionItemPrefab);
}

void BattlePassMissionsView::Setup(const std::vector<BattlePassMission>& missions, Engine::DateTime refreshTime,
                                   const AircraftNames& getLocalizedAircraftName, bool hasPremiumPass) {
    // Must be stored before the call to OnFixedStep below, which reads it.
    refreshAt = refreshTime;
    // This label takes the place of the rows when no missions are left.
    missionsCompleted->Owner().SetActive(missions.empty());
    for (auto& item : items) item->Owner().DestroyNow();
    items.clear();
    for (const BattlePassMission& mission : missions) {
        items.push_back(&AddRow(*battlePassMissionItemPrefab, itemsContainer->Owner()));
        items.back()->SetupItem(mission, getLocalizedAircraftName(mission.requiredAircraft), hasPremiumPass);
    }
    // Shows the countdown at once instead of at the next step.
    OnFixedStep();
}

void BattlePassMissionsView::OnFixedStep() {
    // Steps can run before the first Setup, when there is no time to count down to.
    if (refreshAt == Engine::DateTime()) return;
    // Once the refresh time has passed, the countdown stays at zero until new data arrives.
    const Engine::TimeSpan left = std::max(refreshAt - AppDateTime::UtcNow(), Engine::TimeSpan());
    refreshesInText->SetText(
        Dravo::LocalizationManager::GetLocalizedString("refreshesIn", FormatUtils::TimeSpanShort(left)));
}

void BattlePassMissionsViewController::Present() {
    CloseOnClick({view->closeButton, view->backdrop});
    subscriptions +=
        caches.battlePass->AddCacheObserverCallback([this](const auto&) { HandleBattlePassMissionsChanged(); });
}

void BattlePassMissionsViewController::HandleBattlePassMissionsChanged() {
    // The id is tried first. The type is empty until a pass has been found once, so the search by
    // type helps only from then on.
    const MetagameBattlePass* pass = caches.battlePass->GetBattlePassById(battlePassId);
    if (!pass) pass = caches.battlePass->GetBattlePassByType(battlePassType);  // a new season has begun
    // With no pass to show, the previous list stays on screen.
    if (!pass) return;
    // Storing both makes the new season's pass the one that later calls look up by id.
    battlePassId = pass->id;
    battlePassType = pass->type;
    view->Setup(
        pass->missions, pass->missionRefreshTime,
        [this](const std::string& id) { return GetAircraftLocalizedName(id); }, pass->paidForPremium);
}

// Returns an empty name for an unknown or empty id, which BuildLocalizedName takes as a sign to
// leave the aircraft out.
std::string BattlePassMissionsViewController::GetAircraftLocalizedName(const std::string& aircraftId) const {
    const Aircraft* aircraft = configs.Aircrafts().GetAircraftById(aircraftId);
    return aircraft ? aircraft->GetNameLocalized() : "";
}

}  // namespace Stratolance
