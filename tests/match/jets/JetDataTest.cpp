/*
 * Covers what a match derives from a player's profile and how the systems of a jet run once that
 * data has been applied. JetDataTest edits the player and the arena's configuration, and Make
 * builds the jet data anew on each call, so every change shows in the next result. The JetSystems
 * tests work with a JetSystemsController instead, whose systems update only after Setup has
 * completed. FrameCounter records which callbacks reach a system there.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/economy/StarTierData.h"
#include "match/jets/Arena.h"
#include "match/jets/MatchJetData.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/jets/weapons/MachineGunSystem.h"

namespace Stratolance::Match {

using testing::ElementsAre;

struct JetDataTest : testing::Test {
    Arena arena;
    protos::MatchPlayer player;
    // This is a copy of the plain aircraft's values, which the tests compare with the totals that
    // include bonuses.
    const AircraftAttributes base = arena.configs.Aircrafts().GetAircraftById("dart")->baseAttributes;

    JetDataTest() { player.set_aircraft_id("dart"); }
    GameplayJetData Make(bool newEconomy = false) {
        return GameplayJetDataFactory(arena.aircrafts, arena.configs).CreateGameplayJetData(player, newEconomy);
    }
};

TEST_F(JetDataTest, BonusesMultiplyInTheirOrder) {
    EXPECT_EQ(Make().totalAttributes, base);
    DecalConfig decal;
    decal.attributesIncrement.speedIncrease = 0.05f;
    PatternConfig pattern;
    pattern.attributesIncrement.speedIncrease = 0.1f;
    Decals decals;
    for (const char* id : {"a", "b"}) decals.items[id] = decal, decals.items[id].id = id;
    PaintJobs paintJobs;
    paintJobs.patterns["stripes"] = pattern;
    paintJobs.patterns["stripes"].id = "stripes";
    arena.configs.Decals().Load(decals);
    arena.configs.PaintJobs().Load(paintJobs);
    for (const char* id : {"a", "unknown", "b"}) player.add_decal_ids(id);
    player.set_paint_job_id("stripes");
    // The decals are added up first, 0.05 + 0.05 = 0.1, and the pattern then multiplies the result
    // by 1.1 again, which makes 1.21. Multiplying the decals one by one would give about 1.213
    // instead. The unknown decal is ignored.
    EXPECT_NEAR(Make().totalAttributes.speed, base.speed * 1.1f * 1.1f, 1e-4);

    // Stars count only in the new economy, and only for fire power and durability.
    player.set_aircraft_star_fragments(2);
    const float share = arena.configs.StarTier().StarTierConfig().tiers.at(2).statIncrement;
    EXPECT_GT(share, 0);
    EXPECT_EQ(Make().totalAttributes.firePower, base.firePower);
    EXPECT_NEAR(Make(true).totalAttributes.firePower, base.firePower * (1 + share), 1e-2);
    EXPECT_NEAR(Make(true).totalAttributes.durability, base.durability * (1 + share), 1e-2);
    player.set_aircraft_star_fragments(1000);
    // A number of fragments that has no tier gives no bonus at all, not that of the highest tier.
    EXPECT_EQ(Make(true).totalAttributes.firePower, base.firePower);
}

TEST_F(JetDataTest, FormatsItsPower) {
    GameplayJetData data = Make();
    EXPECT_EQ(data.aircraftNameKey, "aircraftName_dart");
    data.totalAttributes = {.durability = 1000, .speed = 20, .maneuverability = 0.37f, .firePower = 100};
    for (const bool newEconomy : {false, true}) {
        data.isNewEconomy = newEconomy;
        // In the old economy the result equals the fire power, here 100. The new economy makes a
        // different number from the same attributes.
        EXPECT_EQ(data.GetFormattedPower(), newEconomy ? "2061" : "100");
    }
    player.set_aircraft_id("balloon");
    // An unknown aircraft is an error, while an unknown decal is just skipped.
    EXPECT_THROW(Make(), std::invalid_argument);
}

TEST_F(JetDataTest, CanBeWrittenAndReadAsJson) {
    const MatchJetData data{"dart", {{"wings", 3}, {"turbo", 1}}, {"b", "a"}, "stripes"};
    // The upgrades are split into two lists, in which equal positions belong together. They keep
    // the order of the data and aren't sorted by key.
    EXPECT_EQ(data.Serialize(), R"({"AircraftDataId":"dart","FlareCount":0,"UpgradesKeys":["wings","turbo"],)"
                                R"("UpgradesValues":[3,1],"Decals":["b","a"],"PaintJobId":"stripes"})");
    // The object starts with other values to show that reading replaces them and doesn't add to
    // them.
    MatchJetData read{"old", {{"old", 1}}};
    read.Deserialize(data.Serialize());
    EXPECT_EQ(read, data);
    EXPECT_THROW(read.Deserialize(R"({"UpgradesKeys":["wings"]})"), Engine::JsonError);
}

// Records its callbacks in order, so that a test can see when the controller runs a system.
class FrameCounter : public JetSystem {
public:
    std::vector<std::string> heard;
    void SystemSetup() override { heard.push_back("setup"); }
    void SystemUpdate() override { heard.push_back("update"); }
    void OnPause(bool pause) override { heard.push_back(pause ? "pause" : "resume"); }
};

TEST(JetSystems, RunWhileSetUpAndNotPaused) {
    Arena arena;
    auto& jet = Engine::MakeFromTemplate("match/Jet");
    auto& counter = jet.Add<FrameCounter>();
    jet.SetActive(true);
    auto& controller = *jet.Get<JetSystemsController>();
    controller.DisableAllSystems();  // Has no effect, because the jet isn't set up yet.
    arena.Tick(2);
    // The jet is active but not set up, so two ticks bring no update.
    EXPECT_THAT(counter.heard, ElementsAre());

    protos::MatchPlayer player;
    player.set_aircraft_id("dart");
    auto setup =
        controller.Setup(GameplayJetDataFactory(arena.aircrafts, arena.configs).CreateGameplayJetData(player, false));
    while (!setup.Done()) arena.world.RunFrame(0);
    // Forgets what was heard during setup, so that the list below starts with the next tick.
    counter.heard.clear();
    arena.Tick();
    controller.SetPause(true);
    arena.Tick();
    controller.SetPause(false);
    counter.SetEnabled(false);
    controller.SetPause(true);
    controller.SetPause(false);
    arena.Tick();
    // Only the first tick brings an update. The second falls into the pause, and by the third the
    // counter is disabled. Pausing and resuming are still reported to a disabled system.
    EXPECT_THAT(counter.heard, ElementsAre("update", "pause", "resume", "pause", "resume"));
    controller.DisableAllSystems();
    EXPECT_FALSE(jet.Get<PhysicsSystem>()->Enabled());
}

TEST(JetSystems, MakeBotsWeakerForBeginners) {
    Arena arena;
    auto& jet = arena.AddJet();
    protos::MatchPlayer player;
    player.set_id(JetSystemsController::BotPlayerId);
    auto& setup = *player.mutable_dumb_bot_setup();
    setup.set_life_percent(0.5f);
    setup.set_damage_percent(0.25f);
    float health = 0;
    EXPECT_FALSE(JetSystemsController::TryGetDumbBotMaxHealth(1000, player, health));
    // The health is written even if the method returns false. It is the unchanged maximum then, so
    // a caller can use it either way.
    EXPECT_EQ(health, 1000);
    EXPECT_FALSE(jet.TryApplyDumbBotSetup(player));
    setup.set_enabled(true);
    EXPECT_TRUE(JetSystemsController::TryGetDumbBotMaxHealth(1000, player, health));
    EXPECT_EQ(health, 500);
    EXPECT_TRUE(jet.TryApplyDumbBotSetup(player));
    EXPECT_FALSE(jet.Get<MachineGunSystem>()->canShoot);
    EXPECT_EQ(jet.Get<JetMissileSystem>()->damageMultiplier, 0.25f);
    // The bot setup is still enabled at this point. It is refused because the player no longer has
    // the id of a bot.
    player.set_id("somebody");
    EXPECT_FALSE(jet.TryApplyDumbBotSetup(player));
}

}  // namespace Stratolance::Match
