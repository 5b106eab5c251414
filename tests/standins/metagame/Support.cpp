/*
 * Edits the founder's account on the server directly and takes the amounts from the loaded
 * configuration, so tests need no numbers of their own.
 */
#include "standins/metagame/Support.h"
#include "data/economy/PurchasableData.h"
#include "data/progress/RankData.h"
#include "data/social/ClanData.h"
#include "standins/metagame/Request.h"

namespace Stratolance::Local {

void MetagameTest::PrepareFounder(const Client& founder) {
    metagame->Change([&](Request& request) {
        const RemoteConfigCollection& configs = request.content.configs;
        Account& player = *request.Find(founder.playerId);
        // The clan configuration names only a rank, so its experience comes from the ranks.
        player.AddExperience(configs.Ranks().GetByIndex(configs.Clans().CreateClanConfig().minRankIndex)->xpNeeded);
        player.Credit(CurrencyType::Soft, configs.Purchasables().GetProductById("clan.create")->price.soft);
    });
}

}  // namespace Stratolance::Local
