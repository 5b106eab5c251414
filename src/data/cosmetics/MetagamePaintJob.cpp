/*
 * Copies an owned paint job out of its protobuf message; the type is taken over as text, without a
 * check against the known types.
 */
#include "data/cosmetics/MetagamePaintJob.h"

#include "protocol/economy/paint_job.pb.h"

namespace Stratolance {

MetagamePaintJob::MetagamePaintJob(const protos::PaintJob& message)
    : id(message.id()), selected(message.selected()), aircraftId(message.aircraft_id()), type(message.type()) {}

void MetagamePaintJob::Describe(Engine::Fields& fields) {
    fields("Id", id)("Selected", selected)("AircraftId", aircraftId)("Type", type);
}

}  // namespace Stratolance
