#pragma once

#include "platform/more/playerjourney/JourneyRecords.h"
#include "standins/platform/KeptState.h"
#include "standins/platform/LocalService.h"

namespace Stratolance {

/// Leads players through the journeys of a file that whoever runs the stand-in writes. It is read for each request. A
/// step is over when the player has seen its popup; it doesn't count events. docs/platform-services.md shows its form.
class LocalPlayerJourneys final : public LocalService {
public:
    LocalPlayerJourneys(const std::filesystem::path& folder, std::filesystem::path file)
        : file(std::move(file)), state(folder, "player-journeys.json") {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    struct Place {
        int step = 0;
        /// The step has begun, and its popup waits for the player.
        bool isDue = false;
        void Describe(Engine::Fields& fields) { fields("step", step)("isDue", isDue); }
    };
    struct State {
        /// By player and journey.
        Engine::OrderedMap<std::string, Engine::OrderedMap<std::string, Place>> places;
        Engine::OrderedMap<std::string, Engine::Json> playerData;
        void Describe(Engine::Fields& fields) { fields("places", places)("playerData", playerData); }
    };
    using Journeys = std::vector<Harrowen::Platform::Journeys::JourneyConfig>;

    Journeys ReadJourneys() const;
    Engine::HttpAnswer Configurations(const Engine::HttpCall& call) const;
    Engine::HttpAnswer Evaluate(const ServiceCall& call, const std::string& event);
    Engine::HttpAnswer Confirm(const std::string& player, const std::string& action);
    Engine::HttpAnswer JourneysOf(const std::string& player);

    const std::filesystem::path file;
    KeptState<State> state;
};

}  // namespace Stratolance
