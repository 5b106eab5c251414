#include <csignal>
#include <cstdio>
#include <stdexcept>

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/HeapLimit.h"
#include "engine/base/NumberArgument.h"
#include "engine/net/Listen.h"
#include "engine/net/PlayerKey.h"
#include "engine/net/TcpConnection.h"
#include "engine/world/ProgramFolders.h"
#include "standins/metagame/LocalServer.h"
#include "standins/platform/LocalMessage.h"
#include "standins/platform/LocalNews.h"
#include "standins/platform/LocalSupport.h"

namespace {

constexpr const char* Usage = R"(Usage: metagame_server [options]
Runs the metagame for several players: accounts, hangar, purchases and events. The game starts the same server by
itself if the player is alone. Defaults are in parentheses.
  --address A        accept games from other machines, which connect to address A, such as 192.168.1.5. Everything
                     except the matches is then encrypted, and the players need a copy of the certificate.
  --certificate FILE, --key FILE
                     certificate and key in PEM format (zorv-cert.crt and zorv-cert.key beside the accounts). If both
                     are missing, they are created for the address, and only players who have the certificate can
                     connect.
  --port N           port for games (3250, which games use unless told otherwise)
  --database FILE    file with the accounts (metagame.db in the user's data folder)
  --chat-port N      port for the chat (1883)
  --history-port N   port for earlier messages of the chat (8090)
  --help-port N      port for news and the help desk (8091). Players' tickets are stored in support.json beside the
                     accounts; delete those that are done.
  --message FILE     message that all players see when they start the game or return from a match (message.txt beside
                     the accounts). The first line is its title. Without the file there is no message.
  --players N, --matches N, --chatters N
                     how many there can be at the same time (500, 30, 200)
  --accounts N       how many new accounts one address can create per hour (30). Friends who live together share an
                     address.
  --messages N       how many messages are stored for each chat room (100)
  --shut-out FILE    list of banned players (shut-out.txt beside the accounts), one per line: an address or the first
                     eight letters of an account's id, then the day on which the ban ends, if any, such as
                     "8f14e45f 2027-01-31". Add "chat" to ban the player only from the chat. The rest of the line is
                     the reason, which the player sees. Changes apply immediately. The log contains the ids of
                     players whom others have reported.
  --purchase-port N  port on which app stores on this machine report payments (9001)
  --purchase-key FILE
                     file with the "name:password" that stores need for that; created if it is missing. Without this
                     option, players get everything that costs money for free, and the key is in metagame.key beside
                     the accounts.
  --profile NAME     variant of the game's economy. With "new-economy", aircraft cost shards and rise in stars, and
                     upgrades arrive at once.
  --testers          let all players change their account in the debug options (F12), and play as anybody
  --content FOLDER   folder with the game's files
)";

std::string ReadOrMakeKey(const std::filesystem::path& file) {
    if (auto key = Engine::ReadFile(file)) return *key;
    const std::string key = "store:" + Engine::Hex(Engine::RandomBytes(16));
    Engine::ReplaceFile(file, key, Engine::PrivateFile);
    return key;
}

/// Renames a certificate and key that an earlier version made without a player key, so that new ones are made. The old
/// ones let in everybody who could reach the server.
void PutOpenFilesAside(const std::filesystem::path& certificate, const std::filesystem::path& key) {
    if (!std::filesystem::exists(certificate) || Engine::HoldsPlayerKey(certificate)) return;
    for (const std::filesystem::path& file : {certificate, key}) {
        if (std::filesystem::exists(file)) std::filesystem::rename(file, file.string() + ".old");
    }
    std::printf("The old certificate let everybody in, so it is replaced. Players need the new one.\n");
}

/// Returns the certificate and key for a server that other machines can reach. Makes them if both files are missing;
/// throws if the certificate is for another address.
std::shared_ptr<const Engine::ServerIdentity> ReadOrMakeIdentity(const std::string& address,
                                                                 const std::filesystem::path& certificate,
                                                                 const std::filesystem::path& key) {
    if (!std::filesystem::exists(certificate) && !std::filesystem::exists(key)) {
        Engine::MakeServerCertificate(address, certificate, key);
    }
    if (!Engine::IsCertificateFor(address, certificate)) {
        throw std::runtime_error(
            certificate.string() + " isn't a certificate for " + address +
            ". Delete it and its key to let the server create new ones, which the players will need.");
    }
    std::printf("Players need a copy of %s in their data folder\n", std::filesystem::absolute(certificate).c_str());
    if (!Engine::HoldsPlayerKey(certificate))
        std::printf("It contains no key for players, so everybody can connect.\n");
    return std::make_shared<Engine::ServerIdentity>(certificate, key);
}

/// Returns the handler that serves the news, the help desk and the operator's message. The help desk keeps its files in
/// `folder`.
std::function<Engine::HttpAnswer(const Engine::HttpCall& call)> NewsAndHelp(const std::filesystem::path& content,
                                                                            const std::filesystem::path& folder,
                                                                            const std::filesystem::path& message) {
    const auto services = std::make_shared<Stratolance::ServiceList>();
    services->push_back(std::make_unique<Stratolance::LocalNews>(content));
    services->push_back(std::make_unique<Stratolance::LocalSupport>(folder));
    services->push_back(std::make_unique<Stratolance::LocalMessage>(message));
    return [services](const Engine::HttpCall& call) { return Stratolance::AnswerStranger(*services, call); };
}

/// Returns false if the option doesn't set a limit.
bool SetLimit(Stratolance::ServerLimits& limits, std::string_view option, const std::string& value) {
    using Stratolance::ServerLimits;
    constexpr std::pair<std::string_view, size_t ServerLimits::*> Places[] = {
        {"--players", &ServerLimits::players},
        {"--matches", &ServerLimits::matches},
        {"--chatters", &ServerLimits::chatters},
        {"--messages", &ServerLimits::keptMessages}};
    const auto number = [&] { return Engine::NumberArgument<uint16_t>(value, option, 1); };
    for (auto& [name, places] : Places) {
        if (name != option) continue;
        limits.*places = number();
        return true;
    }
    if (option != "--accounts") return false;
    limits.newAccounts.atOnce = limits.newAccounts.anHour = number();
    return true;
}

Stratolance::LocalServerOptions Parse(int argc, char** argv) {
    Stratolance::LocalServerOptions options{.database = Engine::UserDataFolder("stratolance") / "metagame.db",
                                            .port = 3250,
                                            .chatPort = 1883,
                                            .chatHistoryPort = 8090,
                                            .helpPort = 8091,
                                            .purchasePort = 9001};
    std::filesystem::path purchaseKey, certificate, key, message;
    for (int i = 1; i < argc; ++i) {
        const std::string option = argv[i];
        if (option == "--testers") {
            options.forTesters = true;
            continue;
        }
        if (i + 1 == argc) throw std::invalid_argument(option + " needs a value");
        const std::string value = argv[++i];
        if (option == "--port") {
            options.port = Engine::NumberArgument<uint16_t>(value, option);
        } else if (option == "--database") {
            options.database = value;
        } else if (option == "--chat-port") {
            options.chatPort = Engine::NumberArgument<uint16_t>(value, option);
        } else if (option == "--history-port") {
            options.chatHistoryPort = Engine::NumberArgument<uint16_t>(value, option);
        } else if (option == "--help-port") {
            options.helpPort = Engine::NumberArgument<uint16_t>(value, option);
        } else if (option == "--purchase-port") {
            options.purchasePort = Engine::NumberArgument<uint16_t>(value, option);
        } else if (option == "--message") {
            message = value;
        } else if (option == "--purchase-key") {
            purchaseKey = value;
        } else if (option == "--address") {
            options.address = value;
        } else if (option == "--certificate") {
            certificate = value;
        } else if (option == "--key") {
            key = value;
        } else if (SetLimit(options.limits, option, value)) {
            continue;
        } else if (option == "--shut-out") {
            options.shutOut = value;
        } else if (option == "--profile") {
            options.profile = value;
        } else if (option == "--content") {
            options.content = value;
        } else {
            throw std::invalid_argument("Unknown option " + option);
        }
    }
    if (options.content.empty()) options.content = Engine::FindContentFolder();
    // An absolute path has a parent folder, even if the option named only a file. The server's other files go there.
    if (!options.database.empty()) options.database = std::filesystem::absolute(options.database);
    const std::filesystem::path folder = options.database.parent_path();
    options.help = NewsAndHelp(options.content, folder, message.empty() ? folder / "message.txt" : message);
    options.takesNoMoney = purchaseKey.empty();
    if (purchaseKey.empty()) purchaseKey = std::filesystem::path(options.database).replace_extension("key");
    options.purchaseKey = ReadOrMakeKey(purchaseKey);
    if (options.shutOut.empty()) options.shutOut = folder / "shut-out.txt";
    if (Engine::IsThisMachine(options.address)) return options;
    const bool areOwn = certificate.empty() && key.empty();
    if (certificate.empty()) certificate = folder / "zorv-cert.crt";
    if (key.empty()) key = folder / "zorv-cert.key";
    if (areOwn) PutOpenFilesAside(certificate, key);
    options.identity = ReadOrMakeIdentity(options.address, certificate, key);
    return options;
}

}  // namespace

int main(int argc, char** argv) {
    Engine::ReturnLargeBlocks();
    for (int i = 1; i < argc; ++i) {
        if (argv[i] == std::string("--help") || argv[i] == std::string("-h")) return std::fputs(Usage, stdout) < 0;
    }
    try {
        sigset_t signals;
        sigemptyset(&signals);
        for (int signal : {SIGINT, SIGTERM}) sigaddset(&signals, signal);
        pthread_sigmask(SIG_BLOCK, &signals, nullptr);  // the server's thread inherits this
        const Stratolance::LocalServer server(Parse(argc, argv));
        std::printf("Listening on %s:%d, for purchases on %s\n", server.Address().c_str(), server.Port(),
                    server.PurchaseUrl().c_str());
        std::fflush(stdout);
        int signal;
        sigwait(&signals, &signal);
        return 0;
    } catch (const std::invalid_argument& error) {
        std::fprintf(stderr, "%s\n%s", error.what(), Usage);
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
