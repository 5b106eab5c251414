/*
 * Loads the default configuration and fills the caches before a test starts, so that no request
 * for quests stands beside the test's own one, because Answer() accepts exactly one pending
 * request.
 */
#include "metagame/Support.h"
#include "data/ContentConfiguration.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "metagame/quests/MetagameQuestsCache.h"
#include "protocol/economy/quest.pb.h"

namespace Stratolance {

MetagameTest::MetagameTest() {
    ContentConfiguration content;
    content.SetDefaults(configs);
    configs.SetupAuthenticationConfigs(content.ClientConfig());
    ticks.Initialize();

    protos::GetQuestsResponse quests;  // These quests never expire, so the game doesn't fetch others.
    quests.add_active_quests()->set_expires_at(Now * 2);
    caches.quests->UpdateCache(quests);
    caches.armsRace->SetConfigUpdated();
}

}  // namespace Stratolance
