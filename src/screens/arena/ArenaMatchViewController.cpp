/*
 * Replays the last arena match from the turns the server sent; nothing here decides hits, damage
 * or the winner. Present prepares slots, fighters and profiles, then MatchFlow spawns the
 * aircraft, waits for the introduction and starts the booths' attack sequences. A finished loading
 * time adds a shot to its fighter, and ShowNextTurn plays the queued turns one at a time. The
 * fight ends when processedTurnCount reaches the number of turns, or when the player skips it;
 * both lead to the summary. matchPausedForVFX stops the clock during effects and also holds
 * MatchFlow back during the introduction.
 */
#include "screens/arena/ArenaMatchViewController.h"

#include <cmath>

#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "engine/audio/Audio.h"
#include "libs/logging/Logger.h"
#include "match/render/aircraft/AircraftCustomization.h"
#include "match/render/aircraft/EngineEffects.h"
#include "metagame/arena/ArenaReports.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "screens/arena/ArenaBattleSfx.h"
#include "screens/arena/ArenaViewController.h"
#include "screens/customization/CustomizationUtils.h"
#include "screens/hangar/scene/HangarController.h"
#include "screens/hangar/scene/SetHangarLightingBasedOnTime.h"

namespace Stratolance {
namespace {

constexpr const char* ArenaGameplaySfxBankName = "bank_sfx_combat";
// ReplaySpeed is a scale of the world's time, while TimeToOpenMatchSummary is in seconds.
constexpr float ReplaySpeed = 1.7f, TimeToOpenMatchSummary = 2;
constexpr Engine::Color HitColor{1, 0.76f, 0.24f, 1}, MissColor{0.85f, 0.93f, 1, 1}, OwnColor{0.24f, 0.77f, 1, 1},
    OpponentColor{1, 0.35f, 0.27f, 1};

}  // namespace

ArenaMatchViewController::ArenaMatchViewController(const ScreenServices& services) : ScreenServices(services) {
    // Keeps its own copy of the match. The fighters point to aircraft inside it, so its squads
    // must not change once they are created.
    if (caches.arena->LastMatch()) match = *caches.arena->LastMatch();
}

// Preparation

void ArenaMatchViewController::Present() {
    subscriptions += view->skipButton->OnClick.Subscribe([this] { OnSkipMatchButtonClicked(); });
    // Releases MatchFlow, which waits for this flag before it starts the attacks.
    subscriptions += view->OnPresentationFinished.Subscribe([this] { matchPausedForVFX = false; });
    // Without a match nothing is loaded or played, but the skip button already works and leaves
    // the screen.
    if (!match) return;
    Engine::Audio::Current().LoadBank(ArenaGameplaySfxBankName);
    if (HangarController* hangar = HangarController::Find()) {
        SetLight(*hangar, true);
        CreateArenaAircrafts(*hangar);
    }
    ArenaReports::ArenaBattleStarted(*caches.arena);
    for (ArenaPlayerEntry* entry : {&match->winner, &match->loser}) {
        entry->SetupRankAndFlag(collections.flags, configs.Ranks());
        // Shows positions and trophies from before the fight. The new ones would reveal who wins.
        for (auto* before : {&caches.arena->LocalPlayerBeforeLastMatch(), &caches.arena->OpponentBeforeLastMatch()}) {
            // Either snapshot may be absent, and either player may have won, so the entries are
            // matched by id.
            if (!*before || (*before)->id != entry->id) continue;
            entry->position = (*before)->position;
            entry->trophies = (*before)->trophies;
        }
    }
    // The first squad belongs to side A, as in CreateArenaAircrafts. Both must agree, or a
    // player's profile would stand above the other player's aircraft.
    const bool winnerFirst = !match->squads.empty() && match->winner.id == match->squads.front().playerId;
    view->SetupArenaPlayerProfiles(winnerFirst ? match->winner : match->loser,
                                   winnerFirst ? match->loser : match->winner);
    timeLeft = float(caches.arena->ArenaInfo()->maxMatchDurationInSeconds);
    UpdateTimeText();
    view->ShowPresentation();
    matchRoutine = view->StartRoutine(MatchFlow());
}

void ArenaMatchViewController::Dismiss() {
    // The scale belongs to the world and not to this screen, so it would go on speeding up
    // whatever is shown next.
    view->GetWorld().Time().SetScale(1);
    // The routines use the booths, so they are stopped before the booth table is dismissed below.
    matchRoutine.Stop();
    turnRoutine.Stop();
    Engine::Audio::Current().UnloadBank(ArenaGameplaySfxBankName);
    HangarController* hangar = HangarController::Find();
    if (!hangar) return;
    SetLight(*hangar, false);
    if (hangar->AircraftBoothTable) hangar->AircraftBoothTable->Dismiss();
}

void ArenaMatchViewController::SetLight(HangarController& hangar, bool fight) {
    if (hangar.AircraftBoothTable) hangar.AircraftBoothTable->EnableLight(fight);
    auto* lighting = hangar.GetWorld().FindFirst<SetHangarLightingBasedOnTime>();
    if (!lighting) return;
    // The fight is always shown in daylight. Afterwards the hangar returns to the light for the
    // time of day.
    lighting->SetSceneLightVariant(fight ? SetHangarLightingBasedOnTime::Day : lighting->GetVariantBasedOnTimeOfDay());
}

void ArenaMatchViewController::CreateArenaAircrafts(HangarController& hangar) {
    for (const auto* slots : {&view->slotsA, &view->slotsB}) {
        // Slots that stay off are ignored by FillWithSlots, so all are switched off before the
        // used ones are set up.
        for (auto& slot : *slots) slot->Enable(false);
    }
    // Without booths there are no fighters. StartAttackSequences then counts every turn as
    // processed, and the screen moves on to the summary.
    if (!hangar.AircraftBoothTable) return;
    for (const ArenaSquadInfo& squad : match->squads) {
        const auto& slots = &squad == &match->squads.front() ? view->slotsA : view->slotsB;
        for (const ArenaAircraft& aircraft : squad.aircraft) {
            const auto slot = std::ranges::find_if(slots, [&](auto& each) { return each->SlotId() == aircraft.slot; });
            if (slot == slots.end()) continue;
            AircraftBoothView& booth = hangar.AircraftBoothTable->CreateBoothView(squad.playerId, aircraft.aircraftId);
            (*slot)->Setup(aircraft.aircraftId, aircraft.attributes.power, booth);
            // The key holds the player and the slot, because turns name their fighters that way
            // and both squads may use the same slots. Health starts at the aircraft's full
            // durability.
            fighters[{squad.playerId, aircraft.slot}] = {&aircraft, slot->Get(), &booth,
                                                         aircraft.attributes.durability};
        }
    }
    view->FillWithSlots();
}

Engine::Task<> ArenaMatchViewController::SpawnAircraft(const Fighter& fighter) {
    const Match::AircraftShape& shape =
        Match::AircraftShape::Of(CustomizationUtils::GetAircraftModel(configs, fighter.aircraft->aircraftId));
    Engine::Entity& look = Engine::Entity::Create(fighter.aircraft->aircraftId, fighter.booth->AircraftPivot.Get());
    // Scales each aircraft so that it fills its own picture.
    constexpr float PictureLength = 18.5f;
    // An aircraft with a length of 37 is scaled by 0.5, so long and short ones look equally long.
    look.SetLocalScale(Engine::Vector3::One * (PictureLength / shape.recipe.length));
    Match::ShowAircraft(shape, look);
    for (auto& flame : Match::ShowAfterburners(shape, look)) flame->SetAfterburnerIntensity(0.6f);
    auto decals = collections.decals.BuildListByIds(fighter.aircraft->decalIds);
    // Entries without a decal are removed before the list is applied.
    std::erase(decals, nullptr);
    // The returned task finishes with the customization, and MatchFlow waits for it before the
    // fight begins.
    return look.Get<Match::AircraftCustomization>()->ChangeCustomization(
        decals, collections.paintJobs.GetPaintJobById(fighter.aircraft->paintJobId));
}

// Fight

Engine::Routine ArenaMatchViewController::MatchFlow() {
    std::vector<Engine::Task<>> spawning;
    for (auto& [place, fighter] : fighters) {
        Logger::GetLogger()->LogDebug("Match Not Ready");
        // Begins one aircraft per frame, which spreads the work of creating them.
        co_await Engine::NextFrame{};
        spawning.push_back(SpawnAircraft(fighter));
    }
    while (!std::ranges::all_of(spawning, &Engine::Task<>::Done)) {
        Logger::GetLogger()->LogDebug("Waiting aircraft spawn");
        co_await Engine::NextFrame{};
    }
    Logger::GetLogger()->LogDebug("Loaded all match arena info");
    // Set only after all aircraft are loaded. Dismiss sets it back to 1.
    view->GetWorld().Time().SetScale(ReplaySpeed);
    Engine::Until presented{[this] { return !matchPausedForVFX; }};
    co_await std::move(presented);

    StartAttackSequences();
    // Turns are counted when their effects have ended, so the last one is shown in full. A match
    // without turns passes straight through.
    while (processedTurnCount < match->turns.size()) {
        // The clock stands still while an attack is shown, and otherwise runs in scaled time.
        if (!matchPausedForVFX) {
            UpdateTimeText();
            timeLeft -= view->GetWorld().Time().Delta();
        }
        co_await Engine::NextFrame{};
    }
    // The last turn has just resumed the booths, so they are paused again until the summary opens.
    PauseMatchForVFX(true);
    co_await Engine::Seconds{TimeToOpenMatchSummary};
    PresentArenaMatchSummary();
}

void ArenaMatchViewController::StartAttackSequences() {
    std::map<const Fighter*, std::vector<TurnData>> attacks;
    // Attacks appear when their fighters are ready, whatever their order in the server's list.
    std::vector<std::pair<double, TurnData>> due;
    for (const TurnData& turn : match->turns) {
        const Fighter* attacker = FindFighter(turn.playerId, turn.attackerSlot);
        if (attacker && FindOpponent(turn.playerId, turn.defenderSlot)) {
            attacks[attacker].push_back(turn);
            // The first attack comes after one fireRate, the second after two. Fighters with 2 and
            // 3 are therefore due at 2, 4 and at 3, 6, and their attacks are shown in the order 2,
            // 3, 4, 6.
            due.emplace_back(double(attacks[attacker].size()) * attacker->aircraft->attributes.fireRate, turn);
        } else {
            // A turn whose attacker or target isn't on screen can't be shown. It must still be
            // counted, or MatchFlow would never end.
            ++processedTurnCount;
        }
    }
    // A stable sort keeps the server's order for attacks that are due at the same time.
    std::ranges::stable_sort(due, {}, &std::pair<double, TurnData>::first);
    for (auto& [time, turn] : due) turnsToShow.push_back(std::move(turn));
    for (auto& [place, fighter] : fighters) {
        fighter.booth->StartIdleAnim(2, 0.2f, 2, 0.5f);
        // A fighter without attacks gets an empty list, because the lookup creates one.
        fighter.booth->StartAttackSequence(
            fighter.aircraft->attributes.fireRate, std::move(attacks[&fighter]),
            [this](const TurnData& turn) { HandleAttackTimeReached(turn); },
            [slot = fighter.slot](float progress) { slot->ArenaAircraftStatus->UpdateAttackTime(progress); });
    }
}

void ArenaMatchViewController::HandleAttackTimeReached(const TurnData& turn) {
    // Only the shot is counted here. Which turn is played depends on the front of turnsToShow.
    ++FindFighter(turn.playerId, turn.attackerSlot)->loadedShots;
    ShowNextTurn();
}

void ArenaMatchViewController::ShowNextTurn() {
    if (showingTurn || turnsToShow.empty()) return;
    Fighter& attacker = *FindFighter(turnsToShow.front().playerId, turnsToShow.front().attackerSlot);
    // Only the front turn is considered. If its attacker isn't ready, the others wait with their
    // shots saved up, which keeps the order. This is called again after each new shot and after
    // each finished turn.
    if (attacker.loadedShots == 0) return;
    --attacker.loadedShots;
    showingTurn = true;
    TurnData turn = std::move(turnsToShow.front());
    turnsToShow.pop_front();
    turnRoutine = view->StartRoutine(HandleTurnDataVFX(std::move(turn)));
}

// Takes the turn by value, since it must outlive the queue entry during the waits. ShowOutcome can
// then refer to this copy, because it is awaited here.
Engine::Routine ArenaMatchViewController::HandleTurnDataVFX(TurnData turn) {
    Fighter& attacker = *FindFighter(turn.playerId, turn.attackerSlot);
    Fighter& defender = *FindOpponent(turn.playerId, turn.defenderSlot);
    const bool isOwnAttack = turn.playerId == caches.player->PlayerId();
    const float speed = view->GetWorld().Time().Scale();
    PauseMatchForVFX(true);
    attacker.booth->ActiveAttackerVFX.Play(*attacker.booth);
    attacker.slot->Highlight(isOwnAttack ? OwnColor : OpponentColor);
    // The waits are shortened by the replay speed: at 1.7, 0.3 becomes about 0.18 and 1.5 about
    // 0.88.
    co_await Engine::Seconds{0.3f / speed};
    defender.booth->ActiveTargetVFX.Play(*defender.booth);
    defender.slot->Highlight(isOwnAttack ? OpponentColor : OwnColor);
    co_await Engine::Seconds{1.5f / speed};
    ArenaBattleSfx::PlayMissileLaunch(attacker.booth->Owner(), turn.damage);
    // Waits for the missile's effect to end before the hit or the miss is shown.
    co_await attacker.booth->MissileAttackVFX.Playing(*attacker.booth);
    co_await ShowOutcome(turn, defender);

    attacker.booth->ActiveAttackerVFX.Stop();
    defender.booth->ActiveTargetVFX.Stop();
    attacker.slot->Highlight(Engine::Color::Clear);
    defender.slot->Highlight(Engine::Color::Clear);
    ++processedTurnCount;
    // Must be cleared before ShowNextTurn, which returns at once while a turn is being shown.
    showingTurn = false;
    PauseMatchForVFX(false);
    // Comes last: it may put the next turn's routine into turnRoutine, and resuming the booths
    // after it could undo the pause of that turn.
    ShowNextTurn();
}

Engine::Routine ArenaMatchViewController::ShowOutcome(const TurnData& turn, Fighter& defender) {
    Engine::World& world = view->GetWorld();
    AircraftBoothView& booth = *defender.booth;
    FloatingDamage& text = view->AddFloatingDamage(*defender.slot);
    if (turn.isDodge) {
        booth.DodgeVFX.Play(booth);
        co_await Engine::Seconds{booth.DodgeVFX.EnableDuration(world) / 2};
        text.SetText(Dravo::LocalizationManager::GetLocalizedString("arena_miss"), MissColor);
        text.AnimateText();
        // A dodged attack leaves the health as it was.
        co_return;
    }
    ArenaBattleSfx::PlayMissileHitDamage(booth.Owner());
    defender.currentHealth -= turn.damage;
    text.SetText(std::to_string(turn.damage), HitColor);
    text.AnimateText();
    const float health = defender.HealthPercentage();
    defender.slot->ArenaAircraftStatus->UpdateDisplayedHealth(health);
    // Falling health raises the level: full health gives about 0.33, half gives 1.33, a fifth
    // gives 2.33 and none gives 3. The effects add up, so at a fifth both the first and the second
    // are played.
    const double damageLevel = std::abs(double(health) / 0.3 - 3);
    if (damageLevel >= 1) booth.DamageLvl1VFX.Play(booth);
    if (damageLevel >= 2) booth.DamageLvl2VFX.Play(booth);
    if (damageLevel >= 3) booth.DamageLvl3VFX.Play(booth);
    ArenaBattleSfx::PlayMissileExplosion(booth.Owner());
    if (health <= 0) {
        co_await booth.DestroyAircraft(1 / world.Time().Scale());
        // Hides the slot only after the aircraft's destruction has been played.
        defender.slot->Enable(false);
    } else {
        booth.BigExplosionVFX.Play(booth);
        co_await Engine::Seconds{booth.BigExplosionVFX.EnableDuration(world) / 2};
    }
}

void ArenaMatchViewController::PauseMatchForVFX(bool pause) {
    // Stops the clock in MatchFlow, while the loop below stops or resumes the loading of all
    // fighters.
    matchPausedForVFX = pause;
    for (auto& [place, fighter] : fighters) {
        pause ? fighter.booth->PauseAttackSequence() : fighter.booth->PlayAttackSequence();
    }
}

void ArenaMatchViewController::UpdateTimeText() {
    // Time below zero is shown as zero. Rounding to milliseconds first absorbs float errors, then
    // the division cuts to hundredths: 83.456 seconds become 8345, shown as 01:23 and a smaller
    // :45.
    const auto hundredths = int64_t(std::round(std::max(timeLeft, 0.0f) * 1000)) / 10;
    // Hundredths are smaller, so that the player doesn't read minutes as hours.
    constexpr int SmallSize = 26;
    view->timerText->SetText(Engine::Format("{0:D2}:{1:D2}", hundredths / 6000 % 60, hundredths / 100 % 60) +
                             TextUtils::SetSize(Engine::Format(":{0:D2}", hundredths % 100), SmallSize));
}

ArenaMatchViewController::Fighter* ArenaMatchViewController::FindFighter(const std::string& playerId,
                                                                         const std::string& slot) {
    const auto found = fighters.find({playerId, slot});
    return found == fighters.end() ? nullptr : &found->second;
}
ArenaMatchViewController::Fighter* ArenaMatchViewController::FindOpponent(const std::string& playerId,
                                                                          const std::string& slot) {
    // Takes the first squad of another player, so it relies on a match having two sides. The
    // result is null if that squad has no fighter in the slot.
    const auto other = std::ranges::find_if(match->squads, [&](auto& squad) { return squad.playerId != playerId; });
    return other == match->squads.end() ? nullptr : FindFighter(other->playerId, slot);
}

// Leaving the screen

void ArenaMatchViewController::OnSkipMatchButtonClicked() {
    ArenaReports::ArenaBattleSkipped(*caches.arena, timeLeft);
    // The routines aren't stopped here; Dismiss does that.
    PresentArenaMatchSummary();
}

void ArenaMatchViewController::PresentArenaMatchSummary() {
    const ArenaInfo* arena = caches.arena->ArenaInfo();
    // Without a battle to summarize, the player goes back to the arena screen.
    if (!arena || arena->battleHistory.battles.empty()) {
        return wireframe.PresentViewController(factory.CreateArenaViewController());
    }
    // Uses the first battle of the cached history and not the copy in match, whose positions and
    // trophies Present may have set back to those before the fight.
    auto [winner, loser] =
        SummaryInfo::CreateArenaMatchSummary(arena->battleHistory.battles.front(), collections.flags, configs.Ranks());
    wireframe.PresentViewController(factory.CreateArenaSummaryViewController(std::move(winner), std::move(loser)));
}

}  // namespace Stratolance
