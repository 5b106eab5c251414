#pragma once

#include <filesystem>
#include <functional>

#include "engine/base/Json.h"
#include "engine/net/HttpListener.h"
#include "standins/platform/LocalService.h"

namespace Stratolance {

/// Creates the services that LocalServices offers besides its own. They keep their data in files in the folder, or in
/// memory if the path is empty.
std::vector<std::unique_ptr<LocalService>> MakeLocalServices(const std::filesystem::path& folder);

/// Local replacement for the studio's platform services: accounts and the sign-ins linked to them, cloud documents,
/// short links, reports, metrics, and everything from MakeLocalServices. It answers requests during the frames of the
/// Engine::World in which it was created.
class LocalServices {
public:
    /// Keeps its data in the file, or in memory if the path is empty. Port 0 takes a free one. Throws if the port is
    /// taken or the file can't be read.
    explicit LocalServices(std::filesystem::path file = {}, uint16_t port = 0);

    /// Returns the address of all services, such as "http://127.0.0.1:9100".
    std::string Url() const { return "http://127.0.0.1:" + std::to_string(listener.Port()); }

private:
    struct Link {
        std::string providerName, providerUserId, accountId;
        /// Hash of the token with which the user first signed in. The real provider can't be asked here, so only the
        /// same token is accepted later.
        std::string tokenHash;
        void Describe(Engine::Fields& fields) {
            fields("providerName", providerName)("providerUserId", providerUserId)("accountId", accountId);
            fields("tokenHash", tokenHash);
        }
    };
    struct State {
        /// Accounts by id, in the JSON form that the game receives.
        Engine::OrderedMap<std::string, Engine::Json> accounts;
        std::vector<Link> links;
        /// Documents by account id and document id, such as "ACCOUNT/DOCUMENT".
        Engine::OrderedMap<std::string, Engine::Json> documents, publicDocuments;
        /// Links by their short id.
        Engine::OrderedMap<std::string, Engine::Json> deepLinks;
        int reports = 0;
        void Describe(Engine::Fields& fields) {
            fields("accounts", accounts)("links", links)("documents", documents);
            fields("publicDocuments", publicDocuments)("deepLinks", deepLinks)("reports", reports);
        }
    };

    Engine::HttpAnswer Answer(const Engine::HttpCall& http);
    Engine::HttpAnswer Route(const ServiceCall& call);
    Engine::HttpAnswer CreateAccount(const Engine::Json& body);
    Engine::HttpAnswer Authenticate(const Engine::Json& body);
    Engine::HttpAnswer LinkedAccount(const ServiceCall& call);
    static Engine::HttpAnswer ExchangeCode(const Engine::Json& body);
    Engine::HttpAnswer Publish(Engine::OrderedMap<std::string, Engine::Json>& documents, const std::string& account,
                               const std::string& id, const Engine::Json& body);
    Engine::HttpAnswer PublicDocuments(const std::string& id, const Engine::Json& body) const;
    Engine::HttpAnswer MakeDeepLink(const std::string& account, const Engine::Json& body);
    Engine::Json ProvidersOf(const std::string& accountId) const;
    /// Returns the id of the player who sent the request. Empty unless the request's headers prove who it is.
    std::string Caller(const Engine::HttpCall& call) const;
    void Save() const;

    std::filesystem::path file;
    State state;
    std::vector<std::unique_ptr<LocalService>> others;
    Engine::HttpListener listener;  // declared last, because its callbacks use the other members
};

}  // namespace Stratolance
