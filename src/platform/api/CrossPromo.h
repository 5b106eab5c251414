/*
 * Describes a cross-promotion campaign and the field names under which it is serialized.
 */
#pragma once

#include "platform/api/InstallEvent.h"

namespace Harrowen::Platform {

/// A campaign in which one of the studio's games advertises another.
struct CrossPromoCampaign {
    std::string Id, TargetTenantId, SourceTenantId, MMPClickUrlTemplate, MMPViewUrlTemplate;
    int64_t Timestamp = 0;
    Engine::OrderedMap<std::string, std::string> Metadata;

    // Compares only the id, so two copies of a campaign are equal even if their templates or
    // metadata differ.
    friend bool operator==(const CrossPromoCampaign& a, const CrossPromoCampaign& b) { return a.Id == b.Id; }
    // These names belong to the serialized form; changing one breaks the exchange with whoever
    // uses the old name.
    void Describe(Engine::Fields& f) {
        f("id", Id)("target_tenant_id", TargetTenantId)("source_tenant_id", SourceTenantId);
        f("mmp_click_url_template", MMPClickUrlTemplate)("mmp_view_url_template", MMPViewUrlTemplate);
        f("timestamp", Timestamp)("metadata", Metadata);
    }
};

}  // namespace Harrowen::Platform
