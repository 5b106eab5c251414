#include "platform/more/leaderboards/LeaderboardQuery.h"

#include <algorithm>

#include "engine/base/EnumNames.h"

namespace Harrowen::Platform::Leaderboards {
namespace {

int32_t StableHash(const std::string& text) {
    uint32_t even = 5381, odd = 5381;
    for (size_t i = 0; i < text.size(); ++i) {
        uint32_t& half = i % 2 == 0 ? even : odd;
        half = (half * 33) ^ uint8_t(text[i]);
    }
    return int32_t(even + odd * 1566083941u);
}

}  // namespace

int32_t LeaderboardQuery::CacheKey() const {
    std::string key = std::string(Engine::EnumName(kind)) + "_" + leaderboardId + "_" + metadataType;
    // Appended in this order, so that entity 10 with page size 20 and entity 20 with page size 10 have different keys.
    if (kind == QueryKind::MembersAroundMember) key += "_" + entityIds.at(0);
    if (HasPages()) {
        key += "_" + std::to_string(pageSize);
    } else {
        std::vector<std::string> ids = entityIds;
        std::ranges::sort(ids);
        for (const std::string& id : ids) key += "_" + id;
    }
    return StableHash(key);
}

}  // namespace Harrowen::Platform::Leaderboards
