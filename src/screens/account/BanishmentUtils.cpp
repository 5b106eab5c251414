/*
 * Turns the reason sent for a ban into text for the player by looking up its first part in a fixed
 * table and localizing the key found there. Several reasons can share one key.
 */
#include "screens/account/BanishmentUtils.h"

#include <utility>

#include "libs/localization/LocalizationManager.h"

namespace Stratolance {
namespace {

/// Maps the moderation service's reasons to our localization keys.
constexpr std::pair<std::string_view, const char*> AbuseCategories[] = {
    {"", "banReasonInappropriate"},
    {"sexual", "banReasonSexual"},
    {"csam-discussion", "banReasonSexualContent"},
    {"profanity", "banReasonSexualContent"},
    {"csam-grooming", "banReasonChild"},
    {"self-harm", "banReasonSelfHarm"},
    {"hate-speech", "banReasonHate"},
    {"custom", "banReasonHate"},
    {"custom-political", "banReasonHate"},
    {"radicalization", "banReasonHate"},
    {"severe-toxic", "banReasonHarassment"},
    {"bullying", "banReasonHarassment"},
    {"threat", "banReasonHarassment"},
    {"insult", "banReasonHarassment"},
    {"spam", "banReasonSpam"},
    {"spam-disrupt", "banReasonSpam"},
    {"spam-detour-email", "banReasonSpam"},
    {"spam-detour-phone", "banReasonSpam"},
    {"spam-detour-url", "banReasonSpam"},
    {"spam-detour-username", "banReasonSpam"},
};

}  // namespace

std::string BanishmentUtils::ConvertSpectrumAbuseTypeToLegibleAbuseType(std::string_view abuseType) {
    // "spam,insult" gives "spam". Without a comma, find returns npos and substr keeps the whole
    // text.
    const std::string_view first = abuseType.substr(0, abuseType.find(','));
    for (auto& [type, category] : AbuseCategories) {
        // The match is exact, with no trimming or change of case: "spam" is found, but "Spam" or "
        // spam" falls through to the end.
        if (first == type) return Dravo::LocalizationManager::GetLocalizedString(category);
    }
    // Copies the text, because the view points into the caller's string.
    return std::string(first);
}

}  // namespace Stratolance
