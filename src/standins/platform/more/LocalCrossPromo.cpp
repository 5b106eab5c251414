/*
 * Traces an installation back to an advertisement through a chain of records. A campaign is stored
 * first, a link is made from it for one device, opening the link notes a click, and a later
 * installation is compared with the clicked links by target and device. Each step looks up what an
 * earlier one stored, so a link needs its campaign, and an installation finds only links that were
 * opened before it arrived.
 */
#include "standins/platform/more/LocalCrossPromo.h"

#include <algorithm>
#include <array>

#include "engine/base/Crypto.h"
#include "engine/base/Uuid.h"

namespace Stratolance {
namespace {

using namespace Harrowen::Platform;
using Engine::HttpAnswer;
using Engine::Json;

// Nothing compares a new id with those in use; 64 random bits make a clash very unlikely.
std::string NewId() {
    return Engine::Hex(Engine::RandomBytes(8));
}

/// Compares the advertising ids of two devices. Missing, empty and nil ids are equal, but devices without any id are
/// never the same.
bool IsSame(const InstalledDevice& a, const InstalledDevice& b) {
    using Ids = std::array<std::string, 4>;
    const auto ids = [](const InstalledDevice& device) {
        Ids given{device.Gaid.value_or(""), device.Aid.value_or(""), device.Idfa.value_or(""),
                  device.Idfv.value_or("")};
        std::ranges::replace(given, std::string(Engine::NilUuid), std::string());
        return given;
    };
    // All four ids have to agree, not just one: a device with Gaid "x" and Idfv "y" differs from
    // one that has only Gaid "x". The last comparison rules out two devices with four empty ids.
    return a.Platform == b.Platform && ids(a) == ids(b) && ids(a) != Ids();
}

}  // namespace

std::optional<HttpAnswer> LocalCrossPromo::Answer(const ServiceCall& call) {
    // These three routes have to stay above the check for a player, because they are answered
    // without one. The open route would otherwise be caught by the wider cross-promo pattern
    // below.
    if (call.Is("POST install")) return NoteInstall(call.body);      // sent before the login
    if (call.Is("installs")) return Installs(call.http);             // depends only on the device
    if (call.Is("cross-promo/open/*")) return Follow(call.path[2]);  // opened in a browser
    if (!call.Is("cross-promo/**")) return std::nullopt;

    if (call.player.empty()) return Refuse(401, "wrong player or token");
    if (call.Is("POST cross-promo/campaign")) return Advertise(call.body);
    if (call.Is("POST cross-promo/click-link")) return MakeLink(call);
    // An unknown link id and an unknown route both leave the pointer null and get the same 404.
    const auto* link = call.Is("cross-promo/click-link/*") ? state->links.Find(call.path[2]) : nullptr;
    return link ? Reply({{"click_link", Engine::ToJson(*link)}}) : Refuse(404, "no such link");
}

HttpAnswer LocalCrossPromo::Advertise(const Json& body) {
    auto campaign = Engine::FromJson<CrossPromoCampaign>(body);
    // The id and the time are set here after the body is read, so values for them in the body have
    // no effect.
    campaign.Id = NewId();
    campaign.MMPClickUrlTemplate = TextOf(body, "mmp_click_url");
    campaign.MMPViewUrlTemplate = TextOf(body, "mmp_view_url");
    campaign.Timestamp = Engine::DateTime::SystemNow().ToUnixSeconds();
    state->campaigns[campaign.Id] = campaign;
    state.Save();
    return Reply({{"campaign", Engine::ToJson(campaign)}});
}

HttpAnswer LocalCrossPromo::MakeLink(const ServiceCall& call) {
    auto link = Engine::FromJson<CrossPromoClickLink>(call.body);
    const CrossPromoCampaign* campaign = state->campaigns.Find(link.CampaignId);
    if (!campaign) return Refuse(404, "no such campaign");
    link.Id = NewId();
    // Copied from the campaign over anything the body says, so that Follow and NoteInstall can
    // work with the link alone and needn't look up the campaign.
    link.TargetTenantId = campaign->TargetTenantId;
    link.SourceTenantId = campaign->SourceTenantId;
    link.MMPClickUrl = campaign->MMPClickUrlTemplate;
    link.MMPViewUrl = campaign->MMPViewUrlTemplate;
    // The lifetime is clamped before it is added, so the sum can't overflow. 3600 expires in an
    // hour; -5, a missing value or the text "60" all give the current time.
    const Json seconds = call.body.value("expires_in_seconds", Json(0));
    link.ExpiresAt = Engine::DateTime::SystemNow().ToUnixSeconds() +
                     (seconds.is_number_integer() ? std::clamp<int64_t>(seconds.get<int64_t>(), 0, INT32_MAX) : 0);
    // Uses the host that the caller addressed, so the link leads back to this server under the
    // same name.
    link.ShortUrl = "http://" + std::string(call.http.Header("Host")) + "/cross-promo/open/" + link.Id;
    state->links[link.Id] = link;
    state.Save();
    return Reply({{"click_link", Engine::ToJson(link)}});
}

HttpAnswer LocalCrossPromo::Follow(const std::string& link) {
    const CrossPromoClickLink* found = state->links.Find(link);
    if (!found) return Refuse(404, "no such link");
    // A link opened again keeps its first place in the list. NoteInstall depends on that order.
    if (std::ranges::find(state->clicks, link) == state->clicks.end()) state->clicks.push_back(link);
    state.Save();
    return {.body = "Here " + found->TargetTenantId + " would be.", .contentType = "text/plain; charset=utf-8"};
}

HttpAnswer LocalCrossPromo::NoteInstall(const Json& body) {
    auto install = Engine::FromJson<InstallEvent>(body);
    install.Id = NewId();
    install.Timestamp = Engine::DateTime::SystemNow().ToUnixMilliseconds();
    // The source is decided by the noted clicks alone, so one sent with the installation is
    // dropped.
    install.SourceCrossPromoClickLink.reset();
    for (const std::string& click : state->clicks) {
        // The lookup relies on each click having a link: Follow notes only ids that it has found,
        // and links aren't erased.
        const CrossPromoClickLink& link = state->links.at(click);
        if (link.TargetTenantId == install.TenantId && IsSame(link.SourceDevice, install.Device)) {
            // There is no break, so the last match wins. If links A and B both fit and were first
            // opened in that order, B becomes the source.
            install.SourceCrossPromoClickLink = link;
        }
    }
    state->installs.push_back(install);
    state.Save();
    return Reply({{"install", Engine::ToJson(install)}});
}

HttpAnswer LocalCrossPromo::Installs(const Engine::HttpCall& call) {
    const auto id = [&call](const char* name) { return std::string(call.Query(name)); };
    // The values are assigned by position and must follow the order of the fields in
    // InstalledDevice. Empty ids count as missing in IsSame, so a query without any id matches no
    // installation.
    const InstalledDevice device{id("platform"), id("gaid"), id("idfa"), id("aid"), id("idfv")};
    const auto isAsked = [&device](const InstallEvent& install) { return IsSame(install.Device, device); };
    if (call.method == "DELETE") {
        // Removes every installation of the device, and succeeds even if there was none.
        std::erase_if(state->installs, isAsked);
        state.Save();
        return Reply(Json::object());
    }
    Json installs = Json::array();
    for (const InstallEvent& install : state->installs) {
        if (isAsked(install)) installs.push_back(Engine::ToJson(install));
    }
    return Reply({{"installs", installs}});
}

}  // namespace Stratolance
