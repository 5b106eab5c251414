/*
 * Implements shared helpers for player names, speed conversion and the removal of local data.
 * Random numbers, preferences and the data folder come from the current world, so these functions
 * need one to be active. InitializeUtils sets the flag that later decides whether names get the
 * club's icon.
 */
#include "data/game/GameUtils.h"

#include <cmath>
#include <filesystem>

#include "engine/base/Text.h"
#include "engine/world/World.h"
#include "libs/logging/Logger.h"

using Engine::World;

namespace Stratolance {
namespace {

// Belongs to a world rather than to the whole process, so InitializeUtils has to run for each
// world that needs the club.
Engine::WorldLocal<bool> divAduzEnabled;

// A bot's name consists of one word from each list.
constexpr const char* firstNames[] = {
    "Amber",    "Arctic", "Ashen",   "Blazing", "Brave",  "Bright",  "Broken", "Bronze",   "Calm",   "Clever",
    "Cobalt",   "Copper", "Crimson", "Daring",  "Desert", "Distant", "Double", "Eager",    "Fallen", "Fearless",
    "Final",    "First",  "Flying",  "Frozen",  "Gentle", "Ghost",   "Golden", "Grey",     "Hidden", "Hollow",
    "Icy",      "Iron",   "Jolly",   "Last",    "Lazy",   "Lone",    "Lucky",  "Midnight", "Misty",  "Night",
    "Northern", "Quiet",  "Rapid",   "Rusty",   "Silent", "Solar",   "Stormy", "Wild"};
constexpr const char* secondNames[] = {
    "Albatross", "Anvil",    "Arrow",   "Badger",  "Bandit", "Comet",   "Condor",  "Corsair", "Cyclone", "Dagger",
    "Dragon",    "Eagle",    "Echo",    "Ember",   "Falcon", "Flash",   "Fox",     "Gambit",  "Goose",   "Hammer",
    "Harrier",   "Hawk",     "Heron",   "Hornet",  "Jackal", "Javelin", "Kestrel", "Lancer",  "Lynx",    "Magpie",
    "Mantis",    "Maverick", "Meteor",  "Nomad",   "Osprey", "Otter",   "Panther", "Phantom", "Puffin",  "Raven",
    "Rocket",    "Sparrow",  "Tempest", "Thunder", "Viper",  "Vulture", "Wolf"};

}  // namespace

bool GameUtils::DivAduzEnabled() {
    return *divAduzEnabled;
}
void GameUtils::InitializeUtils(bool enabled) {
    *divAduzEnabled = enabled;
}

std::string GameUtils::FormatNameWithDivAduz(const std::string& playerName, bool hasDivAduz) {
    // Tags are removed before the icon is added, because the icon is itself a tag and would be
    // removed as well. This happens for non-members too.
    std::string name = Engine::WithoutTags(playerName);
    return hasDivAduz && DivAduzEnabled() ? "<sprite name=\"icon-ace-club-gold\">" + name : name;
}

std::string GameUtils::GenerateRandomName() {
    // Both bounds have seven digits, so the name always has 12 characters.
    return "Pilot" + std::to_string(World::Current().Randoms().Range(1'000'000, 9'999'999));
}

// Joins the two words without a space, as in "AmberFox". The draws are independent and nothing
// stops two bots from getting the same name.
std::string GameUtils::GetRandomBotName() {
    Engine::Random& random = World::Current().Randoms();
    std::string name = firstNames[random.Range(0, int(std::size(firstNames)))];
    return name + secondNames[random.Range(0, int(std::size(secondNames)))];
}

void GameUtils::DestroyAllChildren(Engine::Entity* parent) {
    for (int i = 0; parent && i < parent->ChildCount(); ++i) parent->Child(i).Destroy();
}

// Slows the nominal speed down, converts it to m/s and returns the thrust that equals the drag at
// that speed. For 1000 km/h, the actual speed is 425.5 km/h or about 118.2 m/s, which gives a
// thrust of about 7.98.
float GameUtils::MaxVelocityToJetThrust(float value) {
    float speed = ApplySpeedSlowdownFactor(value) * KilometersHourToMetersSecond;
    return speed * speed * AirResistance * BaseDrag;
}

// An S-curve that is steepest at 1000 and stays below 1341, however large x is. For example, 0
// becomes about 2.4, 1000 becomes 425.5 and 2000 becomes about 849.
float GameUtils::ApplySpeedSlowdownFactor(float x) {
    return 1831.0f / (1.0f + std::exp(-0.001f * (x - 1000.0f))) - 490.0f;
}

// Solves the formula above for x, so the constants of both must change together. y must lie
// strictly between -490 and 1341, otherwise the logarithm has no finite result.
float GameUtils::InvertSpeedSlowdownFactor(float y) {
    return (1.0f - std::log(1831.0f / (y + 490.0f) - 1.0f)) / 0.001f;
}

void GameUtils::ClearPlayerProfile() {
    World::Current().GetPreferences().DeleteAll();
    // Only delete files that the game has created: the folder may contain the player's own.
    for (const char* name : {"auth.json", "notifications.json", "analytics_events.txt", "help_desk.json"}) {
        const std::filesystem::path file = World::Current().Options().data / name;
        // With an error code, remove doesn't throw, so a failure is logged and the remaining files
        // are still tried. A file that doesn't exist is not an error.
        std::error_code error;
        std::filesystem::remove(file, error);
        if (error) Logger::LogError("Can't delete {0}: {1}", file.string(), error.message());
    }
}

}  // namespace Stratolance
