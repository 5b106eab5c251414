#pragma once

#include "platform/more/playerjourney/JourneyRecords.h"
#include "standins/platform/KeptState.h"
#include "standins/platform/LocalService.h"

namespace Stratolance {

/// Leads players through journeys: steps that show a popup after certain events. The operator writes them into a file,
/// which is read for each request. A step ends when the player has seen its popup. Steps that need an event several
/// times aren't supported. docs/services-for-other-games.md describes the file.
class LocalPlayerJourneys final : public LocalService {
public:
    LocalPlayerJourneys(const std::filesystem::path& folder, std::filesystem::path file)
        : file(std::move(file)), state(folder, "player-journeys.json") {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    struct Place {
        int step = 0;
        /// True if the step's event has happened and its popup waits to be shown.
        bool isDue = false;
        void Describe(Engine::Fields& fields) { fields("step", step)("isDue", isDue); }
    };
    struct State {
        /// Each player's progress, by player id and journey id.
        Engine::OrderedMap<std::string, Engine::OrderedMap<std::string, Place>> places;
        Engine::OrderedMap<std::string, Engine::Json> playerData;
        void Describe(Engine::Fields& fields) { fields("places", places)("playerData", playerData); }
    };
    using Journeys = std::vector<Harrowen::Platform::Journeys::JourneyConfig>;

    Journeys ReadJourneys() const;
    /// Returns the journeys that have begun and aren't over.
    Journeys CurrentJourneys() const;
    Engine::HttpAnswer Configurations(const Engine::HttpCall& call) const;
    Engine::HttpAnswer Evaluate(const ServiceCall& call, const std::string& event);
    Engine::HttpAnswer Confirm(const std::string& player, const std::string& action);
    Engine::HttpAnswer JourneysOf(const std::string& player);

    const std::filesystem::path file;
    KeptState<State> state;
};

}  // namespace Stratolance
