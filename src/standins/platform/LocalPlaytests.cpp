/*
 * Gives games their experiments, takes in their recordings and shows them in a browser. A game
 * registers a recording, which writes its recording.json, asks for a link for each file and
 * uploads to that link; Recording signs the link and Store checks it. Both put their files into
 * recordings/<experiment>/<recording>/, where Show and ListRecordings find them. Apart from the
 * folder, the methods share only the secret behind the signatures.
 */
#include "standins/platform/LocalPlaytests.h"

#include <algorithm>

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/Zip.h"
#include "engine/world/ProgramFolders.h"
#include "engine/world/World.h"
#include "platform/core/utilities/FileNames.h"

namespace Stratolance {
namespace {

using Engine::HttpAnswer;
using Engine::Json;
namespace fs = std::filesystem;

// This file marks a folder as a recording: Recording looks for it to tell new ones from known
// ones, and ListRecordings lists only folders that contain it.
constexpr const char* RecordFile = "recording.json";
constexpr size_t MostBytesOfAChunk = 64 << 20;

/// Records every match until the player is back in the hangar. Used if the operator has written no experiments.json.
constexpr const char* UsualExperiments = R"([{
    "id": "matches",
    "triggers": {"MatchStarted": {}},
    "stoppers": {"ScreenDisplayed": {"ScreenName": "HangarView"}},
    "aborters": {},
    "attrs": {"min_duration": 5, "max_duration": 600, "fps": 5, "target_resolution": 216, "upload_without_wifi": true}
}])";

}  // namespace

// The secret is made anew for each object, so an upload link is refused once the server has
// restarted. The game must then ask for another.
LocalPlaytests::LocalPlaytests(const fs::path& given)
    : folder((given.empty() ? Engine::World::Current().Options().data : given) / "playtests"),
      secret(Engine::RandomBytes(32)) {}

std::optional<HttpAnswer> LocalPlaytests::Answer(const ServiceCall& call) {
    // The older configuration service has the same route, but its requests have no tenant.
    if (call.Is("config") && !call.http.Query("tenant_id").empty()) return Experiments();
    // Comes before the check of the names because Show makes its own and answers 404 instead of
    // 400.
    if (call.Is("playtests/**")) return Show(call);
    const bool isUpload = call.Is("playtest-storage/**");
    if (!isUpload && !call.Is("experiments/*/recordings/**")) return std::nullopt;
    // The parts of the path become folder and file names below, so each must be a plain name
    // before Recording or Store sees it.
    if (!std::ranges::all_of(call.path, Harrowen::Platform::IsPlainName)) return Refuse(400, "no such name");
    return isUpload ? Store(call) : Recording(call);
}

HttpAnswer LocalPlaytests::Experiments() const {
    Json experiments = ReadOwnFile(folder / "experiments.json").value_or(Engine::ParseJson(UsualExperiments));
    for (Json& experiment : experiments) {
        // Games refuse the whole list if an experiment lacks one of these.
        for (const char* rules : {"triggers", "stoppers", "aborters"}) {
            // Adds only what is missing: emplace leaves an existing member as it is. Entries that
            // aren't objects stay unchanged.
            if (experiment.is_object()) experiment.emplace(rules, Json::object());
        }
    }
    return Reply({{"experiments", std::move(experiments)}});
}

HttpAnswer LocalPlaytests::Recording(const ServiceCall& call) const {
    const auto& path = call.path;  // "experiments", experiment, "recordings", recording, "url", file
    const bool isNew = call.Is("POST experiments/*/recordings");
    const Json given = call.body.value("recording", Json::object());
    // A new recording brings its id in the body, which Answer hasn't checked, so the check follows
    // here. For the other routes the id is the fourth part of the path, if there is one.
    const std::string id = isNew ? TextOf(given, "id") : path.size() > 3 ? path[3] : "";
    if (!Harrowen::Platform::IsPlainName(id)) return Refuse(400, "no id");
    const fs::path file = folder / "recordings" / path[1] / id / RecordFile;
    if (call.Is("experiments/*/recordings/*/url/*")) {
        // Store builds the same text from the path of the upload and signs it again, so both must
        // put the parts together alike. Base64 can contain "+", "/" and "=", which is why the
        // signature is escaped.
        const std::string place = path[1] + "/" + id + "/" + path[5];
        return Reply({{"url", "http://" + std::string(call.http.Header("Host")) + "/playtest-storage/" + place +
                                  "?signature=" + Engine::EscapeUrl(SignatureOf(place))}});
    }
    if (path.size() > 4) return Refuse(404, "no such route");

    const auto known = Engine::ReadFile(file);
    if (isNew && known) return Refuse(409, "the recording exists");
    if (!isNew && !known) return Refuse(404, "no such recording");
    // The record is known here, since a GET is never new and unknown ones were refused above.
    // Other methods replace the whole record with the given one; nothing is merged.
    if (call.http.method == "GET") return Reply({{"recordings", {Engine::ParseJson(*known, file.string())}}});
    fs::create_directories(file.parent_path());
    Engine::ReplaceFile(file, Engine::IndentedJsonText(given), Engine::PrivateFile);
    return Reply({{"recordings", {given}}});
}

