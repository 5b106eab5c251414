#include <csignal>
#include <cstdio>
#include <stdexcept>

#include <arpa/inet.h>

#include "engine/base/CommandLine.h"
#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/HeapLimit.h"
#include "engine/base/LogOutput.h"
#include "engine/base/Text.h"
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
  --address A        accept games from other machines, which connect to address A: this machine's own, such as
                     192.168.1.5, or the public address or name of a router that passes connections on. Everything
                     except the matches is then encrypted, and the players need a copy of the certificate.
  --certificate FILE, --key FILE
                     certificate and key in PEM format (zorv-cert.crt and zorv-cert.key beside the accounts). If both
                     are missing, they are created for the address, and only players who have the certificate can
                     connect.
  --port N           port for games (3250, which games use unless told otherwise). Matches use the UDP ports from N on,
                     one for each match that can be played at the same time.
  --database FILE    file with the accounts (metagame.db in the user's data folder)
  --chat-port N      port for the chat (1883)
  --history-port N   port for earlier messages of the chat (8090)
  --help-port N      port for news and the help desk (8091). Players' tickets are stored in support.json beside the
                     accounts; delete those that are done.
  --message FILE     message that all players see when they start the game or return from a match (message.txt beside
                     the accounts). The first line is its title. Without the file there is no message. The file can be
                     a link only if you name it here.
  --players N, --matches N, --chatters N
                     how many there can be at the same time (500, 30, 200)
  --accounts N       how many new accounts one address can create per hour (30). Friends who live together share an
                     address.
  --messages N       how many messages are stored for each chat room (100)
  --shut-out FILE    list of banned players (shut-out.txt beside the accounts), one per line: an address or the first
                     eight letters of an account's id, then the day on which the ban ends, if any, such as
                     "8f14e45f 2027-01-31". Add "chat" to ban the player only from the chat. The rest of the line is
                     the reason, which the player sees. A line with an id also hides what the player wrote in the chat
                     before the end of the ban, so keep it after that day. Changes apply immediately. The log contains
                     the ids and addresses of players who join, and the ids of those whom others report.
  --purchase-port N  port on which app stores on this machine report payments (9001)
  --purchase-key FILE
                     file with the "name:password" that stores need for that; created if it is missing. Without this
                     option, players get everything that costs money for free, and the key is in metagame.key beside
                     the accounts.
  --profile NAME     variant of the game's economy. With "new-economy", aircraft cost shards and rise in stars, and
                     upgrades arrive at once.
  --maintenance      only tell players that the server is under maintenance. The accounts aren't opened, so you can
                     restore a backup meanwhile.
  --testers          let all players change their account in the debug options (F12), and play as anybody
  --content FOLDER   folder with the game's files
)";

/// Games connect to this port unless their settings name another one.
constexpr uint16_t UsualPort = 3250;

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

/// Throws if games can't connect to this address, for example because it has a typing error.
void CheckAddress(const std::string& address) {
    constexpr const char* Digits = "0123456789.";
    constexpr const char* Letters = "abcdefghijklmnopqrstuvwxyz0123456789.-";
    in_addr number{};
    const bool isValid = address.find_first_not_of(Digits) == std::string::npos
                             ? ::inet_pton(AF_INET, address.c_str(), &number) == 1 && number.s_addr != INADDR_ANY
                             : address.find_first_not_of(Letters) == std::string::npos;
    if (isValid) return;
    throw std::invalid_argument("--address needs what games connect to, such as 192.168.1.5 or play.example.org, not " +
                                address);
}

/// Chooses the addresses by which other machines reach the server.
void ChooseAddresses(Stratolance::LocalServerOptions& options, const std::string& address) {
    CheckAddress(address);
    // Nobody has this address, so the way there is the way to the internet.
    constexpr const char* Elsewhere = "192.0.2.1";
    const bool isName = address.find_first_not_of("0123456789.") != std::string::npos;
    const std::string own = Engine::OwnAddressTowards(isName ? Elsewhere : address);
    options.hosts = {address};
    options.address = address;
    if (own == address) return;
    // A router has this address. Players in the same network may only be able to reach this machine directly.
    options.address = "0.0.0.0";
    if (!own.empty()) options.hosts.push_back(own);
}

/// Returns what players have to write into MetagameServers.json to reach the server by this host name or address.
std::string AddressForGames(const std::string& host, uint16_t port) {
    return port == UsualPort ? host : host + ":" + std::to_string(port);
}

