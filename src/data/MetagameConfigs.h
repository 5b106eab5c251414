#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"

namespace Stratolance {

/// The document "metagame" as read from the server's JSON: a record for each of its sections, none for those that it
/// lacks. RemoteConfigCollection lists the sections.
class MetagameConfigs {
public:
    MetagameConfigs();
    void Describe(Engine::Fields& fields);

    /// Puts a table that comes with the game in place of a section.
    void Replace(std::string_view key, const Engine::Json& json);
    /// In the order of the collection's sections.
    const std::vector<std::shared_ptr<void>>& Records() const { return records; }

private:
    std::vector<std::shared_ptr<void>> records;
};

}  // namespace Stratolance
