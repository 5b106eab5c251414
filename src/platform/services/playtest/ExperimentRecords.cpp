#include "platform/services/playtest/ExperimentRecords.h"

namespace Harrowen::Platform::Playtest {
namespace {

void Require(const Engine::Json& record, std::initializer_list<const char*> members) {
    for (const char* member : members) {
        if (!record.is_object() || !record.contains(member)) {
            throw Engine::JsonError(std::string("no member \"") + member + "\"");
        }
    }
}

}  // namespace

std::vector<RawActiveExperiment> RawActiveExperiment::ReadList(const Engine::Json& json) {
    for (const Engine::Json& experiment : json) {
        Require(experiment, {"id", "triggers", "stoppers", "aborters", "attrs"});
        Require(experiment["attrs"], {"min_duration", "max_duration"});
    }
    return Engine::FromJson<std::vector<RawActiveExperiment>>(json);
}

RawRecording RawRecording::ReadFirst(const Engine::Json& json) {
    if (!json.is_array() || json.empty()) throw Engine::JsonError("no recording");
    Require(json[0], {"id", "adid", "tenant_id", "platform", "total_time"});
    return Engine::FromJson<RawRecording>(json[0]);
}

}  // namespace Harrowen::Platform::Playtest
