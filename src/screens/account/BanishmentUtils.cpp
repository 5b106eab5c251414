#include "screens/account/BanishmentUtils.h"

#include <utility>

namespace Stratolance {
namespace {

constexpr std::pair<std::string_view, const char*> AbuseCategories[] = {
    {"", "Inappropriate Behavior"},
    {"sexual", "Sexual"},
    {"csam-discussion", "Sexual Content"},
    {"profanity", "Sexual Content"},
    {"csam-grooming", "Child Exploitation or Grooming"},
    {"self-harm", "Suicide & Self-Injury"},
    {"hate-speech", "Hate Speech"},
    {"custom", "Hate Speech"},
    {"custom-political", "Hate Speech"},
    {"radicalization", "Hate Speech"},
    {"severe-toxic", "Harassment"},
    {"bullying", "Harassment"},
    {"threat", "Harassment"},
    {"insult", "Harassment"},
    {"spam", "Spam"},
    {"spam-disrupt", "Spam"},
    {"spam-detour-email", "Spam"},
    {"spam-detour-phone", "Spam"},
    {"spam-detour-url", "Spam"},
    {"spam-detour-username", "Spam"},
};

}  // namespace

std::string BanishmentUtils::ConvertSpectrumAbuseTypeToLegibleAbuseType(std::string_view abuseType) {
    const std::string_view first = abuseType.substr(0, abuseType.find(','));
    for (auto& [type, category] : AbuseCategories) {
        if (first == type) return category;
    }
    return std::string(first);
}

}  // namespace Stratolance
