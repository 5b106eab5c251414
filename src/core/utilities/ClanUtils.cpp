/*
 * Builds the rich text for player names with clan tags, and puts together clan badges. Both badge
 * functions only choose three numbers, from the clan's id or at random; MakeBadge turns these into
 * entries of the collection's lists.
 */
#include "core/utilities/ClanUtils.h"

#include <charconv>

#include "core/utilities/ColorUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/game/GameUtils.h"
#include "engine/base/Text.h"
#include "engine/world/World.h"

namespace Stratolance {
namespace {

/// The numbers may be higher than the lists are long; they wrap around.
protos::ClanBadge MakeBadge(const ClanBadgeCollection& badges, uint32_t shape, uint32_t symbol, uint32_t color) {
    auto entry = [](const std::vector<std::string>& list, uint32_t number) {
        // Number 10 in a list of 4 gives entry 2. The check for an empty list prevents a remainder
        // by zero.
        return list.empty() ? std::string() : list[number % list.size()];
    };
    protos::ClanBadge badge;
    badge.set_shape(entry(badges.ShapesArray(), shape));
    badge.set_symbol(entry(badges.SymbolsArray(), symbol));
    badge.set_shape_color(entry(badges.Colors(), color));
    return badge;
}

/// Reads eight hexadecimal digits of the id as a number. Returns 0 if they are missing or invalid.
uint32_t PartOfId(std::string_view clanId, size_t begin) {
    // Without the limit, substr would throw for an id that ends before begin.
    std::string_view digits = clanId.substr(std::min(begin, clanId.size()), 8);
    uint32_t number = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number, 16);
    // Parsing stops at the first character that isn't a hexadecimal digit, so the end must be
    // reached for the number to count. Eight digits always fit into 32 bits.
    return digits.size() == 8 && end == digits.data() + digits.size() ? number : 0;
}

}  // namespace

void ClanUtils::InitializeUtils(bool divAduzEnabled) {
    GameUtils::InitializeUtils(divAduzEnabled);
}

std::string ClanUtils::FormatTag(std::string_view tag) {
    return tag.empty() ? "" : "[" + std::string(tag) + "]";
}

std::string ClanUtils::GetNameTag(std::string_view name, std::string_view tag, bool hasDivAduz,
                                  Engine::Color tagColor) {
    std::string text = GameUtils::FormatNameWithDivAduz("", hasDivAduz);
    // Markup is removed before the colour is added, otherwise the colour's own tags would be lost
    // too.
    if (!tag.empty()) text += TextUtils::SetColor(Engine::WithoutTags(tag), ColorUtils::ToHex(tagColor)) + " ";
    return text + Engine::WithoutTags(name);
}

std::string ClanUtils::GetNameTagWithDefaultColor(std::string_view name, std::string_view tag, bool hasDivAduz) {
    return GetNameTag(name, tag, hasDivAduz, ClanTagColor);
}

// Nothing is stored, so the result also depends on the lists: changing their length or order can
// change the badges of existing clans.
protos::ClanBadge ClanUtils::GenerateBadgeFromClanId(std::string_view clanId, const ClanBadgeCollection& badges) {
    return MakeBadge(badges, PartOfId(clanId, 0), PartOfId(clanId, 9), PartOfId(clanId, 19));
}

protos::ClanBadge ClanUtils::RandomizeBadge(const ClanBadgeCollection& badges) {
    Engine::Random& random = Engine::World::Current().Randoms();
    auto draw = [&](const std::vector<std::string>& list) { return uint32_t(random.Range(0, int(list.size()))); };
    // Drawn in separate declarations because C++ doesn't fix the order in which arguments are
    // evaluated. This way the sequence of draws is the same everywhere.
    uint32_t shape = draw(badges.ShapesArray()), symbol = draw(badges.SymbolsArray());
    return MakeBadge(badges, shape, symbol, draw(badges.Colors()));
}

}  // namespace Stratolance
