/*
 * Moves the records of a metagame document into the collection's sections, after exchanging some
 * of them for the game's own tables.
 */
#include "data/RemoteConfigLoader.h"

#include "data/ContentConfiguration.h"

namespace Stratolance {

void RemoteConfigLoader::LoadStaticConfigs(MetagameConfigs& document) {
    document.Replace("AircraftData", ContentConfiguration().Table("aircraftdata"));
}

void RemoteConfigLoader::LoadOverridableStaticConfigs(MetagameConfigs& document) {
    document.Replace("Ranks", ContentConfiguration().Table("rankdata"));
}

void RemoteConfigLoader::LoadMetagameConfigs(MetagameConfigs document) {
    LoadStaticConfigs(document);
    // Records and sections are paired by position only, so both must have the same order.
    for (size_t i = 0; i < document.Records().size(); ++i) {
        collection.DocumentSections()[i]->Load(document.Records()[i]);
    }
    // Must follow the loop, since each Load would discard these changes.
    collection.SetupNewEconomyParameters();
}

void RemoteConfigLoader::OverrideConfigs(std::string_view json, const protos::ClientConfig& clientConfig) {
    auto document = Engine::FromJson<MetagameConfigs>(json);
    // Comes first because LoadMetagameConfigs ends by applying the new economy stored here.
    collection.SetupAuthenticationConfigs(clientConfig);
    LoadOverridableStaticConfigs(document);
    LoadMetagameConfigs(std::move(document));
}

}  // namespace Stratolance
