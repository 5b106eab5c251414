#pragma once

#include <optional>

#include "engine/base/Json.h"

namespace Harrowen::Platform {

/// Ids by which the deep-link service recognises a device. An id that the device doesn't have must stay unset: an empty
/// text would match many devices.
struct InstalledDevice {
    std::string Platform;
    /// Advertising ids on Android (Gaid) and iOS (Idfa).
    std::optional<std::string> Gaid, Idfa;
    /// Device ids on Android (Aid) and iOS (Idfv).
    std::optional<std::string> Aid, Idfv;
    void Describe(Engine::Fields& fields) {
        fields("platform", Platform)("gaid", Gaid)("aid", Aid)("idfa", Idfa)("idfv", Idfv);
    }
};

struct PublicInstallInfo {
    std::string InstallId, BundleId, AppVersion, BuildNumber;
    int64_t Timestamp = 0;
    void Describe(Engine::Fields& fields) {
        fields("install_id", InstallId)("bundle_id", BundleId)("app_version", AppVersion);
        fields("build_number", BuildNumber)("timestamp", Timestamp);
    }
};

/// A link to another of the studio's games, created for a single player.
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

/// A report that the game was installed, and which link in another game led to it.
struct InstallEvent {
    std::string Id;
    InstalledDevice Device;
    PublicInstallInfo InstallInfo;
    std::string TenantId, AccountId;
    int64_t Timestamp = 0;
    /// Empty if the player didn't come from another of the studio's games.
    std::optional<CrossPromoClickLink> SourceCrossPromoClickLink;

    friend bool operator==(const InstallEvent& a, const InstallEvent& b) { return a.Id == b.Id; }
    std::string ToString() const { return Engine::JsonText(Engine::ToJson(*this)); }
    void Describe(Engine::Fields& fields) {
        fields("Id", Id)("device", Device)("client_install_info", InstallInfo)("tenant_id", TenantId);
        fields("account_id", AccountId)("timestamp", Timestamp)("cross_promo_click_link", SourceCrossPromoClickLink);
    }
};

}  // namespace Harrowen::Platform