/// Creates the certificate and key if both files are missing. Removes addresses from the options for which an existing
/// certificate isn't valid. Throws if the first one is among them, if the key is missing, or if games would refuse the
/// certificate by its date.
void CheckCertificate(Stratolance::LocalServerOptions& options, const std::filesystem::path& certificate,
                      const std::filesystem::path& key) {
    if (!std::filesystem::exists(certificate) && !std::filesystem::exists(key)) {
        Engine::MakeServerCertificate(options.hosts, certificate, key);
    }
    if (!Engine::IsCertificateFor(options.hosts[0], certificate)) {
        throw std::runtime_error(
            certificate.string() + " isn't a certificate for " + options.hosts[0] +
            ". If the address is right, move the certificate and its key away to let the server create new ones, which "
            "the players will need.");
    }
    if (!std::filesystem::exists(key)) {
        throw std::runtime_error(
            key.string() + " is missing. If " + certificate.string() +
            " is the certificate of a friend's server, move it away to let the server create a new one, which "
            "the players will need.");
    }
    const Engine::CertificateDates dates = Engine::DatesOfCertificate(options.hosts[0], certificate);
    const Engine::DateTime now = Engine::DateTime::SystemNow();
    if (now < dates.from || now > dates.until) {
        throw std::runtime_error(
            certificate.string() + " is valid from " + dates.from.ToString("yyyy-MM-dd") + " to " +
            dates.until.ToString("yyyy-MM-dd") + ", but this machine's clock says " + now.ToString("yyyy-MM-dd") +
            ". If the clock is right, delete the certificate and its key to let the server create new ones, which the "
            "players will need.");
    }
    std::printf("Players need a copy of %s in their data folder\n", std::filesystem::absolute(certificate).c_str());
    if (!Engine::HoldsPlayerKey(certificate))
        std::printf("It contains no key for players, so everybody can connect.\n");
    std::printf("Their games connect to %s\n", AddressForGames(options.hosts[0], options.port).c_str());
    if (options.hosts.size() < 2) return;
    if (Engine::IsCertificateFor(options.hosts[1], certificate)) {
        std::printf("Games in the same network as this machine connect to %s\n",
                    AddressForGames(options.hosts[1], options.port).c_str());
    } else {
        std::printf("The certificate isn't valid for %s, which is this machine's address in its own network\n",
                    options.hosts[1].c_str());
        options.hosts.pop_back();
    }
}

/// Returns the file for the accounts if the operator hasn't named one.
std::filesystem::path UsualDatabase() {
    const std::filesystem::path folder = Engine::UserDataFolder("stratolance");
    if (Engine::CanWriteTo(folder)) return folder / "metagame.db";
    throw std::runtime_error("The server can't write to " + folder.string() +
                             ". Name another file for the accounts with --database.");
}

/// Returns the handler that serves the news, the help desk and the operator's message. The help desk keeps its files in
/// `folder`. The message is in message.txt there, unless the operator has named another file.
std::function<Engine::HttpAnswer(const Engine::HttpCall& call)> NewsAndHelp(const std::filesystem::path& content,
                                                                            const std::filesystem::path& folder,
                                                                            const std::filesystem::path& named) {
    const std::filesystem::path message = named.empty() ? folder / "message.txt" : named;
    const auto services = std::make_shared<Stratolance::ServiceList>();
    services->push_back(std::make_unique<Stratolance::LocalNews>(content));
    services->push_back(std::make_unique<Stratolance::LocalSupport>(folder));
    services->push_back(std::make_unique<Stratolance::LocalMessage>(message));
    return [services, message, isNamed = !named.empty()](const Engine::HttpCall& call) {
        // Friends who take turns as hosts share the folder, so a link can also arrive while the server runs.
        if (!isNamed) Engine::RemoveLink(message);
        return Stratolance::AnswerStranger(*services, call);
    };
}

struct Arguments {
    bool help = false;
    Stratolance::LocalServerOptions server{.replacesDamagedDatabase = false,
                                           .port = UsualPort,
                                           .chatPort = 1883,
                                           .chatHistoryPort = 8090,
                                           .helpPort = 8091,
                                           .purchasePort = 9001};
    /// Address by which other machines reach the server. Empty if only this machine does.
    std::string address;
    // Empty for the usual files beside the accounts
    std::filesystem::path certificate, key, purchaseKey, message;
};

Arguments Parse(int argc, char** argv) {
    Arguments result;
    Stratolance::LocalServerOptions& server = result.server;
    Engine::CommandLine line;
    const auto addLimit = [&line](std::string_view option, auto set) {
        line.Add(option,
                 [option, set](const std::string& value) { set(Engine::NumberArgument<uint16_t>(value, option, 1)); });
    };
    line.Add("--help", result.help);
    line.Add("-h", result.help);
    line.Add("--address", [&](const std::string& value) { result.address = Engine::ToLower(value); });
    line.Add("--certificate", result.certificate);
    line.Add("--key", result.key);
    line.Add("--port", server.port);
    line.Add("--database", server.database);
    line.Add("--chat-port", server.chatPort);
    line.Add("--history-port", server.chatHistoryPort);
    line.Add("--help-port", server.helpPort);
    line.Add("--message", result.message);
    addLimit("--players", [&](uint16_t count) { server.limits.players = count; });
    addLimit("--matches", [&](uint16_t count) { server.limits.matches = count; });
    addLimit("--chatters", [&](uint16_t count) { server.limits.chatters = count; });
    addLimit("--accounts",
             [&](uint16_t count) { server.limits.newAccounts.atOnce = server.limits.newAccounts.anHour = count; });
    addLimit("--messages", [&](uint16_t count) { server.limits.keptMessages = count; });
    line.Add("--shut-out", server.shutOut);
    line.Add("--purchase-port", server.purchasePort);
    line.Add("--purchase-key", [&](const std::string& value) {
        // Scripts pass an empty value if their variable isn't set. Without a key, players would get everything for
        // free.
        if (value.empty()) throw std::invalid_argument("--purchase-key needs a value");
        result.purchaseKey = value;
    });
    line.Add("--profile", server.profile);
    line.Add("--maintenance", server.isUnderMaintenance);
    line.Add("--testers", server.forTesters);
    line.Add("--content", server.content);
    line.Parse(argc, argv);
    return result;
}

