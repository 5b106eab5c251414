/*
 * Declares a service whose handlers share one state, kept under the name cross-promo.json. The
 * records build on each other: links are made from campaigns, clicks name links, and installations
 * are matched against clicks.
 */
#pragma once

#include "platform/api/CrossPromo.h"
#include "standins/platform/KeptState.h"
#include "standins/platform/LocalService.h"

namespace Stratolance {

/// Records installations of the studio's games, and which advertisement in another game led to each.
class LocalCrossPromo final : public LocalService {
public:
    explicit LocalCrossPromo(const std::filesystem::path& folder) : state(folder, "cross-promo.json") {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    // Each entry in clicks must be a key in links, since the handling of installations looks them
    // up without a check.
    struct State {
        Engine::OrderedMap<std::string, Harrowen::Platform::CrossPromoCampaign> campaigns;
        Engine::OrderedMap<std::string, Harrowen::Platform::CrossPromoClickLink> links;
        /// Ids of links that somebody opened.
        std::vector<std::string> clicks;
        // In order of arrival. Each holds its own copy of the link that led to it, if there was
        // one.
        std::vector<Harrowen::Platform::InstallEvent> installs;
        void Describe(Engine::Fields& fields) {
            fields("campaigns", campaigns)("links", links)("clicks", clicks)("installs", installs);
        }
    };

    Engine::HttpAnswer Advertise(const Engine::Json& body);
    Engine::HttpAnswer MakeLink(const ServiceCall& call);
    Engine::HttpAnswer Follow(const std::string& link);
    Engine::HttpAnswer NoteInstall(const Engine::Json& body);
    Engine::HttpAnswer Installs(const Engine::HttpCall& call);

    KeptState<State> state;
};

}  // namespace Stratolance
