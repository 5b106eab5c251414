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

/// Pictures, names and other display data of the game's items, from content/collections. Created when the application
/// starts. Lives as long as the configuration, whose changes it follows.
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
