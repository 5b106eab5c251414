#pragma once

#include "engine/base/Uuid.h"
#include "platform/more/clans/Clan.h"

namespace Harrowen::Platform::Clans {

/// Builds the description of a new clan, to pass to CreateClan.
class ClanBuilder {
public:
    explicit ClanBuilder(std::string name) { clan.Name = std::move(name); }

    ClanBuilder& WithRegion(std::string region) {
        clan.Region = std::move(region);
        return *this;
    }
    ClanBuilder& WithDescription(std::string description) {
        clan.Description = std::move(description);
        return *this;
    }
    ClanBuilder& WithMetadata(ClanMetadata metadata) {
        clan.Metadata = std::move(metadata);
        return *this;
    }
    ClanBuilder& WithPrivacySettings(PrivacySettings privacySettings) {
        clan.PrivacySettings = privacySettings;
        return *this;
    }
    /// Each call generates a new id unless one is given.
    Clan Build(std::string identifier = Engine::NewUuid()) const {
        Clan built = clan;
        built.Id = std::move(identifier);
        return built;
    }

private:
    Clan clan;
};

}  // namespace Harrowen::Platform::Clans
