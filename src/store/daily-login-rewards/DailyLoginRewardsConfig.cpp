#include "store/daily-login-rewards/DailyLoginRewardsConfig.h"

#include <charconv>

#include "engine/base/Json.h"
#include "engine/world/World.h"
#include "libs/clock/LocalTime.h"
#include "libs/logging/Logger.h"

namespace Harrowen::DailyLoginRewards {

using Logging::Logger;

namespace {

Content ContentOf(const DailyLoginRewardsConfig::Day& day) {
    Content content;
    for (auto& [type, amount] : day.currencies) content.currencies.push_back({type, amount});
    for (auto& item : day.items) content.items.push_back({item.id, Engine::JsonText(item.metadata)});
    return content;
}

}  // namespace

void DailyLoginRewardsConfigProvider::UpdateConfig(std::vector<DailyLoginRewardsConfig> newConfigs) {
    configs.clear();
    for (auto& config : newConfigs) {
        if (std::ranges::find(configs, config.trackId, &DailyLoginRewardsConfig::trackId) != configs.end()) {
            Logger::GetLogger()->LogError("multiple tracks with the same track Id for player");
            return;
        }
        configs.push_back(std::move(config));
    }
}

std::shared_ptr<PlayerRewardTrack> DailyLoginRewardsConfigProvider::BuildRewardTrackFromConfig(
    const std::string& id, const std::string& trackId) const {
    auto config = std::ranges::find(configs, trackId, &DailyLoginRewardsConfig::trackId);
    if (trackId.empty() || config == configs.end()) return nullptr;
    const Engine::DateTime now = Engine::World::Current().Time().UtcNow();
    auto track = std::make_shared<PlayerRewardTrack>();
    track->expiresAt = Dravo::LocalTime::Parse(config->expiresAt);
    if (track->expiresAt && *track->expiresAt < now) return nullptr;
    track->id = id;
    track->trackId = config->trackId;
    track->nextTrackId = config->nextTrackId;
    track->progressionType = config->progressionType == DailyLoginRewardsConfig::Progression::Streak
                                 ? ProgressionType::Streak
                                 : ProgressionType::Cumulative;
    track->nextClaimAfter = now.AddDays(1);
    track->canCollectAfterExpiration = config->allowClaimPendingRewardsAfterExpiration;
    if (!config->metadata.is_null()) track->rawMetadata = Engine::JsonText(config->metadata);
    for (auto& [number, day] : config->rewardsPerDay) {
        int value = 0;
        if (std::from_chars(number.data(), number.data() + number.size(), value).ec != std::errc()) {
            Logger::GetLogger()->LogError("{0} is not a valid day to parse daily login reward track", number);
            return nullptr;
        }
        track->dailyRewards.push_back({value, ContentOf(day), RewardStatus::Locked});
    }
    std::ranges::stable_sort(track->dailyRewards, {}, &PlayerRewardTrack::DailyReward::day);
    return track;
}

}  // namespace Harrowen::DailyLoginRewards
