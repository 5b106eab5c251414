#pragma once

#include "engine/base/TypeName.h"
#include "engine/world/World.h"

namespace Dravo {

namespace Detail {
using ReadSettings = std::function<void(const Engine::Json& json, Engine::JsonReader& reader)>;
void ReadModuleData(std::string_view name, const ReadSettings& read);
}  // namespace Detail

/// Base of a module's settings, declared as
///     struct MailboxData : Dravo::ModuleData<MailboxData> { std::string url; void Describe(Engine::Fields&); };
/// They come from content/settings/MailboxData.json. What differs from one installation to the next, such as addresses
/// and keys of its services, stands in settings/MailboxData.json of the data folder and goes first.
template <class T>
class ModuleData {
public:
    /// Loaded once. A setting without a value keeps the one of its declaration.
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

/// For lists among the settings: the installation's replaces the one that comes with the game instead of adding to it.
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
