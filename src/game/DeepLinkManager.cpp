#include "game/DeepLinkManager.h"

#include <regex>

#include "core/utilities/SceneNames.h"
#include "engine/world/World.h"
#include "game/RunRecord.h"
#include "libs/logging/Logger.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/party/MetagamePartyCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "platform/services/deeplink/DeepLinkService.h"
#include "screens/ViewControllerFactory.h"
#include "screens/hangar/HangarViewController.h"
#include "screens/hangar/scene/HangarController.h"
#include "screens/lobby/LobbyViewController.h"
#include "screens/lobby/MatchmakingViewController.h"
#include "ui/framework/Framework.h"
#include "ui/framework/SceneWireframe.h"

namespace Stratolance {
namespace {

/// Returns the link's query, with its question mark. Nullopt if it isn't a link of the game.
std::optional<std::string> QueryOfLink(const std::string& link) {
    static const std::regex ours(R"(stratolance://play(?:/[^?#\s]*)?(\?[^#\s]*)?(#\S*)?)", std::regex::icase);
    std::smatch parts;
    // Rejects very long links, because the regular expression recurses with the text's length. Real links are far
    // shorter.
    if (link.size() > 2000 || !std::regex_match(link, parts, ours)) return std::nullopt;
    return parts[1].str();
}

/// Opens invitations to a party. New players must learn to fly first.
class PartyInviteDeepLinkHandler final : public IDeepLinkHandler {
public:
    PartyInviteDeepLinkHandler(SceneWireframe& wireframe, ViewControllerFactory& factory,
                               const MetagameCacheCollection& caches)
        : wireframe(wireframe), factory(factory), caches(caches) {}

    bool Match(const std::string& query) override {
        static const std::regex invitation(R"(\?team=(\w+))");
        std::smatch parts;
        if (!std::regex_search(query, parts, invitation)) return false;
        teamId = parts[1].str();
        return true;
    }
    bool CanExecute() override {
        return caches.player->Wins() + caches.player->Losses() > 0 ||
               caches.player->HasCompletedOnboardingStep("SecondBattleStep");
    }
    void Execute() override;

private:
    SceneWireframe& wireframe;
    ViewControllerFactory& factory;
    const MetagameCacheCollection& caches;
    std::string teamId;
};

void PartyInviteDeepLinkHandler::Execute() {
    factory.CloseHelp();
    const bool joins = caches.party->FollowsInvitationTo(teamId);
    ViewController* screen = wireframe.CurrentViewController();
    // Players may open the same link again just to return to the game. Presenting a new lobby would make them unready
    // and end their party's search for a match.
    if (!joins && dynamic_cast<LobbyViewController*>(screen)) return;
    auto* search = screen ? dynamic_cast<MatchmakingViewController*>(&screen->TopPresentedViewController()) : nullptr;
    if (search) search->Back();  // leaves the search for a match: the player now flies with the party
    if (HangarController* hangar = HangarController::Find()) hangar->CameraFocusManager->ChangeFocusToHangar();
    auto lobby = factory.CreateLobbyViewController();
    LobbyViewController& shown = *lobby;
    wireframe.PresentViewController(std::move(lobby));
    if (joins) shown.JoinParty(teamId, "deeplink");
}

}  // namespace

DeepLinkManager::DeepLinkManager(SceneWireframe& wireframe, ViewControllerFactory& factory,
                                 const MetagameCacheCollection& caches)
    : wireframe(wireframe) {
    handlers.push_back(std::make_unique<PartyInviteDeepLinkHandler>(wireframe, factory, caches));
    subscriptions +=
        Engine::World::Current().OnOpenedByLink.Subscribe([this](const std::string& link) { OpenOrKeep(link); });
}

void DeepLinkManager::Start() {
    started = true;
    subscriptions += Framework::Current().OnPresented.Subscribe([this](ViewController& screen) {
        if (!dynamic_cast<HangarViewController*>(&screen)) return;
        screen.View()->StartRoutine(screen.WaitUntilNoViewIsPresented([this] { OpenKept(); }));
    });
    OpenKept();
}

void DeepLinkManager::OpenKept() {
    const std::string link = std::exchange(RunRecord::Current().launchUrl, {});
    if (!link.empty()) OpenOrKeep(link);
}

void DeepLinkManager::OpenOrKeep(const std::string& link) {
    using namespace Harrowen::Platform;
    // the platform opens its short links itself
    if (!DeepLinkService::GetShortLinkIdFromUrl(DeepLinkConfig::Data(), link).empty()) return;
    // Keep the link until the game has started, from the moment a match loads until it ends, and while there is no
    // connection.
    if (started && Scenes::IsHangarActive() && !wireframe.IsLoading()) return Open(link);
    RunRecord::Current().launchUrl = link;
}

void DeepLinkManager::Open(const std::string& deepLink) {
    const auto logger = Logger::WithFields({{"deeplink", deepLink}});
    const auto query = QueryOfLink(deepLink);
    if (!query) {
        return logger->LogError("[DeepLink] Failed to open: invalid URI");
    }
    for (auto& handler : handlers) {
        if (!handler->Match(*query)) continue;
        if (!handler->CanExecute()) return logger->LogDebug("[DeepLink] Operation cannot be executed; ignoring");
        logger->LogDebug("[DeepLink] Opening deep link");
        return handler->Execute();
    }
    logger->LogError("[DeepLink] Failed to open: unsupported operation");
}

}  // namespace Stratolance
