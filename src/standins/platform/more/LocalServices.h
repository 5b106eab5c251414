#pragma once

#include <filesystem>
#include <functional>

#include "engine/base/Json.h"
#include "engine/net/HttpListener.h"
#include "standins/platform/LocalService.h"

namespace Stratolance {

/// Each keeps what must survive a restart in files of its own in the folder; an empty path forgets it at the end.
std::vector<std::unique_ptr<LocalService>> MakeLocalServices(const std::filesystem::path& folder);

/// Stands in for the maker's platform services on this machine: accounts and the sign-ins they are linked to, documents
/// in the cloud, short links, reports, metrics, and what MakeLocalServices lists. It answers in the frames of the world
/// that made it.
class LocalServices {
public:
    /// Where everything is kept; an empty path forgets it at the end. Port 0 takes a free one. Throws when the address
    /// can't be had or the file can't be read.
    explicit LocalServices(std::filesystem::path file = {}, uint16_t port = 0);

    /// "http://127.0.0.1:9100", the same for every service.
    std::string Url() const { return "http://127.0.0.1:" + std::to_string(listener.Port()); }

private:
    struct Link {
        std::string providerName, providerUserId, accountId;
        /// Of the provider's user when he was linked: nobody behind this service could check another one.
        std::string tokenHash;
        void Describe(Engine::Fields& fields) {
            fields("providerName", providerName)("providerUserId", providerUserId)("accountId", accountId);
            fields("tokenHash", tokenHash);
        }
    };
    struct State {
        /// As the game gets them, by id.
        Engine::OrderedMap<std::string, Engine::Json> accounts;
        std::vector<Link> links;
        /// By account and document id.
        Engine::OrderedMap<std::string, Engine::Json> documents, publicDocuments;
        /// By short id.
        Engine::OrderedMap<std::string, Engine::Json> deepLinks;
        int reports = 0;
        void Describe(Engine::Fields& fields) {
            fields("accounts", accounts)("links", links)("documents", documents);
            fields("publicDocuments", publicDocuments)("deepLinks", deepLinks)("reports", reports);
        }
    };

    Engine::HttpAnswer Answer(const Engine::HttpCall& call);
    Engine::HttpAnswer Route(const Engine::HttpCall& call, const Engine::Json& body);
    Engine::HttpAnswer CreateAccount(const Engine::Json& body);
    Engine::HttpAnswer Authenticate(const Engine::Json& body);
    Engine::HttpAnswer LinkedAccount(const std::string& provider, const Engine::HttpCall& call,
                                     const Engine::Json& body);
    static Engine::HttpAnswer ExchangeCode(const Engine::Json& body);
    Engine::HttpAnswer Publish(Engine::OrderedMap<std::string, Engine::Json>& documents, const std::string& account,
                               const std::string& id, const Engine::Json& body);
    Engine::HttpAnswer PublicDocuments(const std::string& id, const Engine::Json& body) const;
    Engine::HttpAnswer MakeDeepLink(const std::string& account, const Engine::Json& body);
    Engine::Json ProvidersOf(const std::string& accountId) const;
    /// Who asks, by the headers that the game's requests have; empty for a stranger.
    std::string Caller(const Engine::HttpCall& call) const;
    void Save() const;

    std::filesystem::path file;
    State state;
    std::vector<std::unique_ptr<LocalService>> others;
    Engine::HttpListener listener;  // last: its calls use the rest
};

}  // namespace Stratolance
