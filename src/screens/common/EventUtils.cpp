/*
 * Builds the texts for jet rush, battle rush and the Strato Cup from event configs and localized
 * strings. The jet rush and battle rush functions accept a missing event and treat it like one
 * that isn't running. The cup's bullet points are built per game mode and joined for the whole
 * cup. Item names pass through helpers that look them up and adapt their case, and an empty name
 * means that the item gets no line.
 */
#include "screens/common/EventUtils.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/match/GamemodesUtils.h"
#include "engine/base/Text.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance::EventUtils {

std::string DiscountText(int percentage, int offTextSize) {
    const std::string off = CapitalText("percentOff");
    // The size applies only to the words, so the number keeps the font size of the surrounding
    // text.
    return std::to_string(percentage) + "% " + (offTextSize > 0 ? TextUtils::SetSize(off, offTextSize) : off);
}

std::string GetJetRushTagText(const std::optional<JetRushConfig>& jetRush, bool hasLineBreak, bool hasOffText,
                              int offTextSize) {
    if (!jetRush || !jetRush->IsAvailable()) return CapitalText("expired");
    std::string text;
    const auto add = [&](int percentage, const char* icon) {
        // An event may reduce only times or only prices, and the other part then leaves no entry.
        if (percentage <= 0) return;
        // The separator goes between two entries, never before the first.
        if (!text.empty()) text += hasLineBreak ? "\n" : " ";
        text += TextUtils::GetIconMesh(icon) + " ";
        text += hasOffText ? DiscountText(percentage, offTextSize) : std::to_string(percentage) + "%";
    };
    add(jetRush->metadata.TimeReductionPercentage(), TextUtils::IconTimeBoost);
    add(jetRush->metadata.CostDiscountPercentage(), TextUtils::IconSoft);
    return text;
}

std::string GetCompactJetRushTagText(const std::optional<JetRushConfig>& jetRush) {
    if (!jetRush || !jetRush->IsAvailable()) return CapitalText("expired");
    std::string icons;
    if (jetRush->metadata.TimeReductionPercentage() > 0) icons += TextUtils::GetIconMesh(TextUtils::IconTimeBoost);
    if (jetRush->metadata.CostDiscountPercentage() > 0) icons += TextUtils::GetIconMesh(TextUtils::IconSoft);
    return icons + CapitalText("jetRushTitle");
}

BattleRushMultipliers GetBattleRushMultipliers(const std::optional<BattleRushConfig>& battleRush) {
    if (!battleRush || !battleRush->IsAvailable()) return {};
    // The metadata holds the bonus on top of the normal reward: an xp of 0.5 gives the factor 1.5.
    return {1 + battleRush->metadata.xp, 1 + battleRush->metadata.soft};
}

std::string GetStratoCupMainDescription(const Cup& cup) {
    const auto text = [](const std::string& kind) {
        return Dravo::LocalizationManager::GetLocalizedString("stratoCupDescription" + kind);
    };
    // The first kind in the priority list that some game mode scores decides the sentence, even if
    // the cup scores other kinds too.
    for (const char* score : Cup::ScoreDisplayPriority) {
        if (cup.HasScoreInSomeGameMode(score)) return text(score);
    }
    // Fired missiles are considered last. A cup with none of these scores gets an empty text.
    return cup.HasMissilesFiredScores() ? text("MissilesFired") : "";
}

std::string GetStratoCupBulletPointsDescription(const Cup& cup, const GameCollections& collections) {
    std::string lines;
    for (auto& [gameMode, score] : cup.scores) {
        // Each line already ends with a line break, so the parts join without a separator and the
        // whole text ends with one.
        lines += GetGameModeStratoCupBulletPointsDescription(cup, gameMode, collections);
    }
    return lines;
}

/// Item names are in capitals, which would shout inside a sentence.
static std::string InSentence(const std::string& name) {
    // The language is passed along because letter case depends on it, for example for the Turkish
    // i.
    const std::string language = FormatUtils::LocalCultureInfo();
    return Engine::ToTitle(Engine::ToLower(name, language), language);
}

/// Returns the item's localized name. Empty if this version of the game doesn't know the item.
static std::string NameInCupTexts(const std::string& itemId, const GameCollections& collections) {
    std::string name;
    // Tries paint jobs, then decals, then consumables; the first match wins. Consumables are
    // looked up without the tier in their id.
    if (auto* skin = collections.paintJobs.GetSkinById(itemId)) {
        name = skin->GetNameLocalized();
    } else if (auto* decal = collections.decals.GetById(itemId)) {
        name = decal->GetNameLocalized();
    } else if (auto* consumable =
                   collections.consumables.GetConsumableDisplayInfoById(Consumable::RemoveTierFromId(itemId))) {
        name = consumable->GetNameLocalized();
    }
    return InSentence(name);
}

std::string GetGameModeStratoCupBulletPointsDescription(const Cup& cup, const std::string& gameModeKey,
                                                        const GameCollections& collections) {
    const Cup::Score* score = cup.scores.Find(gameModeKey);
    // A game mode that the cup doesn't score has no lines.
    if (!score) return {};
    using Dravo::LocalizationManager;
    const auto white = [](const std::string& text) { return TextUtils::SetColor(text, "#fff"); };
    const std::string mode = white(LocalizationManager::GetLocalizedString(GamemodesUtils::GetNameKey(gameModeKey)));
    std::string lines;
    const auto add = [&](const std::string& kind, int64_t points, const std::string& item = {}) {
        // The kind completes the localization key: "MissilesFired" with "Any" gives
        // "stratoCupBulletPointMissilesFiredAny". Texts with an item take it as their first
        // argument, before mode and points, so translations must keep to that order.
        const std::string key = "stratoCupBulletPoint" + kind, value = white(std::to_string(points));
        lines += TextUtils::GetIconMesh(TextUtils::IconStar) + "  " +
                 (item.empty() ? LocalizationManager::GetLocalizedString(key, mode, value)
                               : LocalizationManager::GetLocalizedString(key, item, mode, value)) +
                 "\n";
    };
    // Only missiles can be counted whatever their kind.
    const auto addItems = [&](const Cup::Points& points, const std::string& kind, const auto& nameOf, bool hasAny) {
        for (auto& [itemId, value] : points) {
            // Entries worth less than one point aren't listed.
            if (value < 1) continue;
            if (hasAny && itemId == Cup::AnyMissileKey) {
                add(kind + "Any", value);
            } else if (const std::string name = nameOf(itemId); !name.empty()) {
                add(kind, value, name);
            }
        }
    };
    // Fired missiles are listed by the name that the HUD uses, other items by their full name.
    const auto nameInMatch = [&](const std::string& itemId) -> std::string {
        auto* missile = collections.consumables.GetConsumableDisplayInfoById(Consumable::RemoveTierFromId(itemId));
        return missile ? InSentence(missile->GetHUDNameLocalized()) : "";
    };
    const auto fullName = [&](const std::string& itemId) { return NameInCupTexts(itemId, collections); };
    // Generic scores concern no item, so their lines name only the mode and the points. They come
    // before the lines about items.
    for (auto& [kind, points] : score->generic) {
        if (points >= 1) add(kind, points);
    }
    addItems(score->missilesFired, "MissilesFired", nameInMatch, true);
    addItems(score->playedMatchWithCondition, "PlayMatchCondition", fullName, false);
    addItems(score->wonWithCondition, "WinMatchCondition", fullName, false);
    addItems(score->killByMissiles, "KillByMissiles", fullName, true);
    return lines;
}

}  // namespace Stratolance::EventUtils
