/*
 * Runs the local metagame server together with billing, videos, news and help, and owns them all
 * for as long as the OwnServer object lives. The constructor's order matters: the options are
 * filled from the world and the run record, then the server is created, and after that the stored
 * login can be compared with its accounts and billing can get its purchase address and key. News
 * and help share one GameServices object, whose address is handed to the mailbox and the customer
 * support configuration.
 */
#include "game/OwnServer.h"

#include <atomic>

#include "engine/base/Crypto.h"
#include "engine/render/PictureFile.h"
#include "engine/ui/Sprite.h"
#include "engine/world/World.h"
#include "game/RunRecord.h"
#include "libs/logging/Logger.h"
#include "libs/mailbox/Mailbox.h"
#include "metagame/requests/AuthFile.h"
#include "platform/services/metagameconnection/authentication/MetagameAuthenticationClient.h"
#include "platform/services/support/CustomerSupportConfiguration.h"
#include "standins/billing/LocalBilling.h"
#include "standins/metagame/LocalServer.h"
#include "standins/platform/GameServices.h"
#include "standins/platform/LocalNews.h"
#include "standins/platform/LocalSupport.h"
#include "standins/videos/LocalVideos.h"

namespace Stratolance {

/// Returns a function that gives the world's date as of its last frame. Any thread may call it.
static std::function<Engine::DateTime()> ClockOfFrames(Engine::World& world) {
    // Empty, because just its typeid is used, as the name of the inserted system in the loop.
    struct FollowClock {};
    // Shared by the system that writes it and the returned function that reads it, so neither
    // depends on the other's lifetime. Atomic, because the reader may be on another thread. It
    // starts with the current time, so a call before the first frame gets a date too.
    auto ticks = std::make_shared<std::atomic<int64_t>>(world.Time().UtcNow().Ticks());
    Engine::InsertSystem(world.Loop(), typeid(Engine::Phase::AdvanceClock), Engine::LoopPlace::After,
                         {typeid(FollowClock), [&world, ticks] { *ticks = world.Time().UtcNow().Ticks(); }, {}});
    return [ticks] { return Engine::DateTime(*ticks); };
}

OwnServer::OwnServer() {
    Engine::World& world = Engine::World::Current();
    LocalServerOptions options{.content = world.Options().content,
                               .database = AccountsFile(),
                               .password = Engine::Hex(Engine::RandomBytes(32)),
                               .profile = RunRecord::Current().serverProfile,
                               .seed = world.Options().seed,
                               .introducesNewPlayers = RunRecord::Current().teachesNewPlayers,
                               .forTesters = RunRecord::Current().serverForTesters};
    // If the game's frames don't follow real time, as in tests, the server must use the game's clock.
    if (!world.Options().realTime) options.clock = ClockOfFrames(world);
    // The options are moved away here, so the clock has to be set before.
    server = std::make_unique<LocalServer>(std::move(options));
    RestoreLogin();
    billing = std::make_unique<LocalBilling>(
        Harrowen::Store::Fakes::ReceiptVerifier{server->PurchaseUrl(), server->PurchaseKey()});
    videos = std::make_unique<LocalVideos>();
    ServeNewsAndHelp();
}

// Defined here because the header only declares the members' types, and unique_ptr needs them
// complete to delete them. Members are destroyed in reverse order, so billing, which uses the
// server's purchase address, goes before the server.
OwnServer::~OwnServer() = default;

const std::string& OwnServer::Address() const {
    return server->Address();
}

uint16_t OwnServer::Port() const {
    return server->Port();
}

const std::string& OwnServer::Password() const {
    return server->Password();
}

std::filesystem::path OwnServer::AccountsFile() {
    return Engine::World::Current().Options().data / "metagame_server.sqlite";
}

/// Restores the player's login if the file is lost, damaged or from another server. The old file is kept under another
/// name.
void OwnServer::RestoreLogin() {
    using Harrowen::Authentication::Player;
    const Harrowen::FilePersistency file = AuthFile::GetAuthFilePersistency();
    // Stays a default Player if the file is missing or can't be read. The search below then still
    // runs, and a damaged file doesn't keep the server from starting.
    Player stored;
    try {
        stored = file.Read<Player>().value_or(Player());
    } catch (const std::exception& error) {
        Logger::LogError(error, "The player's login can't be read");
    }
    const LocalServer::Login found = server->FindLogin({stored.id, stored.securityToken});
    const Player player{found.playerId, found.token};
    // Keep the login if the server has no account at all. The player learns that when they log in, and can start anew.
    if (player.id.empty() || player == stored) return;
    // Must come before the write, so that the old login is set aside and not replaced.
    AuthFile::PutAside();
    file.Write(player);
}

void OwnServer::ServeNewsAndHelp() {
    // Returns the bytes of a PNG, or an empty string if there is no sprite source or it has no
    // such sprite. The name is cut at its last dot: "event.big.png" asks for the sprite
    // "event.big", and a name without a dot is used whole.
    const auto draw = [](const std::string& name) {
        constexpr int PictureHeight = 360;
        const auto drawn = Engine::GetSpriteSource()
                               ? Engine::GetSpriteSource()(name.substr(0, name.rfind('.')), PictureHeight)
                               : std::nullopt;
        if (!drawn) return std::string();
        const std::vector<std::byte> file = Engine::EncodePng(drawn->picture);
        return std::string(reinterpret_cast<const char*>(file.data()), file.size());
    };
    const Engine::WorldOptions& world = Engine::World::Current().Options();
    std::vector<std::unique_ptr<LocalService>> offered;
    offered.push_back(std::make_unique<LocalNews>(world.content, draw));
    offered.push_back(std::make_unique<LocalSupport>(world.data));
    services = std::make_unique<GameServices>(std::move(offered));
    // The address comes from the new GameServices object, so both calls have to follow its
    // creation.
    Dravo::Mailbox::SetService(services->Url());
    Dravo::Modules::CustomerSupportModule::CustomerSupportConfiguration::SetService(services->Url(), true);
}

}  // namespace Stratolance
