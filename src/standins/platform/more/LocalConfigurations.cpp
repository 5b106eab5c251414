/*
 * Answers requests for configuration from JSON files in one folder and keeps nothing in memory
 * between them. Answer picks the route, and the scopes, the audiences and the older single
 * document are all read through ReadObject. The routes for trackings and devices only check that
 * one field is present and store nothing.
 */
#include "standins/platform/more/LocalConfigurations.h"

namespace Stratolance {

using Engine::HttpAnswer;
using Engine::Json;

std::optional<HttpAnswer> LocalConfigurations::Answer(const ServiceCall& call) {
    if (call.Is("v1/configurations")) return Scopes(call.http);
    if (call.Is("config")) return OlderConfiguration(call.http);
    if (call.Is("POST api/v1/segments/evaluate")) {
        if (!call.http.Header("Authorization").starts_with("keypair ")) return Refuse(401, "no token");
        return Reply({{"segments", ReadObject("audiences").value("segments", Json::array())}});
    }
    if (call.Is("POST api/v1/experiments/trackings")) {
        return TextOf(call.body, "tracking_id").empty() ? Refuse(400, "no tracking_id") : Reply(Json::object());
    }
    if (call.Is("POST apps/*/*/*/device")) {
        return TextOf(call.body, "token").empty() ? Refuse(400, "no token") : Reply(Json::object());
    }
    return std::nullopt;
}

HttpAnswer LocalConfigurations::Scopes(const Engine::HttpCall& call) const {
    Json scopes = Json::object();
    const std::vector<std::string> wanted = QueryValues(call, "configurationScopes");
    // With an error code, a folder that can't be opened yields an empty loop instead of an
    // exception, and the answer then has no scopes.
    std::error_code missing;
    for (const auto& entry : std::filesystem::directory_iterator(folder / "scopes", missing)) {
        const std::string scope = entry.path().stem().string();
        // Only names found in the folder are read, so a requested name never becomes part of a
        // path by itself. Unknown scopes are left out of the answer.
        if (std::ranges::find(wanted, scope) != wanted.end()) scopes[scope] = ReadObject("scopes/" + scope);
    }
    return Reply({{"configurations", std::move(scopes)}});
}

HttpAnswer LocalConfigurations::OlderConfiguration(const Engine::HttpCall& call) const {
    Json document = ReadObject("remote-config");
    const Json::json_pointer tests("/DravoABTests/tests");
    if (!document.contains(tests) || !document[tests].is_array()) return Reply(document);
    for (Json& test : document[tests]) {
        // A game that has refused a test sends its version as a negative number.
        const int64_t version = QueryNumber(call, "abt[" + TextOf(test, "name") + "]", 0);
        // Changes only the copy read for this request. For example, abt[shop]=-3 gives the test
        // "shop" version -3, while 0, 2 or no parameter leaves the version from the file.
        if (version < 0) test["version"] = version;
    }
    return Reply(document);
}

Json LocalConfigurations::ReadObject(const std::string& name) const {
    return ReadOwnFile(folder / (name + ".json")).value_or(Json::object());
}

}  // namespace Stratolance
