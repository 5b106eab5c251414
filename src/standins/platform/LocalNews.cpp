#include "standins/platform/LocalNews.h"

#include <algorithm>

#include "engine/base/Files.h"
#include "engine/base/Text.h"

namespace Stratolance {
namespace {

using Engine::HttpAnswer;

/// Parts of addresses become names of files.
bool IsName(const std::string& text) {
    return !text.empty() && std::ranges::all_of(text, [](unsigned char c) { return std::isalnum(c) || c == '-'; });
}

}  // namespace

std::optional<HttpAnswer> LocalNews::Answer(const ServiceCall& call) {
    const auto& path = call.path;  // public, the mailbox, what is wanted
    if (path.size() < 3 || path[0] != "public") return std::nullopt;
    if (path[2] == "news") return HttpAnswer{.body = Engine::ReadFile(folder / "news.json").value_or("[]")};
    if (path[2] == "html") {
        return Page(Engine::ToLower(call.http.Query("language")).substr(0, 2), path.size() > 3 ? path[3] : "index");
    }
    if (path[2] == "pictures" && path.size() == 4 && pictures) {
        std::string picture = pictures(path[3]);
        if (!picture.empty()) return HttpAnswer{.body = std::move(picture), .contentType = "image/png"};
    }
    if (path[2] == "pictures" && path.size() == 4) return ShippedPicture(path[3].substr(0, path[3].rfind('.')));
    return Refuse(404, "no such news");
}

HttpAnswer LocalNews::ShippedPicture(const std::string& name) const {
    std::optional<std::string> picture;
    if (IsName(name)) picture = Engine::ReadFile(folder.parent_path() / "pictures" / (name + ".jpg"));
    if (!picture) return Refuse(404, "no such picture");
    return {.body = std::move(*picture), .contentType = "image/jpeg"};
}

HttpAnswer LocalNews::Page(const std::string& language, const std::string& name) const {
    if (!IsName(name)) return Refuse(404, "no such page");
    std::optional<std::string> page;
    if (IsName(language)) page = Engine::ReadFile(folder / language / (name + ".html"));
    if (!page) page = Engine::ReadFile(folder / "en" / (name + ".html"));
    if (!page) return Refuse(404, "no such page");
    return {.body = std::move(*page), .contentType = "text/html; charset=utf-8"};
}

}  // namespace Stratolance
