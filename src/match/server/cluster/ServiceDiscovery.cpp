/*
 * Keeps this server registered in etcd through its JSON interface and tells the listener which
 * other servers come and go. Join registers once, reads the list of each wanted type and then
 * starts the endless loops: one renews the lease, and one per type alternates a full read with a
 * watch. The loops share the current endpoint, the isLost flag and the cancel token, which Leave
 * uses to stop them. The known map holds what the listener was last told, so only differences are
 * reported.
 */
#include "match/server/cluster/ServiceDiscovery.h"

#include "engine/base/Crypto.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/net/WebRequest.h"
#include "match/server/requests/RequestQueue.h"

namespace NQuenza {

using Engine::Json;
using Engine::Task;
using Engine::TimeSpan;

namespace {
/// etcd's JSON contains 64-bit numbers as text and leaves out zeros.
std::string NumberText(const Json& object, const char* name) {
    return object.value(name, "0");
}

/// Returns the range of all keys that begin with prefix.
Json KeysUnder(std::string prefix) {
    Json range{{"key", Engine::Base64(prefix)}};
    // The end of an etcd range is exclusive, so raising the last byte gives the first key behind
    // the prefix: "x/servers/game/" ends at "x/servers/game0", because "0" follows "/". The prefix
    // must not be empty; FolderOf always ends it with a slash.
    ++prefix.back();
    range["range_end"] = Engine::Base64(prefix);
    return range;
}

// A field that is absent or isn't valid Base64 gives an empty text.
std::string Decoded(const Json& entry, const char* name) {
    return Engine::FromBase64(entry.value(name, "")).value_or("");
}
}  // namespace

// The endpoints are split from the member, because the parameter has been moved from by then. This
// needs config to be declared before endpoints in the class.
ServiceDiscovery::ServiceDiscovery(SDConfig config, Server self, ServiceDiscoveryListener listener, ClusterLog log)
    : config(std::move(config)),
      endpoints(Engine::Split(this->config.endpoints, ",")),
      self(std::move(self)),
      listener(std::move(listener)),
      log(std::move(log)) {}

Task<> ServiceDiscovery::Join() {
    auto keep = shared_from_this();
    // If an earlier call registered but then failed to read the lists, its lease is still there
    // and is used again.
    if (lease.empty()) co_await Register();
    auto types = Engine::FromJson<std::vector<std::string>>(std::string_view(config.serverTypeFiltersStr));
    for (std::string& type : types) co_await FindServers(type);
    // The loops start only after all lists have been read, so a failed Join leaves none of them
    // running.
    KeepRegistered();
    for (std::string& type : types) KeepFinding(type);
}

void ServiceDiscovery::Leave() {
    if (HasLeft()) return;
    left.Cancel();
    if (lease.empty()) return;
    Stratolance::Match::RequestQueue last;
    // This doesn't go through Ask, because Ask ties its requests to the token that was cancelled
    // above.
    last.Send(Request("lease/revoke", {{"ID", lease}}), [](auto&) {});
}

// Requests

Engine::WebRequest ServiceDiscovery::Request(const std::string& operation, const Json& question) const {
    return {.url = Engine::Trim(endpoints[endpoint]) + "/v3/" + operation,
            .method = "POST",
            .headers = {{"Content-Type", "application/json"}},
            .body = Engine::JsonText(question),
            .timeout = TimeSpan::FromSeconds(5)};
}

Task<Json> ServiceDiscovery::Ask(std::string operation, Json question) {
    auto keep = shared_from_this();
    Engine::WebRequest request = Request(operation, question);
    request.cancel = left.Token();
    Engine::WebResponse response = co_await request.Send();
    if (!response.Ok()) {
        // Only the next request uses the next endpoint; this one fails, and repeating it is left
        // to the caller. With three endpoints, index 2 is followed by 0.
        endpoint = (endpoint + 1) % endpoints.size();
        throw std::runtime_error("etcd: " + response.error + " " + response.body);
    }
    co_return Engine::ParseJson(response.body);
}

void ServiceDiscovery::NoteProblem(const std::string& problem) {
    if (!std::exchange(isLost, true)) log(NativeLogLevel::Warn, "Lost the connection to etcd, retrying: " + problem);
}

void ServiceDiscovery::NoteSuccess() {
    if (std::exchange(isLost, false)) log(NativeLogLevel::Info, "Connected to etcd again");
}

// This server

Task<> ServiceDiscovery::Register() {
    Json question{{"TTL", config.heartbeatTTLSec}};
    Json granted = co_await Ask("lease/grant", question);
    std::string fresh = NumberText(granted, "ID");
    // The key is bound to the lease, so etcd removes it by itself when the lease is no longer
    // renewed.
    question = {{"key", Engine::Base64(FolderOf(self.type) + self.id)},
                {"value", Engine::Base64(Engine::ToJsonText(self))},
                {"lease", fresh}};
    co_await Ask("kv/put", question);
    // Set only after the key is stored. If the put fails, lease stays empty and the next attempt
    // asks for a new one.
    lease = fresh;
}

Task<> ServiceDiscovery::Renew() {
    Json question{{"ID", lease}};
    Json answer = co_await Ask("lease/keepalive", question);
    if (config.logHeartbeat) log(NativeLogLevel::Info, "Sent a heartbeat");
    // For an expired lease, etcd answers with a TTL of zero, which its JSON leaves out, so
    // NumberText gives "0". Clearing the lease makes KeepRegistered register again in the same
    // round.
    if (NumberText(answer.value("result", Json::object()), "TTL") != "0") co_return;
    lease.clear();
    log(NativeLogLevel::Warn, "This server's registration has expired; registering again");
}

Task<> ServiceDiscovery::KeepRegistered() {
    auto keep = shared_from_this();
    for (;;) {
        // With a TTL of 10, this renews about every 3.3 seconds, which leaves time for retries
        // before the lease runs out.
        TimeSpan pause = TimeSpan::FromSeconds(config.heartbeatTTLSec / 3.0);
        co_await Engine::Delay(pause, left.Token());
        while (!HasLeft()) {
            // The text outlives the handler, because C++ allows no co_await inside a catch block
            // and the pause must come after it.
            std::string problem;
            try {
                if (!lease.empty()) co_await Renew();
                // Not an else, because Renew may just have cleared the lease.
                if (lease.empty()) co_await Register();
                NoteSuccess();
                break;
            } catch (const Engine::TaskCancelled&) {
                co_return;
            } catch (const std::exception& error) {
                problem = error.what();
            }
            NoteProblem(problem);
            co_await Engine::Delay(TimeSpan::FromMilliseconds(config.retryDelayMilliseconds), left.Token());
        }
    }
}

// Other servers

Task<int64_t> ServiceDiscovery::FindServers(std::string type) {
    const std::string folder = FolderOf(type);
    Json list = co_await Ask("kv/range", KeysUnder(folder));
    std::map<std::string, std::string> found;
    for (auto& entry : list.value("kvs", Json::array())) found[Decoded(entry, "key")] = Decoded(entry, "value");
    // HandleDelete takes entries out of known, so the loop needs a copy. The map holds servers of
    // all types; the folder check spares those that this list doesn't cover.
    for (auto& [key, server] : std::map(known)) {
        if (key.starts_with(folder) && !found.contains(key)) HandleDelete(key);
    }
    for (auto& [key, value] : found) HandlePut(key, value);
    if (config.logServerSync) {
        log(NativeLogLevel::Info, Engine::Format("Found {0} servers of type {1}", found.size(), type));
    }
    co_return Engine::ParseInteger<int64_t>(NumberText(list.at("header"), "revision")).value_or(0);
}

Task<> ServiceDiscovery::Watch(std::string type, int64_t revision) {
    Json question = KeysUnder(FolderOf(type));
    // The list already contains everything up to its revision. After a list at revision 41, the
    // watch starts at 42, so no change is skipped in between.
    question["start_revision"] = std::to_string(revision + 1);
    Engine::WebRequest request = Request("watch", {{"create_request", question}});
    request.timeout = TimeSpan::FromSeconds(config.syncServersIntervalSec);
    request.cancel = left.Token();
    auto text = std::make_shared<std::string>();
    request.received = [this, text](std::string_view piece) {
        // A piece can end in the middle of a line. After "ab\ncd", the line "ab" is handled and
        // "cd" waits for the next piece. Each line is erased only after it was handled, since the
        // handler gets a view into this text.
        text->append(piece);
        for (size_t end; (end = text->find('\n')) != text->npos; text->erase(0, end + 1)) {
            HandleWatchLine(std::string_view(*text).substr(0, end));
        }
    };
    Engine::WebResponse response = co_await request.Send();
    // Running into the timeout is the normal end of a watch. Any other end counts as a problem, so
    // that KeepFinding pauses before it tries again.
    if (!response.timedOut) throw std::runtime_error("etcd: the watch ended: " + response.error);
}

/// Each watch ends after syncServersIntervalSec, and then the whole list is read again. So no change is missed for
/// longer than that.
Task<> ServiceDiscovery::KeepFinding(std::string type) {
    auto keep = shared_from_this();
    for (;;) {
        std::string problem;
        try {
            int64_t revision = co_await FindServers(type);
            NoteSuccess();
            co_await Watch(type, revision);
            // Skips the pause below, so the list is read again right after a watch that ended
            // normally.
            continue;
        } catch (const Engine::TaskCancelled&) {
            co_return;
        } catch (const std::exception& error) {
            problem = error.what();
        }
        NoteProblem(problem);
        co_await Engine::Delay(TimeSpan::FromMilliseconds(config.retryDelayMilliseconds), left.Token());
    }
}

void ServiceDiscovery::HandleWatchLine(std::string_view line) {
    Json result = Engine::ParseJson(line).value("result", Json::object());
    for (auto& event : result.value("events", Json::array())) {
        const Json& entry = event.at("kv");
        // PUT is the zero value of etcd's event type, so the JSON leaves it out and the default
        // stands for it.
        if (event.value("type", "PUT") == "DELETE") {
            HandleDelete(Decoded(entry, "key"));
        } else {
            HandlePut(Decoded(entry, "key"), Decoded(entry, "value"));
        }
    }
}

void ServiceDiscovery::HandlePut(const std::string& key, const std::string& value) {
    Server server;
    try {
        // Read before known is touched, so an unreadable description leaves the earlier entry as
        // it was.
        Engine::ReadJson(value, server);
    } catch (const Engine::JsonError& error) {
        return log(NativeLogLevel::Warn, "Can't read the description of server " + key + ": " + error.what());
    }
    auto [place, isNew] = known.try_emplace(key);
    // The list is read again after each watch, so most entries come back unchanged. A changed
    // description is reported as ServerAdded once more, and the listener must cope with an id it
    // already has.
    if (!isNew && Engine::ToJson(place->second) == Engine::ToJson(server)) return;
    place->second = server;
    if (config.logServerDetails) log(NativeLogLevel::Info, "Added " + value);
    listener(ServiceDiscoveryAction::ServerAdded, server);
}

void ServiceDiscovery::HandleDelete(const std::string& key) {
    // Extracting keeps the description for the listener, although the server has already left the
    // map. A key that isn't known, such as one deleted before, is ignored.
    auto gone = known.extract(key);
    if (gone.empty()) return;
    if (config.logServerDetails) log(NativeLogLevel::Info, "Removed " + Engine::ToJsonText(gone.mapped()));
    listener(ServiceDiscoveryAction::ServerRemoved, gone.mapped());
}

}  // namespace NQuenza
