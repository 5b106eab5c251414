/*
 * Keeps the parsed sections as untyped records. The section at the same index in a shared, empty
 * collection knows the type of each record and reads it, so both lists must keep the same order.
 */
#include "data/MetagameConfigs.h"

#include "data/RemoteConfigCollection.h"

namespace Stratolance {
namespace {

const std::vector<RemoteConfigurableData<>*>& Sections() {
    static const RemoteConfigCollection collection;  // never filled, only used for the types of its records
    return collection.DocumentSections();
}

}  // namespace

MetagameConfigs::MetagameConfigs() : records(Sections().size()) {}

void MetagameConfigs::Describe(Engine::Fields& fields) {
    for (size_t i = 0; i < records.size(); ++i) Sections()[i]->Describe(fields, records[i]);
}

void MetagameConfigs::Replace(std::string_view key, const Engine::Json& json) {
    // A key that no section has changes nothing and isn't reported.
    for (size_t i = 0; i < records.size(); ++i) {
        if (Sections()[i]->Key() == key) records[i] = Sections()[i]->ReadRecord(json);
    }
}

}  // namespace Stratolance
