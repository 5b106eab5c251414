#pragma once

#include <stdexcept>
#include <string>

#include "data/RemoteConfigCollection.h"
#include "match/jets/scene/MatchContext.h"

namespace Stratolance::Match {

/// Returns the configuration section with this key. Components read the key from their entity's template. Throws if the
/// section is missing or has another type.
template <class Data>
const Data& ConfigSection(const std::string& key) {
    if (auto section = dynamic_cast<const Data*>(MatchConfigs().Find(key))) return *section;
    throw std::runtime_error("there is no configuration section " + key);
}

}  // namespace Stratolance::Match
