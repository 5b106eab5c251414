#include <charconv>

#include "engine/base/Text.h"
#include "engine/world/ProgramFolders.h"
#include "standins/platform/LocalLiveOps.h"
#include "standins/platform/LocalNews.h"
#include "standins/platform/LocalPlaytests.h"
#include "standins/platform/LocalSupport.h"
#include "standins/platform/more/LocalChatRooms.h"
#include "standins/platform/more/LocalClans.h"
#include "standins/platform/more/LocalConfigurations.h"
#include "standins/platform/more/LocalCrossPromo.h"
#include "standins/platform/more/LocalFriends.h"
#include "standins/platform/more/LocalLeaderboards.h"
#include "standins/platform/more/LocalMailbox.h"
#include "standins/platform/more/LocalPlayerJourneys.h"
#include "standins/platform/more/LocalStore.h"
#include "standins/platform/more/LocalWallet.h"

namespace Stratolance {

Engine::HttpAnswer Reply(const Engine::Json& body) {
    return {.body = Engine::JsonText(body)};
}

Engine::HttpAnswer Refuse(int status, const char* why) {
    return {.status = status, .body = Engine::JsonText({{"error", why}})};
}

std::string TextOf(const Engine::Json& object, const char* member) {
    const auto found = object.find(member);
    return found != object.end() && found->is_string() ? found->get<std::string>() : std::string();
}

std::vector<std::string> QueryValues(const Engine::HttpCall& call, std::string_view name) {
    std::vector<std::string> values;
    for (const auto& [key, joined] : call.query) {
        if (key != name) continue;
        for (std::string& value : Engine::Split(joined, ", ", false)) values.push_back(std::move(value));
    }
    return values;
}

int64_t QueryNumber(const Engine::HttpCall& call, std::string_view name, int64_t fallback) {
    const std::string_view text = call.Query(name);
    std::from_chars(text.data(), text.data() + text.size(), fallback);
    return fallback;
}

int64_t SecondsNow() {
    return Engine::DateTime::SystemNow().ToUnixSeconds();
}

std::vector<std::unique_ptr<LocalService>> MakeLocalServices(const std::filesystem::path& folder) {
    std::vector<std::unique_ptr<LocalService>> services;
    auto wallets = std::make_unique<LocalWallet>(folder);
    services.push_back(std::make_unique<LocalStore>(folder, *wallets));
    services.push_back(std::move(wallets));
    services.push_back(std::make_unique<LocalLiveOps>(folder / "liveops"));
    services.push_back(std::make_unique<LocalNews>(Engine::FindContentFolder()));
    services.push_back(std::make_unique<LocalPlaytests>(folder));
    services.push_back(std::make_unique<LocalConfigurations>(folder / "configuration"));
    services.push_back(std::make_unique<LocalLeaderboards>(folder));
    services.push_back(std::make_unique<LocalFriends>(folder));
    services.push_back(std::make_unique<LocalClans>(folder));
    services.push_back(std::make_unique<LocalMailbox>(folder));
    services.push_back(std::make_unique<LocalSupport>(folder));
    services.push_back(std::make_unique<LocalPlayerJourneys>(folder, folder / "liveops/journeys.json"));
    services.push_back(std::make_unique<LocalCrossPromo>(folder));
    services.push_back(std::make_unique<LocalChatRooms>(folder));
    return services;
}

}  // namespace Stratolance
