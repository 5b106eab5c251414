/*
 * Reads the configurations of reward tracks from JSON and builds tracks from them on the device.
 * The Describe functions tie the members to JSON fields, and the three Form types add checks that
 * apply only under strict reader options. DailyLoginRewardsConfigProvider keeps the configurations
 * by track id and turns one into a PlayerRewardTrack on request. As lenient reading lets mistakes
 * through, the building step checks the values again and returns null where it can't use them.
 */
#include "store/daily-login-rewards/DailyLoginRewardsConfig.h"

#include "engine/base/Format.h"
#include "engine/base/Json.h"
#include "engine/world/World.h"
#include "libs/clock/LocalTime.h"
#include "libs/logging/Logger.h"

namespace Harrowen::DailyLoginRewards {

using Logging::Logger;

namespace {

// The item's metadata is turned back into text here, since Content carries it as JSON text and the
// configuration as parsed JSON.
Content ContentOf(const DailyLoginRewardsConfig::Day& day) {
    Content content;
    for (auto& [type, amount] : day.currencies) content.currencies.push_back({type, amount});
    for (auto& item : day.items) content.items.push_back({item.id, Engine::JsonText(item.metadata)});
    return content;
}

// These forms also find mistakes in the game's own files, which are read with strict options. A server's configuration
// isn't rejected because of them.

struct MetadataForm {
    static void Read(const Engine::Json& json, Engine::Json& metadata, Engine::JsonReader& reader) {
        // The JSON is stored as it came, before any check. ItemFacts below is only a trial reading
        // whose result is thrown away, so fields that it doesn't know are kept and written out
        // again.
        metadata = json;
        if (!reader.Options().strict) return;
        try {
            Engine::FromJson<DailyLoginRewardsConfig::ItemFacts>(json);
        } catch (const Engine::JsonError& error) {
            reader.Fail(error.what());
        }
    }
    static Engine::Json Write(const Engine::Json& metadata, const Engine::JsonWriter&) { return metadata; }
};

struct DateForm {
    static void Read(const Engine::Json& json, std::string& date, Engine::JsonReader& reader) {
        reader.Read(json, date);
        // An empty date is accepted even in strict mode. In lenient mode an unreadable text is
        // kept as well; Parse then gives no date in BuildRewardTrackFromConfig, and the track is
        // treated as one without expiration.
        if (!reader.Options().strict || date.empty() || Dravo::LocalTime::Parse(date)) return;
        reader.Fail("\"" + date + "\" isn't a date such as 2027-01-31T18:00:00Z");
    }
    static Engine::Json Write(const std::string& date, const Engine::JsonWriter& writer) { return writer.Write(date); }
};

struct DaysForm {
    using Days = decltype(DailyLoginRewardsConfig::rewardsPerDay);
    static void Read(const Engine::Json& json, Days& days, Engine::JsonReader& reader) {
        reader.Read(json, days);
        if (!reader.Options().strict) return;
        // Goes through the raw JSON and not through the days just read, because the error takes
        // the address of the JSON value it is about. The key "2" passes, the key "two" throws.
        for (const auto& [number, day] : json.items()) {
            if (Engine::ParseInteger<uint32_t>(number)) continue;
            throw Engine::JsonError(reader.Path() + ": \"" + number + "\" is not the number of a day", &day);
        }
    }
    static Engine::Json Write(const Days& days, const Engine::JsonWriter& writer) { return writer.Write(days); }
};

}  // namespace

void DailyLoginRewardsConfig::Item::Describe(Engine::Fields& fields) {
    fields("Id", id).As<MetadataForm>("Metadata", metadata);
}

// The texts are the names of the fields in the JSON. The last two begin with a lower-case letter,
// unlike the others, and must stay in step with the data.
void DailyLoginRewardsConfig::Describe(Engine::Fields& fields) {
    fields("TrackId", trackId)("NextTrackId", nextTrackId).As<DateForm>("ExpiresAt", expiresAt);
    fields("Metadata", metadata);
    fields("AllowClaimPendingRewardsAfterExpiration", allowClaimPendingRewardsAfterExpiration);
    fields.As<DaysForm>("rewardsPerDay", rewardsPerDay)("progressionType", progressionType);
}

// Replaces all earlier configurations. Track ids in the list stay unique, which the search in
// BuildRewardTrackFromConfig relies on: at a repeated id the reading stops, so a, b, a, c leaves a
// and b.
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
    // The id is also tested for being empty, because a track without a successor has an empty
    // nextTrackId. Otherwise a configuration without a track id would match it.
    if (trackId.empty() || config == configs.end()) return nullptr;
    const Engine::DateTime now = Engine::World::Current().Time().UtcNow();
    using Progression = DailyLoginRewardsConfig::Progression;
    auto track = std::make_shared<PlayerRewardTrack>();
    track->expiresAt = Dravo::LocalTime::Parse(config->expiresAt);
    // A track that expires exactly now still counts as valid; one without a date skips the check.
    if (track->expiresAt && *track->expiresAt < now) return nullptr;
    track->id = id;
    track->trackId = config->trackId;
    track->nextTrackId = config->nextTrackId;
    // Must precede the conversion below, which would turn any unknown number into Cumulative.
    if (config->progressionType != Progression::Cumulative && config->progressionType != Progression::Streak) {
        Logger::GetLogger()->LogError("invalid progression type {0}", int(config->progressionType));
        return nullptr;
    }
    track->progressionType =
        config->progressionType == Progression::Streak ? ProgressionType::Streak : ProgressionType::Cumulative;
    // Counted from the device's time: a track built on Monday at 10:00 UTC gets Tuesday at 10:00
    // UTC.
    track->nextClaimAfter = now.AddDays(1);
    track->canCollectAfterExpiration = config->allowClaimPendingRewardsAfterExpiration;
    if (!config->metadata.is_null()) track->rawMetadata = Engine::JsonText(config->metadata);
    for (auto& [number, day] : config->rewardsPerDay) {
        const auto value = Engine::ParseInteger<int>(number);
        if (!value) {
            Logger::GetLogger()->LogError("{0} is not a valid day to parse daily login reward track", number);
            return nullptr;
        }
        // Each day starts as Locked, so CanCollect refuses it until a track from the server says
        // otherwise.
        track->dailyRewards.push_back({*value, ContentOf(day), RewardStatus::Locked});
    }
    // The keys are text, in which "10" sorts before "2", so the days are put in order by their
    // number.
    std::ranges::stable_sort(track->dailyRewards, {}, &PlayerRewardTrack::DailyReward::day);
    return track;
}

}  // namespace Harrowen::DailyLoginRewards
