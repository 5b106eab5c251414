/*
 * Keeps the scopes last received from the service in encrypted files and reads them back when they
 * are requested. A ScopeFiles object holds one player's folder and the keys. It is made on the
 * main thread and copied into the worker job that does the disk work. The writer stores each scope
 * together with the game version, and the provider uses that version to drop files of another one.
 * Failed saves are only logged, while failed reads become errors in the response.
 */
#include "platform/more/configuration/DiskCache.h"

#include <charconv>

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/TypeName.h"
#include "libs/settings/ModuleData.h"

namespace Harrowen::Platform::Configuration {
namespace {

// The bracket is left open, so every message appended to this begins with "] ".
const std::string DiskStart = MessageStart(ConfigSource::DiskCache);

struct ConfigurationCacheKeys : Dravo::ModuleData<ConfigurationCacheKeys> {
    std::string Key, InitializationVector;
    void Describe(Engine::Fields& f) { f("Key", Key)("InitializationVector", InitializationVector); }
};

/// Returns the two to four numbers of a version. Null for any other text.
std::optional<std::vector<int>> NumbersOf(std::string_view version) {
    // "1.4.0" gives {1, 4, 0}, and "1.04" gives the same numbers as "1.4". A lone "7" is refused
    // by the count at the end.
    std::vector<int> numbers;
    for (const std::string& part : Engine::Split(version, ".")) {
        int number = 0;
        const char* end = part.data() + part.size();
        const auto [stop, error] = std::from_chars(part.data(), end, number);
        // from_chars stops at the first character that isn't part of the number, so "4-beta"
        // leaves `stop` before `end`. A number too large for int sets `error`.
        if (error != std::errc() || stop != end || number < 0) return std::nullopt;
        numbers.push_back(number);
    }
    if (numbers.size() < 2 || numbers.size() > 4) return std::nullopt;
    return numbers;
}

}  // namespace

bool IsOfAnotherVersion(std::string_view stored, std::string_view running) {
    const auto numbers = NumbersOf(stored);
    // If only `running` isn't a plain version, the right side is null and differs from any
    // numbers. A scope stored by "1.4" is therefore of another version when the running game is
    // "1.4-beta".
    return numbers && numbers != NumbersOf(running);
}

// Text that isn't valid Base64 becomes an empty string here. The constructor doesn't report it;
// RequireKeys does once a file is read or written.
ScopeFiles::ScopeFiles(std::filesystem::path folder)
    : folder(std::move(folder)),
      key(Engine::FromBase64(ConfigurationCacheKeys::Data().Key).value_or("")),
      vector(Engine::FromBase64(ConfigurationCacheKeys::Data().InitializationVector).value_or("")) {}

void ScopeFiles::RequireKeys() const {
    // These are the sizes of an AES-256 key and of one AES block, counted after Base64 decoding.
    if (key.size() == 32 && vector.size() == 16) return;
    throw std::runtime_error(
        "settings/ConfigurationCacheKeys.json needs a Key of 32 bytes and an InitializationVector of 16, in Base64");
}

std::optional<Engine::Json> ScopeFiles::ReadEncrypted(const std::string& name) const {
    // The file comes before the key check, so a missing file gives null even if the settings have
    // no valid keys.
    const auto bytes = Engine::ReadFile(folder / name);
    if (!bytes) return std::nullopt;
    RequireKeys();
    const auto text = Engine::DecryptAes(*bytes, key, vector);
    if (!text) throw std::runtime_error("wrong key or damaged");
    Engine::Json json = Engine::ParseJson(*text);
    if (!json.is_object()) throw std::runtime_error("no JSON object");
    return json;
}

void ScopeFiles::WriteEncrypted(const std::string& name, const Engine::Json& object) const {
    if (!CanNameFile(name)) throw std::invalid_argument("no file can be called " + name);
    RequireKeys();
    // The text is encrypted completely before ReplaceFile starts, so an exception while encrypting
    // leaves the old file as it was.
    Engine::ReplaceFile(folder / name, Engine::EncryptAes(Engine::JsonText(object), key, vector), Engine::PrivateFile);
}

// Writing

Engine::Task<> DiskCacheWriter::SaveScopes(std::vector<ConfigScope> scopes, const ScopeFiles& files) const {
    // Everything is captured by value, so the job uses neither the writer nor the caller's `files`
    // after this call returns.
    return Engine::RunOnWorker([logger = logger, files, version = gameVersion, scopes = std::move(scopes)] {
        std::error_code problem;
        // With an error code, this doesn't throw. It also returns false if the folder already
        // exists, so false doesn't mean failure.
        if (std::filesystem::create_directories(files.Folder(), problem)) {
            logger.LogDebug("Created " + files.Folder().string());
        }
        for (const ConfigScope& scope : scopes) {
            // One try per scope, so that a scope that can't be written doesn't keep the later ones
            // from being saved.
            try {
                files.WriteEncrypted(scope.ScopeName, {{"rawScope", scope.RawScope}, {"version", version}});
                logger.LogInfo(DiskStart + "] Stored config of scope " + scope.ScopeName);
            } catch (const std::exception& error) {
                logger.LogError(DiskStart + "] TryWriteEncoded Failed. Exception: " + Engine::ExceptionText(error));
            }
        }
    });
}

Engine::Task<> DiskCacheWriter::DeleteDirectory() const {
    // files() runs here, before the job starts, because it depends on who is logged in. A later
    // change of player doesn't change which folder is deleted.
    return Engine::RunOnWorker([logger = logger, folder = files().Folder()] {
        std::filesystem::remove_all(folder);
        logger.LogInfo("[Configuration] Disk Cache Cleaned");
    });
}

// Reading

struct DiskCacheProvider::Reading {
    const PlatformLogger logger;
    const ScopeFiles files;
    const std::string gameVersion;
    const int64_t now;
    GetScopesResponse response;

