/*
 * Registers the component that loads the debug options and holds the options that Instance
 * returns.
 */
#include "match/control/debug/CheatData.h"

#include "engine/world/World.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<CheatDataLoader> registered;
static const Engine::WorldLocal<CheatData> cheatData;

CheatData& CheatData::Instance() {
    return *cheatData;
}

}  // namespace Stratolance::Match
