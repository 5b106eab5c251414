/*
 * Holds back the countdown of an offline match while the player learns about its game mode. Before
 * the screen is filled, ExecuteStep checks match type, mode and team, and Show sets
 * DisplayInstructions as the view's handler to run before the countdown. That task waits for the
 * name tags, plays the boxes from BuildInstructions and returns. The step itself is completed
 * later, by the view's OnDone. Derived classes supply the condition and the boxes.
 */
#include "screens/onboarding/steps/CountdownSteps.h"

#include "data/match/GamemodesUtils.h"
#include "engine/world/World.h"

namespace Stratolance {

// The constructor registers the classes during static initialization. A const at namespace scope
// is local to its source file, so other step files can use the same name.
const RegisterSteps<FirstDefendPayloadInstructionsStep, FirstAttackPayloadInstructionsStep,
                    FirstSkirmishInstructionsStep>
    registered;

// ModeInstructionsStep

void ModeInstructionsStep::ExecuteStep() {
    const Match::MatchData& match = screen->MatchData();
    // The list must be known to have an entry before the next line reads the team from entry 0.
    if (match.matchType != Match::MatchType::Offline || match.matchInfo.players().empty()) return;
    // Show is called directly, because ShowSoon would wait for the end of the frame and the
    // handler has to be in place before the countdown.
    if (Explains(match.matchInfo.gamemode_key(), Team(match.matchInfo.players(0).team_id()))) Show();
}

void ModeInstructionsStep::Show() {
    Match::TimerView& view = *screen->View();
    listening += view.OnDone.Subscribe([this] { Completed(); });
    view.BeforeCountDownHandler = [this] { return DisplayInstructions(); };
}

Engine::Task<> ModeInstructionsStep::DisplayInstructions() {
    // Wait until the tags of all players are there to be highlighted. A missing player must not keep the match from
    // beginning, so give up after a while.
    constexpr double Patience = 5;
    // Unscaled time keeps the limit independent of the game's time scale: a wait that begins at
    // 100 ends at about 105. The loop tests screen first in each round, since closing the screen
    // sets it to null.
    const Engine::Clock& clock = Engine::World::Current().Time();
    const double latest = clock.UnscaledNow() + Patience;
    while (screen && screen->View()->TagsCount() < screen->TotalPlayers() && clock.UnscaledNow() < latest) {
        co_await Engine::Yield();
    }
    if (!screen) co_return;
    // Shared with the callback, which is kept in listening and may outlive this coroutine.
    const auto said = std::make_shared<bool>(false);
    Instruct(DialogCharacterType::ViperKnownWithoutHelmet, BuildInstructions(), [said] { *said = true; });
    while (screen && !*said) co_await Engine::Yield();
    if (!screen) co_return;
    screen->View()->OnboardingSkirmishAirships->SetActive(false);
    screen->View()->OnboardingSkirmishBattleships->SetActive(false);
}

// The handler captures this step. It has to be removed before the base class sets screen to null,
// after which the view can't be reached from here.
void ModeInstructionsStep::Completed() {
    if (screen && screen->View()) screen->View()->BeforeCountDownHandler = {};
    ScreenStep::Completed();
}

std::vector<Engine::Ref<ButtonHighlight>> ModeInstructionsStep::EnemyHighlights() const {
    std::vector<Engine::Ref<ButtonHighlight>> highlights;
    // Covers the tags that exist at the time of the call. If the wait for tags ran out, some
    // opponents may be missing.
    for (Match::PlayerTag* tag : screen->View()->EnemyTags()) highlights.emplace_back(&HighlightOf(*tag));
    return highlights;
}

// Payload

bool FirstDefendPayloadInstructionsStep::Explains(const std::string& gamemodeKey, Team playerTeam) const {
    return gamemodeKey == GamemodesUtils::PayloadKey && playerTeam == Team::Defender;
}

std::vector<DialogInstruction> FirstDefendPayloadInstructionsStep::BuildInstructions() {
    const Match::TimerView& view = *screen->View();
    // Stays empty if the local player has no tag; the second box then comes without a highlight.
    std::vector<Engine::Ref<ButtonHighlight>> player;
    if (view.LocalPlayerTag()) player.emplace_back(&HighlightOf(*view.LocalPlayerTag()));
    return {
        {.dialogStrings = {"onboardingTimerViewFirstBattle1"}, .dialogTransform = &view.DialogTransformCenter->Owner()},
        {.dialogStrings = {"onboardingTimerViewFirstBattle2", "onboardingTimerViewFirstBattle3"},
         .dialogTransform = &view.DialogTransformRight->Owner(),
         .highlights = std::move(player)},
        {.dialogStrings = {"onboardingTimerViewFirstBattle4"},
         .dialogTransform = &view.DialogTransformLeft->Owner(),
         .highlights = EnemyHighlights()}};
}

bool FirstAttackPayloadInstructionsStep::Explains(const std::string& gamemodeKey, Team playerTeam) const {
    return gamemodeKey == GamemodesUtils::PayloadKey && playerTeam == Team::Attacker;
}

std::vector<DialogInstruction> FirstAttackPayloadInstructionsStep::BuildInstructions() {
    const Match::TimerView& view = *screen->View();
    return {{.dialogStrings = {"onboardingTimerViewSecondBattle1", "onboardingTimerViewSecondBattle2"},
             .dialogTransform = &view.DialogTransformCenter->Owner()},
            {.dialogStrings = {"onboardingTimerViewSecondBattle3"},
             .dialogTransform = &view.DialogTransformLeft->Owner(),
             .highlights = EnemyHighlights()}};
}

// Skirmish

bool FirstSkirmishInstructionsStep::Explains(const std::string& gamemodeKey, Team) const {
    return gamemodeKey == GamemodesUtils::SkirmishKey;
}

std::vector<DialogInstruction> FirstSkirmishInstructionsStep::BuildInstructions() {
    const Match::TimerView& view = *screen->View();
    const auto show = [](const Engine::Ref<Engine::Entity>& picture) {
        // The returned function runs when its instruction starts, after BuildInstructions has
        // returned, so it holds its own copy of the reference.
        return [picture] {
            if (!picture) return;
            RaiseAboveDialogs(*picture);
            picture->SetActive(true);
        };
    };
    using Highlights = std::vector<Engine::Ref<ButtonHighlight>>;
    // A new highlight is created as a child of the picture, so it appears and disappears together
    // with it.
    const auto around = [](const Engine::Ref<Engine::Entity>& picture) {
        return Highlights{&HighlightOf(Engine::RectTransform::Of(*picture))};
    };
    const Engine::Ref<Engine::Entity> left = &view.DialogTransformLeft->Owner(),
                                      topLeft = &view.DialogTransformTopLeft->Owner();
    return {{.dialogStrings = {"tutorialFirstSkirmishInstructionsStepDialog1",
                               "tutorialFirstSkirmishInstructionsStepDialog2"},
             .dialogTransform = &view.DialogTransformCenter->Owner()},
            {.dialogStrings = {"tutorialFirstSkirmishInstructionsStepDialog3"},
             .dialogTransform = left,
             .highlights = EnemyHighlights()},
            {.dialogStrings = {"tutorialFirstSkirmishInstructionsStepDialog4"},
             .dialogTransform = topLeft,
             .highlights = around(view.OnboardingSkirmishAirships),
             .onStartInstruction = show(view.OnboardingSkirmishAirships)},
            {.dialogStrings = {"tutorialFirstSkirmishInstructionsStepDialog5"},
             .dialogTransform = topLeft,
             .highlights = around(view.OnboardingSkirmishBattleships),
             .onStartInstruction = show(view.OnboardingSkirmishBattleships)},
            {.dialogStrings = {"tutorialFirstSkirmishInstructionsStepDialog6"}, .dialogTransform = left}};
}

}  // namespace Stratolance