    void Fail(ConfigurationErrorType type, const std::string& message, const std::string& scope = UnspecifiedScope) {
        response.errors.push_back({DiskStart + message, type, scope, "DiskCache"});
    }
    void Read(const std::string& scope) {
        try {
            // WriteEncrypted refuses such names, so no file can exist for them and they count as
            // not found.
            auto object = CanNameFile(scope) ? files.ReadEncrypted(scope) : std::nullopt;
            if (object) return Take(scope, std::move(*object));
            Fail(ConfigurationErrorType::FileNotFound, "] File not found. FileName:" + scope, scope);
        } catch (const std::exception& error) {
            // Also receives what Take throws, and missing encryption keys, so this error type
            // covers more than bad JSON.
            Fail(ConfigurationErrorType::DeserializationFailedOnDiskCache,
                 "] Scope '" + scope + "' deserialization Failed. Exception: " + Engine::ExceptionText(error), scope);
        }
    }
    void Take(const std::string& scope, Engine::Json object) {
        const auto raw = object.find("rawScope"), version = object.find("version");
        if (raw == object.end() || version == object.end()) {  // older versions stored only the scope itself
            logger.LogInfo(DiskStart + "] scope '" + scope + "' found");
            return response.SetScope({scope, std::move(object), Configuration::ConfigSource::DiskCache, now});
        }
        // A version that isn't a string, or isn't a plain number, doesn't cause deletion. The
        // scope is then used.
        if (version->is_string() && IsOfAnotherVersion(version->get<std::string>(), gameVersion)) {
            Fail(ConfigurationErrorType::GameVersionDoesNotMatch,
                 "] Scope '" + scope + "' found but the game version does not match. To be deleted.", scope);
            std::filesystem::remove(files.Folder() / scope);
            return;
        }
        // Checked after the version, so a file of another version is deleted whatever its rawScope
        // looks like.
        if (!raw->is_object()) throw std::runtime_error("rawScope is no JSON object");
        logger.LogInfo(DiskStart + "] scope '" + scope + "' found.");
        response.SetScope({scope, std::move(*raw), Configuration::ConfigSource::DiskCache, now});
    }
};

Engine::Task<GetScopesResponse> DiskCacheProvider::GetScopes(std::vector<std::string> scopes,
                                                             const GetScopesArguments&) {
    // Read before the job starts and shared by all scopes of this call. It is the time of this
    // read, not the time when the service sent the scope.
    const int64_t now = Engine::World::Current().Time().UtcNow().ToUnixSeconds();
    return Engine::RunOnWorker(
        [reading = Reading{logger, files(), gameVersion, now, {}}, scopes = std::move(scopes)]() mutable {
            using enum ConfigurationErrorType;
            if (scopes.empty()) {
                reading.Fail(InvalidScopeArgument, "] Scopes Cannot be null or empty");
            } else if (!std::filesystem::exists(reading.files.Folder())) {
                reading.Fail(DirectoryNotFound, "] Directory Not Found");
            } else {
                for (const std::string& scope : scopes) {
                    // Blank names are skipped and get neither a scope nor an error.
                    if (!IsBlank(scope)) reading.Read(scope);
                }
            }
            return std::move(reading.response);
        });
}

}  // namespace Harrowen::Platform::Configuration
