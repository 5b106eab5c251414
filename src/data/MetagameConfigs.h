#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"

namespace Stratolance {

/// The document "metagame", parsed from the server's JSON. Has one record for each section of RemoteConfigCollection,
/// which is null if the document lacks that section.
class MetagameConfigs {
public:
    MetagameConfigs();
    void Describe(Engine::Fields& fields);

    /// Replaces a section with a table that is part of the game.
    void Replace(std::string_view key, const Engine::Json& json);
    /// Returns the records in the order of RemoteConfigCollection::DocumentSections.
    const std::vector<std::shared_ptr<void>>& Records() const { return records; }

private:
    std::vector<std::shared_ptr<void>> records;
};

}  // namespace Stratolance
