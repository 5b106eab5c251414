/*
 * Answers requests below public/ and reads its files again each time. Answer chooses by route: a
 * page passes through WordsIn, which collects the texts of one language, and Fill, which puts them
 * in; a picture comes from the function if that returns one, otherwise from the shipped files. A
 * name from the request must pass IsName before this code makes a file path of it.
 */
#include "standins/platform/LocalNews.h"

#include <algorithm>

#include "engine/base/Files.h"
#include "engine/base/Text.h"

namespace Stratolance {
namespace {

using Engine::HttpAnswer;

/// Only letters, digits, hyphens and underscores: the text is part of a request's address and becomes a file name.
bool IsName(const std::string& text) {
    const auto isAllowed = [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; };
    return !text.empty() && std::ranges::all_of(text, isAllowed);
}

/// Replaces each {{key}} of the page with its text. Unknown keys are removed.
template <class Words>
std::string Fill(std::string_view page, const Words& words) {
    // The page only shrinks and the texts go straight to the result, so braces inside a text
    // aren't filled in again. In "Hi {{name}}!", open is 3 and close is 9: the key is the 4
    // characters from 5, and "!" remains for the next round. Without a complete pair, the rest is
    // copied unchanged.
    std::string filled;
    for (;;) {
        const size_t open = page.find("{{"), close = page.find("}}", open);
        if (open == page.npos || close == page.npos) return filled += page;
        filled += page.substr(0, open);
        const auto word = words.find(page.substr(open + 2, close - open - 2));
        if (word != words.end()) filled += word->second;
        page.remove_prefix(close + 2);
    }
}

}  // namespace

std::optional<HttpAnswer> LocalNews::Answer(const ServiceCall& call) {
    if (!call.Is("public/*/*/**")) return std::nullopt;
    if (call.Is("public/*/news")) return Reply(ReadOwnFile(folder / "news.json").value_or(Engine::Json::array()));
    const std::string file = call.path.size() > 3 ? call.path[3] : "index";
    if (call.Is("public/*/html/**")) return Page(Engine::ToLower(call.http.Query("language")), file);
    if (call.Is("public/*/pictures/*")) {
        std::string picture = pictures ? pictures(file) : "";
        if (!picture.empty()) return HttpAnswer{.body = std::move(picture), .contentType = "image/png"};
        // The requested extension doesn't count, because the shipped pictures are JPEG files:
        // "sun.png" leads to "sun.jpg".
        return ShippedPicture(file.substr(0, file.rfind('.')));
    }
    return Refuse(404, "no such news");
}

HttpAnswer LocalNews::ShippedPicture(const std::string& name) const {
    std::optional<std::string> picture;
    if (IsName(name)) picture = Engine::ReadFile(folder.parent_path() / "pictures" / (name + ".jpg"));
    if (!picture) return Refuse(404, "no such picture");
    return {.body = std::move(*picture), .contentType = "image/jpeg"};
}

HttpAnswer LocalNews::Page(const std::string& language, const std::string& name) const {
    const auto page = IsName(name) ? Engine::ReadFile(folder / (name + ".html")) : std::nullopt;
    if (!page) return Refuse(404, "no such page");
    return {.body = Fill(*page, WordsIn(language)), .contentType = "text/html; charset=utf-8"};
}

LocalNews::Words LocalNews::WordsIn(const std::string& language) const {
    std::string chosen = "en-US";
    for (auto& known : std::filesystem::directory_iterator(texts)) {
        if (known.path().extension() != ".json" || known.path().stem() == "localization_metadata") continue;
        const std::string name = known.path().stem().string(), lower = Engine::ToLower(name);
        // The first two letters decide, so "de" finds "de-DE". An exact match ends the search;
        // otherwise the last file with these letters wins, in whatever order the folder lists
        // them. The language must already be in lower case.
        if (language.size() < 2 || lower.substr(0, 2) != language.substr(0, 2)) continue;
        chosen = name;
        if (lower == language) break;
    }
    Words words;
    for (const std::string& name : {std::string("en-US"), chosen}) {  // English where a translation is missing
        const Engine::Json table = ReadOwnFile(texts / (name + ".json")).value_or(Engine::Json::object());
        for (auto& [key, text] : table.items()) {
            if (text.is_string()) words[key] = text.get<std::string>();
        }
    }
    // Set after the tables are read, so that these two win over texts with the same keys.
    words["language"] = chosen;
    words["direction"] = chosen == "ar" ? "rtl" : "ltr";
    return words;
}

}  // namespace Stratolance
