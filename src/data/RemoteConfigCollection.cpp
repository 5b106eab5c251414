/*
 * Registers the configuration sections and applies the parts of the configuration that come with
 * the login's reply rather than with the document "metagame". A login passes through one of the
 * two hooks into SetupAuthenticationConfigs, which stores the currencies and the new economy. The
 * document's sections are loaded after that, and SetupNewEconomyParameters then changes them
 * according to the stored values. Calling it before the document is loaded would be useless, since
 * loading replaces the sections' records.
 */
#include "data/RemoteConfigCollection.h"

#include "data/RemoteConfigurableData.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/economy/NewEconomyConfiguration.h"
#include "data/economy/StarTierData.h"
#include "data/events/EventsData.h"
#include "data/game/DivAduzData.h"
#include "data/items/ConsumablesData.h"
#include "data/items/LootboxData.h"
#include "data/match/GamemodesData.h"
#include "engine/base/Text.h"
#include "engine/world/World.h"
#include "libs/logging/Logger.h"
#include "protocol/Message.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/account_match/client_config.pb.h"
#include "protocol/account_match/create_account.pb.h"

namespace Stratolance {

// Called by the Section members' constructors, so the order of declaration becomes the order of
// both lists. The lists must stay declared above the sections, or they wouldn't exist yet. They
// hold plain pointers; each Section owns its data.
void RemoteConfigCollection::Add(RemoteConfigurableData<>& section, const char* key, Source source) {
    section.key = key;
    all.push_back(&section);
    if (source == Document) inDocument.push_back(&section);
}

RemoteConfigCollection::RemoteConfigCollection() : currencies(std::make_unique<CurrenciesData>()) {}
// Defined here because the header only declares CurrenciesData, and unique_ptr needs the complete
// type to delete it.
RemoteConfigCollection::~RemoteConfigCollection() = default;

bool RemoteConfigCollection::IsNewEconomyOn() const {
    return newEconomy && newEconomy->enabled;
}

RemoteConfigurableData<>* RemoteConfigCollection::Find(std::string_view key) const {
    for (IRemoteConfigurable* section : all) {
        // The cast is valid because Add, which alone fills the list, accepts nothing but this
        // type.
        auto holder = static_cast<RemoteConfigurableData<>*>(section);
        if (Engine::EqualIgnoringCase(holder->Key(), key)) return holder;
    }
    return nullptr;
}

void RemoteConfigCollection::HookPlayerCreated(int64_t, const protos::CreateAccountResponse& reply) {
    lastLogin = Protocol::Encode(reply.client_config());
    SetupAuthenticationConfigs(reply.client_config());
}
void RemoteConfigCollection::HookPlayerData(int64_t, const protos::AuthenticateResponse& reply) {
    // Reconnections bring the same configuration again. Don't reload it, because open screens hold pointers into the
    // current one.
    const std::string configuration = Protocol::Encode(reply.client_config());
    // The exchange stores the new encoding even if the function returns here. Without a new
    // economy so far, an identical configuration is applied again. Skipping also keeps an economy
    // that UpdateNewEconomyConfig has set since the login.
    if (configuration == std::exchange(lastLogin, configuration) && newEconomy) return;
    SetupAuthenticationConfigs(reply.client_config());
}

void RemoteConfigCollection::SetupAuthenticationConfigs(const protos::ClientConfig& clientConfig) {
    if (clientConfig.has_new_economy()) {
        const protos::NewEconomyConfig& economy = clientConfig.new_economy();
        if (economy.has_currencies_config()) {
            currencies->SetCurrenciesConfig(economy.currencies_config());
        } else {
            Logger::LogError("The client configuration has no currencies");
        }
        // A new object instead of a change in place, so whoever shares the previous one can go on
        // reading it.
        newEconomy = std::make_shared<Stratolance::NewEconomyConfiguration>(economy);
    } else {
        Logger::LogError("The client configuration has no new economy");
    }
    // Absent messages are passed as null, because a protobuf getter would return a default
    // instance that looks like a section with default values.
    Consumables().LoadFromProto(clientConfig.has_consumables() ? &clientConfig.consumables() : nullptr);
    StarTier().LoadFromProto(clientConfig.has_star_tier() ? &clientConfig.star_tier() : nullptr);
    GamemodesData().LoadFromProto(clientConfig.has_gamemodes() ? &clientConfig.gamemodes() : nullptr);
}

void RemoteConfigCollection::UpdateNewEconomyConfig(const protos::NewEconomyConfig& newEconomyConfig) {
    newEconomy = std::make_shared<Stratolance::NewEconomyConfiguration>(newEconomyConfig);
    SetupNewEconomyParameters();
}

void RemoteConfigCollection::SetupNewEconomyParameters() {
    // Also guarantees that newEconomy isn't null below.
    if (!IsNewEconomyOn()) return;
    Aircrafts().SetupNewEconomyParameters(*newEconomy, *currencies);
    PaintJobs().SetupNewEconomyParameters(*newEconomy);
    Decals().SetupNewEconomyParameters(*newEconomy);
    // In the new economy, upgrades have no delivery time that could be reduced.
    Events().KeepDeliveryTimes();
    DivAduz().KeepDeliveryTimes();
    Lootbox().SetupNewEconomyParameters(*newEconomy, *currencies);
}

}  // namespace Stratolance
