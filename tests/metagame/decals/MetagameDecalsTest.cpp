/*
 * Checks decals as items that an aircraft wears for a limited time. Selecting one takes it from
 * the consumables and puts it on the selected aircraft, both before the server answers. From then
 * on its time runs, whichever aircraft wears it. The fixture allows one decal per aircraft and
 * gives the player two aircraft and one piece of each decal.
 */
#include "data/cosmetics/DecalData.h"
#include "metagame/Support.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/decals/MetagameDecalRequestor.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "protocol/account_match/base.pb.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class MetagameDecalsTest : public MetagameTest {
protected:
    MetagameDecalsTest() {
        Configure(configs.Decals(), R"({"MaxEquipped": 1, "Items": {"eye": {"Id": "eye", "EffectTime": 60},
                                                                    "claw": {"Id": "claw", "EffectTime": 60}}})");
        for (const char* id : {"dart", "kite"}) {
            MetagameAircraft aircraft;
            aircraft.aircraftId = id;
            caches.aircrafts->AddOwnedAircraft(aircraft);
        }
        // SelectDecal is not told an aircraft, so the selection made here decides which one wears
        // the decal.
        caches.aircrafts->SetSelectedAircraft("kite");
        for (const char* id : {"eye", "claw"}) caches.consumables->Add(id, 1);
    }
    auto Worn(const char* aircraft) { return caches.decals->GetSelectedAndActiveDecals(aircraft); }
};

TEST_F(MetagameDecalsTest, StayOnTheirAircraftUntilTheyExpire) {
    requestors.decal->SelectDecal("eye", success, failure);
    EXPECT_EQ(caches.consumables->GetAmount("eye"), 0);
    EXPECT_THAT(Worn("kite"), ElementsAre("eye"));
    Answer(protos::Response());
    EXPECT_EQ(successes, 1);

    // The same decal moves to another aircraft.
    SetTime(Now + 30);
    caches.aircrafts->SetSelectedAircraft("dart");
    // The stock is empty, so moving an active decal must not cost another item. It does not
    // restart the time either: the decal expires at Now + 60, not 60 seconds after the move.
    requestors.decal->SelectDecal("eye", success, failure);
    Answer(protos::Response());
    EXPECT_THAT(Worn("kite"), IsEmpty());
    EXPECT_THAT(Worn("dart"), ElementsAre("eye"));

    SetTime(Now + 60);
    // An expired decal is no longer reported as worn even before a frame has run. The frame then
    // removes it from the cache, and wearing it again needs a new item.
    EXPECT_THAT(Worn("dart"), IsEmpty());
    RunFrame();
    EXPECT_FALSE(caches.decals->HasDecal("eye"));
    requestors.decal->SelectDecal("eye", success, failure);
    EXPECT_THAT(failures, ElementsAre("Not enough stock in inventory"));
}

TEST_F(MetagameDecalsTest, StayInTheInventoryIfThereIsNoFreeSlot) {
    requestors.decal->SelectDecal("eye", success, failure);
    Answer(protos::Response());
    requestors.decal->SelectDecal("claw", success, failure);
    // The only slot is taken, so the request is stopped on the client and the item is not used up.
    EXPECT_THAT(client.Routes(), IsEmpty());
    EXPECT_EQ(caches.consumables->GetAmount("claw"), 1);

    requestors.decal->UnselectDecal("eye", success, failure);
    Answer(protos::Response());
    requestors.decal->SelectDecal("claw", success, failure);
    EXPECT_THAT(Worn("kite"), ElementsAre("claw"));
}

}  // namespace
