#pragma once

#include "platform/api/InstallEvent.h"

namespace Harrowen::Platform {

/// One game of the maker advertises another.
struct CrossPromoCampaign {
    std::string Id, TargetTenantId, SourceTenantId, MMPClickUrlTemplate, MMPViewUrlTemplate;
    int64_t Timestamp = 0;
    Engine::OrderedMap<std::string, std::string> Metadata;

    friend bool operator==(const CrossPromoCampaign& a, const CrossPromoCampaign& b) { return a.Id == b.Id; }
    void Describe(Engine::Fields& f) {
        f("id", Id)("target_tenant_id", TargetTenantId)("source_tenant_id", SourceTenantId);
        f("mmp_click_url_template", MMPClickUrlTemplate)("mmp_view_url_template", MMPViewUrlTemplate);
        f("timestamp", Timestamp)("metadata", Metadata);
    }
};

/// The link that one player gets to see for it.
struct CrossPromoClickLink {
    std::string Id, CampaignId, TargetTenantId, SourceTenantId;
    Engine::OrderedMap<std::string, std::string> Metadata;
    InstalledDevice SourceDevice;
    std::string MMPClickUrl, MMPViewUrl;
    int64_t ExpiresAt = 0;  // Unix seconds
    std::string ShortUrl;

    bool IsExpired(Engine::DateTime now) const { return ExpiresAt < now.ToUnixSeconds(); }
    friend bool operator==(const CrossPromoClickLink& a, const CrossPromoClickLink& b) { return a.Id == b.Id; }
    void Describe(Engine::Fields& f) {
        f("id", Id)("campaign_id", CampaignId)("target_tenant_id", TargetTenantId)("source_tenant_id", SourceTenantId);
        f("metadata", Metadata)("source_device", SourceDevice)("mmp_click_url", MMPClickUrl);
        f("mmp_view_url", MMPViewUrl)("expires_at", ExpiresAt)("short_url", ShortUrl);
    }
};

}  // namespace Harrowen::Platform
