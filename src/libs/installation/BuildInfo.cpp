/*
 * Reads the build's version data from a text file and remembers the build number between runs.
 * Loaded does both in its constructor: it parses the file, fetches the number stored by the
 * previous run and then stores the current one in its place. The accessors only return what it
 * holds.
 */
#include "libs/installation/BuildInfo.h"

#include "engine/base/Text.h"
#include "engine/base/TypeName.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/ProgramFolders.h"
#include "engine/world/World.h"

namespace Dravo {
namespace {

constexpr const char* LastRunKey = "LastRunBuildNumber";

struct Loaded {
    BuildInfoData data;
    std::string lastRunBuildNumber;

    explicit Loaded(Engine::World& world) {
        try {
            if (std::filesystem::exists(world.Options().content / "BuildInfo.txt")) {
                // If this throws, the error is logged and the data keeps its defaults, so a
                // damaged file doesn't stop the program.
                data = BuildInfoData::Load(Engine::ReadContentFile("BuildInfo.txt"));
            }
        } catch (...) {
            Engine::LogCurrentException("while reading BuildInfo.txt");
        }
        if (world.Options().data == Engine::NoFolder) return;  // a server stores nothing about its last run
        Engine::Preferences& store = world.GetPreferences();
        // Must be read before the current number replaces it below, or the previous run's number
        // would be lost.
        lastRunBuildNumber = store.GetString(LastRunKey);
        Engine::Log(Engine::LogLevel::Info, "Last run build number: " + lastRunBuildNumber);
        store.SetString(LastRunKey, data.buildNumber);
        store.Save();
    }
};
const Engine::WorldLocal<Loaded> loaded;

}  // namespace

// Only the first colon of a line separates name and value, so "BuildDate: 10:30" gives "10:30".
// Lines without a colon are skipped, including the header, and the last of several equal names
// wins.
BuildInfoData BuildInfoData::Load(std::string_view content) {
    std::vector<std::string> lines = Engine::Split(content, "\n");
    if (Engine::Trim(lines.front()) != "[BuildInfo]") throw std::runtime_error("Not a BuildInfo");
    Engine::Json values = Engine::Json::object();
    for (const std::string& line : lines) {
        size_t colon = line.find(':');
        if (colon != line.npos) values[line.substr(0, colon)] = Engine::Trim(line.substr(colon + 1));
    }
    return Engine::FromJson<BuildInfoData>(values);
}

// These names must match those in the file, as bundleIdentifier shows, which is read from
// iPhoneBundleIdentifier.
void BuildInfoData::Describe(Engine::Fields& fields) {
    fields("AppVersion", appVersion)("BuildNumber", buildNumber)("BuildDate", buildDate)("CompanyName", companyName);
    fields("ProductName", productName)("iPhoneBundleIdentifier", bundleIdentifier);
    fields("IsRetail", isRetail)("IsEngineDevelopment", isEngineDevelopment);
}

const BuildInfoData& BuildInfo::Data() {
    return loaded->data;
}
const std::string& BuildInfo::LastRunBuildNumber() {
    return loaded->lastRunBuildNumber;
}

}  // namespace Dravo
