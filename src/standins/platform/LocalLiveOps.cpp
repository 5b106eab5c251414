#include "standins/platform/LocalLiveOps.h"

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"

namespace Stratolance {
namespace {

using Engine::HttpAnswer;
using Engine::Json;
namespace fs = std::filesystem;

/// Returns the path of the entry with that name; empty if there is none. Unlike joining the paths, this can't leave the
/// folder.
fs::path FindEntry(const fs::path& folder, const std::string& name) {
    std::error_code missing;
    for (const auto& entry : fs::directory_iterator(folder, missing)) {
        if (entry.path().filename() == name) return entry.path();
    }
    return {};
}

/// True for files that the game can show. Hidden files may be named like pictures: macOS writes "._sun.png".
bool IsPicture(const fs::path& file) {
    const std::string ending = Engine::ToLower(file.extension().string());
    return !file.filename().string().starts_with('.') &&
           (ending == ".png" || ending == ".jpg" || ending == ".jpeg" || ending == ".gif");
}

/// Builds a popup from its folder. Each picture fills the place on the page that has its name, without the extension.
Json PopupIn(const fs::path& folder, const std::string& pictures) {
    Json popup = ReadOwnFile(folder / "popup.json").value_or(Json::object());
    const std::string page = Engine::ReadFile(folder / "page.html").value_or("");
    std::set<fs::path> files;
    for (const auto& entry : fs::directory_iterator(folder)) {
        if (IsPicture(entry.path())) files.insert(entry.path().filename());
    }
    std::string content = page;
    Json images = Json::array();
    for (const fs::path& file : files) {
        content += Engine::ReadFile(folder / file).value_or("");
        images.push_back({{"key", "resources/" + file.string()},
                          {"url", pictures + Engine::EscapeUrl(file.string())},
                          {"templateKey", file.stem().string()}});
    }
    popup["id"] = folder.filename().string();
    popup["html"] = page;
    popup["hashHtml"] = Engine::Hex(Engine::Sha256(content));
    popup["images"] = std::move(images);
    return popup;
}

}  // namespace

std::optional<HttpAnswer> LocalLiveOps::Answer(const ServiceCall& call) {
    if (call.Is("liveops-pictures/*/*")) return Picture(call.path[1], call.path[2]);
    if (call.Is("api/v1/games/*/popups")) return Popups(call.http);
    if (call.Is("api/v1/games/*/offers")) {
        return Reply({{"traceId", "local"}, {"offers", ReadOwnFile(folder / "offers.json").value_or(Json::array())}});
    }
    if (call.Is("api/v1/players/*/offers/*/products/*/confirm_purchase")) return Reply(Json::object());
    if (call.Is("api/v1/tenants/*/rules")) return Reply(ReadOwnFile(folder / "rules.json").value_or(Json::object()));
    return std::nullopt;
}

HttpAnswer LocalLiveOps::Popups(const Engine::HttpCall& call) const {
    Json popups = Json::array();
    for (const std::string& id : QueryValues(call, "ids")) {
        const fs::path popup = FindEntry(folder / "popups", id);
        if (popup.empty()) continue;
        popups.push_back(PopupIn(
            popup, "http://" + std::string(call.Header("Host")) + "/liveops-pictures/" + Engine::EscapeUrl(id) + "/"));
    }
    return Reply({{"popups", std::move(popups)}});
}

HttpAnswer LocalLiveOps::Picture(const std::string& popup, const std::string& name) const {
    const fs::path in = FindEntry(folder / "popups", popup);
    const fs::path file = in.empty() ? in : FindEntry(in, name);
    if (file.empty()) return Refuse(404, "no such picture");
    return {.body = Engine::ReadFile(file).value_or(""), .contentType = "application/octet-stream"};
}

}  // namespace Stratolance
