#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/match/Team.h"
#include "data/progress/ScoreData.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Tween.h"
#include "engine/ui/text/Text.h"
#include "match/control/score/ScoreComponent.h"
#include "match/hud/display/PlayerHudSubView.h"
#include "match/jets/state/Identity.h"

namespace Stratolance {
class RemoteConfigCollection;
}

namespace Stratolance::Match {

/// One line that explains a part of a kill's points, such as a bonus for revenge.
class ScoreFeedbackBonusComponent final : public Engine::Component {
public:
    Engine::Ref<Engine::CanvasGroup> feedbackBonusItem;
    Engine::Ref<Engine::Text> textScoreFeedbackBonusItem, textDescriptionFeedbackBonusItem;
    void Describe(Engine::Fields& fields) override;
};

/// Shows the points that the player has just earned and what for, one event after the other.
class ScoreFeedbackManager final : public GenericHudSubView {
public:
    void Setup(RemoteConfigCollection& configs, TeamComponent& playerTeam, ScoreComponent& playerScore);
    /// Loads how many points a kill and other achievements bring in this game mode. Call it when the match starts.
    void SetGameMode(const std::string& gameModeKey);
    bool IsPlayingTween() const { return tweenSequence.IsActive(); }

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    struct Bonus {
        int score;
        const char* descriptionKey;
    };
    struct Item {
        enum Type { Target = 0, Objective = 1, Kill = 2 };
        int score = 0;
        std::string description;
        int multiplier = 1;
        Type type = Kill;
        std::vector<Bonus> bonuses;
    };

    void HandleKill(int streak, bool revenge, bool firstKill);
    void EnqueueFeedback(int score, const char* descriptionKey);
    void Enqueue(Item::Type type, int score, const char* descriptionKey, std::vector<Bonus> bonuses);
    void EnqueueAccumulativeFeedback(int score, const char* descriptionKey);
    void ShowItem(bool restarted);
    void Animate(bool restarted);

    Engine::Ref<Engine::CanvasGroup> feedbackPanel;
    Engine::Ref<Engine::Text> textScore, textDescription;
    std::vector<Engine::Ref<ScoreFeedbackBonusComponent>> scoreFeedbackBonusComponents;

    RemoteConfigCollection* configCollection = nullptr;
    Engine::Ref<TeamComponent> teamComponent;
    Engine::Ref<ScoreComponent> scoreComponent;
    std::string scoreConfigKey;
    GameModeScores scoresConfig;
    std::vector<Item> feedbackQueue;
    std::optional<Item> onScreen;
    Engine::Tween tweenSequence;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
