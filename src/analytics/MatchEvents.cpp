/*
 * Builds the analytics events for the search for a match and for the player's party. Helpers stack
 * the shared fields: PartyEvent starts an event with the party, SearchEvent adds the search's id
 * and duration, and AddGame appends version and platform just before Send. No state is kept
 * between events; where one needs the current party, it is read from Facts() during the call.
 */
#include "analytics/AnalyticsEvent.h"
#include "analytics/AnalyticsFacts.h"
#include "libs/installation/BuildInfo.h"
#include "protocol/account_match/match_found.pb.h"

namespace Stratolance {
namespace {

/// Adds the game's version and platform. The platform is always "Android", because the game is designed for phones.
AnalyticsEvent& AddGame(AnalyticsEvent& event) {
    return event("GameVersion", Dravo::BuildInfo::AppVersion())("GamePlatform", "Android");
}

/// Creates an event with the player's party.
AnalyticsEvent PartyEvent(const char* id, const IAnalyticsFacts* facts) {
    // Without facts the event still carries both fields, as an empty id and size 0. The function
    // returns a copy, because the chained calls yield a reference to the local event, which ends
    // with the function.
    AnalyticsEvent event(id);
    return event("PartyId", facts ? facts->PartyId() : "")("PartySize", facts ? facts->PartySize() : 0);
}

AnalyticsEvent SearchEvent(const char* id, const std::string& interactionId, Engine::TimeSpan elapsed,
                           const IAnalyticsFacts* facts) {
    return PartyEvent(id, facts)("InteractionId", interactionId)("TimeElapsed", ExactText(elapsed.TotalSeconds()));
}

}  // namespace

void AnalyticsManager::RequestedMatch(const MatchRequest& request) {
    AnalyticsEvent event = PartyEvent("RequestedMatch", Facts());
    event("InteractionId", request.interactionId)("Region", request.region)("GamemodeType", request.gameMode);
    // The casts drop fractions, so an estimate of 12.9 seconds is sent as 12.
    event("TimeEstimate", int64_t(request.timeEstimate.TotalSeconds()));
    event("Timeout", int64_t(request.timeout.TotalSeconds()));
    event("MMR", ExactText(request.mmr))("MinMMR", ExactText(request.minMmr))("MaxMMR", ExactText(request.maxMmr));
    // The mode from the request is in GamemodeType above; GameMode is the same text for each
    // request.
    event("Type", request.online ? "online" : "offline")("GameMode", "3v3");
    event("ConsumedEnergy", request.consumeEnergy)("EnergySystemEnabled", request.energyEnabled);
    event("PermitStartMatchWithoutEnergy", request.permitStartWithoutEnergy);
    event("UnlimitedEnergy", request.unlimitedEnergy)("RewardMultiplier", request.rewardMultiplier);
    AddGame(event).Send();
}

void AnalyticsManager::RequestedMatchError(const std::string& code) {
    AnalyticsEvent event("RequestedMatchError");
    AddGame(event("ErrorCode", code)).Send();
}
void AnalyticsManager::RequestedPracticeMatch(const std::string& gameMode) {
    AnalyticsEvent("RequestedPractice")("Type", "offline")("GamemodeType", gameMode).Send();
}

void AnalyticsManager::MatchFound(const std::string& interactionId, const std::string& gameMode,
                                  const protos::MatchFoundPush& push, Engine::TimeSpan elapsed) {
    std::string players;
    // The separator is left out while the text is empty, so ids a and b give a|b, without a bar in
    // front.
    for (auto& player : push.match_info().players()) players += (players.empty() ? "" : "|") + std::string(player.id());
    AnalyticsEvent event = SearchEvent("MatchFound", interactionId, elapsed, Facts());
    event("GamemodeType", gameMode)("EnvironmentType", push.match_info().environment_key())("Players", players);
    event("RoomAddress", std::string(push.host()) + ":" + std::to_string(push.port()));
    AddGame(event).Send();
}
void AnalyticsManager::MatchmakingError(const std::string& interactionId, const std::string& code,
                                        Engine::TimeSpan elapsed) {
    AnalyticsEvent event = SearchEvent("MatchmakingError", interactionId, elapsed, Facts());
    AddGame(event("ErrorCode", code)).Send();
}
void AnalyticsManager::MatchmakingCancelled(const std::string& interactionId, Engine::TimeSpan elapsed) {
    SearchEvent("MatchmakingCancelled", interactionId, elapsed, Facts()).Send();
}

// Takes the id from the caller and not from Facts(), so the event doesn't depend on whether the
// facts already know the new party.
void AnalyticsManager::PartyCreate(const std::string& partyId) {
    AnalyticsEvent("PartyCreate")("PartyId", partyId).Send();
}
void AnalyticsManager::PartyJoin(const std::string& partyId, const std::string& source) {
    AnalyticsEvent("PartyJoin")("PartyId", partyId)("Source", source).Send();
}
void AnalyticsManager::PartyJoinError(const std::string& partyId, const std::string& source) {
    AnalyticsEvent("PartyJoinError")("PartyId", partyId)("Source", source).Send();
}
void AnalyticsManager::PartyKick(const std::string& memberId) {
    PartyEvent("PartyKick", Facts())("MemberId", memberId).Send();
}
void AnalyticsManager::PartyKickReceived() {
    PartyEvent("PartyKickReceived", Facts()).Send();
}
// Id and size are read during this call, so call it while the facts still describe the party that
// is being left.
void AnalyticsManager::PartyLeave() {
    PartyEvent("PartyLeave", Facts()).Send();
}
void AnalyticsManager::PartyMemberReady() {
    PartyEvent("PartyMemberReady", Facts()).Send();
}
void AnalyticsManager::PartyMemberUnready() {
    PartyEvent("PartyMemberUnready", Facts()).Send();
}

}  // namespace Stratolance
