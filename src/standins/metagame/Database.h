#pragma once

#include "standins/database/Database.h"

namespace Stratolance::Local {

/// All accounts of this machine, and what belongs to none of them.
class Database : public Stratolance::Database {
public:
    explicit Database(const std::filesystem::path& file);
};

}  // namespace Stratolance::Local
