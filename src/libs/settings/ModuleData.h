#pragma once

#include "engine/base/TypeName.h"
#include "engine/world/World.h"

namespace Dravo {

namespace Detail {
using ReadSettings = std::function<void(const Engine::Json& json, Engine::JsonReader& reader)>;
void ReadModuleData(std::string_view name, const ReadSettings& read);
}  // namespace Detail

/// Base class for the settings of a module. Declare them as
///     struct MailboxData : Dravo::ModuleData<MailboxData> { std::string url; void Describe(Engine::Fields&); };
/// The values come from content/settings/MailboxData.json. The file settings/MailboxData.json in the data folder can
/// override them, for example with the addresses and keys of this installation.
template <class T>
class ModuleData {
public:
    /// Loads the settings on the first call. Missing settings keep the value in their declaration.
    static const T& Data() { return data->settings; }

private:
    struct Loaded {
        T settings;
        Loaded() {
            Detail::ReadModuleData(Engine::TypeName(typeid(T)),
                                   [this](const auto& json, auto& reader) { reader.Read(json, settings); });
        }
    };
    static inline const Engine::WorldLocal<Loaded> data;
};

/// Use it for lists in the settings. The list in the data folder then replaces the game's list instead of being
/// appended to it.
///     fields.As<Dravo::WholeList<std::string>>("servers", servers);
template <class T>
struct WholeList {
    static void Read(const Engine::Json& json, std::vector<T>& value, Engine::JsonReader& reader) {
        value.clear();
        reader.Read(json, value);
    }
    static Engine::Json Write(const std::vector<T>& value, const Engine::JsonWriter& writer) {
        return writer.Write(value);
    }
};

}  // namespace Dravo