std::string LocalPlaytests::SignatureOf(const fs::path& file) const {
    // The place is part of what is hashed, so a link for one file doesn't fit another. The same
    // place gives the same signature for as long as this object lives.
    return Engine::Base64(Engine::Sha256(secret + file.string() + secret));
}

HttpAnswer LocalPlaytests::Store(const ServiceCall& call) const {
    const auto& path = call.path;  // "playtest-storage", experiment, recording, file
    if (!call.Is("PUT playtest-storage/*/*/*")) return Refuse(404, "no such route");
    const fs::path place = fs::path(path[1]) / path[2] / path[3];
    // Checked before any folder is created, so that a refused upload leaves nothing behind.
    if (call.http.Query("signature") != SignatureOf(place)) return Refuse(403, "wrong signature");
    const fs::path recording = folder / "recordings" / path[1] / path[2];
    fs::create_directories(recording);
    // Files other than archives are stored as they came, under the name in the link. An archive
    // isn't kept itself: its pictures are stored one by one under their own names.
    if (place.extension() != ".zip") {
        Engine::ReplaceFile(recording / path[3], call.http.body, Engine::PrivateFile);
        return Reply(Json::object());
    }
    try {
        for (const auto& [name, picture] : Engine::ReadZip(call.http.body, MostBytesOfAChunk)) {
            // These names come from inside the archive, so the check in Answer hasn't covered
            // them. Pictures before a refused one are already stored.
            if (!Harrowen::Platform::IsPlainName(name)) return Refuse(400, "a picture without a name");
            Engine::ReplaceFile(recording / name, picture, Engine::PrivateFile);
        }
    } catch (const std::runtime_error& error) {
        return Refuse(400, error.what());
    }
    return Reply(Json::object());
}

HttpAnswer LocalPlaytests::Show(const ServiceCall& call) const {
    const auto& path = call.path;  // "playtests", experiment, recording, file
    if (call.Is("playtests")) {
        const fs::path page = Engine::FindContentFolder() / "playtests" / "index.html";
        return {.body = Engine::ReadFile(page).value_or(""), .contentType = "text/html; charset=utf-8"};
    }
    if (call.Is("playtests/recordings")) return ListRecordings();
    if (!call.Is("playtests/*/*/*") || !std::ranges::all_of(path, Harrowen::Platform::IsPlainName)) {
        return Refuse(404, "no such recording");
    }
    auto file = Engine::ReadFile(folder / "recordings" / path[1] / path[2] / path[3]);
    if (!file) return Refuse(404, "no such file");
    return {.body = std::move(*file), .contentType = path[3].ends_with(".jpg") ? "image/jpeg" : "application/json"};
}

HttpAnswer LocalPlaytests::ListRecordings() const {
    Json recordings = Json::array();
    std::error_code missing;
    // With the error code, a missing folder gives an empty list instead of an exception.
    for (const auto& entry : fs::recursive_directory_iterator(folder / "recordings", missing)) {
        if (entry.path().filename() != RecordFile) continue;
        const fs::path recording = entry.path().parent_path();
        // Sorted below by the position of "_" first, then by name: "9999_a.jpg" has it at 4 and so
        // comes before "10000_a.jpg" with 5, although plain text order would reverse them.
        std::vector<std::string> pictures;
        for (const auto& file : fs::directory_iterator(recording)) {
            if (file.path().extension() == ".jpg") pictures.push_back(file.path().filename());
        }
        // The names begin with the frame's number, which has at least four digits.
        std::ranges::sort(pictures, {}, [](const std::string& name) { return std::pair(name.find('_'), name); });
        recordings.push_back({{"experiment", recording.parent_path().filename()},
                              {"recording", Engine::ParseJson(*Engine::ReadFile(entry.path()))},
                              {"pictures", pictures}});
    }
    return Reply(recordings);
}

}  // namespace Stratolance
