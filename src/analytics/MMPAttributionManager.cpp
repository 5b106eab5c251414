/*
 * Turns the player's logins, purchases, matches, ranks and social actions into short event names
 * and hands them to one function, kept separately for each world. Some events are filtered first:
 * by a stored preference, by the number of battles or by a list of ranks. The others go out on
 * each call. Nothing is queued, so SetService has to come before the first event that matters.
 */
#include "analytics/MMPAttributionManager.h"

#include <algorithm>

#include "core/preferences/EnvPlayerPrefs.h"
#include "engine/world/World.h"
#include "libs/clock/AppDateTime.h"

namespace Stratolance {
namespace {

const Engine::WorldLocal<MMPAttributionManager::Service> attributionService;

void Attribute(const std::string& eventName) {
    if (*attributionService) (*attributionService)(eventName);
}

void AttributeOnce(const Preference<bool>& done, const char* eventName) {
    if (done) return;
    Attribute(eventName);
    done = true;
}

}  // namespace

void MMPAttributionManager::SetService(Service service) {
    *attributionService = std::move(service);
}

void MMPAttributionManager::OnAuthenticate(Engine::DateTime accountCreatedAt) {
    const int days = int((AppDateTime::UtcNow() - accountCreatedAt).TotalDays());
    // The cast drops part days, so an account 36 hours old is on day 1. With LastDSI at 2, day 3
    // sends RR3; another login that day finds 3 <= 3 and sends nothing.
    if (days < 1 || days > 7 || days <= EnvPlayerPrefs::LastDSI) return;
    Attribute("RR" + std::to_string(days));
    EnvPlayerPrefs::LastDSI = days;
}

void MMPAttributionManager::OnPurchaseSuccessful(float usdPrice) {
    Attribute("PT");
    // Both limits belong to the lower tier: 25 is PT-mid and 5 is PT-low. A price of 0 or less
    // sends only PT.
    if (usdPrice > 0) Attribute(usdPrice > 25 ? "PT-high" : usdPrice > 5 ? "PT-mid" : "PT-low");
}

void MMPAttributionManager::OnMatchStarted(int totalBattles) {
    if (totalBattles == 0) Attribute("Match1");
    if (totalBattles == 9) Attribute("Match10");
}

void MMPAttributionManager::OnRankUp(std::string_view newRankId) {
    // Ranks of the operators' configuration, then those that the game comes with
    static constexpr std::string_view milestones[] = {"AIR1",    "AFC2",    "SAM4",    "SSG4",    "MSG4",
                                                      "LTT4",    "LT8",     "wingman", "captain", "ace",
                                                      "colonel", "general", "marshal", "marshal4"};
    if (std::ranges::find(milestones, newRankId) != std::end(milestones)) {
        Attribute("ReachRank" + std::string(newRankId));
    }
}

void MMPAttributionManager::OnRequestedToJoinClan() {
    AttributeOnce(EnvPlayerPrefs::JoinClan, "Squadron1");
}
void MMPAttributionManager::OnReferralButtonTap() {
    AttributeOnce(EnvPlayerPrefs::InviteFriend, "InviteFriends");
}
void MMPAttributionManager::OnFacebookSync() {
    Attribute("FBLogin");
}

}  // namespace Stratolance
