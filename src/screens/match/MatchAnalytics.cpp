/*
 * Builds the analytics events of a match, from the connection to the results, and sends them. A
 * report creates an event, directly or with Begin or BeginAction, and hands it by reference
 * through the Add helpers, which append parameters and return the same event, until Send ends the
 * chain. Most values are read from the match, the caches and the configs at the moment of the
 * report. The damage totals and the text of missile hits are instead gathered during the match and
 * reported by MatchResults. MatchStarted therefore has to run before the first damage that should
 * count.
 */
#include "screens/match/MatchAnalytics.h"

#include <cstring>

#include "core/input/ControllerInputManager.h"
#include "core/preferences/Settings.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/events/EventsData.h"
#include "data/match/GamemodesData.h"
#include "data/match/GamemodesUtils.h"
#include "data/progress/RankData.h"
#include "engine/base/EnumNames.h"
#include "libs/installation/BuildInfo.h"
#include "match/control/client/MatchControllerClient.h"
#include "match/control/ships/ShipKinds.h"
#include "match/jets/scene/MatchContext.h"
#include "match/net/Invitation.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "metagame/energy/MetagameEnergyCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/matchmaking/MatchmakingRegion.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "metagame/party/MetagamePartyCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "protocol/Message.h"

namespace Stratolance {

using namespace Match;
using Engine::EnumName;
using Engine::Format;
using Engine::FormatValue;

namespace {

/// Returns the match's id, which all of its players share. match.matchId also has the player's secret proof, which must
/// not be reported.
std::string MatchIdOf(const MatchData& match) {
    return Invitation(match.matchId).MatchId();
}

std::string MatchTypeName(MatchType type) {
    switch (type) {
        case MatchType::Offline:
            return "offline";
        case MatchType::OnlineLocal:
            return "onlineLocal";
        case MatchType::OnlineRemote:
            return "online";
    }
    // Reached only by a value without a case above. A new MatchType needs its name here, or each
    // event that reports the type throws.
    throw std::invalid_argument("matchType");
}

// Turns each entry into text with name and puts the separator between them: a, b and c with "|"
// give "a|b|c". An empty list gives an empty text, which callers replace with "none" where that
// matters.
template <class List, class Name>
std::string Joined(const List& list, const char* separator, Name name) {
    std::string text;
    bool first = true;
    for (auto& entry : list) {
        // std::exchange returns the old value of first and clears it, so only the first entry goes
        // without a separator. Testing whether text is empty wouldn't do: if the first entry's
        // text is empty, the second still needs its separator to keep its position.
        if (!std::exchange(first, false)) text += separator;
        text += name(entry);
    }
    return text;
}
// Serves as the name argument of Joined and LoadoutText if the entries are plain values, such as
// numbers, that FormatValue can print.
const auto ItsText = [](const auto& value) { return FormatValue(value).ToString(); };

// All three labels are written even if their lists are empty, so the text keeps its shape: without
// missiles it begins "Missiles: ; Countermeasures: ". AddPilot writes "none" in that place
// instead.
template <class List, class Name>
std::string LoadoutText(const List& missiles, const List& countermeasures, const List& enhancements, Name name) {
    return "Missiles: " + Joined(missiles, ", ", name) + "; Countermeasures: " + Joined(countermeasures, ", ", name) +
           "; Enhancements: " + Joined(enhancements, ", ", name);
}

// Marks a value that exists but is empty, such as no decal. "NA" is used where the value doesn't
// apply, for example the time left of a multiplier that isn't active.
std::string OrNone(std::string text) {
    return text.empty() ? "none" : text;
}

// Classifies a target by its components. No target gives "None", and one that isn't part of a ship
// gives "Jet". A part of a SkirmishShip gives the name of that ship's type, and a part of another
// kind of ship gives "CargoPlane". A new class of ship would thus be reported as a cargo plane
// until it has a case here.
std::string TargetTypeName(TargetableComponent* target) {
    if (!target) return "None";
    const ShipPart* part = target->Get<ShipPart>();
    if (!part || !part->OwnerShip()) return "Jet";
    const auto* skirmish = dynamic_cast<const SkirmishShip*>(part->OwnerShip());
    return skirmish ? std::string(EnumName(skirmish->Type())) : "CargoPlane";
}

std::string ControllerName() {
    return std::string(EnumName(ControllerInputManager::Instance()->GetConnectedControllerType()));
}

// Writes each consumable as JSON. The entries are separated by commas but have no brackets around
// them, so the whole isn't a JSON array.
std::string ItemsText(const google::protobuf::RepeatedPtrField<protos::Consumable>& items) {
    return OrNone(Joined(items, ", ", [](const protos::Consumable& item) { return Protocol::ToJson(item); }));
}

/// Adds the aircraft and loadout of a player. If player is null, because nobody else destroyed the jet, adds "NA".
void AddPilot(AnalyticsEvent& event, const std::string& who, const protos::MatchPlayer* player) {
    if (!player) {
        // These are the five names that the code below adds for a real player, so an event has the
        // same parameters either way. With "Killer" as who, the first is "KillerAircraftId". A
        // parameter added below belongs in this list too.
        for (auto part : {"AircraftId", "AircraftUpgrades", "AircraftPaintJob", "AircraftDecals", "Loadouts"}) {
            event(who + part, "NA");
        }
        return;
    }
    // The quotes make upgrades and decals look like JSON: an upgrade with key a and value 3
    // becomes "a": 3, and the callers below add the braces or brackets. The ids aren't escaped, so
    // this relies on ids without quotes.
    const auto quoted = [](const std::string& id) { return '"' + id + '"'; };
    const auto upgrade = [](auto& part) { return '"' + part.key() + "\": " + std::to_string(part.value()); };
    event(who + "AircraftId", std::string(player->aircraft_id()));
    event(who + "AircraftUpgrades", "{ " + Joined(player->upgrades(), ", ", upgrade) + " }");
    event(who + "AircraftPaintJob", OrNone(std::string(player->paint_job_id())));
    const std::string decals = Joined(player->decal_ids(), ", ", quoted);
    // Without decals, the text is "none" instead of a pair of empty brackets.
    event(who + "AircraftDecals", decals.empty() ? "none" : "[ " + decals + " ]");
    event(who + "Loadouts", "Missiles: " + ItemsText(player->missiles()) +
                                "; Countermeasures: " + ItemsText(player->countermeasures()) +
                                "; Enhancements: " + ItemsText(player->enhancements()));
}

// All bots have the same player id, so it tells that a player is a bot but not which one. To find
// a certain bot, use its index in the player list.
bool IsBot(const protos::MatchPlayer& player) {
    return player.id() == JetSystemsController::BotPlayerId;
}

}  // namespace

// Common parameters

std::string MatchAnalytics::PlayerTeam() const {
    // Takes the team from the jet, not from the team id in the player list, because the two can
    // differ in a free-for-all. The game mode is passed along since the reported name depends on
    // it.
    return std::string(
        GamemodesUtils::GetAnalyticsTeamName(match.GameModeKey(), match.PlayerJet().teamComponent->team));
}

std::string MatchAnalytics::Region() const {
    // Without a server there is no current region to ask for, so Automatic is reported. Below, the
    // region's name is first converted to a GameplayRegion, so both paths report a name of the
    // same enum.
    if (!requestors) return std::string(EnumName(GameplayRegion::Automatic));
    const std::string region = requestors->matchmakingRegion->GetCurrentRegionName();
    return std::string(EnumName(MatchmakingRegion::GetGameplayRegion(region)));
}

// Starts an event that is tied to the match by its interaction id. BeginAction uses the match id
// instead. MatchStarted and MatchResults report both ids, which lets the two groups of events be
// matched.
MatchAnalytics::Event MatchAnalytics::Begin(const char* id) const {
    const MatchData& data = match.Match();
    Event event(id);
    event("InteractionId", data.analyticsInteractionId)("GamemodeType", match.GameModeKey());
    event("EnvironmentType", data.matchInfo.environment_key())("Type", MatchTypeName(data.matchType));
    return event;
}

// Starts the events of the fight, which also tell when they happened and who was playing. The bots
// of both sides are always counted separately; withBotCount adds their sum, for example 7 for 3
// allies and 4 opponents.
MatchAnalytics::Event MatchAnalytics::BeginAction(const char* id, bool withBotCount) const {
    const MatchData& data = match.Match();
    const MatchPopulation& population = match.Population();
    Event event(id);
    event("MatchId", MatchIdOf(data))("GamemodeType", match.GameModeKey());
    event("EnvironmentType", data.matchInfo.environment_key())("Type", MatchTypeName(data.matchType));
    event("TimeElapsed", FormatValue(NetTime::Now().time).ToString("N2"))("PlayerTeam", PlayerTeam());
    if (withBotCount) event("BotCount", population.botCountAlly + population.botCountOpponent);
    event("BotCountAlly", population.botCountAlly)("BotCountOpponent", population.botCountOpponent);
    return event;
}

MatchAnalytics::Event& MatchAnalytics::AddParty(Event& event) const {
    return event("PartyId", caches.party->PartyId())("PartySize", caches.party->PartySize());
}

// While a boost isn't active, its parameters are "NA" and its remaining time isn't read. If
// withMultiplierTime is false, as in MatchStarted, the multiplier's remaining time is left out of
// the event altogether, rather than reported as "NA".
MatchAnalytics::Event& MatchAnalytics::AddBoosts(Event& event, bool withMultiplierTime) const {
    const MetagameEnergyCache& energy = *caches.energy;
    const MetagamePlayerCache& player = *caches.player;
    event("UnlimitedEnergy", energy.HasUnlimitedEnergy());
    event("UnlimitedEnergyTimeRemaining",
          energy.HasUnlimitedEnergy() ? ExactText(energy.UnlimitedEnergyTimeRemaining().TotalSeconds()) : "NA");
    event("RewardMultiplierFactor", player.HasRewardMultiplier() ? ExactText(player.RewardMultiplierFactor()) : "NA");
    if (!withMultiplierTime) return event;
    return event(
        "RewardMultiplierTimeRemaining",
        player.HasRewardMultiplier() ? ExactText(player.RewardsMultiplier().TimeRemaining().TotalSeconds()) : "NA");
}

// Works out the attributes of the aircraft selected in the caches, not those of the jet in the
// scene. If none is selected, or the configs don't have it, the event is returned without this
// parameter.
MatchAnalytics::Event& MatchAnalytics::AddAircraftStats(Event& event) const {
    const MetagameAircraft* owned = caches.aircrafts->SelectedAircraft();
    const Aircraft* aircraft = owned ? configs.Aircrafts().GetAircraftById(owned->aircraftId) : nullptr;
    if (!aircraft) return event;
    // Unlike in the match, all bonuses are fractions of the upgraded attributes, and stars don't count.
    UpgradeIncrement bonus;
    for (const std::string& id : caches.decals->GetSelectedAndActiveDecals(owned->aircraftId)) {
        // An id that the configs don't have adds no bonus, and the other decals still count.
        if (const DecalConfig* decal = configs.Decals().GetById(id)) bonus = bonus + decal->attributesIncrement;
    }
    const MetagamePaintJob* worn = caches.paintJobs->GetSelectedPaintJobForAircraft(owned->aircraftId);
    if (const PaintJobConfig* paintJob = worn ? configs.PaintJobs().GetById(worn->id) : nullptr) {
        bonus = bonus + paintJob->attributesIncrement;
    }
    const AircraftAttributes upgraded = aircraft->GetCurrentLevelAttributes(owned->upgrades);
    // The bonuses were added up first and are applied once, so they don't multiply each other. An
    // upgraded value of 200 with bonuses of 0.10 and 0.05 becomes 200 + 200 * 0.15 = 230, where
    // applying them in turn would give 231.
    const AircraftAttributes of = upgraded + upgraded * bonus;
    // Two labels differ from the fields they show: mobility is maneuverability, and thrust is
    // speed.
    return event("AircraftStatsValues", Format("mobility:{0}|durability:{1}|thrust:{2}|firepower:{3}",
                                               of.maneuverability, of.durability, of.speed, of.firePower));
}

// Adds the id, upgrades and looks of the selected aircraft, and then its stats. Without a selected
// aircraft none of this is added, but the event can still be sent.
MatchAnalytics::Event& MatchAnalytics::AddSelectedAircraft(Event& event) const {
    const MetagameAircraft* aircraft = caches.aircrafts->SelectedAircraft();
    if (!aircraft) return event;
    const MetagamePaintJob* paintJob = caches.paintJobs->GetSelectedPaintJobForAircraft(aircraft->aircraftId);
    std::vector<std::string> decals = caches.decals->GetSelectedAndActiveDecals(aircraft->aircraftId);
    // Makes sure that decals[0] and decals[1] exist below. A missing decal becomes an empty text,
    // which OrNone reports as "none", and more than two are cut off. With one decal d, the result
    // is "AircraftDecal1:d|AircraftDecal2:none".
    decals.resize(2);
    event("AircraftUpgrades", aircraft->UpgradesToString())("AircraftId", aircraft->aircraftId);
    event("AircraftCustomizations", Format("AircraftPaintJob:{0}|AircraftDecal1:{1}|AircraftDecal2:{2}",
                                           paintJob ? paintJob->id : "none", OrNone(decals[0]), OrNone(decals[1])));
    return AddAircraftStats(event);
}

MatchAnalytics::Event& MatchAnalytics::AddRatings(Event& event) const {
    const protos::MatchPlayer& player = match.LocalPlayer();
    event("AllyAverageMMR", ExactText(match.Population().mmrAverageAlly));
    event("OpponentAverageMMR", ExactText(match.Population().mmrAverageOpponent));
    // protobuf returns default values for a message that isn't set. Leaving the parameter out
    // keeps those zeros from looking like a real rating. The two averages above are reported in
    // any case.
    if (!player.has_mmr_breakdown()) return event;
    const auto& parts = player.mmr_breakdown();
    // The help factor is reduced to whether there is one: 0 stays 0, and anything else, such as
    // 0.3, is reported as 1.
    return event("MMRBreakdown",
                 Format("PlayerMMR:{0:R}|Xp:{1}|EloMu:{2:R}|EloSigma:{3:R}|HelpFactor:{4}", player.mmr(), player.xp(),
                        parts.mu(), parts.sigma(), parts.help_factor() != 0 ? 1 : 0));
}

MatchAnalytics::Event& MatchAnalytics::AddGame(Event& event) const {
    return event("GameVersion", Dravo::BuildInfo::AppVersion())("GamePlatform", "Android");
}

// The connection

void MatchAnalytics::ReportConnection(const char* id) const {
    // The caller chooses the event's name, so different stages of connecting can share these
    // parameters.
    Event event = Begin(id);
    event("Address", match.Match().host + ":" + std::to_string(match.Match().port));
    // Nested calls run from the inside out: the party is added first, then the game, and Send
    // comes last. This works because the helpers return the event they were given, not a copy.
    AddGame(AddParty(event)).Send();
}

void MatchAnalytics::MatchStatusReport(float framesPerSecond) {
    Event event = Begin("MatchStatus");
    event("PingAverage", FormatValue(double(NetTime::Now().rtt)).ToString("N0") + "ms");
    event("FPSAverage", FormatValue(framesPerSecond).ToString("N2"))("RollbackCount", match.RollbackCount());
    AddParty(event("PlayerTeam", PlayerTeam())).Send();
}

// The reason that is passed in isn't reported. The event has nothing but the match id, under the
// key "matchId", which SoftCurrencyEarned uses too.
void MatchAnalytics::MatchAbortDueForceTermination(const std::string&) {
    Event("MatchAbortDueForceTermination")("matchId", MatchIdOf(match.Match())).Send();
}

void MatchAnalytics::PlayerDisconnectedDuringMatch(const std::string& reason, int socketError) {
    Event event = Begin("PlayerDisconnectedDuringMatch");
    event("DisconnectionTimeInMatch", FormatValue(NetTime::Now().time).ToString("N2"))("DisconnectReason", reason);
    // strerrorname_np returns the symbolic name of an error, such as "ECONNRESET", or null for a
    // number it doesn't know. In that case the next line reports the number itself. 0 means that
    // there was no socket error, so it is handled before the lookup.
    const char* errorName = socketError == 0 ? "Success" : ::strerrorname_np(socketError);
    event("DisconnectErrorCode", errorName ? errorName : std::to_string(socketError));
    AddGame(AddParty(event("GameServerRegion", Region()))).Send();
}

void MatchAnalytics::PlayerReceivedServerEndMatch(MatchStatus status) {
    Event("PlayerReceivedServerEndMatch")("MatchStatus", EnumName(status)).Send();
}

// Unlike MatchStarted and MatchResults, this reports the stats of the aircraft but not its id,
// upgrades or looks.
void MatchAnalytics::MatchQuit() {
    Event event = Begin("MatchQuit");
    AddParty(event)("ControllerType", ControllerName());
    AddRatings(AddAircraftStats(event)).Send();
}

// The beginning and the end

void MatchAnalytics::MatchStarted() {
    // Adds up the damage from now on, for MatchResults. The lambda uses this object, so the
    // subscription must not outlive it and is kept in subscriptions. A second call of MatchStarted
    // would subscribe again and count all later damage twice.
    subscriptions += MatchContext::Current().OnWeaponDamage.Subscribe([this](const DamageSource& source, float amount) {
        // The event also reports damage by other jets. Only what the player's own jet caused
        // counts.
        if (source.jetIndex != match.PlayerJet().idComponent->jetIndex) return;
        (source.damageType == DamageType::Missile ? missileDamage : machineGunDamage) += amount;
    });

    const MetagameConsumablesCache& loadout = *caches.consumables;
    const auto rush = configs.Events().BattleRushConfig();
    // There may be no battle rush at all, or one that isn't available. The multipliers below are
    // read only if this is true, which also guarantees that rush can be dereferenced.
    const bool rushes = rush && rush->IsAvailable();
    Event event = Begin("MatchStarted");
    event("MatchId", MatchIdOf(match.Match()));
    event("BotCount", match.Population().botCountAlly + match.Population().botCountOpponent);
    event("PlayerLeagueIndex", caches.player->LeagueIndex())("PlayerTeam", PlayerTeam());
    // This is the loadout currently chosen in the caches. MatchResults reports the one that came
    // with the result.
    event("Loadouts", LoadoutText(loadout.MissileLoadout(), loadout.CountermeasureLoadout(),
                                  loadout.EnhancementLoadout(), ItsText));
    event("ControlType", EnumName(Settings::DefaultControlScheme.Get()))("InvertedAxis", Settings::InvertYAxis.Get());
    event("SpringThrottle", Settings::SpringThrustLever.Get())("GameServerRegion", Region());
    event("PlayerLocale", caches.player->CountryCode());
    AddBoosts(event, false)("BattleRushActive", rushes);
    event("BattleRushSoftMultiplier", rushes ? ExactText(rush->metadata.soft) : "NA");
    event("BattleRushXpMultiplier", rushes ? ExactText(rush->metadata.xp) : "NA");
    AddParty(event)("LookAheadIntensity", EnumName(Settings::BankingIntensity.Get()));
    event("ControllerType", ControllerName())("DivAduzActive", caches.player->HasDivAduzPass());
    event("NumberOfChestsInSlots", int(caches.lootboxes->Lootboxes().size()));
    AddSelectedAircraft(AddGame(event)).AddUserInformation();
    AddRatings(event).Send();
}

// Lists the power of each bot on one side, separated by "|". If the player is in team 1 and bots
// with powers 300, 310 and 280 are in teams 1, 2 and 2, Powers(true) gives "300" and Powers(false)
// gives "310|280". Without bots on that side, the text is empty.
std::string MatchAnalytics::Powers(bool allies) const {
    std::vector<int64_t> powers;
    const auto& players = match.Match().matchInfo.players();
    for (int i = 0; i < players.size(); ++i) {
        // Skips real players, and bots whose side isn't the wanted one: being in the player's team
        // must equal allies.
        if (!IsBot(players[i]) || (players[i].team_id() == match.LocalPlayer().team_id()) != allies) continue;
        // The index in the player list is also used as the index of the jet, so the two must be in
        // the same order.
        powers.push_back(match.GetJet(i)->Get<JetDataComponent>()->gameplayJetData.totalAttributes.GetAircraftPower());
    }
    return Joined(powers, "|", ItsText);
}

void MatchAnalytics::MatchResults(const MatchResult& result, int dogTags) {
    const std::string& id = caches.player->PlayerId();
    const PlayerEndMatchResult* own = result.GetPlayerResultById(id);
    // If the result doesn't have the player, nothing is sent. AddOutcome looks up the same entry
    // without a check and relies on this return.
    if (!own) return;
    const MatchData& data = match.Match();
    const auto rush = configs.Events().BattleRushConfig();
    const auto usedItem = [](auto& used) { return used.first + ":" + std::to_string(used.second); };

    std::string mode = result.gameMode;
    // The mode becomes part of the event's name, with a capital first letter: "freeForAll" gives
    // "MatchResultsFreeForAll". An empty mode has no first letter to change, hence the test.
    if (!mode.empty()) mode[0] = char(std::toupper(mode[0]));
    Event event("MatchResults" + mode);
    event("InteractionId", data.analyticsInteractionId)("MatchId", MatchIdOf(data))("EnvironmentType", result.map);
    event("SpawnPointVariant", match.SpawnPointVariant())("MatchDuration", result.duration);
    event("GamemodeType", match.GameModeKey());
    event("BotCount", match.Population().botCountAlly + match.Population().botCountOpponent);
    event("BotCountAlly", match.Population().botCountAlly)("BotCountOpponent", match.Population().botCountOpponent);
    event("Type", MatchTypeName(data.matchType));
    event("PlayerTeam", GamemodesUtils::GetAnalyticsTeamName(result.gameMode, result.GetPlayerTeam(id)));
    event("PlayerWon", result.IsPlayerWinner(id))("UsedConsumables", Joined(own->consumablesUsed, "|", usedItem));
    event("Loadouts",
          LoadoutText(own->loadOut.missiles, own->loadOut.countermeasures, own->loadOut.enhancements, ItsText));
    event("TotalInstantRespawns", match.InstantRespawnCount());
    event("TotalPlayersDisconnected", match.PlayersDisconnected())("RollbackCount", match.RollbackCount());
    AddParty(event)("UnlimitedEnergy", caches.energy->HasUnlimitedEnergy());
    event("RewardMultiplierFactor",
          caches.player->HasRewardMultiplier() ? ExactText(caches.player->RewardMultiplierFactor()) : "NA");
    event("BattleRushMultipliers",
          rush && rush->IsAvailable() ? Format("soft:{0:R}|xp:{1:R}", rush->metadata.soft, rush->metadata.xp) : "NA");
    // The last parameter is the id of the first player in the list, whoever that is. The list must
    // not be empty here.
    event("ControllerType", ControllerName())("GameRoomConfigPlayerId", data.matchInfo.players(0).id());
    // The text that MissileHit has put together during the match, or an empty one if no missile
    // hit.
    event("MatchAccuracyInfo", missileHits);
    event("PlayerPower", match.PlayerJet().Get<JetDataComponent>()->gameplayJetData.totalAttributes.GetAircraftPower());
    event("BotsPowerAlly", Powers(true))("BotsPowerOpponent", Powers(false));
    event("IsTrial", own->isTrial)("TrialIndex", own->trialIndex);
    event("MissileDamage", missileDamage)("MachineGunDamage", machineGunDamage);
    // The id is added only while the war is going on; otherwise the parameter is missing, not
    // "NA".
    if (const MetagameClanWar* war = caches.clanWars->CurrentWar(); war && war->status == ClanWarStatus::Ongoing) {
        event("ClanWarId", war->warId);
    }
    std::string statistics = Format(
        "Deaths:{0}|KillAssists:{1}|Kills:{2}|MaxStreak:{3}|RevengeKills:{4}|ScoredFirstKill:{5}", own->deaths,
        own->assists, own->kills, own->maxStreak, own->revangeKill, result.GetFirstKillPlayer().playerId == id ? 1 : 0);
    // The statistics grow with the mode: payload adds both objectives and targets, skirmish adds
    // only targets, and other modes keep the six values above.
    if (result.gameMode == "payload") statistics += Format("|ObjectivesDestroyed:{0}", own->objectives);
    if (result.gameMode == "payload" || result.gameMode == "skirmish") {
        statistics += Format("|TargetsDestroyed:{0}", own->targets);
    }
    event("Statistics", statistics);
    AddSelectedAircraft(event).AddUserInformation();
    event("MatchXpRewards", own->score)("MatchDogTagRewards", dogTags);
    AddOutcome(AddRatings(event), result).Send();
}

/// Adds the parameters that only events of this game mode have.
MatchAnalytics::Event& MatchAnalytics::AddOutcome(Event& event, const MatchResult& result) const {
    const std::vector<int> bots = result.GetNumberOfBotsPerTeam();
    const std::string& id = caches.player->PlayerId();
    const PlayerEndMatchResult& own = *result.GetPlayerResultById(id);
    // The list of bots is indexed by team, so its size is checked before both entries are read. If
    // there aren't exactly two teams, the event goes out without these counts. The first team is
    // reported as the attackers.
    if (result.gameMode == "payload" && bots.size() == 2) {
        event("BotCountAttacker", bots[0])("BotCountDefender", bots[1]);
    } else if (result.gameMode == "freeForAll") {
        // Here the number of teams isn't fixed, so the counts and scores are joined into lists,
        // such as "0|1|1", instead of having a parameter for each team.
        event("BotCountTeams", Joined(bots, "|", ItsText));
        event("MatchScoreTeams",
              Joined(result.teams, "|", [](const TeamResult& team) { return std::to_string(team.finalMatchScore); }));
        event("MatchScorePlayer", own.kills);
    } else if ((result.gameMode == "skirmish" || result.gameMode == "deathmatch") && bots.size() == 2) {
        // With two teams, the other one is whichever the player isn't in. The scores below are
        // then reported from the player's point of view, as ally and opponent.
        const Team team = result.GetPlayerTeam(id), other = team == Team::TeamId1 ? Team::TeamId2 : Team::TeamId1;
        // A match of 630 seconds with a planned duration of 600 had 30 seconds of overtime. One
        // that ended early, after 480, would give -120, so the result is limited to 0.
        const float overtime = std::max(0.0f, float(result.duration) - match.Gamemode().matchDuration);
        event("BotCountTeam1", bots[0])("BotCountTeam2", bots[1]);
        event("MatchScoreTeams", Format("Ally:{0}|Opponent:{1}", result.GetTeamResult(team).finalMatchScore,
                                        result.GetTeamResult(other).finalMatchScore));
        event("MatchScorePlayer", own.kills + own.objectives);
        event("OvertimeDuration", FormatValue(overtime).ToString("N2"));
    }
    return event;
}

// The fight

void MatchAnalytics::EnhancementUsed(const std::string& id) {
    // False leaves out the sum of the bots. Their counts for each side are still in the event.
    Event event = BeginAction("EnhancementUsed", false);
    AddRatings(AddAircraftStats(AddBoosts(event("ConsumableId", id), true))).Send();
}

void MatchAnalytics::CountermeasureUsed(const std::string& id) {
    Event event = BeginAction("CountermeasureUsed", true);
    AddRatings(AddAircraftStats(AddBoosts(event("ConsumableId", id), true))).Send();
}

// The target may be null, in which case its type is "None".
void MatchAnalytics::MissileUsed(const std::string& id, TargetableComponent* target) {
    Event event = BeginAction("MissileUsed", true);
    event("ConsumableId", id)("TargetType", TargetTypeName(target));
    AddRatings(AddAircraftStats(AddBoosts(event, true))).Send();
}

// Reports the hit twice: at once as an event of its own, and again at the end as an entry of
// missileHits in MatchResults.
void MatchAnalytics::MissileHit(const std::string& id, TargetableComponent* target, const DamageReport& report) {
    const std::string damage = FormatValue(report.amount).ToString("N2"), type = TargetTypeName(target);
    Event event = BeginAction("MissileHit", true);
    event("ConsumableId", id)("TargetType", type)("Damage", damage)("KillingBlow", report.killingBlow);
    AddRatings(AddAircraftStats(AddBoosts(event, true))).Send();

    // This event has no name because it is never sent. It only collects parameters so that ToText
    // can format them. The entry leaves out what is the same for the whole match, such as the
    // match id.
    Event entry("");
    entry("TimeElapsed", FormatValue(NetTime::Now().time).ToString("N2"))("PlayerTeam", PlayerTeam());
    entry("ConsumableId", id)("TargetType", type)("Damage", damage)("KillingBlow", report.killingBlow);
    // A comma goes before each entry except the first, so two hits give "A,B". The text keeps
    // growing until MatchResults reports it.
    missileHits += (missileHits.empty() ? "" : ",") + AddBoosts(entry, true).ToText();
}

void MatchAnalytics::PlayerDied(const DamageSource& source) {
    const auto& players = match.Match().matchInfo.players();
    const protos::MatchPlayer& player = match.LocalPlayer();
    // The source may not belong to a player. With 10 players, indices 0 to 9 are valid, while -1
    // or 10 means that there is no killer to report.
    const bool known = source.jetIndex >= 0 && source.jetIndex < players.size();
    const protos::MatchPlayer* killer = known ? &players[source.jetIndex] : nullptr;
    // Players who destroyed their own jet have no killer. The pointers are compared, not the ids,
    // which depends on LocalPlayer returning a reference to an entry of this same list.
    if (killer == &player) killer = nullptr;
    // Compare the jets: in a free-for-all, each has a team of its own, whatever the players' team ids are.
    const JetSystemsController* killerJet = killer ? match.GetJet(source.jetIndex) : nullptr;
    const bool isFriend = killerJet && killerJet->teamComponent->team == match.PlayerJet().teamComponent->team;
    const MetagameClanWar* war = caches.clanWars->CurrentWar();
    const MatchPopulation& population = match.Population();

    Event event("PlayerDied");
    event("PlayerId", player.id())("MatchId", MatchIdOf(match.Match()))("PlayerTeam", PlayerTeam());
    event("Type", MatchTypeName(match.Match().matchType))("GamemodeType", match.GameModeKey());
    event("EnvironmentType", match.Match().matchInfo.environment_key());
    AddPilot(event, "Player", &player);
    event("ClanWarActive", war && war->status == ClanWarStatus::Ongoing);
    event("TimeOfDeath", FormatValue(NetTime::Now().time).ToString("N2"))("CauseOfDeath", EnumName(source.damageType));
    // Without a killer, isFriend is false as well, so "NA" is reported to tell that case from a
    // kill by an opponent.
    event("FriendlyKill", killer ? FormatValue(isFriend) : "NA");
    // The shared id of the bots would say little, so they are reported as "Bot". "False" means
    // that there was no killer.
    event("KillerPlayerId", !killer ? "False" : IsBot(*killer) ? "Bot" : std::string(killer->id()));
    AddPilot(event, "Killer", killer);
    event("PlayerClanId", caches.player->HasClan() ? caches.player->ClanId() : "none");
    event("PlayerRankId", caches.player->Rank() ? caches.player->Rank()->id : "");
    event("PlayerLeagueIndex", caches.player->LeagueIndex())("PartyId", OrNone(caches.party->PartyId()));
    event("BotCount", population.botCountAlly + population.botCountOpponent);
    // The population is counted from the player's side, but these parameters are by team number,
    // so the counts are swapped if the player isn't in team 1. For a player in team 2 with 3
    // allied and 4 opposing bots, BotCountTeam1 is 4 and BotCountTeam2 is 3.
    const bool first = player.team_id() == 1;
    event("BotCountTeam1", first ? population.botCountAlly : population.botCountOpponent);
    event("BotCountTeam2", first ? population.botCountOpponent : population.botCountAlly);
    // The killer's rank isn't in the caches, which have the player's own, so it is looked up by
    // the killer's XP. It is "NA" if there is no killer or no rank fits.
    const Rank* rank = killer ? configs.Ranks().GetByXp(killer->xp()) : nullptr;
    event("KillerRankId", rank ? rank->id : "NA")("SessionId", AnalyticsManager::SessionId());
    AddBoosts(event, true).Send();
}

void MatchAnalytics::TargetDestroyed(const DamageSource& source) {
    // There may be no jet for this source. The event is sent even then, with an empty
    // DestroyerTeam.
    const JetSystemsController* destroyer = match.GetJet(source.jetIndex);
    Event event("TargetDestroyed");
    const MatchPopulation& population = match.Population();
    event("MatchId", MatchIdOf(match.Match()))("GamemodeType", match.GameModeKey());
    event("EnvironmentType", match.Match().matchInfo.environment_key());
    event("Type", MatchTypeName(match.Match().matchType));
    event("ElapsedMatchTime", FormatValue(NetTime::Now().time).ToString("N2"))("PlayerTeam", PlayerTeam());
    event("DestroyerTeam", destroyer ? EnumName(destroyer->teamComponent->team) : "");
    // DestroyerId is the consumable id of the missile, not the id of a player.
    event("Weapon", EnumName(source.damageType))("DestroyerId", source.missileConsumableId);
    event("BotCount", population.botCountAlly + population.botCountOpponent);
    event("BotCountAlly", population.botCountAlly)("BotCountOpponent", population.botCountOpponent);
    AddAircraftStats(AddBoosts(event, true)).Send();
}

// Reports the bonuses, the multipliers and both totals as the earnings give them. Nothing is
// calculated here, so the totals must already be complete.
void MatchAnalytics::SoftCurrencyEarned(const MatchSoftCurrencyEarnings& earnings) {
    Event event("MatchSoftCurrencyVariationResults");
    event("matchId", MatchIdOf(match.Match()))("gameMode", match.GameModeKey())("base", earnings.base);
    event("league", earnings.leagueBonus)("clan", earnings.clanBonus)("divAduz", earnings.divAduzBonus);
    event("rewardMultiplier", earnings.rewardsMultiplier);
    event("battleRushMultiplier", earnings.battleRushSoftCurrencyMultiplier);
    event("totalBeforeMultipliers", earnings.totalSoftCurrencyBeforeMultipliers);
    event("totalAfterMultipliers", earnings.totalSoftCurrencyAfterMultipliers).Send();
}

void MatchAnalytics::InstantRespawn(const AnalyticsPayment& payment) {
    Event event = Begin("InstantRespawn");
    // The payment adds its own parameters to the event. The time left is cut to whole seconds, so
    // 42.9 becomes 42.
    event(payment)("MatchTimeLeftInSeconds", int(match.TimeLeft()));
    AddBoosts(AddParty(event), true)("ControllerType", ControllerName());
    AddRatings(AddAircraftStats(event)).Send();
}

}  // namespace Stratolance
