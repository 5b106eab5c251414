/*
 * Fills one participant's tag with name, missiles and team colours by switching prepared parts on
 * and off.
 */
#include "match/hud/intro/PlayerTag.h"

#include "engine/ui/Layout.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<PlayerTag> registered;

void PlayerTag::Describe(Engine::Fields& fields) {
    fields("allyBg", allyBg)("enemyBg", enemyBg)("playerBg", playerBg)("allyBorder", allyBorder);
    fields("enemyBorder", enemyBorder)("allyPlayerInfoBg", allyPlayerInfoBg)("enemyPlayerInfoBg", enemyPlayerInfoBg);
    fields("jet", jet)("jetName", jetName)("namePanel", namePanel)("playerNameView", playerNameView);
    fields("paintJob", paintJob)("decal1", decal1)("decal2", decal2)("missilesPanel", missilesPanel);
    fields("missiles", missiles)("allyAircraftNameColor", allyAircraftNameColor);
    fields("enemyAircraftNameColor", enemyAircraftNameColor)("OnboardingHighlight", onboardingHighlight);
}

void PlayerTag::SetupPlayerName(const std::string& playerName, const std::string& clanTag, bool hasDivAduzPass) {
    playerNameView->SetupPlayerName(playerName, hasDivAduzPass, clanTag);
    // Lays the panel out at once, because the new name and clan tag can change the space they
    // need.
    Engine::LayOutNow(namePanel->Owner());
}

void PlayerTag::SetupMissileSlots(const std::vector<const ConsumableDisplayInfo*>& missilesData) {
    // Goes through the slots, not the data: with four slots and two entries the last two slots are
    // hidden, and entries beyond the last slot are ignored. A null entry hides its slot.
    for (size_t i = 0; i < missiles.size(); ++i) {
        const ConsumableDisplayInfo* data = i < missilesData.size() ? missilesData[i] : nullptr;
        missiles[i]->SetActiveStatus(data != nullptr);
        if (data) missiles[i]->Setup(data->Icon(), data->Initialized() ? data->Background() : "");
    }
    // Depends only on the list being empty, so a list of null entries still shows the panel.
    missilesPanel->SetActive(!missilesData.empty());
}

void PlayerTag::SetAllyOrEnemy(bool isPlayer, bool isPlayerAlly) {
    allyBg->Owner().SetActive(isPlayerAlly && !isPlayer);
    enemyBg->Owner().SetActive(!isPlayerAlly && !isPlayer);
    // playerBg is optional. Without it, the player's own tag has no background, since the two
    // above are off for the player.
    if (playerBg) playerBg->Owner().SetActive(isPlayer);
    allyBorder->SetActive(isPlayerAlly);
    allyPlayerInfoBg->SetActive(isPlayerAlly);
    enemyBorder->SetActive(!isPlayerAlly);
    enemyPlayerInfoBg->SetActive(!isPlayerAlly);
    jetName->SetColor(isPlayerAlly ? allyAircraftNameColor : enemyAircraftNameColor);
}

}  // namespace Stratolance::Match
