/*
 * Gives each world the record that was lent to it, or else one that lives and ends with the world.
 */
#include "game/RunRecord.h"

namespace Stratolance {
namespace {
struct LentRecord {
    RunRecord own;
    RunRecord* record = &own;
};
const Engine::WorldLocal<LentRecord> lentRecord;
}  // namespace

RunRecord& RunRecord::Current() {
    return *lentRecord->record;
}

void RunRecord::Lend(Engine::World& world, RunRecord& record) {
    lentRecord.Get(world).record = &record;
}

}  // namespace Stratolance
