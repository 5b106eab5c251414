/*
 * Turns the player's score events into messages and plays them one at a time. The handlers from
 * Setup put items into feedbackQueue, OnFrame moves the first one to onScreen, ShowItem fills the
 * widgets and Animate builds the tween sequence. When that sequence completes it clears onScreen,
 * which lets OnFrame take the next item. Call Setup before SetGameMode, which reads the team and
 * configs stored there, and SetGameMode before the first event, because the handlers take their
 * points from scoresConfig.
 */
#include "match/hud/feedback/ScoreFeedbackManager.h"

#include "data/RemoteConfigCollection.h"
#include "data/match/GamemodesUtils.h"
#include "engine/base/Format.h"
#include "libs/localization/LocalizationManager.h"
#include "match/control/rules/MatchReferee.h"

namespace Stratolance::Match {

namespace {
const Engine::RegisterComponents<ScoreFeedbackBonusComponent, ScoreFeedbackManager> registered;

namespace ScoreFeedbackKey {
constexpr const char *Kill = "scoreFeedbackKill", *FirstKill = "scoreFeedbackFirstKill",
                     *RevengeKill = "scoreFeedbackRevengeKill", *KillStreak = "scoreFeedbackKillStreak",
                     *Assist = "scoreFeedbackAssist", *TargetDestroyed = "scoreFeedbackTarget",
                     *ObjectiveDestroyed = "scoreFeedbackObjective";
}
constexpr std::string_view PayloadDefender = "PayloadDefender";

std::string WithSign(int score) {
    // 50 becomes "+50", while -20 and 0 get no extra sign.
    return Engine::Format(score > 0 ? "+{0}" : "{0}", score);
}
}  // namespace

void ScoreFeedbackBonusComponent::Describe(Engine::Fields& fields) {
    fields("feedbackBonusItem", feedbackBonusItem)("textScoreFeedbackBonusItem", textScoreFeedbackBonusItem);
    fields("textDescriptionFeedbackBonusItem", textDescriptionFeedbackBonusItem);
}

void ScoreFeedbackManager::Describe(Engine::Fields& fields) {
    fields("feedbackPanel", feedbackPanel)("textScore", textScore)("textDescription", textDescription);
    fields("scoreFeedbackBonusComponents", scoreFeedbackBonusComponents);
}

void ScoreFeedbackManager::Setup(RemoteConfigCollection& configs, TeamComponent& playerTeam,
                                 ScoreComponent& playerScore) {
    configCollection = &configs;
    teamComponent = &playerTeam;
    scoreComponent = &playerScore;
    feedbackPanel->Owner().SetActive(false);
    // Without this, a second Setup would leave the old handlers active and queue each event twice.
    subscriptions.Clear();
    // The handler keeps its own best streak, so it does not matter whether MaxStreak changes
    // before or after the event. With a best of 3, a streak of 3 passes on 0; a streak of 4 passes
    // on 4 and becomes the new best.
    subscriptions += playerScore.OnIncrementedKills.Subscribe(
        [this, best = playerScore.MaxStreak()](int streak, bool revenge, bool firstKill) mutable {
            const bool isLongest = streak > best;
            best = std::max(best, streak);
            HandleKill(isLongest ? streak : 0, revenge, firstKill);
        });
    // Defenders start with the points for all ships and only lose them.
    auto attacks = [this] { return scoreConfigKey != PayloadDefender; };
    // The key is read when the event fires, not here, so SetGameMode can follow these
    // subscriptions.
    subscriptions += playerScore.OnIncrementedTargets.Subscribe([this, attacks] {
        if (attacks()) EnqueueAccumulativeFeedback(scoresConfig.scorePerTarget, ScoreFeedbackKey::TargetDestroyed);
    });
    subscriptions += playerScore.OnIncrementedAssists.Subscribe(
        [this] { EnqueueFeedback(scoresConfig.scorePerAssist, ScoreFeedbackKey::Assist); });
    subscriptions += playerScore.OnIncrementedObjectives.Subscribe([this, attacks] {
        if (attacks()) EnqueueFeedback(scoresConfig.scorePerObjective, ScoreFeedbackKey::ObjectiveDestroyed);
    });
}

void ScoreFeedbackManager::SetGameMode(const std::string& gameModeKey) {
    scoreConfigKey = GamemodesUtils::GetScoreKeyFromTeamAndGameModeKey(gameModeKey, teamComponent->team);
    scoresConfig = configCollection->Scores().ScoreConfigPerGameMode().at(scoreConfigKey);
}

/// streak is 0 unless it is longer than all earlier ones. Only then it brings points.
void ScoreFeedbackManager::HandleKill(int streak, bool revenge, bool firstKill) {
    std::vector<Bonus> bonuses;
    // The order of these checks is the order in which the bonus lines appear and are counted.
    if (revenge) bonuses.push_back({scoresConfig.revengeKillBonus, ScoreFeedbackKey::RevengeKill});
    if (firstKill) bonuses.push_back({scoresConfig.scorePerFirstKill, ScoreFeedbackKey::FirstKill});
    if (streak > 0) bonuses.push_back({scoresConfig.scorePerStreak, ScoreFeedbackKey::KillStreak});
    // Each further kill brings fewer points.
    const int kills = scoreComponent->Kills();
    // Kills() has to include the new kill already. At 3 kills, the points are the total for 3
    // minus the total for 2.
    const int points =
        ScoreUtils::EvaluateKillsScore(kills, scoresConfig) - ScoreUtils::EvaluateKillsScore(kills - 1, scoresConfig);
    Enqueue(Item::Kill, points, ScoreFeedbackKey::Kill, std::move(bonuses));
}

void ScoreFeedbackManager::EnqueueFeedback(int score, const char* descriptionKey) {
    // Assists and objectives are queued as Item::Kill too. Only Item::Target is ever merged, so
    // each of them gets a message of its own.
    if (score != 0) Enqueue(Item::Kill, score, descriptionKey, {});
}

void ScoreFeedbackManager::Enqueue(Item::Type type, int score, const char* descriptionKey, std::vector<Bonus> bonuses) {
    feedbackQueue.push_back(
        {score, LocalizationManager::GetLocalizedString(descriptionKey), 1, type, std::move(bonuses)});
}

/// Adds to the message that is shown or queued if it is of the same kind, instead of showing several in a row.
void ScoreFeedbackManager::EnqueueAccumulativeFeedback(int score, const char* descriptionKey) {
    if (score == 0) return;
    // Only the last queued item may absorb the new one, and the item on screen only if nothing is
    // queued. Otherwise a target would jump ahead of events that came before it.
    if (!feedbackQueue.empty() && feedbackQueue.back().type == Item::Target) {
        ++feedbackQueue.back().multiplier;
    } else if (feedbackQueue.empty() && onScreen && onScreen->type == Item::Target) {
        // The running sequence has to stop first. Otherwise two would move the same panel, and the
        // older one would clear onScreen at its end while the newer one still needs it.
        tweenSequence.Kill();
        ++onScreen->multiplier;
        onScreen->description = Engine::Format(" <color=#87E7FF>{0} X</color>  ", onScreen->multiplier) +
                                LocalizationManager::GetLocalizedString(descriptionKey);
        ShowItem(true);
    } else {
        Enqueue(Item::Target, score, descriptionKey, {});
    }
}

void ScoreFeedbackManager::OnFrame() {
    // onScreen stays set until its sequence completes, so at most one message is shown.
    if (onScreen || feedbackQueue.empty()) return;
    onScreen = std::move(feedbackQueue.front());
    feedbackQueue.erase(feedbackQueue.begin());
    ShowItem(false);
}

void ScoreFeedbackManager::ShowItem(bool restarted) {
    constexpr Engine::Color Gain{0.53f, 0.9f, 1, 1}, Loss{1, 0, 0, 1};
    // Visits the unused rows as well, to switch off lines left from the previous message.
    for (size_t i = 0; i < scoreFeedbackBonusComponents.size(); ++i) {
        ScoreFeedbackBonusComponent& row = *scoreFeedbackBonusComponents[i];
        const bool used = i < onScreen->bonuses.size();
        row.Owner().SetActive(used);
        if (!used) continue;
        const Bonus& bonus = onScreen->bonuses[i];
        row.feedbackBonusItem->SetAlpha(0);
        row.textDescriptionFeedbackBonusItem->SetText(LocalizationManager::GetLocalizedString(bonus.descriptionKey));
        row.textScoreFeedbackBonusItem->SetText(WithSign(bonus.score));
    }
    textScore->SetText(WithSign(onScreen->score));
    textScore->SetColor(onScreen->score < 0 ? Loss : Gain);
    textDescription->SetText(onScreen->description);
    Animate(restarted);
}

// Plans the whole message on one timeline, in seconds. Bonus 0 fades in at 0.5, is counted from
// 0.8 to 1.8 and is gone at 2.1, just when bonus 1 starts. The panel fades out at 0.8 without
// bonuses, at 2.4 with one and at 4.0 with two.
void ScoreFeedbackManager::Animate(bool restarted) {
    constexpr float FadeSeconds = 0.3f, BonusSeconds = 1.6f, CountSeconds = 1, Rise = 10;
    feedbackPanel->Owner().SetActive(true);
    feedbackPanel->SetAlpha(0);
    // A sequence that was stopped halfway may have left the description enlarged.
    textDescription->Owner().SetLocalScale({1, 1, 1});

    // Bonuses without a row are left out, both as lines and in the count.
    const size_t bonuses = std::min(onScreen->bonuses.size(), scoreFeedbackBonusComponents.size());
    Engine::Sequence sequence;
    sequence.SetTarget(*this);
    sequence.Insert(0, Engine::Fade(*feedbackPanel, 1, FadeSeconds));
    if (restarted) {
        constexpr float Larger = 1.15f, GrowSeconds = 0.4f;
        sequence.Insert(0, Engine::Scale(textDescription->Owner(), Larger, GrowSeconds));
        sequence.Insert(1, Engine::Scale(textDescription->Owner(), 1, GrowSeconds));
    }
    int sum = onScreen->score;
    for (size_t i = 0; i < bonuses; ++i) {
        Engine::CanvasGroup& row = *scoreFeedbackBonusComponents[i]->feedbackBonusItem;
        const float start = BonusSeconds * float(i) + 0.5f, counted = start + FadeSeconds, end = counted + CountSeconds;
        row.Owner().SetLocalPosition({0, -Rise, 0});
        sequence.Insert(start, Engine::Fade(row, 1, FadeSeconds));
        sequence.Insert(start, Engine::MoveLocal(row.Owner(), {0, 0, 0}, FadeSeconds));
        // Copied for the tween, which runs after the loop has moved sum on. With a score of 100
        // and bonuses of 50 and 25, the first count goes from 100 to 150 and the second from 150
        // to 175. Halfway through the second, 12.5 rounds to 13 and the text reads +163.
        const int from = sum, points = onScreen->bonuses[i].score;
        sequence.Insert(counted, Engine::Tween(textScore.Get(), CountSeconds, {}, [this, from, points](float share) {
                            textScore->SetText(WithSign(from + int(std::lround(float(points) * share))));
                        }));
        sum += points;
        sequence.Insert(end, Engine::Fade(row, 0, FadeSeconds));
        sequence.Insert(end, Engine::MoveLocal(row.Owner(), {0, Rise, 0}, FadeSeconds));
    }
    sequence.Insert(BonusSeconds * float(bonuses) + 0.8f, Engine::Fade(*feedbackPanel, 0, FadeSeconds));
    sequence.OnComplete([this] {
        feedbackPanel->Owner().SetActive(false);
        onScreen.reset();
    });
    // Kept so that IsPlayingTween can ask about it and a further target can stop it.
    tweenSequence = sequence;
}

}  // namespace Stratolance::Match
