/*
 * Checks what happens to the cached aircraft, upgrades, paint jobs and decals when a player
 * changes them. A fake client holds the requests, and the tests answer or refuse them by hand,
 * which lets them look at the caches before and after the answer. The time is set by hand too, so
 * deliveries become ready without waiting.
 */
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/economy/NewEconomyConfiguration.h"
#include "data/economy/StarTierData.h"
#include "metagame/Support.h"
#include "metagame/aircraft/EquippedCosmetics.h"
#include "metagame/aircraft/MetagameAircraftRequestor.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "metagame/deliveries/MetagameDeliveryRequestor.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/paintjobs/MetagamePaintJobRequestor.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/claim_aircraft_upgrade.pb.h"
#include "protocol/economy/select_aircraft.pb.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class MetagameAircraftTest : public MetagameTest {
protected:
    MetagameAircraftTest() {
        // The dart has the lower tier but upgradable wings with three levels, and the kite has the
        // higher tier and no upgrades. The player owns both and has selected the kite.
        Configure(configs.Aircrafts(), R"({
            "dart": {"Id": "dart", "Tier": 1, "BaseAttributes": {"Durability": 100, "Speed": 100},
                     "Upgrades": {"wings": [{"Level": 1}, {"Level": 2}, {"Level": 3}]}},
            "kite": {"Id": "kite", "Tier": 2}})");
        Own("dart", {{"wings", 1}});
        Own("kite", {});
        caches.aircrafts->SetSelectedAircraft("kite");
    }
    void Own(const std::string& id, const AircraftLevels& upgrades) {
        MetagameAircraft aircraft;
        aircraft.aircraftId = id;
        aircraft.upgrades = upgrades;
        caches.aircrafts->AddOwnedAircraft(aircraft);
    }
    int Wings() const { return caches.aircrafts->TryGetOwnedAircraftById("dart")->upgrades.at("wings"); }
};

TEST_F(MetagameAircraftTest, SelectsAnAircraft) {
    // The player doesn't own this aircraft, so no request may be sent.
    requestors.aircraft->SelectAircraft("owl", success, failure);
    EXPECT_THAT(client.Routes(), IsEmpty());
    requestors.aircraft->SelectAircraft("dart", success, failure);
    // The selection already applies before the server has answered.
    EXPECT_EQ(caches.aircrafts->SelectedAircraft()->aircraftId, "dart");
    EXPECT_EQ(client.Argument<protos::SelectAircraftArgs>().aircraft_id(), "dart");
    Answer(protos::Response());
    EXPECT_EQ(successes, 1);
}

TEST_F(MetagameAircraftTest, FindsTheStrongestAircraft) {
    auto strongest = [&] {
        return caches.aircrafts->GetCurrentStrongestPlayerAircraft(configs.Aircrafts())->aircraftId;
    };
    EXPECT_EQ(strongest(), "kite");
    // With equal tiers, something else has to decide, and the dart wins although the kite is
    // selected.
    Configure(configs.Aircrafts(), R"({"dart": {"Id": "dart", "Tier": 2}, "kite": {"Id": "kite", "Tier": 2}})");
    EXPECT_EQ(strongest(), "dart");
}

TEST_F(MetagameAircraftTest, AppliesDeliveredUpgrades) {
    std::string events;
    caches.pendingDeliveries->OnDeliveryReady.Add([&](auto& type) { events += "ready " + type; });
    caches.pendingDeliveries->CreateDelivery("dart:wings:2", ItemType::AircraftUpgrade, 60);
    caches.pendingDeliveries->UpdateDelivery("dart:wings:2", Engine::DateTime::FromUnixSeconds(Now + 60), 0);
    RunFrame();
    EXPECT_EQ(events, "");
    SetTime(Now + 60);
    RunFrame();
    // A second frame after the delivery is ready must not report it again, or the text below would
    // contain the event twice.
    RunFrame();
    EXPECT_EQ(events, "ready AircraftUpgrade");

    requestors.delivery->ClaimAircraftUpgrade("dart:wings:2", success, failure);
    // A repeated claim while the first is pending must do nothing. Answer() would fail with two
    // requests, and a second success would be counted.
    requestors.delivery->ClaimAircraftUpgrade("dart:wings:2", success, failure);
    // The upgrade takes effect at once, ahead of the answer.
    EXPECT_EQ(Wings(), 2);
    Answer(protos::ClaimAircraftUpgradeResponse());
    EXPECT_EQ(successes, 1);
    EXPECT_FALSE(caches.pendingDeliveries->HasPendingDelivery());

    requestors.delivery->ClaimAircraftUpgrade("dart:wings:3", success, failure);
    client.Refuse("QV-500");
    RunFrame();
    // After the refusal, the wings must be at level 2, not at the claimed level 3.
    EXPECT_EQ(Wings(), 2);
    // In turn, these have a level beyond the three configured, no level, an aircraft that isn't
    // owned, an unknown part and no content at all. None of them may reach the server.
    for (const char* bad : {"dart:wings:4", "dart:wings", "owl:wings:1", "dart:tail:1", ""}) {
        requestors.delivery->ClaimAircraftUpgrade(bad, success, failure);
    }
    EXPECT_THAT(client.Routes(), IsEmpty());
}

