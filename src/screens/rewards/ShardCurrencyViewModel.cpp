/*
 * Gathers what the screens need to show an amount of shards. The constructor looks up the icon and
 * both names once, and the display methods build their texts from these.
 */
#include "screens/rewards/ShardCurrencyViewModel.h"

#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

using Dravo::LocalizationManager;

ShardCurrencyViewModel::ShardCurrencyViewModel(const Stratolance::Shard& shard, int64_t amount,
                                               const RemoteConfigCollection& configs)
    : shard(shard), amount(amount), icon(configs.Currencies().GetShardIcon(shard)) {
    // A generic shard belongs to no aircraft, so there is nothing to look up. If the id is
    // unknown, the name stays empty too.
    const Aircraft* aircraft = shard.IsGenericShard() ? nullptr : configs.Aircrafts().GetAircraftById(shard.aircraftId);
    if (aircraft) aircraftName = TextUtils::GetFirstWord(aircraft->GetNameLocalized());
    // The rarity's number is the index here, so the order must match the enum: 1 gives "epic".
    constexpr const char* Keys[] = {"rare", "epic", "legendary"};
    rarityName = LocalizationManager::GetLocalizedString(Keys[int(shard.rarity)]);
}

std::string ShardCurrencyViewModel::DisplayFullName() const {
    return LocalizationManager::GetLocalizedStringWithPreprocessing("shard",
                                                                    Dravo::LocalizationPreprocess::FirstUpperCase) +
           " - " + DisplayShortName();
}

std::string ShardCurrencyViewModel::Description() const {
    return LocalizationManager::GetLocalizedString("shards_description");
}

}  // namespace Stratolance
