#pragma once

#include "data/cosmetics/DecalCollection.h"
#include "data/cosmetics/PaintJob.h"
#include "data/game/TipsCollection.h"
#include "data/items/ConsumableCollection.h"
#include "data/items/LootboxCollection.h"
#include "data/progress/LeagueCollection.h"
#include "data/social/ClanBadgeCollection.h"
#include "data/social/FlagCollection.h"

namespace Stratolance {

class RemoteConfigCollection;

/// What comes with the game for its items: looks and texts, from content/collections. Made when the application starts;
/// lives as long as it does, and as the configuration, which it follows.
class GameCollections {
public:
    explicit GameCollections(RemoteConfigCollection& configs);

    ConsumableCollection consumables;
    LootboxCollection lootboxes;
    LeagueCollection leagues;
    ClanBadgeCollection clanBadges;
    FlagCollection flags;
    DecalCollection decals;
    PaintJobCollection paintJobs;
    TipsCollection tips;
};

}  // namespace Stratolance
