/*
 * Implements loading for sections of any type, using the schema and the virtual functions of the
 * typed class. A new record is repaired before it becomes current, and subscribers are told last.
 */
#include "data/RemoteConfigurableData.h"

#include "engine/base/TypeName.h"
#include "libs/logging/Logger.h"

namespace Stratolance {

void RemoteConfigurableData<void>::Load(std::shared_ptr<void> configValue) {
    if (!configValue) {
        std::string type = Engine::TypeName(schema.cppType);
        bool container = type.find('<') != type.npos;  // containers have no name of their own
        Logger::LogError("Config {0} has null value! Please be advised that this should not happen.",
                         container ? key : type);
        return;
    }
    RepairRecord(configValue.get());
    Replace(std::move(configValue));
    loaded = true;
    RaiseLoad();
}

std::shared_ptr<void> RemoteConfigurableData<void>::ReadRecord(const Engine::Json& json,
                                                               Engine::JsonOptions options) const {
    auto fresh = NewRecord();
    Engine::JsonReader(options).ReadAt(key, json, fresh.get(), schema);
    return fresh;
}

// Leaves `loaded` unset and raises no event, so ExecuteWhenLoaded still waits for a real load.
void RemoteConfigurableData<void>::SetDefault(const Engine::Json& json) {
    auto fresh = ReadRecord(json, {.strict = true});
    RepairRecord(fresh.get());
    Replace(std::move(fresh));
}

Engine::Json RemoteConfigurableData<void>::ToJson() const {
    return Engine::JsonWriter({.omitNull = true, .enumNames = true}).Write(record.get(), schema);
}

void RemoteConfigurableData<void>::Replace(std::shared_ptr<void> fresh) {
    // Overwrites the oldest of three slots: replacements 0, 1 and 2 fill them, and number 3 reuses
    // slot 0, dropping the collection's hold on the first record.
    recordsBefore[replacements++ % recordsBefore.size()] = std::exchange(record, std::move(fresh));
}

}  // namespace Stratolance
