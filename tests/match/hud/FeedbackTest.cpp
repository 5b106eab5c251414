/*
 * Puts a player's jet into situations such as a stall, a pursuit by a missile, a kill or a death,
 * and checks what the hud tells the player. The tests set fields of the jet's components or call
 * their methods directly, let the arena tick so that messages can react and fade, and then read
 * the alpha, text or active state of widgets found by name. The kill feed, the debug values and
 * the respawn screen are driven through view controllers that the tests create themselves. Numbers
 * of ticks matter, since a message needs some to appear and to give way.
 */
#include "core/input/ControllerInputManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/PurchasableData.h"
#include "data/match/CountermeasureData.h"
#include "data/match/DeathLogData.h"
#include "data/match/GamemodesData.h"
#include "data/match/MissileData.h"
#include "data/progress/ScoreData.h"
#include "engine/ui/Layout.h"
#include "engine/ui/text/Font.h"
#include "match/hud/HudTest.h"
#include "match/hud/death/DeathLogView.h"
#include "match/hud/death/RespawnView.h"
#include "match/hud/display/DebugView.h"
#include "match/jets/weapons/TemplatePoolCollection.h"

namespace Stratolance::Match {

struct FeedbackTest : HudTest {
    // Members of the base class are built first, so MakeHud finds the arena, the jet and the
    // camera ready.
    GameplayView& hud = MakeHud();
    ScoreComponent& score = *jet.Get<ScoreComponent>();
    float AlphaOf(const char* toast) const { return Part<MatchToastView>(hud.ToastManager(), toast).Alpha(); }
    // Prepares a missile from the pool without a launcher: the configuration comes before the
    // activation, and the target last. The position isn't set here, so a test that depends on the
    // distance has to place the missile itself.
    MissileComponent& FireAt(TargetableComponent* target) const {
        MissileComponent& missile = TemplatePoolCollection::Current().Missile().Get();
        missile.config = &arena.configs.Missile().Get("missile_default");
        missile.Owner().SetActive(true);
        missile.SetTarget(target);
        return missile;
    }
};

TEST_F(FeedbackTest, KillMessagesReplaceLessImportantOnes) {
    hud.SetGameMode("deathmatch");
    jet.Get<JetMissileSystem>()->OnMissed(nullptr, false);
    arena.Tick(20);
    EXPECT_GT(AlphaOf("missToast"), 0.9f);
    score.OnIncrementedKills(3, false, false);
    arena.Tick(20);
    EXPECT_EQ(AlphaOf("missToast"), 0);
    EXPECT_GT(AlphaOf("destroyedToast"), 0.9f);
    EXPECT_EQ(Written(Part<MatchToastView>(hud.ToastManager(), "destroyedToast"), "textMessage"), "enemyDownTriple");
    jet.Get<JetMissileSystem>()->OnMissed(nullptr, false);
    arena.Tick(4);
    EXPECT_EQ(AlphaOf("missToast"), 0);
}

TEST_F(FeedbackTest, WarningsGiveWayToEachOther) {
    // Joins the names of the visible toasts, so comparing with a single name also proves that the
    // other five are hidden. The limit of 0.1 ignores a toast that has nearly faded, and it lies
    // below the faintest moment of the blinking missile warning, which another test keeps above
    // 0.25.
    const auto shown = [&] {
        std::string all;
        for (const char* toast : {"evadedToast", "overtimeToast", "returnToZoneToast", "warningToast", "cautionToast",
                                  "stallAlertIndicator"}) {
            if (AlphaOf(toast) > 0.1f) all += toast + std::string(" ");
        }
        return all;
    };
    auto& own = *jet.Get<TargetableComponent>();
    jet.Get<PhysicsComponent>()->stalling = true;
    arena.Tick(80);
    EXPECT_EQ(shown(), "stallAlertIndicator ");
    own.AddLock();
    arena.Tick(100);
    EXPECT_EQ(shown(), "cautionToast ");
    jet.Get<BattleZoneComponent>()->leftZoneAt = 1;
    arena.Tick(100);
    EXPECT_EQ(shown(), "returnToZoneToast ") << "outside the battle zone, the jet would be lost within seconds";
    jet.Get<BattleZoneComponent>()->MarkPlayerInsideOfZone();
    MissileComponent* missile = &FireAt(&own);
    arena.Tick(100);
    EXPECT_EQ(shown(), "warningToast ");
    // Neither of these two messages pushes the other aside; the one that came first stays. The
    // missile is first here, and after its explosion the order is reversed with a new missile.
    jet.Get<BattleZoneComponent>()->leftZoneAt = 1;
    arena.Tick(100);
    EXPECT_EQ(shown(), "warningToast ") << "the way back waits until the missile is gone";
    missile->Explode();
    arena.Tick(100);
    EXPECT_EQ(shown(), "returnToZoneToast ");
    missile = &FireAt(&own);
    arena.Tick(100);
    EXPECT_EQ(shown(), "returnToZoneToast ") << "now the missile waits";

    Gamemode overtime;
    overtime.jetOvertimeDamageEnabled = true;
    overtime.matchDuration = 0;
    jet.Get<JetOvertimeSystem>()->onlyTells = true;
    jet.Get<JetOvertimeSystem>()->Setup(&overtime);
    arena.Tick(600);
    EXPECT_EQ(shown(), "overtimeToast ") << "as long as it lasts";
    float strongest = 0;
    for (int i = 0; i < 30; ++i) {
        arena.Tick();
        strongest = std::max(strongest, Part<EdgeGlow>(hud, "missileGlow").GetColor().a);
    }
    EXPECT_GT(strongest, 0.3f) << "the screen's edges still warn of the missile";
    missile->Miss(true);
    arena.Tick(50);
    EXPECT_EQ(shown(), "evadedToast ");
    // Setup received the address of a local object. The jet outlives the test's body, so the
    // system has to let go of that object before it is destroyed.
    jet.Get<JetOvertimeSystem>()->Setup(nullptr);
}

TEST_F(FeedbackTest, WarningsEndWithTheLife) {
    MissileComponent& missile = FireAt(jet.Get<TargetableComponent>());
    arena.Tick(80);
    auto& hit = Part<Engine::CanvasGroup>(hud, "hitEffectContainer");
    hit.SetAlpha(1);
    jet.healthComponent->DamageInternal(nullptr, 1e6f, true);
    // The missile explodes and the jet revives while the hud is off, and no tick passes until it
    // is on again. So the hit effect can't fade by itself but has to be cleared directly, and the
    // warning has a single tick to notice that the missile is gone.
    hud.SetHudAndSubviewsActive(false);
    missile.Explode();
    jet.healthComponent->Revive();
    hud.SetHudAndSubviewsActive(true);
    EXPECT_EQ(hit.Alpha(), 0);
    arena.Tick();
    EXPECT_EQ(AlphaOf("warningToast"), 0);
}

TEST_F(FeedbackTest, AStallSaysHowToGetOutOfIt) {
    const Engine::Entity& hint = PartOf(hud.ToastManager().Owner(), "stallHint");
    jet.Get<PhysicsComponent>()->stalling = true;
    // At a thrust of 0 the pilot can still add power, so the hint is useful; at 1 there is nothing
    // left to add. Too high up, thrust makes no difference, and the hint stays with another text.
    Controls().thrust = 0;
    arena.Tick();
    EXPECT_TRUE(hint.ActiveSelf());
    Controls().thrust = 1;
    arena.Tick();
    EXPECT_FALSE(hint.ActiveSelf()) << "the throttle can't help any more";
    for (const float thrust : {1, 0}) {
        jet.Get<PhysicsComponent>()->tooHigh = true;
        Controls().thrust = thrust;
        arena.Tick();
        EXPECT_TRUE(hint.ActiveSelf());
        EXPECT_EQ(hint.Get<Engine::Text>()->GetText(), "stallHintTooHigh");
    }
    jet.Get<PhysicsComponent>()->tooHigh = false;
    arena.Tick();
    EXPECT_EQ(hint.Get<Engine::Text>()->GetText(), "stallHint");
}

TEST_F(FeedbackTest, ReportsAnEvadedMissile) {
    FireAt(jet.Get<TargetableComponent>()).Miss(true);
    arena.Tick(20);
    EXPECT_GT(AlphaOf("evadedToast"), 0.9f) << "the message appears once the missile has stopped following the player";
}

TEST_F(FeedbackTest, MessagesKnowWhichAreaTheyCover) {
    jet.Get<PhysicsComponent>()->stalling = true;
    arena.Tick(80);
    const auto& toast = Engine::RectTransform::Of(PartOf(hud.ToastManager().Owner(), "stallAlertIndicator"));
    const auto corners = toast.WorldCorners();
    // Corner 0 is the lower left one and corner 2 the upper right one. A point 5 above the lower
    // edge or 5 below the upper edge is covered, while 5 beyond either edge it isn't. Covers is
    // given coordinates of the toast manager's rectangle, hence the conversion from the screen.
    const auto covers = [&](Engine::Vector3 corner, float above) {
        const auto& all = Engine::RectTransform::Of(hud.ToastManager().Owner());
        return hud.ToastManager().Covers(all.FromScreen({corner.x, corner.y + above}), {2, 2});
    };
    EXPECT_TRUE(covers(corners[0], 5));
    EXPECT_FALSE(covers(corners[0], -5));
    EXPECT_TRUE(covers(corners[2], -5));
    EXPECT_FALSE(covers(corners[2], 5));
}

TEST_F(FeedbackTest, TheMissileWarningStaysReadableWhileItBlinks) {
    FireAt(jet.Get<TargetableComponent>());
    // Lets the warning fade in first, or its start near 0 would count as the faintest moment.
    arena.Tick(40);
    float faintest = 1, strongest = 0;
    for (int i = 0; i < 60; ++i) {
        arena.Tick(1);
        faintest = std::min(faintest, AlphaOf("warningToast"));
        strongest = std::max(strongest, AlphaOf("warningToast"));
    }
    EXPECT_GT(faintest, 0.25f);
    EXPECT_GT(strongest, faintest + 0.3f) << "the warning has to blink";
}

TEST_F(FeedbackTest, TheMissileWarningChangesWithEveryCountermeasureBeforeTheMissileHits) {
    const auto& sign = Part<Engine::Image>(hud.MissileWarningView(), "missileIcon");
    EXPECT_EQ(hud.MissileWarningView().Warning().Alpha(), 0);
    const MissileComponent& missile = FireAt(jet.Get<TargetableComponent>());
    // Places the missile at an exact distance from the jet. RunFrame(0) then lets the sign catch
    // up without a regular tick in between. The colour is returned as a copy, so two calls can be
    // compared although they read the same image.
    const auto colorAt = [&](float distance) {
        missile.Owner().SetPosition(jet.Owner().Position() + Engine::Vector3{0, 0, distance});
        arena.world.RunFrame(0);
        return sign.GetColor();
    };
    for (auto& [id, countermeasure] : arena.configs.PlayerCountermeasure().Countermeasures()) {
        jet.Get<CountermeasureComponent>()->countermeasureId = id;
        EXPECT_NE(colorAt(300), colorAt(1200)) << id;
    }
    EXPECT_EQ(hud.MissileWarningView().Warning().Alpha(), 1);
}

TEST_F(FeedbackTest, PointsAreShownOneAfterAnother) {
    hud.SetGameMode("skirmish");
    const GameModeScores& points = arena.configs.Scores().ScoreConfigPerGameMode().at("Skirmish");
    auto& panel = *hud.Owner().GetInChildren<ScoreFeedbackManager>();
    // The kill and the two targets are reported at the same moment, so the targets have to wait.
    // After 20 ticks the panel shows the kill's points, after 160 the sum with its bonuses, and
    // after 200 the points for a target.
    score.IncrementKills({}, true, false);
    score.OnIncrementedTargets();
    score.OnIncrementedTargets();
    arena.Tick(20);
    EXPECT_EQ(Written(panel, "textScore"), "+" + std::to_string(points.scorePerKill));
    // Bonuses for revenge and for the streak are added to the points for the kill.
    arena.Tick(140);
    EXPECT_EQ(Written(panel, "textScore"),
              "+" + std::to_string(points.scorePerKill + points.revengeKillBonus + points.scorePerStreak));
    arena.Tick(40);
    EXPECT_EQ(Written(panel, "textScore"), "+" + std::to_string(points.scorePerTarget));
    score.OnIncrementedTargets();
    arena.Tick();
    EXPECT_NE(Written(panel, "textDescription").find("3 X"), std::string::npos);

    // The second kill brings less, and nothing for a streak that isn't longer than the first one.
    score.IncrementDeaths();
    score.IncrementKills({}, false, false);
    arena.Tick(200);
    EXPECT_EQ(Written(panel, "textScore"), "+" + std::to_string(points.scorePerKill - points.killScoreDeprecation));
}

TEST_F(FeedbackTest, TheKillFeedHasALimitedNumberOfLines) {
    DeathLogViewController log(*jet.Get<TeamComponent>());
    log.View()->Owner().SetActive(true);
    const size_t most = size_t(arena.configs.DeathLog().MaxElementCount());
    const IDeathLog::Player killer{"Heron", Team::TeamId2};
    // Adds one entry more than fits. If the limit were 4, Siskin0 to Siskin3 would appear with
    // Siskin3 on top, and Siskin4 would have to wait for a free line. Entry 0 has no killer, which
    // a null pointer expresses.
    for (size_t i = 0; i < most + 1; ++i) {
        log.AppendLog(i == 0 ? nullptr : &killer, {"Siskin" + std::to_string(i), Team::TeamId1}, DamageType::Missile);
    }
    auto lines = [&] { return log.View()->Owner().GetAllInChildren<DeathLogElement>(); };
    arena.Tick(2);
    ASSERT_EQ(lines().size(), most);
    EXPECT_EQ(Written(*lines().front(), "targetText"), "Siskin" + std::to_string(most - 1))
        << "the newest line is on top";
    EXPECT_FALSE(PartOf(lines().back()->Owner(), "agentText").ActiveSelf()) << "nobody else caused this crash";
    arena.Tick(int((arena.configs.DeathLog().Duration() + 0.6f) / Clock::DeltaTime));
    ASSERT_FALSE(lines().empty());
    EXPECT_EQ(Written(*lines().front(), "targetText"), "Siskin" + std::to_string(most));
}

TEST_F(FeedbackTest, TheKillFeedsMissileFliesToTheTargetInEveryLanguage) {
    for (const char* language : {"en", "ar"}) {
        Engine::Fonts::Current().SetLanguage(language);
        DeathLogViewController log(*jet.Get<TeamComponent>());
        log.View()->Owner().SetActive(true);
        const IDeathLog::Player killer{"Heron", Team::TeamId2};
        log.AppendLog(&killer, {"Siskin", Team::TeamId1}, DamageType::Missile);
        arena.Tick(2);
        Engine::LayOutNow(log.View()->Owner());
        const auto& line = *log.View()->Owner().GetInChildren<DeathLogElement>();
        const auto at = [&](const char* part) { return PartOf(line.Owner(), part).Position().x; };
        // The sign tells the direction from the killer to the victim, positive if the victim is on
        // the right. Arabic is written from right to left, which can reverse it; the picture then
        // needs a negative scale to follow, so the product has to be positive in both languages.
        const float way = at("targetText") - at("agentText");
        EXPECT_GT(way * PartOf(line.Owner(), "image").LocalScale().x, 0) << language;
    }
}

TEST_F(FeedbackTest, DebugValuesAreReadOnlyWhileVisible) {
    DebugViewController controller;
    DebugView& view = *controller.View();
    view.Owner().SetActive(true);
    int reads = 0;
    auto lines = [&] {
        arena.Tick();
        std::string all;
        for (auto text : view.Owner().GetAllInChildren<Engine::Text>()) all += text->GetText() + "; ";
        return all;
    };
    controller.SetDebugValues({{"speed", [&] { return float(++reads); }}, {"height", [] { return 0.126f; }}});
    controller.Present();
    // Stored first, so that reads has its final value when the expected text is put together.
    const std::string both = lines();
    EXPECT_EQ(both, "speed = " + std::to_string(reads) + ".00; height = 0.13; ");
    controller.SetDebugValues({{"height", [] { return 2.0f; }}});
    EXPECT_EQ(lines(), "height = 2.00; ");
    view.SetVisible(false);
    controller.SetDebugValues({{"speed", [&] { return float(++reads); }}});
    const int before = reads;
    lines();
    EXPECT_EQ(reads, before);
}

TEST_F(FeedbackTest, CountsDownToTheNextJet) {
    RespawnViewController respawn;
    respawn.View()->Owner().SetActive(true);
    std::vector<int> seconds;
    auto subscription = respawn.View()->OnCountdown.Subscribe([&](int left, bool visible) {
        if (visible) seconds.push_back(left);
    });
    ControllerInputManager::Instance()->SwitchCurrentActionMap(ActionMap::GameplayUI);
    bool asked = false;
    auto clicks = respawn.View()->OnInstantRespawnClick.Subscribe([&] { asked = true; });
    // Both changes wait in the queue for the next tick. Without the release, the key would still
    // be held when it is pressed again.
    auto pressEnter = [] {
        Engine::Input::Current().Queue().Push(Engine::KeyChange{Engine::Key::Enter, true});
        Engine::Input::Current().Queue().Push(Engine::KeyChange{Engine::Key::Enter, false});
    };
    pressEnter();
    arena.Tick();
    EXPECT_FALSE(asked) << "no respawn is offered yet";
    // The time is announced rounded up: 2.5 seconds start with 3, followed by 2, 1 and 0.
    respawn.View()->SetTimer(2.5f);
    respawn.View()->Show(true);
    arena.Tick(120);
    EXPECT_EQ(seconds, (std::vector{3, 2, 1, 0}));
    pressEnter();
    arena.Tick();
    EXPECT_TRUE(std::exchange(asked, false));
    pressEnter();
    arena.Tick();
    EXPECT_FALSE(asked) << "each respawn is requested only once";

    bool questioned = false;
    auto keys = respawn.View()->OnPaidRespawnKey.Subscribe([&] { questioned = true; });
    Product priced;
    priced.price.hard = 5;
    respawn.View()->Setup(priced, 1);
    respawn.View()->Show(true);
    pressEnter();
    arena.Tick();
    EXPECT_TRUE(questioned);
    EXPECT_FALSE(asked) << "keys never spend diamonds";
    auto& price = Part<Engine::Text>(*respawn.View(), "instantRespawnPrice");
    EXPECT_EQ(price.StyleName(), "button-dark");
    respawn.View()->Show(false);
    EXPECT_EQ(price.StyleName(), "button") << "the price gets a colour that is readable on the dark button";

    seconds.clear();
    questioned = false;
    respawn.View()->SetTimer(2.5f);
    // The timer is set as before, and 120 ticks sufficed for the whole countdown above, so an
    // empty list means that it was suppressed.
    respawn.View()->ShowLastJetLost();
    pressEnter();
    arena.Tick(120);
    EXPECT_TRUE(seconds.empty()) << "there is no countdown after the last jet";
    EXPECT_FALSE(questioned);
}

}  // namespace Stratolance::Match
