/*
 * Copies an owned aircraft from its protocol message, describes its fields for serialization and
 * summarizes its part levels.
 */
#include "data/aircraft/MetagameAircraft.h"

#include "protocol/economy/player_aircraft.pb.h"

namespace Stratolance {

MetagameAircraft::MetagameAircraft(const protos::Aircraft& message)
    : id(message.id()),
      aircraftId(message.aircraft_id()),
      selected(message.selected()),
      wins(message.wins()),
      losses(message.losses()),
      starFragments(message.star_fragments()) {
    // If a part occurs twice, the later level wins.
    for (auto& upgrade : message.upgrades()) upgrades[upgrade.key()] = upgrade.value();
}

void MetagameAircraft::Describe(Engine::Fields& fields) {
    fields("Id", id)("AircraftId", aircraftId)("Selected", selected)("Upgrades", upgrades);
    fields("Wins", wins)("Losses", losses)("StarFragments", starFragments);
}

// Adds levels, not purchased upgrades, so a part at level 1 counts too: Turbo 2 and Wings 1 make
// 3.
int MetagameAircraft::GetUpgradesSum() const {
    int sum = 0;
    for (auto& [part, level] : upgrades) sum += level;
    return sum;
}
std::string MetagameAircraft::UpgradesToString() const {
    std::string text;
    for (auto& [part, level] : upgrades) text += (text.empty() ? "" : "|") + part + ":" + std::to_string(level);
    return text;
}

}  // namespace Stratolance