/// Completes the options. Creates keys and certificates that are missing.
Stratolance::LocalServerOptions Prepare(const Arguments& arguments) {
    Stratolance::LocalServerOptions options = arguments.server;
    if (options.content.empty()) options.content = Engine::FindContentFolder();
    if (options.database.empty()) options.database = UsualDatabase();
    // An absolute path has a parent folder, even if the option named only a file. The server's other files go there.
    options.database = std::filesystem::absolute(options.database);
    std::printf("The accounts are in %s\n", options.database.c_str());
    const std::filesystem::path folder = options.database.parent_path();
    const auto orUsual = [&](const std::filesystem::path& file, const char* usual) {
        return file.empty() ? folder / usual : file;
    };
    std::error_code problem;  // if the file can't be read, the server says so and doesn't start
    if (!options.shutOut.empty() && !std::filesystem::exists(options.shutOut, problem) && !problem) {
        std::printf("%s doesn't exist yet, so nobody is banned\n", std::filesystem::absolute(options.shutOut).c_str());
    }
    options.shutOut = orUsual(options.shutOut, "shut-out.txt");
    options.help = NewsAndHelp(options.content, folder, arguments.message);
    options.takesNoMoney = arguments.purchaseKey.empty();
    options.purchaseKey =
        ReadOrMakeKey(options.takesNoMoney ? std::filesystem::path(options.database).replace_extension("key")
                                           : arguments.purchaseKey);
    const std::filesystem::path certificate = orUsual(arguments.certificate, "zorv-cert.crt");
    const std::filesystem::path key = orUsual(arguments.key, "zorv-cert.key");
    // Without a key, the certificate is that of a friend's server on which the operator plays.
    if (arguments.address.empty() && std::filesystem::exists(key)) {
        std::printf("Only games on this machine can connect. Start the server with --address to let in others.\n");
    }
    if (arguments.address.empty() || Engine::IsThisMachine(arguments.address)) return options;
    if (arguments.certificate.empty() && arguments.key.empty()) PutOpenFilesAside(certificate, key);
    ChooseAddresses(options, arguments.address);
    CheckCertificate(options, certificate, key);
    options.identity = std::make_shared<Engine::ServerIdentity>(certificate, key);
    return options;
}

}  // namespace

int main(int argc, char** argv) {
    Engine::ReturnLargeBlocks();
    try {
        const Arguments arguments = Parse(argc, argv);
        if (arguments.help) return std::fputs(Usage, stdout) < 0;
        std::signal(SIGPIPE, SIG_IGN);             // keeps the server running if the reader of the log goes away
        std::setvbuf(stdout, nullptr, _IOLBF, 0);  // keeps the order of messages and errors in a service's log
        sigset_t signals;
        sigemptyset(&signals);
        sigaddset(&signals, SIGTERM);
        // Ctrl+C sends SIGINT to all programs of the terminal, and closing it SIGHUP. Scripts make all programs that
        // they start with & ignore the first. But Ctrl+C should end such servers, too, unless they were started with
        // nohup, which makes them ignore the second.
        bool hasNohup = false;
        for (const int signal : {SIGHUP, SIGINT}) {
            struct sigaction before;
            ::sigaction(signal, nullptr, &before);
            const bool isIgnored = before.sa_handler == SIG_IGN;
            if (signal == SIGHUP) hasNohup = isIgnored;
            if (!hasNohup || !isIgnored) sigaddset(&signals, signal);
        }
        pthread_sigmask(SIG_BLOCK, &signals, nullptr);  // the server's thread inherits this
        const Stratolance::LocalServer server(Prepare(arguments));
        Engine::LogOutput::StandardOutput().Write(
            arguments.server.isUnderMaintenance
                ? Engine::Format("Telling players on {0}:{1} about the maintenance\n", server.Address(), server.Port())
                : Engine::Format("Listening on {0}:{1}, for purchases on {2}\n", server.Address(), server.Port(),
                                 server.PurchaseUrl()));
        int signal;
        sigwait(&signals, &signal);
        return 0;
    } catch (const std::invalid_argument& error) {
        std::fprintf(stderr, "%s\n%s\n", Usage, error.what());
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
