#pragma once

#include "standins/database/Database.h"

namespace Stratolance::Local {

/// The database of the metagame server: accounts, clans, leaderboards, chat and purchases.
class Database : public Stratolance::Database {
public:
    explicit Database(const std::filesystem::path& file, Damage damage = Damage::StartAnew);
};

}  // namespace Stratolance::Local