TEST_F(MetagameAircraftTest, AppliesOnePaintJobAtATime) {
    auto own = [&](const char* id, const char* aircraft) {
        MetagamePaintJob paintJob;
        paintJob.id = id;
        paintJob.aircraftId = aircraft;
        caches.paintJobs->Add(paintJob);
    };
    own("red", "kite");
    own("blue", "kite");
    // Adding the same paint job twice must leave one copy, so two are owned in total.
    own("blue", "kite");
    EXPECT_EQ(caches.paintJobs->OwnedPaintJobs().size(), 2u);
    for (const char* id : {"red", "blue"}) {
        requestors.paintJob->Select(id);
        // The player switches aircraft before the answer arrives. The paint job must still go to
        // the kite, to which it belongs, and not to the aircraft selected at that moment.
        caches.aircrafts->SetSelectedAircraft("dart");
        Answer(protos::Response());
        caches.aircrafts->SetSelectedAircraft("kite");
        EXPECT_EQ(caches.paintJobs->GetSelectedPaintJobForAircraft("kite")->id, id);
    }
    requestors.paintJob->Unselect("blue");
    Answer(protos::Response());
    EXPECT_FALSE(caches.paintJobs->GetSelectedPaintJobForAircraft("kite"));
}

TEST_F(MetagameAircraftTest, PaintJobsAndDecalsIncreaseItsPower) {
    Configure(configs.PaintJobs(),
              R"({"Patterns": {"camo": {"Id": "camo", "AttributesIncrement": {"DurabilityIncrease": 0.1}}},
                  "Skins": {"hazard": {"Id": "hazard", "AttributesIncrement": {"DurabilityIncrease": 0.2}}}})");
    Configure(configs.Decals(), R"({"MaxEquipped": 3, "Items": {
        "eye": {"Id": "eye", "AttributesIncrement": {"DurabilityIncrease": 0.05}},
        "claw": {"Id": "claw", "AttributesIncrement": {"SpeedIncrease": 0.05}}}})");
    Configure(configs.StarTier(), R"({"Tiers": [{}, {"StatIncrement": 0.5}]})");
    MetagamePaintJob camo;
    camo.id = "camo";
    camo.aircraftId = "dart";
    caches.paintJobs->Add(camo);
    caches.paintJobs->Select("camo", "dart");
    for (const char* id : {"eye", "claw"}) {
        caches.decals->AddDecal({id, "dart", 60});
        caches.decals->SelectDecal(id, "dart");
    }
    caches.aircrafts->IncrementStarFragments("dart");

    auto attributes = [&](bool decals, bool stars) {
        auto all = GetAttributesWithUpgrades(*caches.aircrafts->TryGetOwnedAircraftById("dart"), configs, caches,
                                             decals, stars);
        return std::pair(std::lround(all.durability), std::lround(all.speed));
    };
    // The pattern adds 10% to a durability of 100. The star has no effect yet, because the new
    // economy isn't enabled.
    EXPECT_EQ(attributes(false, true), std::pair(110L, 100L));
    // Bonuses are added up, not multiplied: 100 × (1 + 0.1 + 0.05) = 115, whereas 1.1 × 1.05 would
    // give 115.5, rounded to 116.
    EXPECT_EQ(attributes(true, true), std::pair(115L, 105L));
    auto economy = std::make_shared<NewEconomyConfiguration>();
    economy->enabled = true;
    configs.SetNewEconomyConfiguration(economy);
    // With the new economy, the star adds its 0.5 to the same sum: 100 × (1 + 0.1 + 0.05 + 0.5) =
    // 165. The speed keeps just the 5% of its decal.
    EXPECT_EQ(attributes(true, true), std::pair(165L, 105L));
    EXPECT_EQ(attributes(true, false), std::pair(115L, 105L));

    MetagamePaintJob hazard = camo;
    hazard.id = "hazard";
    caches.paintJobs->Add(hazard);
    caches.paintJobs->Select("hazard", "dart");
    // The skin replaces the pattern on the dart, so its 20% counts alone. Together they would give
    // 130.
    EXPECT_EQ(attributes(false, false), std::pair(120L, 100L)) << "skins count like patterns";
}

}  // namespace
