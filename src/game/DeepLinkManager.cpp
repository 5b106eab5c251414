#include "game/DeepLinkManager.h"

#include <regex>

#include "libs/logging/Logger.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/player/MetagamePlayerCache.h"

namespace Stratolance {
namespace {

/// With its question mark; none for a link that isn't ours.
std::optional<std::string> QueryOfLink(const std::string& link) {
    static const std::regex ours(R"(stratolance://play/?(\?[^#\s]*)?(#\S*)?)", std::regex::icase);
    std::smatch parts;
    // The longest that anybody sends is far below this, and the expression's depth grows with the text.
    if (link.size() > 2000 || !std::regex_match(link, parts, ours)) return std::nullopt;
    return parts[1].str();
}

}  // namespace

bool PartyInviteDeepLinkHandler::Match(const std::string& query) {
    static const std::regex invitation(R"(\?team=(\w+))");
    std::smatch parts;
    if (!std::regex_search(query, parts, invitation)) return false;
    teamId = parts[1];
    return true;
}

bool PartyInviteDeepLinkHandler::CanExecute() {
    return caches.player->Wins() + caches.player->Losses() > 0 ||
           caches.player->HasCompletedOnboardingStep("SecondBattleStep");
}

bool DeepLinkManager::Open(const std::string& deepLink) {
    const auto logger = Logger::WithFields({{"deeplink", deepLink}});
    const auto query = QueryOfLink(deepLink);
    if (!query) {
        logger->LogError("[DeepLink] Failed to open: invalid URI");
        return true;
    }
    for (auto& handler : handlers) {
        if (!handler->Match(*query)) continue;
        const bool canExecute = handler->CanExecute();
        logger->LogDebug(canExecute ? "[DeepLink] Opening deep link" : "[DeepLink] Operation cannot be executed yet");
        if (canExecute) handler->Execute();
        return canExecute;
    }
    logger->LogError("[DeepLink] Failed to open: unsupported operation");
    return true;
}

}  // namespace Stratolance
